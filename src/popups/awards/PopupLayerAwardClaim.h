#pragma once

#include "popups/awards/AwardDisplay.h"

// Goods that pop up under a ribbon in a shower of stars.
class PopupLayerAwardClaim : public AwardDisplay {
public:
    static PopupLayerAwardClaim* create(const std::string& award, const std::string& hint = {},
                                        ui::Call callback = {}, Node* target = nullptr) {
        return ui::make<PopupLayerAwardClaim>(award, hint, std::move(callback), target);
    }
    bool init(const std::string& award, const std::string& hint, ui::Call callback, Node* target);

private:
    using AwardDisplay::init;
    void claim() override;
};
