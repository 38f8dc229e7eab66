#pragma once

#include <vector>

#include "engine/label.h"
#include "ui/nodes/TextStyle.h"

// A base for screens that stay while the player changes the language: the labels that they make through
// it can be given their texts and fonts anew.
class RefreshLanguageUI {
public:
    struct LabelInfo {
        Ptr<engine::Label> label;
        ui::Text text;
        ui::TextStyle style;
        ui::TextField field;
        bool isTextField = false;
    };

    engine::Label* createRefreshLabelWithInfo(const ui::Text& text, const ui::TextStyle& style);
    engine::Label* createRefreshTextFieldWithInfo(const ui::Text& text, const ui::TextStyle& style,
                                                  const ui::TextField& field);
    virtual void refreshLanguageLabels(); // all but those that the screen has dropped
    void clearLanguageLabels() { labelInfos.clear(); }

protected:
    ~RefreshLanguageUI() = default;

    // Around each styling of a label, the first one too.
    virtual void refreshLabelBefore(LabelInfo&) {}
    virtual void refreshLabelAfter(LabelInfo&) {}

    std::vector<LabelInfo> labelInfos;

private:
    engine::Label* enrol(LabelInfo info);
    void restyle(LabelInfo& info);
};
