// The fairy of the chase on the map: where she stands, how she runs on, and how she leaves the chapter.

#include <algorithm>
#include <cmath>

#include "core/PopupLayerEnum.h"
#include "engine/particles.h"
#include "events/race/UserDataActivityChase.h"
#include "gamedata/DataGame.h"
#include "map/MapLayouts.h"
#include "map/chapter/LayerScrollMap.h"
#include "map/overlay/StageConstantUI.h"
#include "map/scene/CSceneStage.h"
#include "map/scene/MapPopups.h"
#include "storage/DataSave.h"

using namespace ui;

namespace {

constexpr float kRivalScale = 0.32f;
constexpr float kHop = 0.3f, kSettle = 0.2f, kFlight = 1, kPop = 0.2f, kWayBack = 1; // seconds
constexpr float kNearEnough = 300;                                                   // to need no scrolling
constexpr int kOverTheLockZ = 999999;

void openChase() {
    showOnMap(PopupLayerEnum_ActChaseMain);
}

// Mirroring is a negative x scale, so scaleY alone still tells her size; updateChaseGirl reads
// that one for the sparkle.
void face(Node* rival, bool mirrored) {
    rival->setScale(mirrored ? -kRivalScale : kRivalScale, kRivalScale);
}

void popUp(Node* node, float scale) {
    node->setScale(0);
    node->run(ease(ElasticOut, scaleTo(kPop, scale), 0.3f));
}

// Takes the member itself and empties it, so that later tests such as if (!m_rival) see that
// nobody stands there. A figure that is already gone is fine.
void dismiss(Weak<Skeleton>& figure) {
    if (figure) figure->leaveParent();
    figure = nullptr;
}

} // namespace

bool LayerScrollMap::onLeftHalf(int level) const {
    return getPosWithFixedLevel(level).x < mapSize().width / 2;
}

// She stands 60 above the button and 70 towards the middle of the map: beside a level at x 200 on
// a map 1000 wide that is x 270, beside one at x 800 it is 730.
Vec2 LayerScrollMap::rivalPlace(int level) const {
    return getPosWithFixedLevel(level) + Vec2{onLeftHalf(level) ? 70.0f : -70.0f, 60};
}

bool LayerScrollMap::showChaseGirlAtLevel(int level, bool scrollTo) {
    // With five entries in chase_index, stage 5 still shows her and stage 6 takes her and the
    // badge away.
    if (DataChase.cur_stage > int(DataChase.chase_index.size())) {
        removeChaseGirl();
        return false;
    }
    // A level without a button here belongs to another chapter, so the badge may stand in for her.
    if (!getLevelBtnWithLevel(level)) return showChaseGirlAtNextMap();

    dismiss(m_rivalBadge);
    if (!m_rival) addRival(level);
    m_rival->setPosition(rivalPlace(level));
    const Vec2 offset = getMapPosWithFixedLevel(level);
    if (scrollTo && std::abs(m_scroll->offset().y - offset.y) > kNearEnough) jumpTo(offset);
    return true;
}

void LayerScrollMap::addRival(int level) {
    const auto rival = m_scroll.skeleton("spine_npc_1_1").z(MapZ::Rival).named("chaseGirl");
    face(rival, onLeftHalf(level));
    perform(rival, "", "breath2");
    rival.touchArea({500, 700}, openChase).at(60, 180).z(-1);
    rival->every(0.05f, "sparkle", [this](float) { updateChaseGirl(); });
    m_rival = rival.get();
}

void LayerScrollMap::updateChaseGirl() {
    const engine::Bone* wand = m_rival->bone("bz");
    if (!wand) return;
    // The first tick that finds the bone makes the emitter; later ones find it by name and only
    // move it.
    Node* sparkle = m_rival->child("emitter");
    if (!sparkle)
        sparkle = Ui{m_rival.get()}.particles("home_par01.plist").scale(m_rival->scaleY()).named("emitter");
    sparkle->setPosition(wand->x, wand->y);
}

// Answers false, with the touches left alone, if only the badge shows or nothing does. Otherwise
// the touches are closed until arrive opens them, or the tap that hintChaseGirlAtNextMap waits
// for.
bool LayerScrollMap::moveChaseGirl(int from, int to) {
    if (!showChaseGirlAtLevel(from, true) || !m_rival) return false;
    CSceneStage::getInstance()->closeTouch();
    const bool leaves = to > m_lastLevel;
    const int goal = std::clamp(to, m_firstLevel, m_lastLevel);
    // The scroll lasts as long as the hops: from 12 to 15 it is 0.9 s, and her last 0.2 s to her
    // place come after it.
    m_scroll->scrollTo(getMapPosWithFixedLevel(goal), float(goal - from) * kHop, false);

    std::vector<engine::Action*> way;
    for (int level = from + 1; level <= goal; ++level)
        way.push_back(moveTo(kHop, getPosWithFixedLevel(level)));
    // The hops end on the button itself, so a last move takes her beside it, or up to the map's
    // top edge. From 18 to 22 in a chapter that ends at 20, two hops and the flight make 1.6 s.
    way.push_back(leaves ? moveTo(kFlight, {mapSize().width / 2, mapSize().height})
                         : moveTo(kSettle, rivalPlace(goal)));
    if (!leaves) face(m_rival, onLeftHalf(goal));

    const double seconds = m_rival->run(sequence(way))->duration();
    // The copy in runner goes empty with this very figure, whatever a rebuild has done to m_rival.
    // If she is gone, there is nobody to hint with, and the touches are opened at once.
    const auto arrive = [this, leaves, runner = m_rival] {
        if (leaves && runner) return hintChaseGirlAtNextMap();
        CSceneStage::getInstance()->openTouch();
        leadBackFromRival();
    };
    play(this, {seconds, arrive});
    return true;
}

// Her run may have ended some levels above the player's own, which is the one to play next.
void LayerScrollMap::leadBackFromRival() {
    const int level = CDataSave::getInstance()->getCurrentMaxUnlockLevel();
    if (getLevelBtnWithLevel(level)) m_scroll->scrollTo(offsetAt(scrollToLevel(level)), kWayBack);
}

void LayerScrollMap::hintChaseGirlAtNextMap() {
    dismiss(m_rivalBadge);
    const Weak bubble = addRivalBubble();
    StageConstantUI::getInstance()->hideSideButtonAnimate();
    m_rival->stopAll();
    m_rival->setPosition(250, mapSize().height - 420);
    popUp(m_rival, 0.5f);
    popUp(bubble, 1);

    const auto awaitTap = [this, bubble] {
        // The touches are still closed since moveChaseGirl. This node in the scene, put above the
        // lock, takes the tap that opens them again.
        Node* catcher = Ui{CSceneStage::getInstance()}.group().z(kOverTheLockZ);
        onTap(catcher, [this, bubble, catcher] {
            CSceneStage::getInstance()->openTouch();
            StageConstantUI::getInstance()->showSideButtonAnimate();
            if (m_rival) showChaseGirlAtNextMap(); // unless the race has ended meanwhile
            if (bubble) bubble->leaveParent();
            leadBackFromRival();
            catcher->leaveParent();
        });
    };
    play(this, {kPop, awaitTap});
}

Node* LayerScrollMap::addRivalBubble() {
    constexpr TextStyle kSpeech{.size = 44, .color = 0xAC2600FF};
    const Size map = mapSize();
    const Size box{map.width - 300, 200}, size{map.width - 120, box.height + 120};
    const bool moreLevels = m_lastLevel < CDataGame::getInstance()->getTotalLevelCurrentVersion();

    const auto bubble = m_scroll.slice("free_floor_bg1.png", {60, 60, 24, 24}, size).z(MapZ::Bubble);
    bubble.anchor(0.5f, 1).at(map.width / 2, map.height - 350).named("chaseBubble");
    bubble.picture("free_floor_bg3.png").anchor(0.5f, 1).at(size.width / 2, size.height + 9);
    bubble
        .field(moreLevels ? "naughtyfairy_mapchanged" : "naughtyfairy_mapover", kSpeech, box, 24,
               Align::Start)
        .centred()
        .z(1);
    return bubble;
}

bool LayerScrollMap::showChaseGirlAtNextMap() {
    dismiss(m_rival);
    const bool playerHere = getLevelBtnWithLevel(CDataSave::getInstance()->getCurrentMaxUnlockLevel());
    // The badge shows only in the chapter that holds the player's highest unlocked level, and not
    // in the last chapter, which has no next map.
    if (!playerHere || m_chapter == CDataGame::getInstance()->getTotalChapterNum()) {
        dismiss(m_rivalBadge);
        return false;
    }
    if (m_rivalBadge) return true;
    const auto badge = m_scroll.skeleton("spine_ui_hideandseek_touxiang").z(MapZ::Rival).named("chaseBadge");
    badge.at(mapSize().width / 2, mapSize().height - 320).touchArea({180, 180}, openChase).at(0, 80);
    perform(badge, "in", "breath");
    m_rivalBadge = badge.get();
    return true;
}

void LayerScrollMap::removeChaseGirl() {
    dismiss(m_rival);
    dismiss(m_rivalBadge);
}
