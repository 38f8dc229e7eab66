#pragma once

#include <string>

#include "engine/node.h"

// Ties loaded pictures to the nodes that asked for them.
class MemoryManager {
public:
    // Loads a texture and, unless it is "", a sheet. They stay in the engine's caches until the last of their
    // owners has left.
    static void resourceLoad(engine::Node* owner, const std::string& plistFile,
                             const std::string& textureFile);
    // After a screen has left: in the next frame, when it is gone, single pictures that nobody shows any more
    // follow it. What was loaded for the scene stays.
    static void unloadCache();
};
