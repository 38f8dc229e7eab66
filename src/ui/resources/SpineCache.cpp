/*
 * Loads the picture and frames of a skeleton once for several users and drops them with the last.
 * A background preload() counts a user, the callback of the load posts the notification, and
 * clear() takes one user off. They meet in m_entries, where the callback looks the name up afresh.
 */
#include "ui/resources/SpineCache.h"

#include "core/Constants.h"
#include "core/Singleton.h"
#include "core/messages/NotificationCenter.h"
#include "engine/skeleton.h"
#include "engine/texture.h"

using namespace engine;

namespace {

std::string sheetOf(const std::string& name) {
    return name + "#0.plist";
}

std::string textureOf(const std::string& name) {
    return name + "#0." + AUTORES_FORMAT;
}

void tellLoaded(const std::string& name) {
    Common::NotificationCenter::getInstance()->notify("spine_" + name, nullptr);
}

} // namespace

SpineCache* SpineCache::shared() {
    return Singleton<SpineCache>::getInstance();
}

void SpineCache::preload(const std::string& name, bool asynchronous) {
    const auto [entry, isNew] = m_entries.try_emplace(name);
    if (!asynchronous) return;
    if (!isNew) {
        ++entry->second.count;
        // While the load still runs, its callback will tell this caller too.
        if (!entry->second.loading) tellLoaded(name);
        return;
    }
    Textures::loadInBackground(textureOf(name), [this, name](Texture2D* texture) {
        const auto waiting = m_entries.find(name);
        if (waiting == m_entries.end()) return Textures::remove(texture); // cleared meanwhile
        if (texture) Frames::load(sheetOf(name), texture);
        // Also reached with a null texture, so that nobody waits for ever.
        waiting->second.loading = false;
        tellLoaded(name);
    });
}

Skeleton* SpineCache::getSkeletonAnimation(const std::string& name, const std::string& atlas) const {
    return make<Skeleton>(name + ".json", (atlas.empty() ? name : atlas) + "#0.atlas");
}

void SpineCache::clear(const std::string& name) {
    const auto entry = m_entries.find(name);
    if (entry == m_entries.end() || --entry->second.count > 0) return;
    Frames::removeSheet(sheetOf(name));
    Textures::remove(textureOf(name));
    // Last, because clearAll() passes the entry's own key as `name`, which dies here.
    m_entries.erase(entry);
}

void SpineCache::clearAll() {
    // One call takes one off the count, so an entry with a count of 3 needs three rounds.
    while (!m_entries.empty())
        clear(m_entries.begin()->first);
}
