#include "base/log.h"
#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "core/text/CommonHelper.h"
#include "engine/widgets/edit_box.h"
#include "events/coins/UserDataActivityMoment.h"
#include "events/coins/screens/CoinPopup.h"
#include "ui/popup/PopupLayerManager.h"
#include "ui/widgets/RichLabel.h"

using namespace ui;
using engine::EditBox;

namespace {

constexpr char kEmailPattern[] = R"(^[0-9A-Za-z_.-]+@[0-9a-z]+\.[a-z]{2,3}(\.[a-z]{2})?$)";

struct Country {
    const char *flag, *code;
};
constexpr Country kCountries[] = {
    {"moment_country_au.png", "AU"}, {"moment_country_us.png", "US"}, {"moment_country_ca.png", "CA"}};

void addCountries(const Parent& panel) {
    for (size_t index = 0; index < std::size(kCountries); ++index) {
        const auto flag = panel.picture(kCountries[index].flag).named(filled("country_%d", index));
        flag.at(rowX(index, std::size(kCountries), 300, 530), 1150);
        const auto box = flag.picture("moment_country_box.png").at(110, -12);
        box.label(plain(kCountries[index].code), {.size = 50, .color = 0xC55A31FF}).atShare(0.5f, 0.55f);
    }
}

} // namespace

// The card of the chosen good, with a field for the player's address. It doesn't open without a good.
class PopupLayerActMomentGoods : public CoinPopup, private engine::EditBoxDelegate {
public:
    bool init() override;

private:
    void addEmailInput();
    void addGood(const MomentGoodsInfo& good, bool affordable);
    void editBoxTextChanged(EditBox*, const std::string&) override { engine::logLine("editBoxTextChanged"); }
    void editBoxReturn(EditBox*) override { engine::logLine("editBoxReturn"); }
    void editBoxEditingDidEnd(EditBox* input) override;
    void onClickBtnAction();

    Ui<EditBox> m_emailInput;
    Ui<Sprite> m_emailMark;
};
POPUP_MAKER(PopupLayerActMomentGoods)

bool PopupLayerActMomentGoods::init() {
    const MomentGoodsInfo* good = DataActivityMoment.chosenGood();
    if (!good) return false;
    const bool affordable = coins() >= good->price;
    const auto panel = makeWideFrame("PopupLayerActMomentGoods", "moment_notice_title");
    plaque(panel, {930, 190}).at(530, 1400);
    panel.field("moment_notice_text", {.font = Font_TTF_FZCY, .size = 55}, {900, 300}).at(530, 1400);
    addCountries(panel);
    addEmailInput();
    addGood(*good, affordable);
    panel.button("common_btn_green_16.png", [this] { onClickBtnAction(); })
        .title(affordable ? "moment_eran_button_pe" : "moment_Button_ec", kButtonText.sized(80))
        .named("actionBtn")
        .at(530, 230);
    intoAnimate();
    return true;
}

void PopupLayerActMomentGoods::addEmailInput() {
    const auto well = m_panel.slice("common_res_bg_6.png", {30, 35, 78, 69}, {930, 96}).at(530, 965);
    m_emailInput = well.add(make<EditBox>(Size{800, 80})).named("emailInput").at(430, 48);
    m_emailInput->setMode(EditBox::Mode::Email);
    m_emailInput->setMaxLength(100);
    m_emailInput->setFont(Font_SYS_ArialBoldMT, 44);
    m_emailInput->setPlaceholderFont(Font_SYS_ArialBoldMT, 44);
    m_emailInput->setTextColor(UiUtils::int32ToColor4B(kBody.color));
    m_emailInput->setPlaceholderColor({150, 150, 150, 255});
    m_emailInput->setPlaceholder(translated("moment_email_hint"));
    m_emailInput->setString(DataActivityMoment.email);
    m_emailInput->setDelegate(this);
    m_emailMark = well.picture("common_email_icon_x.png").named("emailMark").at(878, 48).shown(false);
}

// Without enough coins everything moves up for a bar that says so.
void PopupLayerActMomentGoods::addGood(const MomentGoodsInfo& good, bool affordable) {
    const auto card = plaque(m_panel, {930, 500}).anchor(0.5f, 1).at(530, 900);
    goodsPicture(card, good.icon).scale(0.78f).at(210, affordable ? 250 : 300);

    constexpr Size kNameBar{372, 65};
    const auto nameBar = card.picture("moment_bar_3.png").sized(kNameBar).scale(1.2f);
    nameBar.at(660, affordable ? 350 : 390);
    nameBar.add(createMarquee(kNameBar, 100, true, good.name, {.font = Font_TTF_FZCY}));

    const auto coin = card.picture(kCoin).scale(0.72f).at(490, affordable ? 150 : 220);
    constexpr TextStyle kPrice{.size = 75};
    const TextStyle price = affordable ? kPrice : kPrice.colored(0xF63E3EFF).outlined(0xFFF3D1FF, 5);
    coin.label(plain(UiUtils::int2String(good.price)), price)
        .anchor(0, 0.5f)
        .at(coin->contentSize().width + 8, coin->contentSize().height / 2);
    if (affordable) return;
    const auto shortage = card.picture("moment_bar_2.png").tinted(engine::kGrey).anchor(0.5f, 0).at(465, 12);
    shortage.field("moment_purchase_not", {.size = 36, .color = 0xFFF694FF}, {750, 150}).centred();
}

void PopupLayerActMomentGoods::editBoxEditingDidEnd(EditBox* input) {
    const bool wellFormed = Common::CommonHelper::match(input->string().c_str(), kEmailPattern);
    setPicture(m_emailMark.shown(true), wellFormed ? "common_email_icon_o.png" : "common_email_icon_x.png");
}

void PopupLayerActMomentGoods::onClickBtnAction() {
    const MomentGoodsInfo* good = DataActivityMoment.chosenGood();
    if (good && coins() >= good->price) {
        DataActivityMoment.email = m_emailInput->string();
        return openInstead(PopupLayerEnum_ActMomentBuy);
    }
    if (good) {
        PopupLayerManager::getInstance()->removeTopLayer();
        dk::MessageBase request(Msg_Moment_ExchangeToEarnCoinsGoods);
        dk::MessageCenter::getInstance()->postMessage(Msg_Moment_ExchangeToEarnCoinsGoods, &request);
    }
    layerClose();
}
