#include "ui/widgets/LayerGoldInfo.h"

#include "core/Constants.h"
#include "engine/particles.h"
#include "ui/awards/HiddenAwards.h"
#include "ui/resources/MemoryManager.h"

using namespace ui;

namespace {

constexpr LayerGoldInfo::Currency kGold{"Gold", "common_res_gold_bg.png", Msg_UpdateGoldNum};
constexpr LayerGoldInfo::Currency kCoins{"SorbelCoin", "common_res_sorbelcoin_bg.png",
                                         Msg_UpdateSorbelCoinNum};

constexpr TextStyle kCount{.font = Font_TTF_FZCY, .size = 90, .outline{0x7A2D24FF, 4}};
constexpr float kCountScale = 0.6f, kWidestCount = 250; // beside the coin
constexpr float kInside = 0.6f, kOutside = -0.5f, kSlideSeconds = 0.2f;
constexpr int kFlashFrames = 28;
constexpr float kFrameSeconds = 1.0f / 30, kFlashSeconds = kFlashFrames * kFrameSeconds;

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
    m_background->stopAll();
    m_background->run(ease(BackIn, moveTo(kSlideSeconds, placeAt(kOutside))));
}

// The number is away while the flash plays, and comes back with the sparks.
void LayerGoldInfo::updateGoldNum() {
    m_count->setString(std::to_string(getGoldNum()));
    const float scale = m_count.fit(kWidestCount, kCountScale)->scale();
    flash();
    m_count->setScale(0, 0);
    m_count->stopAll();
    play(m_count, {kFlashSeconds, ease(BackOut, scaleTo(0.3f, scale))});
    if (!m_sparks) {
        m_sparks = m_background.particles("getgold_par01.plist").named("emitterGetGold").centred();
        m_sparks->stopEmitting();
    }
    play(m_sparks, {kFlashSeconds, [this] { m_sparks->restart(); }});
}

void LayerGoldInfo::flash() {
    if (!m_flash) m_flash = m_background.add(make<Sprite>()).named("effectSprite").atShare(0.3f, 0.7f);
    MemoryManager::resourceLoad(m_flash, "getgold01_#0.plist", "getgold01_#0.webp");
    m_flash.additive().shown(true)->stopAll();
    play(m_flash, {VisibleRect::createAnimate("getgold01_%d.png", 1, kFlashFrames, kFrameSeconds), hide()});
}
