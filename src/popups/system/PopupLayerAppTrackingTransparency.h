#pragma once

#include "ui/popup/PopupLayerBase.h"

// Explains why the system is about to ask whether the player may be tracked. This platform doesn't ask, so
// the notice is never due; a port that does runs `done` when the player has answered.
class PopupLayerAppTrackingTransparency : public PopupLayerBase {
public:
    static bool checkPostLayer() { return false; }
    static bool checkAccept() { return true; }

    static PopupLayerAppTrackingTransparency* create(ui::Call done);
    bool init() override;
    void handleBackPress() override {}

private:
    void addTexts(ui::Ui<Node> root);

    ui::Call m_done;
};
