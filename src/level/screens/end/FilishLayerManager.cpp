#include "level/screens/end/FilishLayerManager.h"

#include <span>

#include "events/Moments.h"
#include "events/collection/screens/PopupLayerActCLConfirmQuit.h"
#include "events/race/screens/PopupLayerActSTConfirmQuit.h"
#include "level/screens/end/EventFailWarnings.h"
#include "level/screens/end/PiggyBankLayer.h"
#include "level/screens/scene/CSceneGame.h"

namespace {

using Check = bool (*)();

constexpr Check kWinLayers[] = {
    PiggyBankLayer::checkShowWinLayer,
};

constexpr Check kFaildLayers[] = {
    LayerLuckyBalloonFail::checkShowFaildLayer,
    PopupLayerActSTConfirmQuit::checkShowFaildLayer,

    PopupLayerActCLConfirmQuit::checkShowFaildLayer,
    LayerCookingFail::checkShowFaildLayer,
    LayerChaseFail::checkShowFaildLayer,
    LayerSorbelPassFail::checkShowFaildLayer,
};

bool showNextOf(std::span<const Check> layers, size_t& index) {
    while (index < layers.size())
        if (layers[index++]()) return true;
    return false;
}

} // namespace

FilishLayerManager* FilishLayerManager::getInstance() {
    static FilishLayerManager instance;
    return &instance;
}

void FilishLayerManager::showWinLayer() {
    if (!showNextOf(kWinLayers, m_winIndex)) CSceneGame::getInstance()->showWinLayer();
}

void FilishLayerManager::showFaildLayer() {
    const bool warned = m_faildIndex != 0;
    if (warned || !showNextOf(kFaildLayers, m_faildIndex)) CSceneGame::getInstance()->showFailLayer(true);
}

void IFilishLayerFaild::selectGiveUp() {
    Moments::giveUp();
}
