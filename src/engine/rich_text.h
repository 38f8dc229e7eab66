#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/node.h"

namespace engine {

class Label;

// Texts that each have a look of their own, broken into lines as if they were one. Width 0: at line feeds
// only; a word that is too long sticks out.
using MakeLabel = std::function<Label*(size_t text, const std::string& part)>;
std::vector<std::vector<Label*>> flowIntoLines(const std::vector<std::string>& texts, float width,
                                               const MakeLabel& makeLabel);

// A piece of text with a look of its own.
struct TextRun {
    std::string text, font;
    float fontSize = 0;
    Color4B colour;
};

// Pieces of text that flow into common lines, from the upper left corner. Its size is right at once.
class RichText : public Node {
public:
    RichText();
    bool init() override { return true; }
    bool init(Size size,
              std::vector<TextRun> runs); // width 0: lines end at line feeds only; height 0: natural

    void setRuns(std::vector<TextRun> runs);
    void setBox(Size size);

private:
    void layOut();

    Size m_box;
    std::vector<TextRun> m_runs;
    std::vector<Node*> m_pieces;
};

} // namespace engine
