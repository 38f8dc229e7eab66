#pragma once

#include "ui/popup/PopupLayerBase.h"

// A sad face and a few words on why something can't be had.
class SorryNotice : public PopupLayerBase {
public:
    void showWithTips(const std::string& text); // as it stands, and the panel drops in again

protected:
    void makeSorry(ui::Name name, const ui::Text& tips, int tipsSize);

private:
    ui::Ui<ui::Label> m_tips;
};
