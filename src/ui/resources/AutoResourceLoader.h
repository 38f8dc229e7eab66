#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "base/ref.h"

namespace Common {

// Decides which sheets and pictures are loaded for a scene and which leave with it. Whoever asks follows
// the counters of ResourceCache; they always meet, as what can't be loaded is reported and not counted.
class AutoResourceLoader : public engine::Ref {
public:
    using Names = std::vector<std::string>;

    static AutoResourceLoader* GetInstance();
    ~AutoResourceLoader() override;

    void SetPermanentRes(Names names) { m_permanent = std::move(names); } // come with the first scene
    void SetCustomRes(Names names) { m_custom = std::move(names); }       // of the scene that is entered

    // The scene's own sheets, which the caller has counted already (GetResourceCount of its name with
    // ".plist"); the first time also the common and permanent ones; then the custom ones.
    void LoadResource(const std::string& scene);
    void UnloadResource(); // all of the scene that was left; ends a load in the background without its call

    // Sheets that several scenes share: an entry belongs to each scene whose name occurs in it.
    void LoadCommonResource(const std::string& current, const std::string& next);
    void UnLoadCommonResource(const std::string& current, const std::string& next);

    static uint64_t GetResourceCount(const std::string& name); // members of a group of sheets

    // More for the running scene, in the background. A second load takes the place of the first.
    void loadCustomRes(const Names& names, const std::string& owner, std::function<void()> done);
    void unloadCustionRes(const Names& names);

private:
    bool request(const std::string& name, const std::string& owner, bool retain);
    bool countAndRequest(const std::string& name, const std::string& owner, bool retain = false);
    void loadForScene(const Names& names, const std::string& owner);
    void updateCustonLoad();
    void LoadResourceFailed(const std::string& name);

    std::function<void()> m_customDone;
    Names m_loaded, m_loadedShared, m_shared, m_custom, m_permanent;
    bool m_commonLoaded = false;
};

} // namespace Common
