#pragma once

#include "base/geom.h"
#include "base/log.h"
#include "base/ref.h"

// The names of the base layer that the game's own interfaces use as they stand.
using engine::Color3B;
using engine::Color4B;
using engine::Ptr;
using engine::Rect;
using engine::Ref;
using engine::Size;
using engine::Vec2;
