// The treasure box of the endless mode: the stars of a win fly into its button and fill its bar. The event
// has granted a full box already.

#include <algorithm>

#include "events/minor/UserDataActivityUnlimitModel.h"
#include "map/overlay/StageConstantUI.h"
#include "map/scene/CSceneStage.h"
#include "popups/awards/PopupLayerTreasureBox.h"
#include "ui/popup/PopupLayerManager.h"
#include "ui/widgets/UIGradeProgress.h"

using namespace ui;

namespace {

constexpr int kFirstStarSound = 3, kLastStarSound = 5, kLandingSound = 73;
constexpr int kStarZ = 10000, kAwardZ = 100000;
constexpr float kStarsASecond = 2; // of the bar

UserDataActivityUnlimitModel& endless() {
    return *UserDataActivityUnlimitModel::getInstance();
}

// Where a star stops on its way, from the middle of the fan.
struct FanPlace {
    Vec2 offset;
    float rotation = 0;
};

FanPlace fanPlace(int index, int count) {
    if (count == 1) return {};
    const float side = 2.0f * index / (count - 1) - 1; // from -1 to 1
    return {count == 2 ? Vec2{180 * side, 0} : Vec2{300 * side, -50 * side * side}, 30 * side};
}

} // namespace

void StageConstantUI::makeTreasureBar() {
    const Ui<Node> button = sideButton(SideButton_TreasureBox).button;
    m_treasureStarIcon = button.picture("stageselect_icon_btn_treasurebox_star.png").at(12, 36).z(1);
    m_treasureBar =
        button.add(UIGradeProgress::create("stageselect_icon_btn_progress.png", {20, 15, 19, 9}, 150))
            .at(40, 30);
    m_treasureText = button.label(plain(""), kButtonText.sized(40).outlined(0x00000097, 3));
    m_treasureBar->correlationTxt(m_treasureText.named(UiUtils::ButtonTitle).at(118, 32).z(2));
}

void StageConstantUI::showCurrentTreasureBox() {
    const TreasureBoxInfo box = endless().getCurTreasureBoxInfo();
    m_treasureBar->setGrades({box.need});
    m_treasureBar->setProgress(0, box.starsInBox);
}

void StageConstantUI::tryUpdateUnilimitModel() {
    const auto catchUp = [this] {
        if (m_treasureActRuns) return; // its end waits in the bar
        showCurrentTreasureBox();
        CSceneStage::getInstance()->setUnlimitLevelShow(DataUnlimitModel.stageLevel, false);
    };
    play(this, {0.1, catchUp});
}

void StageConstantUI::refreshTreasureBox() {
    const TreasureBoxInfo before = endless().getPreTreasureBoxInfo(), now = endless().getCurTreasureBoxInfo();
    m_treasureActRuns = true;
    m_treasureBar->setGrades({before.need, now.need});
    m_treasureBar->setProgress(0, before.starsInBox);
    CSceneStage::getInstance()->setUnlimitLevelShow(std::max(DataUnlimitModel.stageLevel - 1, 1), false);

    if (now.boxesDone == before.boxesDone)
        starMovetoTreasureBox(0, now.starsInBox, now.starsInBox - before.starsInBox, "");
    else
        starMovetoTreasureBox(1, now.starsInBox, before.need - before.starsInBox + now.starsInBox,
                              before.award);
    endless().recordGetStar();
}

void StageConstantUI::starMovetoTreasureBox(int grade, int stars, int count, const std::string& award) {
    const Vec2 start = VisibleRect::bottom() + Vec2{0, 300}, fan = VisibleRect::bottom() + Vec2{0, 700};
    // The button may still be growing: this is where its star will be.
    const Node* button = m_treasureStarIcon->parent();
    const Vec2 corner = button->position() - UiUtils::sizeToVec2(button->contentSize()) / 2;
    const Vec2 landing = button->parent()->toWorld(corner + m_treasureStarIcon->position() + Vec2{-15, -10});
    const float hold = 0.45f * count;

    for (int i = 0; i < count; ++i) {
        const FanPlace stop = fanPlace(i, count);
        const auto star = Ui<Node>{this}.picture("stageselect_star_yellow.png").named("flyingStar").z(kStarZ);
        play(star.at(start).opacity(0).rotated(stop.rotation),
             {0.5 * i, [star] { star.opacity(120); },
              together({ease(BackIn, moveTo(0.15f, fan + stop.offset)), fadeTo(0.15f, 255)}),
              [i] { playSound(std::min(kFirstStarSound + i, kLastStarSound)); }, scaleTo(0.1f, 1.3f),
              scaleTo(0.1f, 1), hold,
              together({ease(BackIn, moveTo(0.3f, landing)), rotateTo(0.3f, 0), scaleTo(0.3f, 0.4f)}),
              [] { playSound(kLandingSound); }, 0.08,
              [this] { play(m_treasureStarIcon, {scaleTo(0.1f, 1.5f), scaleTo(0.1f, 1)}); }, removeSelf()});
    }
    m_treasureBar->setSpeed(kStarsASecond);
    play(this, {count > 0 ? hold + 0.5f : 0, [=, this] { treasureBoxAddStar(grade, stars, award); }});
}

void StageConstantUI::treasureBoxAddStar(int grade, int stars, const std::string& award) {
    const Call end = [this] { treasureBoxBtnUpgrade(); };
    const auto showAward = [=, this] {
        CSceneStage::getInstance()->openTouch(); // the popup lies below the lock
        add(PopupLayerTreasureBox::create(award, "", end, this), kAwardZ);
    };
    const Call arrived = award.empty() ? end : [=, this] { play(this, {0.5, showAward}); };
    if (!m_treasureBar->updateProgress(grade, stars, this, arrived)) arrived();
}

void StageConstantUI::treasureBoxBtnUpgrade() {
    CSceneStage::getInstance()->closeTouch();
    CSceneStage::getInstance()->setUnlimitLevelShow(DataUnlimitModel.stageLevel, true);
    const auto finish = [this] {
        m_treasureActRuns = false;
        PopupLayerManager::getInstance()->finishBreakAct();
    };
    play(this, {1.2, finish});
}
