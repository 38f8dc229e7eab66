#pragma once

#include "ui/awards/AwardRows.h"
#include "ui/popup/PopupLayerBase.h"

// A page that fills the screen, whose awards fly out from its middle. Once all has come, a tap claims.
class AwardFlight : public PopupLayerBase {
protected:
    void makePage(ui::Name name, Color4B colour);
    Size pageSize() const { return m_panel->contentSize(); }

    // The title comes with the items, the captions one after the other behind them. With no item the page
    // leaves at once.
    void showAward(std::initializer_list<Node*> captions, float readyAfterFirstCaption);
    void claimIfReady();
    virtual void claimAward() = 0;

    std::vector<Node*> m_items;

private:
    bool m_claimReady = false;
};
