/*
 * Builds text nodes out of parts: cells flowed into lines, runs for a rich text, copies of one
 * label that follow each other through a clip, and character pictures set side by side. Where
 * parts are placed here, their measured widths and heights are added up to find the next place.
 * Nothing is kept between calls; the marquee runs by actions on its own labels.
 */
#include "ui/widgets/RichLabel.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "ui/nodes/Lettering.h"

namespace ui {

namespace {

// Ideographs stand close together, and close to a number; any other letter begins a word.
bool wantsSpaceBefore(const std::string& text) {
    constexpr unsigned char kFirstOfIdeographs = 0xE2; // and of their marks, in UTF-8
    if (text.empty() || static_cast<unsigned char>(text[0]) >= kFirstOfIdeographs) return false;
    const int language = UiUtils::CurLanguage;
    // So in Chinese or Japanese "Lv" gets a space before it and "5" doesn't, while in English both
    // do.
    const bool ideographs = language == UiUtils::ZH_CN || language == UiUtils::TW || language == UiUtils::JP;
    return !ideographs || !std::isdigit(static_cast<unsigned char>(text[0]));
}

} // namespace

Node* createRichLabel(float width, const std::vector<RichLabelCellInfo>& cells, Align align) {
    std::vector<std::string> texts;
    for (const RichLabelCellInfo& cell : cells)
        texts.push_back((!texts.empty() && wantsSpaceBefore(cell.text) ? " " : "") + cell.text);
    const auto lines = engine::flowIntoLines(texts, width, [&](size_t cell, const std::string& part) {
        auto* label = make<Label>(); // which keeps its size: the line has room for it
        UiUtils::updateLabel(label, plain(part), cells[cell].style);
        return label;
    });
    // The part of a line's free width that goes to its left: 400 in a width of 600 is moved by 100
    // when centred and by 200 at the end.
    const float share = align == Align::Centre ? 0.5f : align == Align::End ? 1 : 0;
    const Ui whole{make<Node>()};
    float below = 0;
    for (auto line = lines.rbegin(); line != lines.rend(); ++line) {
        const auto row = whole.group();
        Size size;
        for (Label* label : *line) {
            row.add(label).anchor(0, 0.5f).at(size.width, 0);
            size = {size.width + label->contentSize().width,
                    std::max(size.height, label->contentSize().height)};
        }
        row.at((width - size.width) * share, below + size.height / 2);
        below += size.height;
    }
    return whole.sized({width, below}).anchor(0.5f, 0.5f);
}

engine::RichText* createRichText(Size size, const std::vector<RichTextCellInfo>& cells) {
    std::vector<engine::TextRun> runs;
    for (const RichTextCellInfo& cell : cells)
        runs.push_back({shownText(plain(cell.text), cell.font), std::string(fontFor(cell.font)),
                        float(cell.fontSize), UiUtils::int32ToColor4B(cell.color << 8 | 0xFF)});
    return make<engine::RichText>(size, std::move(runs));
}

engine::ClipNode* createMarquee(Size size, float unitsPerSecond, bool centreIfFits, const Text& text,
                                const TextStyle& style) {
    constexpr float kMargin = 5, kLeastShare = 0.75f;
    const Ui strip{make<engine::ClipNode>(make<engine::ColorLayer>(Color4B(255, 255, 255, 255), size))};
    if (size.width <= kMargin) return strip;
    const float y = size.height / 2;
    // A copy is made before the choice because its width decides it. The step is at least 1, or
    // the loop below would not end for an empty text in a strip without height.
    std::vector copies{strip.label(text, style)};
    const float width = copies[0]->contentSize().width, step = std::max(width + size.height, 1.0f);
    // A translation rather becomes a little smaller than run.
    const float widest = size.width / (UiUtils::CurLanguage == UiUtils::EN ? 1 : kLeastShare);
    if (centreIfFits && width < widest) return copies[0].fit(size.width).at(size.width / 2, y), strip;

    // In a strip of 300 by 40 a text of 160 has a step of 200: copies stand at 5, 205 and 405, and
    // lastX ends at 405. Each restarts at 405 + 40 - 5 = 440 and runs to -160, which is 600, or
    // three steps. So the gaps stay equal, but for the fraction cut off.
    float lastX = kMargin;
    for (; lastX < size.width; lastX += step)
        copies.push_back(strip.label(text, style));
    const float restartX = std::trunc(lastX + size.height - kMargin);
    // The time follows from the distance, so first runs and later ones go at one speed.
    const auto runFrom = [&](float x) { return moveTo((x + width) / unitsPerSecond, {-width, y}); };
    float x = kMargin;
    for (const Ui<Label>& copy : copies) {
        copy.anchor(0, 0.5f).at(x, y);
        play(copy, {runFrom(x), forever(steps({place({restartX, y}), runFrom(restartX)}))});
        x += step;
    }
    return strip;
}

Node* createTextureFont(std::string_view prefix, std::string_view text, int spacing) {
    const Ui word{make<Node>()};
    Size size;
    // Goes byte by byte, so a character of several bytes is looked up as several names.
    for (const unsigned char character : text) {
        const std::string name = filled("%s_%s.png", prefix, std::string(1, char(std::tolower(character))));
        if (!engine::Frames::find(name)) return nullptr;
        const Size own = word.picture(name).anchor(0, 0).at(std::trunc(size.width), 0)->contentSize();
        size = {size.width + own.width + spacing, std::max(size.height, own.height)};
    }
    // The last picture has no neighbour: three of 20 with spacing 2 add up to 66 and end as 64.
    if (!text.empty()) size.width -= spacing;
    return word.sized(size).anchor(0.5f, 0.5f);
}

} // namespace ui
