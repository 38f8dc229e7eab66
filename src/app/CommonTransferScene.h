#pragma once

#include <string>

#include "engine/layer.h"
#include "engine/stage.h"

class UILoadingLayer;

namespace Common {

// Stands between two scenes: behind the loading screen it lets go of the old one's resources, loads the next
// one's, and then gives way to it. No touch gets past it.
class CommonTransferScene : public engine::Layer {
public:
    // An empty resource name stands for the scene's.
    static engine::Scene* createScene(const std::string& nextScene, const std::string& resourceName);

    bool init(const std::string& nextScene, const std::string& resourceName);
    void onEnter() override;
    void update(float dt) override;

    void SetNextScene(const std::string& name) { m_nextScene = name; }
    void SetNextSceneResName(const std::string& name) { m_resourceName = name; }
    void StopLoading() { stopAll(); }
    static size_t GetResourceCount(const std::string& name); // sheets in the scene's own group

private:
    std::string m_nextScene;
    std::string m_resourceName;
    UILoadingLayer* m_loading = nullptr;
};

} // namespace Common
