#pragma once

#include <array>
#include <map>
#include <string>
#include <string_view>

#include "base/ref.h"

namespace engine {

class Texture2D;

// Shader programs by name. The sources see these: attributes a_position, a_texCoord, a_color; the
// uniform matrix u_view; the sampler u_texture. A program that does not build gives one log line, and
// what uses it has the normal look.
class Programs {
public:
    static void add(std::string_view name, std::string_view vertexSource, std::string_view fragmentSource);
    // Sources from files; an empty name stands for the normal vertex program.
    static void addFiles(std::string_view name, std::string_view vertexFile, std::string_view fragmentFile);
    static bool has(std::string_view name);
};

// A program together with the values that one node, or several, gives it. They stay between frames.
class Material : public Ref {
public:
    struct Number {
        std::array<float, 4> values{};
        int count = 1;
        bool operator==(const Number&) const = default;
    };

    bool init(std::string_view program);
    void set(std::string_view uniform, float x);
    void set(std::string_view uniform, float x, float y);
    void set(std::string_view uniform, float x, float y, float z);
    void set(std::string_view uniform, float x, float y, float z, float w);
    void set(std::string_view uniform, Texture2D* texture);

    const std::string& program() const { return m_program; }
    const std::map<std::string, Number, std::less<>>& numbers() const { return m_numbers; }
    const std::map<std::string, Ptr<Texture2D>, std::less<>>& textures() const { return m_textures; }

private:
    std::string m_program;
    std::map<std::string, Number, std::less<>> m_numbers;
    std::map<std::string, Ptr<Texture2D>, std::less<>> m_textures;
};

} // namespace engine
