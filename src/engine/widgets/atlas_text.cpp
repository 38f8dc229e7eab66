#include "engine/widgets/atlas_text.h"

#include <algorithm>

#include "engine/renderer.h"

namespace engine {

AtlasText::AtlasText() {
    setAnchor({0.5f, 0.5f});
}

bool AtlasText::init(std::string_view text, std::string_view file, Size letterInPixels, char first) {
    m_letters = Textures::load(file);
    m_letter = {std::max(letterInPixels.width, 1.0f), std::max(letterInPixels.height, 1.0f)};
    m_first = first;
    setString(text);
    return true;
}

void AtlasText::setString(std::string_view text) {
    m_text = text;
    const Size letter = m_letter * (1 / contentScale());
    setContentSize({letter.width * static_cast<float>(text.size()), letter.height});
}

void AtlasText::draw(Renderer& renderer, const Affine& world) {
    if (!m_letters) return;
    const auto columns = std::max(1, m_letters->pixelWidth() / static_cast<int>(m_letter.width));
    const auto rows = m_letters->pixelHeight() / static_cast<int>(m_letter.height);
    const float wide = m_letter.width / static_cast<float>(m_letters->pixelWidth());
    const float high = m_letter.height / static_cast<float>(m_letters->pixelHeight());
    const Size letter = m_letter * (1 / contentScale());
    const Color4B colour = premultiplied(shownColor().rgb(), shownColor().a);
    for (size_t i = 0; i < m_text.size(); ++i) {
        const int place = m_text[i] - m_first;
        if (place < 0 || place >= columns * rows) continue;
        const float left = letter.width * static_cast<float>(i), right = left + letter.width;
        const float u = wide * static_cast<float>(place % columns),
                    v = high * static_cast<float>(place / columns);
        const Quad quad{{{left, 0, u, v + high, colour},
                         {right, 0, u + wide, v + high, colour},
                         {left, letter.height, u, v, colour},
                         {right, letter.height, u + wide, v, colour}}};
        renderer.quads({.texture = m_letters.get()}, &quad, 1, world);
    }
}

} // namespace engine
