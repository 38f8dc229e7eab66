/*
 * Tests the widgets on the stage by what a player would see or touch: texts, positions, sizes,
 * frames and taps. Most tests build a widget, add it to the scene, let the kit run for a set time
 * and then look at the node tree. GradeBar adds a bar with two grades and a log of its callbacks,
 * and the Number types give the long list the smallest rows it can work with. Expected numbers
 * follow from the sizes of the frames and rows made here, so changing such a size means working
 * them out again.
 */
#include <ranges>

#include "base/http.h"
#include "base/log.h"
#include "tests/ui/stage_test.h"
#include "ui/awards/AwardRows.h"
#include "ui/awards/LayerAwardFloating.h"
#include "ui/factory/UIFactory.h"
#include "ui/factory/UIManger.h"
#include "ui/notices/AutoRemoveTipsLayer.h"
#include "ui/widgets/LayerGuidance.h"
#include "ui/widgets/LoopList.h"
#include "ui/widgets/RichLabel.h"
#include "ui/widgets/SpriteEx.h"
#include "ui/widgets/UIGradeProgress.h"
#include "ui/widgets/WbxLabel.h"
#include "ui/widgets/WbxSwitchButton.h"

using namespace ui;
using engine::TestKit;
using testing::Pair;

namespace {

class Widgets : public StageTest {};

// ---- awards

TEST_F(Widgets, AnAwardStringKeepsTheLastGoldAndAddsGoodsUp) {
    // The unknown Foo is skipped and reading goes on, but the empty count of Goods_1 ends it, so
    // Goods_2 is not counted.
    const AwardGroup group =
        UiAwardCommon::makeGoodsGroup("Gold=100+Goods_5=2+Foo=3+Gold=50+Goods_3=1+Goods_5=3+Unlimit_Goods_2="
                                      "0.5+EnergyTime=2+Goods_1=+Goods_2=1");
    EXPECT_EQ(group.gold, 50);
    EXPECT_EQ(group.energyTime, 2);
    // Goods_5 adds up to 2 + 3 = 5. Goods stand in the order in which they first appear, not
    // sorted by type.
    EXPECT_THAT(group.goods, ElementsAre(Pair(8, 5), Pair(5, 1))); // nothing after the empty count
    EXPECT_THAT(group.unlimitGoods, ElementsAre(Pair(14, 0.5f)));
}

TEST_F(Widgets, AnAwardSaysItsCountOrItsTimeAndAnUnknownOneNothing) {
    std::vector<std::string> said;
    for (Node* widget :
         awardRow(scene(), AwardPage_Preview,
                  awardsOf("Gold=9.9+Energy=3+EnergyTime=1.5+Unlimit_Goods_1=0.25+Goods_4=1e30"), {}, 0))
        said.push_back(TestKit::texts(*widget).at(0));
    // Gold loses its fraction. Times are in hours, and 0.25 is shown as 0.25 * 60 = 15 minutes. A
    // huge count stops at nine digits instead of overflowing.
    EXPECT_THAT(said, ElementsAre("9", "x3", "1.5H", "15M", "x999999999"));

    // An unknown award still gives a node on each of these pages, just an empty one; a page out of
    // range, as below, gives null.
    for (int page = 0; page <= AwardPage_Cell; ++page)
        EXPECT_THAT(UiAwardFactory::create(AwardPageEnum(page), "Goods_9", 1)->children(), IsEmpty()) << page;
    EXPECT_EQ(UiAwardFactory::create(AwardPageEnum(23), "Gold", 1), nullptr);
    EXPECT_THAT(TestKit::texts(*UiAwardFactory::create(AwardPage_CheckIn, "Gold", 1)), IsEmpty());
    EXPECT_THAT(TestKit::texts(*UiAwardFactory::create(AwardPage_GoldShop, "Unlimit_Goods_1", 2)), IsEmpty());
}

TEST_F(Widgets, ThePassAwardTurnsIntoAnotherWithoutNewNodes) {
    const auto award = scene().add(UiAwardPageSorbelPass::create(AwardType_UnlimitColor, 2));
    // Counted before the first refresh. Later awards must reuse these nodes, so parts that are not
    // needed, such as the hand, are hidden and not removed.
    const size_t nodes = award->children()[0]->children().size();
    award->refresh("Goods_9", 1);
    EXPECT_THAT(TestKit::texts(*award), IsEmpty());
    award->refresh("Goods_5", 4);
    EXPECT_THAT(TestKit::texts(*award), ElementsAre("x4"));
    EXPECT_FALSE(TestKit::find("hand")->visibleInTree());
    EXPECT_EQ(award->children()[0]->children().size(), nodes);
}

TEST_F(Widgets, FloatingAwardsAndToastsLetTouchesThroughAndGoByThemselves) {
    int taps = 0;
    onTap(scene().group(), [&] { ++taps; });
    EXPECT_FLOAT_EQ(LayerAwardFloating::show({{{500, 500}, "Gold=1+Energy=1+Goods_1=1+Goods_2=1"}}), 1.2f);
    AutoRemoveTipsLayer::show("Saved");
    // The four awards stand around (500, 500) as a row of three above a single one: the first is
    // 100 to the left and 25 up, the fourth is centred 25 below.
    EXPECT_EQ(TestKit::find("award0")->position(), Vec2(400, 525));
    EXPECT_EQ(TestKit::find("award3")->position(), Vec2(500, 475));
    kit.tap(Vec2{540, 960});
    EXPECT_EQ(taps, 1);
    // The toast is still there after 1.5 seconds and gone after 1.7; the awards are gone after
    // 2.0.
    kit.run(1.5f);
    EXPECT_TRUE(TestKit::find("AutoRemoveTipsLayer"));
    kit.run(0.2f);
    EXPECT_FALSE(TestKit::find("AutoRemoveTipsLayer"));
    kit.run(0.3f);
    EXPECT_FALSE(TestKit::find("LayerAwardFloating"));
}

// ---- the bar of grades

class GradeBar : public StageTest {
protected:
    GradeBar() {
        addFrame("bar.png", 40, 20);
        bar = scene().add(UIGradeProgress::create("bar.png", {10, 5, 20, 10}, 400));
        // text is set inside this call, so the label exists before the bar gets it.
        bar->correlationTxt(text = scene().label(plain(""), kBody));
        // Grade 0 takes 10 points and grade 1 takes 20.
        bar->setGrades({10, 20});
        bar->setUpGradeCallback([this](int grade) { heard += filled("up%d ", grade); });
        bar->setDownGradeCallback([this](int grade) { heard += filled("down%d ", grade); });
    }
    UIGradeProgress* bar;
    Label* text;
    std::string heard;
};

TEST_F(GradeBar, CarriesAndBorrowsBetweenGrades) {
    // Points beyond a grade carry over: 25 in grade 0 is 10 + 15, shown as 15/20 and 15 / 20 * 400
    // = 300 wide. Points below zero borrow from the grade before: -3 in grade 1 is 10 - 3 = 7 of
    // 10. What lies outside the grades stops at an empty first or a full last one.
    const std::tuple<int, int, const char*, float> cases[] = {
        {0, 25, "15/20", 300}, {5, 3, "20/20", 400}, {1, -3, "7/10", 280}, {1, -12, "0/10", 0},
        {-1, 4, "0/10", 0},    {1, 1, "1/20", 20},   {0, 30, "20/20", 400}};
    for (const auto& [grade, value, shown, width] : cases) {
        bar->setProgress(grade, value);
        EXPECT_EQ(text->string(), shown);
        EXPECT_NEAR(bar->box().size.width, width, 0.01) << shown;
    }
}

TEST_F(GradeBar, RunsToItsTargetsAndWaitsWhilePaused) {
    bar->setProgress(0, 9);
    EXPECT_TRUE(bar->updateProgress(1, 5, scene(), [this] { heard += "there "; }));
    EXPECT_FALSE(bar->addProgress(0));
    kit.run(1.1f);
    // The new grade is reached before the target is, so the up call comes first and the final
    // callback later.
    EXPECT_EQ(heard, "up0 ");
    kit.run(0.3f);
    EXPECT_EQ(heard, "up0 there ");

    // 12 less than 5 in grade 1 leaves 10 - 7 = 3 in grade 0. While the bar is paused, even
    // enforceTargets does not move it.
    bar->subProgress(12);
    bar->pauseAct();
    bar->enforceTargets();
    kit.run(1);
    EXPECT_EQ(text->string(), "5/20");
    bar->resumeAct(); // the catch-up was only put off
    EXPECT_EQ(text->string(), "3/10");
    // Up passes the grade that was left and down the one that was entered, so crossing the same
    // border gives 0 both ways.
    EXPECT_EQ(heard, "up0 there down0 ");
    EXPECT_TRUE(bar->isActionEnd());
}

TEST_F(GradeBar, JumpsToATargetThatLiesBehindIt) {
    bar->updateProgress(1, 2);
    bar->updateProgress(0, 4, scene(), [this] { heard += "never"; });
    kit.run(3);
    // The way back is a jump: it makes no down call and does not run the callback given with the
    // second target.
    EXPECT_EQ(text->string(), "4/10");
    EXPECT_EQ(heard, "up0 ");
}

// ---- the long list

struct NumberRow : LoopListBaseData {
    void calculateSize() override { size = {500, 100}; }
};
struct NumberItem : LoopListBaseItem {
    void initUI() override {}
    // 250 is the middle of the 500 wide list; the height comes from the row's data.
    void refreshUI() override { setPosition(250, m_data->centre); }
};
struct NumberList : LoopListBaseView {
    // The list holds pointers into rows, and resize may move them. So the old data is cleared
    // first, and the pointers are handed over once the rows have their final place.
    void fill(int count) {
        clearAll();
        rows.resize(count);
        relevanceData();
        initData();
    }
    // The index is taken from the size of m_datas, so it matches the row's place only when m_datas
    // starts empty.
    void relevanceData() override {
        for (NumberRow& row : rows) {
            row.index = int(m_datas.size());
            m_datas.push_back(&row);
        }
    }
    // The node becomes a child of the list and is also kept in m_items, where the list looks for
    // its items.
    LoopListBaseItem* addItem() override { return m_items.emplace_back(Ui{this}.add(make<NumberItem>())); }
    std::vector<NumberRow> rows;
};

TEST_F(Widgets, ALongListKeepsOneScreenOfNodes) {
    const auto list = scene().add(make<NumberList>(Size{500, 600}, 10, 30, 20));
    // Usable only for a row that has a node now, since getItem gives null for the others.
    const auto shownAt = [&](int index) { return list->getItem(index)->toWorld({}).y; };
    list->fill(100);
    // -1 and 100 lie outside the rows 0 to 99 and must do no harm. 20 comes last because the
    // checks below look at that place.
    for (const int index : {-1, 50, 100, 1, 20}) {
        list->jumpToIndex(index);
        kit.frame();
    }
    // Row 20 stands in the middle of the 600 high list, and row 50 has lost its node. With rows
    // 100 high, at most 7 can show at once, the outer two in part.
    EXPECT_NEAR(shownAt(20), 300, 0.1);
    EXPECT_EQ(list->getItem(50), nullptr);
    EXPECT_LE(list->children().size(), 7u);
    list->scrollToIndex(99, 0.5f);
    kit.run(0.6f);
    // The last row cannot come to the middle, since nothing follows it. Its centre stops at 75,
    // which leaves 25 below its lower edge.
    EXPECT_NEAR(shownAt(99), 75, 0.1);

    list->jumpToIndex(0);
    kit.frame();
    // Two rows do not fill the list. Row 0 has its centre at 515, so 600 - 515 - 50 = 35 is left
    // above it.
    list->fill(2); // rows that had nodes come again, and hang from the top
    kit.frame();
    EXPECT_NEAR(shownAt(0), 515, 0.1);
}

// ---- pictures from the web

TEST_F(Widgets, AHeadIsDownloadedOnceAndAlwaysFillsItsSize) {
    using engine::HttpClient;
    addFrame("default.png", 220, 220);
    writePicture("web.png");
    // The part "good" also fits good2 and good3, so one script answers all three. The delay leaves
    // time to change or remove a sprite before its picture comes.
    HttpClient::script(
        {.urlPart = "good", .body = engine::Files::readText(folder.path + "web.png"), .delayFrames = 2});
    HttpClient::script({.urlPart = "broken", .body = "<html>"});
    const auto head = [&](const char* url) {
        return scene().add(SpriteEx::createWithUrl(url, {100, 80}, "default.png"));
    };
    const auto showsDefault = [](SpriteEx* sprite) {
        return sprite->frame() == engine::Frames::find("default.png");
    };

    SpriteEx *first = head("http://x/good"), *broken = head("http://x/broken"),
             *changed = head("http://x/good2");
    // Its reply finds the sprite gone from the scene, and the next one finds a sprite that has
    // been given another picture. Neither late reply may show.
    head("http://x/good3")->leaveParent();
    changed->updateWithDefaultImage("default.png");
    EXPECT_TRUE(showsDefault(first));
    kit.run(0.2f);
    EXPECT_FALSE(showsDefault(first));
    EXPECT_TRUE(showsDefault(broken));
    EXPECT_TRUE(showsDefault(changed));

    SpriteEx* second = head("http://x/good");
    EXPECT_FALSE(showsDefault(second));
    // Four addresses were asked for: good, broken, good2 and good3. The second sprite for good
    // shows the picture at once and sends nothing.
    EXPECT_EQ(HttpClient::sent().size(), 4u);
    first->updateWithDefaultImage("default.png");
    // One shows the 220 wide default and the other the 8 wide download, yet both are scaled to the
    // height of 80.
    for (const SpriteEx* sprite : {first, second})
        EXPECT_NEAR(sprite->box().size.height, 80, 0.01);
}

// ---- texts

TEST_F(Widgets, RichCellsAreJoinedAsTheLanguageDoesAndWrapBetweenWords) {
    const auto pieces = [](float width, std::string first, std::string second) {
        return TestKit::texts(*createRichLabel(width, {{first, kBody}, {second, kBody}}));
    };
    // The space between cells goes in front of the later one. The next line shows that a letter
    // outside ASCII gets it too, while Chinese at the end gets none.
    EXPECT_THAT(pieces(2000, "Get", "5 coins"), ElementsAre("Get", " 5 coins"));
    EXPECT_THAT(pieces(2000, "Un", "été"), ElementsAre("Un", " été"));
    const float twoWords = UiUtils::createLabel(plain("one one "), kBody)->contentSize().width;
    // Two words fit in a line, so five words make lines of 2, 2 and 1. Children run from the
    // bottom line up, and the short last line is pushed to the right.
    const Node* wrapped = createRichLabel(twoWords + 1, {{"one one one one one", kBody}}, Align::End);
    ASSERT_EQ(wrapped->children().size(), 3u);
    EXPECT_GT(wrapped->children()[0]->position().x, twoWords / 2); // the last line
    UiUtils::CurLanguage = UiUtils::ZH_CN;
    EXPECT_THAT(pieces(2000, "获得", "5个"), ElementsAre("获得", "5个"));
}

TEST_F(Widgets, RichLinesEndWhereAReaderExpectsIt) {
    // A line may not begin with closing marks such as ！ or 。 nor end with an opening quote, so a
    // neighbour moves along. In the second case four signs fit, but ！ would then start the next
    // line, so 同 goes down with it. The long mark ー takes テ down in the same way. A number such as
    // 1,000 stays whole, and Thai breaks between words though it has no spaces there.
    const struct {
        int language;
        std::vector<const char*> cells;
        const char* fits; // the lines have room for it
        std::vector<std::string> lines;
    } cases[] = {
        {UiUtils::EN, {"Win", "3 levels", "at once!"}, "Win 3 levels", {"Win 3 levels ", "at once!"}},
        {UiUtils::ZH_CN, {"三个相同", "！继续"}, "三个相同", {"三个相", "同！继续"}},
        {UiUtils::ZH_CN, {"请输入“", "删除", "”，好"}, "请输入“", {"请输入", "“删", "除”，好"}},
        {UiUtils::TW, {"只剩", "1,000", "步。"}, "只剩1,000步", {"只剩1,000", "步。"}},
        {UiUtils::JP, {"あと", "3", "ステージ！"}, "あと3ステ", {"あと3ス", "テージ！"}},
        {UiUtils::TH, {"ฉันนำอยู่แค่", "8", "ด่านเอง"}, "ฉันนำอยู่แค่ 8 ด่านเอง", {"ฉันนำอยู่แค่ 8 ด่านเอง"}},
        {UiUtils::TH, {"ยินดีต้อนรับ"}, "ยินดีต้อนรั", {"ยินดี", "ต้อนรับ"}},
    };
    for (const auto& [language, cells, fits, expected] : cases) {
        UiUtils::CurLanguage = language;
        std::vector<RichLabelCellInfo> styled;
        for (const char* cell : cells)
            styled.push_back({cell, kBody});
        // The small extra width keeps rounding from pushing out the last sign that should fit.
        const float width = UiUtils::createLabel(plain(fits), kBody)->contentSize().width + 0.1f;
        const Node* label = createRichLabel(width, styled);
        std::vector<std::string> lines;
        // Reversed, because the bottom line is the first child.
        for (const auto& line : std::views::reverse(label->children())) {
            lines.emplace_back();
            for (const std::string& text : TestKit::texts(*line))
                lines.back() += text;
        }
        EXPECT_EQ(lines, expected);
    }
}

TEST_F(Widgets, TheCopiesOfAMarqueeKeepTheirDistance) {
    const auto strip = scene().add(createMarquee({500, 50}, 200, false, plain("Sweets"), kBody));
    // Copies follow each other at the text's width plus a gap of 50.
    const float step = strip->children()[0]->contentSize().width + 50;
    kit.run(20);
    std::vector<float> places;
    for (const auto& copy : strip->children())
        places.push_back(copy->position().x);
    // The copies change places as they run round, so they are sorted before neighbours are
    // compared.
    std::ranges::sort(places);
    EXPECT_LT(places.front(), 50);
    for (size_t i = 1; i < places.size(); ++i)
        EXPECT_NEAR(places[i] - places[i - 1], step, 6);
    // With true, a text that fits stays a single child and does not run.
    EXPECT_EQ(createMarquee({500, 50}, 200, true, plain("Sweets"), kBody)->children().size(), 1u);

    // The width is measured in the language under test, so share says how much of the text has
    // room: at 0.9 English runs, while German is still shrunk to fit.
    const auto runs = [](UiUtils::Language language, float share) {
        UiUtils::CurLanguage = language;
        const float width = UiUtils::createLabel(plain("Sweets"), kBody)->contentSize().width;
        return createMarquee({share * width, 50}, 200, true, plain("Sweets"), kBody)->children().size() > 1;
    };
    EXPECT_TRUE(runs(UiUtils::EN, 0.9f));
    EXPECT_FALSE(runs(UiUtils::DE, 0.9f)) << "a translation shrinks a little first";
    EXPECT_TRUE(runs(UiUtils::DE, 0.5f));
}

TEST_F(Widgets, WordsAndNumbersAreSpelledWithFrames) {
    for (const char* name : {"0", "1", "2", "x", "dot"})
        addFrame(filled("d_%s.png", name), 20, 30);
    const float width = engine::Frames::get("d_0.png")->size().width;
    // Capital X finds the frame of the small x. Two frames and one gap of 4 make the width; "x3"
    // below gives null, as there is no frame for 3.
    EXPECT_FLOAT_EQ(createTextureFont("d", "X2", 4)->contentSize().width, 2 * width + 4);
    EXPECT_EQ(createTextureFont("d", "x3", 4), nullptr);

    WbxLabel* label = WbxLabel::create("d_", 3);
    label->setNumber(12012);
    // There is no frame for a minus or a 5, yet the label must end up three digits wide, the count
    // given to create, with nothing left of the five digits before.
    label->setNumber(-5);
    EXPECT_FLOAT_EQ(label->contentSize().width, 3 * width);
    label->setString("1.2");
    EXPECT_EQ(static_cast<Sprite*>(label->children()[1].get())->frame(), engine::Frames::find("d_dot.png"));
    // A number that ends in its dot leaves the label empty, even though both signs have frames.
    label->setString("2.");
    EXPECT_THAT(label->children(), IsEmpty());

    for (const auto alignment : {WbxlabelPng_Left, WbxlabelPng_Centre, WbxlabelPng_Right}) {
        WbxLabelPng* number = WbxLabelPng::labelWithPngName("d_", alignment);
        number->setNum(1200);
        // Four digits put the first centre 3 widths before the last. So the first stands at 0,
        // -1.5 or -3 widths when the alignment counts 0, 1 or 2.
        EXPECT_FLOAT_EQ(number->children()[0]->position().x, -1.5f * width * int(alignment));
    }
}

// ---- touches

TEST_F(Widgets, GuidanceLetsOnlyItsTargetsBeTouchedAndPutsThemBack) {
    std::string heard;
    const auto note = [&](const char* what) { return [&heard, what] { heard += what; }; };
    WbxButton* target = scene().touchArea({200, 200}, note("target ")).at(200, 200);
    WbxButton* other = scene().touchArea({200, 200}, note("other ")).at(800, 200);
    // The second step takes its touch in this area, which lies away from both buttons, and not
    // before its delay of 1 second is over.
    const Rect area{500, 1500, 300, 300};
    const auto guide = scene().add(LayerGuidance::create(
        {{.targets{target}, .beginAction = note("begin ")},
         {.targets{target, other}, .endAction = note("end "), .touchRect = area, .touchDelay = 1}},
        note("finish ")));

    guide->startStep(0);
    kit.tap(other);
    kit.tap(target);
    guide->nextStep();
    // Too early, so it is ignored; the same point works after the delay. It is a corner of the
    // area, so the edge counts as inside.
    kit.tap(area.origin);
    kit.run(1.1f);
    EXPECT_EQ(heard, "begin target ");
    // Pressing down is enough to end the step: no release follows before the check.
    kit.down(area.origin);
    kit.run(0.1f);
    EXPECT_EQ(heard, "begin target end finish ");
    EXPECT_FALSE(TestKit::find("LayerGuidance"));
    // The target's drawing order must be back at 0 once the guide is gone.
    EXPECT_EQ(target->globalZ(), 0);
}

TEST_F(Widgets, ASwitchTurnsWhereverTheTouchEnds) {
    addFrame("on.png", 100, 50);
    const auto toggle = scene().add(WbxSwitchButton::create("on.png", "on.png")).at(500, 500);
    // A touch that starts elsewhere changes nothing, and the switch starts out on. The drag starts
    // on it and turns it although it ends far outside.
    kit.tap(Vec2{100, 100});
    EXPECT_TRUE(toggle->isOn());
    kit.drag({500, 500}, {900, 900});
    EXPECT_FALSE(toggle->isOn());
}

// ---- widgets from data

TEST_F(Widgets, ALayoutRecordGivesAPlacedWidgetThatCallsByName) {
    using namespace Common;
    addFrame("face.png", 100, 50);
    std::vector<std::string> released;
    const auto hear = [&](Ref* sender, WidgetTouchType type, void*) {
        if (type == WidgetTouchType::Released) released.push_back(static_cast<Node*>(sender)->name());
    };
    UICallbackManger::getInstance()->bindCallback({"tap", hear});
    // The name is already taken, so this empty function must not replace the first one; otherwise
    // the taps below would not be heard.
    UICallbackManger::getInstance()->bindCallback({"tap", {}});
    const auto produce = [](const char* name, WidgetType type, int count, float x) {
        // Places are shares of the parent: 0.25 and 0.75 of 1080 are 270 and 810, and half of 1920
        // is 960, the points tapped below.
        return UIFactory::getInstance()->produceUI({name,
                                                    type,
                                                    x,
                                                    0.5f,
                                                    count,
                                                    {"face.png", "face.png", "face.png"},
                                                    "tap",
                                                    1,
                                                    s_LayoutInfo::ShareOfParent});
    };
    const auto button = produce("button", WidgetType_Button, 3, 0.25f),
               image = produce("image", WidgetType_ImageView, 1, 0.75f);
    EXPECT_EQ(image.orderID, button.orderID + 1);
    scene().add(button.widget.get());
    scene().add(image.widget.get());
    kit.tap(Vec2{270, 960});
    kit.tap(Vec2{810, 960});
    EXPECT_THAT(released, ElementsAre("button", "image"));

    EXPECT_TRUE(produce("bare", WidgetType_Button, 2, 0).complete);
    // Checked before the next widget is made, since that one writes this line. A count of 4
    // exceeds the three pictures, but the widget is still complete.
    EXPECT_FALSE(engine::logHas("pick order error!"));
    EXPECT_TRUE(produce("bare", WidgetType_Button, 4, 0).complete);
    EXPECT_TRUE(engine::logHas("pick order error!"));
    EXPECT_FALSE(produce("none", WidgetType(15), 1, 0).complete);
}

TEST_F(Widgets, TheRegistryHoldsAWidgetUnderOneName) {
    Common::UIManger* registry = Common::UIManger::getInstance();
    const auto widget = scene().group().tagged(7);
    // The holders are counted before the registry adds its own hold, so the last check can tell
    // that it let go.
    const int holders = widget->refCount(), id = registry->regWidget(widget, "a");
    EXPECT_EQ(registry->regWidget(make<Node>(), "a"), -1);
    // The refused name above still used up a number, so this one is id + 2.
    EXPECT_EQ(registry->regWidget(make<Node>(), "b"), id + 2);
    EXPECT_EQ(registry->getWidget("a"), widget.get());
    registry->unregWidgetWithTag(7);
    EXPECT_EQ(registry->getWidget(id), nullptr);
    EXPECT_NE(registry->getWidget("b"), nullptr);
    EXPECT_EQ(widget->refCount(), holders);
    // The registry is shared by the whole program, so "b" would otherwise stay in it for later
    // tests.
    registry->clear();
}

} // namespace
