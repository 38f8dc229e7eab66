/*
 * Turns a name into a finished scene: CommonTransferScene asks the shared factory, which passes
 * the name to the function installed at launch.
 */
#include "app/SceneFactory.h"

#include "app/Navigation.h"
#include "gamedata/PlayedLevel.h"
#include "level/screens/scene/CSceneGame.h"
#include "map/home/CSceneHome.h"
#include "map/scene/CSceneStage.h"

Common::SceneFactory* Common::SceneFactory::GetInstance() {
    static SceneFactory factory;
    return &factory;
}

engine::Scene* mySceneFactory(const std::string& name) {
    engine::Scene* scene = nullptr;
    if (name == "HomeScene") scene = CSceneHome::createScene();

    if (name == "StageScene") {
        // Leaves before setName, so this second transfer scene does not bear the name StageScene
        // while it loads the right chapter.
        if (shownMap.chapter == 0) return GoToMapScene(); // a login has chosen another one meanwhile
        scene = CSceneStage::createScene();
    }

    if (name == "GameScene") scene = CSceneGame::createScene();

    if (scene) scene->setName(name);
    return scene;
}
