/*
 * Shows how far ahead the fairy is, the gift of the current round and a bar of all rounds, and
 * plays out a catch. opened() starts a catch: a timer grows the bar, a story follows, and the
 * message that it has ended leads through onStoryEnd() to claimAward(), the award box and
 * afterAward(). DataChase.cur_stage counts from 1 and is taken to have moved on once the claim
 * succeeds, so the steps before it use cur_stage and those after it cur_stage - 1.
 */
#include <algorithm>

#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "engine/particles.h"
#include "events/race/UserDataActivityChase.h"
#include "events/race/screens/EventScreens.h"
#include "gamedata/DataGame.h"
#include "map/scene/CSceneStage.h"
#include "map/scene/MapPopups.h"
#include "popups/awards/PopupLayerBoxAward.h"
#include "storage/DataSave.h"
#include "ui/awards/AwardRows.h"
#include "ui/notices/FullStorage.h"
#include "ui/widgets/RichLabel.h"

using namespace ui;

namespace {

constexpr float kFullWidth = 800, kLeastWidth = 80, kBarHeight = 46, kIconOffset = 12;
constexpr TextStyle kHint{.size = 44, .color = 0xB44917FF};

UserDataActivityChase& chase() {
    return *UserDataActivityChase::getInstance();
}

int rounds() {
    return int(DataChase.chase_index.size());
}

// With 5 rounds, cur_stage is 5 during the last one and 6 once that has been caught.
bool isAllCaught() {
    return DataChase.cur_stage > rounds();
}

bool isOutOfReach() {
    return DataChase.dest_level > CDataGame::getInstance()->getTotalLevelCurrentVersion();
}

// A round outside the index, such as the one after the last, gives an empty string, where at()
// alone would throw.
std::string awardOf(int round) {
    return DataChase.chase_index.contains(round) ? DataChase.chase_index.at(round).awards : "";
}

// Of the bar, with so many rounds behind it.
float widthAfter(int caught) {
    // With 5 rounds and 2 caught this is 800 * 2 / 5 = 320. Dividing by at least 1 covers an empty
    // index, and the clamp covers a count below zero or above the number of rounds.
    return kFullWidth * std::clamp(float(caught) / float(std::max(rounds(), 1)), 0.0f, 1.0f);
}

} // namespace

// The race against the fairy: how far ahead she is, the gift for catching her, and the rounds so far. After a
// catch it tells the stories around the award.
class PopupLayerActChaseMain : public PopupLayerBase {
public:
    bool init() override;
    void layerClose() override;

private:
    void initUI();
    void initProgress();
    void drawProgress(float width);
    void refreshHint();
    void refreshGift();
    bool onTouchBegan(Vec2 point);

    void opened();
    void updateProgress(float dt, float target);
    void onStoryEnd(const std::string& key);
    void claimAward();
    void afterAward();

    void onClickBtnChase();
    void moveMarker() const;

    Ui<Node> m_content, m_hintHolder, m_awards, m_progressBg, m_progressIcon, m_chaseButton;
    Ui<NineSlice> m_progressBar;
    Ui<Skeleton> m_fairy, m_gift;
    float m_progressShown = 0;
    bool m_fairyReacts = false;
    // Stays set after the claim, because both ways of leaving use it to decide whether the marker
    // moves.
    bool m_caught = false;
    int m_caughtAt = 0; // her level then
};

// initUI() comes first, since both refreshes fill nodes that it makes. They run again after an
// award, so whatever changes with the round belongs in them.
bool PopupLayerActChaseMain::init() {
    initUI();
    refreshHint();
    refreshGift();
    intoAnimate([this] { opened(); });
    engine::listenForTouches(m_panel, true,
                             [this](Touch* touch, Event*) { return onTouchBegan(touch->point()); });
    listen(this, Msg_StoryPlayEnd, [this](void* key) {
        if (key) onStoryEnd(*static_cast<const std::string*>(key));
    });
    return true;
}

// ---- what it shows

void PopupLayerActChaseMain::initUI() {
    const auto panel = makeFrame({.name = "PopupLayerActChaseMain",
                                  .sheet = "popup_chase_#0",
                                  .panel = "single/level_information_box.png",
                                  .panelName = "bgpanel",
                                  .title = "naughtyfairy_title",
                                  .titleAt{530, 1330},
                                  .closeName = "closeBtn",
                                  .closeAt{933, 1190}});
    panel.button("chase_btn_help.png", [this] { showHelp(this, PopupLayerEnum_ActChaseHelp); })
        .named("helpBtn")
        .at(127, 1210);
    m_chaseButton =
        panel.button("common_btn_green_9.png", [this] { onClickBtnChase(); })
            .title("naughtyfairy_keeplook", kButtonText.sized(80).outlined(0x00000097, 4), {316, 96})
            .named("chaseBtn")
            .at(530, 136)
            .scale(0.88f);

    m_content = panel.picture("chase_content.png").at(530, 720);
    m_hintHolder = m_content.group().named("hint").at(388, 96);
    m_fairy = m_content.skeleton("spine_npc_1_1").named("fairy").at(610, 370).scale(-0.4f, 0.4f);
    perform(m_fairy, "", "breath2");
    follow(self().particles("home_par01.plist").named("emitter").scale(0.4f), m_fairy, "bz");
    m_gift = m_content.skeleton("spine_tx_hideandseek_gift").at(288, 310);
    m_awards = m_content.group().z(1);
    initProgress();
}

void PopupLayerActChaseMain::initProgress() {
    m_progressBg = m_panel.piecePanel("chase_progressing_bg.png", {824, 75}, {350, 35, 32, 5}).at(525, 280);
    m_progressBar = m_progressBg.slice("chase_progressing.png", {35, 20, 10, 6}, {kFullWidth, kBarHeight});
    m_progressBar.anchor(0, 0.5f).at(10, 38);
    // Rounds already caught get no box. Each box stands where the bar will end once its round is
    // caught: of 5 rounds, the third is at 12 + 480 = 492.
    for (int round = std::max(DataChase.cur_stage, 1); round <= rounds(); ++round) {
        const auto box =
            m_progressBg.button(round == rounds() ? "chase_giftbox_2.png" : "chase_giftbox_1.png", {});
        box.named(filled("giftBox%d", round)).scale(0.45f).at(kIconOffset + widthAfter(round), 45).z(1);
        box->onClick([box, round] { previewGift(placeOnScreen(box), 80, awardOf(round)); });
    }
    m_progressIcon = m_progressBg.picture("chase_girl.png").scale(0.65f);
    drawProgress(widthAfter(DataChase.cur_stage - 1));
}

// A short bar is squeezed as a whole, since its round ends can't overlap.
void PopupLayerActChaseMain::drawProgress(float width) {
    // Kept unsqueezed, since updateProgress() continues from it. A width of 40 gives a bar of 80
    // at half scale, while the icon follows the true width.
    m_progressShown = width;
    m_progressBar.sized({std::max(width, kLeastWidth), kBarHeight})
        .scale(std::min(width / kLeastWidth, 1.0f), 1);
    m_progressIcon.at(kIconOffset + width, 120);
}

void PopupLayerActChaseMain::refreshHint() {
    const auto say = [this](const char* key) { m_hintHolder.field(key, kHint, {700, 150}); };
    const int lead = DataChase.dest_level - CDataSave::getInstance()->getCurrentMaxUnlockLevel();
    m_hintHolder->removeChildren();
    // Tested before the lead, which says nothing once there is no one to chase. onClickBtnChase()
    // tests the same two conditions, so the button's new title and its action must change
    // together.
    if (isAllCaught() || isOutOfReach()) {
        say(isAllCaught() ? "naughtyfairy_dialog4" : "naughtyfairy_dialog5");
        m_progressBg.shown(false);
        titleOf(m_chaseButton)->setString(translated("currency_ok"));
    } else if (lead > 1) {
        m_hintHolder.add(createRichLabel(700,
                                         {{translated("naughtyfairy_dialog1"), kHint},
                                          {std::to_string(lead), kHint.colored(0xFF3939FF)},
                                          {translated("naughtyfairy_dialog2"), kHint}},
                                         Align::Centre));
    } else {
        say("naughtyfairy_dialog3");
    }
}

// The gift has an animation for each number of awards, also for none; two of them leave its first bone free.
void PopupLayerActChaseMain::refreshGift() {
    constexpr size_t kMostAwards = 4;
    m_awards->removeChildren();
    Awards awards = awardsOf(awardOf(DataChase.cur_stage));
    // Shortens only what is drawn; the claim doesn't pass through here.
    awards.resize(std::min(awards.size(), kMostAwards));
    perform(m_gift, "", std::to_string(awards.size()));
    // Two awards sit on control_2 and control_3; any other number starts at control_1.
    int bone = awards.size() == 2 ? 2 : 1;
    for (const Award& award : awards)
        follow(m_awards.add(UiAwardFactory::create(AwardPage_ChaseMain, award.type, award.count)), m_gift,
               filled("control_%d", bone++));
}

bool PopupLayerActChaseMain::onTouchBegan(Vec2 point) {
    if (m_fairyReacts) return false;
    if (!m_fairy->box().contains(m_content->toLocal(point))) return true;
    m_fairyReacts = true;
    perform(m_fairy, "skill", "breath2");
    // The flag is cleared by time and not by the end of the animation, so a longer "skill" needs a
    // longer wait here.
    play(m_fairy, {1, [this] { m_fairyReacts = false; }});
    return true;
}

// ---- the catch: the bar grows, a story, the award, another story

void PopupLayerActChaseMain::opened() {
    // exchange() clears the flag as it reads it, so the guidance comes once. It goes before a
    // catch, which this call then doesn't look at.
    if (std::exchange(chase().dialogue_guide_pending, false))
        return chase().showStoryLayer(DataStoryChase::GuidanceAtDialogues, 1, ChaseStory_GuidanceAtDialogues);
    if (!chase().checkGetGift()) return;
    m_caught = true;
    // Kept before the claim, because dest_level may differ by the time moveMarker() needs both
    // ends of the way.
    m_caughtAt = DataChase.dest_level;
    beginWait(this, kNoSpinner);
    // The target counts the current round as caught: in round 2 of 5 the bar grows from 160 to
    // 320, a little over half a second at 300 units a second.
    every(0, "catch",
          [this, target = widthAfter(DataChase.cur_stage)](float dt) { updateProgress(dt, target); });
}

void PopupLayerActChaseMain::updateProgress(float dt, float target) {
    constexpr float kSpeed = 300; // units a second
    // min() makes the last step land exactly on the target, which is what lets the check below end
    // the timer.
    drawProgress(std::min(m_progressShown + kSpeed * dt, target));
    if (m_progressShown < target) return;
    // The timer must stop before the story starts, or the next frame would start it again.
    // endWait() answers the beginWait() in opened().
    stopTimer("catch");
    endWait(this);
    chase().showStoryLayer(DataStoryChase::GetGiftBefor, DataChase.cur_stage, ChaseStory_GetGiftBefor);
}

void PopupLayerActChaseMain::onStoryEnd(const std::string& key) {
    if (key == ChaseStory_GuidanceAtDialogues) showOnMap(PopupLayerEnum_ActChaseHelp);
    if (key == ChaseStory_GetGiftBefor) claimAward();
}

void PopupLayerActChaseMain::claimAward() {
    constexpr int kBox = 1, kLastBox = 7, kBoxZ = 100;
    const std::string award = chase().tryClaimAward();
    // No award box opens in this case, so afterAward() isn't reached and the panel stays as it is.
    if (award.empty()) return void(hasRoomToSave(this)); // which tells the player
    add(PopupLayerBoxAward::create(
            isAllCaught() ? kLastBox : kBox, award, "", [this] { afterAward(); }, this),
        kBoxZ);
    // The claimed round is now the one before cur_stage. Its box is looked up by name and skipped
    // if it was never made.
    if (Node* box = m_progressBg->child(filled("giftBox%d", DataChase.cur_stage - 1))) box->setVisible(false);
    CSceneStage* map = CSceneStage::getInstance();
    if (map && (isAllCaught() || !chase().checkShowIcon())) map->removeChaseGirl();
}

void PopupLayerActChaseMain::afterAward() {
    refreshHint();
    refreshGift();
    // Closing here leads through layerClose() to the finish story, in place of the story after the
    // gift.
    if (!chase().checkShowIcon()) return layerClose();
    chase().showStoryLayer(DataStoryChase::GetGiftAfter, DataChase.cur_stage - 1, ChaseStory_GetGiftAfter);
}

// ---- leaving

void PopupLayerActChaseMain::layerClose() {
    closeThen([this] {
        if (m_caught && !isAllCaught() && chase().checkShowIcon())
            moveMarker();
        else
            chase().tryShowFinishStory();
        // The members are read above, before the layer leaves its parent; nothing after this line
        // may touch them, since leaving can end the layer's life.
        leaveParent();
        PopupLayerManager::getInstance()->clear();
    });
}

void PopupLayerActChaseMain::onClickBtnChase() {
    closeThen([this] {
        // The endings are tested first, so that after the last catch the button leads to the
        // finish story and not to a moving marker. A level opens only when there was no catch
        // either.
        if (!chase().checkShowIcon() || isAllCaught() || isOutOfReach())
            chase().tryShowFinishStory();
        else if (m_caught)
            moveMarker();
        else if (CSceneStage* map = CSceneStage::getInstance())
            map->openStageInfoWithMaxLevel();
    });
}

void PopupLayerActChaseMain::moveMarker() const {
    if (CSceneStage* map = CSceneStage::getInstance()) map->moveChaseGirl(m_caughtAt, DataChase.dest_level);
}

bool UserDataActivityChase::tryShowFinishStory() {
    if (!checkFinishLayer()) return false;
    // A cur_stage of 4 means 3 catches, and that number picks the story. Without a catch there is
    // a separate story, numbered 1.
    const int catches = DataChase.cur_stage - 1;
    if (catches == 0)
        showStoryLayer(DataStoryChase::FinishZero, 1, ChaseStory_FinishZero);
    else
        showStoryLayer(DataStoryChase::Finish, catches, ChaseStory_Finish);
    return true;
}

POPUP_MAKER(PopupLayerActChaseMain)
