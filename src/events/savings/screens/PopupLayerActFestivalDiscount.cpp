#include <algorithm>
#include <cstdlib>

#include "core/Constants.h"
#include "events/coins/UserDataActivityMoment.h"
#include "events/savings/OfferRecords.h"
#include "events/savings/screens/OfferPopup.h"
#include "gamedata/SorbelMatchCommon.h"
#include "storage/DataSave.h"
#include "store/Discount.h"
#include "ui/awards/AwardRows.h"
#include "ui/resources/SpriteFactory.h"

using namespace ui;

namespace {

using Goods = UIAwardHorizontal::Entries;

constexpr char kName[] = "PopupLayerActFestivalDiscount";
constexpr int kNoFestival = 0, kChristmas = 1;
constexpr char kChristmasPanel[] = "single/act_christmas_bg.png";

const IapConfigData* product() {
    return store::productOf(DataFestivalDiscount.iap_type, DataFestivalDiscount.iap_id);
}

Goods shownGoods() {
    Goods goods;
    SorbelMatchCommon::parseConfigData(DataFestivalDiscount.goods, goods, "+", "=");
    if (!UserDataActivityMoment::getInstance()->checkConsentAgreement())
        std::erase_if(goods, [](const auto& entry) { return entry.first == "SorbelCoin"; });
    return goods;
}

bool hasChristmasPictures() {
    return engine::Frames::find("recharge_discount.png") && engine::Frames::find("recharge_hot.png") &&
           Common::SpriteFactory::GetInstance()->CreateAuto(kChristmasPanel);
}

// Of the widget `index`, where `count` includes the gold, which has none.
Vec2 christmasPlace(int index, int count) {
    constexpr float kLeft = 228, kWidth = 622;
    const int upper = count / 2;
    if (count <= 4) return {kLeft + (index + 1) * kWidth / count, 468};
    if (index < upper) return {kLeft + (index + 1) * kWidth / (upper + 1), 535};
    return {kLeft + (index - upper + 1) * kWidth / (count - upper), 400};
}

} // namespace

// A ladder of packs: each purchase brings the next one into the open popup.
class PopupLayerActFestivalDiscount : public OfferPopup {
public:
    bool init() override;

private:
    void initChristmasUI();
    void refreshContent();
    void showChristmasAwards(const Goods& goods);
    void showAwardRow(const Goods& goods);
    void changleBtnEnable(bool enable);

    Ui<Label> m_waits;        // in place of the price
    bool m_christmas = false; // the record may be reset while the popup is open
};
POPUP_MAKER(PopupLayerActFestivalDiscount)

bool PopupLayerActFestivalDiscount::init() {
    makeFrame({.name = kName, .sheet = kSheet});
    int& festival = DataFestivalDiscount.festival;
    if (festival == kChristmas && !hasChristmasPictures()) festival = kNoFestival;
    m_christmas = festival == kChristmas;
    if (m_christmas)
        initChristmasUI();
    else
        makeOfferFrame({.name = kName, .layout = "PopupLayerActFestivalDiscount_normal"}, product());
    m_waits = m_buy.label("free_LOADING", store::kPrice.outlined(0x696969FF, 3)).atShare(0.5f, 0.55f);
    m_waits.fit(0.85f * m_buy->contentSize().width);
    refreshContent();
    open(DataFestivalDiscount.countdown, m_christmas ? 1 : kCountdownScale);

    whenSold([this] { changleBtnEnable(false); });
    for (const char* message : {Msg_PurchaseFailureSDK, Msg_PurchaseFailure, Msg_PurchaseCanceled})
        listen(this, message, [this] { changleBtnEnable(true); });
    listen(this, Msg_PurchaseSuccess, [this] { refreshContent(); });
    listen(this, Msg_ActivityUpdate, [this] {
        const bool verifying = CDataSave::getInstance()->checkIapRecordData(m_identifier);
        if (DataFestivalDiscount.valid && !verifying) refreshContent();
    });
    return true;
}

void PopupLayerActFestivalDiscount::initChristmasUI() {
    constexpr TextStyle kNumber{
        .size = 142, .color = 0x7C00DBFF, .outline{0xFFFFFFFF, 5}, .shadow{0x0000007F, -3, 0, 0}};
    const auto panel = makePanel(kChristmasPanel).named("bgPanel");
    const auto seal = panel.picture("recharge_discount.png").layout("sprDiscount");
    m_discount = seal.label(plain("00"), kNumber).layout("discountLabel");
    makeCloseButton().layout("closeBtn");
    panel.label("tlmited_time", TextStyle{.size = 40}.shadowed(0x711000FF, -5)).layout("lbHint");
    m_time = panel.label(plain(""), {.size = 56}).layout("label_CutDownTime");
    m_awards = panel.group().named("awardContent");
    addBuyButton("common_btn_green_11.png", "buyBtn", product()).layout("buyBtn");
    m_buy.picture("recharge_hot.png").layout("sprHot");
    applyLayout("PopupLayerActFestivalDiscount_christmas");
}

void PopupLayerActFestivalDiscount::refreshContent() {
    const auto factor = float(std::atof(DataFestivalDiscount.discount.c_str()));
    m_discount->setString(std::to_string(discountPercent(factor)));
    m_price->leaveParent();
    sell(product());
    changleBtnEnable(true);
    m_christmas ? showChristmasAwards(shownGoods()) : showAwardRow(shownGoods());
}

void PopupLayerActFestivalDiscount::showChristmasAwards(const Goods& goods) {
    constexpr TextStyle kGold{.font = Font_TTF_FZCY, .size = 41, .outline{0x7F0D01FF, 2}};
    m_awards->removeChildren();
    int index = 0;
    for (const auto& [key, count] : goods) {
        if (key == "Gold")
            m_awards.label(plain("x%s", count), kGold).at(530, 670);
        else
            m_awards.add(UiAwardFactory::create(AwardPage_Festival, key, float(std::atof(count.c_str()))))
                .at(christmasPlace(index++, int(goods.size())));
    }
}

void PopupLayerActFestivalDiscount::showAwardRow(const Goods& goods) {
    const Ui<Node> old = std::exchange(m_awards, m_panel.add(UIAwardHorizontal::create(goods)));
    m_awards.named("awardContent").at(old->position()).scale(old->scale());
    old->leaveParent();
}

// While a payment is being verified the button waits for the next pack; the last pack has none to wait for.
void PopupLayerActFestivalDiscount::changleBtnEnable(bool enable) {
    if (!enable && DataFestivalDiscount.packageLevel >= DataFestivalDiscount.maxPackageLevel) return;
    const bool active = enable && !m_identifier.empty();
    m_buy->m_bEnable = active;
    m_buy->changeNormalButtonFrame(active ? "common_btn_green_1.png" : "common_btn_gray_1.png");
    m_price.shown(enable);
    m_waits.shown(!enable);
}
