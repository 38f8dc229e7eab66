/*
 * Drives buttons, lists, pages, edit boxes, sliders and texts with simulated touches and typing,
 * then checks what their handlers report, where they stand and, for some, what they draw. The
 * fixture owns the kit and makes buttons and lists whose events land in one log, a digit for each
 * button event. Touches go in at scene points through the kit and come back as calls to those
 * handlers. Scroll views also report to the fixture as their delegate, which counts the moves and
 * can push the view elsewhere in the middle of one.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "apps/fonts.h"
#include "base/files.h"
#include "engine/layer.h"
#include "engine/testkit.h"
#include "engine/widgets/atlas_text.h"
#include "engine/widgets/bitmap_text.h"
#include "engine/widgets/check_box.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/page_view.h"
#include "engine/widgets/slider.h"
#include "engine/widgets/stack.h"
#include "engine/widgets/text_button.h"
#include "tests/base/folder.h"

using namespace engine;

namespace {

// In the log 0 is a press, 1 a move, 2 a release on the button and 3 a touch that ended any other
// way. The kit is declared last, so it is destroyed first, while the log and counters its widgets
// may write to still exist.
class Widgets : public testing::Test, protected ScrollViewDelegate {
protected:
    Widgets() { usePacksFonts(); }

    Button* button(Node* parent, Vec2 place, Size size = {100, 100}) {
        auto* made = make<Button>();
        made->setContentSize(size);
        made->setPosition(place);
        made->setHandler(
            [this](Button*, Button::Event event) { log += std::to_string(static_cast<int>(event)); });
        parent->add(made);
        return made;
    }
    // A list of rows, each with a button and a colour of its own, 400 x 600 at (100, 100).
    ScrollView* list(int rows) {
        auto* view = make<ScrollView>(Size{400, 600});
        view->setPosition(100, 100);
        view->setDelegate(this);
        kit.scene()->add(view);
        fill(view, rows);
        return view;
    }
    // Replaces all rows, the first at the top. The place is taken from innerSize(), not from the
    // number of rows, because the inner size never falls below the view's own: three rows in a
    // view 500 high still start at its top. A button covers the whole row, but not the gap of 10
    // between rows.
    void fill(ScrollView* view, int rows) {
        constexpr float kRow = 100;
        view->removeChildren();
        view->setInnerSize({400, kRow * static_cast<float>(rows)});
        for (int i = 0; i < rows; ++i) {
            const auto shade = static_cast<uint8_t>(255 - 10 * i);
            auto* row = make<ColorLayer>(Color4B(shade, 100, 0), Size{400, kRow - 10});
            row->setPosition(0, view->innerSize().height - kRow * static_cast<float>(i + 1));
            view->add(row);
            button(row, {200, 45}, {400, 90});
        }
    }
    // With clampTo set it moves the view from inside the view's own notice. That must not call
    // back here, or it would go on without end.
    void scrollViewDidScroll(ScrollView* view) override {
        ++moves;
        if (clampTo) view->setOffset(*clampTo);
    }
    std::string log;
    int moves = 0;
    std::optional<Vec2> clampTo;
    TestKit kit;
};

} // namespace

TEST_F(Widgets, AButtonTellsOfItsTouch) {
    Button* one = button(kit.scene(), {200, 200});
    kit.tap({200, 200});
    // The two moves give 1 twice, and letting go outside gives 3.
    kit.drag({200, 200}, {900, 900}, 2); // released outside
    EXPECT_EQ(log, "020113");
    log.clear();
    kit.down({200, 200}, 0);
    kit.down({210, 200}, 1); // swallowed without a word
    kit.up({210, 200}, 1);
    kit.up({200, 200}, 0);
    EXPECT_EQ(log, "02");

    log.clear();
    auto* cover = make<Node>();
    // The old button must go, as it stands in the same place and would answer the taps meant for
    // the new one.
    one->leaveParent();
    one = button(cover, {200, 200});
    kit.scene()->add(cover);
    cover->setVisible(false);
    // Three taps without an event: under a hidden parent, then disabled, then with touch switched
    // off.
    kit.tap({200, 200});
    cover->setVisible(true);
    one->setEnabled(false);
    kit.tap({200, 200});
    one->setEnabled(true);
    one->setTouchEnabled(false);
    kit.tap({200, 200});
    EXPECT_EQ(log, "");
    one->setTouchEnabled(true);
    one->setOpacity(0); // unseen, yet there
    kit.tap({200, 200});
    EXPECT_EQ(log, "02");
}

TEST_F(Widgets, AButtonMayRemoveItself) {
    Button* one = button(kit.scene(), {200, 200});
    // The button leaves its parent in the middle of its own handler, which then still uses what it
    // captured. The handler must outlive that call.
    one->setHandler([this](Button* sender, Button::Event event) {
        if (event == Button::Event::Released) sender->leaveParent();
        log += "x";
    });
    const Ptr<Button> held(one);
    kit.tap({200, 200});
    // It is out of the scene now, so this tap adds nothing: the two marks are the press and the
    // release of the first.
    kit.tap({200, 200});
    EXPECT_EQ(log, "xx");
    one->setTouchEnabled(false); // still whole
    one->setTouchEnabled(true);
    kit.scene()->add(one);
    kit.tap({200, 200});
    EXPECT_EQ(log, "xxxx") << "and of use again";
}

TEST_F(Widgets, ACheckBoxKeepsItsState) {
    auto* box = make<CheckBox>(Button::Pictures{}, nullptr);
    box->setContentSize({80, 80});
    box->setPosition(200, 200);
    box->setChangeHandler([this](CheckBox*, bool on) { log += on ? "on " : "off "; });
    kit.scene()->add(box);
    // Set by code, the state changes without a call to the handler, which is why the log starts
    // with "off".
    box->setChecked(true);
    kit.tap({200, 200});
    EXPECT_FALSE(box->checked());
    kit.tap({200, 200});
    EXPECT_EQ(log, "off on ");
}

TEST_F(Widgets, AListTellsTapsFromDrags) {
    ScrollView* view = list(20);
    EXPECT_EQ(view->innerSize(), Size(400, 2000));
    // The offset is where the bottom of the content stands in the view. With 2000 in a view of
    // 600, the top shows at 600 - 2000 = -1400 and the bottom at 0.
    EXPECT_EQ(view->offset(), Vec2(0, -1400)) << "lists open at the top";
    EXPECT_EQ(kit.pixel({110, 680}), Color4B(255, 100, 0));
    EXPECT_EQ(kit.pixel({110, 710}), Color4B(0, 0, 0)) << "the rest is cut off";

    kit.savePicture(inBuild("pictures/list.png"));

    kit.tap({300, 650});
    EXPECT_EQ(log, "02");
    kit.drag({300, 650}, {300, 660}, 2); // a slip
    EXPECT_EQ(log, "020112");
    EXPECT_EQ(view->offset(), Vec2(0, -1400));
    EXPECT_EQ(moves, 0);

    log.clear();
    // No glide, so the list stays exactly where the finger left it.
    view->setGlide(false);
    kit.drag({300, 350}, {300, 380}, 6);
    EXPECT_EQ(log, "01113") << "the list takes the touch over";
    // The finger goes up in steps of 5. Three of them still reach the button; the fourth, 20 from
    // the start, makes the list take over, which cancels the button's touch. The list follows from
    // there, so the last two steps move it by 10, in two moves.
    EXPECT_EQ(view->offset(), Vec2(0, -1390));
    EXPECT_EQ(moves, 2);

    log.clear();
    kit.tap({300, 720}); // a row that stands there, but out of sight
    EXPECT_EQ(log, "");
}

TEST_F(Widgets, ATapOnAMovingListOnlyStopsIt) {
    ScrollView* view = list(40);
    // True if the tap went through to a row as a press and a release.
    const auto taps = [&] {
        log.clear();
        kit.tap({300, 350});
        return log == "02";
    };
    kit.drag({300, 200}, {300, 500}, 5);
    kit.run(0.1f);
    // The touch stops the glide and is used up by that, so no button hears of it.
    EXPECT_FALSE(taps());
    const float stopped = view->offset().y;
    kit.run(0.5f);
    EXPECT_EQ(view->offset().y, stopped);
    EXPECT_TRUE(taps());

    view->scrollToPercent(50, 1);
    kit.run(0.3f);
    // A scroll started by code is treated like a glide: 0.3 s into a scroll of 1 s, the tap does
    // not reach the row.
    EXPECT_FALSE(taps());

    kit.down({300, 200}, 1);
    kit.move({300, 300}, 1);
    EXPECT_FALSE(taps()) << "another finger drags it";
    kit.up({300, 300}, 1);
    view->jumpToPercent(0);
    EXPECT_TRUE(taps());
}

TEST_F(Widgets, AListThatWasFlungToItsEndTakesTapsAsSoonAsItStands) {
    ScrollView* view = list(20);
    view->setBounce(false);
    view->setOffset({0, -100});
    // There is only 100 left to the end and the finger goes 400, so the list stands at its limit
    // while the fling still has speed. That unused speed must not make it count as moving.
    kit.drag({300, 200}, {300, 600}, 4);
    kit.run(0.2f);
    ASSERT_EQ(view->offset(), Vec2());
    log.clear();
    kit.tap({300, 350});
    EXPECT_EQ(log, "02");
}

TEST_F(Widgets, AListMayBeRemovedByTheDragThatMovesIt) {
    ScrollView* view = list(20);
    kit.frame(); // only the scene holds it now
    kit.down({300, 350});
    // Thirty at once is enough for the list to take the touch over, so the log goes from 0 to 3
    // without a 1. The listener is set after that and first hears of the next move.
    kit.move({300, 380});
    view->setListener([](ScrollView* moved, ScrollEvent) { moved->leaveParent(); });
    // Removing the view here gives up the last hold on it while it is still handling the drag. It
    // has to stay alive until that is done, and the release afterwards must find nothing.
    kit.move({300, 420});
    kit.up({300, 420});
    EXPECT_EQ(log, "03");
    EXPECT_TRUE(kit.scene()->children().empty());
}

TEST_F(Widgets, AListGlidesAndComesBack) {
    ScrollView* view = list(20);
    kit.drag({300, 200}, {300, 500}, 5);
    const float released = view->offset().y;
    kit.run(3);
    // It runs on for more than 100 after the release, yet does not come to rest beyond its end.
    EXPECT_GT(view->offset().y, released + 100);
    EXPECT_LE(view->offset().y, 0);
    const int before = moves;
    kit.run(0.5f);
    EXPECT_EQ(moves, before) << "and then it rests";

    view->jumpToPercent(0);
    kit.drag({300, 500}, {300, 200}, 5); // beyond the top
    EXPECT_LT(view->offset().y, -1400);
    kit.savePicture(inBuild("pictures/list-beyond-its-end.png"));
    kit.run(3);
    EXPECT_EQ(view->offset(), Vec2(0, -1400));

    view->setBounce(false);
    // Without bounce the same drag cannot pull it past the top even while the finger is down.
    kit.drag({300, 500}, {300, 200}, 5);
    EXPECT_EQ(view->offset(), Vec2(0, -1400));

    clampTo = Vec2{0, -700}; // code that holds the list is not told of its own move
    moves = 0;
    kit.down({300, 500});
    kit.move({300, 600});
    EXPECT_EQ(moves, 1);
    EXPECT_EQ(view->offset(), Vec2(0, -700));
    kit.up({300, 600});

    // A map that keeps its own limits by setting the place anew in each move still glides.
    clampTo = std::nullopt;
    view->setListener([](ScrollView* moved, ScrollEvent) { moved->setOffset(moved->offset()); });
    kit.drag({300, 600}, {300, 400}, 4);
    const float left = view->offset().y;
    kit.run(0.2f);
    EXPECT_LT(view->offset().y, left - 50);
    view->setOffset({0, 100}); // from outside it stops the glide
    kit.run(1);
    EXPECT_EQ(view->offset(), Vec2(0, 100));
}

TEST_F(Widgets, AListKeepsItsPlaceAndKnowsItsLimits) {
    ScrollView* view = list(20);
    view->setOffset({0, -1000}); // 400 from the top
    fill(view, 30);
    // A new inner height keeps the distance from the top: 3000 in a view of 600 has its top at
    // -2400, and 400 from there is -2000.
    EXPECT_EQ(view->offset(), Vec2(0, -2000));
    view->setContentSize({400, 500});
    // The view's own height counts in the same way: the top is now at 500 - 3000 = -2500, and 400
    // from it is -2100.
    EXPECT_EQ(view->offset(), Vec2(0, -2100));

    // Percentages run from the top: 0 is the top, 100 the bottom, where the offset is 0.
    for (const auto& [percent, y] : {std::pair{0.0f, -2500.0f}, {50, -1250}, {100, 0}}) {
        view->jumpToPercent(percent);
        EXPECT_EQ(view->offset(), Vec2(0, y));
    }
    std::string arrived;
    view->setListener([&](ScrollView*, ScrollEvent event) {
        if (event == ScrollEvent::Arrived) arrived += "!";
    });
    moves = 0;
    // The last argument switches easing off, so half the time is half the way: from 0 to -1250
    // after 0.25 s.
    view->scrollToPercent(0, 0.5f, false);
    kit.run(0.25f);
    EXPECT_NEAR(view->offset().y, -1250, 1);
    kit.run(0.25f);
    EXPECT_EQ(view->offset(), Vec2(0, -2500));
    EXPECT_EQ(arrived, "!");
    // One move for each frame: 0.5 s at sixty to the second.
    EXPECT_EQ(moves, 30);

    // Code may place it anywhere, until the next drag.
    view->setOffset({0, 300});
    kit.run(1);
    EXPECT_EQ(view->offset(), Vec2(0, 300));
    kit.drag({300, 200}, {300, 240}, 4);
    kit.run(2);
    // The view was 300 past its lower limit. A drag makes the limits count again, and it comes
    // back to the nearest one.
    EXPECT_EQ(view->offset(), Vec2(0, 0));

    fill(view, 3); // all of it fits
    EXPECT_EQ(view->innerSize(), Size(400, 500));
    view->setOffset({0, 40}); // where a screen likes to have its short list
    kit.drag({300, 200}, {300, 500});
    // There is nothing to scroll, so neither the drag nor the jump nor the scroll may disturb the
    // place that was set.
    view->jumpToPercent(0);
    view->scrollToPercent(100, 1);
    kit.run(1);
    EXPECT_EQ(view->offset(), Vec2(0, 40));
}

TEST_F(Widgets, PagesTurnBySwipeAndByCode) {
    auto* pages = make<PageView>(Size{400, 300});
    pages->setMargin(30);
    kit.scene()->add(pages);
    for (int i = 0; i < 3; ++i) {
        auto* page = make<Node>();
        page->setContentSize({400, 300});
        page->setAnchor({0.5f, 0.5f});
        pages->addPage(page);
        // Pages stand 430 apart, their width of 400 and the margin of 30, and are placed by their
        // centres.
        EXPECT_EQ(page->position(), Vec2(430.0f * static_cast<float>(i) + 200, 150));
    }
    pages->setListener([this](ScrollView*, ScrollEvent event) {
        if (static_cast<int>(event) == 12) log += "arrived ";
    });
    kit.drag({300, 100}, {100, 100});
    kit.run(0.5f);
    EXPECT_EQ(pages->currentPage(), 1);
    // The swipe covered 200, less than half of the 430 to the next page, and still turned it.
    EXPECT_EQ(pages->offset(), Vec2(-430, 0));
    EXPECT_EQ(log, "arrived ");
    pages->turnToPage(3); // there is none
    pages->turnToPage(2);
    kit.run(0.5f);
    EXPECT_EQ(pages->offset(), Vec2(-860, 0));
    pages->jumpToPage(0);
    EXPECT_EQ(pages->offset(), Vec2(0, 0));
    // The swipe and the turn report their arrival; the jump does not.
    EXPECT_EQ(log, "arrived arrived ");
}

TEST_F(Widgets, AnEditBoxTakesWhatIsTyped) {
    struct Listener : EditBoxDelegate {
        std::string log;
        void editBoxEditingDidBegin(EditBox*) override { log += "begin "; }
        void editBoxTextChanged(EditBox*, const std::string& text) override { log += text + " "; }
        void editBoxEditingDidEnd(EditBox*) override { log += "end "; }
        void editBoxReturn(EditBox*) override { log += "return "; }
    } listener;
    auto* box = make<EditBox>(Size{400, 80});
    box->setPosition(300, 300);
    box->setMaxLength(4);
    box->setDelegate(&listener);
    kit.scene()->add(box);
    // The box has not been tapped yet, so the typed text goes nowhere. Text set by code is not
    // reported to the delegate either.
    kit.type("lost");
    box->setString("a");
    EXPECT_EQ(listener.log, "");

    kit.tap({300, 300});
    // The line break is dropped and the rest arrives as one change. The limit of 4 counts
    // characters, not bytes: "aé日本" is 9 bytes long in UTF-8.
    kit.type("é\n日本");
    kit.savePicture(inBuild("pictures/edit-box.png"));
    kit.type("x"); // one too many
    // Takes away one whole character, though it is three bytes long.
    Input::erase();
    kit.frame();
    kit.tap({900, 900});
    EXPECT_EQ(listener.log, "begin aé日本 aé日 end return ");
    EXPECT_EQ(box->string(), "aé日");

    listener.log.clear();
    kit.tap({300, 300});
    // The enter key ends editing just as a tap elsewhere does, with "end" and then "return".
    Input::enter();
    kit.frame();
    kit.tap({300, 300});
    box->leaveParent(); // silently
    kit.type("y");
    EXPECT_EQ(listener.log, "begin end return begin ");
}

TEST_F(Widgets, TheEndOfALongTextStaysInViewWhileOneTypes) {
    auto* box = make<EditBox>(Size{400, 80});
    box->setPosition(300, 300);
    kit.scene()->add(box);
    kit.tap({300, 300});
    kit.type("a name that is much longer than its box is wide");
    kit.frame();
    const Node* text = kit.findText(box->string());
    // The text's right end, seen from the box. The text is wider than the box, so it has to be
    // shifted left until its end stands just inside the right edge.
    const float end = box->toLocal(text->toWorld({text->contentSize().width, 0})).x;
    EXPECT_GT(text->contentSize().width, 400);
    EXPECT_TRUE(end > 370 && end <= 400) << end;
}

TEST_F(Widgets, ATextCanBeTapped) {
    auto* text = make<TextButton>(make<Label>("terms of use", "", 40.0f),
                                  [this](TextButton* sender) { log += std::to_string(sender->tag()); });
    text->setTag(7);
    text->setPosition(300, 300);
    kit.scene()->add(text);
    // The button takes its size from its label; none was set here.
    EXPECT_GT(text->contentSize().width, 100);
    kit.tap({300, 300});
    text->setEnabled(false);
    kit.tap({300, 300});
    EXPECT_EQ(log, "7");
}

TEST_F(Widgets, ListsAndBoxesArrangeThemselves) {
    const auto block = [](float width, float height) {
        auto* made = make<Node>();
        made->setContentSize({width, height});
        made->setAnchor({0.5f, 0.5f});
        return made;
    };
    auto* list = make<ListView>(Size{200, 100}, 10.0f);
    kit.scene()->add(list);
    Node* first = block(200, 60);
    Node* second = block(100, 80);
    list->add(first);
    // The point is the block's upper left corner. The list is 100 high and stands at the origin,
    // so its top is at y = 100.
    EXPECT_EQ(first->toWorld({0, 60}), Vec2(0, 100)) << "a short list stands at the top";
    list->add(second);
    // 60 + 10 + 80 = 150. This is now more than the view's height, and the first block must stay
    // at the top.
    EXPECT_EQ(list->innerSize(), Size(200, 150));
    EXPECT_EQ(first->toWorld({0, 60}), Vec2(0, 100));
    // Below the first block and the gap: 100 - 60 - 10 = 30. The narrower block is set against the
    // left side.
    EXPECT_EQ(second->toWorld({0, 80}), Vec2(0, 30));

    auto* row = make<Box>(true, 5.0f);
    for (const float width : {10.0f, 20.0f, 30.0f})
        row->add(block(width, width));
    // Widths and gaps add up, 10 + 5 + 20 + 5 + 30 = 70, and the tallest child gives the height.
    // The last one starts at 70 - 30 = 40.
    EXPECT_EQ(row->contentSize(), Size(70, 30));
    EXPECT_EQ(row->children().back()->box(), Rect(40, 0, 30, 30));
}

TEST_F(Widgets, ASliderFollowsTheFinger) {
    auto* slider = make<Slider>();
    slider->setContentSize({200, 40});
    slider->setPosition(300, 300); // from 200 to 400
    slider->setHandler([this](Slider*, float percent) { log += std::to_string(std::lround(percent)) + " "; });
    kit.scene()->add(slider);
    slider->setPercent(10);
    kit.drag({250, 300}, {900, 300}, 1);
    // 250 is a quarter of the way from 200 to 400, and 900 is held at the end. The 10 set by code
    // is not reported.
    EXPECT_EQ(log, "25 100 ");
    EXPECT_EQ(slider->percent(), 100);
}

TEST_F(Widgets, ABitmapTextSetsLettersByItsFontFile) {
    const TestFolder folder;
    Files::addSearchPath(folder.path);
    const Color4B red(200, 0, 0), green(0, 200, 0), black(0, 0, 0);
    const Ptr<Image> letters = Image::create(40, 20, red);
    letters->fill(20, 0, 20, 20, green);
    Files::makeFolders(folder.path + "painted");
    ASSERT_TRUE(letters->savePng(folder.path + "painted/two letters.png"));
    // The page's file name has a blank in its quotes and is looked up beside the font file. Lines
    // end in CR LF, and the last has no ending at all.
    Files::write(folder.path + "painted/font.fnt",
                 "common lineHeight=30 base=24\r\npage id=0 file=\"two letters.png\"\r\nchars count=2\r\n"
                 "char id=65 x=0 y=0 width=20 height=20 xoffset=0 yoffset=0 xadvance=30 page=0\r\n"
                 "char id=233 x=20 y=0 width=20 height=20 xoffset=5 yoffset=10 xadvance=40 page=0\r\n"
                 "kerning first=65 second=233 amount=-10");
    auto* text = make<BitmapText>("AAAA", "painted/font.fnt");
    text->setString("Aé\n?é");
    text->setAnchor({0, 0});
    kit.scene()->add(text);
    // The first line is 30 - 10 + 40 = 60 wide with its kerning, and two lines of 30 make the
    // height.
    EXPECT_EQ(text->contentSize(), Size(60, 60));
    // In the first line A fills x 0 to 20, y 40 to 60. The é starts at 30 - 10 + 5 = 25 and hangs
    // 10 lower, y 30 to 50; without kerning it would start at 35 and (27, 33) would be black. In
    // the second line '?' is not in the font and takes no room, so é stands at x 5 to 25, y 0 to
    // 20.
    const std::pair<Vec2, Color4B> points[] = {{{10, 57}, red},   {{10, 35}, black}, {{27, 33}, green},
                                               {{35, 55}, black}, {{48, 40}, black}, {{8, 3}, green}};
    for (const auto& [point, colour] : points)
        EXPECT_EQ(kit.pixel(point), colour) << point.x << ", " << point.y;
}

TEST_F(Widgets, AnAtlasTextShowsLettersOfAPicture) {
    const TestFolder folder;
    Files::addSearchPath(folder.path);
    const Ptr<Image> letters = Image::create(40, 40); // '0' to '3' in two rows
    for (int i = 0; i < 4; ++i)
        letters->fill(i % 2 * 20, i / 2 * 20, 20, 20, Color4B(static_cast<uint8_t>(60 * (i + 1)), 0, 0));
    ASSERT_TRUE(letters->savePng(folder.path + "letters.png"));
    auto* text = make<AtlasText>("3x1", "letters.png", Size{20, 20}, '0');
    text->setAnchor({0, 0});
    kit.scene()->add(text);
    // 'x' lies past the four letters of the picture. It stays blank but keeps its width of 20, so
    // the '1' stands in the third place.
    EXPECT_EQ(text->contentSize(), Size(60, 20));
    // '3' is the fourth letter, 60 * 4 = 240; '1' is the second, 60 * 2 = 120.
    EXPECT_EQ(kit.pixel({10, 10}), Color4B(240, 0, 0));
    EXPECT_EQ(kit.pixel({30, 10}), Color4B(0, 0, 0));
    EXPECT_EQ(kit.pixel({50, 10}), Color4B(120, 0, 0));
}
