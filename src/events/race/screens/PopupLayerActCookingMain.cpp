/*
 * Builds the kitchen in layers, then keeps its clock, material boxes, food and bar running frame
 * by frame. init() makes the nodes first, lets reset() set the bar and mark the screen busy, and
 * has the orders dealt half a second later. showLevel() sets m_levelTarget and m_barTarget from
 * the event's data, and updateProgressBar() moves m_barShown towards the target at m_barSpeed.
 * Each frame begins with the clock, which closes the screen when the event is over and stops the
 * rest of that frame.
 */
#include "events/race/screens/PopupLayerActCookingMain.h"

#include <algorithm>

#include "base/settings.h"
#include "core/PopupLayerEnum.h"
#include "core/time/Time.h"
#include "events/EventTime.h"
#include "events/race/screens/EventScreens.h"
#include "ui/nodes/Backdrop.h"
#include "ui/widgets/Bar.h"

using namespace ui;

namespace {

// The key under which the guide is remembered as given; with another key, players who had it would
// get it again.
constexpr char kGuideKey[] = "PopupLayerActCookingMain_Guide";

// The left half of something as wide as the screen, hung by its upper right corner, and its mirror image.
Ui<Node> mirrored(const Parent& parent, Name picture) {
    const auto place = parent.group().anchor(1, 1);
    const auto half = place.picture(picture);
    // The group takes the unscaled size of one half, so its right edge is the middle of the
    // screen. initCounter() and initBar() rely on this when they centre things at
    // contentSize().width.
    place.sized(half->contentSize());
    half.anchor(1, 0).atShare(1, 0).scale(backdropScale(half, 2) / 2, 1);
    half.picture(picture).flippedX().anchor(0, 0).atShare(1, 0);
    return place;
}

} // namespace

bool PopupLayerActCookingMain::init() {
    makeFrame({.name = "PopupLayerActCookingMain", .sheet = "popup_cooking_#0"});
    initUI();
    reset();
    everyFrame(true);
    // Until this runs the room is busy, because reset() called beginBusy(). No material has been
    // used yet, so none is asked back.
    play(this, {0.5, [this] {
                    refreshOrders(false);
                    perform(m_cook.shown(true), "in", "breath");
                }});
    return true;
}

// ---- building

void PopupLayerActCookingMain::initUI() {
    const auto [w, h] = VisibleRect::getVisibleSize();
    // The z values of its children make the depth of the room: wall 1, cabinet 2, cook 3, eaves 4,
    // counter 5, table 6, buttons and clock 7, and the flying coins above them all.
    m_root = self().group({w, h}).anchor(0.5f, 0.5f).at(VisibleRect::center());
    initRoof();
    mirrored(m_root, "single/cooking_wall.png").at(VisibleRect::top()).z(1);
    m_root.picture("cooking_ornament.png").at(0.63f * w, 0.75f * h).z(1);

    const Vec2 cabinet{0.5f * w, 0.58f * h};
    mirrored(m_root, "single/cooking_cabinet.png").at(cabinet).z(2);
    // The last box stays at 0.88 of the width and the others go left from it. On a width of 1080
    // the step is 264, as 0.15 of it is only 162, which puts the boxes at about 422, 686 and 950.
    const float step = std::max(0.15f * w, 264.0f);
    for (int i = 0; i < StrDataCooking::kMaterials; ++i)
        m_materials[i].build(m_root, i + 1, {0.88f * w - step * float(2 - i), cabinet.y - 48});
    m_materialRow = {cabinet - Vec2{0, 70}, {w, 350}};
    m_cook = m_root.skeleton("spine_ui_cook_girl").at(0.15f * w, 0.57f * h).scale(0.3f).z(3).shown(false);

    initCounter(cabinet - Vec2{0, 280});
    initCartes();
    initCoins(10);
    // Hangs from m_line, so it can be made only after initCounter(). It takes the place of the
    // middle card and stays hidden until showLevel() finds no level left.
    constexpr TextStyle kThanks{.size = 48, .color = 0xFFFDE1FF, .outline{0xBB5237FF, 3}};
    m_completeText =
        m_line.field("sorbelstore_complete", kThanks, {700, 650}).at(cardPlace(1) - Vec2{0, 200}).z(3);
}

void PopupLayerActCookingMain::initRoof() {
    const float notch = topOffset();
    const auto eave = [notch](const Parent& parent) {
        return parent.piecePanel("single/cooking_eave.png", {720, 357 + notch}, {0, 80, 720, 50});
    };
    const float wide = VisibleRect::getVisibleSize().width / 1080;
    // The second eave is a child of this one and mirrored at its right edge, so it shares the
    // stretch. At a width of 1080 each is 720 wide, more than the 540 that its half of the screen
    // needs.
    const auto left = eave(m_root).anchor(1, 1).at(VisibleRect::top() + Vec2{0, 30}).scale(wide, 1).z(4);
    eave(left).anchor(1, 0).atShare(1, 0).scale(-1, 1);

    constexpr int kZ = 7;
    m_root.label("sorbelstore_title", {.size = 88, .outline{0xA32B01FF, 4}})
        .at(VisibleRect::top() - Vec2{0, notch + 55})
        .z(kZ);
    m_root.button("cooking_btn_close.png", [this] { layerClose(); })
        .named("closeBtn")
        .at(VisibleRect::rightTop() - Vec2{50, notch + 220})
        .z(kZ);
    m_root.button("cooking_btn_help.png", [this] { onClickBtnHelp(); })
        .named("helpBtn")
        .at(VisibleRect::leftTop() + Vec2{50, -notch - 220})
        .z(kZ);

    const auto clock = m_root.piecePanel("cooking_clock_bg.png", {350, 95}, {60, 45, 12, 5});
    clock.at(VisibleRect::top() - Vec2{0, notch + 180}).z(kZ);
    perform(clock.skeleton("spine_ui_pintu_clock").atShare(0.08f, 0.5f), "", "animation");
    m_timeLabel = clock.label(plain(""), {.font = Font_TTF_FZCY, .size = 56, .color = 0xFFFDE1FF});
    m_timeLabel.atShare(0.6f, 0.5f);
}

void PopupLayerActCookingMain::initCounter(Vec2 place) {
    const auto counter = mirrored(m_root, "single/cooking_barcounter.png").at(place).z(5);
    const Size half = counter->contentSize();
    m_line = counter.piecePanel("cooking_barcounter_line.png", m_root->contentSize(), {5, 20, 8, 1});
    // Its upper edge lies 2 units above the counter's lower one, and the negative z puts it behind
    // the counter, so the line seems to come out from under it.
    m_line.anchor(0.5f, 1).at(half.width, 2).z(-1);
    m_cardRow = {place - Vec2{0, half.height}, m_line->contentSize()};

    m_table = m_root.picture("single/cooking_table.png").anchor(0.5f, 0).at(place - Vec2{0, 156}).z(6);
    m_food = m_table.picture("cooking_food_6.png").z(1).shown(false);
    m_smoke = m_table.skeleton("spine_ui_cook_smoke").atShare(0.5f, 0.75f).z(2).shown(false);
    m_smokeBone = m_smoke->bone("control_hecheng");

    // At scale 0 the button can't be seen. The holder has a scale of its own, so that showing it
    // leaves the button's 0.7 alone.
    m_makeHolder = m_root.group().at(place - Vec2{0, 165}).z(7).scale(0);
    m_makeButton = m_makeHolder.button("common_btn_gray_9.png", [this] { onClickBtnMaking(); })
                       .title("sorbelstore_button", kButtonText.sized(90), {316, 88})
                       .named("makeBtn")
                       .scale(0.7f);
    initBar(counter);
}

void PopupLayerActCookingMain::initBar(Ui<Node> counter) {
    constexpr TextStyle kScore = TextStyle{.font = Font_TTF_FZCY, .size = 50}.edged(0xD93E1AFF, 2, -5);
    const auto plate = counter.piecePanel("cooking_progressbar_1.png", {820, 92}, {60, 45, 6, 2});
    plate.at(counter->contentSize().width, 50).z(1);
    const auto groove = plate.piecePanel("cooking_progressbar_2.png", {580, 44}, {30, 20, 2, 4}).centred();
    m_bar = addBar(groove, "cooking_progressbar_3.png").centred();
    m_barLabel = groove.label(plain(""), kScore).named("barLabel").centred().z(2);
    m_barCoin = groove.picture("cooking_coin.png").at(-30, 24).z(1);
    m_giftButton = groove.button("cooking_box_gift.png", [this] { onClickBtnGift(); }).still();
    m_giftButton.named("giftBtn").anchor(0.3f, 0.45f).atShare(1, 0.5f).z(1);
}

void PopupLayerActCookingMain::initCoins(int count) {
    for (int i = count; i > 0; --i) {
        // The first coin in m_coins gets the highest z, 17 of 10 coins, and the last gets 8, so
        // earlier coins cover later ones.
        const auto coin = m_root.picture("cooking_coin.png").z(7 + i).shown(false);
        coin.particles("home_par03.plist").atShare(0.5f, 0.6f).scale(0.5f);
        m_coins.push_back(coin);
    }
}

void PopupLayerActCookingMain::reset() {
    constexpr int kNoOrder = MaterialsInfo::kNoOrder;
    beginBusy();
    selectMaterials({kNoOrder, kNoOrder, kNoOrder});
    showLevel();
    // showLevel() leaves the bar of an unfinished level at 0 with no speed; this makes it open at
    // the score already reached. The call with 0 seconds then only draws it.
    m_barShown = float(m_barTarget);
    updateProgressBar(0);

    if (DataCooking.cur_level == 1 && DataCooking.score == 0 && !engine::Settings::getBool(kGuideKey)) {
        // Stored before the guide is shown, so a player who leaves at once isn't offered it again.
        engine::Settings::setBool(kGuideKey, true);
        m_pendingGuide = Guide::First;
    }
}

// After the last level its bar stays, full.
void PopupLayerActCookingMain::showLevel() {
    const StrDataCooking::LevelInfo* level = DataCooking.currentLevel();
    m_completeText.shown(!level);
    m_giftButton.shown(level);
    m_barSpeed = m_barShown = 0;
    if (level) {
        m_levelTarget = level->target_score;
        m_barTarget = DataCooking.score;
        return;
    }
    // Without any levels m_levelTarget keeps its old value, and updateProgressBar() copes with a
    // 0.
    if (!DataCooking.levels.empty()) m_levelTarget = DataCooking.levels.rbegin()->second.target_score;
    m_barShown = float(m_barTarget = m_levelTarget);
    for (int i = 0; i < StrDataCooking::kMaterials; ++i)
        m_materials[i].showCounts(DataCooking.chess_collected[i], MaterialsInfo::kNoOrder);
}

// ---- running

void PopupLayerActCookingMain::update(float dt) {
    // After layerClose() nothing more of the room may be moved in this frame.
    if (!updateTimeUI()) return;
    for (MaterialsInfo& material : m_materials)
        material.update();
    updateFood();
    updateProgressBar(dt);
}

bool PopupLayerActCookingMain::updateTimeUI() {
    // With 500 seconds left and a keep_ui of 300, the clock shows 200. With 250 left it says that
    // time is up, but the orders' timers go on and the screen stays until left reaches 0.
    const int left = secondsLeft(DataCooking.countdown), open = left - DataCooking.keep_ui;
    m_timeLabel->setString(open > 0 ? Common::Time::NormalizeTimeString(open, "H")
                                    : translated("sorbelstore_Time's_up"));
    m_timeLabel.fit(250);
    left > 0 ? updateOrderTimers() : layerClose();
    return left > 0;
}

void PopupLayerActCookingMain::updateProgressBar(float dt) {
    // The bar only grows and stops exactly at the target: from 40 at 60 coins a second, half a
    // second would give 70, but a target of 55 holds it at 55.
    if (m_barShown < float(m_barTarget))
        m_barShown = std::min(m_barShown + m_barSpeed * dt, float(m_barTarget));
    // The cast drops fractions, so a coin is counted only once it is full.
    m_barLabel->setString(filled("%d/%d", int(m_barShown), m_levelTarget));
    m_bar->setPercent(m_levelTarget > 0 ? 100 * m_barShown / float(m_levelTarget) : 0);
}

void PopupLayerActCookingMain::onClickBtnGift() {
    if (DataCooking.currentLevel())
        previewGift(placeOnScreen(m_giftButton) + Vec2{30, 0}, 90, cooking().getLevelAward());
}

void PopupLayerActCookingMain::onClickBtnHelp() {
    showHelp(this, PopupLayerEnum_ActCookingHelp);
}

void PopupLayerActCookingMain::beginBusy() {
    m_busy = true;
    beginWait(this, kNoSpinner);
}

void PopupLayerActCookingMain::endBusy() {
    m_busy = false;
    endWait(this);
}

POPUP_MAKER(PopupLayerActCookingMain)
