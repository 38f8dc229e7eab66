#include "core/Constants.h"
#include "events/coins/UserDataActivityMoment.h"
#include "events/coins/screens/CoinPopup.h"
#include "net/RequestKinds.h"
#include "platform/AIHelp.h"
#include "ui/widgets/RichLabel.h"

using namespace ui;

namespace {

constexpr float kRowStep = 390, kHeadHeight = 260;
constexpr float kBarEnd = 470, kTitleRoom = 420; // on a narrow screen the title gives way to the coin bar
constexpr float kSlideSeconds = 0.15f, kStagger = 0.1f;

struct Badge {
    const char *picture, *text;
    uint32_t outline, shadow;
};
constexpr Badge kBadges[] = {
    {"common_res_flag_blue.png", "more_new", 0x0848B1FF, 0x03728BFF},
    {"common_res_flag_red.png", "moment_hot", 0xD31433FF, 0xA90586FF},
};

void addBadge(const Parent& row, int tag) {
    if (tag < 1 || tag > std::ssize(kBadges)) return;
    const Badge& badge = kBadges[tag - 1];
    const TextStyle style{
        .font = Font_TTF_FZCY, .size = 30, .outline{badge.outline, 2}, .shadow{badge.shadow, -5}};
    const auto flag = row.picture(badge.picture).anchor(1, 1).atShare(1, 1).z(1);
    flag.label(badge.text, style).at(135, 72).rotated(30);
}

// A squat screen has room for larger rows, as far as they keep both their sides.
float listScale() {
    constexpr float kRowWithMargins = 1080;
    const Size screen = VisibleRect::getVisibleSize();
    const float ratio = screen.height / screen.width;
    return ratio < 1.6f ? std::min(ratio - 0.1f, screen.width / kRowWithMargins) : 1;
}

} // namespace

// The real goods that coins buy, over the whole screen. The exchange itself is the support page's business.
class PopupLayerShopMaterial : public CoinPopup {
public:
    bool init() override;
    void intoAnimate(Call then = {}) override;
    void outAnimate(Call then) override;

private:
    void askAgain();
    void refreshItems();
    Ui<Node> addRow(const MomentGoodsInfo& good, int index);
    bool inView(const Node* row) const;
    float listMiddle() const { return m_listView->contentSize().width / 2; }
    Vec2 placeAboveScreen() const {
        return VisibleRect::top() + Vec2{0, 0.6f * m_panel->contentSize().height};
    }

    Ui<engine::ScrollView> m_listView;
    std::vector<Ui<Node>> m_rows;
};
POPUP_MAKER(PopupLayerShopMaterial)

bool PopupLayerShopMaterial::init() {
    constexpr TextStyle kHeading{
        .size = 100, .color = 0xFDF0E3FF, .outline{0xA51D5EFF, 5}, .shadow{0x894271FF, -10}};
    makeFrame({.name = "PopupLayerShopMaterial", .sheet = kSheet});
    loadSheet("popup_shopmaterial_#0");
    const Size screen = VisibleRect::getVisibleSize();
    const float notch = UiUtils::getNotchTopWithFactor() / 2, top = screen.height - notch;
    const auto panel = makePanel(screen);
    const auto wall = panel.picture("single/shop_bg.png").anchor(0, 0);
    wall.scale(screen.width / wall->contentSize().width, screen.height / wall->contentSize().height);
    const auto eave = panel.picture("single/shop_eave.png").anchor(0.5f, 1).atShare(0.5f, 1);
    eave.scale(std::max(1.0f, screen.width / eave->contentSize().width),
               1 + notch / eave->contentSize().height);
    const auto title = panel.label("moment_title_Gifts", kHeading).fit(kTitleRoom);
    title.at(std::max(screen.width / 2, kBarEnd + title->box().size.width / 2), top - 100);
    makeCloseButton().at(screen.width - 110, top - 100);

    m_listView = panel.add(
        make<engine::ScrollView>(Size{screen.width / listScale(), (top - kHeadHeight) / listScale()}));
    guardList(m_listView.named("listView").anchor(0, 0).scale(listScale()), 0);
    refreshItems();
    addCoinBar("layerSorbelCoinInfo", 100);
    intoAnimate([this] {
        if (DataActivityMoment.goodsListState != StrDataActivityMoment::Received) askAgain();
    });
    return true;
}

// The list of events asks for the goods once, and that answer was lost or is still to come.
void PopupLayerShopMaterial::askAgain() {
    UserDataActivityMoment::getInstance()->requestSweetGift();
    claim(this, {.request = RequestNet_Moment_GetSweetGift,
                 .reply = Msg_Moment_GetSweetGift,
                 .granted = [this](void*) { refreshItems(); }});
}

// A short list hangs from the top.
void PopupLayerShopMaterial::refreshItems() {
    for (const Ui<Node>& row : std::exchange(m_rows, {}))
        row->leaveParent();
    const std::vector<MomentGoodsInfo>& goods = DataActivityMoment.goodsList;
    m_listView->setInnerSize({m_listView->contentSize().width, goods.size() * kRowStep + 20});
    m_listView->setOffset(m_listView->lowestOffset());
    const float top = m_listView->innerSize().height - 20;
    for (int index = 0; index < std::ssize(goods); ++index)
        m_rows.push_back(addRow(goods[index], index).at(listMiddle(), top - (index + 0.5f) * kRowStep));
}

Ui<Node> PopupLayerShopMaterial::addRow(const MomentGoodsInfo& good, int index) {
    constexpr TextStyle kName{
        .font = Font_TTF_FZCY, .size = 48, .color = 0xBB4F2DFF, .shadow{0xFFEBCBFF, -10}};
    const auto row = m_listView.slice("common_res_bg_18.png", {140, 175, 1, 5}, {1014, 380});
    addBadge(row, good.tag);
    goodsPicture(row, good.icon).scale(0.72f).at(200, 190);

    const bool affordable = coins() >= good.price;
    const auto button =
        row.button(affordable ? "common_btn_green_15.png" : "common_btn_gray_15.png", AIHelp::showMoment);
    button.title(plain(UiUtils::int2String(good.price)), {.size = 55, .shadow{0x00000097, -5}}, {237, 72});
    button.named(filled("priceBtn_%d", index)).inList().at(700, 115)->m_bEnable = affordable;
    button.picture(kCoin).scale(0.6f).at(80, 72);

    const auto nameBox = row.slice("common_res_bg_20.png", {50, 42, 11, 2}, {500, 86}).at(700, 275);
    nameBox.add(createMarquee({450, 86}, 100, true, good.name, kName)).at(25, 0);
    return row;
}

bool PopupLayerShopMaterial::inView(const Node* row) const {
    const float y = row->position().y + m_listView->offset().y, half = row->contentSize().height / 2;
    return y + half >= 0 && y - half <= m_listView->contentSize().height;
}

// The wall drops, and the rows in view slide in one after the other.
void PopupLayerShopMaterial::intoAnimate(Call then) {
    constexpr float kDropSeconds = 0.1f;
    float wait = 0;
    for (const Ui<Node>& row : m_rows) {
        const Vec2 place{listMiddle(), row->position().y};
        if (!inView(row.at(place))) continue;
        row.at(place - Vec2{VisibleRect::getVisibleSize().width, 0});
        play(row, {kDropSeconds + wait, ease(SineOut, moveTo(kSlideSeconds, place))});
        wait += kStagger;
    }
    m_panel.at(placeAboveScreen());
    intoWith(steps({moveTo(kDropSeconds, VisibleRect::center()), wait}), std::move(then));
}

void PopupLayerShopMaterial::outAnimate(Call then) {
    const float width = VisibleRect::getVisibleSize().width;
    float wait = 0;
    for (auto row = m_rows.rbegin(); row != m_rows.rend(); ++row) {
        (*row)->stopAll();
        const bool slides = inView(*row);
        row->at(slides ? listMiddle() : -width / listScale(), (*row)->position().y);
        if (!slides) continue;
        play(*row, {wait, ease(SineIn, moveBy(kSlideSeconds, {-width, 0}))});
        wait += kStagger;
    }
    outWith(steps({wait - kStagger + kSlideSeconds, place(placeAboveScreen())}), std::move(then));
}
