#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace Common {

// A group is one name for numbered files: "Tile_#.plist" for Tile_#0.plist, Tile_#1.plist..., or a name
// with "%d". It ends at the first number that has no file.
enum ResourceType : int {
    ResourceType_None = -1,
    ResourceType_PlistGroup,
    ResourceType_PlistSingle,
    ResourceType_TextureGroup,
    ResourceType_TextureSingle,
};

struct CacheResourceInfo {
    std::string resName;
    ResourceType type = ResourceType_None;
    int tryCacheTime = 0;       // later requests that found it here
    std::string firstCacheNode; // who asked first
};

// The book of the sheets and pictures that were asked for on behalf of scenes, and the two counters by
// which a change of scene or a load in the background knows how far it has come.
class ResourceCache {
public:
    enum FileType : int { FileType_None = -1, FileType_Plist, FileType_Webp, FileType_Picture };

    static ResourceCache* GetInstance();

    static FileType GetFileType(const std::string& name);
    static ResourceType GetResourceType(const std::string& name);
    static std::string GenPlistGroupPrefix(const std::string& name, int index);
    static std::string GenFileGroupPrefix(const std::string& name, const std::string& extension, int index);
    static std::vector<std::string> GetGroupMembers(const std::string& name);
    static uint64_t GetLoadCount(const std::string& name); // what asking for it adds to the loaded count

    // False for a name that fits no type. The loads end later; `retain` keeps their textures for good.
    bool AddResource(const std::string& name, const std::string& owner, bool retain);
    bool AddResource(const std::string& name, ResourceType type, const std::string& owner, bool retain);
    void RemoveResource(const std::string& name);
    void RemoveResource(const std::string& name, ResourceType type);
    bool IsCached(const std::string& name) const { return m_records.contains(name); }
    void ClearData() { m_records.clear(); }

    void SetLoadTotalCount(uint64_t count) { m_total = count; }
    uint64_t GetLoadTotalCount() const { return m_total; }
    uint64_t GetLoadedCount() const { return m_loaded; }
    void ClearResCount(); // begins a new count, in which loads that were started before play no part
    bool IsLoadingComplete() const { return m_loaded == m_total; }

private:
    friend class CacheInterface;
    friend class CacheStatistics;

    std::map<std::string, CacheResourceInfo> m_records;
    uint64_t m_loaded = 0, m_total = 0;
    int m_operation = 0; // number of the present count
};

// For developers: what the book holds.
class CacheStatistics {
public:
    static CacheStatistics* GetInstance();

    void LogCachedResource() const;
    void LogResTryLoadTimes(const CacheResourceInfo& record) const;
    bool IsResCached(const std::string& name) const;
    int GetResTryLoadTimes(const std::string& name) const;
};

} // namespace Common
