#include "level/screens/end/UnlockPropGetAwardLayer.h"

#include "core/Constants.h"
#include "gamedata/PlayedLevel.h"
#include "level/screens/end/FilishLayerManager.h"
#include "level/screens/scene/CSceneGame.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "popups/awards/AwardStage.h"
#include "popups/awards/PopupLayerFullScreenAward.h"

using namespace ui;

bool UnlockPropGetAwardLayer::init() {
    setName("UnlockPropGetAwardLayer");
    m_maskLayer = self().shade(150).named("layerColor");
    dropGiftBox(this, [this] { showAward(); });
    listen(this, Msg_FullScreenAwardClaim, [this] { goOn(); });
    return true;
}

void UnlockPropGetAwardLayer::showAward() {
    add(PopupLayerFullScreenAward::create(std::exchange(UnlockPropGetAward, "")), 100);
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ClaimUnlockProp, {Play_LevelID});
    std::exchange(m_maskLayer, nullptr)->leaveParent();
}

void UnlockPropGetAwardLayer::goOn() {
    if (CSceneGame::getInstance()) {
        FilishLayerManager::getInstance()->resetWinLayerIndex();
        FilishLayerManager::getInstance()->showWinLayer();
    }
    leaveParent();
}
