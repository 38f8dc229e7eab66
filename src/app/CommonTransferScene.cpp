/*
 * Swaps one scene's resources for another's while a loading layer covers the change. init stores
 * the names and builds the layer, onEnter unloads, sets the total and starts the load, and update
 * then compares the shared ResourceCache counters frame by frame until the next scene can be
 * built. The counters must be cleared and the total set before loading starts, since progress is
 * measured against them.
 */
#include "app/CommonTransferScene.h"

#include "app/SceneFactory.h"
#include "app/UILoadingLayer.h"
#include "gamedata/SorbelMatchCommon.h"
#include "ui/resources/AutoResourceLoader.h"
#include "ui/resources/ResourceCache.h"

using namespace engine;

namespace Common {

Scene* CommonTransferScene::createScene(const std::string& nextScene, const std::string& resourceName) {
    auto* scene = make<Scene>();
    scene->add(make<CommonTransferScene>(nextScene, resourceName));
    return scene;
}

bool CommonTransferScene::init(const std::string& nextScene, const std::string& resourceName) {
    SetNextScene(nextScene);
    SetNextSceneResName(resourceName.empty() ? nextScene : resourceName);
    SorbelMatchCommon::addTouchSwallow(this);
    m_loading = UILoadingLayer::create(Stage::sceneName(), nextScene);
    add(m_loading);
    return true;
}

size_t CommonTransferScene::GetResourceCount(const std::string& name) {
    return AutoResourceLoader::GetInstance()->GetResourceCount(name + ".plist");
}

void CommonTransferScene::onEnter() {
    Layer::onEnter();
    ResourceCache& cache = *ResourceCache::GetInstance();
    AutoResourceLoader& loader = *AutoResourceLoader::GetInstance();
    cache.ClearResCount();
    loader.UnloadResource();
    loader.UnLoadCommonResource(Stage::sceneName(), m_resourceName);
    cache.SetLoadTotalCount(GetResourceCount(m_resourceName));
    loader.LoadCommonResource(Stage::sceneName(), m_resourceName);
    loader.LoadResource(m_resourceName);
    everyFrame(true);
}

void CommonTransferScene::update(float) {
    const ResourceCache& cache = *ResourceCache::GetInstance();
    const double loaded = cache.GetLoadedCount(), total = cache.GetLoadTotalCount();
    // A group without sheets has a total of 0 and counts as complete, which also avoids a division
    // by zero. With 3 of 4 loaded the layer is told 75.
    m_loading->setCompleteProgress(total == 0 ? 100 : static_cast<float>(loaded * 100 / total));
    // Full counters alone do not end the wait: the layer's own timer has to agree as well.
    if (loaded < total || !m_loading->getTimerToComplete()) return;
    // Updates stop before the replacement, so the next scene is built once.
    everyFrame(false);
    if (Scene* next = SceneFactory::GetInstance()->NewScene(m_nextScene)) Stage::replace(next);
}

} // namespace Common
