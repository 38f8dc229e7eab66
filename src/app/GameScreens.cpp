#include "app/GameScreens.h"

#include "engine/sprite.h"
#include "engine/stage.h"
#include "map/overlay/StageConstantUI.h"
#include "map/scene/CSceneStage.h"
#include "store/screens/PopupLayerPurchaseFaild.h"
#include "ui/Kit.h"
#include "ui/UiUtils.h"
#include "ui/notices/AutoRemoveTipsLayer.h"
#include "ui/notices/GoldConsumeLayer.h"
#include "ui/popup/PopupLayerManager.h"
#include "ui/resources/VoiceControl.h"

using engine::Stage;

std::string GameScreens::sceneName() const {
    return Stage::sceneName();
}

void GameScreens::afterOnScene(float seconds, std::function<void()> action) {
    if (Stage::scene()) ui::play(Stage::scene(), {seconds, std::move(action)});
}

bool GameScreens::hasFrame(const std::string& name) const {
    return engine::Frames::find(name) != nullptr;
}

void GameScreens::showPopup(PopupLayerEnum type, int zOrder) {
    PopupLayerManager::getInstance()->show(type, Stage::scene(), zOrder);
}

void GameScreens::showSpendingLimit(int /*price*/) {
    // WIRE: PopupLayerAntiAddictionBeforePurchase::setPurchasePrice(price), then popup 83 at z 6
}

void GameScreens::showTip(const std::string& text) {
    AutoRemoveTipsLayer::show(text);
}

void GameScreens::showConsumeLayer(ConsumeState state) {
    GoldConsumeLayer::showConsumeLayer(state);
}

void GameScreens::showSocialLoginLayer(SocialLoginState /*state*/) {
    // WIRE: SocialLoginLayer::showSocialLoginLayer(state)
}

SocialLoginState GameScreens::getSocialLoginState() const {
    // WIRE: SocialLoginLayer::getSocialLoginState()
    return SocialLoginState_None;
}

void GameScreens::setWaiting(bool waiting) {
    if (waiting)
        UiUtils::showWaitingLayer(false);
    else
        UiUtils::hideWaitingLayer();
}

void GameScreens::showFaildLayer(const std::string& text) {
    PopupLayerPurchaseFaild::showOnScene(text);
}

void GameScreens::closeFaildLayer() {
    PopupLayerPurchaseFaild::closeOnScene();
}

void GameScreens::pauseSound() {
    VoiceControl::shared()->pauseMusic();
    VoiceControl::shared()->pauseAllEffects();
}

void GameScreens::resumeMusic() {
    VoiceControl::shared()->resumeMusic();
}

void GameScreens::tryUpdateUnilimitModel() {
    if (auto* overlay = StageConstantUI::getInstance()) overlay->tryUpdateUnilimitModel();
}

bool GameScreens::delayTimeExchangeCode(const std::string& code, float seconds) {
    CSceneStage* map = CSceneStage::getInstance();
    if (map) map->delayTimeExchangeCode(code, seconds);
    return map != nullptr;
}

void GameScreens::setSideButtonsHidden(bool hidden) {
    if (auto* overlay = StageConstantUI::getInstance())
        hidden ? overlay->hideSideButtonAnimate() : overlay->showSideButtonAnimate();
}
