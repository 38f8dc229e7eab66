#include "ui/resources/CacheInterface.h"

#include "base/log.h"
#include "core/Constants.h"
#include "core/Singleton.h"
#include "ui/resources/ResourceCache.h"

using namespace engine;

namespace Common {

namespace {

bool isCommon(const std::string& name) {
    return name.find("AutoCommon") != std::string::npos;
}

} // namespace

std::vector<std::string> CacheInterface::AddGroup(const std::string& name, bool retain) {
    std::vector<std::string> started;
    for (const std::string& member : ResourceCache::GetGroupMembers(name))
        if (add(member, retain)) started.push_back(member);
    return started;
}

bool CacheInterface::add(const std::string& name, bool retain) {
    ResourceCache& book = *ResourceCache::GetInstance();
    const auto record = book.m_records.find(name);
    const bool isNew = record == book.m_records.end();
    if (!isNew) ++record->second.tryCacheTime;
    // What is recorded may still be on its way: whoever asks again waits for it too.
    if (isNew || m_loads.contains(name))
        load(name, retain);
    else
        ++book.m_loaded;
    return isNew;
}

void CacheInterface::load(const std::string& name, bool retain) {
    m_loads[name] = Load::Underway;
    const int operation = ResourceCache::GetInstance()->m_operation;
    Textures::loadInBackground(textureOf(name), [=, this](Texture2D* texture) {
        arrived(name, texture, retain);
        ResourceCache& book = *ResourceCache::GetInstance();
        if (book.m_operation == operation) ++book.m_loaded;
    });
}

void CacheInterface::arrived(const std::string& name, Texture2D* texture, bool retain) {
    logLine("Load Complete: %s", name.c_str());
    const auto load = m_loads.extract(name);
    if (!texture) return;
    if (retain) m_retained.push_back(texture);
    if (!load) return; // an earlier request has dealt with it
    if (load.mapped() == Load::Unwanted) return Textures::remove(texture);
    m_held[name] = texture;
    install(name, texture);
}

void CacheInterface::removeTexture(const std::string& name) {
    m_held.erase(name);
    Textures::remove(textureOf(name));
    if (const auto load = m_loads.find(name); load != m_loads.end()) load->second = Load::Unwanted;
}

TextureCache* TextureCache::GetInstance() {
    return Singleton<TextureCache>::getInstance();
}

std::vector<std::string> TextureCache::RemoveGroup(const std::string& name) {
    std::vector<std::string> members = ResourceCache::GetGroupMembers(name);
    for (const std::string& member : members)
        removeTexture(member);
    return members;
}

PlistCache* PlistCache::GetInstance() {
    return Singleton<PlistCache>::getInstance();
}

std::string PlistCache::textureOf(const std::string& name) const {
    return name.substr(0, name.rfind('.')) + "." + AUTORES_FORMAT;
}

void PlistCache::install(const std::string& name, Texture2D* texture) {
    Frames::load(name, texture);
}

void PlistCache::RemoveSingle(const std::string& name) {
    if (isCommon(name)) return;
    Frames::removeSheet(name);
    removeTexture(name);
}

std::vector<std::string> PlistCache::RemoveGroup(const std::string& name) {
    std::vector<std::string> removed;
    for (const std::string& member : ResourceCache::GetGroupMembers(name)) {
        Frames::removeSheet(member);
        if (isCommon(member)) continue;
        removeTexture(member);
        removed.push_back(member);
    }
    return removed;
}

} // namespace Common
