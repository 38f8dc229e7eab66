/*
 * Builds and refreshes the faces of the side buttons that need more than a picture, a title and a
 * clock. The dress functions hang named child nodes under a button, and the update functions find
 * those nodes again by the same names and fill them from the events' shared records. A dress
 * function must therefore run before the update that looks for its nodes, and a name changed in
 * one has to change in the other. Many of the updates return early for a hidden button, so such a
 * face is refreshed only while it shows.
 */
#include "map/overlay/ButtonFaces.h"

#include <algorithm>

#include "events/EventTime.h"
#include "events/collection/UserDataActivityJigsaw.h"
#include "events/collection/UserDataActivitySorbelCup.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "events/race/TreatRecord.h"
#include "events/race/UserDataActivityChase.h"
#include "events/race/UserDataActivityCooking.h"
#include "events/race/UserDataActivityEndlessTreasure.h"
#include "events/savings/UserDataActivityPiggyBank.h"
#include "map/scene/CSceneStage.h"

using namespace ui;

namespace overlay {

namespace {

// A key for the translations, not the text itself.
constexpr char kTimeIsUp[] = "sorbelstore_Time's_up";
constexpr float kWidestWord = 160;

// A node of a face, by the names that lead to it from the button.
template <class T = Node>
Ui<T> part(const SideButton& side, std::initializer_list<Name> path) {
    // Each name is looked up among the children of the node found before it, so the path has to
    // follow the nesting that the dress function built. The cast is unchecked: T must be the type
    // that the node was made with.
    Node* node = side.button;
    for (const Name name : path)
        node = node->child(name);
    return static_cast<T*>(node);
}

// Completion wins over the clock: a finished event shows its word even while its countdown still
// runs.
void showTimeUnlessCompleted(const SideButton& side, bool completed, int seconds) {
    if (!side.button->visible()) return;
    completed ? side.showWord("completed") : side.showTime(seconds);
}

} // namespace

void dressShare(SideButton& side) {
    side.button.picture("stageselect_icon_btn_share_d.png").scale(1.1f).atShare(0.5f, 0.51f).z(-2);
}

// ---- The treat, whose button is named after the face that it wears

void updateSorbelTreatIcon(SideButton& side) {
    // The button's name records which face it wears, so the work below is done only when the face
    // changes. The table's row is named "Normal" for this reason: the plain face counts as already
    // on at the start.
    constexpr int kThanksgiving = 3;
    constexpr char kFestivePicture[] = "stageselect_icon_btn_sorbeltreat_thanksgiving.png";
    const bool festive = DataSorbelTreat.festival == kThanksgiving;
    const Name face = festive ? "Thanksgiving" : "Normal";
    if (side.button->name() == face) return;
    // Without the festive picture the record itself goes back to 0, so later updates ask for the
    // normal face, and this call leaves the button as it was.
    if (festive && !engine::Frames::find(kFestivePicture)) {
        DataSorbelTreat.festival = 0;
        return;
    }

    side.button.named(face)->changeNormalButtonFrame(festive ? kFestivePicture : side.row.image);
    side.clock.at(festive ? Vec2{95, 25} : Vec2{91, 46});
    // The festive label exists only under the festive face. The plain face is reached here only by
    // a change from that one, so there is a label to remove.
    if (!festive) return part(side, {"labSorbelTreat"})->leaveParent();
    constexpr TextStyle kStyle{.font = Font_TTF_FZCY, .size = 30, .outline{0x6A0509FF, 3}};
    side.addLabel(side.button, "thanksgiving_icon", kStyle)
        .named("labSorbelTreat")
        .anchor(0.5f, 0.2f)
        .at(95, 51)
        .fit(kWidestWord);
}

// ---- The piggy bank

void dressPiggyBank(SideButton& side) {
    // Empty until updatePiggyBank finds it by its name and writes the amount.
    constexpr TextStyle kStyle{.font = Font_TTF_FZCY, .size = 36, .shadow{0, -1}};
    side.addLabel(side.button, plain(""), kStyle).named("savedGold").at(110, 32);
}

void updatePiggyBank(SideButton& side) {
    if (!side.button->visible()) return;
    const UserDataActivityPiggyBank& pig = *UserDataActivityPiggyBank::getInstance();
    const bool full = pig.getCurGold() == pig.getMaxGold();
    // Both pictures are set from here, so the bank also goes back to the row's picture once it is
    // no longer full. With 300 of 1000 saved the label reads "300/1000".
    side.button->changeNormalButtonFrame(full ? "stageselect_icon_btn_piggybank2.png" : side.row.image);
    part<Label>(side, {"savedGold"})
        ->setString(full ? translated("pig.tips.full") : filled("%d/%d", pig.getCurGold(), pig.getMaxGold()));
}

// ---- Cooking, jigsaw, race and endless treasure

void updateCooking(SideButton& side) {
    if (!side.button->visible()) return;
    // The button outlasts the playing time by keep_ui seconds. With 500 seconds left and keep_ui
    // at 300 the clock shows 200, and from 300 downwards the word takes its place.
    const int left = secondsLeft(DataCooking.countdown) - DataCooking.keep_ui;
    left > 0 ? side.showTime(left) : side.showWord(kTimeIsUp);
}

void updateJigsaw(SideButton& side) {
    showTimeUnlessCompleted(side, DataJigsaw.finished, secondsLeft(DataJigsaw.countdownId));
}

// The rival comes and goes with the button, but she waits for a player who has just caught her.
void updateChase(SideButton& side) {
    // With three entries in chase_index, stage 3 still shows the clock and stage 4 counts as
    // completed.
    showTimeUnlessCompleted(side, DataChase.cur_stage > std::ssize(DataChase.chase_index),
                            secondsLeft(DataChase.countdown) - DataChase.keep_ui);
    // The button can be updated without a map, and then there is nowhere to place or remove her.
    CSceneStage* map = CSceneStage::getInstance();
    if (!map) return;
    if (side.appeared) map->showChaseGirlAtLevel(DataChase.shown_level, false);
    if (!side.button->visible() && !UserDataActivityChase::getInstance()->checkGetGift())
        map->removeChaseGirl();
}

void dressEndlessTreasure(SideButton& side) {
    side.button.picture("stageselect_icon_btn_endless_treasure_tag.png").named("tag").atShare(0.3f, 0.8f);
}

void updateEndlessTreasure(SideButton& side) {
    // The index stands one past the end when nothing is left: of eight treasures, 7 is the last
    // and 8 means completed.
    const auto& chain = DataEndlessTreasure;
    showTimeUnlessCompleted(side, chain.cur_index == std::ssize(chain.treasure_list),
                            secondsLeft(chain.countdown));
}

// ---- The season pass

void dressSorbelPass(SideButton& side) {
    // The row has no picture to give the button a size, so it is set here. Everything hangs under
    // the emblem, so one scaling of the emblem makes the whole face bounce.
    const Size size{200, 180};
    side.button.sized(size)->setBounceEnable(true);
    const auto emblem = side.button.group(size).named(kPassEmblem).anchor(0.5f, 0.5f).centred().z(-1);
    const auto disc = emblem.picture("stageselect_icon_btn_bg1_1.png").named("disc").at(100, 90);
    const auto track = disc.picture("stageselect_icon_btn_bg1_2.png").named("track").centred();
    const auto ring =
        track.add(make<engine::ProgressSprite>(engine::Frames::get("stageselect_icon_btn_bg1_3.png")));
    // The half turn brings the ring's start and end down to where the plate covers them.
    ring.named("ring").centred().rotated(180)->setKind(engine::ProgressSprite::Kind::Ring);
    emblem.picture("stageselect_icon_sorbel_pass.png").at(120, 106).z(1);

    const auto plate = emblem.picture("stageselect_icon_btn_bg2.png").named("plate").at(100, 30).z(2);
    const auto status = plate.picture("stageselect_icon_btn_bg3.png").named("status").centred().z(1);
    constexpr TextStyle kStatus{.size = 90, .outline{0x318006FF, 8}, .shadow{0x318006FF, 0}};
    side.addLabel(status, "completed", kStatus).named("word").at(85, 24);
    // Handing the clock and the tip to the side button lets the shared code for them work on nodes
    // made here.
    side.clock = side.addLabel(plate, plain(""), kClockStyle).named("countdown").at(90, 32);
    side.tip = addTip(emblem).at(160, 150).z(5);
}

// The names repeat the nesting from dressSorbelPass, outermost first.
engine::ProgressSprite* passRing(const SideButton& pass) {
    return part<engine::ProgressSprite>(pass, {kPassEmblem, "disc", "track", "ring"});
}

// A negative level counts as level 0, and levels from levelCount on all need levelScore. The lower
// bound of 1 matters because passRingPercent divides by the result.
int passLevelNeed(int level) {
    const auto& pass = DataSorbelPass;
    const int need = level < pass.levelCount() ? pass.levelAwards[std::max(level, 0)].score : pass.levelScore;
    return std::max(need, 1);
}

// The visible part runs from 15 to 85: 50 points of 100 give 15 + 35 = 50 percent. Even no points
// give 15, which leaves 0 free to mean a ring not yet set.
float passRingPercent(int score, int need) {
    constexpr float kHidden = 15, kSeen = 70;
    return kHidden + kSeen * float(score) / float(need);
}

void updateSorbelPass(SideButton& side) {
    if (!side.button->visible()) return;
    const PassStatus status = UserDataActivitySorbelPass::getInstance()->getStatus();
    // Time is up but something is still to be claimed: the status picture then covers the clock.
    const bool over = status == PassStatus_GoldBoxLeft || status == PassStatus_AwardsLeft;
    const auto plate = part(side, {kPassEmblem, "plate", "status"}).shown(over);
    if (over) {
        const Ui word{static_cast<Label*>(plate->child("word"))};
        word->setString(translated(kTimeIsUp));
        word.fit(kWidestWord, 0.35f);
    } else {
        side.showTime(secondsLeft(DataSorbelPass.countdownId), dk::one_day_second);
    }

    // A pass not yet joined holds the ring at 0, so the first update after joining sets it from
    // the score.
    engine::ProgressSprite* ring = passRing(side);
    if (status == PassStatus_Full)
        ring->setPercent(100);
    else if (status == PassStatus_CanJoin || status == PassStatus_CanJoinFirstTime)
        ring->setPercent(0);
    else if (ring->percent() == 0) // from then on, the points that fly in move it
        ring->setPercent(passRingPercent(DataSorbelPass.shownScore, passLevelNeed(DataSorbelPass.level)));
}

// ---- The cup

void dressSorbelCup(SideButton& side) {
    const auto emblem = side.button.picture("stageselect_icon_cup.png").named(kCupEmblem).centred().z(-1);
    side.button.sized(emblem->contentSize())->setBounceEnable(true);
    side.clock = side.addLabel(emblem, plain(""), kClockStyle).named("countdown").at(110, 32);
    emblem.label(plain(""), kClockStyle.sized(64).outlined(0x6E240EFF, 4))
        .named("rank")
        .at(110, 72)
        .scale(0.5f);
    side.tip = addTip(emblem).atShare(0.8f, 0.7f);
}

void updateSorbelCup(SideButton& side) {
    if (!side.button->visible()) return;
    const auto& cup = DataSorbelCup;
    const CupStatus status = UserDataActivitySorbelCup::getInstance()->getStatus();
    // The clock runs to the moment when results are worked out, not to the end of the event: 7200
    // seconds left with 3600 for resulting show one hour. Once that is over, a rank beyond the
    // awards reads as finished: with ten awards, rank 11 does.
    if (status == CupStatus_CanJoin || status == CupStatus_Running)
        side.showTime(secondsLeft(cup.countdown_id) - cup.time_for_resulting, dk::one_day_second);
    else if (status == CupStatus_Resulting || status == CupStatus_PreviousResulting)
        side.showWord("top_Medal_Settlement");
    else
        side.showWord(cup.self_rank > std::ssize(cup.rank_awards) ? "key_finished" : "sorbelcup_open");

    // A rank of 0 stands for none, so the label stays empty.
    const bool ranked = status != CupStatus_CanJoin && cup.self_rank != 0;
    part<Label>(side, {kCupEmblem, "rank"})->setString(ranked ? std::to_string(cup.self_rank) : "");
}

} // namespace overlay
