#pragma once

#include <string>

#include "engine/layer.h"

// A number or a short text from one frame for each character: the prefix, the character, ".png". More
// characters than `fullSizeCount` shrink to the width of so many.
class WbxLabel : public engine::Node {
public:
    static WbxLabel* create(std::string prefix, int fullSizeCount);
    bool initWithString(std::string prefix, int fullSizeCount);

    void setNumber(int number);                      // a negative one changes nothing
    void setString(const std::string& text);         // one that begins or ends with a dot shows nothing
    static std::string getSymbolStr(char character); // what frames call it; "null" when they use it as it is

private:
    std::string m_prefix;
    int m_fullSizeCount = 0;
};

enum WbxlabelPng_type : int { WbxlabelPng_Left, WbxlabelPng_Centre, WbxlabelPng_Right };

// A number from frames of one width, aligned to the label's origin.
class WbxLabelPng : public engine::Layer {
public:
    static WbxLabelPng* labelWithPngName(std::string prefix, WbxlabelPng_type alignment);
    bool initWithString(std::string prefix, WbxlabelPng_type alignment);

    void setNum(int number); // a negative one changes nothing

private:
    std::string m_prefix;
    WbxlabelPng_type m_alignment = WbxlabelPng_Left;
    int m_lastNumber = -1;
};
