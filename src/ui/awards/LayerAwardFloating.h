#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/names.h"

// What the player has just received, rising from the places where it lay, and fading. It takes no touches
// and removes itself.
class LayerAwardFloating : public engine::Layer {
public:
    using Entries = std::vector<std::pair<Vec2, std::string>>; // a point of the scene, an award string

    static float show(const Entries& entries); // on the running scene; the seconds until most of it is over
    static LayerAwardFloating* create(const Entries& entries) {
        return engine::make<LayerAwardFloating>(entries);
    }
    bool init(const Entries& entries);

    float runAction_plan_1(); // all appear, then all go
    float runAction_plan_2(); // each rises as soon as it is there

private:
    using Layer::init;
    void initAwardGroup(Vec2 point, const std::string& award);
    float awardsAppear(float start);
    float awardsDisappear(float start);

    std::vector<Node*> m_awards;
};
