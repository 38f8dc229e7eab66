// The kitchen's orders: which cards hang there, which one is chosen, and the two guides that explain them.

#include <algorithm>

#include "core/time/Time.h"
#include "events/race/screens/EventScreens.h"
#include "events/race/screens/PopupLayerActCookingMain.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "popups/guide/PopupLayerActGuide.h"

using namespace ui;

namespace {

constexpr int kSelectSound = 104;

// The back key counts as the last tap: the kitchen stays busy until a guide has ended.
void showGuide(Node* kitchen, std::vector<PopupLayerActGuide::GuideInfo> steps, Call atEnd) {
    const auto guide = Ui{kitchen}.add(make<PopupLayerActGuide>(), PopupLayerActGuide::kOverScreen);
    guide->addGuideInfos(std::move(steps), std::move(atEnd), PopupLayerActGuide::BackKey::Finishes);
    guide->nextGuide();
    endWait(kitchen);
}

Ui<Sprite> region(Name frame) {
    return Sprite::fromFrame(frame);
}

// Each axis is scaled on its own, so the one picture fills the whole row: 100 wide, it is scaled
// by 7 to cover 700.
Sprite* rowRegion(Size size, float anchorY) {
    const auto row = region("cooking_barcounter_line.png").anchor(0.5f, anchorY);
    return row.scale(size.width / row->contentSize().width, size.height / row->contentSize().height);
}

} // namespace

void PopupLayerActCookingMain::initCartes() {
    for (int i = 0; i < kCards; ++i) {
        CartesInfo& card = m_cards[i];
        card.build(m_line, [this, &card] {
            // Cards that wait or are leaving are not in m_shown, so a tap on them does nothing.
            if (std::ranges::count(m_shown, &card)) selectCartes(card);
        });
        card.putAway(cardPlace(kCards + i));
    }
}

Vec2 PopupLayerActCookingMain::cardPlace(int position) const {
    const Size line = m_line->contentSize();
    return {line.width / kCards * (float(position) + 0.5f), line.height - 50};
}

// Materials are taken back only after a dish was made; an order that ran out of time has used
// none. With m_selected null the make button does nothing until settle() chooses a card.
void PopupLayerActCookingMain::refreshOrders(bool returnMaterials) {
    m_selected = nullptr;
    if (returnMaterials)
        for (MaterialsInfo& material : m_materials)
            material.takeBack();
    dealCards();

    int waiting = kCards;
    for (int position = 0; position < std::ssize(m_shown); ++position) {
        CartesInfo& card = *m_shown[position];
        // A card just dealt has no slot yet. It starts from outside the line, several of them side
        // by side, and swings in because its slot is bound to differ from the position.
        if (card.slot == CartesInfo::kNone) card.nail.at(cardPlace(waiting++));
        if (std::exchange(card.slot, position) != position) card.swingTo(cardPlace(position));
        card.nail.named(filled("order%d", position + 1));
    }
    // Long enough for swingTo, whose steps take 0.77 s.
    play(this, {0.8, [this] { settle(); }});
}

// The cards stay as long as they are the first of the event's orders; else all are dealt anew.
void PopupLayerActCookingMain::dealCards() {
    const UserDataActivityCooking::ShownOrders orders = cooking().getShowOders();
    // Compares only as far as the shorter list goes. If two cards match the first two of three
    // orders, they stay and the third order gets a free card; only a real difference clears the
    // table.
    const auto [card, order] = std::ranges::mismatch(m_shown, orders, {}, [](const CartesInfo* shown) {
        return std::pair(shown->orderIndex, shown->orderId);
    });
    if (card != m_shown.end() && order != orders.end())
        for (CartesInfo* shown : std::exchange(m_shown, {}))
            shown->putAway(cardPlace(kCards));

    for (CartesInfo& spare : m_cards) {
        if (!spare.isFree() || m_shown.size() >= orders.size()) continue;
        spare.putAway(cardPlace(kCards)); // it may be in the last frame of its flip
        // The number of cards shown is also the index of the first order that has no card yet.
        spare.setCartesInfo(orders[m_shown.size()].first, orders[m_shown.size()].second);
        m_shown.push_back(&spare);
    }
}

void PopupLayerActCookingMain::settle() {
    // Cleared as it is read, so a guide is shown once. While it runs the kitchen stays busy, and
    // its last step ends that.
    const Guide guide = std::exchange(m_pendingGuide, Guide::None);
    if (m_shown.empty()) return endBusy();
    selectCartes(*m_shown.front());
    m_makeButton->setTouchScaleEnable(true);
    m_makeHolder->run(scaleTo(kButtonSeconds, 1));
    if (guide == Guide::None) endBusy();
    if (guide == Guide::First) showGuide_1();
    if (guide == Guide::Second) showGuide_2();
}

// An order whose time is over leaves under cover, so that nothing is made from a card that has gone.
void PopupLayerActCookingMain::updateOrderTimers() {
    // Goes from back to front because erasing a card moves up the ones behind it, which have been
    // dealt with already.
    for (size_t position = m_shown.size(); position-- > 0;) {
        CartesInfo& card = *m_shown[position];
        if (!card.clockPlate->visible()) continue;
        const int left = cooking().getRemainTime(card.orderIndex);
        const bool started = left != StrDataCooking::kNotStarted;
        card.timeLabel->setString(
            Common::Time::NormalizeTimeString(started ? left : DataCooking.order_time_limit, "M"));
        // The clocks go on showing the time while the kitchen is busy, but starting a timer and
        // removing a card wait for a later call.
        if (m_busy) continue;
        if (!started) {
            cooking().remainTimeOrder(card.orderIndex);
        } else if (left < 1) {
            // Also makes the cards still to come in this loop skip their turn, so one card leaves
            // at a time. The settle() after refreshOrders ends it.
            beginBusy();
            std::erase(m_shown, &card);
            play(this, {card.hideOrder(0, cardPlace(kCards)), [this] { refreshOrders(false); }});
        }
    }
}

void PopupLayerActCookingMain::selectCartes(CartesInfo& chosen) {
    playSound(kSelectSound);
    m_selected = &chosen;
    for (CartesInfo* card : m_shown)
        card->highlight.shown(card == m_selected);
    const bool canMake = selectMaterials(chosen.order.pieces);
    if (std::exchange(m_canMake, canMake) != canMake)
        m_makeButton->changeNormalButtonFrame(canMake ? "common_btn_green_9.png" : "common_btn_gray_9.png");
}

bool PopupLayerActCookingMain::selectMaterials(const StrDataCooking::Materials& needs) {
    bool covered = true;
    // Uses &= rather than && so that select() runs for every material and updates its display,
    // even after one was found lacking.
    for (int i = 0; i < StrDataCooking::kMaterials; ++i)
        covered &= m_materials[i].select(DataCooking.chess_collected[i], needs[i]);
    return covered;
}

// ---- guides

void PopupLayerActCookingMain::showGuide_1() {
    const Vec2 centre = VisibleRect::center(), button = placeOnScreen(m_makeHolder);
    showGuide(this,
              {{rowRegion(m_cardRow.size, 1), m_cardRow.origin, "sorbelstore_guide_1", centre + Vec2{0, 240}},
               {rowRegion(m_materialRow.size, 0), m_materialRow.origin, "sorbelstore_guide_2",
                centre - Vec2{0, 400}},
               {region("common_btn_green_9.png").scale(0.7f).get(), button, "sorbelstore_guide_3",
                centre + Vec2{0, 500}, true, button - Vec2{0, 30}}},
              [this] {
                  // Without the stock for the first order, the guide ends here. Otherwise the dish
                  // is made, and the settle() after it finds the second guide pending.
                  if (!m_canMake) return endBusy();
                  m_pendingGuide = Guide::Second;
                  makeFood();
              });
}

void PopupLayerActCookingMain::showGuide_2() {
    // settle() has returned already if no card is shown, so there is a first one here.
    const Node* card = m_shown.front()->card;
    showGuide(this,
              {{region("cooking_carte.png").scale(1.04f, 1.02f).get(),
                card->toWorld(UiUtils::sizeToVec2(card->contentSize()) / 2), "sorbelstore_guide_4",
                VisibleRect::center() + Vec2{0, 240}}},
              [this] {
                  GameAnalyticsManager::getInstance()->gaCommonEvent(GA_CookingJoin);
                  endBusy();
              });
}
