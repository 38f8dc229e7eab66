#include "ui/resources/MemoryManager.h"

#include <map>
#include <memory>
#include <set>

#include "base/frame.h"
#include "base/log.h"
#include "engine/texture.h"

using namespace engine;

namespace {

class LoadedFile {
public:
    explicit LoadedFile(const std::string& name)
        : m_name(name) {
        isSheet() ? void(Frames::load(name)) : void(Textures::find(name));
    }
    LoadedFile(const LoadedFile&) = delete;
    ~LoadedFile() {
        logLine("MemoryManager-UnloadCache:%s", m_name.c_str());
        isSheet() ? Frames::removeSheet(m_name) : Textures::remove(m_name);
    }

private:
    bool isSheet() const { return m_name.ends_with(".plist"); }

    std::string m_name;
};

std::shared_ptr<LoadedFile> loaded(const std::string& name) {
    static std::map<std::string, std::weak_ptr<LoadedFile>> all;
    std::weak_ptr<LoadedFile>& known = all[name];
    std::shared_ptr<LoadedFile> file = known.lock();
    if (!file) known = file = std::make_shared<LoadedFile>(name);
    return file;
}

class MemoryNode final : public Attachment {
public:
    bool init() { return true; }
    void nodeLeft() override { files.clear(); }

    std::set<std::shared_ptr<LoadedFile>> files;
};

MemoryNode& getMemoryNode(Node* owner) {
    for (const auto& attachment : owner->attachments())
        if (auto* known = dynamic_cast<MemoryNode*>(attachment.get())) return *known;
    auto* memory = make<MemoryNode>();
    owner->attach(memory);
    return *memory;
}

} // namespace

void MemoryManager::resourceLoad(Node* owner, const std::string& plistFile, const std::string& textureFile) {
    logLine("MemoryManager-ResourceLoad:(%s)%s-%s", owner->name().c_str(), plistFile.c_str(),
            textureFile.c_str());
    for (const std::string& file : {plistFile, textureFile})
        if (!file.empty()) getMemoryNode(owner).files.insert(loaded(file));
}

void MemoryManager::unloadCache() {
    post(Textures::removeUnused);
}
