#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/node.h"
#include "engine/texture.h"

namespace engine {

// A text in a painted font: a ".fnt" file in text form that says where each letter lies in the pictures
// beside it. Lines begin at the left. Letters that the font lacks are left out.
class BitmapText : public Node {
public:
    BitmapText();
    bool init() override { return true; }
    bool init(std::string_view text, std::string_view fontFile);

    void setString(std::string_view text);
    const std::string& string() const { return m_text; }

private:
    // In pixels, downwards.
    struct Letter {
        Rect area;
        Vec2 offset; // from the pen, which moves along the top of the line
        float advance;
        int page;
    };

    void readFont(const std::string& file);
    void addLetter(const Letter& letter, Vec2 pen, float height);

    std::map<int, Ptr<Texture2D>> m_pages;
    std::map<char32_t, Letter> m_letters;
    std::map<std::pair<char32_t, char32_t>, float> m_kerning;
    float m_lineHeight = 0;
    std::string m_text;
    std::vector<Node*> m_sprites;
};

} // namespace engine
