/*
 * Registers a fragment program once, under its file's name, and makes a material from it.
 */
#include "ui/nodes/ShaderBase.h"

#include "base/files.h"

using namespace engine;

bool ShaderBase::initGLProgramState(const std::string& fragmentFile) {
    if (!Files::exists(fragmentFile)) return false;
    if (!Programs::has(fragmentFile)) Programs::addFiles(fragmentFile, "", fragmentFile);
    m_state = make<Material>(fragmentFile);
    return true;
}
