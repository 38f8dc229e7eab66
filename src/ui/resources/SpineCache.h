#pragma once

#include <string>
#include <unordered_map>

namespace engine {
class Skeleton;
}

// Keeps the pictures of skeletons for as long as somebody has asked for them. When those of "x" are
// there, the notification "spine_x" is posted.
class SpineCache {
public:
    static SpineCache* shared();

    void preload(const std::string& name, bool asynchronous);
    engine::Skeleton* getSkeletonAnimation(const std::string& name, const std::string& atlas = {}) const;
    void clear(const std::string& name); // undoes one preload
    void clearAll();

private:
    struct Entry {
        int count = 1;
        bool loading = true;
    };
    std::unordered_map<std::string, Entry> m_entries;
};
