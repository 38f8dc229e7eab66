#include "level/screens/end/EventFailWarnings.h"

#include <algorithm>
#include <numeric>

#include "engine/particles.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "events/race/UserDataActivityChase.h"
#include "events/race/UserDataActivityCooking.h"
#include "events/savings/UserDataActivityLuckyBalloon.h"
#include "gamedata/PlayedLevel.h"
#include "ui/awards/AwardRows.h"
#include "ui/widgets/RichLabel.h"

using namespace ui;

namespace {

constexpr char kCross[] = "common_res_fork_sign.png";

int balloonGrade() {
    return UserDataActivityLuckyBalloon::getInstance()->checkBalloonGrade(Play_LevelID,
                                                                          StageTypeEnum(Play_StageType));
}

int gatheredMaterials() {
    return std::accumulate(DataCooking.level_counts.begin(), DataCooking.level_counts.end(), 0);
}

int pendingPassPoints() {
    int points = 0;
    bool doubled = false;
    UserDataActivitySorbelPass::getInstance()->checkChallengeInfo(points, doubled);
    return points;
}

bool passHasNextLevel() {
    return DataSorbelPass.level >= 0 && DataSorbelPass.level < DataSorbelPass.levelCount();
}

int passTarget() {
    return passHasNextLevel() ? DataSorbelPass.levelAwards[DataSorbelPass.level].score
                              : DataSorbelPass.levelScore;
}

} // namespace

// ---- the lucky balloon

bool LayerLuckyBalloonFail::checkShowFaildLayer() {
    return balloonGrade() > 0 && showInLevel(make<LayerLuckyBalloonFail>());
}

bool LayerLuckyBalloonFail::init() {
    constexpr const char* kSkins[] = {"5-0", "4-5", "3-4", "2-3", "1-2"}; // by grade, from 1

    makeWarning("LayerLuckyBalloonFail", "lucky_reduce", 0.65f);
    const char* skin = kSkins[std::clamp<int>(balloonGrade(), 1, std::size(kSkins)) - 1];
    const auto balloon = m_panel.skeleton("spine_luckyballoon_faild", {}, skin).centred().z(10).shown(false);
    play(this, {0.5, [balloon] { perform(balloon.shown(true), "start", "breath"); }});
    intoAnimate();
    return true;
}

// ---- the cooking

bool LayerCookingFail::checkShowFaildLayer() {
    return UserDataActivityCooking::getInstance()->collecting && gatheredMaterials() > 0 &&
           showInLevel(make<LayerCookingFail>());
}

bool LayerCookingFail::init() {
    makeWarning("LayerCookingFail", "sorbelstore_giveup", 0.66f);
    const auto pieces = m_board.picture("hintlayer_cooking_chess.png").at(450, 270);
    pieces.picture(kCross).scale(0.7f).at(pieces->contentSize().width / 2, -50);
    pieces
        .label(plain("x%d", gatheredMaterials()),
               {.font = Font_TTF_FZCY, .size = 60, .outline{0x6E1A03FF, 2}})
        .anchor(0, 0.5f)
        .at(280, 50);
    intoAnimate();
    return true;
}

// ---- the season pass

bool LayerSorbelPassFail::checkShowFaildLayer() {
    const int points = pendingPassPoints();
    const bool moreToEarn = passHasNextLevel() || DataSorbelPass.gold < DataSorbelPass.maxGold;
    return points > 0 && moreToEarn && int64_t(DataSorbelPass.score) + points >= passTarget() &&
           showInLevel(make<LayerSorbelPassFail>());
}

bool LayerSorbelPassFail::init() {
    makeWarning("LayerSorbelPassFail", "Sorbelpass_041", 0.62f, 28);
    loadSheet("popup_sorbelpass_#0");
    makeProgress(m_panel.group().scale(1.1f).at(m_message->position() - Vec2{10, 250}));
    intoAnimate();
    return true;
}

// The warning only comes when the points would have reached the target, so the bar is always full.
void LayerSorbelPassFail::makeProgress(Ui<Node> holder) {
    constexpr TextStyle kFigure = TextStyle{.color = 0xFFFBC0FF}.edged(0x692B2BFF, 4, -4);
    holder.piecePanel("sorbelpass_progress_bg_1.png", {600, 99}, {42, 45, 2, 9}, UiUtils::LeftRight);
    holder.picture("act_sorbelpass_icon.png").at(-270, 20).z(2);
    holder.slice("common_progress_bar.png", {20, 18, 2, 2}, {590, 48}).anchor(0, 0.5f).at(-275, 6).z(1);
    holder.label(plain("%d/%d", passTarget(), passTarget()), kFigure.sized(92)).scale(0.5f).at(0, 6).z(2);
    if (passHasNextLevel()) {
        constexpr TextStyle kLevel = TextStyle{.size = 104, .color = 0xFEFABEFF}.edged(0x5A2496FF, 4, -4);
        const auto badge = holder.picture("sorbelpass_point_1.png").at(300, 0).z(2);
        badge.label(plain(DataSorbelPass.level), kLevel).scale(0.5f).at(71, 80);
    } else {
        const auto gold = holder.picture("common_shop_jinbi_04.png").scale(0.6f).at(280, 25).z(2);
        gold.label(plain(DataSorbelPass.levelGold), kFigure.sized(112)).scale(0.8f).at(150, 50);
    }
}

// ---- the chase

using Chase = UserDataActivityChase;

bool LayerChaseFail::checkShowFaildLayer() {
    return Chase::getInstance()->checkShowFailLayer() != Chase::NoWarning &&
           showInLevel(make<LayerChaseFail>());
}

bool LayerChaseFail::init() {
    makeWarning("LayerChaseFail", plain(""), 0.66f);
    const Chase::FailWarning cost = Chase::getInstance()->checkShowFailLayer();
    if (cost == Chase::SheKeepsHerRun) showHerRun();
    if (cost == Chase::CatchMissed) showMissedAward();
    if (cost == Chase::SheIsOutOfReach) showLostGift();
    intoAnimate();
    return true;
}

void LayerChaseFail::showHerRun() {
    static constexpr TextStyle kLevel =
        TextStyle{.font = Font_TTF_FZCY, .size = 66}.edged(0x1D6C08FF, 3, -10);
    m_message->setString(translated("naughtyfairy_failed_1"));
    const auto run = m_panel.skeleton("spine_ui_hideandseek_remind").centred().shown(false);
    perform(run, "start");
    const auto addLevel = [run](Name boneName, int level) {
        if (const engine::Bone* bone = run->bone(boneName))
            run.label(plain(level), kLevel).at(bone->x, bone->y);
    };
    play(this, {0.7, [=] {
                    addLevel("control_1", DataChase.shown_level);
                    addLevel("control_2", DataChase.dest_level);
                    perform(run.shown(true), "start");
                }});
}

void LayerChaseFail::showMissedAward() {
    constexpr float kRowWidth = 600, kRowMiddle = 660;
    m_message->setString(translated("naughtyfairy_failed_2"));
    addFairy({230, 480});
    const auto round = DataChase.chase_index.find(DataChase.cur_stage);
    if (const Awards goods = awardsOf(round == DataChase.chase_index.end() ? "" : round->second.awards);
        !goods.empty())
        awardRow(m_panel.group().z(1), AwardPage_ChaseFail, goods, {kRowMiddle, 650},
                 kRowWidth / goods.size());
    m_panel.picture(kCross).scale(0.8f).at(kRowMiddle, 490);
}

void LayerChaseFail::showLostGift() {
    m_panel
        .add(createRichLabel(800,
                             {{translated("naughtyfairy_failed_3"), kMessage},
                              {translated("naughtyfairy_failed_4"), kMessage.colored(0xFFE13DFF)}},
                             Align::Centre))
        .at(m_message->position());
    addFairy({360, 480});
    m_panel.picture("hintlayer_giftbox.png").scale(0.8f).at(660, 590).picture(kCross).atShare(0.5f, 0);
}

// Her dust lies on the layer, so that it stays behind when the panel moves.
void LayerChaseFail::addFairy(Vec2 place) {
    const auto fairy = m_panel.skeleton("spine_npc_1_1").scale(0.48f).z(1).at(place);
    perform(fairy, {}, "breath2");
    follow(self().particles("home_par01.plist").scale(fairy->scale()).named("emitter"), fairy, "bz");
}
