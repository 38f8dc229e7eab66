#include "core/Screens.h"
#include "gamedata/AppRecords.h"
#include "tests/ui/stage_test.h"
#include "ui/popup/PopupLayerBase.h"
#include "ui/popup/PopupLayerManager.h"

using namespace ui;

namespace {

// Named after its number, with everything open to the test.
class Plain : public PopupLayerBase {
public:
    using PopupLayerBase::init;
    bool init(int number) {
        makeFrame(
            {.name = std::to_string(number), .panel = "panel.png", .closeName = "close", .closeAt{50, 50}});
        intoAnimate();
        return true;
    }
    void layerClose() override { closings += closeThen({}); }

    using PopupLayerBase::closeWithError, PopupLayerBase::openChild, PopupLayerBase::openGoldShop;
    static inline int closings = 0;
};

template <int number>
constexpr PopupRow row{PopupLayerEnum(number), []() -> PopupLayerBase* { return make<Plain>(number); }};
StrDataBase event;
constexpr PopupRow ofEvent{PopupLayerEnum(60), row<60>.make, "", &event};
constexpr PopupRow kTable[] = {row<5>, row<11>, row<12>, row<15>, row<45>, ofEvent};

class PopupTest : public StageTest {
protected:
    PopupTest() {
        manager.setTable(kTable);
        addFrame("panel.png", 800, 600);
        layer = scene().group();
    }

    void push(int number) { manager.push(PopupLayerEnum(number), layer, 4); }
    Plain* show(int number) {
        manager.show(PopupLayerEnum(number), layer, 4);
        kit.run(0.5f);
        return dynamic_cast<Plain*>(layer->child(std::to_string(number)));
    }
    // The popups once all has come to rest, hidden ones in brackets.
    std::string shown() {
        kit.run(1);
        std::string names;
        for (const Ptr<Node>& popup : layer->children())
            names += popup->visible() ? popup->name() + " " : "(" + popup->name() + ") ";
        return names;
    }
    static void back() { LayerOrderCtrl::getInstance()->sendMsg(KeyPressType_Back); }

    PopupLayerManager& manager = *PopupLayerManager::getInstance();
    Ui<Node> layer;
};

TEST_F(PopupTest, waitingPopupsComeOneAfterTheOtherTheLastFirst) {
    for (const int number : {12, 15, 45})
        push(number);
    show(5);
    for (const char* expected : {"45 ", "15 ", "12 ", ""}) {
        back();
        EXPECT_EQ(shown(), expected);
    }
    EXPECT_TRUE(manager.pop());
    EXPECT_EQ(DataCommon.modalLayers, 0);
}

TEST_F(PopupTest, ofAnEventThatHasGoneIsPassedOver) {
    for (const bool runs : {true, false}) {
        event.valid = runs;
        push(12);
        push(60);
        show(5);
        back();
        EXPECT_EQ(shown(), runs ? "60 " : "12 ");
        manager.clear();
        back();
        shown();
    }
    EXPECT_FALSE(show(60));
}

TEST_F(PopupTest, closesOnceAndNotWhileItMovesOrWaits) {
    int tapsBelow = 0;
    onTap(layer, [&] { ++tapsBelow; });
    manager.show(PopupLayerEnum(12), layer, 4);
    kit.run(0.3f);
    back();
    kit.tap(kit.find("close"));
    EXPECT_EQ(shown(), "12 ");

    auto* popup = static_cast<Plain*>(layer->child("12"));
    UiUtils::showWaitingLayer(true);
    back();
    popup->handleBackPress();
    UiUtils::hideWaitingLayer();
    kit.tap(Vec2{5, 5});
    EXPECT_EQ(shown(), "12 ");

    kit.tap(kit.find("close"));
    popup->layerClose();
    EXPECT_EQ(shown(), "");
    EXPECT_EQ(Plain::closings, 1);
    EXPECT_EQ(tapsBelow, 0);
}

TEST_F(PopupTest, mayCloseBeforeItHasEntered) {
    push(15);
    auto* popup = make<Plain>(12);
    popup->layerClose();
    layer.add(popup);
    EXPECT_EQ(shown(), "15 ");
}

TEST_F(PopupTest, comesBackToItsPlaceAfterAChildAlsoOneThatIsNotThere) {
    Plain* popup = show(12);
    popup->setPanelPos({300, 700});
    popup->openChild(PopupLayerEnum(15));
    EXPECT_EQ(shown(), "(12) 15 ");
    back();
    EXPECT_EQ(shown(), "12 ");
    EXPECT_LT(popup->getPanelPos().distance({300, 700}), 0.01);

    popup->openChild(PopupLayerEnum(19));
    EXPECT_EQ(shown(), "12 ");
    EXPECT_FALSE(touchesLocked(popup));
    EXPECT_EQ(manager.waitPopupNum(), 0);
}

TEST_F(PopupTest, aHiddenPopupThatLeavesTakesItsRecordAlong) {
    push(45);
    Plain* popup = show(12);
    popup->openChild(PopupLayerEnum(15));
    shown();
    popup->layerClose();
    EXPECT_EQ(shown(), "15 ");
    back();
    EXPECT_EQ(shown(), "45 ");
}

TEST_F(PopupTest, clearingRemovesHiddenPopupsWithoutShowingThoseBelow) {
    for (const auto drop : {&PopupLayerManager::removeTopLayer, &PopupLayerManager::clear}) {
        push(45);
        manager.pushWithHide({}, show(12), {});
        (manager.*drop)();
        EXPECT_EQ(shown(), "");
    }
    EXPECT_EQ(manager.waitPopupNum(), 0);
}

TEST_F(PopupTest, theGoldShopLeadsBackAndAnErrorLeadsNowhere) {
    show(11)->openGoldShop(PopupLayerEnum(11));
    EXPECT_EQ(shown(), "5 ");
    back();
    EXPECT_EQ(shown(), "11 ");

    static_cast<Plain*>(layer->child("11"))->closeWithError(ExceptionState_Data);
    EXPECT_EQ(shown(), "PopupLayerException ");
    push(45);
    back();
    EXPECT_EQ(shown(), "");
}

TEST_F(PopupTest, nothingOpensOnASceneThatIsGoingOrGone) {
    const Ptr<Node> held = layer.get();
    push(15);
    Plain* first = show(12);
    show(45);
    engine::Stage::replace(make<engine::Scene>());
    first->leaveParent();
    kit.frame();
    EXPECT_EQ(manager.waitPopupNum(), 1);
    manager.pop();
    EXPECT_FALSE(held->child("15"));
    EXPECT_EQ(DataCommon.modalLayers, 0);
}

TEST_F(PopupTest, hidesTheSideButtonsOfTheMapOnly) {
    struct : Screens {
        void setSideButtonsHidden(bool hidden) override { calls.push_back(hidden); }
        std::vector<bool> calls;
    } map;
    show(12)->leaveParent();
    scene().named("StageScene");
    show(12)->leaveParent();
    EXPECT_THAT(map.calls, ElementsAre(true, false));
}

TEST_F(PopupTest, itsPicturesLeaveWithIt) {
    writeSheet("popup_rate_#0");
    writePicture("board.webp");
    Plain* popup = show(45);
    popup->loadSheet("popup_rate_#0");
    Ui{popup}.picture("single/board.png");
    kit.run(0.1f);
    EXPECT_TRUE(engine::Frames::find("popup_rate_#0.png") && inCache("board.webp"));
    popup->layerClose();
    kit.run(1);
    EXPECT_FALSE(engine::Frames::find("popup_rate_#0.png") || inCache("popup_rate_#0.webp"));
    EXPECT_FALSE(inCache("board.webp"));
}

} // namespace
