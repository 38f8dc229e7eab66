/*
 * Draws a text as textured quads in up to three layers: shadow, outline and fill. Setters that
 * move glyphs lay the text out again, those that change only the look mark the quads stale, and
 * draw rebuilds them when they are needed. Quads are grouped into runs of one texture page and one
 * layer, and take their colours only in draw. Once textSprite has been called, the text is instead
 * painted into one picture held by a child sprite, which is redone with each change, and draw
 * itself does nothing.
 */
#include "engine/label.h"

#include <algorithm>
#include <cmath>

#include "engine/counters.h"
#include "engine/image.h"
#include "engine/sprite.h"
#include "engine/texture.h"

namespace engine {

namespace {

// The order is that of drawing, and the values index the colours in draw.
enum { kShadow, kOutline, kFill, kLayers }; // from the bottom

// Multiplies channel by channel, with 255 as the whole: 200 by 128 gives 100. The alpha is
// multiplied in only after that.
Color4B tinted(Color4B colour, Color4B by) {
    const auto share = [](int a, int b) { return static_cast<uint8_t>((a * b + 127) / 255); };
    return premultiplied({share(colour.r, by.r), share(colour.g, by.g), share(colour.b, by.b)},
                         share(colour.a, by.a));
}

// The smallest of the sizes in which glyphs are drawn that still looks sharp at this scale.
float drawnSize(float scale) {
    // Glyphs may be enlarged by up to a quarter before the next size is taken: a scale of 0.3 uses
    // 0.25, 0.4 uses 0.5 and 0.7 uses 1. Larger scales stay at 1.
    constexpr float kStretch = 1.25f;
    for (const float step : {0.25f, 0.5f})
        if (scale <= step * kStretch) return step;
    return 1;
}

} // namespace

Label::Label() {
    setAnchor({0.5f, 0.5f});
}

bool Label::init(std::string_view text, std::string_view font, float fontSize) {
    m_text = text;
    setFont(font, fontSize);
    return true;
}

void Label::setString(std::string_view text) {
    // Setting the same text again costs no layout, so callers may do it in each frame.
    if (text == m_text) return;
    m_text = text;
    layOut();
}

void Label::setFont(std::string_view font, float size) {
    Font* found = Font::get(font);
    // Raised to 1 before the comparison, so that a repeated 0 is recognised as unchanged.
    size = std::max(size, 1.0f);
    if (found == m_font.get() && size == m_fontSize) return;
    m_font = found;
    m_fontSize = size;
    layOut();
}

void Label::setFontSize(float size) {
    size = std::max(size, 1.0f);
    if (size == m_fontSize) return;
    m_fontSize = size;
    layOut();
}

void Label::setTextColor(Color4B colour) {
    if (colour == m_fill) return;
    m_fill = colour;
    // The quads stay valid, as draw compares and sets their colours; only a painted picture has
    // the colour fixed in it.
    if (m_asSprite) paintSprite();
}

void Label::setOutline(Color4B colour, float width) {
    if (colour == m_outlineColour && width == m_outline) return;
    m_outlineColour = colour;
    m_outline = std::max(width, 0.0f);
    // An outline changes the glyph pictures but neither the line breaks nor the content size, so
    // no new layout is needed.
    looksOther();
}

void Label::setShadow(Color4B colour, Vec2 offset, float blur) {
    if (offset == m_shadowOffset && blur == m_blur && colour == m_shadowColour) return;
    m_shadowColour = colour;
    m_shadowOffset = offset;
    m_blur = std::max(blur, 0.0f);
    looksOther();
}

void Label::setTextBox(const TextBox& box) {
    if (box == m_box) return;
    m_box = box;
    layOut();
}

void Label::setBox(Size size) {
    // Changes one part in a copy and leaves the comparison to setTextBox, so an unchanged value
    // ends there.
    TextBox box = m_box;
    box.size = size;
    setTextBox(box);
}

void Label::setMaxLineWidth(float width) {
    TextBox box = m_box;
    box.maxLineWidth = width;
    setTextBox(box);
}

void Label::setLineHeight(float height) {
    TextBox box = m_box;
    box.lineHeight = height;
    setTextBox(box);
}

void Label::setAlign(Align horizontal, Align vertical) {
    TextBox box = m_box;
    box.horizontal = horizontal;
    box.vertical = vertical;
    setTextBox(box);
}

// Pop-ups grow from nothing: a scale near 0 says nothing about the size at which one reads the text.
void Label::setScale(float scale) {
    constexpr float kNothing = 0.1f;
    // Mirrored labels count by their size: -0.8 is remembered as 0.8, while 0.05 leaves the former
    // value in place.
    if (std::abs(scale) > kNothing) m_ownScale = std::abs(scale);
    Node::setScale(scale);
}

void Label::layOut() {
    if (!m_font) m_font = Font::get("");
    // Without a size there is nothing to lay out yet; setFont and setFontSize bring one of at
    // least 1 and come back here.
    if (m_fontSize <= 0) return;
    ++counters.textLayouts;
    m_font->layOut(m_text, m_fontSize, m_box, m_layout);
    setContentSize(m_layout.size);
    looksOther();
}

void Label::looksOther() {
    // Only marked here, so several changes between two frames cost one rebuild.
    m_quadsStale = true;
    if (m_asSprite) paintSprite();
}

// The first call switches the label over for good. The pointer holds only until the next change of
// text or look, which replaces the sprite, and it is null for a text without glyphs.
Sprite* Label::textSprite() {
    if (!m_asSprite) {
        m_asSprite = true;
        paintSprite();
    }
    return m_sprite;
}

// The new sprite is made before the old one goes, so that nobody takes one for the other.
void Label::paintSprite() {
    Sprite* old = m_sprite;
    m_sprite = nullptr;
    if (!m_layout.glyphs.empty()) {
        const float scale = contentScale(); // a picture's pixels for each unit
        // The outline needs room on both sides: a layout of 100 by 20 with an outline of 3 at
        // scale 2 gives 212 by 52 pixels. The glyphs are shifted by one outline to match.
        const Size edge{2 * m_outline, 2 * m_outline};
        const Size size{m_layout.size.width + edge.width, m_layout.size.height + edge.height};
        const Ptr<Image> image = Image::create(static_cast<int>(std::ceil(size.width * scale)),
                                               static_cast<int>(std::ceil(size.height * scale)));
        const auto paint = [&](Color4B colour, float outline) {
            for (const PlacedGlyph& glyph : m_layout.glyphs)
                Glyphs::paint(*image, (glyph.place + Vec2{m_outline, m_outline}) * scale, colour, glyph.file,
                              glyph.index, {.pixelSize = m_fontSize * scale, .outline = outline * scale});
        };
        if (m_outline > 0 && m_outlineColour.a > 0) { // solid first, or it would blot where letters overlap
            paint({m_outlineColour.r, m_outlineColour.g, m_outlineColour.b}, m_outline);
            // Thins the alpha of the whole picture, every fourth byte from the third on, so it has
            // to run before the fill is painted: at alpha 128, 255 becomes 128 and 100 becomes 50.
            for (size_t alpha = 3; alpha < image->bytes(); alpha += 4)
                image->pixels()[alpha] =
                    static_cast<uint8_t>(image->pixels()[alpha] * m_outlineColour.a / 255);
        }
        paint(m_fill, 0);
        m_sprite = make<Sprite>(make<Texture2D>(image.get()));
        m_sprite->setPositionInParent({0.5f, 0.5f});
        addPart(m_sprite);
    }
    if (old) removePart(old);
}

// From the lower left corner, in pixels of the drawn glyphs.
std::vector<PlacedGlyph> Label::glyphsInPixels(float step, bool whole) const {
    std::vector<PlacedGlyph> glyphs = m_layout.glyphs;
    for (PlacedGlyph& glyph : glyphs) {
        // The layout counts from the top, the quads from the bottom: a y of 10 in a height of 40
        // at step 0.5 becomes 15.
        glyph.place = Vec2{glyph.place.x, m_layout.size.height - glyph.place.y} * step;
        if (whole) glyph.place = {std::round(glyph.place.x), std::round(glyph.place.y)};
    }
    return glyphs;
}

// The outlines of neighbours overlap, which shows where one can see through them.
bool Label::blots(int layer, const GlyphLook& look) const {
    // Overlaps make no difference in a solid or invisible colour, so those keep the simpler way of
    // one quad for each glyph.
    const uint8_t alpha = layer == kShadow ? m_shadowColour.a : m_outlineColour.a;
    return look.outline > 0 && look.blur == 0 && alpha > 0 && alpha < 255;
}

void Label::addLayer(int layer, const std::vector<PlacedGlyph>& glyphs, const GlyphLook& look, Vec2 offset) {
    // Leads from drawn pixels back to the label's units: a font of 40 drawn at 20 gives 2.
    const float unit = m_fontSize / look.pixelSize;
    if (!blots(layer, look)) {
        for (const PlacedGlyph& glyph : glyphs)
            addQuad(layer, Glyphs::get(glyph.file, glyph.index, look), offset + glyph.place * unit, unit);
        return;
    }
    for (auto first = glyphs.begin(); first != glyphs.end();) {
        // Gathers one line: y falls from line to line, so a drop of more than half the font size
        // starts the next. This relies on the glyphs coming line by line.
        const auto nextLine = std::find_if(first, glyphs.end(), [&](const PlacedGlyph& glyph) {
            return first->place.y - glyph.place.y > look.pixelSize / 2;
        });
        // A strip already contains the places of its glyphs, so only the layer's offset is added.
        for (const GlyphPicture& strip : Glyphs::joined({first, nextLine}, look))
            addQuad(layer, strip, offset, unit);
        first = nextLine;
    }
}

void Label::addQuad(int layer, const GlyphPicture& drawn, Vec2 base, float unit) {
    if (!drawn.page) return;
    const Rect place(base + drawn.place.origin * unit, drawn.place.size * unit);
    const Rect& area = drawn.area;
    // Lower left, lower right, upper left, upper right. The texture's y runs the other way, so the
    // lower edge takes maxY of the area. Colours stay empty until draw.
    m_quads.push_back({{{place.minX(), place.minY(), area.minX(), area.maxY(), {}},
                        {place.maxX(), place.minY(), area.maxX(), area.maxY(), {}},
                        {place.minX(), place.maxY(), area.minX(), area.minY(), {}},
                        {place.maxX(), place.maxY(), area.maxX(), area.minY(), {}}}});
    // Runs keep an index instead of a pointer, as the quads may move in memory while more are
    // added.
    if (m_runs.empty() || m_runs.back().page != drawn.page || m_runs.back().layer != layer)
        m_runs.push_back({drawn.page, layer, m_quads.size() - 1, 0});
    ++m_runs.back().count;
}

void Label::buildQuads() {
    const float step = drawnSize(m_ownScale);
    const bool outlined = m_outline > 0 && m_outlineColour.a > 0;
    const GlyphLook plain{.pixelSize = m_fontSize * step};
    const GlyphLook wide{.pixelSize = plain.pixelSize, .outline = outlined ? m_outline * step : 0};
    // The shadow takes the outline's width too, so that it is cast by the whole sign and not just
    // its fill.
    const GlyphLook soft{.pixelSize = plain.pixelSize, .outline = wide.outline, .blur = m_blur * step};
    // Whole pixels are used for all layers as soon as one needs joined strips; otherwise fill and
    // outline would drift apart.
    const auto glyphs = glyphsInPixels(step, blots(kOutline, wide) || blots(kShadow, soft));
    // When the pages start anew on the way, what was placed before is void.
    do {
        // Noted before any glyph is fetched, so that the comparison at the end notices a restart
        // caused by this very label.
        m_edition = Glyphs::edition();
        m_quads.clear();
        m_runs.clear();
        if (m_shadowColour.a > 0) addLayer(kShadow, glyphs, soft, m_shadowOffset);
        if (outlined) addLayer(kOutline, glyphs, wide, {});
        addLayer(kFill, glyphs, plain, {});
    } while (m_edition != Glyphs::edition());
    m_quadsStale = false;
}

void Label::draw(Renderer& renderer, const Affine& world) {
    if (m_layout.glyphs.empty() || m_asSprite) return;
    // Tested before building, so labels out of view cost no glyphs.
    if (!renderer.sees(world.apply(reach()))) return;
    if (m_quadsStale || m_edition != Glyphs::edition()) buildQuads();

    const Color4B shown = shownColor();
    const Color4B colours[kLayers] = {tinted(m_shadowColour, shown), tinted(m_outlineColour, shown),
                                      tinted(m_fill, shown)};
    for (const Run& run : m_runs) {
        // A run is coloured as a whole, so its first corner speaks for all of it, and unchanged
        // colours are not written again.
        if (m_quads[run.first][0].colour != colours[run.layer])
            for (size_t i = run.first; i < run.first + run.count; ++i)
                for (Vertex& corner : m_quads[i])
                    corner.colour = colours[run.layer];
        renderer.quads({.texture = run.page, .blend = m_blend, .material = m_material.get()},
                       &m_quads[run.first], run.count, world);
    }
}

// Signs may reach a little over their lines; outline and shadow do.
Rect Label::reach() const {
    // Generous on purpose, since a rectangle too small would make visible text vanish at the
    // screen's edge. With font size 20, outline 2 and blur 3 the margin is 10 + 2 + 6 = 18.
    const float edge = m_fontSize / 2 + m_outline + 2 * m_blur;
    const float right = std::abs(m_shadowOffset.x), up = std::abs(m_shadowOffset.y);
    // The text can be taller than a fixed box, so the full height of its lines is added both above
    // and below, whatever the alignment.
    const float over = std::max(0.0f, static_cast<float>(m_layout.lines) * m_font->lineHeight(m_fontSize));
    return {-edge - right, -edge - up - over, m_layout.size.width + 2 * (edge + right),
            m_layout.size.height + 2 * (edge + up + over)};
}

} // namespace engine
