#pragma once

#include "popups/awards/AwardFlight.h"

// Announces awards that the server has yet to grant. A tap or the back key runs the claim action; the popup
// then stays until the success message, or Msg_SorbelPass_ClaimFail, which brings the error popup.
class PopupLayerAwardCommon : public AwardFlight {
public:
    struct StrDataInfo {
        std::string title, subTitle; // as they are shown
        std::string award;
        std::function<void(Node* popup)> claimAction; // sends, and calls beginWait; without one a tap closes
        std::string successMessage;
        ui::Call successAction;
    };

    static PopupLayerAwardCommon* create(StrDataInfo info) {
        return ui::make<PopupLayerAwardCommon>(std::move(info));
    }
    bool init(StrDataInfo info);
    void layerClose() override { claimIfReady(); }

private:
    using AwardFlight::init;
    void claimAward() override;
    void succeed();
    void leave();

    StrDataInfo m_info;
};
