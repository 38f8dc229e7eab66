// The look of the carousel's two pages.

#include "engine/clip.h"
#include "engine/layer.h"
#include "events/minor/UserDataActivityRebornPromotion.h"
#include "level/screens/end/LoopPagePurchase.h"
#include "popups/continue/ContinueOffer.h"
#include "store/screens/StorePopup.h"
#include "ui/awards/AwardRows.h"
#include "ui/widgets/SpriteEx.h"

using namespace ui;

namespace {

constexpr Size kBackground{980, 410};
constexpr char kPlus[] = "common_shop_add.png";
constexpr TextStyle kMovesText = TextStyle{.size = 80, .color = 0xFEFABEFF}.edged(0x6C3101FF, 1, -8);
constexpr TextStyle kBuyText = kButtonText.sized(60).outlined(0x076B0CFF, 4);
constexpr TextStyle kFigure{.color = 0xFFFBC0FF};
constexpr uint32_t kEdge = 0x692B2BFF;

// The border with its ribbon; answers the title on it.
Ui<Label> addBorder(Ui<Node> page, int z, float ribbonWidth, const Text& title) {
    const auto border = page.piecePanel("common_shop_edge_1_2.png", LoopPagePurchase::kPageSize,
                                        {100, 200, 3, 19}, UiUtils::LeftRight);
    border.anchor(0.5f, 0.5f).at(515, 225).z(z);
    // The title is a child of the ribbon, so callers place it in the ribbon's coordinates, not the
    // page's.
    return border.piecePanel("common_shop_edge_2.png", {ribbonWidth, 114}, {80, 55, 1, 4})
        .anchor(0, 1)
        .at(17, border->contentSize().height - 5)
        .label(title, {.size = 128, .color = 0x913207FF, .shadow{0xFFDC75FF, -10}});
}

Ui<WbxButton> addBuyButton(Ui<Node> page, const Text& title, Call buy) {
    return page.button("common_btn_green_15.png", std::move(buy))
        .title(title, kBuyText, {197, 75})
        .named("buyBtn");
}

void addDiscount(Ui<Node> page, float factor) {
    page.picture("common_shop_tag_r.png")
        .at(123, 340)
        .z(6)
        .label(store::saleText(factor, "%d% OFF"),
               TextStyle{.size = 96, .color = 0xFEFDEFFF}.edged(kEdge, 5, -10))
        .fit(240, 0.5f)
        .rotated(-45)
        .at(95, 158);
}

// Anchored at its left edge, so x is where the box begins and boxes of different widths can be set
// side by side.
Ui<Node> addBox(Ui<Node> page, float x, float width) {
    return page.piecePanel("carousel_area_1.png", {width, 270}, {28, 28, 2, 2})
        .anchor(0, 0.5f)
        .at(x, 195)
        .z(1);
}

void fillGoldBox(Ui<Node> box, std::string icon, int gold) {
    // An empty name falls back to the default picture. The next step adds ".png" to a name without
    // a dot, the default included; a name that has one is used as it is.
    if (icon.empty()) icon = "common_shop_jinbi_03";
    if (icon.find('.') == std::string::npos) icon += ".png";
    const float middle = box->contentSize().width / 2;
    box.picture(icon).scale(0.54f).at(middle, 180);
    box.label(plain(gold), kFigure.sized(120).edged(kEdge, 5, -8)).scale(0.5f).at(middle, 72);
}

// Flattens the group into one list: counted goods, then goods that last for hours, then energy
// time if there is any. Gold is left out, because makeRebron gives it a box of its own.
Awards rewardsOf(const AwardGroup& award) {
    Awards rewards;
    for (const auto& [type, count] : award.goods)
        rewards.push_back({type, float(count)});
    for (const auto& [type, hours] : award.unlimitGoods)
        rewards.push_back({type, hours});
    if (award.energyTime > 0) rewards.push_back({AwardType_EnergyTime, award.energyTime});
    return rewards;
}

void fillGoodsBox(Ui<Node> box, const Awards& rewards) {
    const Rect grid{20, 25, box->contentSize().width - 40, 220};
    // One or two rewards stand in a single column, more in three, with the lines rounded up. Five
    // rewards make (5 + 2) / 3 = 2 lines. In a box 360 wide, the reward at index 4 lands in the
    // second column of the lower line: x = 20 + 1.5 * 320 / 3 = 180 and y = 25 + 0.5 * 220 / 2 =
    // 80. An empty list never gets to the division by lines.
    const size_t columns = rewards.size() > 2 ? 3 : 1, lines = (rewards.size() + columns - 1) / columns;
    for (size_t i = 0; i < rewards.size(); ++i)
        box.add(UiAwardFactory::create(AwardPage_ShopGift, rewards[i].type, rewards[i].count))
            .at(grid.origin.x + (i % columns + 0.5f) * grid.size.width / columns,
                grid.origin.y + (lines - i / columns - 0.5f) * grid.size.height / lines);
}

void addPerks(Ui<Node> perks) {
    const auto head = perks.group().scale(0.45f).rotated(-18).at(-40, 20);
    head.add(UiUtils::getMyHead("head_icon_1.png", {220, 220}));
    head.picture("head_frame_2.png");
    perks.picture("daily_reward_giftbox_7.png").scale(0.4f).at(30, 10);
    const auto energy = perks.picture("common_coin_energy_2.png").scale(0.46f).at(0, -30);
    energy.label(plain("8"), kFigure.sized(100).edged(kEdge, 4, -6)).at(140, 130);
    // Added last, yet its z of -1 puts it behind the head, the gift box and the energy.
    perform(perks.skeleton("spine_sorbelpass_tongyong_5").scale(0.7f).at(-10, 0).z(-1), {}, "breath");
}

Ui<Node> addContinueSign(Ui<Node> page, float scale) {
    // The seconds sign needs a factor of its own to suit the scale meant for the picture of moves:
    // 0.4 becomes 0.72.
    if (ContinueOffer::offersTime()) return ContinueOffer::secondsSign(page).scale(1.8f * scale);
    return page.picture("common_coin_item_addstep_5.png").scale(scale);
}

Text continueText() {
    // Asks the same question as addContinueSign, so that the words and the sign beside them agree
    // on time or moves.
    return ContinueOffer::offersTime() ? ContinueOffer::withSeconds("Seconds_Free") : "Moves_Free";
}

} // namespace

void LoopPagePurchase::makeRebron(Ui<Node> page) {
    // The page is built from the package that is current now; refreshUI calls this just for an
    // offer that has passed checkShowRebron.
    const IapConfigData& package = *UserDataActivityRebornPromotion::getInstance()->getCurIapData();
    const AwardGroup award = UiAwardCommon::makeGoodsGroup(package.goods);
    const Awards rewards = rewardsOf(award);
    // More than two rewards need three columns, so the gold box gives up 100 of its width to them.
    const float goldWidth = rewards.size() > 2 ? 160 : 260;

    page.piecePanel("carousel_bg_1.png", kBackground, {52, 190, 2, 9}, UiUtils::LeftRight).at(515, 235);
    addBorder(page, 1, 560, package.title.empty() ? "noobgift.title" : package.title)
        .fit(335, 0.5f)
        .at(355, 66);
    addDiscount(page, package.discount);
    fillGoldBox(addBox(page, 42, goldWidth), package.logo, award.gold);
    // Starts 5 beyond the gold box and takes up what that one leaves. Both cases end at 567: 207 +
    // 360 with the narrow gold box, 307 + 260 with the wide one. The plus sign at 630 can
    // therefore stay put.
    fillGoodsBox(addBox(page, goldWidth + 47, 520 - goldWidth), rewards);
    page.picture(kPlus).at(630, 280);
    addContinueSign(page, 0.4f).at(810, 360);
    page.field(continueText(), kMovesText, {580, 240}, 50).scale(0.5f).at(840, 255);
    // The button and the price outlive this call, so each keeps a copy of the identifier. A tap
    // then buys the package that the page was built for, even if another has become current.
    const std::string own = package.identifier;
    const auto button = addBuyButton(page, plain(""), [this, own] { buyRebornPromotion(own); }).at(780, 120);
    // The button was made with an empty title; showPrice gets that label together with a way to
    // look up the product.
    store::showPrice(titleOf(button), [own] { return store::productOf(own); }, kBuyText);
}

void LoopPagePurchase::makeSorbelPass(Ui<Node> page) {
    page.piecePanel("common_shop_bg_2.png", kBackground, {80, 50, 112, 253}, UiUtils::LeftRight).at(515, 235);
    // The shape that the clip node shows its children through, as large as the background. Its
    // colour isn't meant to be seen.
    const auto window = Ui{make<engine::ColorLayer>(Color4B(255, 255, 255, 255), kBackground)}.at(50, 30);
    const auto clip = page.add(make<engine::ClipNode>(window.get()), 1).at(-30, 0);
    page.add(UiUtils::createRepeatImage("pot_sorbel.png", 0x5741A040, kBackground, 0.8f)).at(510, 210);
    // One z above the clip node, so that the border covers the edge of the clipped picture; the
    // other page has no clip and makes do with 1.
    addBorder(page, 2, 500, "Sorbelpass_002").fit(370, 0.5f).at(240, 66);
    addContinueSign(page, 0.54f).at(112, 220);
    page.picture(kPlus).at(250, 220);
    addPerks(page.group().at(420, 220).z(1));
    page.label(continueText(), kMovesText).fit(560, 0.5f).at(330, 86);
    page.picture("sorbelpass_box.png").scale(0.62f).at(820, 170);
    page.picture("common_coin_item_boomandrow.png").scale(0.35f).at(705, 108);
    page.picture("common_coin_item_cross.png").scale(0.35f).rotated(-10).at(930, 100);
    // Added to the clip instead of the page, so whatever reaches past the window is cut off.
    clip.picture("single/sorbelpass_gold_2.png").scale(0.62f).at(845, 56);
    addBuyButton(page, "Sorbelpass_005", [this] { buySorbelPass(); }).at(790, 352);
}
