/*
 * Puts widgets on a plain coloured page, outside the popups that normally hold them, so that each
 * can be looked at by itself. Every function here except the toast's and the data-free helpers'
 * callers gets its background from page(), adds widgets at fixed places and, where something
 * moves, runs the game up to the moment worth a picture. As these pages are no popups, nearly all
 * rows pass noWayOut as their closing step.
 */
#include "tests/gallery/gallery.h"
#include "ui/awards/AwardRows.h"
#include "ui/awards/LayerAwardFloating.h"
#include "ui/factory/UIFactory.h"
#include "ui/nodes/UiTipsBanner.h"
#include "ui/notices/AutoRemoveTipsLayer.h"
#include "ui/notices/PopupLayerCommonHint.h"
#include "ui/widgets/LayerGoldInfo.h"
#include "ui/widgets/LayerGuidance.h"
#include "ui/widgets/RichLabel.h"
#include "ui/widgets/SpriteEx.h"
#include "ui/widgets/StreamLightLabel.h"
#include "ui/widgets/UIGradeProgress.h"
#include "ui/widgets/UiClock.h"
#include "ui/widgets/WbxLabel.h"
#include "ui/widgets/WbxSwitchButton.h"

using namespace ui;

namespace gallery {
namespace {

// Adds the colour layer first, so that whatever a caller adds later lies above it.
Ui<Node> page() {
    return Ui{Game::scene()}.add(make<engine::ColorLayer>(Color4B(120, 170, 215, 255)));
}

// Draws one group of awards for each look from firstPage to lastPage, both included, with every
// award type in each group.
void everyAward(int firstPage, int lastPage) {
    const auto sheet = page();
    for (int look = firstPage; look <= lastPage; ++look) {
        Awards awards;
        // Types from AwardType_EnergyTime on get 1.5, to show a fraction; type 1 gets 2500, to
        // show a long number; the rest get 3.
        for (int type = AwardType_Gold; type <= AwardType_UnlimitAddStep; ++type)
            awards.push_back({AwardTypeEnum(type), type >= AwardType_EnergyTime ? 1.5f
                                                   : type == 1                  ? 2500
                                                                                : 3});
        // Counted from firstPage, so each sheet begins at the top: the first look stands at 1870,
        // the second at 1710, the third at 1550.
        const auto rows = sheet.group().at(540, 1870 - (look - firstPage) * 160).scale(0.36f);
        awardRows(rows, AwardPageEnum(look), awards, {rowsOf(awards.size(), 10), {}, {290, 220}});
    }
}

void barsAndClocks(Game& game) {
    const auto sheet = page();
    sheet.add(LayerGoldInfo::create(1820));
    sheet.add(LayerSorbelCoinInfo::create(1680));
    // The time left is a constant, so the picture is the same in every run. 200000 seconds are 2
    // days, 7 hours, 33 minutes and 20 seconds, which is above the limit of 172800, or two days.
    timePlate(sheet, {.left = [] { return 200000; }, .daysFrom = 172800}).node.at(800, 1820);
    // 45296 seconds are 12:34:56, so each digit of the clock is a different one and a mix-up would
    // be seen.
    smallTimePlate(sheet, {.left = [] { return 45296; }}).node.at(800, 1680);

    const auto groove = sheet.slice("common_progress_bg.png", {40, 28, 16, 4}, {812, 60}).at(540, 1500);
    const auto bar =
        groove.add(UIGradeProgress::create("common_progress_bar.png", {20, 18, 4, 4}, 792)).at(10, 30);
    // The label is made without text and handed to the bar, which belongs to it from here on.
    bar->correlationTxt(groove.label(plain(""), kButtonText.sized(40)).centred());
    bar->setGrades({10, 20});
    bar->setProgress(1, 13);

    // Awards come as name=amount joined by plus signs. This string mixes a large amount, small
    // ones and a fraction.
    sheet.add(UIAwardHorizontal::create("Gold=25000+Energy=5+Goods_5=2+EnergyTime=2+Unlimit_Goods_3=0.5"))
        .at(540, 1300);
    sheet.add(UiUtils::getMyHead("head_fb.png", {160, 160})).at(150, 1050);
    // The place comes from the kind's own number, so kinds that follow each other stand 180 apart.
    for (const auto kind : {UiTipsBanner::Reborn, UiTipsBanner::CollectThrice})
        sheet.add(make<UiTipsBanner>(kind)).at(460 + 180 * int(kind), 1120);
    // These awards are on their way while the picture is taken, 0.6 seconds after they start.
    LayerAwardFloating::show({{{540, 450}, "Gold=50+Goods_1=1+Unlimit_Goods_2=1+EnergyTime=3"}});
    game.run(0.6);
}

void texts(Game& game) {
    constexpr TextStyle kWhite = kButtonText.sized(56);
    const auto sheet = page();
    // Only the colour differs in the middle cell; size and font stay the same, so the three should
    // read as one sentence.
    const std::vector<RichLabelCellInfo> cells{{"Win three levels in a row and get", kWhite},
                                               {"500 gold", kWhite.colored(0xFFD21FFF)},
                                               {"at once.", kWhite}};
    sheet.add(createRichLabel(800, cells, Align::Centre)).at(540, 1750);
    sheet
        .add(createRichText({800, 160},
                            {{.text = "Please read the "}, {.text = "terms of use", .color = 0xAA3100}}))
        .at(540, 1500);
    // The name is much longer than the 500 it is given, as a marquee with room to spare would show
    // little.
    sheet.add(createMarquee({500, 80}, 100, true, plain("A name that is far too long for its row"), kWhite))
        .at(290, 1320);
    sheet.add(createTextureFont("textureFont_type1_gold", "X2048", -6)).at(540, 1200);
    sheet.add(createStreamLightLabel("Sweet Pass", 110, 0xFFE839FF, 0x692B2BFF, 0xFFFFFFFF, 0.6f))
        .at(540, 1000);
    // The plain picture goes in first and the streaming light on the same spot after it, so that
    // the light is seen over the button.
    sheet.picture("common_btn_green_1.png").at(540, 760);
    sheet.add(createSreamLightImage("common_btn_green_1.png", "common_stream_lisht_1.png", 200, 5, 0.4f))
        .at(540, 760);
    // Gives the marquee and the lights time to move away from their starting places.
    game.run(2);
}

void guidance(Game& game) {
    const auto sheet = page();
    const auto button =
        sheet.button("common_btn_green_1.png", {}).title("claim_currency", kButtonText).at(540, 700);
    // The step points at the button by its address, so the button has to stay on the sheet while
    // the step is shown. The hand is placed 100 to the right of the button's middle and the hint
    // 400 above it.
    const LayerGuidance::GuidanceInfo step{.targets{button.get()},
                                           .hintText =
                                               "Win levels to earn points, then claim your reward here.",
                                           .hintPosition{540, 1100},
                                           .handPosition{640, 700}};
    // The layer is added to the scene before its first step starts; add hands it back for that
    // call.
    sheet.add(LayerGuidance::create({step}))->startStep(0);
    game.run(0.2);
}

void banner(Game& game) {
    auto* hint = PopupLayerCommonHint::create("win_levelcompleted", kTitle.sized(114));
    // The hint is put on the page first and only then told to come in.
    page().add(hint)->appearFromTop();
    game.run(1);
}

void fromData(Game& game) {
    constexpr char kDigits[] = "textureFont_type1_gold_";
    // Every property is a string, numbers such as "60" too, and its meaning depends on its place
    // in the list. Empty strings keep the places of pictures that are not given.
    const std::pair<WidgetType, Common::WidgetProperties> orders[] = {
        {WidgetType_Button, {"common_btn_green_1.png", "common_btn_gray_1.png", "common_btn_gray_1.png"}},
        {WidgetType_CheckBox, {"common_share_img_0.png", "", "common_share_img_1.png", "", ""}},
        {WidgetType_ImageView, {"common_jb.png"}},
        {WidgetType_Text, {"Made from three strings", Font_TTF_INSANIBU, "60"}},
        {WidgetType_LoadingBar, {"common_progress.png", "60"}},
        {WidgetType_Slider,
         {"common_progress.png", "common_coin_gold_2.png", "common_coin_gold_2.png", "", "30"}}};
    const auto sheet = page();
    float y = 2000;
    // y is lowered before it is used, so the six widgets stand at 1780, 1560, 1340, 1120, 900 and
    // 680, which leaves the space below for the switch and the numbers. The result of produceUI
    // lives only until the end of this statement, so the sheet must have taken the widget by then.
    for (const auto& [type, properties] : orders)
        sheet.add(Common::UIFactory::getInstance()->produceUI(type, properties).widget.get())
            .at(540, y -= 220);
    sheet.add(WbxSwitchButton::create("common_switch_on_btn.png", "common_switch_off_btn.png")).at(540, 450);
    sheet.add(WbxLabel::create(kDigits, 3)).at(200, 200)->setNumber(12345);
    sheet.add(WbxLabelPng::labelWithPngName(kDigits, WbxlabelPng_Centre)).at(740, 200)->setNum(678);
    game.run(0.1);
}

// The looks of awards are spread over two rows, as each takes 160 of the page's height. The toast
// is closed by waiting alone: 1.2 seconds more and it should have removed itself.
const Rows kRows{
    {"widgets_from_data", {}, fromData, noWayOut},
    {"widgets_awards_1",
     {},
     [](Game&) { everyAward(AwardPage_GoldShop, AwardPage_EndlessTreasure); },
     noWayOut},
    {"widgets_awards_2", {}, [](Game&) { everyAward(AwardPage_SorbelPass, AwardPage_Cell); }, noWayOut},
    {"widgets_bars", {}, barsAndClocks, noWayOut},
    {"widgets_texts", {}, texts, noWayOut},
    {"widgets_guidance", {}, guidance, noWayOut},
    {"widgets_banner", {}, banner, noWayOut},
    {"widgets_toast",
     {},
     [](Game& game) { AutoRemoveTipsLayer::show("The code has been copied."), game.run(0.5); },
     [](Game& game) { game.run(1.2); }},
};

} // namespace
} // namespace gallery
