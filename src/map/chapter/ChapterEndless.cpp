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

// Sets the area of the endless mode on top of the last chapter and keeps its button in step with
// the endless level. tryAddUnlimiteModelLayer builds it at most once, and m_endlessButton stays
// null where there is no such area. setUnlimitLevelShow and gotoUnlimitModelLayer check for that
// null and do nothing, while setEndlessFace relies on its callers to have checked.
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
    // For a view of 1000 x 1500 and a picture of 1000 x 2000, up is 0.75 and scale 1, so shown is
    // 0.75 and top 1750: the middle 1500 of the picture fill the screen. What stands on it is
    // scaled by shown, and scale * shown gives up again.
    const float up = view.height / own.height, scale = std::max(view.width / own.width, up);
    // A wide screen leaves out its top and bottom, and what stands on it doesn't grow with it.
    const float shown = up / scale, top = (1 + shown) / 2 * own.height;
    back.scale(scale).anchor(0.5f, 0).at(map.width / 2, map.height - kOverlap);

    // Read before the map grows and set again after, so that the view stays where it was.
    const Vec2 offset = m_scroll->offset();
    m_scroll->setInnerSize({map.width, map.height - kOverlap + scale * top});
    m_scroll->setOffset(offset);

    const auto prizes = back.skeleton("spine_ui_congratulation").at(own.width / 2, top - 340 * shown);
    perform(prizes.scale(shown), "", "breath2");

    const auto holder = back.group().at(own.width / 2, top - 0.82f * shown * own.height);
    // A true answer from greetBeforeLevel ends the tap here, and the level isn't opened.
    const auto open = [] {
        if (!greetBeforeLevel()) openEndlessLevelOnMap();
    };
    const auto button = holder.button(kNormalFace, open).title(plain(""), kButtonText, {357, 172});
    button.picture("gamemap_unlimitbtn_hard_flag.png").at(630, 300).named(kFlagName);
    // Must be set before setEndlessFace, which works on this button and finds the flag by its
    // name.
    m_endlessButton = button.scale(m_iconScale * shown).named("endlessBtn");
    setEndlessFace(DataUnlimitModel.stageLevel);
}

void LayerScrollMap::setEndlessFace(int level) {
    // Outdated data wins: the face is then the normal one, the difficulty isn't asked for, and the
    // title tells of the update instead of the level.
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
    // The holder is scaled, not the button, whose own scale has to stay. The face changes between
    // shrinking and growing back.
    play(m_endlessButton->parent(),
         {ease(BackIn, scaleTo(0.2f, 0.6f, 0.3f)), [this, level] { setEndlessFace(level); },
          ease(BackOut, scaleTo(0.2f, 1))});
}

void LayerScrollMap::gotoUnlimitModelLayer() {
    constexpr float kPause = 0.5f, kRise = 0.8f;
    if (!m_endlessButton) return;
    // Closed after the check for the button, since from here on it is greet that opens touch
    // again.
    CSceneStage::getInstance()->closeTouch();
    jumpTo(m_scroll->lowestOffset() + Vec2{0, VisibleRect::getVisibleSize().height});

    const auto rise = [this] { m_scroll->scrollTo(m_scroll->lowestOffset(), kRise, false); };
    const auto greet = [] {
        endless().recordToUnlimitLevelLayer();
        CSceneStage::getInstance()->openTouch();
        showOnMap(PopupLayerEnum_ActUnlimiteGreet);
    };
    stop(kRevealTag); // a map that is built anew meanwhile begins again, and greets once
    // The rise starts after 0.5 s and takes 0.8 s; greet comes 1.3 s after its start, which leaves
    // the map half a second at rest. The tag is what stop finds it by.
    play(this, {kPause, rise, kRise + kPause, greet})->setTag(kRevealTag);
}
