/*
 * Shows one balance on a bar that slides in and out at the left edge, for whichever Currency
 * init() is given. init() keeps the currency, builds the background and the number, and subscribes
 * to the currency's message; the message leads to updateGoldNum(), which reads the balance anew
 * and flashes it. Both slides move the same background between two places from placeAt().
 */
#include "ui/widgets/LayerGoldInfo.h"

#include "core/Constants.h"
#include "ui/awards/HiddenAwards.h"
#include "ui/widgets/BalanceFlash.h"

using namespace ui;

namespace {

constexpr LayerGoldInfo::Currency kGold{"Gold", "common_res_gold_bg.png", Msg_UpdateGoldNum};
constexpr LayerGoldInfo::Currency kCoins{"SorbelCoin", "common_res_sorbelcoin_bg.png",
                                         Msg_UpdateSorbelCoinNum};

constexpr TextStyle kCount{.font = Font_TTF_FZCY, .size = 90, .outline{0x7A2D24FF, 4}};
constexpr float kCountScale = 0.6f, kWidestCount = 250; // beside the coin
// The first two are widths of the background, from the left edge: at 200 wide, 120 to the right
// inside and 100 to the left outside.
constexpr float kInside = 0.6f, kOutside = -0.5f, kSlideSeconds = 0.2f;

} // namespace

LayerGoldInfo* LayerGoldInfo::create(float y) {
    return make<LayerGoldInfo>(y, kGold);
}

LayerSorbelCoinInfo* LayerSorbelCoinInfo::create(float y) {
    return make<LayerSorbelCoinInfo>(y, kCoins);
}

bool LayerGoldInfo::init(float y, const Currency& currency) {
    m_currency = currency;
    m_barHeight = y - UiUtils::getNotchTopWithFactor() / 2;
    m_background = Ui{this}.picture(currency.background);
    // placeAt() reads the background's width, so the picture has to exist first.
    m_background.at(placeAt(kInside));
    m_count = m_background.label(plain(getGoldNum()), kCount).named("haveGoldLabel");
    m_count.fit(kWidestCount, kCountScale).atShare(0.61f, 0.55f);
    listen(this, currency.message, [this] { updateGoldNum(); });
    return true;
}

int LayerGoldInfo::getGoldNum() const {
    return shownCount(m_currency.key);
}

Vec2 LayerGoldInfo::placeAt(float widthsFromEdge) const {
    return {VisibleRect::left().x + widthsFromEdge * m_background->contentSize().width, m_barHeight};
}

void LayerGoldInfo::intoAnimate() {
    m_background.at(placeAt(kOutside))->stopAll();
    m_background->run(ease(SineIn, moveTo(kSlideSeconds, placeAt(kInside))));
}

void LayerGoldInfo::outAnimate() {
    // Starts from wherever the bar is, so it can cut intoAnimate() short.
    m_background->stopAll();
    m_background->run(ease(BackIn, moveTo(kSlideSeconds, placeAt(kOutside))));
}

void LayerGoldInfo::updateGoldNum() {
    // The new text goes in first, since flashBalance() fits the number by its width.
    m_count->setString(std::to_string(getGoldNum()));
    flashBalance(m_background, m_count,
                 {.scale = kCountScale, .widest = kWidestCount, .firstFrame = 1, .at{0.3f, 0.7f}});
}
