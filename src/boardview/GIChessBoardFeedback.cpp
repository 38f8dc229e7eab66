// What a turn has earned: points, steps of the missions, and praise for a combo.

#include "boardview/GIChessBoard.h"

#include <algorithm>

#include "board/model/MatchDataPool.h"
#include "gamedata/SorbelMatchCommon.h"
#include "level/screens/scene/UIGameLayer.h"

using namespace boardview;
using namespace ui;

namespace {

// Sound for missions of the types MissionCollectA and MissionCollectB only; it plays as the icon
// sets off, not when it arrives.
constexpr int kSoundCollect = 65;
constexpr TextStyle kPoints{.size = 35, .outline{0x542F1EFF, 3}};
constexpr float kFlight = 0.48f, kFlightOfPopping = 0.64f;

struct Shout {
    int above; // matches in one turn
    int sound;
    const char* word;
    uint32_t color;
};
// Ordered from the highest threshold down, because handleEncourage takes the first row that the
// combo exceeds. A new row has to keep that order, or a lower word would win.
constexpr Shout kShouts[] = {{10, 30, "Unbelievable", 0xB34AF0FF},
                             {8, 29, "Amazing", 0xFF8A1CFF},
                             {6, 28, "Excellent", 0xFF62A5FF},
                             {4, 27, "Great", 0x249CFFFF},
                             {2, 26, "Good", 0x52CC28FF}};
constexpr TextStyle kShoutText = TextStyle{.size = 170, .outline{0xFFFFFFFF, 8}}.shadowed(0x3B3A86C0, -20);

void countOnHud(const MissionUnit& unit) {
    uiGameLayer->increaseMissionComplete(unit.missionType, unit.count);
}

// The HUD's count goes up when the icon arrives, so that the number changes with what the player
// sees. A unit without a picture has nothing to fly and is counted at once.
void flyToTarget(const MissionUnit& unit, float seconds) {
    const bool popping = unit.missionType == MissionPoppingSorbel; // it first has to come out of its bottle
    const std::string picture =
        SorbelMatchCommon::getMissionIconFileName(unit.missionType, popping ? 1 : unit.extra1);
    if (picture.empty()) return countOnHud(unit);

    const auto icon = scene().topLayer().add(ObjectCachePool::getInstance()->getNormalSpriteObject(), 7);
    icon->setFrame(picture);
    icon->setBlend(Blend::Normal);
    icon.at(CSceneGame::pointForColumnRow(unit.column, unit.row)).scale(0.75);

    // The unit is captured by value: the flight ends long after the message that brought it has
    // been handled.
    const auto arrive = [icon, unit] {
        icon.opacity(255);
        countOnHud(unit);
    };
    // The icon dims to 125 on its way, is put back to full opacity on arrival, then swells and
    // fades for 0.16 s.
    auto* flight =
        steps({together({ease(SineIn, moveTo(seconds, uiGameLayer->getMissionIconPosition(unit.missionType))),
                         fadeTo(seconds, 125)}),
               arrive, together({scaleTo(0.16, 1.2), fadeOut(0.16)}), removeSelf()});
    // The icon waits hidden for 0.25 s, 0.4 tiles above the cell, so with its flight of 0.64 s it
    // arrives after 0.89 s.
    if (popping)
        play(icon.at(icon->position() + Vec2{0, 0.4f * Cof_TileHeight}).shown(false), {0.25, show(), flight});
    else
        icon->run(flight);
}

// Returns the word at opacity 0; the caller has to fade it in and remove it.
Ui<Sprite> addShout(const Shout& shout) {
    const auto word = scene().topLayer().picture(filled("bonusText_%s.png", shout.word)).z(3);
    word.label(filled("shout_%s", shout.word), kShoutText.colored(shout.color))
        .fit(word->contentSize().width)
        .centred();
    word->setPassOpacity(true);
    return word.at(CSceneGame::getChessboardCenterPos() + Vec2{0, 3 * Cof_TileHeight}).opacity(0);
}

} // namespace

// Letters are drawn for the first frame that holds them, and the largest take milliseconds. So all words are
// there when the level is first shown, and clear.
void GIChessBoard::prepareShouts() {
    for (const Shout& shout : kShouts)
        play(addShout(shout), {removeSelf()});
}

void GIChessBoard::handleScoreUpdate(const MsgScoreUpdate& update) {
    uiGameLayer->updateScore(update.score);
    // The total is already up to date here; the labels only show where the points came from. Each
    // lives 0.7 s: 0.15 to appear, 0.4 at rest and 0.15 to rise and fade.
    for (const RecordScore& gain : *update.records) {
        const Vec2 place = CSceneGame::pointForColumnRow(gain.column, gain.row) +
                           Vec2{-Cof_TileWidth / 2, Cof_TileHeight / 2 - 10};
        const auto label = scene().scoreLayer().label(plain(gain.score), kPoints);
        play(
            label.at(place).opacity(0).z(gain.showType),
            {fadeIn(0.15), 0.4, together({moveTo(0.15, place + Vec2{0, 100}), fadeOut(0.15)}), removeSelf()});
    }
}

void GIChessBoard::handleMissionComplete(const MsgMissionUpdate& update) {
    if (!update.records) return;
    for (const RecordMission& group : *update.records) {
        // Set once for a group: units that follow a popping sorbel in the same group keep the
        // longer flight, and the next group starts from 0.48 again.
        float seconds = kFlight;
        for (const MissionUnit& unit : group.units) {
            const MissionTypeEnum type = unit.missionType;
            if (type == MissionBearBottomIce || type == MissionBearInHoney) continue; // bears fly themselves
            if (type == MissionCollectA || type == MissionCollectB) playSound(kSoundCollect);
            if (type == MissionPoppingSorbel) seconds = kFlightOfPopping;
            if (type == MissionJam)
                countOnHud(unit);
            else
                flyToTarget(unit, seconds);
        }
    }
}

void GIChessBoard::handleEncourage(int combo) {
    uiGameLayer->girlPlaySmile();
    // A combo must exceed the threshold: 2 gets no word, 3 gets "Good", and 7 passes over 10 and 8
    // and gets "Excellent". The smile above comes with every combo.
    const auto* shout =
        std::ranges::find_if(kShouts, [combo](const Shout& row) { return combo > row.above; });
    if (shout == std::end(kShouts)) return;

    playSound(shout->sound);
    // The three scalings add up to 0.24 s, the length of the fade in. With the settling, the rest
    // and the fade out, a word stays for 0.928 s.
    play(addShout(*shout).named(kShoutName),
         {together({steps({scaleTo(0.064, 1.4), scaleTo(0.096, 0.8), scaleTo(0.08, 1.1)}), fadeIn(0.24)}),
          scaleTo(0.08, 1), 0.32, together({scaleTo(0.288, 1.4), fadeOut(0.288)}), removeSelf()});
}
