#include "ui/nodes/ControlResourceLayer.h"

#include "core/Constants.h"
#include "ui/resources/MemoryManager.h"

void ControlResourceLayer::resourceLoad(const std::string& plistFile, const std::string& textureFile) {
    MemoryManager::getInstance()->resourceLoad(name(), plistFile, textureFile);
}

void ControlResourceLayer::loadSheet(std::string_view stem) {
    resourceLoad(std::string(stem) + ".plist", std::string(stem) + "." + AUTORES_FORMAT);
}

void ControlResourceLayer::recordTextrue2D(Texture2D* texture) {
    MemoryManager::getInstance()->recordTextrue2D(name(), texture);
}

void ControlResourceLayer::onExit() {
    MemoryManager::getInstance()->unloadCache(name());
    Layer::onExit();
}
