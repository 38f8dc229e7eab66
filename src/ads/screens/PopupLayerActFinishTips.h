#pragma once

#include "ui/popup/PopupLayerBase.h"

// Tells the player that an offer has ended while its popup was open.
class PopupLayerActFinishTips : public PopupLayerBase {
public:
    bool init() override;
    void showWithTips(const std::string& text); // as it stands, and the panel drops in again

private:
    ui::Ui<ui::Label> m_tips;
};
