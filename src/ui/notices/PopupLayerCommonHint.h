#pragma once

#include "ui/Kit.h"

// A banner with one text that slides in over the screen and out again. In spite of its name it is no popup:
// it takes neither touches nor keys.
class PopupLayerCommonHint : public engine::Layer {
public:
    static PopupLayerCommonHint* create(const ui::Text& text, const ui::TextStyle& style) {
        return ui::make<PopupLayerCommonHint>(text, style);
    }
    bool init(const ui::Text& text, const ui::TextStyle& style);
    ui::Label* getTxt() const { return m_txt; }

    void appearWaitAndDisappear(float in, float wait, float out); // by the top, and gone afterwards
    void appearFromTop();
    void appearFromBottom();
    void disappearToTop(float delay) { disappearTo(aboveScreen(), delay); }
    void disappearToBottom(float delay) { disappearTo(belowScreen(), delay); }

private:
    using Layer::init;
    Vec2 aboveScreen() const;
    Vec2 belowScreen() const;
    ActionInterval* dropIn(float seconds);
    void disappearTo(Vec2 place, float delay);

    ui::Ui<ui::Sprite> m_panel;
    ui::Ui<ui::Label> m_txt;
};
