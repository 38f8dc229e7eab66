#pragma once

#include <string>

#include "engine/material.h"
#include "engine/texture.h"

// A look of its own for sprites, made of the usual vertex program and a fragment program from a file.
class ShaderBase {
public:
    bool initGLProgramState(const std::string& fragmentFile); // false when the file is missing
    engine::Material* getGLProgramState() const { return m_state.get(); }

private:
    engine::Ptr<engine::Material> m_state;
};
