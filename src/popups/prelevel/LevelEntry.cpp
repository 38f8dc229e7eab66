#include "popups/prelevel/LevelEntry.h"

#include "ads/AdsControler.h"
#include "app/Navigation.h"
#include "level/screens/scene/CSceneGame.h"

bool isLevelSceneRunning() {
    const Node* scene = engine::Stage::scene();
    return scene && scene->name() == "GameScene";
}

void enterLevelFrom(Node* popup) {
    AdsControler::getInstance()->quitLayer(); // first: a replay joins the level's own screen at once
    if (isLevelSceneRunning()) {
        popup->leaveParent();
        CSceneGame::getInstance()->replayGame();
    } else {
        changeScene(GoToGameScene());
    }
}
