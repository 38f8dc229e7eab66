/*
 * Builds and animates the repeated parts of the cooking kitchen: the order cards and the boxes of
 * materials. The kitchen screen decides when something happens, while each part keeps its own
 * pictures, places and state. A card is built once and then goes round: it takes an order, swings
 * into place, flips away and waits for the next. A material follows a state that select(),
 * dropInto() and takeBack() set, and update() turns that state and a bone of the skeleton into the
 * picture's place and scale.
 */
#include "events/race/screens/KitchenParts.h"

using namespace ui;

namespace {

constexpr uint32_t kInk = 0x9B3D23FF, kLackingInk = 0xF6623BFF;
constexpr TextStyle kCount{.font = Font_TTF_FZCY, .size = 44, .color = kInk};
constexpr int kDropSound = 103;

} // namespace

// ---- cards

void CartesInfo::build(Ui<Node> line, Call touched) {
    nail = line.picture("cooking_carte_nail.png").z(1);
    // The card is a child of the nail, drawn behind it and hung near its upper edge, so moving or
    // turning the nail carries the whole card along.
    card = nail.picture("cooking_carte.png").anchor(0.45f, 0.9f).z(-1);
    highlight = card.picture("cooking_carte_light.png").centred();
    card.touchArea(highlight->contentSize(), std::move(touched)).named("card").centred();
    food = card.picture("cooking_food_6.png").scale(kFoodScale).atShare(0.5f, 0.55f);
    checkMark = card.skeleton("spine_ui_cook_gou").atShare(0.5f, 0.4f).z(1);
    const auto price = card.picture("cooking_panel_priceBg.png").atShare(0.5f, 0.2f);
    coinIcon = price.picture("cooking_coin.png").scale(0.88f).atShare(0.1f, 0.5f);
    coinLabel = price.label(plain(0), kCount).named("coins").atShare(0.6f, 0.5f);
    clockPlate = card.picture("cooking_panel_clock.png").named("clock").atShare(0.5f, 0.82f);
    timeLabel = clockPlate.label(plain("00:00:00"), kCount.sized(42)).atShare(0.6f, 0.52f);
}

void CartesInfo::setCartesInfo(int index, int id) {
    const UserDataActivityCooking& cooking = *UserDataActivityCooking::getInstance();
    orderIndex = index;
    orderId = id;
    // at() throws for an unknown id, so the order must be in the event's record. The card keeps a
    // copy.
    order = DataCooking.orders.at(id);
    highlight.shown(false);
    setPicture(food, filled("cooking_food_%d.png", id));
    // Shown for a timer that is running or not started (-1), hidden for 0. The kitchen later reads
    // this visibility as "timed": for the countdown and for the bonus.
    clockPlate.shown(cooking.getRemainTime(index) != 0);
    coinLabel->setString(std::to_string(cooking.checkCoins(index, id)));
}

void CartesInfo::putAway(Vec2 waitingPlace) {
    orderIndex = orderId = slot = kNone;
    // Undoes the flip, which leaves the card with no width, and stops whatever still moves it.
    nail.at(waitingPlace).scale(1)->stopAll();
    checkMark.shown(false);
}

// The card leans by 10 degrees while it travels and rights itself from 0.5 s on, just as the move
// ends: 0.15, 0.35, 0.15 and 0.12 make 0.77 s in all.
void CartesInfo::swingTo(Vec2 place) {
    const auto tilt = [](float seconds, float degrees) { return ease(SineOut, rotateTo(seconds, degrees)); };
    nail.rotated(0)->run(together({ease(SineOut, moveTo(0.5f, place)),
                                   steps({tilt(0.15f, -10), 0.35, tilt(0.15f, 5), tilt(0.12f, 0)})}));
}

float CartesInfo::hideOrder(float delay, Vec2 waitingPlace) {
    // The order is forgotten at once, although the card is still seen until the flip is over;
    // callers must take what they need from it first.
    orderIndex = orderId = kNone;
    const auto puff = [this] {
        const auto cloud = Ui{nail->parent()}.skeleton("spine_ui_cook_menu_complete");
        perform(cloud.at(nail->position() - Vec2{0, 200}).z(10), "out");
        play(cloud, {1, removeSelf()});
    };
    // The first half of the flip narrows the card to nothing and the second half only waits, so
    // putAway() comes when the returned time is up.
    play(nail, {delay, puff, scaleTo(kFlipSeconds / 2, 0, 1), kFlipSeconds / 2,
                [this, waitingPlace] { putAway(waitingPlace); }});
    return delay + kFlipSeconds;
}

// ---- materials

void MaterialsInfo::build(Ui<Node> kitchen, int number, Vec2 place) {
    m_box =
        kitchen.picture("cooking_box_1.png").named(filled("box%d", number)).anchor(0.5f, 0).at(place).z(2);
    m_box.picture("cooking_box_2.png").anchor(0.5f, 1).atShare(0.5f, 1).z(-2);
    m_home = {m_box->contentSize().width / 2, 56};
    // Lies between the back of the box at -2 and the box itself, so it looks as if it were inside.
    // takeBack() puts it back at the same depth.
    m_material = m_box.picture(filled("cooking_material_%d.png", number)).anchor(0.5f, 0.1f).at(m_home).z(-1);
    m_highlight = m_material.picture(filled("cooking_material_%d_light.png", number)).centred().shown(false);
    m_flag = m_box.picture(filled("cooking_box_flag_%d.png", number)).atShare(0.5f, 0.48f);
    m_have = m_flag.label(plain("0/"), kCount).named("have").anchor(1, 0.5f);
    m_need = m_flag.label(plain(0), kCount).named("need").anchor(0, 0.5f);
    m_choose = m_box.skeleton("spine_ui_cook_choose");
    m_bone = m_choose->bone("control_thing");
}

// Picks the animation by the change of state. A needed material plays its own at each call, the
// others only when the state changes in a way listed here. With 2 in stock and 3 needed it returns
// false and the count turns to the lacking colour; a need of 0 is covered, kNoOrder is not.
bool MaterialsInfo::select(int collected, int need) {
    const State before = m_state;
    m_state = need == kNoOrder ? State::Idle : need > 0 ? State::Needed : State::NotNeeded;
    if (m_state == State::Needed)
        perform(m_choose, "second_select");
    else if (before == State::Needed)
        perform(m_choose, m_state == State::Idle ? "b_n" : "b_s");
    else if (m_state == State::NotNeeded && before != State::NotNeeded)
        perform(m_choose, "n_s");
    else if (m_state == State::Idle && before == State::NotNeeded)
        perform(m_choose, "s_n");

    showCounts(collected, need);
    m_have->setTextColor(UiUtils::int32ToColor4B(collected < need ? kLackingInk : kInk));
    return need != kNoOrder && collected >= need;
}

void MaterialsInfo::showCounts(int collected, int need) {
    m_have->setString(filled("%d/", collected));
    m_need->setString(need < 1 ? "-" : std::to_string(need));
    // Centres both labels as one text: on a flag 200 wide, with widths 60 and 30, they meet at 115
    // and reach from 55 to 145.
    const float pair = m_have->contentSize().width - m_need->contentSize().width;
    m_have.at((m_flag->contentSize().width + pair) / 2, 40);
    m_need.at(m_have->position() - Vec2{2, 0});
}

void MaterialsInfo::dropInto(Ui<Node> table, Vec2 place) {
    constexpr float kRiseSeconds = 0.15f, kFlightSeconds = 0.4f;
    constexpr Vec2 kRise{0, 100};
    // Worked out in the table's coordinates, since the picture changes its parent before it flies.
    const Vec2 start = table->toLocal(m_box->toWorld(m_home + kRise));
    const auto fly = [=, this] {
        const Vec2 top{(start.x + place.x) / 2, start.y + 200};
        moveTo(table, 1);
        // The box's scale no longer applies under the table, so the picture takes it over and
        // grows to 1 on the way.
        m_material.at(start).scale(m_box->scale());
        m_material->run(together({bezierTo(kFlightSeconds, top, top, place), scaleTo(kFlightSeconds, 1)}));
    };
    const auto fall = [this] {
        m_state = State::Falling;
        perform(m_choose, "falldown");
    };
    // Keeps update() from pulling the picture back into the box. From 0.55 s on it is Falling: the
    // bone then sets its scale but not its place.
    m_state = State::Flying;
    m_material->run(moveBy(kRiseSeconds, kRise));
    play(table, {kRiseSeconds, fly, kFlightSeconds, fall, 0.1, [] { playSound(kDropSound); }, 0.3,
                 [this] {
                     m_material.shown(false);
                     m_choose->setSetupPose();
                 }});
}

void MaterialsInfo::takeBack() {
    // Still visible means that it was not dropped, so there is nothing to bring back.
    if (m_material->visible()) return;
    moveTo(m_box, -1);
    play(m_material.at(m_home), {0.05, engine::act::show()});
    perform(m_choose, "n_in");
    m_state = State::Returning;
}

void MaterialsInfo::moveTo(Node* parent, int z) {
    // Holds the node while it has no parent, so that it isn't destroyed between the two.
    const Ptr<Node> material(m_material.get());
    material->leaveParent();
    parent->add(material.get(), z);
}

void MaterialsInfo::update() {
    m_highlight.shown(m_state == State::Needed);
    if (m_state == State::Flying || !m_bone) return;
    // While Returning, the bone also moves the picture, as an offset from its place in the box;
    // when idle, the scale is left alone.
    if (m_state != State::Idle) m_material.scale(m_bone->scaleX, m_bone->scaleY);
    if (m_state == State::Returning)
        m_material.at(m_home + m_bone->place);
    else if (m_state != State::Falling)
        m_material.at(m_home);
}
