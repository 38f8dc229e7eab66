#pragma once

#include "base/names.h"
#include "engine/action.h"
#include "engine/input.h"
#include "engine/layer.h"
#include "engine/node.h"
#include "engine/stage.h"

// The names of the engine that the game's own interfaces use as they stand.
namespace engine {
class ScrollView;
class Texture2D;
} // namespace engine

using engine::ActionInterval;
using engine::CallFunc;
using engine::Event;
using engine::Node;
using engine::ScrollView;
using engine::Texture2D;
using engine::Touch;
