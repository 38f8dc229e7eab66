// What greets a player who has been away, or seems about to go.

#include "core/Constants.h"
#include "events/minor/SmallEventRecords.h"
#include "net/ServerDataManager.h"
#include "ui/awards/AwardRows.h"
#include "ui/popup/PopupLayerBase.h"

using namespace ui;

// A free gift, which the server's reply grants. The only way out is to claim it.
class PopupLayerActPreventLoss : public PopupLayerBase {
public:
    bool init() override;
    // Empty, so the back key cannot close the popup before the claim is answered.
    void handleBackPress() override {}

private:
    void onClickBtnClaim();
};
POPUP_MAKER(PopupLayerActPreventLoss)

bool PopupLayerActPreventLoss::init() {
    const auto panel = makeNotice({
        .frame{.name = "PopupLayerActPreventLoss",
               .sheet = "popup_preventloss_#0",
               .panel = "single/confirmbuy_bg.png",
               .panelName = "bgpanel",
               .title = "Lucky_title",
               .titleStyle{.size = 70, .color = 0xFEE3CFFF, .outline{0x3B0124CC, 4}},
               .titleAt{530, 1190}},
        .picture{.picture = "preventloss_content.png", .at{530, 850}},
        .text{.text = "Lucky_text", .style = kBody.sized(45), .box{750, 150}, .at{530, 550}},
        .button{.title = "claim_currency",
                .titleAt{242, 90},
                .name = "btnClaim",
                .click = [this] { onClickBtnClaim(); },
                .at{530, 160}},
    });
    panel.picture("single/dalogbox_hat.png").at(530, 1140);

    const Awards awards = awardsOf(DataPreventLoss.award);
    // One box for each award in the record's list; an empty list leaves out the row and keeps the
    // rest of the popup.
    for (size_t i = 0; i < awards.size(); ++i) {
        const auto box = panel.slice("common_res_bg_3.png", {29, 79, 59, 2}, {135, 183});
        box.at(rowX(i, awards.size(), 143, 530), 380);
        box.add(UiAwardFactory::create(AwardPage_Cell, awards[i].type, awards[i].count)).centred();
    }
    intoAnimate();
    return true;
}

void PopupLayerActPreventLoss::onClickBtnClaim() {
    // The request goes out first, then claim() is told which reply belongs to it. A grant ends in
    // layerClose() and a failure in closeWithError() with its state, so the player is not held in
    // a popup without another exit. Both callbacks use this popup, which must still exist when the
    // answer comes.
    ServerDataManager::getInstance()->requestNetData(RequestNet_PreventLossClaimAward);
    claim(this, {.request = RequestNet_PreventLossClaimAward,
                 .reply = Msg_GetPreventLossAward,
                 .granted = [this](void*) { layerClose(); },
                 .failed = [this](ExceptionState state) { closeWithError(state); }});
}

// Tells of the extra moves with which the next levels start.
class PopupLayerActOfflineStep : public PopupLayerBase {
public:
    bool init() override;
};
POPUP_MAKER(PopupLayerActOfflineStep)

bool PopupLayerActOfflineStep::init() {
    const auto panel = makeFrame({.name = "PopupLayerActOfflineStep",
                                  .sheet = "popup_offlinestep_#0",
                                  .panel = "single/confirmbuy_bg.png",
                                  .panelName = "bgpanel",
                                  .title = "move_bonus",
                                  .titleStyle = kTitle.in(Font_TTF_FZCY).sized(70),
                                  .titleAt{524, 1190},
                                  .closeName = "closeBtn",
                                  .closeAt{985, 1168}});
    const auto light = panel.picture("offlinestep_light.png").at(530, 780);
    // Two endless actions run side by side, and neither disturbs the other: this one turns the
    // light once in 5 seconds, the next one changes its size between 0.8 and 1.1 once a second.
    light->run(forever(rotateBy(5, 360)));
    light->run(forever(steps({scaleTo(0.5f, 0.8f), scaleTo(0.5f, 1.1f)})));
    panel.picture("offlinestep_icon.png").at(500, 790);
    const auto flag = panel.picture("offlinestep_flag.png").at(690, 650);
    // The flag shows what is left, the text below the full number: with 5 given and 2 used, the
    // flag says 3 and the text 5. Both are read once, when the popup is built.
    flag.label(plain(DataOfflineStep.getStep - DataOfflineStep.count_used), kTitle.sized(145))
        .atShare(0.5f, 0.54f);
    // translated() has already put the number into this text, hence plain(); "move_each" below is
    // handed over as a key.
    panel.field(plain(translated("move_day", DataOfflineStep.getStep)), kBody.sized(60), {860, 170})
        .at(530, 420);
    panel.field("move_each", kBody.sized(48), {660, 150}).at(530, 210);
    intoAnimate();
    return true;
}
