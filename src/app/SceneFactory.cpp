#include "app/SceneFactory.h"

Common::SceneFactory* Common::SceneFactory::GetInstance() {
    static SceneFactory factory;
    return &factory;
}

engine::Scene* mySceneFactory(const std::string& name) {
    engine::Scene* scene = nullptr;
    // WIRE: if (name == "HomeScene") scene = CSceneHome::createScene();

    // WIRE: if (name == "StageScene") scene = CSceneStage::createScene();

    // WIRE: if (name == "GameScene") scene = CSceneGame::createScene();

    if (scene) scene->setName(name);
    return scene;
}
