#pragma once

#include "popups/awards/AwardFlight.h"

// What a purchase has brought; the goods are the player's already. A tap closes it and posts
// Msg_PurchaseSuccessAndClaimed, the back key only closes it.
class PopupLayerPurchaseSuccess : public AwardFlight {
public:
    static constexpr int kZ = 1000;

    // The title is shown as it stands. Title and icon have defaults.
    static PopupLayerPurchaseSuccess* create(const std::string& award, const std::string& title = {},
                                             const std::string& goldIcon = {}) {
        return ui::make<PopupLayerPurchaseSuccess>(award, title, goldIcon);
    }
    bool init(const std::string& award, const std::string& title, const std::string& goldIcon);

    void whenGone(ui::Call call) { m_whenGone = std::move(call); } // in whatever way, but with its scene
    void onExit() override;

private:
    using AwardFlight::init;
    void makeGolds(const std::string& goldIcon, int gold, bool alone);
    void makeAwards(const ui::Awards& awards);
    void claimAward() override;

    ui::Call m_whenGone;
};
