// What a player is asked for after a win with three stars: a rating, or a visit to the fan page.

#include "base/settings.h"
#include "core/Constants.h"
#include "gamedata/DataGame.h"
#include "gamedata/SorbelMatchDirector.h"
#include "level/screens/end/FilishLayerManager.h"
#include "level/screens/scene/CSceneGame.h"
#include "platform/PlatformInterface.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "ui/awards/AwardRows.h"
#include "ui/popup/PopupLayerBase.h"
#include "ui/widgets/TextWell.h"

using namespace ui;
using engine::Settings;

namespace {

// The screens of the win wait for it. Each closing is counted, and puts it off to the next stretch of levels.
class WinPrompt : public PopupLayerBase {
public:
    // Keeps only the pointer, so the key must outlive the popup; both subclasses pass string
    // literals.
    explicit WinPrompt(const char* closingsKey)
        : m_closingsKey(closingsKey) {}

    // Counts a closing only when closeThen() returns true, so a call it turns down leaves the
    // number alone. A stored 2 becomes 3. Each prompt passes its own key, which keeps the two
    // counts apart.
    void layerClose() override {
        if (closeThen(goOnWithTheWin)) Settings::setInt(m_closingsKey, Settings::getInt(m_closingsKey) + 1);
    }

private:
    // Without a game scene there is no win to go on with. Otherwise the index is reset before the
    // win layer is shown.
    static void goOnWithTheWin() {
        if (!CSceneGame::getInstance()) return;
        FilishLayerManager::getInstance()->resetWinLayerIndex();
        FilishLayerManager::getInstance()->showWinLayer();
    }

    const char* m_closingsKey;
};

} // namespace

// On the partner channel it shows the gift that the director grants for a rating.
class PopupLayerRate : public WinPrompt {
public:
    PopupLayerRate()
        : WinPrompt("Key_Close_RateLayer") {}

    bool init() override {
        const auto panel = makeFrame({.name = "PopupLayerBase",
                                      .sheet = "popup_rate_#0",
                                      .panel = "single/confirmbuy_bg.png",
                                      .panelInLayout = true,
                                      .title = "game_rate"});
        // Decides both whether the gift nodes are added and which layout is applied below; the two
        // have to agree, since the gift's nodes are placed by layout names.
        const bool withGift = currentIapChannel() == IapChannel::TaVik;
        if (withGift) {
            panel.picture("game_rate_img_gift.png").layout("giftBox");
            panel.add(UIAwardHorizontal::create(RateAward)).layout("awardSpr");
        }
        makeCloseButton().layout("closeBtn");
        panel.picture("game_rate_img_star.png").layout("contentSprite");
        const auto well = textWell(panel, {860, 130});
        const auto text = panel.label("game_rate_star", kButtonText.outlined(0, 0)).layout("labContent");
        addButton("jumpBtn", "common_btn_gray_1.png", "game_rate_laterbtn", [this] { layerClose(); });
        addButton("rateBtn", "common_btn_green_1.png", "game_rate_ratebtn", [this] { rateBtnCallback(); });
        applyLayout(withGift ? "PopupLayerRate_Gift" : "PopupLayerRate");
        // Has to follow applyLayout(), which gives the label its position; the well then takes
        // that position over.
        well.at(text.fit(800)->position());
        intoAnimate();
        // The app comes to the foreground after any absence, so the popup closes only if the rate
        // button was pressed before.
        listen(this, Msg_AppWillEnterForeground, [this] {
            if (m_rateTapped) layerClose();
        });
        return true;
    }

    // Replaces the usual way out with a wait of 0.03 seconds before the continuation runs.
    void outAnimate(Call then) override { outWith(delay(0.03f), std::move(then)); }

private:
    void addButton(Name name, Name picture, const Text& title, Call click) {
        m_panel.button(picture, std::move(click))
            .title(title, kButtonText, {242, 90})
            .scale(0.9f)
            .layout(name);
    }

    // Leaves the popup open while the player is away; the foreground listener in init() closes it
    // on return. The flag is set before the jump so that it is already there when that message
    // comes.
    void rateBtnCallback() {
        m_rateTapped = true;
        SorbelMatchDirector::getInstance()->gotoRate();
    }

    bool m_rateTapped = false;
};
POPUP_MAKER(PopupLayerRate)

// Once its button has been pressed it never comes again.
class PopupLayerFanPagePost : public WinPrompt {
public:
    PopupLayerFanPagePost()
        : WinPrompt("Key_Close_FanPagePost") {}

    bool init() override {
        const auto panel = makeFrame({.name = "PopupLayerFanPagePost", .panel = "single/confirmbuy_bg.png"});
        panel.picture("single/fanpagepost_bg.png").layout("imageDes");
        panel.field("des.popup.fanpage", kBody.in(Font_TTF_FZCY).sized(50), {890, 150}).layout("labelDesc");
        panel.button("common_btn_green_1.png", [this] { onClickContinueButton(); })
            .title("common_res_continue", kButtonText, {242, 90})
            .named("btnContinue")
            .layout("continueButton");
        makeCloseButton().named("btnClose").layout("closeButton");
        applyLayout("PopupLayerFanPagePost");
        intoAnimate();
        GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ShowFanPage);
        return true;
    }

private:
    // Stores the flag before leaving for the fan page. Unlike the rating prompt, this one closes
    // at once without waiting for the player's return, and as it goes through layerClose(),
    // pressing the button counts as a closing too.
    void onClickContinueButton() {
        Settings::setBool("fanPagePost", true);
        GameAnalyticsManager::getInstance()->gaCommonEvent(GA_FanPageContinue);
        PlatformInterface::gotoFacebookFanPage();
        layerClose();
    }
};
POPUP_MAKER(PopupLayerFanPagePost)
