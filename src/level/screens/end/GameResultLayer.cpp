#include "level/screens/end/GameResultLayer.h"

#include "base/log.h"
#include "core/Constants.h"
#include "gamedata/DataGame.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/SorbelMatchCommon.h"
#include "map/friends/ConnectReward.h"
#include "map/friends/FriendsRankView.h"
#include "platform/PlatformInterface.h"
#include "platform/StatisticManager.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "platform/analytics/PlayerMilestones.h"
#include "social/SocialProvider.h"
#include "storage/DataSave.h"
#include "ui/resources/VoiceControl.h"

using namespace ui;

namespace {

bool bound(SocialType type) {
    return CDataSave::getInstance()->getConnetedServer(type);
}

void countInterstitial(GA_Type_Enum event) {
    GameAnalyticsManager::getInstance()->gaCommonEvent(event);
    StatisticManager::getInstance()->statisticWatchInterstitial(InterstitialPTType::LevelEnd);
    BrivaneAdjustManager::getInstance()->recordWatchInterVideo();
    BrivaneFirebaseManager::getInstance()->recordWatchInterVideo();
}

} // namespace

void GameResultLayer::initResult(Name name, int level, int jingle, GA_Type_Enum interstitialEvent) {
    setName(name);
    m_level = level;
    SorbelMatchCommon::addTouchSwallow(this);
    VoiceControl::shared()->pauseMusic();
    m_jingleId = VoiceControl::shared()->playEffect(jingle);

    listen(this, Msg_LoginFacebookSuccess, [this] { layerClose(); });
    listen(this, Msg_CloseInterstitial, [interstitialEvent] { countInterstitial(interstitialEvent); });
    listen(this, Msg_SorbelPass_ResetData, [this] { m_rankView->hideVipHead(); });
}

bool GameResultLayer::stopJingle() {
    if (m_jingleId != 0) VoiceControl::shared()->stopEffect(m_jingleId);
    return m_jingleId != 0;
}

void GameResultLayer::makeRankPanel(Name connectButtonName) {
    m_rankPanel = m_panel.picture("single/friends_bestfriends_box.png").layout("rankPanel");
    const Size box = m_rankPanel->contentSize();
    m_rankView = FriendsRankView::create({0.9f * box.width, 0.9f * box.height});
    m_rankPanel.add(m_rankView).layout("m_FriendsRankView");
    m_connectButton =
        m_rankPanel
            .button("common_btn_fb_3.png",
                    [this] {
                        engine::logLine("====== Game%s::onClickBtnFacebook", name().c_str());
                        SocialProvider::of(SocialType_Facebook)->requestLogin();
                    })
            .title("operate_result_connecting", {.size = 42, .shadow{0x0A68A3FF, -5}}, {350, 80})
            .named(connectButtonName)
            .layout("fb_connect_btn");
    titleOf(m_connectButton).fit(0.55f * m_connectButton->contentSize().width);
}

bool GameResultLayer::boundToOtherService() {
    return bound(SocialType_Apple) || bound(SocialType_Wechat);
}

bool GameResultLayer::hasRanking() {
    if (Play_StageType == StageType_Normal)
        return currentIapChannel() != IapChannel::TaVik && !boundToOtherService();
    return Play_StageType != StageType_Daily && Play_StageType != StageType_ActivityNine &&
           Play_StageType != StageType_Unlimit;
}

void GameResultLayer::fillRankPanel() {
    m_rankPanel.shown(hasRanking());
    if (!hasRanking()) return;
    if (Play_StageType == StageType_Normal && currentIapChannel() <= kLastChannelWithRanking) {
        if (bound(SocialType_Facebook)) {
            m_connectButton.shown(false);
            return m_rankView->updateData(m_level);
        }
        if (currentIapChannel() == IapChannel::AppStore) {
            m_connectButton.shown(false);
            return m_rankView->updateMyself(m_level);
        }
    }
    offerConnectReward(m_connectButton, 150);
}
