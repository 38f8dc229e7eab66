/*
 * Shows the checkpoints and the chest of the daily challenge from the saved records, and plays
 * what a finished level has changed. updateUI reads the records into m_records and sets each
 * checkpoint's animation and stars and then the chest from them, again at each update message. A
 * tap on an open checkpoint opens its level, while the chest is tested by hand in onTouchBegan.
 * After a level, tryShowStarUp comes first, and the delay it answers goes to showLevelUnlock,
 * which closes the touches until it has offered the next level.
 */
#include "map/daily/LayerDailyStage.h"

#include <algorithm>
#include <utility>

#include "core/Constants.h"
#include "events/minor/DailyChest.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DebugSwitches.h"
#include "gamedata/PlayedLevel.h"
#include "map/MapShows.h"
#include "map/scene/CSceneStage.h"
#include "map/scene/MapPopups.h"
#include "popups/awards/PopupLayerAward.h"
#include "social/SorbelFacebookManager.h"
#include "storage/DataSave.h"
#include "ui/Sounds.h"
#include "ui/nodes/Backdrop.h"
#include "ui/notices/FullStorage.h"

using namespace ui;
using engine::Button;

namespace {

// A checkpoint's animations, which are its states too.
constexpr Name kLocked = "close", kCurrent = "normal", kWon = "open";
constexpr float kStarScale = 0.8f;
constexpr TextStyle kNumber{.font = Font_TTF_FZCY, .size = 50};

Node* addNumber(Ui<Skeleton> figure, int level, uint32_t outline) {
    Node* number = figure.label(plain(level), kNumber.outlined(outline, 5));
    follow(number, figure, "control_shuzi", {5, -10});
    return number;
}

} // namespace

bool LayerDailyStage::init() {
    setName("LayerDailyStage");
    engine::listenForTouches(this, false, [this](Touch* touch, Event*) { return onTouchBegan(touch); });
    listen(this, Msg_DailyChallenge_Update, [this] { updateUI(); });
    initUi();
    return true;
}

void LayerDailyStage::initUi() {
    const auto island = Ui{this}.picture("single/gamemap_dailychallenge_bg.jpg").at(VisibleRect::center());
    island.scale(backdropScale(island));
    perform(island.skeleton("spine_gamemap_icecream_island").centred(), "", "animation");
    for (int level = 1; level <= kLevels; ++level)
        m_checkpoints.push_back(makeCheckpoint(island, level));
    resourceLoad("", "spine_game_baoxiang_#0.webp");
    // The tag is the level whose award a tap claims; onTouchBegan reads it back.
    m_chest = island.skeleton("spine_game_baoxiang").tagged(kLevels).layout("giftBox");
    applyLayout(this, "LayerChristmas");

    // The figures have their places only after applyLayout, so the unseen buttons are laid over
    // them here.
    for (const Checkpoint& point : m_checkpoints)
        point.button->setPosition(point.figure->position() - Vec2{10, 0});
    updateUI();
}

LayerDailyStage::Checkpoint LayerDailyStage::makeCheckpoint(Ui<Node> island, int level) {
    Checkpoint point;
    point.figure =
        island.skeleton("spine_ui_icecream_island_btn_checkpoint").z(1).layout(filled("button_%d", level));
    point.lockedNumber = addNumber(point.figure, level, 0x636668FF);
    point.openNumber = addNumber(point.figure, level, 0x3477B7FF);
    for (int count = 1; count <= int(point.stars.size()); ++count) {
        const auto stars = point.figure.picture(filled("gamemap_stage_star%d.png", count));
        point.stars[count - 1] = stars.at(0, -60).scale(kStarScale).named(filled("star_%d", count));
    }

    const auto pictures = Button::Pictures::fromFrames("gamemap_dailychallenge_icon_pass.png", {},
                                                       "gamemap_dailychallenge_icon_notpass.png");
    point.button =
        island.add(make<Button>(pictures), 1).tagged(level).named(filled("dailyBtn_%d", level)).opacity(0);
    point.button->setHandler([level](Button*, Button::Event event) {
        if (event == Button::Event::Released) openLevelOnMap(level, StageType_Daily);
    });
    return point;
}

void LayerDailyStage::updateUI() {
    const CDataSave& save = *CDataSave::getInstance();
    m_records.clear();
    save.getDailyStageData(m_records);
    // From here on a record's index stands for its level, index 0 for level 1, in chestRecord too.
    // Unsorted, the stars would land on the wrong checkpoints.
    std::ranges::sort(m_records, {}, &DailyStageData::level);

    for (size_t i = 0; i < m_checkpoints.size(); ++i) {
        const int stars = i < m_records.size() ? m_records[i].star : 0;
        const bool current = int(i) + 1 == save.getDailyMaxUnlockLevel() || Debug::DailyChallenge.isOn();
        // Stars win over being current. With stars on levels 1 and 2 and level 3 unlocked, the
        // five show open, open, normal, close, close.
        showState(m_checkpoints[i], stars > 0 ? kWon : current ? kCurrent : kLocked);
        showStars(m_checkpoints[i], stars);
    }

    const DailyStageData* last = chestRecord();
    // Closed until level 5 has a star, kelingqu while its award is still 0, and open after that.
    perform(m_chest, "",
            !last || last->star < 1 ? "close_breath"
            : last->award == 0      ? "kelingqu"
                                    : "open_breath");
}

void LayerDailyStage::showState(const Checkpoint& point, Name animation) {
    const bool open = animation != kLocked;
    point.button->setEnabled(open);
    point.openNumber->setVisible(open);
    point.lockedNumber->setVisible(!open);
    // An animation that already runs is left alone, so a refresh does not start it over.
    if (point.figure->animation() != animation) perform(point.figure, "", animation);
}

void LayerDailyStage::showStars(const Checkpoint& point, int stars) {
    for (size_t i = 0; i < point.stars.size(); ++i)
        point.stars[i]->setVisible(int(i) + 1 == stars);
}

// ---- the chest

const DailyStageData* LayerDailyStage::chestRecord() const {
    // The pointer leads into m_records and is void once updateUI has cleared them.
    return m_records.size() >= kLevels ? &m_records[kLevels - 1] : nullptr;
}

// Never takes the touch.
bool LayerDailyStage::onTouchBegan(Touch* touch) {
    const DailyStageData* last = chestRecord();
    if (!visible() || !last || !m_chest->box().contains(m_chest->parent()->toLocal(touch->point())))
        return false;
    playSound(kButtonSound);
    if (last->award != 0) return false;
    // Without a star on level 5, the tap only shows what there is to win.
    if (last->star < 1) {
        addToMap(PopupLayerAward::create(DataDailyChallenge.awards, 4, translated("challenge")));
        return false;
    }
    perform(m_chest, "", "open_breath");
    playSound(kGiftSound);
    openGift(m_chest->tag());
    return false;
}

void LayerDailyStage::openGift(int level) {
    if (DataDailyChallenge.awards.empty()) return;
    // Nothing is claimed without room to save it. updateUI runs either way and turns the chest
    // from open_breath to whatever the records say.
    const bool kept = hasRoomToSave(CSceneStage::getInstance());
    if (const std::string award = kept ? claimDailyChest(level) : ""; !award.empty())
        showAwardOnMap(award, ShareDialog_DailyGift);
    updateUI();
}

// ---- back from a level

float LayerDailyStage::tryShowStarUp() {
    constexpr float kWait = 0.5f;
    const int stars = CDataSave::getInstance()->getDailyStar(Play_LevelID);
    const int before = std::exchange(DataDailyChallenge.starsBefore, 0);
    // A negative count from before is taken as none. From 2 stars to 3 the picture of three plays;
    // from 3 to 2, or with no gain, the answer is 0 and nothing moves.
    if (stars <= std::max(before, 0) || stars > 3 || Play_LevelID > kLevels) return 0;

    const Checkpoint& point = m_checkpoints[Play_LevelID - 1];
    showStars(point, 0);
    return playStarUp(point.stars[stars - 1], stars, kStarScale, kWait);
}

void LayerDailyStage::showLevelUnlock(float delay) {
    const int level = CDataSave::getInstance()->getDailyMaxUnlockLevel();
    if (level < 1 || level > kLevels) return;
    const Checkpoint& point = m_checkpoints[level - 1];
    CSceneStage::getInstance()->closeTouch();
    // updateUI may already show the level as current, so it is locked again for the unlocking to
    // be seen.
    showState(point, kLocked);

    // The reference holds because m_checkpoints is filled in initUi and not changed afterwards.
    const auto unlock = [&point] {
        showState(point, kCurrent);
        perform(point.figure, "unlock", kCurrent);
    };
    const auto offer = [level] {
        openLevelOnMap(level, StageType_Daily);
        CSceneStage::getInstance()->openTouch();
    };
    // With a delay of 0.8 the unlocking starts at 0.8 s; at 2.3 s the level is opened and the
    // touches are freed.
    play(this, {delay, unlock, 1.5, offer});
}
