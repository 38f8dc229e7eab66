#include "ui/nodes/ControlResourceLayer.h"

#include <algorithm>

#include "core/Constants.h"
#include "ui/nodes/Weak.h"
#include "ui/resources/MemoryManager.h"

namespace {

// The layers that have loaded something. Two of one name, such as a shop over a shop, share one record.
std::vector<ui::Weak<engine::Node>>& loaders() {
    static auto* const all = new std::vector<ui::Weak<engine::Node>>;
    return *all;
}

} // namespace

void ControlResourceLayer::resourceLoad(const std::string& plistFile, const std::string& textureFile) {
    loaders().emplace_back(this);
    MemoryManager::getInstance()->resourceLoad(name(), plistFile, textureFile);
}

void ControlResourceLayer::loadSheet(std::string_view stem) {
    resourceLoad(std::string(stem) + ".plist", std::string(stem) + "." + AUTORES_FORMAT);
}

void ControlResourceLayer::recordTextrue2D(Texture2D* texture) {
    MemoryManager::getInstance()->recordTextrue2D(name(), texture);
}

void ControlResourceLayer::onExit() {
    std::erase_if(loaders(), [this](const auto& layer) { return layer.expired() || layer.was(this); });
    const bool twinStays =
        std::ranges::any_of(loaders(), [this](const auto& layer) { return layer->name() == name(); });
    if (!twinStays) MemoryManager::getInstance()->unloadCache(name());
    Layer::onExit();
}
