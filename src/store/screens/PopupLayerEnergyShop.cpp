#include <algorithm>

#include "ads/AdsControler.h"
#include "ads/AdsItemEnergyShop.h"
#include "ads/EventControler.h"
#include "ads/VideoGifts.h"
#include "core/PopupLayerEnum.h"
#include "core/time/Time.h"
#include "engine/widgets/scroll_view.h"
#include "gamedata/DataGame.h"
#include "net/ServerDataManager.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "storage/DataSave.h"
#include "store/screens/StorePopup.h"
#include "ui/nodes/SwallowTouchLayer.h"

using namespace ui;

namespace {

struct Offer {
    int type; // of its price in the configuration
    const char *button, *icon, *text;
};
constexpr int kVideoType = 4;
constexpr Offer kOffers[] = {
    {kVideoType, "btnVideo", "add_energy_iconbright.png", "energyshop.item.1"},
    {1, "btn5Energy", "add_energy_bottle_small.png", "energyshop.item.2"},
    {2, "btn2Hour", "add_energy_bottle_mid.png", "energyshop.item.3"},
    {3, "btn24Hour", "add_energy_bottle_big_infinite.png", "energyshop.item.4"},
};

constexpr Size kListSize{960, 924};
constexpr float kCellGap = 35.5f;
constexpr TextStyle kStatus = TextStyle{.size = 56, .color = 0xFFFBE6FF}.outlined(0x692B2BFF, 4);
constexpr Vec2 kBadgePlace{450, 170}, kBadgeAside{380, 150};

std::string timeText(int seconds, const char* form) {
    return Common::Time::NormalizeTimeString(seconds, form);
}

bool videoIsOffered() {
    return AdsItemEnergyShop::getInstance()->checkActivityEnable();
}

// The player's energy in one of three looks: without limit, a slot for each unit, or, where the season pass
// has raised the cap, a number on a badge.
class EnergyDisplay {
public:
    void build(Ui<Node> panel);
    void show() const;

private:
    void showSlots(int energy) const;
    void showBadge(int energy, int cap) const;

    Ui<Node> m_slots, m_unlimited, m_raised, m_badge, m_box;
    Ui<Label> m_status, m_count, m_plus, m_boxLabel;
    std::vector<Node*> m_lights;
};

void EnergyDisplay::build(Ui<Node> panel) {
    panel.label("energy_mz", kBody.sized(52)).layout("labEnergyMZ");
    m_slots = panel.group().named("slots");
    for (int i = 0; i < Energy_MaxLimit; ++i) {
        const auto slot = m_slots.picture("add_energy_icondark.png");
        const auto light = slot.picture("add_energy_iconbright.png").named("energy").centred();
        slot.at(rowX(i, Energy_MaxLimit, 1.03f * light->contentSize().width, kBadgePlace.x), kBadgePlace.y);
        m_lights.push_back(light);
    }
    m_unlimited = panel.picture("add_energy_bottle_big_infinite_1.png").layout("unlimit");
    m_status = panel.label(plain(""), kStatus).layout("energyLabel");

    m_raised = panel.group().named("raisedCap");
    const auto badge = m_raised.picture("common_coin_energy_1.png").scale(0.55f);
    m_badge = badge;
    m_count = badge.label(plain(""), kStatus.sized(130).outlined(0x692B2BFF, 10)).centred();
    m_plus = m_raised.label(plain(""), kStatus.sized(80)).anchor(0, 0.5f).at(kBadgeAside + Vec2{95, 6});
    m_box = m_raised.slice("add_energy_bg.png", {32, 28, 16, 4}, {240, 60}).at(kBadgePlace.x, 56);
    m_boxLabel = m_box.label(plain(""), kStatus.sized(44)).atShare(0.5f, 0.54f);
}

void EnergyDisplay::show() const {
    CDataSave& save = *CDataSave::getInstance();
    const int cap = save.getEnergyMaxLimit(), energy = save.getPlayerEnergy();
    const bool unlimited = save.checkEnergyUnLimit(), raised = !unlimited && cap != Energy_MaxLimit;
    m_unlimited.shown(unlimited);
    m_slots.shown(!unlimited && !raised);
    m_raised.shown(raised);
    m_status.shown(!raised);
    if (unlimited)
        m_status->setString(timeText(Energy_UnLimitRemain, "H"));
    else if (raised)
        showBadge(energy, cap);
    else
        showSlots(energy);
}

void EnergyDisplay::showSlots(int energy) const {
    const int excess = energy - Energy_MaxLimit;
    m_status->setString(excess > 0    ? filled("+%d", excess)
                        : excess == 0 ? translated("energyshop.energy.max")
                                      : timeText(Energy_RecoverRemain, "M"));
    for (int i = 0; i < std::ssize(m_lights); ++i)
        m_lights[i]->setVisible(i < energy);
}

void EnergyDisplay::showBadge(int energy, int cap) const {
    const bool above = energy > cap;
    m_badge.at(above ? kBadgeAside : kBadgePlace);
    m_count->setString(std::to_string(std::min(energy, cap)));
    m_plus.shown(above)->setString(filled("+ %d", energy - cap));
    m_box.shown(!above);
    m_boxLabel->setString(energy < cap ? timeText(Energy_RecoverRemain, "M") : "MAX");
}

} // namespace

// Energy for a video, or for gold.
class PopupLayerEnergyShop : public StorePopup {
public:
    bool init() override;
    void layerClose() override;

private:
    void initUI();
    void initItemsUI();
    void addCell(const Offer& offer);
    void updateCellPanels();
    void updateEnergy();
    void updateBuyStateWithEnergy();
    void onClickVideo();
    void onClickAddEnergyButton(int type);

    EnergyDisplay m_display;
    Ui<engine::ScrollView> m_scrollView;
    std::vector<Node*> m_cells; // the video's comes first
    Ui<WbxButton> m_videoButton;
    Ui<Node> m_videoSign;
    Ui<Label> m_videoRemain;
};
POPUP_MAKER(PopupLayerEnergyShop)

bool PopupLayerEnergyShop::init() {
    initUI();
    updateCellPanels();
    updateEnergy();
    every(1, "update", [this](float) {
        if (videoIsOffered() != m_cells.front()->visible()) updateCellPanels();
        updateEnergy();
    });
    intoAnimate();
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ShowEnergyShopLayer);
    AdsControler::getInstance()->joinLayer("TiLi");
    return true;
}

void PopupLayerEnergyShop::initUI() {
    const auto panel = makeFrame({.name = "PopupLayerEnergyShop",
                                  .sheet = "add_energy_#0",
                                  .panel = "single/ice_cream_bg.png",
                                  .panelScale = 0.9f,
                                  .title = "add_energy"});
    m_display.build(panel.picture("add_energy_box_energy_bg2.png").layout("energyPanel"));
    makeCloseButton().named("closeButton").layout("closeButton");
    panel.picture("add_energy_view_line.png").layout("m_bttopLinenGold");
    panel.picture("add_energy_view_line.png").layout("bottomLine");
    m_scrollView = panel.add(make<engine::ScrollView>(kListSize)).layout("m_scrollView");
    applyLayout("CLayerAddEnergy");
    initItemsUI();
    addGoldBar();
}

void PopupLayerEnergyShop::initItemsUI() {
    for (const Offer& offer : kOffers)
        addCell(offer);
    const Vec2 corner = m_scrollView->position() - UiUtils::sizeToVec2(kListSize) / 2;
    m_panel.add(SwallowTouchLayer::create(kListSize)).at(corner);
}

void PopupLayerEnergyShop::addCell(const Offer& offer) {
    const auto cell = Ui<Node>{m_scrollView.get()}.picture("add_energy_cellpanel.png");
    m_cells.push_back(cell);
    cell.picture(offer.icon).at(105, 96);
    cell.field(offer.text, kBody.sized(46), {420, 160}, 34, Align::Start).at(410, 98);

    const bool video = offer.type == kVideoType;
    const auto button = cell.button(video ? "common_btn_green_18.png" : "common_btn_green_17.png",
                                    [this, type = offer.type] { onClickAddEnergyButton(type); });
    button.named(offer.button).tagged(offer.type).inList().scale(0.72f).at(765, 92);
    if (video) {
        m_videoButton = button.title("energy_video_processing", kButtonText.sized(60));
        m_videoSign = button.picture("common_flag_ad_green_1.png").scale(1.25f).atShare(0.5f, 0.55f);
        m_videoRemain =
            button.label(plain(""), kButtonText.sized(56)).named("videoRemain").atShare(0.5f, 0.34f);
    } else if (const EnergyShopData* bundle = CDataGame::getInstance()->getFixedEnergyShopData(offer.type)) {
        store::addGoldPrice(button, bundle->gold);
    }
}

void PopupLayerEnergyShop::updateCellPanels() {
    const bool video = videoIsOffered();
    m_cells.front()->setVisible(video);
    const std::vector<Node*> cells(m_cells.begin() + (video ? 0 : 1), m_cells.end());
    const float cellHeight = cells.front()->contentSize().height, step = cellHeight + kCellGap;
    const float height = std::max(kListSize.height, cells.size() * step + kCellGap);
    m_scrollView->setInnerSize({kListSize.width, height});
    m_scrollView->setTouchEnabled(height > kListSize.height);
    for (size_t i = 0; i < cells.size(); ++i)
        cells[i]->setPosition(kListSize.width / 2, height - kCellGap - cellHeight / 2 - i * step);
}

void PopupLayerEnergyShop::updateEnergy() {
    m_display.show();
    updateBuyStateWithEnergy();
}

void PopupLayerEnergyShop::updateBuyStateWithEnergy() {
    const bool pausing = CDataSave::getInstance()->checkVideoGetEnergy() && Energy_VideoRemain > 0;
    const bool ready = !pausing && AdsControler::getInstance()->checkEnableShowAd(AdsControler::EnergyShop);
    m_videoRemain.shown(pausing)->setString(timeText(Energy_VideoRemain, "M"));
    m_videoSign.shown(ready);
    titleOf(m_videoButton).shown(!ready).atShare(0.5f, pausing ? 0.7f : 0.55f);
    if (std::exchange(m_videoButton->m_bEnable, ready) != ready)
        m_videoButton->changeNormalButtonFrame(ready ? "common_btn_green_18.png" : "common_btn_gray_18.png");
}

void PopupLayerEnergyShop::onClickVideo() {
    showVideo(this, {.adType = AdsControler::EnergyShop,
                     .grant = VideoGifts::grantShopEnergy,
                     .rewarded = [this] { updateEnergy(); }});
    EventControler::getInstance()->triggeringEvent(EventControl_EnergyVideoAsked);
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_StartVideoEnergy);
}

void PopupLayerEnergyShop::onClickAddEnergyButton(int type) {
    if (type == kVideoType) return onClickVideo();
    const EnergyShopData* bundle = CDataGame::getInstance()->getFixedEnergyShopData(type);
    if (!bundle) return;
    if (CDataSave::getInstance()->getPlayerGold() < bundle->gold)
        return openGoldShop(PopupLayerEnum_EnergyShop);
    ServerDataManager::getInstance()->requestConsumeGold(bundle->gold, bundle->award);
}

void PopupLayerEnergyShop::layerClose() {
    if (!closeThen({})) return;
    EventControler::getInstance()->triggeringEvent(EventControl_EnergyShopLeft);
    EventControler::getInstance()->removeEventControl(EventControl_EnergyShopOpened);
    AdsControler::getInstance()->quitLayer();
}
