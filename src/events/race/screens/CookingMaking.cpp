// Making an order: materials into the pot, the dish onto the card, its coins onto the bar, the level's award.

#include <algorithm>

#include "events/race/screens/EventScreens.h"
#include "events/race/screens/PopupLayerActCookingMain.h"
#include "popups/awards/PopupLayerBoxAward.h"

using namespace ui;

namespace {

constexpr int kFirstCoinSound = 98, kServedSound = 101, kCookedSound = 105;
constexpr float kFlightSeconds = 0.4f; // of the dish, and of a coin

} // namespace

// A tap with too little in stock opens the help instead of cooking.
void PopupLayerActCookingMain::onClickBtnMaking() {
    if (m_busy || !m_selected) return;
    m_canMake ? makeFood() : onClickBtnHelp();
}

// Runs the whole making as one timeline: smoke at 0.85 s, the dish at 1.55, its flight at 2.75 and
// the end of the order at 3.35. The steps hold the card by reference; being busy keeps
// updateOrderTimers from taking it away in the meantime.
void PopupLayerActCookingMain::makeFood() {
    beginBusy();
    m_makeButton->setTouchScaleEnable(false);
    m_makeHolder->run(scaleTo(kButtonSeconds, 0));

    CartesInfo& card = *m_selected;
    dropMaterials(card.order.pieces);
    play(this,
         {0.85, [this] { perform(m_smoke.shown(true), "start"); }, 0.7, [this, &card] { showFood(card); },
          1.2, [this, &card] { serveFood(card); }, 0.6, [this, &card] { finishOrder(card); }});
}

void PopupLayerActCookingMain::dropMaterials(const StrDataCooking::Materials& needs) {
    const Size table = m_table->contentSize();
    // Counted first so that the row has places only for what is needed: pieces 2, 0, 1 make a row
    // of two, the first material at place 0 and the third at place 1.
    const size_t used = std::ranges::count_if(needs, [](int need) { return need > 0; });
    size_t dropped = 0;
    for (int i = 0; i < StrDataCooking::kMaterials; ++i)
        if (needs[i] > 0)
            m_materials[i].dropInto(m_table,
                                    {rowX(dropped++, used, 100, table.width / 2), 0.6f * table.height});
}

void PopupLayerActCookingMain::showFood(const CartesInfo& card) {
    setPicture(m_food.scale(1).shown(true), filled("cooking_food_%d.png", card.orderId));
    m_foodOnSmoke = true;
    updateFood();
    // completeOrder comes only later, so the pieces are taken off here for the display alone: 5 in
    // stock with 2 needed shows 3.
    for (int i = 0; i < StrDataCooking::kMaterials; ++i)
        m_materials[i].showCounts(DataCooking.chess_collected[i] - card.order.pieces[i],
                                  card.order.pieces[i]);
    perform(m_cook, "happy", "breath");
    playSound(kCookedSound);
}

void PopupLayerActCookingMain::updateFood() {
    if (!m_foodOnSmoke || !m_smokeBone) return;
    m_food.at(m_smoke->position() + Vec2{m_smokeBone->x, m_smokeBone->y});
    m_food.scale(m_smokeBone->scaleX, m_smokeBone->scaleY);
}

void PopupLayerActCookingMain::serveFood(const CartesInfo& card) {
    const Size table = m_table->contentSize();
    const Vec2 end = m_table->toLocal(placeOnScreen(card.food));
    const Vec2 top{(table.width / 2 + end.x) / 2, 0.88f * table.height + 200};
    // Must be off before the flight starts, or updateFood would set the dish back to the place and
    // scale of the smoke's bone.
    m_foodOnSmoke = false;
    play(m_food.scale(1), {together({bezierTo(kFlightSeconds, top, top, end),
                                     scaleTo(kFlightSeconds, CartesInfo::kFoodScale)}),
                           hide(), [&card] {
                               perform(card.checkMark.shown(true), "gou");
                               playSound(kServedSound);
                           }});
}

// Returns the seconds until the last coin lands. 40 coins fly as 4, the last leaves after 0.6 s
// and lands at 1.0. Even without a coin the result is 0.4, never zero, which the division in
// finishOrder relies on.
float PopupLayerActCookingMain::getCoins(const CartesInfo& card) {
    constexpr int kWorth = 10; // of one flying coin
    constexpr float kApart = 0.15f;
    const Vec2 start = placeOnScreen(card.coinIcon), end = placeOnScreen(m_barCoin);
    const float bend = std::min(start.x, end.x) - 100;
    const int count =
        std::min(cooking().checkCoins(card.orderIndex, card.orderId) / kWorth, int(m_coins.size()));
    // The sound climbs with every second coin: coins 0 and 1 play 98, 2 and 3 play 99, and from
    // coin 4 on it stays at 100.
    for (int i = 0; i < count; ++i)
        play(m_coins[i].at(start).shown(true),
             {kApart * float(i + 1),
              ease(SineInOut, bezierTo(kFlightSeconds, {bend, start.y}, {bend, end.y}, end)),
              [i] { playSound(kFirstCoinSound + std::min(i / 2, 2)); }, 1, hide()});
    return kApart * float(count) + kFlightSeconds;
}

// The bar takes the score from before the level's end, so that it stands full under the award.
void PopupLayerActCookingMain::finishOrder(CartesInfo& card) {
    const float flight = getCoins(card);
    // Read while the finished level is still the current one, before tryLevelUp.
    const std::string award = cooking().getLevelAward();
    m_barShown = float(m_barTarget);
    // A visible clock means a timed order whose card still hangs, and that earns the bonus. This
    // has to come before hideOrder, which clears the card's orderIndex.
    cooking().completeOrder(card.orderIndex, card.clockPlate->visible());
    // The score is captured now, before tryLevelUp can change it. The speed spreads the gain over
    // the coins' flight: 40 coins in 1.0 s move the bar by 40 a second.
    play(this, {0.2, [this, flight, score = DataCooking.score] {
                    m_barTarget = score;
                    m_barSpeed = (float(score) - m_barShown) / flight;
                }});

    const float gone = card.hideOrder(flight, cardPlace(kCards));
    std::erase(m_shown, &card);
    if (cooking().tryLevelUp())
        play(this, {gone + 0.2f, [this, award] { showLevelAward(award); }});
    else
        play(this, {gone, [this] { refreshOrders(true); }});
}

void PopupLayerActCookingMain::showLevelAward(const std::string& award) {
    constexpr int kBoxKind = 13, kAwardZ = 10000;
    const auto nextLevel = [this] {
        refreshOrders(true);
        showLevel();
        // refreshOrders has queued settle(), which ends this busy time once the new cards hang, or
        // hands it on to a guide.
        if (DataCooking.currentLevel()) beginBusy();
    };
    parent()->add(PopupLayerBoxAward::create(kBoxKind, award, "", nextLevel, this), kAwardZ);
    endWait(this);
}
