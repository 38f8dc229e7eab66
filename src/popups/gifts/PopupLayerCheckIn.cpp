#include <algorithm>

#include "ads/AdsControler.h"
#include "ads/VideoGifts.h"
#include "gamedata/DataGame.h"
#include "gamedata/SorbelMatchCommon.h"
#include "gamedata/ThisDay.h"
#include "platform/StatisticManager.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "platform/analytics/PlayerMilestones.h"
#include "popups/awards/AwardStage.h"
#include "storage/DataSave.h"
#include "ui/awards/AwardRows.h"
#include "ui/awards/HiddenAwards.h"
#include "ui/nodes/SwallowTouchLayer.h"
#include "ui/notices/FullStorage.h"
#include "ui/popup/PopupLayerBase.h"
#include "ui/widgets/RichLabel.h"

using namespace ui;

namespace {

constexpr int kWeek = 7;
constexpr int kBoxSound = 41;
constexpr int kCoverZ = 99, kStageZ = 100;
constexpr float kFrame = 1 / 60.f;
constexpr TextStyle kDouble{.font = Font_TTF_FZCY, .size = 68, .color = 0xFFFA64FF, .outline{0x99410DFF, 6}};
constexpr TextStyle kDayClaimed{.size = 50, .color = 0x34A00DFF, .shadow{0x6C975F9A, -5}};
constexpr TextStyle kDayToday{.size = 50, .outline{0x00A83507, 5}, .shadow{0xA835079A, -5}};
constexpr TextStyle kDayLater{.size = 50, .color = 0xAA3100FF, .shadow{0xC8914F9A, -5}};
constexpr TextStyle kVideo{.font = Font_TTF_FZCY, .size = 60, .color = 0xFFF6DEFF};

Text dayText(int index) {
    return filled("daily_reward_days_%d", index + 1);
}

Vec2 aboveCentre(float y) {
    return VisibleRect::center() + Vec2{0, y};
}

Ui<Node> getCheckInAward(const Parent& parent, const std::string& award) {
    const auto holder = parent.group();
    awardRow(holder, AwardPage_CheckIn, awardsOf(award), {}, 290);
    return holder;
}

} // namespace

// The week of daily gifts. Today's box opens by itself, which claims it; a video then earns it a second time.
class PopupLayerCheckIn : public PopupLayerBase {
public:
    bool init() override;
    void update(float dt) override;

private:
    struct DayBox {
        Ui<Node> box, icon, doubleMark;
        Ui<Label> day;
    };

    void readCheckIn() { CDataSave::getInstance()->getCheckInData(m_canClaim, m_checkInDays, m_checkInType); }
    void initUI();
    DayBox addBox(int index);
    void updateCheckInUI();
    void checkInBtnCallback();
    void addCover();
    void dropBox(int day);
    void releaseAward();
    Ui<WbxButton> addClaimButton(Name picture, float y, Call click);
    void addClaimButtons();
    void clickClaimBtn(bool withVideo);
    void clearStage();

    bool m_canClaim = false, m_isDoubled = false, m_accepted = false;
    int m_checkInDays = 0, m_checkInType = 0; // days claimed in this week; which week's awards
    std::vector<CheckInData> m_awardList;
    std::vector<DayBox> m_boxes;

    std::string m_todaysAward;
    Ui<Node> m_blocker, m_cover, m_ribbon, m_award, m_videoButton, m_noVideoButton;
    Ui<Skeleton> m_boxSpine, m_light;
    std::vector<WbxButton*> m_claimButtons; // empty until the award has landed
};
POPUP_MAKER(PopupLayerCheckIn)

bool PopupLayerCheckIn::init() {
    readCheckIn();
    m_awardList = CDataGame::getInstance()->getFixedTypeCheckInData(m_checkInType);
    initUI();
    updateCheckInUI();
    intoAnimate();
    m_blocker = self().add(SwallowTouchLayer::create(Size{}), kCoverZ).named("forbidCloseLayer");
    play(this, {0.5, [this] { checkInBtnCallback(); }});
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ShowDailyLayer);
    offerVideo(this, "QianDao");
    return true;
}

// --- The week ---

void PopupLayerCheckIn::initUI() {
    makeFrame({.name = "LayerCheckIn",
               .panel = "single/level_information_box.png",
               .panelName = "level_information_box",
               .title = "daily_reward",
               .titleAt{530, 1332}});
    makeCloseButton().at(940, 1194).z(100);
    for (int i = 0; i < std::min<int>(m_awardList.size(), kWeek); ++i)
        m_boxes.push_back(addBox(i));
}

PopupLayerCheckIn::DayBox PopupLayerCheckIn::addBox(int index) {
    const bool wide = index == kWeek - 1;
    const auto box = m_panel.picture(wide ? "daily_reward_box_bg1.png" : "daily_reward_box.png");
    box.named(filled("day%d", index + 1));
    box.at(wide ? Vec2{540, 246} : Vec2{270.f * (index % 3 + 1), 896 - 326.f * (index / 3)});
    const auto [width, height] = box->contentSize();

    const auto gift = box.picture(filled("daily_reward_giftbox_%d.png", index + 1)).named("iconSprite");
    gift.at(width / 2, height / 2 + (wide ? 15 : 0)).z(1);
    if (wide) gift.picture("daily_reward_box_bg2.png").named("iconBg").at(150, 150).z(-1);
    const auto panel = box.picture(wide ? "daily_reward_dayqi_box_bg.png" : "daily_reward_box_d.png");
    panel.named("dayPanel").centred().z(2);
    return {box, gift,
            panel.label(plain("x2"), kDouble).named("labRedouble").atShare(wide ? 0.98 : 0.85, 0.15),
            box.label(dayText(index), kDayLater)
                .named("labDay")
                .at(width / 2, 0.23f * height - (wide ? 10 : 0))
                .z(3)};
}

void PopupLayerCheckIn::updateCheckInUI() {
    for (int i = 0; i < std::ssize(m_boxes); ++i) {
        auto& [box, icon, doubleMark, day] = m_boxes[i];
        const bool claimed = i < m_checkInDays, today = i == m_checkInDays && m_canClaim;
        UiUtils::updateLabel(day, dayText(i), claimed ? kDayClaimed : today ? kDayToday : kDayLater);
        doubleMark.shown(m_isDoubled && i + 1 == m_checkInDays);
        if (!claimed) {
            UiUtils::deepColor(icon, today ? Color3B{255, 255, 255} : engine::kGrey);
            continue;
        }
        icon->leaveParent();
        // Smaller than on the stage, so that its count stays clear of the day.
        icon = getCheckInAward(box, m_awardList[i].award)
                   .named("iconSprite")
                   .atShare(0.5, 0.64)
                   .scale(0.66)
                   .z(1);
    }
}

// --- Today's box ---

void PopupLayerCheckIn::checkInBtnCallback() {
    const int day = CDataSave::getInstance()->playerCheckIn();
    if (day < 0) { // such as on a full disk
        thisDay.visit.checkInFailed = true;
        m_blocker->leaveParent();
        return void(hasRoomToSave(this)); // which tells the player
    }
    readCheckIn(); // the day may have changed since the popup opened
    m_awardList = CDataGame::getInstance()->getFixedTypeCheckInData(m_checkInType);
    m_boxes.resize(std::min(m_boxes.size(), m_awardList.size()));
    m_todaysAward = CDataGame::getInstance()->getFixedTypeDayCheckInData(m_checkInType, day)->award;
    hideAward(this, m_todaysAward);

    addCover();
    dropBox(day);
    StatisticManager::getInstance()->statisticCheckIn(day);
    BrivaneAdjustManager::getInstance()->recordLoginPlayDays(day);
    BrivaneFirebaseManager::getInstance()->recordLoginPlayDays(day);
}

// After a while a touch anywhere on it claims.
void PopupLayerCheckIn::addCover() {
    m_cover = self().shade(150).named("coverLayer").z(kCoverZ);
    play(m_cover, {2.5, [this] {
                       SorbelMatchCommon::addTouchSwallow(m_cover)->began = [this](Touch*, Event*) {
                           clickClaimBtn(false);
                           return true;
                       };
                   }});
}

void PopupLayerCheckIn::dropBox(int day) {
    m_boxSpine = stageBox(self(), day).at(VisibleRect::top() + Vec2{0, 180}).z(kStageZ);
    const auto unfoldRibbon = [this] {
        m_ribbon = stageRibbon(self()).at(aboveCentre(680)).z(kStageZ + 1).scale(0, 1);
        m_ribbon->run(scaleTo(0.3, 1));
    };
    const auto open = [=, this] {
        perform(m_boxSpine, "Animations1", "Animations2",
                {{"light", unfoldRibbon},
                 {"lizi", [this] { boxSparks(self(), VisibleRect::center(), 200, kStageZ + 3); }},
                 {"award", [this] { releaseAward(); }}});
        playSound(kBoxSound);
    };
    play(m_boxSpine, {ease(SineIn, moveTo(0.3, VisibleRect::center())), open});
}

void PopupLayerCheckIn::releaseAward() {
    revealAwards(this);
    updateCheckInUI();
    constexpr float kBase = -60;
    const auto hop = [](int frames, float y) { return moveTo(frames * kFrame, aboveCentre(kBase + y)); };
    m_award = getCheckInAward(self(), m_todaysAward).named("animate_awardsprite");
    m_award.at(aboveCentre(kBase - 91.62f)).scale(0.3).z(kStageZ + 2);
    play(m_award, {scaleTo(0.15, 1.3), scaleTo(8 * kFrame, 1)});
    play(m_award, {hop(1, -25.79), hop(1, 61.56), hop(7, 462.5), hop(8, 366.8), hop(8, 380.1), hop(8, 366.8),
                   hop(9, 368.9), hop(9, 366.8), [this] { addClaimButtons(); }});
    m_light = stageLight(self()).named("animte_lightsprite").at(aboveCentre(306)).z(kCoverZ);
    lightUp(m_light);
}

// --- Claiming ---

Ui<WbxButton> PopupLayerCheckIn::addClaimButton(Name picture, float y, Call click) {
    const auto button =
        self().button(picture, std::move(click)).at(aboveCentre(y)).z(kStageZ).still().scale(0);
    button->m_bEnable = false;
    play(button, {ease(SineIn, scaleTo(0.2, 1)), [button] {
                      button.scale(1)->setBounceEnable(true);
                      button->m_bEnable = true;
                  }});
    m_claimButtons.push_back(button);
    return button;
}

void PopupLayerCheckIn::addClaimButtons() {
    claimPrompt(
        addClaimButton("common_btn_skip.png", -700, [this] { clickClaimBtn(false); }).named("claimButton"));
    const auto addDoubling = [this](Name picture, const char* digits, uint32_t outline, Call click) {
        const auto button = addClaimButton(picture, -560, std::move(click));
        const auto factor = button.add(createTextureFont(digits, "x2", -5)).at(410, 80);
        factor.label("daily_reward2", kVideo.outlined(outline, 4))
            .at(-150, factor->contentSize().height / 2)
            .fit(200);
        return button;
    };
    m_videoButton = addDoubling("common_btn_green_24.png", "textureFont_type1_gold", 0x177C0CFF, [this] {
                        clickClaimBtn(true);
                    }).named("doubleButton");
    m_noVideoButton = addDoubling("common_btn_gray_24.png", "textureFont_type1_gray", 0x515151FF, nullptr);
    everyFrame(true);
}

void PopupLayerCheckIn::update(float) {
    m_videoButton.shown(AdsControler::getInstance()->checkEnableShowAd(AdsControler::CheckIn));
    m_noVideoButton.shown(!m_videoButton->visible());
}

void PopupLayerCheckIn::clickClaimBtn(bool withVideo) {
    if (m_claimButtons.empty() || std::exchange(m_accepted, true)) return;
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ClaimDAward);
    if (withVideo) {
        const auto markDoubled = [this] {
            m_isDoubled = true;
            updateCheckInUI();
        };
        showVideo(this, {.adType = AdsControler::CheckIn,
                         .grant = [award = m_todaysAward] { VideoGifts::doubleCheckIn(award); },
                         .rewarded = markDoubled});
        GameAnalyticsManager::getInstance()->gaCommonEvent(GA_StartVideoDailyReward);
    }
    clearStage();
}

void PopupLayerCheckIn::clearStage() {
    everyFrame(false);
    m_light->leaveParent();
    if (m_ribbon) m_ribbon->leaveParent();
    const auto uncover = [this] {
        m_boxSpine.shown(false);
        m_cover->leaveParent();
        m_blocker->leaveParent();
    };
    play(m_award, {scaleTo(kFrame, 1, 0.67), scaleTo(7 * kFrame, 0),
                   [this] { perform(m_boxSpine, "Animations3"); }, 0.8, uncover});
    for (WbxButton* button : m_claimButtons) {
        button->m_bEnable = false;
        button->stopAll();
        button->setBounceEnable(false);
        play(button, {ease(SineIn, scaleTo(0.2, 0)), hide()});
    }
}
