#include "level/screens/scene/UseItemsLayer.h"

#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"
#include "level/screens/scene/Boosters.h"
#include "popups/guide/Spotlight.h"

using namespace ui;

namespace {

constexpr char kFinger[] = "fingerSprite", kLessonText[] = "labHint";

// How a booster is demonstrated: by a tap on one cell, or by a swipe to a second one.
struct Lesson {
    int guideType;
    CoordinateInt cell, second;
    const char* text;
    float textY;
};
constexpr Lesson kLessons[] = {
    {kHammer.guideType, {4, 4}, NoCell, "battlescene_txt_5", 270},
    {kCross.guideType, {4, 4}, NoCell, "battlescene_txt_6", 270},
    {kForceSwap.guideType, {2, 4}, {2, 5}, "battlescene_txt_7", 250},
};

const Lesson* runningLesson() {
    for (const Lesson& lesson : kLessons)
        if (lesson.guideType == Play_GuideType) return &lesson;
    return nullptr;
}

Text hintOf(UseItemEnum type) {
    if (type == UseItem_ForceSwap) return "battlescene_text_change";
    if (type == UseItem_Hammer) return "itemshop_text_crush";
    return type == UseItem_Cross ? Text("battlescene_text_cross") : plain("");
}

} // namespace

bool UseItemsLayer::init(UseItemEnum type) {
    engine::TouchListener* listener = engine::listenForTouches(this, true, nullptr);
    listener->began = [this, listener](Touch* touch, Event*) {
        // A guide hides it and has a veil of its own, with a skip button that must stay within reach.
        listener->swallows = m_shieldTouch || (visible() && !m_spotlight->isInHole(touch->point()));
        return true;
    };
    initUI(type);
    initNewGuideUI();
    return true;
}

void UseItemsLayer::initUI(UseItemEnum type) {
    constexpr TextStyle kHint{.size = 46};
    const Ui<Node> self{this};
    m_spotlight = self.add(make<Spotlight>());
    showStencilLayer();

    const float widest = VisibleRect::getVisibleSize().width - 100;
    m_hint = UiUtils::createLabel(hintOf(type), kHint);
    if (m_hint->contentSize().width > widest)
        m_hint = UiUtils::createTextField(hintOf(type), kHint, {{widest, 150}, 30, Align::Start});
    self.add(m_hint.get()).anchor(1, 0.5f).at(VisibleRect::rightBottom() + Vec2{-30, 270});
    m_hint->run(forever(steps({fadeOut(1.5f), fadeIn(1.5f)})));
}

void UseItemsLayer::showStencilLayer() {
    if (const Lesson* lesson = runningLesson()) {
        for (const CoordinateInt cell : {lesson->cell, lesson->second})
            if (cell != NoCell) m_spotlight->addCellHole(cell.column, cell.row);
        return;
    }
    for (int row = 0; row < TotalNumRows; ++row)
        for (int column = 0; column < TotalNumColumns; ++column)
            if (GameDirector::getInstance()->tilesExistAtColumnRow(column, row))
                m_spotlight->addCellHole(column, row);
}

void UseItemsLayer::setItemPos(Vec2 buttonInWorld) {
    if (Play_GuideType == -1)
        m_spotlight->addHole(Sprite::fromFrame(Spotlight::boosterHole()), buttonInWorld);
}

void UseItemsLayer::initNewGuideUI() {
    const Lesson* lesson = runningLesson();
    if (!lesson) return;
    m_hint.shown(false);
    const Ui<Node> self{this};
    const Vec2 start = cellCentre(lesson->cell.column, lesson->cell.row);
    const auto finger = self.picture("common_shou.png").anchor(0, 1).at(start);
    if (lesson->second == NoCell) {
        finger.named(kFinger)->run(forever(steps({together({scaleTo(0.5f, 1.2f), moveBy(0.5f, {0, -20})}),
                                                  together({scaleTo(0.5f, 1), moveBy(0.5f, {0, 20})})})));
    } else {
        const Vec2 end = cellCentre(lesson->second.column, lesson->second.row);
        finger->run(forever(steps({moveTo(0.5f, end), moveTo(0.5f, start)})));
    }
    self.field(lesson->text, TextStyle{.size = 62}.outlined(0xAE651FFF, 4), {928, 247}, 36)
        .named(kLessonText)
        .at(VisibleRect::bottom() + Vec2{0, lesson->textY});
}

void UseItemsLayer::startUseItem() {
    m_spotlight->veil().opacity(0);
    m_shieldTouch = true;
    for (Node* tip : {static_cast<Node*>(m_hint), child(kLessonText), child(kFinger)})
        if (tip) tip->setVisible(false);
}
