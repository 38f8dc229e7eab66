/*
 * Turns a resource name into a type, passes the load or removal to PlistCache or TextureCache, and
 * keeps a record under each name that was started. The type follows from the name and the files on
 * disk; it decides which cache is called and whether for a group or for one file. Records and
 * counters live in the one ResourceCache, whose records CacheStatistics reads directly.
 * SetLoadTotalCount() and ClearResCount() belong before the loads, since IsLoadingComplete() just
 * compares two numbers.
 */
#include "ui/resources/ResourceCache.h"

#include "base/files.h"
#include "core/Logger.h"
#include "core/Singleton.h"
#include "core/text/Text.h"
#include "engine/texture.h"
#include "ui/resources/CacheInterface.h"

using engine::Files;

namespace Common {

namespace {

constexpr char kIndexMark[] = "%d";

bool isFormat(const std::string& name) {
    return name.find(kIndexMark) != std::string::npos;
}

bool isGroup(ResourceType type) {
    return type == ResourceType_PlistGroup || type == ResourceType_TextureGroup;
}

// Null, with a warning in the log, for ResourceType_None; both callers then leave before they
// touch the records.
CacheInterface* cacheFor(ResourceType type, const std::string& name) {
    if (type == ResourceType_PlistGroup || type == ResourceType_PlistSingle) return PlistCache::GetInstance();
    if (type == ResourceType_TextureGroup || type == ResourceType_TextureSingle)
        return TextureCache::GetInstance();
    Logger::log_warn("no res type fit to %d,resName = %s", type, name.c_str());
    return nullptr;
}

} // namespace

ResourceCache* ResourceCache::GetInstance() {
    return Singleton<ResourceCache>::getInstance();
}

ResourceCache::FileType ResourceCache::GetFileType(const std::string& name) {
    const size_t dot = name.rfind('.');
    // Upper case makes ".png" and ".PNG" alike; without a dot the extension is empty and the
    // result is FileType_None.
    const std::string extension = dot == std::string::npos ? "" : dk::String2Upper(name.substr(dot));
    if (extension == ".PLIST") return FileType_Plist;
    if (extension == ".WEBP") return FileType_Webp;
    return extension == ".PNG" || extension == ".PVR" ? FileType_Picture : FileType_None;
}

ResourceType ResourceCache::GetResourceType(const std::string& name) {
    const bool exists = Files::exists(name);
    // A name that is no file and has no "%d" can still be a sheet group: for "Tile_#.plist" the
    // file "Tile_#0.plist" decides. A missing name with "%d" is typed by its extension alone, so
    // its group may have no members and a load count of 0.
    if (!exists && !isFormat(name))
        return Files::exists(GenPlistGroupPrefix(name, 0)) ? ResourceType_PlistGroup : ResourceType_None;
    const FileType file = GetFileType(name);
    if (file == FileType_None) return ResourceType_None;
    if (file == FileType_Plist) return exists ? ResourceType_PlistSingle : ResourceType_PlistGroup;
    return exists ? ResourceType_TextureSingle : ResourceType_TextureGroup;
}

std::string ResourceCache::GenPlistGroupPrefix(const std::string& name, int index) {
    return GenFileGroupPrefix(name, "plist", index);
}

std::string ResourceCache::GenFileGroupPrefix(const std::string& name, const std::string& extension,
                                              int index) {
    // "Tile_#.plist" with index 2 gives "Tile_#2.plist"; a name without a dot is kept whole before
    // the number.
    return name.substr(0, name.rfind('.')) + std::to_string(index) + "." + extension;
}

std::vector<std::string> ResourceCache::GetGroupMembers(const std::string& name) {
    std::vector<std::string> members;
    for (int index = 0;; ++index) {
        std::string member = isFormat(name)
                                 ? dk::replace_all_distinct(name, kIndexMark, std::to_string(index))
                                 : GenPlistGroupPrefix(name, index);
        // With files 0, 1 and 3 the result holds two names, as the search ends at 2.
        if (!Files::exists(member)) return members;
        members.push_back(std::move(member));
    }
}

uint64_t ResourceCache::GetLoadCount(const std::string& name) {
    const ResourceType type = name.empty() ? ResourceType_None : GetResourceType(name);
    if (type == ResourceType_None) return 0;
    return isGroup(type) ? GetGroupMembers(name).size() : 1;
}

bool ResourceCache::AddResource(const std::string& name, const std::string& owner, bool retain) {
    return !name.empty() && AddResource(name, GetResourceType(name), owner, retain);
}

bool ResourceCache::AddResource(const std::string& name, ResourceType type, const std::string& owner,
                                bool retain) {
    CacheInterface* cache = cacheFor(type, name);
    if (!cache) return false;
    std::vector<std::string> started;
    if (isGroup(type))
        started = cache->AddGroup(name, retain);
    else
        cache->AddSingle(name, retain);
    // Records go under the names that AddGroup() returned, or under the name asked for when there
    // are none, as with a single file. An existing record is left alone, so its first owner stays.
    if (started.empty()) started = {name};
    for (const std::string& one : started)
        m_records.try_emplace(one, CacheResourceInfo{one, type, 0, owner});
    return true;
}

void ResourceCache::RemoveResource(const std::string& name) {
    if (!name.empty()) RemoveResource(name, GetResourceType(name));
}

void ResourceCache::RemoveResource(const std::string& name, ResourceType type) {
    CacheInterface* cache = cacheFor(type, name);
    if (!cache) return;
    std::vector<std::string> removed;
    if (isGroup(type))
        removed = cache->RemoveGroup(name);
    else
        cache->RemoveSingle(name);
    // Mirrors AddResource(): without names from RemoveGroup() the record of `name` itself goes.
    // Erasing a name that has no record does nothing.
    if (removed.empty()) removed = {name};
    for (const std::string& one : removed)
        m_records.erase(one);
}

void ResourceCache::ClearResCount() {
    // The total stays as it was last set, so SetLoadTotalCount() may be called before or after
    // this.
    m_loaded = 0;
    ++m_operation;
}

CacheStatistics* CacheStatistics::GetInstance() {
    return Singleton<CacheStatistics>::getInstance();
}

void CacheStatistics::LogCachedResource() const {
    Logger::log_info("--------Begin-LogCachedResource-Begin--------");
    Logger::log_info("--------Begin-CachedTextures--------");
    Logger::log_info("%s", engine::Textures::report().c_str());
    Logger::log_info("--------End-CachedTextures--------");
    for (const auto& [name, record] : ResourceCache::GetInstance()->m_records)
        LogResTryLoadTimes(record);
    Logger::log_info("--------End-LogCachedResource-End--------");
}

void CacheStatistics::LogResTryLoadTimes(const CacheResourceInfo& record) const {
    Logger::log_info("resName = %s, tryCacheTime = %d , firstCacheNode = %s", record.resName.c_str(),
                     record.tryCacheTime, record.firstCacheNode.c_str());
}

bool CacheStatistics::IsResCached(const std::string& name) const {
    return ResourceCache::GetInstance()->IsCached(name);
}

int CacheStatistics::GetResTryLoadTimes(const std::string& name) const {
    const auto& records = ResourceCache::GetInstance()->m_records;
    const auto found = records.find(name);
    // 0 stands for an unknown name as well as for a record whose count is still 0; IsResCached()
    // tells them apart.
    return found == records.end() ? 0 : found->second.tryCacheTime;
}

} // namespace Common
