#pragma once

#include "level/screens/end/FilishLayerManager.h"
#include "ui/popup/PopupLayerBase.h"

// The base of the popups with which an event warns a player who is about to give up a level. There are two
// ways out, and the back key is neither.
class FailWarningLayer : public PopupLayerBase, public IFilishLayerFaild {
public:
    void handleBackPress() override {}

protected:
    static constexpr ui::TextStyle kMessage{.size = 48, .shadow{0x8A3805FF, -10}};

    static bool showInLevel(FailWarningLayer* warning); // true, as the answer of a check

    // Panel, question, both buttons, and a board with the message at this share of the panel's height.
    void makeWarning(ui::Name name, const ui::Text& message, float height, int lineHeight = 24);

    void giveUp();    // on to the popup of the loss, at once
    void keepGoing(); // back to the paused level, or to the offer of a continue

    ui::Ui<Node> m_board;
    ui::Ui<ui::Label> m_message;
};
