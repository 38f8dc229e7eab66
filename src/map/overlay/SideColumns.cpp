// Where the overlay's buttons stand, and how they go away and come back.

#include <algorithm>

#include "map/overlay/StageConstantUI.h"
#include "map/scene/CSceneStage.h"

using namespace ui;

namespace {

// The top is measured from the origin of m_parentOfBtn; the distance from the edge is negated for
// the right column.
constexpr float kColumnTop = -180, kFromEdge = 120, kGap = 10;
constexpr float kNotchInMargin = 30; // so much of a notch fits above the top bar
constexpr Vec2 kOffScreen{0, 9999};
constexpr int kShowTag = 10000, kHideTag = 10001;
constexpr float kScaleSeconds = 0.2f;

// From here on it takes no touch either.
void vanish(WbxButton* button) {
    // Stopping all actions also drops a running grow before its last step can turn the bounce on
    // again.
    button->setBounceEnable(false);
    button->stopAll();
    button->setScale(0);
}

void shrink(WbxButton* button) {
    if (button->runs(kHideTag)) return;
    // Read before vanish sets it to 0, so that a button caught halfway through growing, say at
    // 0.4, shrinks from there without a jump.
    const float now = button->scaleX();
    vanish(button);
    if (now <= 0.01f) return;
    button->setScale(now, now);
    play(button, {ease(SineIn, scaleTo(kScaleSeconds, 0))})->setTag(kHideTag);
}

void grow(WbxButton* button) {
    if (button->runs(kShowTag)) return;
    vanish(button);
    // Runs after the scaling, so the bounce stays off until the button has its full size.
    const auto rest = [button] {
        button->restartBounceEnable();
        button->setScale(1);
    };
    play(button, {ease(SineIn, scaleTo(kScaleSeconds, 1)), rest})->setTag(kShowTag);
}

} // namespace

void StageConstantUI::updateSideButtonPosition() {
    const float notch = UiUtils::getNotchTopWithFactor();
    // Must come before the columns, which read this height to find their room. A notch of 80 moves
    // everything down by 50.
    m_parentOfBtn.at(VisibleRect::leftTop() - Vec2{0, notch > 0 ? notch - kNotchInMargin : 0});
    layOutColumn(m_leftButtons, 0, kFromEdge);
    layOutColumn(m_rightButtons, VisibleRect::getVisibleSize().width, -kFromEdge);
    for (WbxButton* button : m_topButtons)
        button->setVisible(!isSideButtonHide(button->tag()));
}

// Shrinks towards its corner of the screen when it would be too long.
void StageConstantUI::layOutColumn(const std::vector<SideButton>& column, float edge, float x) {
    float y = 0;
    for (const SideButton& side : column) {
        if (!side.button->visible()) continue;
        // Moved away and not made invisible, because SideButton::refresh takes visibility to mean
        // that the event is due and would show the button again. It takes up no slot either.
        if (isSideButtonHide(side.row.id)) {
            side.button.at(kOffScreen);
            continue;
        }
        // Buttons stand in the middle of their slots. Two usual slots of 180 have their middles at
        // -90 and -280, and y ends at -380, the last gap included.
        side.button.at(x, y - side.slotHeight() / 2);
        y -= side.slotHeight() + kGap;
    }
    // With the parent at 1000 and the screen's bottom at 0 there is room for 820, so a column 1000
    // long gets the scale 0.82. The lower bound of 1 avoids a division by zero when no button
    // shows. The column itself must have at least one row, as its parent is found through the
    // first.
    const float room = m_parentOfBtn->position().y + kColumnTop - VisibleRect::bottom().y;
    Ui{column.front().button->parent()}.at(edge, kColumnTop).scale(std::min(1.0f, room / std::max(-y, 1.0f)));
}

float StageConstantUI::endOfColumnOver(float x) const {
    constexpr float kHalfWidth = 150; // of a button, and of the part of a level that must stay free
    float end = VisibleRect::top().y;
    for (const auto* column : {&m_leftButtons, &m_rightButtons})
        for (const SideButton& side : *column) {
            if (!side.button->visible()) continue;
            const Node& parent = *side.button->parent();
            // The foot is turned into screen coordinates because a column may be scaled down; the
            // half width below shrinks with it, to 120 at a scale of 0.8. Buttons parked at
            // kOffScreen lie far above the top and don't lower the result.
            const Vec2 foot = parent.toWorld(side.button->position() - Vec2{0, side.slotHeight() / 2});
            if (std::abs(foot.x - x) < kHalfWidth * parent.scale()) end = std::min(end, foot.y);
        }
    return end;
}

// A side button may lie over the level that the player came for. There the tap is meant for the level.
void StageConstantUI::letNewestLevelThrough() {
    const auto overTheColumns = m_parentOfBtn.group();
    engine::listenForTouches(overTheColumns, false, [this](Touch* touch, Event*) {
        const bool forLevel = CSceneStage::getInstance()->isNewestLevelAt(touch->point());
        // Set at each touch in both directions, so the next touch elsewhere enables the buttons
        // again. It also overwrites whatever other code has put into m_bEnable.
        for (const auto* column : {&m_leftButtons, &m_rightButtons})
            for (const SideButton& side : *column)
                side.button->m_bEnable = !forLevel;
        return false;
    });
}

void StageConstantUI::hideSideBtn(const std::vector<int>& ids) {
    for (const int id : ids)
        ++m_sideButtonHideCounts[id];
    updateSideButtonPosition();
}

void StageConstantUI::cancleHideSideBtn(const std::vector<int>& ids) {
    // A cancel too many is ignored; a count below zero would swallow a later hide.
    for (const int id : ids)
        if (isSideButtonHide(id)) --m_sideButtonHideCounts[id];
    updateSideButtonPosition();
}

bool StageConstantUI::isSideButtonHide(int id) const {
    const auto count = m_sideButtonHideCounts.find(id);
    return count != m_sideButtonHideCounts.end() && count->second > 0;
}

void StageConstantUI::hideSideButtonAnimate() {
    // After two hides and two shows, only the first hide shrinks the buttons and only the last
    // show grows them.
    if (m_sideButtonHideNesting++ == 0) std::ranges::for_each(allButtons(), shrink);
}

void StageConstantUI::showSideButtonAnimate() {
    if (m_sideButtonHideNesting > 0 && --m_sideButtonHideNesting == 0)
        std::ranges::for_each(allButtons(), grow);
}

void StageConstantUI::hideSideButtonDirectly() {
    std::ranges::for_each(allButtons(), vanish);
}

SideButton& StageConstantUI::sideButton(SideButtonId id) {
    // The id must stand in one of the two tables, since a miss in the right column isn't checked.
    // The top bar's buttons aren't searched.
    const auto hasId = [id](const SideButton& side) { return side.row.id == id; };
    const auto left = std::ranges::find_if(m_leftButtons, hasId);
    return left != m_leftButtons.end() ? *left : *std::ranges::find_if(m_rightButtons, hasId);
}

// Contains buttons that aren't due as well, so one whose event starts while the overlay is shrunk
// away doesn't pop up at full size.
std::vector<WbxButton*> StageConstantUI::allButtons() const {
    std::vector<WbxButton*> all = m_topButtons;
    for (const auto* column : {&m_leftButtons, &m_rightButtons})
        for (const SideButton& side : *column)
            all.push_back(side.button);
    return all;
}
