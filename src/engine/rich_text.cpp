#include "engine/rich_text.h"

#include <algorithm>

#include "engine/font.h"
#include "engine/label.h"
#include "engine/text_lines.h"

namespace engine {

// Puts labels side by side and one line under the other, all letters of a line on one base line.
class RichText::Flow {
public:
    explicit Flow(float width)
        : m_width(width) {}

    void add(const TextRun& run) {
        const Font& font = *Font::get(run.font);
        const float size = std::max(run.fontSize, 1.0f);
        static TextLines lines; // keeps its memory for the next run
        lines.shape(run.text, font.files());
        lines.breakAt(m_width / size, (m_width - m_x) / size);
        for (size_t i = 0; i < lines.lines().size(); ++i) {
            if (i > 0) endLine();
            m_ascent = std::max(m_ascent, font.ascent(size));
            m_descent = std::max(m_descent, font.lineHeight(size) - font.ascent(size));
            const TextLines::Line& line = lines.lines()[i];
            if (line.first == line.end) continue;
            const auto& glyphs = lines.glyphs();
            const size_t from = glyphs[line.first].at;
            const size_t to = line.end < glyphs.size() ? glyphs[line.end].at : run.text.size();
            auto* label = make<Label>(run.text.substr(from, to - from), run.font, size);
            label->setTextColor(run.colour);
            label->setAnchor({0, 0});
            m_labels.push_back({label, {m_x, m_top}, font.ascent(size), font.lineHeight(size)});
            m_x += line.width * size;
            m_widest = std::max(m_widest, m_x);
        }
    }

    void endLine() {
        for (; m_placed < m_labels.size(); ++m_placed)
            m_labels[m_placed].corner.y = m_top + m_ascent - m_labels[m_placed].ascent;
        m_top += m_ascent + m_descent;
        m_x = m_ascent = m_descent = 0;
    }

    struct Piece {
        Label* label;
        Vec2 corner; // upper left, from the upper left of all
        float ascent, height;
    };
    const std::vector<Piece>& pieces() const { return m_labels; }
    Size size() const { return {m_widest, m_top}; }

private:
    std::vector<Piece> m_labels;
    size_t m_placed = 0; // labels of lines that are complete
    float m_width, m_widest = 0;
    float m_x = 0, m_top = 0, m_ascent = 0, m_descent = 0;
};

RichText::RichText() {
    setAnchor({0.5f, 0.5f});
}

bool RichText::init(Size size, std::vector<TextRun> runs) {
    m_box = size;
    setRuns(std::move(runs));
    return true;
}

void RichText::setRuns(std::vector<TextRun> runs) {
    m_runs = std::move(runs);
    layOut();
}

void RichText::setBox(Size size) {
    if (size == m_box) return;
    m_box = size;
    layOut();
}

void RichText::layOut() {
    for (Node* piece : m_pieces)
        removePart(piece);
    m_pieces.clear();
    Flow flow(m_box.width);
    for (const TextRun& run : m_runs)
        flow.add(run);
    flow.endLine();
    const Size natural = flow.size();
    setContentSize(
        {m_box.width > 0 ? m_box.width : natural.width, m_box.height > 0 ? m_box.height : natural.height});
    for (const Flow::Piece& piece : flow.pieces()) {
        piece.label->setPosition(piece.corner.x, contentSize().height - piece.corner.y - piece.height);
        addPart(piece.label);
        m_pieces.push_back(piece.label);
    }
}

} // namespace engine
