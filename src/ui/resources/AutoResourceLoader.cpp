#include "ui/resources/AutoResourceLoader.h"

#include <algorithm>

#include "base/missing.h"
#include "base/timers.h"
#include "core/Logger.h"
#include "core/Singleton.h"
#include "net/ServerDataManager.h"
#include "ui/resources/ResourceCache.h"

using engine::Timers;

namespace Common {

namespace {

constexpr char kCustomTimer[] = "AutoResourceLoader::updateCustonLoad";
constexpr float kCustomInterval = 0.1f;

ResourceCache& book() {
    return *ResourceCache::GetInstance();
}

void expect(const std::string& name) {
    book().SetLoadTotalCount(book().GetLoadTotalCount() + ResourceCache::GetLoadCount(name));
}

bool belongsTo(const std::string& entry, const std::string& scene) {
    return entry.find(scene) != std::string::npos;
}

} // namespace

AutoResourceLoader* AutoResourceLoader::GetInstance() {
    return Singleton<AutoResourceLoader>::getInstance();
}

AutoResourceLoader::~AutoResourceLoader() {
    Timers::stopAll(this);
}

void AutoResourceLoader::LoadResource(const std::string& scene) {
    const std::string sheets = scene + ".plist";
    if (request(sheets, scene, false)) m_loaded.push_back(sheets);
    if (!m_commonLoaded) {
        m_commonLoaded = countAndRequest("AutoCommon.plist", scene);
        for (const std::string& name : m_permanent)
            countAndRequest(name, scene, true);
    }
    loadForScene(m_custom, scene);
}

void AutoResourceLoader::UnloadResource() {
    Timers::stop(this, kCustomTimer);
    m_customDone = nullptr;
    for (const std::string& name : std::exchange(m_loaded, {}))
        book().RemoveResource(name);
    book().SetLoadTotalCount(0);
}

void AutoResourceLoader::LoadCommonResource(const std::string&, const std::string& next) {
    for (const std::string& entry : m_shared) {
        if (!belongsTo(entry, next) || std::ranges::count(m_loadedShared, entry)) continue;
        expect(entry + ".plist");
        if (book().AddResource(entry + ".plist", next, false)) m_loadedShared.push_back(entry);
    }
}

void AutoResourceLoader::UnLoadCommonResource(const std::string&, const std::string& next) {
    std::erase_if(m_loadedShared, [&](const std::string& entry) {
        if (belongsTo(entry, next)) return false;
        book().RemoveResource(entry + ".plist");
        return true;
    });
}

uint64_t AutoResourceLoader::GetResourceCount(const std::string& name) {
    const bool sheets = ResourceCache::GetResourceType(name) == ResourceType_PlistGroup;
    return sheets ? ResourceCache::GetLoadCount(name) : 0;
}

void AutoResourceLoader::loadCustomRes(const Names& names, const std::string& owner,
                                       std::function<void()> done) {
    book().ClearResCount();
    book().SetLoadTotalCount(0);
    loadForScene(names, owner);
    m_customDone = std::move(done);
    Timers::every(this, kCustomTimer, kCustomInterval, [this](float) { updateCustonLoad(); });
}

void AutoResourceLoader::updateCustonLoad() {
    if (!book().IsLoadingComplete()) return;
    Timers::stop(this, kCustomTimer); // first, as the call may start the next load
    if (const auto done = std::exchange(m_customDone, nullptr)) done();
}

void AutoResourceLoader::unloadCustionRes(const Names& names) {
    for (const std::string& name : names) {
        const auto loaded = std::ranges::find(m_loaded, name);
        if (loaded == m_loaded.end()) continue;
        book().RemoveResource(name);
        m_loaded.erase(loaded);
    }
}

void AutoResourceLoader::loadForScene(const Names& names, const std::string& owner) {
    for (const std::string& name : names)
        if (countAndRequest(name, owner)) m_loaded.push_back(name);
}

bool AutoResourceLoader::countAndRequest(const std::string& name, const std::string& owner, bool retain) {
    expect(name);
    return request(name, owner, retain);
}

bool AutoResourceLoader::request(const std::string& name, const std::string& owner, bool retain) {
    const bool taken = book().AddResource(name, owner, retain);
    if (!taken) LoadResourceFailed(name);
    return taken;
}

void AutoResourceLoader::LoadResourceFailed(const std::string& name) {
    engine::reportMissing("resource", name);
    Logger::log_info("loaded res failed:%s", name.c_str());
    ServerDataManager::getInstance()->sendErrorRecord("LoadResourceError-loaded res failed:" + name);
}

} // namespace Common
