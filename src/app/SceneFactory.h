#pragma once

#include <functional>
#include <string>

#include "engine/stage.h"

namespace Common {

// Builds a scene by its name, once the transfer scene has loaded what it needs.
class SceneFactory {
public:
    using Factory = std::function<engine::Scene*(const std::string& name)>;

    static SceneFactory* GetInstance();

    void SetCustomFactory(Factory factory) { m_factory = std::move(factory); }
    engine::Scene* NewScene(const std::string& name) const { return m_factory ? m_factory(name) : nullptr; }

private:
    Factory m_factory;
};

} // namespace Common

// "HomeScene", "StageScene" or "GameScene", bearing that name; null for any other.
engine::Scene* mySceneFactory(const std::string& name);
