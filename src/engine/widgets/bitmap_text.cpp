#include "engine/widgets/bitmap_text.h"

#include <algorithm>
#include <utility>

#include "base/files.h"
#include "base/missing.h"
#include "base/text_bytes.h"
#include "base/utf.h"
#include "engine/sprite.h"

namespace engine {

namespace {

// One line of a font file, such as: page id=0 file="digits.png"
struct Line {
    std::string_view text;

    std::string_view value(const std::string& key) const {
        const size_t at = text.find(" " + key + "=");
        if (at == text.npos) return {};
        const std::string_view rest = text.substr(at + key.size() + 2);
        if (rest.starts_with('"')) return rest.substr(1, rest.find('"', 1) - 1);
        return rest.substr(0, rest.find_first_of(" \t\r"));
    }
    int number(const std::string& key) const { return static_cast<int>(wholeNumber(value(key)).value_or(0)); }
    float pixels(const std::string& key) const { return static_cast<float>(number(key)); }
};

} // namespace

BitmapText::BitmapText() {
    setAnchor({0.5f, 0.5f});
    setPassColor(true);
    setPassOpacity(true);
}

bool BitmapText::init(std::string_view text, std::string_view fontFile) {
    readFont(std::string(fontFile));
    setString(text);
    return true;
}

void BitmapText::readFont(const std::string& file) {
    m_letters.clear();
    m_kerning.clear();
    const std::string font = Files::readText(file), folder = file.substr(0, file.rfind('/') + 1);
    for (size_t start = 0, end = 0; start < font.size(); start = end + 1) {
        end = std::min(font.find('\n', start), font.size());
        const Line line{std::string_view(font).substr(start, end - start)};
        if (line.text.starts_with("common ")) {
            m_lineHeight = line.pixels("lineHeight");
        } else if (line.text.starts_with("page ")) {
            m_pages[line.number("id")] = Textures::load(folder + std::string(line.value("file")));
        } else if (line.text.starts_with("char ")) {
            m_letters[line.number("id")] = {
                .area{line.pixels("x"), line.pixels("y"), line.pixels("width"), line.pixels("height")},
                .offset{line.pixels("xoffset"), line.pixels("yoffset")},
                .advance = line.pixels("xadvance"),
                .page = line.number("page")};
        } else if (line.text.starts_with("kerning ")) {
            m_kerning[{line.number("first"), line.number("second")}] = line.pixels("amount");
        }
    }
    if (m_letters.empty()) reportMissing("font", file);
}

void BitmapText::setString(std::string_view text) {
    m_text = std::string(text);
    for (Node* sprite : std::exchange(m_sprites, {}))
        removePart(sprite);

    const float height = m_lineHeight * static_cast<float>(std::ranges::count(m_text, '\n') + 1);
    float width = 0;
    Vec2 pen;
    char32_t sign = 0;
    for (size_t at = 0; at < m_text.size();) {
        const char32_t before = std::exchange(sign, readUtf8(m_text, at).value_or(0));
        if (sign == '\n') pen = {0, pen.y + m_lineHeight};
        const auto letter = m_letters.find(sign);
        if (sign == '\n' || letter == m_letters.end()) continue;
        if (const auto kerning = m_kerning.find({before, sign}); kerning != m_kerning.end())
            pen.x += kerning->second;
        addLetter(letter->second, pen, height);
        pen.x += letter->second.advance;
        width = std::max(width, pen.x);
    }
    setContentSize(Size{width, height} * (1 / contentScale()));
}

void BitmapText::addLetter(const Letter& letter, Vec2 pen, float height) {
    const auto page = m_pages.find(letter.page);
    if (page == m_pages.end()) return;
    const SpriteFrame::Area area{.rect = letter.area, .source = letter.area.size};
    auto* sprite = make<Sprite>(make<SpriteFrame>(page->second.get(), area));
    const Vec2 corner = pen + letter.offset;
    sprite->setAnchor({0, 1});
    sprite->setPosition(Vec2{corner.x, height - corner.y} / contentScale());
    addPart(sprite);
    m_sprites.push_back(sprite);
}

} // namespace engine
