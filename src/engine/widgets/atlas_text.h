#pragma once

#include <string>
#include <string_view>

#include "engine/node.h"
#include "engine/texture.h"

namespace engine {

// A text of letters cut from one picture, in which they stand in rows, all of one size, in the order of
// their codes. What the picture lacks leaves a gap.
class AtlasText : public Node {
public:
    AtlasText();
    bool init() override { return true; }
    bool init(std::string_view text, std::string_view file, Size letterInPixels, char first);

    virtual void setString(std::string_view text);
    const std::string& string() const { return m_text; }
    void draw(Renderer& renderer, const Affine& world) override;

private:
    Ptr<Texture2D> m_letters;
    Size m_letter; // pixels
    char m_first = '0';
    std::string m_text;
};

} // namespace engine
