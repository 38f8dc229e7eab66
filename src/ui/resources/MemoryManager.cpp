#include "ui/resources/MemoryManager.h"

#include <algorithm>

#include "base/log.h"
#include "core/Singleton.h"

using namespace engine;

namespace {

template <class T>
bool addOnce(std::vector<T>& list, const T& item) {
    if (std::ranges::find(list, item) != list.end()) return false;
    list.push_back(item);
    return true;
}

} // namespace

MemoryManager* MemoryManager::getInstance() {
    return Singleton<MemoryManager>::getInstance();
}

MemoryNode* MemoryManager::getMemoryNode(const std::string& name) {
    const auto found = m_nodes.find(name);
    return found == m_nodes.end() ? nullptr : &found->second;
}

MemoryNode* MemoryManager::getOrCreateMemoryNode(const std::string& name) {
    return &m_nodes.try_emplace(name, MemoryNode{name, {}, {}}).first->second;
}

void MemoryManager::resourceLoad(const std::string& name, const std::string& plistFile,
                                 const std::string& textureFile) {
    MemoryNode& node = *getOrCreateMemoryNode(name);
    logLine("MemoryManager-ResourceLoad:(%s)%s-%s", name.c_str(), plistFile.c_str(), textureFile.c_str());

    if (!plistFile.empty() && addOnce(node.sheets, plistFile)) {
        int& count = m_sheetCounts[plistFile];
        if (count == 0) Frames::load(plistFile);
        ++count;
        logLine("MemoryManager-ResourceLoad: plistCacheCount--%s,count=%d", plistFile.c_str(), count);
    }

    const Ptr<Texture2D> texture = Textures::find(textureFile);
    if (texture && addOnce(node.textures, texture)) {
        const int count = ++m_textureCounts[texture.get()];
        logLine("MemoryManager-ResourceLoad: texture2dCacheCount--%s,count=%d", textureFile.c_str(), count);
    }
}

void MemoryManager::recordTextrue2D(const std::string& name, Texture2D* texture) {
    MemoryNode* node = getOrCreateMemoryNode(name);
    if (texture) addOnce(node->textures, Ptr<Texture2D>(texture));
}

void MemoryManager::unloadCache(const std::string& name) {
    const auto node = m_nodes.extract(name);
    logLine("MemoryManager-UnloadCache:(%s)-%s", name.c_str(), node ? "true" : "false");
    if (!node) return;
    for (const Ptr<Texture2D>& texture : node.mapped().textures)
        forget(texture.get());
    for (const std::string& sheet : node.mapped().sheets)
        forget(sheet);
}

void MemoryManager::forget(Texture2D* texture) {
    const auto counted = m_textureCounts.find(texture);
    if (counted == m_textureCounts.end()) return;
    const int count = --counted->second;
    logLine("MemoryManager-UnloadCache: texture2dCacheCount--count=%d", count);
    if (count > 0) return;
    m_textureCounts.erase(counted);
    Textures::remove(texture);
}

void MemoryManager::forget(const std::string& sheet) {
    const auto counted = m_sheetCounts.find(sheet);
    if (counted == m_sheetCounts.end()) return;
    const int count = --counted->second;
    logLine("MemoryManager-UnloadCache: plistCacheCount--name=%s,count=%d", sheet.c_str(), count);
    if (count > 0) return;
    m_sheetCounts.erase(counted);
    Frames::removeSheet(sheet);
}
