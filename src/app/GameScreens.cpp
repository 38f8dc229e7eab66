/*
 * Passes the game state's requests on to the stage, the popups, the tips, the sound and the map.
 * It keeps nothing between calls: the current scene, overlay or map is looked up anew each time,
 * so a change of scene leaves no stale pointer here. Several requests are dropped quietly when
 * their target does not exist.
 */
#include "app/GameScreens.h"

#include "core/PopupLayerEnum.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "map/overlay/StageConstantUI.h"
#include "map/scene/CSceneStage.h"
#include "social/AntiAddictionManager.h"
#include "social/screens/MinorsPopups.h"
#include "social/screens/SocialLoginLayer.h"
#include "store/screens/PopupLayerPurchaseFaild.h"
#include "ui/Kit.h"
#include "ui/UiUtils.h"
#include "ui/notices/AutoRemoveTipsLayer.h"
#include "ui/notices/FullStorage.h"
#include "ui/notices/GoldConsumeLayer.h"
#include "ui/popup/PopupLayerManager.h"
#include "ui/resources/VoiceControl.h"

using engine::Stage;

std::string GameScreens::sceneName() const {
    return Stage::sceneName();
}

void GameScreens::afterOnScene(float seconds, std::function<void()> action) {
    // With no scene on stage the action is discarded; it is neither run at once nor kept for
    // later.
    if (Stage::scene()) ui::play(Stage::scene(), {seconds, std::move(action)});
}

bool GameScreens::hasFrame(const std::string& name) const {
    return engine::Frames::find(name) != nullptr;
}

void GameScreens::showPopup(PopupLayerEnum type, int zOrder) {
    PopupLayerManager::getInstance()->show(type, Stage::scene(), zOrder);
}

void GameScreens::showSpendingLimit(int price) {
    // The price is stored on the popup's class first, because showPopup opens by type and has no
    // argument to carry it.
    PopupLayerAntiAddictionBeforePurchase::setPurchasePrice(price);
    showPopup(PopupLayerEnum_AntiAddictionBeforePurchase, AntiAddictionManager::kPopupOrder);
}

void GameScreens::showTip(const std::string& text) {
    AutoRemoveTipsLayer::show(text);
}

void GameScreens::showConsumeLayer(ConsumeState state) {
    GoldConsumeLayer::showConsumeLayer(state);
}

void GameScreens::showSocialLoginLayer(SocialLoginState state) {
    SocialLoginLayer::showSocialLoginLayer(state);
}

SocialLoginState GameScreens::getSocialLoginState() const {
    return SocialLoginLayer::getSocialLoginState();
}

bool GameScreens::hasRoomToSave() {
    // Without a scene the room is not checked at all and the answer is true.
    return !Stage::scene() || ui::hasRoomToSave(Stage::scene());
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

// Brings back the music alone. Effects halted by pauseSound need resumeAllEffects, which
// GameApplication calls on the return to the foreground.
void GameScreens::resumeMusic() {
    VoiceControl::shared()->resumeMusic();
}

void GameScreens::tryUpdateUnilimitModel() {
    if (auto* overlay = StageConstantUI::getInstance()) overlay->tryUpdateUnilimitModel();
}

bool GameScreens::delayTimeExchangeCode(const std::string& code, float seconds) {
    // The map exists only at times, so the result tells the caller whether there was one to take
    // the code.
    CSceneStage* map = CSceneStage::getInstance();
    if (map) map->delayTimeExchangeCode(code, seconds);
    return map != nullptr;
}

void GameScreens::setSideButtonsHidden(bool hidden) {
    // Without an overlay there are no buttons to move, and the wish is not remembered for the next
    // one.
    if (auto* overlay = StageConstantUI::getInstance())
        hidden ? overlay->hideSideButtonAnimate() : overlay->showSideButtonAnimate();
}
