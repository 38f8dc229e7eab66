#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/texture.h"

namespace Common {

// Does the engine's work for ResourceCache: decodes pictures beside the game thread and takes them out of
// the engine's caches again. Each file that is asked for adds exactly 1 to the loaded count, whether it
// was there already, arrives or turns out broken.
class CacheInterface {
public:
    void AddSingle(const std::string& name, bool retain) { add(name, retain); }
    std::vector<std::string> AddGroup(const std::string& name, bool retain); // the members that were new
    virtual void RemoveSingle(const std::string& name) = 0;
    virtual std::vector<std::string> RemoveGroup(const std::string& name) = 0; // the members that have left

protected:
    ~CacheInterface() = default;

    virtual std::string textureOf(const std::string& name) const { return name; }
    virtual void install(const std::string& /*name*/, engine::Texture2D*) {}
    void removeTexture(const std::string& name);

private:
    bool add(const std::string& name, bool retain); // true when it was not recorded yet
    void load(const std::string& name, bool retain);
    void arrived(const std::string& name, engine::Texture2D* texture, bool retain);

    enum class Load { Underway, Unwanted }; // Unwanted: removed before it had arrived
    std::map<std::string, Load> m_loads;
    // A scene's pictures wait here for their moment, while those of closed popups leave.
    std::map<std::string, engine::Ptr<engine::Texture2D>> m_held;
    std::vector<engine::Ptr<engine::Texture2D>> m_retained;
};

// For single pictures.
class TextureCache final : public CacheInterface {
public:
    static TextureCache* GetInstance();

    void RemoveSingle(const std::string& name) override { removeTexture(name); }
    std::vector<std::string> RemoveGroup(const std::string& name) override;
};

// For sheets: "x.plist" with its picture "x.webp". The pictures of the common sheets never leave.
class PlistCache final : public CacheInterface {
public:
    static PlistCache* GetInstance();

    void RemoveSingle(const std::string& name) override;
    std::vector<std::string> RemoveGroup(const std::string& name) override;

private:
    std::string textureOf(const std::string& name) const override;
    void install(const std::string& name, engine::Texture2D* texture) override;
};

} // namespace Common
