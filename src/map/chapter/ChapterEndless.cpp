// The area above the last chapter, from which the endless mode is played.

#include <algorithm>

#include "core/PopupLayerEnum.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "gamedata/DataGame.h"
#include "map/MapLayouts.h"
#include "map/chapter/LayerScrollMap.h"
#include "map/scene/CSceneStage.h"
#include "map/scene/MapPopups.h"

using namespace ui;

namespace {

constexpr char kNormalFace[] = "gamemap_unlimitbtn_normal.png", kHardFace[] = "gamemap_unlimitbtn_hard.png";
constexpr char kFlagName[] = "LevelFlag";
constexpr float kOverlap = 50; // with the last page
constexpr int kRevealTag = 1;

UserDataActivityUnlimitModel& endless() {
    return *UserDataActivityUnlimitModel::getInstance();
}

} // namespace

void LayerScrollMap::tryAddUnlimiteModelLayer() {
    if (m_endlessButton || m_chapter != CDataGame::getInstance()->getTotalChapterNum() ||
        !endless().checkOpenUnlimitModel())
        return;

    const Size view = VisibleRect::getVisibleSize(), map = mapSize();
    const auto back = m_scroll.picture("single/gamemap_unlimitLevel_bg.jpg").z(MapZ::EndlessArea);
    const Size own = back->contentSize();
    const float across = view.width / own.width, up = view.height / own.height;
    const float scale = std::max({across, up, 1.0f});
    const float cut = 0.5f * std::max(across - up, 0.0f) * own.height; // a wide screen doesn't show its top
    back.scale(scale).anchor(0.5f, 0).at(map.width / 2, map.height - kOverlap);

    const Vec2 offset = m_scroll->offset();
    m_scroll->setInnerSize({map.width, map.height - kOverlap + scale * own.height - cut});
    m_scroll->setOffset(offset);

    perform(back.skeleton("spine_ui_congratulation").at(own.width / 2, 1580), "", "breath2");

    const auto holder = back.group().at(own.width / 2, own.height - (0.82f * view.height + cut) / scale);
    const auto open = [] {
        if (!greetBeforeLevel()) openEndlessLevelOnMap();
    };
    const auto button = holder.button(kNormalFace, open).title(plain(""), kButtonText, {357, 172});
    button.picture("gamemap_unlimitbtn_hard_flag.png").at(630, 300).named(kFlagName);
    m_endlessButton = button.scale(m_iconScale).named("endlessBtn");
    setEndlessFace(DataUnlimitModel.stageLevel);
}

void LayerScrollMap::setEndlessFace(int level) {
    const bool outdated = DataUnlimitModel.needUpdate;
    const bool hard = !outdated && endless().getDifficulty(level) != 0;
    m_endlessButton->changeNormalButtonFrame(hard ? kHardFace : kNormalFace);
    m_endlessButton->child(kFlagName)->setVisible(hard);
    titleOf(m_endlessButton)
        ->setString(outdated
                        ? translated("title.versionupdate")
                        : UiUtils::replaceString(translated("common.level.1"), "[I]", std::to_string(level)));
}

void LayerScrollMap::setUnlimitLevelShow(int level, bool animate) {
    if (!m_endlessButton) return;
    if (!animate) return setEndlessFace(level);
    play(m_endlessButton->parent(),
         {ease(BackIn, scaleTo(0.2f, 0.6f, 0.3f)), [this, level] { setEndlessFace(level); },
          ease(BackOut, scaleTo(0.2f, 1))});
}

void LayerScrollMap::gotoUnlimitModelLayer() {
    constexpr float kPause = 0.5f, kRise = 0.8f;
    if (!m_endlessButton) return;
    CSceneStage::getInstance()->closeTouch();
    jumpTo(m_scroll->lowestOffset() + Vec2{0, VisibleRect::getVisibleSize().height});

    const auto rise = [this] { m_scroll->scrollTo(m_scroll->lowestOffset(), kRise, false); };
    const auto greet = [] {
        endless().recordToUnlimitLevelLayer();
        CSceneStage::getInstance()->openTouch();
        showOnMap(PopupLayerEnum_ActUnlimiteGreet);
    };
    stop(kRevealTag); // a map that is built anew meanwhile begins again, and greets once
    play(this, {kPause, rise, kRise + kPause, greet})->setTag(kRevealTag);
}
