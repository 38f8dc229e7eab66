#pragma once

#include "ui/popup/PopupLayerBase.h"

// The small "congratulations": a title, the goods that were granted, and OK. The back key doesn't close it.
class PopupLayerReward : public PopupLayerBase {
public:
    static PopupLayerReward* create(const std::string& title, const std::string& award) {
        return ui::make<PopupLayerReward>(title, award);
    }
    bool init(const std::string& title, const std::string& award);
    void outAnimate(ui::Call then) override;
    void handleBackPress() override {}

private:
    using PopupLayerBase::init;
};
