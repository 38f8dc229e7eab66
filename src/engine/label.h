#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/font.h"
#include "engine/material.h"
#include "engine/node.h"
#include "engine/renderer.h"

namespace engine {

class Sprite;

// A text. Its content size is right as soon as text, font or box is set: advance width times lines,
// without outline and shadow, or the box. Setting what is already set costs nothing.
class Label : public Node {
public:
    Label();
    bool init() override { return true; }
    bool init(std::string_view text, std::string_view font, float fontSize);

    virtual void setString(std::string_view text);
    const std::string& string() const { return m_text; }
    void setFont(std::string_view font, float size);
    void setFontSize(float size);
    float fontSize() const { return m_fontSize; }

    void setTextColor(Color4B colour);
    Color4B textColor() const { return m_fill; }
    void setOutline(Color4B colour, float width); // width 0 or alpha 0: none
    void setShadow(Color4B colour, Vec2 offset, float blur = 0);
    void setBlend(Blend blend) { m_blend = blend; }
    void setMaterial(Material* material) { m_material = material; }

    void setBox(Size size); // height 0: the natural height
    void setMaxLineWidth(float width);
    void setLineHeight(float height);
    void setAlign(Align horizontal, Align vertical = Align::Start);
    int lines() const { return m_layout.lines; }

    // From the first call on the whole text is one picture, without its shadow, drawn by this sprite: for
    // shader programs that want to see all of it. Each change makes a new one; null while there is no text.
    Sprite* textSprite();

    using Node::setScale;
    void setScale(float scale) override; // picks the step in which the glyphs are drawn, see below
    void draw(Renderer& renderer, const Affine& world) override;

private:
    void setTextBox(const TextBox& box);
    void layOut();
    void buildQuads();
    std::vector<PlacedGlyph> glyphsInPixels(float step, bool whole) const;
    void addLayer(int layer, const std::vector<PlacedGlyph>& glyphs, const GlyphLook& look, Vec2 offset);
    void addQuad(int layer, const GlyphPicture& drawn, Vec2 base, float unit);
    bool blots(int layer, const GlyphLook& look) const;
    Rect reach() const; // of all that is drawn
    void looksOther();
    void paintSprite();

    // Glyphs are drawn at the font's size, a half or a quarter of it, by the scale that was last set for
    // the whole label. Running actions, parents and bones never change the step.
    float m_ownScale = 1;

    std::string m_text;
    Ptr<Font> m_font;
    float m_fontSize = 0;
    TextBox m_box;
    TextLayout m_layout;

    Color4B m_fill, m_outlineColour{0, 0, 0, 0}, m_shadowColour{0, 0, 0, 0};
    float m_outline = 0, m_blur = 0;
    Vec2 m_shadowOffset;
    Blend m_blend = Blend::Normal;
    Ptr<Material> m_material;

    struct Run { // quads of one layer from one page
        Texture2D* page = nullptr;
        int layer = 0;
        size_t first = 0, count = 0;
    };
    std::vector<Quad> m_quads;
    std::vector<Run> m_runs;
    uint32_t m_edition = 0;
    bool m_quadsStale = true, m_asSprite = false;
    Sprite* m_sprite = nullptr;
};

} // namespace engine
