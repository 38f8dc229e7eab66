#include "level/screens/end/FailWarningLayer.h"

#include "level/screens/scene/CSceneGame.h"

using namespace ui;

bool FailWarningLayer::showInLevel(FailWarningLayer* warning) {
    CSceneGame::getInstance()->add(warning, CSceneGame::kPopupZ);
    return true;
}

void FailWarningLayer::makeWarning(Name name, const Text& message, float height, int lineHeight) {
    const auto panel = makeFrame({.name = name,
                                  .panel = "single/confirmbuy_bg.png",
                                  .title = "christmas_areyousure",
                                  .titleAt{540, 1190}});
    const Size size = panel->contentSize();
    m_board = panel.slice("hintlayer_fail_bg.png", {100, 100, 414, 194}, {930, 654}).atShare(0.5f, 0.52f);
    m_message =
        panel.field(message, kMessage, {800, 300}, lineHeight).at(size.width / 2, height * size.height);
    panel.button("common_res_close_btn.png", [this] { giveUp(); }).named("giveUpBtn").at(985, 1168);
    panel.button("common_btn_green_1.png", [this] { keepGoing(); })
        .title("christmas_keepgoing", kButtonText, {242, 92})
        .named("keepGoingBtn")
        .atShare(0.5f, 0.15f);
}

void FailWarningLayer::giveUp() {
    if (closing()) return;
    selectGiveUp();
    showNextFaildLayer();
    leaveParent();
}

void FailWarningLayer::keepGoing() {
    closeThen([] {
        CSceneGame& level = *CSceneGame::getInstance();
        level.getGameSceneState() == GameSceneState_Paused ? level.gameCanclePause()
                                                           : level.showContinueLayer();
        selectContinue();
    });
}
