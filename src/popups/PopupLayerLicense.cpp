/*
 * Builds a popup that shows the agreement from a text file in a scroll view, with one button to
 * accept and one to refuse. Accepting sends its events, stores the consent and removes the popup.
 * Refusing stores nothing: it sends an event, removes the popup and closes the app.
 */
#include "base/files.h"
#include "base/log.h"
#include "base/settings.h"
#include "core/text/Text.h"
#include "engine/widgets/scroll_view.h"
#include "platform/PlatformInterface.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "ui/popup/PopupLayerBase.h"

using namespace ui;

// The older form of the consent: the whole agreement to read, and no way on without accepting it.
class PopupLayerLicense : public PopupLayerBase {
public:
    bool init() override {
        const auto panel = makeFrame({.name = "PopupLayerLicense", .panel = "single/ice_cream_bg.png"});
        panel.picture("single/dalogbox_hat.png").layout("maskSprite");
        makeTitle("vip_button_policy").layout("labTitle");
        panel.button("common_btn_green_7.png", [this] { onClickAcceptButton(); })
            .title("game_agreement", kButtonText, {210, 84})
            .layout("acceptButton");
        panel.button("common_btn_red_4.png", [this] { onClickCancelButton(); })
            .title("game_agreement_cancel", kButtonText, {210, 84})
            .layout("cancelButton");
        const auto page = panel.picture("single/license_page.png").layout("textPanel");
        const auto view = page.add(make<engine::ScrollView>(Size{905, 960})).layout("scrollView");
        view->setBounce(true);
        applyLayout("PopupLayerLicense");
        // Comes after the layout, because the paragraphs are wrapped to the width the view has at
        // this moment.
        showTextContent(view);
        intoAnimate();
        return true;
    }

    // Does nothing, so the popup cannot be closed through this call; both buttons go out by
    // leaveParent() instead.
    void layerClose() override {}

private:
    static void showTextContent(Ui<engine::ScrollView> view) {
        constexpr TextStyle kParagraph{.font = Font_SYS_ArialBoldMT, .size = 50, .color = 0xF8C04BFF};
        const bool chinese = UiUtils::CurLanguage == UiUtils::ZH_CN;
        const char* file = chinese ? "licensecontent_cn.txt" : "licensecontent_en.txt";
        std::vector<std::string> paragraphs;
        dk::split(engine::Files::readText(file), paragraphs, "&&");
        if (paragraphs.empty()) engine::logLine("%s holds no agreement", file);

        const float width = view->contentSize().width - 30;
        float y = 0;
        // Stacks from the bottom up, as a label's height is known only once it is made. Paragraphs
        // 100, 200 and 300 high are placed last first, at 0, 300 and 500, and y ends at 600, the
        // height of the scrolled area.
        for (auto paragraph = paragraphs.rbegin(); paragraph != paragraphs.rend(); ++paragraph) {
            const auto label =
                view.field(plain(*paragraph), kParagraph, {width, 0}, 0, Align::Start, Align::Start);
            y += label.anchor(0.5f, 0).at(width / 2, y)->contentSize().height;
        }
        view->setInnerSize({width, y});
        view->jumpToPercent(0);
    }

    void onClickAcceptButton() {
        GameAnalyticsManager::getInstance()->gaCommonEvent(GA_Accept);
        GameAnalyticsManager::getInstance()->gaCommonEvent(GA_LicenseAccept);
        // Another key than the one PopupLayerLicenseNew::accepted() reads, so consent given here
        // does not count there.
        engine::Settings::setBool("LicenseDisplay", true);
        leaveParent();
    }

    void onClickCancelButton() {
        GameAnalyticsManager::getInstance()->gaCommonEvent(GA_LicenseCancle);
        leaveParent();
        PlatformInterface::CloseApp();
    }
};

POPUP_MAKER(PopupLayerLicense)
