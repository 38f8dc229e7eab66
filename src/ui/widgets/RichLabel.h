#pragma once

// Texts that one plain label can't show.

#include "engine/clip.h"
#include "engine/rich_text.h"
#include "ui/Kit.h"

namespace ui {

struct RichLabelCellInfo {
    std::string text; // as it is shown
    TextStyle style;
};
// The cells flow into lines of that width, with a space between them where the language has one. The node
// is as high as its lines, and has its anchor in the middle.
Node* createRichLabel(float width, const std::vector<RichLabelCellInfo>& cells, Align align = Align::Start);

struct RichTextCellInfo {
    std::string text;
    const char* font = Font_TTF_INSANIBU;
    int fontSize = 40;
    uint32_t color = 0xFFFFFF; // without alpha
};
engine::RichText* createRichText(Size size, const std::vector<RichTextCellInfo>& cells);

// A strip, placed by its lower left corner, through which the text runs for ever.
engine::ClipNode* createMarquee(Size size, float unitsPerSecond, bool centreIfFits, const Text& text,
                                const TextStyle& style);

// One picture "prefix_c.png" for each character; null when one of them is missing.
Node* createTextureFont(std::string_view prefix, std::string_view text, int spacing);

} // namespace ui
