#pragma once

#include "engine/widgets/scroll_view.h"
#include "ui/popup/PopupLayerBase.h"

// What the popups of the coin event have in common.
class CoinPopup : public PopupLayerBase {
protected:
    static constexpr char kSheet[] = "popup_moment_#0";
    static constexpr char kCoin[] = "common_coin_sorbelcoin_1.png";

    // The tall panel with its title and close button.
    ui::Ui<Node> makeWideFrame(ui::Name name, const ui::Text& title, ui::Name sheet = {});
    void addYesAndNo(ui::Call yes); // at the foot of the panel; No closes
    void addCoinBar(ui::Name name, float belowTop);

    static ui::Ui<ui::NineSlice> plaque(const ui::Parent& parent, Size size); // dark, for light texts
    // The server names a good's picture, and may leave it out.
    static ui::Ui<Node> goodsPicture(const ui::Parent& parent, const std::string& icon);
    // Keeps touches off the rows that have scrolled out of sight, and off all else under this z.
    static ui::Ui<Node> guardList(engine::ScrollView* list, int z);

    static int coins();

    ui::Ui<WbxButton> m_closeButton;
};
