/*
 * Builds the consent popup with two links to the policy pages and a single button to accept. The
 * button stores the consent, tells the ads' Java side and posts a message, and then either closes
 * the popup or takes a new player into the first level. There is no button to refuse, and nothing
 * is stored until the accepting one is touched.
 */
#include "popups/PopupLayerLicenseNew.h"

#include "base/settings.h"
#include "core/Constants.h"
#include "core/JavaSide.h"
#include "map/home/GameEntry.h"
#include "net/RequestFacts.h"
#include "platform/PlatformInterface.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "ui/notices/FullStorage.h"

using namespace ui;

namespace {

constexpr char kAcceptedKey[] = "PopupLayerLicenseNew_LicenseDisplay";
constexpr char kPolicyAddress[] = POLICY_ADDRESS; // a setting of the build

struct Link {
    const char* title;
    const char* page;
};
// The index picks the page and also the layout entry, itemLabel_0 for the terms and itemLabel_1
// for the privacy policy, so the order matters.
constexpr Link kLinks[] = {{"agreement_ts", "terms"}, {"agreement_pp", "privacy"}};

void onClickMenuItem(int index) {
    // The parts are joined without a slash, so the address has to end right where the page name
    // begins. Country CN gives terms_cn.html, any other terms.html.
    const char* ending = G_Country == "CN" ? "_cn.html" : ".html";
    PlatformInterface::gotoUrl(std::string(kPolicyAddress) + kLinks[index].page + ending);
}

// An underlined text that can be touched.
Ui<Node> addLink(Ui<Node> parent, int index) {
    constexpr TextStyle kLinkText{.size = 60, .color = 0x1668D8FF};
    const auto link = parent.touchArea({780, 110}, [index] { onClickMenuItem(index); });
    const auto title = titleOf(link.title(kLinks[index].title, kLinkText));
    const auto line = title.add(make<engine::ColorLayer>(UiUtils::int32ToColor4B(kLinkText.color)));
    // The line takes its width from the title, so the title must have its text first.
    line.sized({title->contentSize().width, 4});
    return link;
}

} // namespace

bool PopupLayerLicenseNew::accepted() {
    return engine::Settings::getBool(kAcceptedKey);
}

void PopupLayerLicenseNew::complyWithGDPR() {
    JavaMethod{JAd, "complyWithGDPR", "()V", "JAd-complyWithGDPR error"}.call();
}

void PopupLayerLicenseNew::dontFollowGDPR() {
    JavaMethod{JAd, "dontFollowGDPR", "()V", "JAd-dontFollowGDPR error"}.call();
}

bool PopupLayerLicenseNew::init() {
    const auto panel = makeFrame({.name = "PopupLayerLicenseNew", .panel = "single/confirmbuy_bg.png"});
    panel.picture("single/dalogbox_hat.png").layout("maskSprite");
    makeTitle("agreement_tank").named("lbTxt").layout("lbTxt");

    const auto text = panel.picture("common_res_bg_16.png").layout("txtPanel");
    text.field("agreement_text_tank", kBody.sized(52), {780, 220}).layout("contentTxt");
    text.label("vip_add", kBody.sized(52)).layout("lbAnd");
    for (int index = 0; index < std::ssize(kLinks); ++index)
        addLink(text, index).layout(filled("itemLabel_%d", index));

    panel.button("common_btn_green_12.png", [this] { onClickAccept(); })
        .title("game_agreement", kButtonText, {312, 108})
        .layout("acceptButton");
    applyLayout("PopupLayerLicenseNew");
    intoAnimate();
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_LicenseShow);
    return true;
}

void PopupLayerLicenseNew::onClickAccept() {
    // With no room to save, the touch ends here: no event, no mark, and the popup is not closed.
    if (!hasRoomToSave(this)) return;
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_LicenseAccept);
    // Set before the message goes out, so that a listener asking accepted() already gets true.
    engine::Settings::setBool(kAcceptedKey, true);
    complyWithGDPR();
    dk::MessageCenter::getInstance()->postMessage(Msg_AcceptLicenseNew);
    // A known player only has the popup closed; for a new one the login comes first, then the
    // level.
    if (!isNewPlayer()) return layerClose();
    logInDevice();
    goToFirstLevel();
}

POPUP_MAKER(PopupLayerLicenseNew)
