/*
 * Lays out award widgets around given points and plays them off one after another. All points
 * share one list, so the delays run on across them. Both plans compute their times ahead and
 * schedule the layer's own removal behind the last action.
 */
#include "ui/awards/LayerAwardFloating.h"

#include "ui/awards/AwardRows.h"

using namespace ui;

namespace {

constexpr size_t kPerRow = 3;
constexpr Vec2 kStep{100, 50};
constexpr float kGlobalZ = 100;
constexpr float kApart = 0.1f; // seconds from one award to the next

} // namespace

float LayerAwardFloating::show(const Entries& entries) {
    LayerAwardFloating* layer = create(entries);
    if (Node* scene = engine::Stage::scene()) scene->add(layer);
    return layer->runAction_plan_2();
}

bool LayerAwardFloating::init(const Entries& entries) {
    setName("LayerAwardFloating");
    for (const auto& [point, award] : entries)
        initAwardGroup(point, award);
    UiUtils::deepCascadeOpacityEnabled(this);
    UiUtils::deepGlobalZOrder(this, kGlobalZ);
    return true;
}

void LayerAwardFloating::initAwardGroup(Vec2 point, const std::string& award) {
    const Awards awards = awardsOf(award);
    const RowLengths lengths = rowsOf(awards.size(), kPerRow);
    // Half the rows' height above the point, so the block is centred on it: with three rows the
    // first is 50 higher.
    const Vec2 first = point + Vec2{0, kStep.y * (float(lengths.size()) - 1) / 2};
    size_t index = 0;
    // The depth is minus the row number, so lower rows lie behind upper ones.
    for (Node* widget : awardRows(Ui{this}, AwardPage_Floating, awards, {lengths, first, kStep}))
        m_awards.push_back(Ui{widget}.z(-int(index++ / kPerRow)));
}

float LayerAwardFloating::runAction_plan_2() {
    float start = 0;
    for (Node* award : m_awards) {
        Ui{award}.opacity(150).scale(0);
        play(award,
             {start, together({steps({0.2, ease(In, moveBy(0.8f, {0, 360}), 3)}),
                               steps({fadeIn(0.1f), 0.8, fadeOut(0.1f)}), ease(BackOut, scaleTo(0.3f, 1))})});
        start += kApart;
    }
    // After 3 awards start is 0.3: the last began at 0.2, fades from 1.1 and is gone at 1.2. The
    // result is 1.1, and the layer goes at 1.8.
    play(this, {start + 1.5f, removeSelf()});
    return start + 0.8f;
}

float LayerAwardFloating::runAction_plan_1() {
    // With 4 awards the 0.6 wins over 0.4; awardsDisappear then returns 1.0 and the layer goes at
    // 1.5.
    const float end = awardsDisappear(std::max(awardsAppear(0), 0.6f)) + 0.5f;
    play(this, {end, removeSelf()});
    return end;
}

float LayerAwardFloating::awardsAppear(float start) {
    for (Node* award : m_awards) {
        award->setVisible(false);
        play(award, {start, engine::act::show(), scaleTo(0.05f, 1.2f), ease(BackOut, scaleTo(0.05f, 1))});
        start += kApart;
    }
    return start;
}

float LayerAwardFloating::awardsDisappear(float start) {
    for (Node* award : m_awards) {
        play(award, {start, together({ease(Out, moveBy(0.2f, {0, 150}), 2), steps({0.1, fadeOut(0.1f)})})});
        start += kApart;
    }
    return start;
}
