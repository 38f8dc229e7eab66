/*
 * Hands sheets to MemoryManager together with this layer; loadSheet forms both file names from one
 * stem.
 */
#include "ui/nodes/ControlResourceLayer.h"

#include "core/Constants.h"
#include "ui/resources/MemoryManager.h"

void ControlResourceLayer::resourceLoad(const std::string& plistFile, const std::string& textureFile) {
    MemoryManager::resourceLoad(this, plistFile, textureFile);
}

void ControlResourceLayer::loadSheet(std::string_view stem) {
    resourceLoad(std::string(stem) + ".plist", std::string(stem) + "." + AUTORES_FORMAT);
}
