/*
 * Builds the shop's entries as nodes on the list given to the constructor: large panels, flat
 * bars, the two offers and the button for more. Each builder starts with a group of fixed height,
 * lays the background, then adds pictures, award boxes and the buy button, so later parts lie over
 * earlier ones. A product's goods pass through UiAwardCommon::makeGoodsGroup(), and the resulting
 * groups go to fillBox() or spread(), which divide the room among the awards. Horizontal measures
 * mostly follow m_scale, while heights are fixed.
 */
#include "store/screens/ShopItems.h"

#include <cmath>

#include "events/pass/UserDataActivitySorbelPass.h"
#include "gamedata/AppRecords.h"
#include "gamedata/ConfigRecords.h"
#include "store/screens/StorePopup.h"
#include "ui/awards/AwardRows.h"
#include "ui/widgets/SpriteEx.h"
#include "ui/widgets/StreamLightLabel.h"
#include "ui/widgets/UiClock.h"

using namespace ui;

namespace {

// A bar's picture is 3 lower than its item, which leaves a thin gap between neighbouring bars.
constexpr float kPanelHeight = 546, kBarHeight = 186, kBarPictureHeight = 183;
constexpr float kPanelBuyY = 112;

// Texts of the list are made at twice their size and shown at half scale.
constexpr float kHalf = 0.5f;
constexpr TextStyle kLight = TextStyle{.size = 112, .color = 0xFFFBC0FF}.edged(0x692B2BFF, 8, -10);
constexpr TextStyle kAmount = kLight.sized(150).colored(0xFFD21FFF).outlined(0x692B2BFF, 12);
constexpr TextStyle kDark{.size = 120, .color = 0x922A08FF};

// The stretchable parts of the pictures.
const Rect kBarCaps{60, 90, 50, 4}, kPanelCaps{70, 300, 20, 10}, kBoxCaps{40, 34, 16, 4};

Ui<Node> addMirrored(const Parent& parent, Name picture, Size size, Rect caps) {
    return parent.piecePanel(picture, size, caps, UiUtils::LeftRight).centred();
}

void addTag(Ui<Node> item, Name picture, const Text& text) {
    const auto tag = item.picture(picture).named("tag").at(114, kPanelHeight - 118).z(1);
    tag.label(text, kLight.sized(76)).at(95, 152).rotated(-45).fit(240, kHalf);
}

// An unknown number gives an empty text, so such a product still gets its ribbon but without
// words.
Text tagText(int tag) {
    return tag == 1 ? "label_Popular" : tag == 2 ? "label_Best_Value" : plain("");
}

// It keeps the order of the pairs, and so decides the order in which the awards are shown.
template <class Pairs>
void append(Awards& awards, const Pairs& pairs) {
    for (const auto& [type, count] : pairs)
        awards.push_back({type, float(count)});
}

// The rows share the area's height, and the awards of a row its width.
std::vector<Node*> spread(const Parent& parent, AwardPageEnum page, const Awards& awards, size_t eachRow,
                          Rect area) {
    // Without awards there is no first row to take a length from.
    if (awards.empty()) return {};
    const RowLengths lengths = rowsOf(awards.size(), eachRow);
    // The column width comes from the first row, so a longer row after it would leave the area.
    // For an area of 260 x 280 at (30, 42) and two rows of two, the step is 130 x 140 and the
    // first row's centre is (30 + 130, 42 + 280 - 70) = (160, 252).
    const Vec2 step{area.size.width / lengths.front(), area.size.height / lengths.size()};
    const Vec2 first = area.origin + Vec2{area.size.width / 2, area.size.height - step.y / 2};
    return awardRows(parent, page, awards, {lengths, first, step});
}

void fillBox(Ui<Node> box, const Awards& awards, bool onlyBox, float bottom = 10) {
    constexpr float kMargin = 10, kCountRoom = 20; // the counts stand out to the right of their icons
    const Size size = box->contentSize();
    // A box that has the whole band to itself puts all its awards into one row; beside other boxes
    // there is room for two in a row.
    const size_t eachRow = onlyBox ? awards.size() : 2;
    // A box of 288 x 278 with the usual bottom leaves 288 - 20 - 20 = 248 by 278 - 10 - 10 = 258
    // for the awards. A larger bottom keeps a line free below them.
    const Rect area{kMargin, bottom, size.width - 2 * kMargin - kCountRoom, size.height - kMargin - bottom};
    for (Node* widget : spread(box, AwardPage_GoldShop, awards, eachRow, area))
        widget->setScale(awards.size() <= eachRow ? 1.3f : 1);
}

Ui<Label> addDuration(const Parent& box, float hours) {
    return box.label(plain(UiAwardCommon::getInfiniteTime(hours)), kLight.sized(100)).scale(kHalf);
}

void fillEnergyBox(Ui<Node> box, float hours) {
    const float middle = box->contentSize().width / 2;
    // The award is made with a count of 0, since the hours are written below it by addDuration().
    box.add(UiAwardFactory::create(AwardPage_GoldShop, AwardType_EnergyTime, 0)).at(middle, 165);
    addDuration(box, hours).at(middle, 55);
}

// One time is shown for all the boosters, taken from the first, so they are expected to share it.
// The group must have at least one, as front() on an empty list is undefined; addContentBoxes()
// sees to that.
void fillUnlimitedBox(Ui<Node> box, const AwardGroup& group, bool onlyBox) {
    const float middle = box->contentSize().width / 2;
    Awards awards;
    append(awards, group.unlimitGoods);
    // The raised bottom of 70 leaves the line at 55 to the clock and the time.
    fillBox(box, awards, onlyBox, 70);
    box.add(UiClock::create(UiClock::Ticking)).scale(kHalf).at(middle - 45, 55);
    addDuration(box, awards.front().count).anchor(0, 0.5f).at(middle - 12, 55);
}

void addGlow(Ui<Node> picture, float scale, float x, float y) {
    // The negative z puts the glow behind the picture that it hangs on.
    perform(picture.skeleton("spine_sorbelpass_tongyong_5").scale(scale).atShare(x, y).z(-1), "", "breath");
}

} // namespace

// ---- what the items share

ShopItems::Item ShopItems::makeItem(Name name, float height) const {
    return m_list.group({m_width - 40, height}).anchor(0.5f, 0.5f).named(name);
}

void ShopItems::addBuyButton(Item item, float y, const Text& title, Call click) const {
    // The title is made for half the button's size, 197 of 394 and 72 of 136, while the final
    // width limit of 330 leaves a margin on both sides.
    const auto button = item.button("common_btn_green_15.png", std::move(click)).named("buyBtn").inList();
    button.stretched({150, 60, 94, 16}, {394 * m_scale, 136}).at(buyColumn(), y);
    // The title may be a price of two lines, which priceStyle() sets smaller. A plain key such as
    // "Sorbelpass_005" has no line break and keeps the full size.
    button.title(title, store::priceStyle(title, kButtonText.sized(128).outlined(0x00000097, 10)),
                 {197 * m_scale, 72});
    titleOf(button).fit(330 * m_scale, kHalf);
}

// The catalogue may have been replaced by the time of the tap.
void ShopItems::addBuyButton(Item item, float y, const IapConfigData& product) const {
    addBuyButton(item, y, store::priceOf(&product),
                 [type = product.type, id = product.id] { store::buy(store::productOf(type, id)); });
}

void ShopItems::addOfferEdge(Item item, float ribbonWidth, const Text& title, float titleWidth) const {
    addMirrored(item, "common_shop_edge_1_1.png", item->contentSize(), {80, 200, 10, 20});
    const auto ribbon = item.slice("common_shop_edge_2.png", {70, 56, 24, 4}, {ribbonWidth, 114});
    ribbon.anchor(0, 1).at(10, kPanelHeight);
    // The room for the title ends 40 before the ribbon's right end. At scale 1 the gift's ribbon
    // of 666 with a title of 440 centres it at 666 - 40 - 220 = 406, so it starts at 186 and
    // leaves the corner to the tag.
    ribbon.label(title, kLight).fit(titleWidth, kHalf).at(ribbonWidth - 40 * m_scale - titleWidth / 2, 63);
}

// ---- products

Node* ShopItems::makeItemPanle(const IapConfigData& product) const {
    // The product's name alone selects the special look, which changes the background and the
    // tag's picture.
    const bool special = product.name == "special_offer";
    const AwardGroup group = UiAwardCommon::makeGoodsGroup(product.goods);
    const Item item = makeItem(product.name, kPanelHeight);
    addMirrored(item, special ? "shop_list_bg_1.png" : "shop_list_bg_2.png", item->contentSize(), kPanelCaps);

    const auto icon = item.picture(store::logoOf(product, kPanelLogo)).named("icon").scale(0.75f);
    // This is the logo's height relative to the usual one, which therefore has to be loaded even
    // if the product brings its own picture.
    const float share =
        icon->contentSize().height / std::trunc(engine::Frames::get(kPanelLogo)->size().height);
    // The usual logo has a share of 1 and sits at 225 + 150 = 375; one of 0.8 of its height sits
    // at 225 + 150 * 1.2 = 405. The light behind it follows the same share.
    icon.at(200 * m_scale, 225 + 150 * (2 - share));
    icon.picture("shop_guang.png").scale(1.1f).opacity(230).at(150, 165 * share).z(-1);
    item.label(plain(group.gold), kAmount).named("gold").scale(kHalf).at(200 * m_scale, 256);
    if (product.tag != 0)
        addTag(item, special ? "common_shop_tag_r.png" : "common_shop_tag_p.png", tagText(product.tag));

    addContentBoxes(item, group);
    // The field is 1120 wide but shown at half scale, so it takes 560 in the item.
    const auto title = item.field(product.title, kLight.sized(120), {1120, 400}, 0, Align::Start);
    title.scale(kHalf).anchor(0, 0.5f).at(50, kPanelBuyY + 4);
    addBuyButton(item, kPanelBuyY, product);
    return item;
}

// Goods, free use of boosters and free energy, side by side as far as the product has them.
void ShopItems::addContentBoxes(Item item, const AwardGroup& group) const {
    constexpr float kBottom = 220, kHeight = 278, kGap = 2;
    // These are weights and not final widths: a missing kind weighs 0, and the others share the
    // whole band in proportion.
    const float goods = group.goods.empty() ? 0 : 290, unlimited = group.unlimitGoods.empty() ? 0 : 230,
                energy = group.energyTime > 0 ? 150 : 0, sum = goods + unlimited + energy;
    // At a shop width of 1080 the band is 670 wide, from 330 to 1000. With all three kinds the
    // weights add up to 670 too, so each box gets just its weight.
    const float band = m_width - 410 * m_scale, right = m_width - 80, left = right - band;
    const auto addBox = [&](Name name, float from, float width) {
        const auto box = item.piecePanel("common_list_bg_1_2.png", {width, kHeight}, kBoxCaps);
        return box.named(name).anchor(0, 0).at(from, kBottom);
    };
    // Only the outer boxes give up the gap, and a box alone fills the band. With all three at 1080
    // wide, the goods run from 330 to 618, the boosters from 620 to 850 and the energy from 852 to
    // 1000. With no box at all this isn't called, so the sum is never 0 here.
    const auto outerWidth = [&](float weight) { return band * weight / sum - (weight < sum ? kGap : 0); };

    if (goods > 0) {
        Awards awards;
        append(awards, group.goods);
        fillBox(addBox("goodsBox", left, outerWidth(goods)), awards, goods == sum);
    }
    // The middle box keeps its full share, as its neighbours have made room on both sides.
    if (unlimited > 0)
        fillUnlimitedBox(addBox("unlimitedBox", left + band * goods / sum, band * unlimited / sum), group,
                         unlimited == sum);
    if (energy > 0)
        fillEnergyBox(addBox("energyBox", right - outerWidth(energy), outerWidth(energy)), group.energyTime);
}

Node* ShopItems::makeItemBar(const IapConfigData& product) const {
    constexpr float kMiddle = kBarHeight / 2 + 3;
    // The node's tag carries the product's id, besides the name that the other items have too.
    const Item item = makeItem(product.name, kBarHeight).tagged(product.id);
    addMirrored(item, "common_list_bg_1_1.png", {m_width - 40, kBarPictureHeight}, kBarCaps);
    item.picture(store::logoOf(product, kBarLogo)).named("icon").scale(0.7f).at(140, kMiddle);
    const auto gold = item.label(plain(UiAwardCommon::makeGoodsGroup(product.goods).gold), kAmount);
    gold.named("gold").scale(kHalf).anchor(0, 0.5f).at(275, kMiddle + 4);
    addBuyButton(item, kMiddle, product);
    return item;
}

// ---- offers

Node* ShopItems::makeItemNoobGift(const IapConfigData& product) const {
    constexpr float kBoxBottom = 48, kBoxHeight = 365;
    const AwardGroup group = UiAwardCommon::makeGoodsGroup(product.goods);
    const Item item = makeItem("noobGift", kPanelHeight);
    item.piecePanel("shop_list_noob_bg_1.jpg", {m_width - 80, 486}, {4, 4, 488, 240}).centred();
    // A product without a title of its own falls back on the general one.
    addOfferEdge(item, 666 * m_scale, product.title.empty() ? "noobgift.title" : product.title,
                 640 * m_scale - 200);
    addTag(item, "common_shop_tag_r.png", store::saleText(product.discount, "%d% OFF"));
    smallTimePlate(item, {.left = timeLeftOf(DataNoobPurchaseGift.countdown),
                          .every = 0.25f,
                          .daysFrom = store::kCountdownDaysFrom})
        .node.scale(1.2f)
        .at(buyColumn() + 10, 280);

    // Positions and widths are given for a shop of 1080 and scaled here. At that width the boxes
    // run from 44 to 274 and from 282 to 592, just short of the buy button, which starts at 800 -
    // 197 = 603.
    const auto addBox = [&](float x, float width) {
        const auto box = item.slice("shop_list_noob_bg_2.png", {44, 44, 8, 8}, {width * m_scale, kBoxHeight});
        return box.anchor(0, 0).at(x * m_scale, kBoxBottom);
    };
    const auto gold = addBox(44, 230);
    gold.picture(store::logoOf(product, kGiftLogo)).scale(0.75f).atShare(0.5f, 0.57f);
    gold.label(plain(group.gold), kAmount).fit(210 * m_scale, kHalf).atShare(0.5f, 0.16f);

    Awards awards;
    // Goods come first, then energy, then boosters. Unlike in a panel they share one box, two to a
    // row.
    append(awards, group.goods);
    if (group.energyTime > 0) awards.push_back({AwardType_EnergyTime, group.energyTime});
    append(awards, group.unlimitGoods);
    spread(addBox(282, 310), AwardPage_ShopGift, awards, 2, {{30, 42}, {260 * m_scale, 280}});

    addBuyButton(item, kPanelBuyY, product);
    return item;
}

Node* ShopItems::makeItemSorbelPass(Call click) const {
    constexpr char kBanner[] = "sorbelpass_banner_2.png";
    const Size ground{m_width - 80, 486};
    const Item item = makeItem("sorbelPass", kPanelHeight);
    addMirrored(item, "common_shop_bg_2.png", ground, {100, 60, 60, 232});
    item.add(UiUtils::createRepeatImage("pot_sorbel.png", 0xFFFFFF14, ground, 0.6f)).centred();
    // The pictures go in before the edge, so the frame and its ribbon lie over them.
    addPassPictures(item);
    addOfferEdge(item, 530 * m_scale, "Sorbelpass_002", 450 * m_scale);

    const auto banner = item.picture(kBanner).scale(0.8f).at(buyColumn(), 245);
    // There may be no product for the pass; the price is then an empty text and the rest of the
    // item is built as usual.
    const IapConfigData* pass = UserDataActivitySorbelPass::getInstance()->getProduct();
    const Text text = store::priceOf(pass);
    const auto price = banner.label(text, store::priceStyle(text, kDark.sized(140)));
    price.fit(320, kHalf).atShare(0.5f, 0.55f)->setAlign(Align::Centre);
    banner.add(createSreamLightImage(kBanner, "common_stream_lisht_1.png", 600, 3, 0.5f)).centred();
    // The tap runs the caller's action and doesn't buy the pass itself.
    addBuyButton(item, kPanelBuyY, "Sorbelpass_005", std::move(click));
    return item;
}

// What the gold track brings: more energy, a golden frame and gifts.
void ShopItems::addPassPictures(Item item) const {
    constexpr float kRowY = 400;
    // The three small pictures stand around the buy column, at 660, 800 and 940 when the shop is
    // 1080 wide.
    const float step = 140 * m_scale;
    const auto energy = item.picture("common_coin_energy_2.png").scale(0.4f).at(buyColumn(), kRowY);
    energy.label(plain("8"), kLight.sized(140)).atShare(0.5f, 0.56f);
    addGlow(energy, 1, 0.45f, 0.4f);

    // Head and frame are made at 220 and shown at 0.4 of it, inside one group, so that they tilt
    // together.
    const auto head = item.group({220, 220}).anchor(0.5f, 0.5f).scale(0.4f).rotated(-18);
    head.at(buyColumn() - step, kRowY - 10).add(UiUtils::getMyHead("head_icon_1.png", {220, 220})).centred();
    head.picture("head_frame_2.png").at(110, 106);
    addGlow(head, 1.2f, 0.5f, 0.4f);

    addGlow(item.picture("daily_reward_giftbox_7.png").scale(0.36f).at(buyColumn() + step, kRowY), 1.2f, 0.5f,
            0.5f);
    addGlow(item.picture("single/sorbelpass_gold_3.png").at(300 * m_scale, 225), 1.2f, 0.36f, 0.64f);
}

Node* ShopItems::makeItemMore(Call click) const {
    // This row is narrower than the other items and doesn't use makeItem(). All of it is a touch
    // area, and the background, text and arrow hang on that.
    const Size size{800 * m_scale, kBarPictureHeight};
    const auto row = m_list.group({size.width, kBarHeight}).anchor(0.5f, 0.5f);
    const auto button = row.touchArea(size, std::move(click)).named("moreBtn").inList().centred();
    addMirrored(button, "common_list_bg_1_1.png", size, kBarCaps);
    button.label("More_Offers", kDark.sized(132)).fit(540 * m_scale, kHalf).atShare(0.45f, 0.54f);
    button.picture("shop_btn_more.png").atShare(0.88f, 0.52f);
    return row;
}
