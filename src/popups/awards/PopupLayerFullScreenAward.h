#pragma once

#include "popups/awards/AwardDisplay.h"

namespace engine {
class CheckBox;
}
enum ShareDialogEnum : int;

// Goods under a ribbon, with a claim button and, if asked for, the offer to share. When it has gone it posts
// Msg_FullScreenAwardClaim.
class PopupLayerFullScreenAward : public AwardDisplay {
public:
    static PopupLayerFullScreenAward* create(const std::string& award, ui::Call callback = {},
                                             Node* target = nullptr) {
        return ui::make<PopupLayerFullScreenAward>(award, std::move(callback), target);
    }
    bool init(const std::string& award, ui::Call callback, Node* target);
    void showShareEnable(ShareDialogEnum kind);
    void layerClose() override;

private:
    using AwardDisplay::init;
    void claim() override;

    engine::CheckBox* m_shareBox = nullptr;
    ShareDialogEnum m_shareKind{};
};
