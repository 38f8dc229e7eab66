#include "level/screens/end/PiggyBankLayer.h"

#include <algorithm>
#include <memory>

#include "ads/AdsControler.h"
#include "ads/AdsItems.h"
#include "ads/VideoGifts.h"
#include "base/log.h"
#include "events/StoredWin.h"
#include "events/savings/UserDataActivityPiggyBank.h"
#include "gamedata/AppRecords.h"
#include "gamedata/ConfigRecords.h"
#include "gamedata/GameConfigManager.h"
#include "gamedata/PlayedLevel.h"
#include "level/screens/scene/CSceneGame.h"
#include "platform/StatisticManager.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "popups/awards/PopupLayerAwardClaim.h"
#include "storage/DataSave.h"
#include "storage/StageInfo.h"
#include "ui/notices/PopupLayerAwardPreview.h"
#include "ui/resources/SpriteFactory.h"
#include "ui/resources/VoiceControl.h"

using namespace ui;
using engine::logLine;

namespace {

constexpr int kMostStars = SStageInfo::kMostStars;
constexpr int kFirstStarSound = 3;
constexpr float kStarSoundAfter[kMostStars] = {1.0f / 6, 1.0f / 3, 2.0f / 3};
constexpr char kCountUpTimer[] = "updateGoldNum";
constexpr TextStyle kVideoTitle = kButtonText.sized(60);
constexpr float kVideoTitleWidth = 280; // clear of the play sign

UserDataActivityPiggyBank& bank() {
    return *UserDataActivityPiggyBank::getInstance();
}

const char* pigAtRest() {
    return bank().getCurGold() == bank().getMaxGold() ? "full_breath" : "empty_breath";
}

float percentToGift(int videos) {
    return videos * 100.0f / DataActivityPiggyBank.ads_per_gift;
}

void report(GA_Type_Enum event) {
    GameAnalyticsManager::getInstance()->gaCommonEvent(event);
}

} // namespace

bool PiggyBankLayer::checkShowWinLayer() {
    if (!bank().checkShowPiggyLayer()) return false;
    CSceneGame::getInstance()->add(make<PiggyBankLayer>(Play_LevelID, DataGameOver.stars),
                                   CSceneGame::kPopupZ);
    CSceneGame::getInstance()->hideGameDisplay();
    return true;
}

bool PiggyBankLayer::init(int levelId, int stars) {
    logLine("====== PiggyBankLayer::init");
    setName("PiggyBankLayer");
    m_levelId = levelId;
    m_stars = std::clamp(stars, 0, kMostStars);
    VoiceControl::shared()->pauseMusic();
    loadSheet("popup_piggybank_#0");
    initUI();
    intoAnimate();
    if (m_stars < kMostStars) AdsControler::getInstance()->joinLayer("RuveVav");
    listen(this, Msg_StarAddedToWin, [this](void* win) {
        if (const auto& won = *static_cast<const WonLevel*>(win); won.isOf(Play_StageType, m_levelId))
            DataGameOver.stars = std::max(DataGameOver.stars, won.stars);
    });
    return true;
}

void PiggyBankLayer::initUI() {
    logLine("====== PiggyBankLayer::initUI");
    const auto shade = self().shade(150);
    m_content = self().group().atShare(0.5f, 0.5f).z(1);
    perform(m_content.skeleton("spine_tx_commonlight"), "in", "breath");
    m_pig = m_content.skeleton("spine_pig").z(1);
    for (int star = 1; star <= kMostStars; ++star)
        m_starFigures.push_back(
            m_content.skeleton(filled("spine_star%d", star), "spine_pigStar_#0.atlas").shown(false));
    m_goldPanel = m_content.picture("piggy_gold_bg.png").at(3.7f, -272);
    m_goldPanel.picture("common_jb.png").scale(0.5f).at(30, 65);
    m_goldLabel = m_goldPanel.label(plain(""), {.font = Font_TTF_FZCY, .size = 70}).atShare(0.58f, 0.55f);

    AdsControler::getInstance()->recordAdCd(AdsControler::PiggyBank);
    if (offersVideo()) {
        makeVideoOffer();
        onTap(shade, [this] { layerClose(); });
    } else {
        engine::listenForTouches(shade, true, [this](Touch*, Event*) { return layerClose(), true; });
        play(this, {5, [this] { layerClose(); }});
    }
}

// Its gifts are boosters, so the player has to know them.
bool PiggyBankLayer::offersVideo() const {
    if (Play_StageType == StageType_Normal)
        for (const int booster : {1, 3, 2})
            if (GameConfigManager::getInstance()->getPropUnlockLevel(booster) > m_levelId) return false;
    return m_stars < kMostStars && AdsControler::getInstance()->checkEnableShowAd(AdsControler::PiggyBank);
}

void PiggyBankLayer::makeVideoOffer() {
    report(GA_PigAD_Create);
    m_content.atShare(0.5f, 0.6f);
    const auto skip =
        m_content.label("currency_ok", {.size = 56, .color = 0xE9E9E9FF, .outline{0x823410FF, 4}})
            .at(0, -0.45f * contentSize().height);
    perform(skip.skeleton("spine_tx_commonskip").z(-1).centred(), {}, "animation");
    m_videoButton = m_content.button("common_btn_green_24.png", [this] { watchVideo(); })
                        .title("get_stars", kVideoTitle, {265, 75})
                        .named("videoBtn")
                        .at(skip->position() + Vec2{0, 210});
    titleOf(m_videoButton).fit(kVideoTitleWidth);
    m_giftRing = make<engine::ProgressSprite>(
        Common::SpriteFactory::GetInstance()->GetFrame("piggy_gift_progress.png"));
    m_giftRing->setPercent(percentToGift(DataActivityPiggyBank.ad_index));
    const auto gift = m_content.button("piggy_gift_icon.png", {}).named("giftBtn").still();
    gift.at(m_videoButton->position() + Vec2{350, 170}).add(m_giftRing).at(111, 119);
    gift->onClick([this, gift] {
        PopupLayerAwardPreview::show({.position = m_content->toWorld(gift->position()),
                                      .anchorSize = gift->contentSize(),
                                      .award = bank().nextGift()});
    });
}

// ---- stars, pig and gold

void PiggyBankLayer::intoAnimate(Call) {
    logLine("====== PiggyBankLayer::intoAnimate");
    playPiggyBankAnimate(playStarAnimate(0.8f, 0, m_stars));
    play(this, {1.5, [this] { m_closable = true; }});
}

float PiggyBankLayer::playStarAnimate(float delay, int from, int to) {
    logLine("====== PiggyBankLayer::playStarAnimate");
    if (from >= to) return delay;
    for (int i = from; i < to; ++i) {
        const Ui star{m_starFigures[i]};
        play(star, {delay, [star] { perform(star.shown(true), "start"); }, kStarSoundAfter[i],
                    [i] { playSound(kFirstStarSound + i); }});
    }
    return delay + kStarSoundAfter[to - 1] - (from > 0 ? kStarSoundAfter[from - 1] : 0);
}

void PiggyBankLayer::playPiggyBankAnimate(float delay) {
    logLine("====== PiggyBankLayer::playPiggyBankAnimate");
    for (const Ui<Node> node : {Ui<Node>(m_pig), m_goldPanel})
        node.scale(0)->run(ease(BackOut, scaleTo(0.5f, 1)));
    m_shownGold = float(std::max(bank().getCurGold() - bank().getIncreaseGold(), 0));
    if (bank().getIncreaseGold() == 0) {
        perform(m_pig, {}, "full_breath");
        return m_goldLabel->setString(translated("pig.tips.full"));
    }
    perform(m_pig, {}, "empty_breath");
    showGold(int(m_shownGold));
    play(this, {delay, [this] { perform(m_pig, "in", pigAtRest()); }, 0.4, [this] { startCountUp(); }});
}

void PiggyBankLayer::startCountUp() {
    constexpr float kSteps = 30;
    m_targetGold = bank().getCurGold();
    m_goldStep = (m_targetGold - m_shownGold) / kSteps;
    every(1.0f / 60, kCountUpTimer, [this](float) { updateGoldNum(); });
}

void PiggyBankLayer::updateGoldNum() {
    m_shownGold += m_goldStep;
    if (m_shownGold < m_targetGold) return showGold(int(m_shownGold));
    m_shownGold = float(m_targetGold);
    m_targetGold == bank().getMaxGold() ? m_goldLabel->setString(translated("pig.tips.full"))
                                        : showGold(m_targetGold);
    stopTimer(kCountUpTimer);
}

void PiggyBankLayer::showGold(int gold) {
    m_goldLabel->setString(filled("%d/%d", gold, bank().getMaxGold()));
}

// ---- the video

void PiggyBankLayer::watchVideo() {
    m_videoButton->m_bEnable = false;
    m_videoButton->changeNormalButtonFrame("common_btn_gray_24.png");
    UiUtils::updateLabel(titleOf(m_videoButton), "get_stars",
                         kVideoTitle.colored(0xE8E8E8FF).outlined(0x515151FF, 5));
    titleOf(m_videoButton).fit(kVideoTitleWidth);
    report(GA_PigAD_Click);

    const int newStars =
        std::clamp(m_stars + AdsItemPiggyBank::getInstance()->getExtraStar(), m_stars, kMostStars);
    const int videos = DataActivityPiggyBank.ad_index + 1;
    const auto gift = std::make_shared<std::string>();
    const WonLevel win{.playerID = CDataSave::getInstance()->getPlayerID(),
                       .stageType = Play_StageType,
                       .levelID = m_levelId,
                       .stars = m_stars,
                       .score = DataGameOver.score};
    const auto grant = [win, newStars, gift] {
        *gift = bank().rewardVideo(win, newStars);
        report(GA_PigAD_Watch);
        VideoGifts::logVideo(AwardVideoPTType::PiggyBank);
        if (!gift->empty()) report(GA_PigAD_Award);
    };
    showVideo(this, {.adType = AdsControler::PiggyBank, .grant = grant, .rewarded = [=, this] {
                         getStarWithAd(newStars, videos, *gift);
                     }});
}

void PiggyBankLayer::getStarWithAd(int newStars, int videosWatched, const std::string& gift) {
    logLine("====== PiggyBankLayer::getStarWithAd");
    beginWait(this, kNoSpinner);
    const float lastStar = playStarAnimate(0.2f, m_stars, newStars);
    const auto swallow = [this] {
        perform(m_pig, {}, "empty_breath");
        m_pig->queueAnimation("in", false);
        m_pig->queueAnimation(pigAtRest(), true);
    };
    if (bank().getCurGold() > m_shownGold) play(this, {lastStar, swallow, 0.8, [this] { startCountUp(); }});
    play(m_giftRing, {1.8, progressTo(0.2f, percentToGift(videosWatched)), [this, gift] { showGift(gift); },
                      0.2, [this] { endWait(this); }});
}

void PiggyBankLayer::showGift(const std::string& gift) {
    if (gift.empty()) return;
    add(PopupLayerAwardClaim::create(gift, ""), 100);
    play(m_giftRing, {1, [this] { m_giftRing->setPercent(0); }});
}

void PiggyBankLayer::layerClose() {
    AdsControler::getInstance()->quitLayer();
    if (!std::exchange(m_closable, false)) return;
    logLine("====== PiggyBankLayer::outAnimate");
    showNextWinLayer();
    leaveParent();
}
