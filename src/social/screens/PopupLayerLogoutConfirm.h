#pragma once

#include "ui/popup/PopupLayerBase.h"

// Asks whether the player really wants to disconnect. The log-out itself is the opener's.
class PopupLayerLogoutConfirm : public PopupLayerBase {
public:
    static PopupLayerLogoutConfirm* create() { return ui::make<PopupLayerLogoutConfirm>(); }
    bool init() override;
    void setAcceptCallBack(ui::Call accept) { m_acceptCallBack = std::move(accept); } // once it has left

private:
    ui::Call m_acceptCallBack;
};
