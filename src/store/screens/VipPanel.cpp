/*
 * Builds the panel of one subscription and keeps its look in step with the state that the
 * subscribe manager reports. init makes the nodes once and leaves the status and the button's
 * title empty; refershStatus then writes the texts, sets the height and places or hides the items,
 * so it has to follow init before the panel is fit to be seen. A tap goes to the manager as a
 * purchase or a claim, and its effect shows with the next refershStatus. That one does nothing
 * while m_drawn still equals the state.
 */
#include "store/screens/VipPanel.h"

#include "core/Constants.h"
#include "store/screens/StorePopup.h"

using namespace ui;

namespace {

struct ItemInfo {
    float iconScale;
    const char *iconFrame, *textKey;
    const char* text[2]; // for each subscription; with a key, its argument
};
constexpr int kDailyItems = 3; // the first ones
// The order is the layout: the first kDailyItems are the daily ones and the last gets the long
// row. Index 4 goes 4 / 2 = 2 rows down, and a sixth entry at index 5 would land in that same row,
// so initItem has to change along with the length.
constexpr ItemInfo kItems[] = {
    {0.36f, "common_jb.png", "", {"x30", "x60"}},       {1, "vip_item_color.png", "", {"x1", "x2"}},
    {1, "vip_item_energy.png", "", {"30m", "2H"}},      {1, "vip_item_removead.png", "vip_ads", {"", ""}},
    {1, "vip_item_step.png", "vip_3moves", {"3", "3"}},
};

constexpr TextStyle kLight = TextStyle{.size = 50, .color = 0xFFFBE6FF}.outlined(0x4A1A3CFF, 4);

ESubscribeState stateOf(ESubscribeId id) {
    return CSorbelSubscribeManager::getInstance()->getState(id);
}

const char* statusKey(ESubscribeId id, ESubscribeState state) {
    switch (state) {
    case SubscribeState_None:
    case SubscribeState_Checking:
        return id == SubscribeId_1 ? "vip_3day_free" : "vvip_30_text";
    case SubscribeState_Claimable:
        return "vip.des.1";
    case SubscribeState_Claimed:
        return "vip.des.2";
    }
    return "";
}

} // namespace

bool VipPanel::init(ESubscribeId id, Size room) {
    m_id = id;
    m_size = {room.width - 70, room.height};
    // A room 1080 wide gives 1 and one of 1296 gives 1.2; the items spread and widen by it, but
    // their heights stay.
    m_stretch = room.width / 1080;
    setName(filled("vipPanel_%d", id));
    m_body = Ui{this}.slice(filled("vip_panel_%d_1.png", id), {120, 300, 22, 50}, m_size).anchor(0.5f, 1);
    initHead();
    for (int index = 0; index < std::ssize(kItems); ++index)
        initItem(index);

    // Status and button are placed from the lower edge, which rises when the body shrinks under
    // its fixed upper edge, so they need no moving.
    m_status = m_body.label(plain(""), kBody.sized(48)).named("status").at(m_size.width / 2, 212);
    m_button =
        m_body.button("common_btn_green_9.png", [this] { onClickBtnBuy(); }).named("buyBtn").tagged(id);
    m_button.title(plain(""), kButtonText.sized(76), {316, 94}).scale(0.7f).at(m_size.width / 2, 95);
    listen(this, Msg_GetIapConfig, [this] {
        // The price may be new though the state is not; without the reset, refershStatus would
        // return before writing it.
        m_drawn.reset();
        refershStatus();
    });
    return true;
}

// What keeps its distance from the upper edge.
void VipPanel::initHead() {
    const bool first = m_id == SubscribeId_1;
    // Heights in this group are negative, since refershStatus puts its origin on the middle of the
    // upper edge.
    m_head = m_body.group();
    m_head.label(first ? "vip_title_1" : "vvip_title_2", kTitle.sized(140).outlined(0x4A1A3CFF, 10))
        .fit(600, 0.5f)
        .at(0, -56);
    if (!first) initGoldBanner();
    m_hint = m_head.picture(filled("vip_hint_%d_2.png", m_id)).named("hint").at(m_size.width / 2 - 75, -55);
    m_hint.field(first ? "vip_9.99_label" : "vip_14.99_label", kLight.sized(38), {140, 120}, 26)
        .centred()
        .rotated(20);
}

void VipPanel::initGoldBanner() {
    constexpr float kGap = 20;
    const auto banner =
        m_head.slice("vip_hint_2_1.png", {80, 60, 8, 6}, {m_size.width + 10, 126}).at(0, -168);
    const auto row = banner.group();
    float width = 0;
    for (const Ui<Node> part : {Ui<Node>(row.picture("common_coin_gold_2.png").scale(0.6f)),
                                Ui<Node>(row.label(plain("x1800"), kLight.sized(64))),
                                Ui<Node>(row.label("vvip_gold_obtain", kLight).fit(560))}) {
        part.anchor(0, 0.5f).at(width, 0);
        width += part->contentSize().width * part->scale() + kGap;
    }
    // Each part added a gap, the last one too, so one is taken off again. Parts of 680 in all make
    // width 740; on a banner of 1020 the row starts at (1020 - 740 + 20) / 2 = 150 and leaves 150
    // on the right.
    row.at((banner->contentSize().width - width + kGap) / 2, 68);
}

// Two rows of two and a long one below; a subscriber has the daily ones in a single row.
void VipPanel::initItem(int index) {
    const ItemInfo& info = kItems[index];
    const bool daily = index < kDailyItems, last = index + 1 == std::ssize(kItems);
    const float base = m_id == SubscribeId_1 ? 490 : 502;
    const float width = m_stretch * (daily ? 220 : last ? 900 : 320);
    // Where the left edge goes. Unstretched, in the first subscription, item 3 stands at x 260 +
    // 280 = 540 and y 490 - 96 = 394.
    const Vec2 place{m_stretch * (last ? 85 : 260 + index % 2 * 280), base - index / 2 * 96};

    const auto item = m_body.slice(filled("vip_panel_%d_2.png", m_id), {90, 35, 3, 8}, {width - 26, 78});
    item.anchor(0, 0.5f).picture(info.iconFrame).scale(info.iconScale).at(20, 39);
    // The id less one picks the text, so only the ids 1 and 2 will do.
    const char* text = info.text[m_id - 1];
    item.label(plain(*info.textKey ? translated(info.textKey, text) : text), kLight)
        .fit(width - 120)
        .at(width / 2 + 14, 42);
    const auto flag =
        item.picture("common_res_check_sign_1.png").named("spFlag").scale(0.4f).at(width - 10, 39);
    m_items.push_back(
        {item, flag, daily, place, daily ? Vec2{m_stretch * (160 + index * 280), base - 160} : place});
}

bool VipPanel::subscribed() const {
    // While the manager is still checking, nobody counts as a subscriber, so the panel keeps its
    // full height.
    return stateOf(m_id) != SubscribeState_None && stateOf(m_id) != SubscribeState_Checking;
}

void VipPanel::refershStatus() {
    const ESubscribeState state = stateOf(m_id);
    // An empty m_drawn equals no state, so the first call draws, and so does the one after a
    // reset.
    if (std::exchange(m_drawn, state) == state) return;
    m_hint.shown(state == SubscribeState_None);
    m_status->setString(translated(statusKey(m_id, state)));
    m_status.fit(m_size.width - 100);
    refreshButton(state);

    const float height = m_size.height - (subscribed() ? kShrink : 0);
    m_body.sized({m_size.width, height});
    // Heights count from the lower edge, so the head has to come down by kShrink to stay at the
    // upper one.
    m_head.at(m_size.width / 2, height);
    const bool dailyOnly = state == SubscribeState_Claimable || state == SubscribeState_Claimed;
    for (const Item& item : m_items) {
        item.node.at(subscribed() ? item.subscribed : item.normal).shown(item.daily || !dailyOnly);
        item.flag.shown(state == SubscribeState_Claimed);
    }
}

void VipPanel::refreshButton(ESubscribeState state) {
    const auto show = [this](const std::string& title, bool active) {
        titleOf(m_button)->setString(title);
        // Fitted after the text is set, because the scale comes from its width. The limit is in
        // the button's own units, whatever its scale: a title of 500 on a button of 500 gets 400 /
        // 500 = 0.8.
        titleOf(m_button).fit(0.8f * m_button->contentSize().width);
        m_button->changeNormalButtonFrame(active ? "common_btn_green_9.png" : "common_btn_gray_9.png");
        m_button->m_bEnable = active;
    };
    switch (state) {
    case SubscribeState_None:
        return show(translated("vip_month", store::priceOf(store::productOf(kSubscriptionType, m_id)).value),
                    true);
    case SubscribeState_Checking:
        return show(translated("vip_connecting"), false);
    case SubscribeState_Claimable:
        return show(translated("claim_currency"), true);
    case SubscribeState_Claimed:
        return show(translated("VIP_claimed"), false);
    }
}

// Asks for the state anew, since it may have changed after the last drawing. While checking, or
// once claimed, a tap does nothing.
void VipPanel::onClickBtnBuy() const {
    if (stateOf(m_id) == SubscribeState_None)
        CSorbelSubscribeManager::getInstance()->purchase(m_id);
    else if (stateOf(m_id) == SubscribeState_Claimable)
        CSorbelSubscribeManager::getInstance()->ClaimAward(m_id);
}
