/*
 * Shows a scrolling list of banners, each of which opens another popup. banners() builds a fresh
 * snapshot from the event records, and button i in m_buttons belongs to entry i of it, so the
 * length and order of that list must be the same on every call. The buttons are made once, with
 * their titles and dates; refreshItems() then runs at once and every 0.8 seconds to show, hide and
 * stack them and to switch their tip marks. A click takes a new snapshot, so it follows the state
 * of that moment.
 */
#include <algorithm>

#include "core/PopupLayerEnum.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll_view.h"
#include "events/Announcements.h"
#include "events/EventTime.h"
#include "events/coins/StrDataMomentProps.h"
#include "events/coins/UserDataActivityMoment.h"
#include "events/coins/UserDataActivityTurnTableMoment.h"
#include "events/minor/SmallEventRecords.h"
#include "gamedata/ActivityManager.h"
#include "storage/DataSave.h"
#include "ui/popup/PopupLayerBase.h"

using namespace ui;
using engine::Button;

namespace {

constexpr char kTipName[] = "KEY_TIP_INFO";
// The step is both the distance between the centres of two banners and the share of the scroll
// height that each shown one takes.
constexpr float kBannerStep = 320, kRefreshSeconds = 0.8f;
constexpr TextStyle kBannerTitle = TextStyle{.size = 42}.outlined(0x561100FF, 3);
constexpr TextStyle kDates = TextStyle{.size = 28}.outlined(0x561100FF, 3);

// What a banner is like just now.
struct Banner {
    const char* name; // in its picture's name too
    const char* title;
    PopupLayerEnum leadsTo;
    // A banner that is off stays in the list and keeps its index; it is only hidden.
    bool shows = true;
    bool hasTip = false;
    // The date line is made only if both dates are filled.
    std::string startDate = {}, endDate = {};
    // Null for a banner whose clicks are not recorded, so test it before the call.
    void (*recordClick)() = nullptr;
};

// Entries are switched off through shows and are not left out, because m_buttons and the click
// handlers find them by position. A new entry needs its picture, named after its first field.
std::vector<Banner> banners() {
    const UserDataActivityMoment& coins = *UserDataActivityMoment::getInstance();
    const auto& wheel = DataTurnTableMoment;
    const auto& goods = DataActivityMoment;
    const auto& props = DataMomentProps;
    const auto& promotion = DataPromotion;
    return {
        {"map", "stageselect_mapSelect", PopupLayerEnum_MapSelect},
        {"turntable", "Rotary_table", PopupLayerEnum_TurnTable,
         ActivityManager::getInstance()->checkSpinEnable(), DailyWheel::checkTipInfo()},
        {"moment", "moment_title",
         coins.checkConsentAgreement() ? PopupLayerEnum_ActMoment : PopupLayerEnum_ActMomentAgreement,
         coins.checkShowIcon(), ActivityCenter::checkCoinTaskTip()},
        {"superWhell", "moment_name_wheel", PopupLayerEnum_TurnTableMoment,
         secondsLeft(wheel.countdownId) > 0,
         CDataSave::getInstance()->getPlayerSorbelCoin() >= wheel.spinCost, wheel.startDate, wheel.endDate},
        {"shopMaterial", "moment_title_Gifts", PopupLayerEnum_ShopMaterial,
         secondsLeft(goods.countdownId) > 0, false, goods.startDate, goods.endDate},
        {"shopProps", "moment_props_title", PopupLayerEnum_ShopProps, secondsLeft(props.countdownId) > 0,
         false, props.startDate, props.endDate},
        {"promotion", "moment_notice_title", PopupLayerEnum_ShopProps, secondsLeft(promotion.countdown) > 0,
         Promotion::checkTipInfo(), promotion.start_date, promotion.end_date, Promotion::recordClick},
    };
}

// Works on its own copy, so the record keeps its dashes. The caller joins two dates with a dash,
// which stays readable this way: 2024/05/01-2024/05/09.
std::string withSlashes(std::string date) {
    std::ranges::replace(date, '-', '/');
    return date;
}

void addCaptions(Ui<Node> button, const Banner& banner) {
    Label* title = UiUtils::createLabel(banner.title, kBannerTitle);
    // The plate grows with the translated title: one 200 wide gets a plate of 240, which leaves 20
    // on either side.
    const Size plate{title->contentSize().width + 40, 55};
    button.slice("activitycenter_groove.png", {32, 27, 1, 1}, plate)
        .anchor(1, 1)
        .at(815, 285)
        .add(title)
        .centred();
    if (!banner.startDate.empty() && !banner.endDate.empty())
        button.label(plain("%s-%s", withSlashes(banner.startDate), withSlashes(banner.endDate)), kDates)
            .named("lbRemainTime")
            .anchor(1, 0)
            .at(815, 32);
    // Every button needs this child, shown or not, since refreshItems() looks it up by name and
    // uses the result without a test.
    button.picture("activitycenter_flag_exclamation.png").named(kTipName).at(20, 285);
}

} // namespace

// A list of banners, one for each of the features without a button of their own on the map. It comes back
// when the popup that a banner has opened closes.
class PopupLayerActivityCenter : public PopupLayerBase {
public:
    bool init() override;

private:
    void initUI();
    void addBanner(const Banner& banner);
    void refreshItems();

    Ui<ScrollView> m_list;
    std::vector<Ui<Node>> m_buttons; // in the order of banners()
};
POPUP_MAKER(PopupLayerActivityCenter)

bool PopupLayerActivityCenter::init() {
    initUI();
    intoAnimate();
    every(kRefreshSeconds, "refreshItems", [this](float) { refreshItems(); });
    // addBanner() gives the buttons no position, so this call lays them out before init() returns.
    // It needs the list and buttons that initUI() has made.
    refreshItems();
    return true;
}

void PopupLayerActivityCenter::initUI() {
    const auto panel = makeFrame({.name = "PopupLayerActivityCenter",
                                  .sheet = "popup_activitycenter_#0",
                                  .panel = "single/ice_cream_bg.png",
                                  .panelName = "bgpanel",
                                  .title = "title_activitycenter",
                                  .titleAt{535, 1655}});
    makeCloseButton().at(975, 1625).z(1001);
    const auto inner = panel.slice("common_res_bg_1.png", {90, 90, 20, 22}, {930, 1340});
    inner.anchor(0.5f, 1).at(528, 1460).z(2);
    m_list = inner.add(make<ScrollView>(Size{930, 1250})).named("banners").anchor(0.5f, 0.5f).at(465, 668);
    m_list->setBounce(false);
    // Banners that are off get a button too, which keeps both lists in step and lets a feature
    // appear while the popup is open.
    for (const Banner& banner : banners())
        addBanner(banner);
}

void PopupLayerActivityCenter::addBanner(const Banner& banner) {
    const auto button = m_list.add(
        make<Button>(Button::Pictures::fromFrames(filled("activitycenter_banner_%s.png", banner.name))));
    const float width = button->contentSize().width;
    // Makes the banner 30 wider than its picture: 870 is scaled by 900 / 870, about 1.034.
    button.named(filled("banner_%s", banner.name)).scale((width + 30) / width);
    // The index is taken before push_back() below, so it is the place this button is about to get:
    // 0 for the first one.
    button->setHandler([this, index = m_buttons.size()](Button*, Button::Event event) {
        if (event != Button::Event::Released) return;
        // Read again at the click, as the target can change: "moment" leads to the agreement until
        // consent is given. It must be a copy, because the list it comes from is gone after this
        // line.
        const Banner clicked = banners()[index];
        if (clicked.recordClick) clicked.recordClick();
        openChild(clicked.leadsTo);
    });
    addCaptions(button, banner);
    m_buttons.push_back(button);
}

void PopupLayerActivityCenter::refreshItems() {
    const std::vector<Banner> all = banners();
    const Size view = m_list->contentSize();
    // Five shown banners need 5 * 320 = 1600, more than a view of 1250, and the list scrolls.
    // Three need 960, so the height stays 1250 and touch scrolling is switched off.
    const float height = std::max(view.height, kBannerStep * std::ranges::count(all, true, &Banner::shows));
    if (height != m_list->innerSize().height) m_list->setInnerSize({view.width, height});
    m_list->setTouchEnabled(height > view.height);

    // Stacks from the top down, with y growing upwards. At a height of 1600 the first centre is at
    // 1600 - 10 - 160 = 1430, the next at 1110.
    float y = height - 10 - kBannerStep / 2;
    for (size_t i = 0; i < all.size(); ++i) {
        // A hidden banner is placed as well but takes no step, so the next shown one gets the same
        // spot and no gap is left.
        m_buttons[i].shown(all[i].shows).at(view.width / 2, y)->child(kTipName)->setVisible(all[i].hasTip);
        if (all[i].shows) y -= kBannerStep;
    }
}
