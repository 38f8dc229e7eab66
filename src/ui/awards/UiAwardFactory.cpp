/*
 * Builds the widget for one award from a constant table with a row for each page: the icon's
 * scale, the text styles and the function that makes the widget. The factory makes the widget
 * first and then applies the row's settings, followed by two exceptions for single pages. The
 * subclasses place the count and the infinity picture through the hooks initData, initLabel and
 * initOther. The season pass goes through its hooks again on a refresh, so they build their
 * children once and afterwards only update them.
 */
#include "ui/awards/UiAwardFactory.h"

#include <optional>

#include "ui/widgets/UiClock.h"

using namespace ui;

namespace {

constexpr char kInfinity[] = "common_prop_wuxian2.png";

constexpr TextStyle colours(uint32_t text, uint32_t edge, float shadowY, int outline = 5) {
    return TextStyle{.color = text}.edged(edge, outline, shadowY);
}

class UiAwardPageAwardFloating : public UiAwardCommon {
    std::string getFileWithType(AwardTypeEnum type) const override { return floatingFile(type); }
    void initLabel() override {
        m_label = m_icon.label(countText(), kCountColours.sized(36)).at(64, 30).z(3);
    }
    void initOther() override {
        if (infiniteBooster()) m_icon.picture(kInfinity).anchor(0, 0.5f).at(64, 64).z(2);
    }
};

class UiAwardPageCheckIn : public UiAwardCommon {
    // A count of exactly 1 goes unwritten; an infinite award shows its label whatever m_count
    // holds.
    void initOther() override { m_label.shown(infinite() || m_count != 1); }
};

class UiAwardPageAwardCell : public UiAwardCommon {
    void initLabel() override {
        constexpr float kWidest = 108; // within its cell
        m_label = Ui{this}.label(countText(), colours(0xF3E8ABFF, 0x58130AFF, -3, 3).sized(88));
        m_label.fit(kWidest, 0.5f).at(0, -46).z(2);
    }
    void initOther() override {
        m_icon.at(0, 18);
        if (infiniteBooster()) Ui{this}.picture(kInfinity).at(12, -8).z(2);
    }
};

// The shop writes the hours itself, under a whole box of awards.
class UiAwardPageGoldShop : public UiAwardCommon {
    void initData(AwardTypeEnum type, float count, float iconScale) override {
        // AwardType_EnergyTime keeps the scale from kPages, 0.5; the other types get 0.36.
        UiAwardCommon::initData(type, count, type == AwardType_EnergyTime ? iconScale : 0.36f);
        m_fontSize = 117;
    }
    void initLabel() override {
        if (!infinite()) UiAwardCommon::initLabel();
        setNormalAwardTextPos({150, 80}, {0, 0.5f});
    }
    void initOther() override {
        // The picture is a child of the icon and shrinks with it, so its own scale cancels that: 1
        // / 0.5 = 2 comes out at full size.
        if (infiniteBooster()) m_icon.picture(kInfinity).scale(1 / m_iconScale).at(200, 80).z(2);
    }
};

// Gives each widget class a plain function of the same signature, whose address can stand in a
// constexpr row.
template <class Widget>
UiAwardCommon* build(AwardTypeEnum type, float count, float iconScale) {
    return make<Widget>(type, count, iconScale);
}

// An empty style or a normalScale of 0 means that the factory skips that setter and the widget
// keeps its own look.
struct Page {
    float iconScale;
    std::optional<TextStyle> normal, infinite;
    float normalScale = 0; // 0: as the widget has it
    UiAwardCommon* (*create)(AwardTypeEnum, float, float) = build<UiAwardCommon>;
};

constexpr TextStyle kCream = colours(0xF3E8ABFF, 0x58130AFF, -5);
constexpr TextStyle kCreamOnGreen = colours(0xF3E8ABFF, 0x1E580AFF, -5);
constexpr TextStyle kWhiteOnGreen = colours(0xFFFFFFFF, 0x1E580AFF, -5);
constexpr TextStyle kWhiteOnBrown = colours(0xFFFFFFFF, 0x8A3805FF, -15);
constexpr TextStyle kWhiteOnRose = colours(0xFFFFFFFF, 0x8E3535C0, -15);

// Indexed by AwardPageEnum, so the rows must keep its order: AwardPage_CheckIn is 6 and takes the
// row with 0.9.
constexpr Page kPages[] = {
    {.iconScale = 0.5f, .create = build<UiAwardPageGoldShop>},
    {.iconScale = 0.36f, .normalScale = 1.3f},
    {0.7f},
    {0.7f},
    {0.5f},
    {.iconScale = 1, .create = build<UiAwardPageAwardFloating>}, // 5
    {.iconScale = 0.9f, .create = build<UiAwardPageCheckIn>},
    {0.6f, kCream, kCreamOnGreen},
    {0.5f, kCream, kWhiteOnGreen},
    {0.45f, kCream, kWhiteOnGreen},
    {0.53f, kCream, kCreamOnGreen}, // 10
    {0.68f, colours(0xFFFBC0FF, 0x692B2BFF, -10), colours(0xF3E8ABFF, 0x1E580AFF, -10), 1.16f},
    {.iconScale = 0.72f, .create = build<UiAwardPageSorbelPass>},
    {0.38f, kWhiteOnBrown},
    {0.72f, kWhiteOnBrown},
    {0.72f, kWhiteOnBrown}, // 15
    {0.72f, kWhiteOnBrown},
    {0.72f, kWhiteOnBrown},
    {0.45f, kCream, kCreamOnGreen},
    {0.4f, kWhiteOnRose},
    {0.45f, colours(0xFFFFFFFF, 0x7F0D01FF, -5), {}, 1.1f}, // 20
    {0.75f, kWhiteOnRose},
    {.iconScale = 0.35f, .create = build<UiAwardPageAwardCell>},
};
// Catches a missing or surplus row, but not two that are swapped. AwardPage_Cell must stay the
// last page.
static_assert(std::size(kPages) == AwardPage_Cell + 1);

} // namespace

UiAwardCommon* UiAwardFactory::create(AwardPageEnum page, AwardTypeEnum type, float count) {
    // The cast makes a negative page huge, so one comparison turns away both -1 and 23.
    if (size_t(page) >= std::size(kPages)) return nullptr;
    const Page& look = kPages[page];
    UiAwardCommon* award = look.create(type, count, look.iconScale);
    if (look.normalScale > 0) award->setNormalAwardTextScale(look.normalScale);
    if (look.normal) award->setNormalAwardTextColor(*look.normal);
    if (look.infinite) award->setInfiniteAwardTextColor(*look.infinite);
    if (page == AwardPage_ShopGift) award->setNormalAwardTextPos({160, 80}, {0, 0.5f});
    if (page == AwardPage_EndlessTreasure && type == AwardType_Gold)
        award->changeImage("common_shop_jinbi_06.png");
    return award;
}

// ---- the season pass

void UiAwardPageSorbelPass::initData(AwardTypeEnum type, float count, float iconScale) {
    UiAwardCommon::initData(type, count, iconScale);
    m_fontSize = 80;
}

void UiAwardPageSorbelPass::initLabel() {
    // On a refresh only the text changes; making the label again would put a second one on the
    // icon.
    if (m_label) return m_label->setString(countText().value);
    m_label = m_icon.label(countText(), colours(0xFFFBC0FF, 0x692B2BFF, -6, 4).sized(m_fontSize)).z(2);
}

void UiAwardPageSorbelPass::initOther() {
    constexpr float kMiddle = 150, kClockRoom = 100;
    // Made on the first run only. What depends on the award is set below on every run.
    if (!m_clock) {
        m_clock = m_icon.add(UiClock::create(UiClock::Ticking)).scale(0.8f);
        m_infinity = m_icon.picture(kInfinity).scale(1 / 0.6f).at(240, 120);
    }
    // Centres clock and label as a pair about kMiddle, so initLabel must have set the text before
    // it is measured. A label 60 wide gives half = 80: its right edge lies at 230 and the clock at
    // 118. A finite award has half = 0 and a centred label.
    const float half = infinite() ? (m_label->contentSize().width + kClockRoom) / 2 : 0;
    m_label.anchor(infinite() ? 1 : 0.5f, 0.5f).at(kMiddle + half, 60);
    Ui{m_clock}.shown(infinite()).at(198 - half, 63);
    m_infinity.shown(infiniteBooster());
}
