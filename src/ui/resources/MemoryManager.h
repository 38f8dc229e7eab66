#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/texture.h"

// What one screen has loaded, each thing once.
struct MemoryNode {
    std::string name;
    std::vector<engine::Ptr<engine::Texture2D>> textures;
    std::vector<std::string> sheets;
};

// Who has loaded which pictures: a screen registers them under its node name and drops them all when it
// leaves. What other screens have loaded too stays in the engine's caches until the last of them leaves.
class MemoryManager {
public:
    static MemoryManager* getInstance();

    MemoryNode* getMemoryNode(const std::string& name); // null when nothing is registered
    MemoryNode* getOrCreateMemoryNode(const std::string& name);

    // Loads and counts a texture and, unless it is "", a sheet.
    void resourceLoad(const std::string& name, const std::string& plistFile, const std::string& textureFile);
    // Notes a texture that is loaded already. Only what somebody has counted ever leaves the cache.
    void recordTextrue2D(const std::string& name, engine::Texture2D* texture);
    void unloadCache(const std::string& name);

private:
    void forget(engine::Texture2D* texture);
    void forget(const std::string& sheet);

    std::map<std::string, MemoryNode> m_nodes;
    // By how many names each was loaded; no entry means none. A counted texture is held by a node, so its
    // address can't come back as another one.
    std::map<engine::Texture2D*, int> m_textureCounts;
    std::map<std::string, int> m_sheetCounts;
};
