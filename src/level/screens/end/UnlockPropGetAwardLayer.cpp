#include "level/screens/end/UnlockPropGetAwardLayer.h"

#include "core/Constants.h"
#include "gamedata/PlayedLevel.h"
#include "level/screens/end/FilishLayerManager.h"
#include "level/screens/scene/CSceneGame.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "popups/awards/PopupLayerFullScreenAward.h"

using namespace ui;

bool UnlockPropGetAwardLayer::init() {
    constexpr int kGiftSound = 41;

    setName("UnlockPropGetAwardLayer");
    m_maskLayer = self().shade(150).named("layerColor");
    resourceLoad("", "map_box#0.webp");
    const auto box =
        self().skeleton("map_box", "map_box#0.atlas", "box2").at(VisibleRect::top() + Vec2{0, 300});
    perform(box, {}, "breath");
    const auto open = [box] {
        perform(box, "open");
        playSound(kGiftSound);
    };
    play(box, {ease(SineIn, moveTo(0.5f, VisibleRect::center())), open, 1.3, [this] { showAward(); },
               removeSelf()});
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
