#include "gamedata/AppRecords.h"
#include "ui/awards/AwardRows.h"
#include "ui/popup/PopupLayerBase.h"

using namespace ui;

namespace {

enum Outcome { Granted = 1, Expired, ClaimedBefore }; // all else is a failure

constexpr TextStyle kTips = TextStyle{.size = 45, .color = 0xFEFFFFFF}.shadowed(0x6925059A, -10);
constexpr TextStyle kGrantedTips = TextStyle{.size = 64}.shadowed(0x94330D9A, -10);

const char* tipsFor(int outcome) {
    if (outcome == Granted || outcome == ClaimedBefore) return "dpaward_alreadyclaim";
    return outcome == Expired ? "Facebook_connect_rewardhasexpired" : "dpaward_faild";
}

} // namespace

// Tells what came of the link by which the game was opened. Its gift was granted with the server's reply.
class PopupLayerDeepLinkAward : public PopupLayerBase {
public:
    bool init() override {
        const bool granted = DataDeepLink.status == Granted;
        const auto panel = makeFrame({.name = "PopupDeepLinkAward",
                                      .sheet = "dpaward_#0",
                                      .panel = "single/confirmbuy_bg.png",
                                      .panelName = "bgpanel",
                                      .title = granted ? "congratulations_tite" : "dpaward_text_error"});
        setNeedNotificationWhenExit(false);
        const auto close =
            makeCloseButton(granted ? "common_res_close_btn_gray.png" : "common_res_close_btn.png");
        close.layout("m_btnClose").named("m_btnClose")->m_bEnable = !granted;
        panel.picture(granted ? "dpaward_gift.png" : "dpaward_none.png").at(530, 700);
        panel.button("common_btn_green_2.png", [this] { layerClose(); })
            .title(granted ? "claim_currency" : "currency_ok", kButtonText, {185, 116})
            .layout("m_btnClaim");
        const auto tips = panel.field(tipsFor(DataDeepLink.status), granted ? kGrantedTips : kTips,
                                      {750, 150}, granted ? 40 : 30);
        tips.layout("m_tipsContent");
        applyLayout("PopupLayerDeepLinkAward");

        if (granted) {
            tips.at(tips->position() + Vec2{0, 200});
            awardRow(panel, AwardPage_DeepLink, awardsOf(DataDeepLink.award), {539.5f, 550}, 254);
        }
        intoAnimate();
        return true;
    }
};
POPUP_MAKER(PopupLayerDeepLinkAward)
