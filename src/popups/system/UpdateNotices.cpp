// A newer version of the app is in the store.

#include "base/files.h"
#include "core/Constants.h"
#include "gamedata/AppRecords.h"
#include "platform/PlatformInterface.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "ui/popup/PopupLayerBase.h"
#include "ui/resources/SpriteFactory.h"
#include "ui/widgets/TextWell.h"

using namespace ui;

namespace {

// The opener's choice holds once, else the server's. The server may name one that this version doesn't have.
std::string takeUpdatePicture() {
    const std::string once = std::exchange(DataVersionUpdate.overrideImage, "");
    const std::string picture = "single/" + (once.empty() ? DataVersionUpdate.update_image_id : once);
    const bool known = engine::Files::exists(Common::SpriteFactory::GetInstance()->GenResName(picture));
    return known ? picture : "single/version_update_common.png";
}

void onClickContinueButton() {
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ClickUpdate);
    PlatformInterface::gotoRate();
}

} // namespace

// On the map: an advertisement for it.
class PopupLayerVersionUpdate : public PopupLayerBase {
public:
    bool init() override {
        const auto panel =
            makeFrame({.name = "PopupLayerVersionUpdate", .panel = "single/level_information_box.png"});
        panel.picture(takeUpdatePicture()).layout("contentSprite");
        makeTitle("title.versionupdate").layout("labTitle");
        panel.button("common_btn_green_1.png", onClickContinueButton)
            .title("btn_update", kButtonText, {242, 90})
            .named("btnContinue")
            .layout("continueButton");
        makeCloseButton().named("btnClose").layout("closeButton");
        applyLayout("PopupLayerVersionUpdate");
        intoAnimate();
        GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ShowUpdate);
        return true;
    }
};
POPUP_MAKER(PopupLayerVersionUpdate)

// On the home scene, once a day. When the update is forced, which comes to the map too, the only way on is to
// the store, unless the server takes it back.
class PopupLayerForceUpdate : public PopupLayerBase {
public:
    bool init() override {
        const int mode = std::exchange(DataForceUpdate.mode, StrDataForceUpdate::None);
        constexpr TextStyle kText{.size = 60};
        const auto panel = makeNotice({
            .frame{.name = "PopupLayerForceUpdate",
                   .panel = "single/confirmbuy_bg.png",
                   .title = "title.versionupdate",
                   .titleAt{530, 1200}},
            .picture{.picture = "single/exception_icon_happy.png", .at{530, 760}},
            .button{.title = "new_install",
                    .titleAt{242, 90},
                    .name = "btnInstall",
                    .click = PlatformInterface::gotoRate,
                    .at{530, 210}},
        });
        panel.picture("single/dalogbox_hat.png").at(530, 1138).shown(mode != StrDataForceUpdate::Tips);
        makeCloseButton().at(985, 1168).shown(mode != StrDataForceUpdate::Force);
        textWell(panel, {900, 190}).at(530, 418);
        panel.label("new_available", kText).fit(840).at(530, 450);
        panel.field("new_update", kText.sized(48).colored(0xFFEFCCFF), {770, 650})
            .named("labContent")
            .at(530, 380);
        if (mode == StrDataForceUpdate::Force) listen(this, Msg_VersionAccepted, [this] { layerClose(); });
        intoAnimate();
        return true;
    }

    void handleBackPress() override {}
};
POPUP_MAKER(PopupLayerForceUpdate)
