// The look of the pass's main screen.

#include <algorithm>
#include <cmath>

#include "events/pass/screens/PopupLayerActSorbelPassMain.h"
#include "ui/nodes/Backdrop.h"
#include "ui/nodes/SwallowTouchLayer.h"
#include "ui/widgets/StreamLightLabel.h"

using namespace ui;
using namespace seasonpass;

namespace {

// The track reserves these heights above and below its rows, and the banner and the gold box are
// centred in them. Change them here only, or the two would overlap the rows.
constexpr float kBannerHeight = 200, kGoldBoxHeight = 588;
constexpr float kColumn = 270; // from the middle to the free and the gold awards
constexpr float kKeyBarWidth = 330, kBoxBarWidth = 630;
// White as a tint leaves the colours as they are, so a touch does not darken these areas.
constexpr Color3B kUntinted{255, 255, 255};
constexpr TextStyle kFigures = kCream.edged(kBrown, 4, -4);
constexpr TextStyle kBoxNote = kCream.sized(82).edged(0x2E316BFF, 2, -4);

Ui<Node> halves(const Parent& parent, Name picture, Size size, Rect capInsets) {
    return parent.piecePanel(picture, size, capInsets, UiUtils::LeftRight);
}

// The anchor is at the left end, so that a change of width moves only the right end. The width
// given here is provisional; fillBar sets the real one.
Ui<Node> makeBar(const Parent& parent, float height) {
    return parent.slice("common_progress_bar.png", {20, 18, 2, 2}, {kKeyBarWidth, height}).anchor(0, 0.5f);
}

// Below the width of its two round ends a bar is squeezed instead. With nothing to reach it is full.
void fillBar(Ui<Node> bar, float value, float most, float fullWidth) {
    // With a full width of 330, 15 of 30 gives 165 at scale 1. But 3 of 30 gives 33, less than the
    // ends need, so the bar stays 42 wide and is scaled to 33 / 42, about 0.79. At zero the scale
    // is 0 and nothing shows.
    constexpr float kEnds = 42;
    const float width = most > 0 ? std::clamp(value / most, 0.f, 1.f) * fullWidth : fullWidth;
    // The scale is written every time, so a bar that was squeezed returns to 1 once it is wide
    // enough.
    bar.sized({std::max(width, kEnds), bar->contentSize().height})->setScaleX(std::min(width / kEnds, 1.f));
}

std::string fraction(float value, int of) {
    return filled("%d/%d", std::llround(value), of);
}

} // namespace

// The panel comes first, since the other parts are hung on it. The header's lower edge is the line
// from which the key panel and the track are measured.
void PopupLayerActSorbelPassMain::initUI() {
    const Size screen = VisibleRect::getVisibleSize();
    const float notch = 0.8f * UiUtils::getNotchTopWithFactor(), top = screen.height - notch;
    // The header is 500 high and grows by 0.8 of what the screen has beyond 1920, up to 730 less
    // the notch. Without a notch, a screen of 2000 gives 564 and one of 2400 stops at 730. The
    // outer max keeps 500 even under a deep notch.
    const float headerBottom =
        top - std::max(500.f, std::min(500 + 0.8f * (screen.height - 1920), 730 - notch));
    makePanel(screen).named("panel").add(make<engine::ColorLayer>(Color4B(91, 69, 164, 255), screen));
    makeHeader(headerBottom, top);

    const auto keyPanel =
        m_panel.piecePanel("sorbelpass_activate_bg.png", {screen.width, 268}, {2, 130, 2, 8});
    keyPanel.anchor(0.5f, 1).at(screen.width / 2, headerBottom + 5).z(10);
    makeKeyArea(keyPanel);
    makePurchaseEntry(keyPanel);
    // The key panel reaches down to headerBottom - 263, so the track's top edge lies 43 units
    // behind it and no gap can open between them.
    makeItems({screen.width, headerBottom - 220});
}

void PopupLayerActSorbelPassMain::makeHeader(float bottom, float top) {
    const float width = m_panel->contentSize().width, middle = width / 2;
    const auto picture =
        m_panel.picture("single/sorbelpass_content_main.jpg").anchor(0.5f, 0).at(middle, bottom).z(1);
    picture.scale(backdropScale(picture));
    looping(m_panel, "spine_sorbelpass_xiangzi_4").at(middle, bottom - 436).z(1);
    const auto close = m_panel.group().scale(0.78f).at(width - 82, top - 82).z(10);
    close.button("common_res_close_btn.png", [this] { layerClose(); }).named("closeBtn");
    const auto help = m_panel.group().scale(0.6f).at(68, top - 68).z(10);
    help.button(kHelpButton, [this] { onClickBtnHelp(); }).named("helpBtn");

    const auto strip = halves(m_panel, "sorbelpass_title_1.png", {width, 35}, {2, 30, 2, 5});
    strip.anchor(0.5f, 0).at(middle, bottom).z(10);
    const auto plate =
        halves(strip, "sorbelpass_title_2.png", {595, 118}, {70, 80, 3, 8}).anchor(0.5f, 0).at(middle, 16);
    plate.label("Sorbelpass_002", kCream.sized(132).edged(kBrown, 5, -5)).fit(495, 0.5f).at(297.5f, 66);

    m_time = smallTimePlate(m_panel);
    // The plate is kept in m_time because its text changes later; the zeros only fill it until
    // then.
    m_time.node.at(middle, bottom + 2).z(20);
    UiUtils::updateLabel(m_time.label, plain("000:00:00"), kTimeText.sized(70));
}

// The whole area is one button that opens the same help as the round button above. Bar and texts
// start without real values, and setKeyProgress fills them in.
void PopupLayerActSorbelPassMain::makeKeyArea(Ui<Node> keyPanel) {
    m_keyButton = keyPanel.touchArea({530, 160}, [this] { onClickBtnHelp(); }).named("keyBtn");
    m_keyButton.at(keyPanel->contentSize().width / 2 - 280, 140)->setTouchDownColor(kUntinted);
    const auto area = m_keyButton.group({530, 160});
    halves(area, "sorbelpass_progress_bg_1.png", {380, 99}, {42, 45, 2, 9}).at(265, 80);
    area.picture("act_sorbelpass_icon.png").at(105, 100).z(5);
    m_keyBar = makeBar(area, 48).named("keyBar").at(100, 88).z(4);
    m_keyText = area.label(plain(""), kFigures.sized(92)).named("keyText").at(265, 88).z(5);
    m_levelBadge = area.picture("sorbelpass_point_1.png").at(460, 80).z(5);
    m_levelText = m_levelBadge.label(plain(""), kPale.sized(104).outlined(0x5A2496FF, 4));
    m_levelText.named("levelText").scale(0.5f).at(71, 80);
    // It shares its place with the level badge. setKeyProgress shows exactly one of the two.
    m_goldBadge = area.picture("common_shop_jinbi_04.png").named("goldBadge").scale(0.6f).at(460, 105).z(5);
    m_goldStepText =
        m_goldBadge.label(plain(""), kCream.sized(112).outlined(kBrown, 4)).scale(0.8f).at(150, 50);
    // Hidden until flashKey first shows and plays it, when the bar has run full.
    m_keyEffect = area.skeleton("spine_sorbelpass_jindutiao_tx").centred().shown(false).z(10);
}

// The button and the plate with the tick stand on the same spot, in line with the gold column, and
// setPurchased switches between them.
void PopupLayerActSorbelPassMain::makePurchaseEntry(Ui<Node> keyPanel) {
    const Vec2 place{keyPanel->contentSize().width / 2 + kColumn, 145};
    m_purchaseButton = keyPanel.button("sorbelpass_activate_1.png", [this] { onClickBtnPurchase(); });
    m_purchaseButton.title("Sorbelpass_005", kPale.sized(112).edged(0x3A7300FF, 5, -8), {166, 110});
    titleOf(m_purchaseButton.named("purchaseBtn").still().at(place)).fit(256, 0.5f);

    m_purchasedPanel = halves(keyPanel, "sorbelpass_activate_2.png", {332, 156}, {160, 150, 6, 6});
    m_purchasedPanel.named("purchasedPanel").at(place).picture(kTick).scale(0.3f).at(52, 108);
    m_purchasedPanel.label("Sorbelpass_002", {.size = 100, .color = 0x9E431AFF, .shadow{0xFDDC80FF, -5}})
        .fit(220, 0.5f)
        .at(196, 105);
}

// The order matters: the rows must be in the track before the banner, the gold box and the
// background are placed, as all three go by its inner size.
void PopupLayerActSorbelPassMain::makeItems(Size view) {
    const auto claim = [this](int index, bool isFree) { requestClaim(index, isFree); };
    m_track =
        m_panel.add(make<LoopListSorbelPassView>(view, kBannerHeight, kGoldBoxHeight, claim)).named("track");
    m_panel.add(SwallowTouchLayer::create(view)); // what has scrolled under the header takes no touches

    std::vector<LoopListSorbelPassData> rows(DataSorbelPass.levelAwards.size());
    // Each row carries only its position in the table. The award itself is looked up through that
    // index later, so the order here must stay that of levelAwards.
    for (size_t i = 0; i < rows.size(); ++i)
        rows[i].index = int(i);
    m_track->setData(std::move(rows));
    m_track->relevanceData();

    makeItemBrand();
    makeItemGoldBox();
    const float height = m_track->innerSize().height;
    // The pattern scrolls with the rows. Centred on the content and two views taller, it goes one
    // full view beyond either end: a view of 1200 with a content of 3000 is covered from -1200 to
    // 4200, so pulling past an end shows no bare ground.
    m_track
        .add(UiUtils::createRepeatImage("pot_sorbel.png", 0x5741A0FF, {view.width, 2 * view.height + height},
                                        1),
             -100)
        .at(view.width / 2, height / 2);
}

// The group sits in the middle of the space reserved at the top, so its children count from the
// centre: free at -kColumn, gold at +kColumn, above their awards.
void PopupLayerActSorbelPassMain::makeItemBrand() {
    constexpr char kGoldBanner[] = "sorbelpass_banner_2.png";
    const Size content = m_track->innerSize();
    const auto banner = m_track.group().at(content.width / 2, content.height - kBannerHeight / 2).z(1);
    banner.picture("sorbelpass_banner_1.png")
        .at(-kColumn, 0)
        .label("Sorbelpass_001", TextStyle{.size = 104, .color = 0x434193FF}.edged(0xD5D5FEFF, 4, -5))
        .fit(340, 0.5f)
        .at(181, 81);
    // A second way to the purchase. Once the pass is bought it stays visible as the column's
    // heading and is only disabled.
    m_bannerButton = banner.button(kGoldBanner, [this] { onClickBtnPurchase(); }).named("bannerBtn");
    m_bannerButton.title("Sorbelpass_002",
                         TextStyle{.size = 104, .color = 0x994520FF}.edged(0xFED982FF, 4, -5), {181, 81});
    titleOf(m_bannerButton.still().at(kColumn, 0)).fit(320, 0.5f);
    m_bannerButton.add(createSreamLightImage(kGoldBanner, "common_stream_lisht_1.png", 200, 5, 0.4f), 1)
        .centred();
}

// Fills the space reserved below the last row. Both rule texts are made here, and so is the
// progress plate; setPurchased and setBoxActivate decide later which of them show.
void PopupLayerActSorbelPassMain::makeItemGoldBox() {
    constexpr float kBoxScale = 0.45f;
    const auto item = m_track.touchArea({1080, kGoldBoxHeight}, [this] { onClickBtnGoldBox(); }).inList();
    item.named("goldBoxBtn").at(m_track->innerSize().width / 2, kGoldBoxHeight / 2).z(1);
    item->setTouchDownColor(kUntinted);
    item->setZoomScale(0.95f);

    const auto panel =
        halves(item, "sorbelpass_goldbox_bg.png", {892, 523}, {440, 260, 6, 3}).at(540, 280).z(-1);
    panel.label("Sorbelpass_034", TextStyle{.size = 128, .color = 0x994620FF}.edged(0xFFE874FF, 4, -5))
        .fit(450, 0.5f)
        .at(446, 475);
    // The box gets no position here. setBoxActivate has to run before it is seen, as refreshLayer
    // makes sure.
    m_goldBox = looping(panel, "spine_ui_battlepass_safebox", "brearh").scale(kBoxScale);
    // The glow is a child of the box and shrinks with it. Dividing by 0.45 cancels that, so it
    // appears at 0.8 of the panel's scale.
    glow(m_goldBox).atShare(0.48f, 0.48f).scale(0.8f / kBoxScale);

    std::string rule = translated("Sorbelpass_031");
    // The numbers are put into the translated text once, while the screen is built. The result is
    // passed as plain because it is no longer a key to translate.
    rule = UiUtils::replaceString(rule, "{0}", std::to_string(DataSorbelPass.levelScore));
    rule = UiUtils::replaceString(rule, "{1}", std::to_string(DataSorbelPass.levelGold));
    m_lockedText =
        panel.field("Sorbelpass_010", kBoxNote, {1050, 660}, 48, Align::Start).scale(0.5f).at(324, 238);
    m_unlockedText =
        panel.field(plain(rule), kBoxNote, {1070, 640}, 48, Align::Start).scale(0.5f).at(324, 270);

    // Bar, figures and coin are children of this plate, so hiding it hides them all. The full bar
    // runs from 8 to 638 within its 660.
    m_boxPlate = halves(panel, "sorbelpass_progress_bg_3.png", {660, 52}, {30, 25, 2, 2}).at(422, 80);
    m_boxBar = makeBar(m_boxPlate, 38).at(8, 27).z(1);
    m_boxText = m_boxPlate.label(plain(""), kFigures.sized(96)).named("boxText").scale(0.5f).at(380, 28).z(2);
    m_boxPlate.picture("common_jb.png").scale(0.4f).at(660, 35).z(3);
    m_lock = looping(panel, "spine_ui_treasure_lock").at(856, 54).z(10);
}

// ---- progress

int PopupLayerActSorbelPassMain::needed(int level) {
    // Points that lead on from the given level. The table covers 0 to levelCount - 1; anything
    // outside, such as the top level itself, costs levelScore, the price of one gold step. The
    // check also keeps the index inside the table.
    const StrDataSorbelPass& record = DataSorbelPass;
    return level >= 0 && level < record.levelCount() ? record.levelAwards[level].score : record.levelScore;
}

// Draws the progress the player has already been shown, not what he has reached, so that the
// replay can start from this picture. A shownLevel of -1 has no row yet and is drawn as an empty
// bar towards level 1.
void PopupLayerActSorbelPassMain::refreshLayer() {
    const StrDataSorbelPass& record = DataSorbelPass;
    if (record.shownLevel == -1)
        setKeyProgress(0, needed(1), 1);
    else
        setKeyProgress(float(record.shownScore), needed(record.shownLevel), record.shownLevel);
    setPurchased(record.purchased);
    m_lock.shown(!record.purchased);
    setBoxActivate(record.shownLevel == record.levelCount());
    setBoxProgress(float(record.shownGold));
}

// Swaps everything that depends on the purchase, except the lock on the gold box, which
// refreshLayer handles itself.
void PopupLayerActSorbelPassMain::setPurchased(bool purchased) {
    m_purchaseButton.shown(!purchased);
    m_purchasedPanel.shown(purchased);
    m_bannerButton->m_bEnable = !purchased;
    m_lockedText.shown(!purchased);
    m_unlockedText.shown(purchased);
}

void PopupLayerActSorbelPassMain::setKeyProgress(float value, int needed, int level) {
    const StrDataSorbelPass& record = DataSorbelPass;
    // A full bar alone is not the end: the gold must be at its maximum too. It is the real gold
    // that counts here, not the part shown so far.
    const bool completed = value >= float(needed) && record.gold == record.maxGold;
    m_keyText->setString(completed ? translated("completed")
                                   : fraction(std::min(value, float(needed)), needed));
    m_keyText.fit(200, 0.5f);
    fillBar(m_keyBar, value, float(needed), kKeyBarWidth);

    const bool atTheTop = level == record.levelCount();
    m_levelBadge.shown(!atTheTop);
    // The level can be -1 before the first start, and the badge then reads 0.
    m_levelText->setString(std::to_string(std::max(level, 0)));
    m_goldBadge.shown(atTheTop);
    m_goldStepText->setString(std::to_string(record.levelGold));
}

// Takes the value from the caller and not from the record, because the replay raises it frame by
// frame.
void PopupLayerActSorbelPassMain::setBoxProgress(float value) {
    m_boxText->setString(fraction(value, DataSorbelPass.maxGold));
    fillBar(m_boxBar, value, float(DataSorbelPass.maxGold), kBoxBarWidth);
}

// The box moves up by 45 to make room for its progress plate, which appears only once the last
// level has been shown as reached.
void PopupLayerActSorbelPassMain::setBoxActivate(bool on) {
    m_goldBox.at(720, on ? 275 : 230);
    m_boxPlate.shown(on);
}
