/*
 * Keeps shader sources by name and turns them into GL programs when a material first needs one.
 * Programs::add stores the text without touching GL. Program::of finds it by the material's
 * program name, has build() compile and link it, and remembers the result for the current GL
 * context. When Renderer::context() gives another number, the next call builds again from the
 * stored text.
 */
#include "engine/material.h"

#include <GLES2/gl2.h>

#include <vector>

#include "base/files.h"
#include "base/log.h"
#include "base/missing.h"
#include "engine/program.h"
#include "engine/renderer.h"
#include "engine/texture.h"

namespace engine {

namespace {

struct Source {
    std::string vertex, fragment;
    uint32_t program = 0;
    int context = 0; // the one that the program belongs to
};

// Look-ups by string_view need no temporary std::string, and a reference to one entry stays valid
// while others are added.
std::map<std::string, Source, std::less<>>& sources() {
    static std::map<std::string, Source, std::less<>> all;
    return all;
}

// GLSL ES gives floats in fragment shaders no default precision, and highp is optional there. This
// is a macro because only literals can be joined with the raw strings below.
#define FINEST_FLOATS                                                                                        \
    "#ifdef GL_FRAGMENT_PRECISION_HIGH\n"                                                                    \
    "precision highp float;\n"                                                                               \
    "#else\n"                                                                                                \
    "precision mediump float;\n"                                                                             \
    "#endif\n"

constexpr const char* kVertex = R"(
attribute vec2 a_position;
attribute vec2 a_texCoord;
attribute vec4 a_color;
uniform mat4 u_view;
varying vec2 v_texCoord;
varying vec4 v_color;
void main() {
    gl_Position = u_view * vec4(a_position, 0.0, 1.0);
    v_texCoord = a_texCoord;
    v_color = a_color;
}
)";

constexpr const char* kFragment = FINEST_FLOATS R"(
varying vec2 v_texCoord;
varying vec4 v_color;
uniform sampler2D u_texture;
void main() { gl_FragColor = texture2D(u_texture, v_texCoord) * v_color; }
)";

// Keeps what lies above the threshold: picture alpha 0.5 times colour alpha 0.5 is 0.25, which a
// threshold of 0.3 discards. A threshold of 0 discards just the fully clear fragments.
constexpr const char* kMaskFragment = FINEST_FLOATS R"(
varying vec2 v_texCoord;
varying vec4 v_color;
uniform sampler2D u_texture;
uniform float u_threshold;
void main() {
    if (texture2D(u_texture, v_texCoord).a * v_color.a <= u_threshold) discard;
    gl_FragColor = vec4(1.0);
}
)";

uint32_t compile(uint32_t kind, const std::string& name, const std::string& source) {
    const uint32_t shader = glCreateShader(kind);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (good) return shader;
    char why[512] = "";
    glGetShaderInfoLog(shader, sizeof why, nullptr, why);
    logOnce(name, "program %s does not compile: %s", name.c_str(), why);
    reportMissing("program", name);
    glDeleteShader(shader);
    return 0;
}

} // namespace

const char* Program::normalVertex() {
    return kVertex;
}
const char* Program::normalFragment() {
    return kFragment;
}
const char* Program::maskFragment() {
    return kMaskFragment;
}

uint32_t Program::build(const std::string& name, const std::string& vertex, const std::string& fragment) {
    const uint32_t first = compile(GL_VERTEX_SHADER, name, vertex);
    const uint32_t second = first ? compile(GL_FRAGMENT_SHADER, name, fragment) : 0;
    GLint good = 0;
    uint32_t program = 0;
    if (second) {
        program = glCreateProgram();
        glAttachShader(program, first);
        glAttachShader(program, second);
        // Locations take effect at the link, so they must be bound before it.
        glBindAttribLocation(program, kPlace, "a_position");
        glBindAttribLocation(program, kTexture, "a_texCoord");
        glBindAttribLocation(program, kColour, "a_color");
        glLinkProgram(program);
        glGetProgramiv(program, GL_LINK_STATUS, &good);
        if (!good) reportMissing("program", name);
    }
    // GL ignores a 0 here, and an attached shader lives on until its program is deleted.
    glDeleteShader(first);
    glDeleteShader(second);
    if (good) return program;
    glDeleteProgram(program);
    return 0;
}

uint32_t Program::of(const Material& material) {
    const auto found = sources().find(material.program());
    if (found == sources().end()) {
        reportMissing("program", material.program());
        return 0;
    }
    Source& source = found->second;
    // A failed build stores its 0 with the context too, so it is not tried again at each call, but
    // after a change of context or a new add().
    if (source.context != Renderer::context()) {
        source.program = build(found->first, source.vertex, source.fragment);
        source.context = Renderer::context();
    }
    return source.program;
}

void Programs::add(std::string_view name, std::string_view vertexSource, std::string_view fragmentSource) {
    // Replaces an entry of the same name and puts its program and context back to 0, so that the
    // old program isn't used with the new text.
    sources()[std::string(name)] = {std::string(vertexSource.empty() ? kVertex : vertexSource),
                                    std::string(fragmentSource)};
}

void Programs::addFiles(std::string_view name, std::string_view vertexFile, std::string_view fragmentFile) {
    // The files are read now but compiled at first use. An empty text makes add() take the normal
    // vertex source.
    add(name, vertexFile.empty() ? "" : Files::readText(vertexFile), Files::readText(fragmentFile));
}

bool Programs::has(std::string_view name) {
    return sources().contains(name);
}

bool Material::init(std::string_view program) {
    m_program = program;
    return true;
}

void Material::set(std::string_view uniform, float x) {
    // The places that aren't given are 0, so comparing two Numbers is well defined. Setting the
    // same name with another count replaces the whole entry.
    m_numbers[std::string(uniform)] = {{x}, 1};
}

void Material::set(std::string_view uniform, float x, float y) {
    m_numbers[std::string(uniform)] = {{x, y}, 2};
}

void Material::set(std::string_view uniform, float x, float y, float z) {
    m_numbers[std::string(uniform)] = {{x, y, z}, 3};
}

void Material::set(std::string_view uniform, float x, float y, float z, float w) {
    m_numbers[std::string(uniform)] = {{x, y, z, w}, 4};
}

void Material::set(std::string_view uniform, Texture2D* texture) {
    m_textures[std::string(uniform)] = texture;
}

} // namespace engine
