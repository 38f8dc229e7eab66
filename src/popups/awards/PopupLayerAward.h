#pragma once

#include "ui/popup/PopupLayerBase.h"

// Shows what a gift box on the map will give.
class PopupLayerAward : public PopupLayerBase {
public:
    // The box is one of four pictures, from 1. The description is shown as it stands, and may be empty.
    static PopupLayerAward* create(const std::string& award, int boxType, const std::string& description) {
        return ui::make<PopupLayerAward>(award, boxType, description);
    }
    bool init(const std::string& award, int boxType, const std::string& description);
    void intoAnimate(ui::Call then = {}) override;
    void outAnimate(ui::Call then) override;

private:
    using PopupLayerBase::init;
};
