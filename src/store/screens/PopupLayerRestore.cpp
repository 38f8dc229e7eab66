/*
 * Shows the subscription terms with three links and, where IapManager can restore, a second box
 * whose button starts the restore. The outcome comes back as messages: the popup listens for
 * success and for two kinds of failure, takes the waiting layer away and shows a tip. Both boxes
 * come from addNoticeBox, with text sizes chosen by the current language.
 */
#include "core/Constants.h"
#include "store/IapManager.h"
#include "store/screens/StoreLinks.h"
#include "ui/notices/AutoRemoveTipsLayer.h"
#include "ui/popup/PopupLayerBase.h"

using namespace ui;

namespace {

struct TextSizes {
    int notice, link;
};
// By language, from English on.
constexpr TextSizes kSizes[] = {{40, 42}, {55, 55}, {55, 55}, {48, 45}, {45, 48},
                                {45, 45}, {48, 48}, {45, 48}, {55, 55}, {50, 50}};

constexpr std::pair<const char*, StoreLink> kLinks[] = {{"vip_button_policy", StoreLink::PrivacyPolicy},
                                                        {"vip_button_tou", StoreLink::TermsOfUse},
                                                        {"vip_button_cancle", StoreLink::HowToCancel}};

TextSizes textSizes() {
    // The table starts at EN, so a language before it or past the tenth entry falls back to index
    // 0, the sizes 40 and 42.
    const int index = UiUtils::CurLanguage - UiUtils::EN;
    return kSizes[index >= 0 && index < std::ssize(kSizes) ? index : 0];
}

} // namespace

// The terms of the subscriptions, and where the store can do it the button that has it report earlier
// purchases again.
class PopupLayerRestore : public PopupLayerBase {
public:
    bool init() override;

private:
    Ui<Node> addNoticeBox(const Text& text, float height, float textHeight);
    void addLinks(Ui<Node> box);
    void tipOn(Name message, const char* text);
};
POPUP_MAKER(PopupLayerRestore)

bool PopupLayerRestore::init() {
    makeFrame({.name = "PopupLayerRestore",
               .sheet = "popup_restore_#0",
               .panel = "single/ice_cream_bg.png",
               .panelName = "bgpanel",
               .panelScale = 0.9f,
               .title = "vip_title_privacy",
               .titleStyle = kTitle.sized(75),
               .titleAt{530, 1655},
               .closeName = "closeBtn",
               .closeAt{985, 1590}});
    const bool restores = IapManager::canRestore();
    // With the restore box below it, the box of terms sits 200 higher.
    addLinks(addNoticeBox("vip_auto", 850, 770).at(530, restores ? 1040 : 840));
    if (restores)
        addNoticeBox("vip_in-app", 400, 180)
            .at(530, 360)
            .button("restore_btn_restore.png", [] { IapManager::getInstance()->restorePurchase(); })
            .named("restoreBtn")
            .title("VIP_restore", kButtonText.sized(56), {210, 74})
            .at(450, 100);
    // Comes after the boxes and links, since the layout refers to nodes that have to exist by
    // then.
    applyLayout(filled("PopupLayerRestore_%d", UiUtils::CurLanguage));
    intoAnimate();

    tipOn(Msg_PurchaseSuccess, "restore.1");
    tipOn(Msg_RestoreFaild, "restore.2");
    tipOn(Msg_PurchaseFailureSDK, "restore.2");
    return true;
}

Ui<Node> PopupLayerRestore::addNoticeBox(const Text& text, float height, float textHeight) {
    const int size = textSizes().notice;
    const auto box = m_panel.slice("common_res_bg_8.png", {70, 75, 60, 52}, {900, height});
    // The text hangs 40 below the top edge of the box. In the box of 850 it runs from 810 down to
    // 40; in the one of 400 it ends at 180, which leaves room for the button at 100.
    box.field(text, kBody.sized(size), {810, textHeight}, int(0.7f * size), Align::Start, Align::Start)
        .anchor(0.5f, 1)
        .at(450, height - 40);
    return box;
}

void PopupLayerRestore::addLinks(Ui<Node> box) {
    const TextStyle style = kBody.sized(textSizes().link);
    box.label("vip_add", style).layout("labText2");
    int index = 0;
    // The layout names follow the order of kLinks, itemLabel_0 to itemLabel_2, so reordering the
    // table also changes which place each link takes.
    for (const auto& [title, link] : kLinks) {
        const auto item = box.touchArea({420, 90}, [link = link] { openStoreLink(link); });
        item.title(title, style.colored(0x1668D8FF)).layout(filled("itemLabel_%d", index++));
    }
}

void PopupLayerRestore::tipOn(Name message, const char* text) {
    listen(this, message, [this, text] {
        // The tip is put off by a hundredth of a second, out of the handling of the message
        // itself. Only the pointer to the text is kept, so callers have to pass strings that live
        // on, as the literals in init do.
        play(this, {0.01, [text] {
                        UiUtils::hideWaitingLayer();
                        AutoRemoveTipsLayer::show(translated(text));
                    }});
    });
}
