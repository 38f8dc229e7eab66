// The small popups that advertise: three lead to the gold shop, one sells unlimited energy itself.

#include "core/PopupLayerEnum.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"
#include "store/screens/StorePopup.h"
#include "ui/widgets/UiClock.h"

using namespace ui;

namespace {

constexpr TextStyle kPitch = kBody.sized(56);

} // namespace

// Unlimited energy for money, for a player who has run out.
class PopupLayerEnergyPost : public StorePopup {
public:
    // The widgets get their layout names before applyLayout() runs, which then places them
    // together.
    bool init() override {
        const auto panel = makeNotice({
            .frame{.name = "LayerEnergyPost",
                   .panel = "single/unlimited_energy_5h_bg.png",
                   .title = "unlimited_energy_title"},
            .text{.text = "unlimited_energy_5h", .style = kPitch, .box{850, 250}},
        });
        makeCloseButton().named("close_btn").layout("btnClose");
        // The product is looked up at the tap, not when the popup opens, so a catalogue that
        // arrives in between is used. store::buy() ignores a null product.
        const auto buy =
            panel.button("common_btn_green_11.png", [] { store::buy(product()); }).layout("buyBtn");
        // Passing the function and not its result lets the price be read anew whenever the
        // catalogue arrives.
        store::addPrice(buy, product, {.font = Font_SYS_HelveticaBold, .size = 70, .color = 0x69300DFF});
        applyLayout("LayerEnergyPost");
        addGoldBar();
        // After a sale this popup gives way to the page with the awards.
        showSales(AfterSale::Leaves);
        intoAnimate();
        return true;
    }

private:
    // The result may change between calls, so it is not kept anywhere.
    static const IapConfigData* product() { return store::productOf(3, 2); }
};
POPUP_MAKER(PopupLayerEnergyPost)

// An announcement whose green button leads to the gold shop.
class ShopAnnouncement : public StorePopup {
protected:
    // It builds on m_panel, so makeFrame() or makeNotice() has to come first. Placing the button
    // is left to the caller, by layout name or by share of the panel.
    Ui<WbxButton> makeContinueButton(const Text& title) {
        const auto button =
            m_panel.button("common_btn_green_1.png", [this] { openInstead(PopupLayerEnum_Shop); });
        return button.title(title, kButtonText, {242, 96}).named("btnContinue");
    }
    // Call this before applyLayout(), which needs both layout names to be set.
    void makeButtonsOfLayout(const Text& title) {
        makeContinueButton(title).layout("continueButton");
        makeCloseButton().named("btnClose").layout("closeEnergyButton");
    }
};

// Says what unlimited energy is.
class PopupLayerIapGetEnergy : public ShopAnnouncement {
public:
    bool init() override {
        makeNotice({
            .frame{.name = "PopupLayerIapGetEnergy",
                   .panel = "single/unlimited_energy_bg.png",
                   .title = "unlimited_energy_title"},
            .text{.text = "unlimited_energy", .style = kPitch, .box{850, 250}},
        });
        makeButtonsOfLayout("common_res_continue");
        applyLayout("PopupLayerIapGetEnergy");
        intoAnimate();
        return true;
    }
};
POPUP_MAKER(PopupLayerIapGetEnergy)

// Says that any purchase ends the ads between levels.
class PopupLayerIapRemoveAD : public ShopAnnouncement {
public:
    bool init() override {
        const auto panel = makeFrame({.name = "PopupLayerIapRemoveAD",
                                      .panel = "single/confirmbuy_bg.png",
                                      .closeName = "btnClose",
                                      .closeAt{979, 1164}});
        makeTitle("Ads_tips").atShare(0.5f, 0.912f);
        // The text hangs on the picture and not on the panel, so its shares are of the picture's
        // size and it stays in place on it.
        const auto picture = panel.picture("single/Ads_img_removeads.png").centred();
        picture.field("Ads_removeads", kBody.sized(44), {550, 200}, 32).atShare(0.63f, 0.88f);
        makeContinueButton("currency_ok").atShare(0.5f, 0.16f);
        intoAnimate();
        // Opening the popup is enough to be recorded, whether or not the player goes on to the
        // shop.
        CDataSave::getInstance()->recordIapRemoveAD();
        return true;
    }
};
POPUP_MAKER(PopupLayerIapRemoveAD)

// Announces a sale in the shop, for as long as it lasts.
class PopupLayerBlackFriday : public ShopAnnouncement {
public:
    bool init() override {
        const auto panel = makeNotice({
            .frame{.name = "PopupLayerBlackFriday",
                   .panel = "single/blackfriday_window.png",
                   .title = "blackfriday_window_title"},
            .text{.text = "blackfriday_window", .style = kPitch.colored(0xFFF0D4FF), .box{750, 300}},
        });
        makeButtonsOfLayout("blackfriday_recharge");
        const auto time = panel.label(plain(""), kCountdownText).layout("label_remainTime");
        applyLayout("PopupLayerBlackFriday");

        // The clock and the closing use the same function, so the popup goes when the time shown
        // runs out. closeWhenOver() looks once a second, which lets it close up to a second late.
        const auto left = timeLeftOf(CDataSave::getInstance()->getGameSwitchData().iapActivity3RecoverId);
        // The scale is set after applyLayout(), so the layout can't override it.
        countdown(time.scale(kCountdownScale), {.left = left, .daysFrom = store::kCountdownDaysFrom});
        closeWhenOver(left);
        intoAnimate();
        return true;
    }
};
POPUP_MAKER(PopupLayerBlackFriday)
