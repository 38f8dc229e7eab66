#pragma once

#include "popups/awards/AwardDisplay.h"

// The big chest of the stars drops in, opens on its goods, and closes again when they are claimed.
class PopupLayerTreasureBox : public AwardDisplay {
public:
    static PopupLayerTreasureBox* create(const std::string& award, const std::string& hint = {},
                                         ui::Call callback = {}, Node* target = nullptr) {
        return ui::make<PopupLayerTreasureBox>(award, hint, std::move(callback), target);
    }
    bool init(const std::string& award, const std::string& hint, ui::Call callback, Node* target);

private:
    using AwardDisplay::init;
    void claim() override;

    ui::Ui<ui::Skeleton> m_box, m_light;
};
