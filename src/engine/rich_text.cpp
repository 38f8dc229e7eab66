/*
 * Lays texts with looks of their own out into common lines. flowIntoLines() joins the texts, takes
 * the words of the whole one by one, and gets from the caller's callback a label for each piece of
 * a word, so that the real labels are measured. layOut() supplies that callback from m_runs,
 * stacks the lines downwards from 0 and then lifts them into the content size. A new set of runs
 * or another box does all of this again.
 */
#include "engine/rich_text.h"

#include <algorithm>

#include "engine/font.h"
#include "engine/label.h"
#include "engine/text_lines.h"

namespace engine {

std::vector<std::vector<Label*>> flowIntoLines(const std::vector<std::string>& texts, float width,
                                               const MakeLabel& makeLabel) {
    // A word may begin in one text and end in the next, so words are sought in the joined string.
    // The views point into it: it must stay unchanged while the loop runs.
    std::string whole;
    for (const std::string& text : texts)
        whole += text;
    std::vector<std::vector<Label*>> lines(1);
    size_t last = 0; // the text of the line's last label
    float room = width;
    for (const std::string_view word : TextLines().words(whole)) {
        const size_t first = word.data() - whole.data(), end = first + word.size();
        std::vector<std::pair<size_t, Label*>> parts;
        float used = 0;
        // Cuts the word where the texts meet; start is where text i begins in the whole. With "ab"
        // and "cd", the word "abcd" (0 to 4) gives "ab" from text 0 and "cd" from text 1.
        for (size_t i = 0, start = 0; i < texts.size(); start += texts[i++].size()) {
            const size_t from = std::max(first, start), to = std::min(end, start + texts[i].size());
            if (from >= to) continue;
            parts.emplace_back(i, makeLabel(i, whole.substr(from, to - from)));
            used += parts.back().second->contentSize().width;
        }
        const bool isBlank = word[0] == ' '; // which needs no room at a line's end
        // The word moves as a whole, and only when the line has used some of its room: with width
        // 100 and 30 left, a word of 40 starts a new line, which then has 60 left. A word of 120
        // at a line's start stays there and sticks out.
        if (width > 0 && !isBlank && used > room && room < width) {
            lines.emplace_back();
            room = width;
        }
        room -= used;
        std::vector<Label*>& line = lines.back();
        // Pieces of the same text are joined into one label for each line; the label made for
        // measuring is then not used. In an empty line, last still speaks of the line before,
        // hence the first test.
        for (const auto& [text, label] : parts) {
            if (line.empty() || last != text)
                line.push_back(label);
            else
                line.back()->setString(line.back()->string() + label->string());
            last = text;
        }
        // The feed itself is cut off. The empty label keeps the text of the last piece, so the
        // next word of that text is written into it. Adding a line may move the others in memory,
        // so the reference to this one is not used afterwards.
        if (word.ends_with('\n')) {
            const std::string& ended = line.back()->string();
            line.back()->setString(ended.substr(0, ended.size() - 1));
            lines.push_back({makeLabel(last, "")}); // so high is a line without letters
            room = width;
        }
    }
    return lines;
}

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

// All letters of a line stand on one base line.
void RichText::layOut() {
    for (Node* piece : m_pieces)
        removePart(piece);
    m_pieces.clear();
    std::vector<std::string> texts;
    for (const TextRun& run : m_runs)
        texts.push_back(run.text);
    const auto lines = flowIntoLines(texts, m_box.width, [this](size_t i, const std::string& text) {
        const TextRun& run = m_runs[i];
        const Font& font = *Font::get(run.font);
        auto* label = make<Label>(text, run.font, run.fontSize);
        label->setTextColor(run.colour);
        // With an ascent of 0.8 in a line height of 1 the anchor is 0.2 up from the label's lower
        // edge.
        label->setAnchor({0, 1 - font.ascent(1) / font.lineHeight(1)}); // where its base line starts
        return label;
    });

    Size natural;
    for (const std::vector<Label*>& line : lines) {
        float x = 0, ascent = 0, descent = 0;
        for (const Label* label : line) {
            // The anchor marks the base line, so a label 50 high with anchor 0.2 has 10 below it
            // and 40 above. The largest of each make the line's height.
            const float height = label->contentSize().height, below = label->anchor().y * height;
            ascent = std::max(ascent, height - below);
            descent = std::max(descent, below);
        }
        for (Label* label : line) {
            // natural.height still holds only the lines above this one.
            label->setPosition(x, -natural.height - ascent);
            addPart(label);
            m_pieces.push_back(label);
            x += label->contentSize().width;
        }
        natural = {std::max(natural.width, x), natural.height + ascent + descent};
    }
    setContentSize(
        {m_box.width > 0 ? m_box.width : natural.width, m_box.height > 0 ? m_box.height : natural.height});
    // Up to here the lines hang below 0. The lift needs the final content size; in a box higher
    // than the text, the text stays at the top.
    for (Node* piece : m_pieces)
        piece->setPosition(piece->position() + Vec2{0, contentSize().height});
}

} // namespace engine
