#pragma once

#include "ui/popup/PopupLayerBase.h"

enum BubbleDirection : int { Bubble_Automatic, Bubble_Above, Bubble_Below }; // automatic: where there is room

// A speech bubble that points at something on the screen, over all popups. Any touch closes it.
class PreviewBubble : public PopupLayerBase {
public:
    void intoAnimate(ui::Call then = {}) override;
    void outAnimate(ui::Call then) override;

protected:
    static constexpr ui::TextStyle kSentence{.size = 80, .color = 0x9E431AFF}; // shown at half scale
    static constexpr Size kMargin{30, 40};

    static void showOnScene(PreviewBubble* bubble);
    void makeBubble(Vec2 position, Size anchorSize, BubbleDirection direction);
    void setBodySize(Size size); // and keeps the body on the screen

    ui::Ui<ui::NineSlice> m_body;
};
