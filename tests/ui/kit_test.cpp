#include "base/clock.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "core/time/TimeRecover.h"
#include "gamedata/AppRecords.h"
#include "platform/DesktopJava.h"
#include "tests/ui/stage_test.h"
#include "ui/notices/GoldConsumeLayer.h"
#include "ui/notices/PopupLayerException.h"

using namespace ui;

namespace {

class KitTest : public StageTest {
protected:
    // "open" moves the lid by 100 in half a second, and tells of "light" on the way.
    Ui<Skeleton> box(Ui<Node> parent) {
        write("box_#0.atlas", "");
        write("box.json", R"({"bones": [{"name": "root"}, {"name": "lid", "parent": "root"}], "slots": [],
            "events": {"light": {}}, "animations": {
            "open": {"bones": {"lid": {"translate": [{"time": 0, "x": 0, "y": 0}, {"time": 0.5, "x": 100, "y": 0}]}},
                     "events": [{"time": 0.2, "name": "light"}]},
            "idle": {"bones": {"root": {"rotate": [{"time": 0, "angle": 0}, {"time": 1, "angle": 0}]}}}}})");
        return parent.skeleton("box");
    }
    Call note(const char* word) {
        return [=, this] { notes.push_back(word); };
    }
    static void back() { LayerOrderCtrl::getInstance()->sendMsg(KeyPressType_Back); }

    std::vector<std::string> notes;
};

TEST_F(KitTest, everyCueComesOnceAlsoWhenTheFileLacksIt) {
    const auto skeleton = box(scene());
    perform(skeleton, "open", "idle",
            {{"award", note("award")}, {"light", note("light")}, {"", note("end")}});
    kit.run(0.3f);
    EXPECT_THAT(notes, ElementsAre("light"));
    kit.run(3);
    EXPECT_THAT(std::exchange(notes, {}), ElementsAre("light", "award", "end"));
    EXPECT_EQ(skeleton->animation(), "idle");

    perform(skeleton, "open", "", {{"", note("gave way")}});
    kit.run(0.1f);
    perform(skeleton, "open", "", {{"", note("again")}});
    kit.run(0.3f);
    EXPECT_THAT(notes, IsEmpty());
    kit.run(0.3f);
    perform(skeleton, "unknown", "", {{"award", note("without animation")}});
    kit.run(0.1f);
    EXPECT_THAT(notes, ElementsAre("again", "without animation"));
}

TEST_F(KitTest, followersKeepToTheirBoneUnderAnyParent) {
    const auto skeleton = box(scene()).at(200, 300).scale(2);
    const auto inside = skeleton.group(), beside = scene().group(),
               elsewhere = scene().group().at(50, 0).group();
    for (Node* node : {inside, beside, elsewhere})
        follow(node, skeleton, "lid");
    perform(skeleton, "open");
    kit.run(0.6f);
    for (Node* node : {inside, beside, elsewhere})
        EXPECT_LT(node->toWorld({}).distance({400, 300}), 0.01);

    skeleton->leaveParent();
    kit.run(0.1f);
    EXPECT_EQ(beside->position(), (Vec2{400, 300}));
}

TEST_F(KitTest, aCountdownReadsTheClockAndTellsOfZeroOnce) {
    DesktopJava::install({});
    int id = 0;
    TimeRecover::getInstance()->start();
    TimeRecover::getInstance()->addRecover(id, 86400 + 10, 0);
    const auto label = scene().label(plain(""), kTimeText);
    const auto left = timeLeftOf(id, 10);
    countdown(label, {.left = left, .daysFrom = 86400, .atZero = note("zero")});
    EXPECT_EQ(label->string(), "01D:00H");
    kit.run(2.1f);
    EXPECT_THAT(label->string(), testing::StartsWith("23:59:5"));

    engine::Clock::pass(left() - 3);
    kit.runUntil([this] { return !notes.empty(); });
    EXPECT_EQ(left(), 0);
    kit.run(4);
    EXPECT_EQ(label->string(), "00:00:00");
    EXPECT_THAT(notes, ElementsAre("zero"));
}

TEST_F(KitTest, aListenerThatLeavesMakesNobodyMissTheMessage) {
    const auto first = scene().group();
    listen(first, "news", [=, this] {
        first->leaveParent();
        notes.push_back("first");
    });
    listen(scene().group(), "news", note("second"));
    listen(scene().group(), "other", note("other"));
    kit.frame();
    for (int i = 0; i < 2; ++i)
        dk::MessageCenter::getInstance()->postMessage("news");
    EXPECT_THAT(notes, ElementsAre("first", "second", "second"));
}

TEST_F(KitTest, aWaitBlocksAtOnceShowsLaterAndEndsWithItsLastOwner) {
    onTap(scene(), note("tap"));
    const auto first = scene().group(), second = scene().group();
    beginWait(first, kNoSpinner);
    beginWait(first, kNoSpinner);
    beginWait(second, 1);
    const Node* layer = kit.find("UiUtils_lyWaiting");
    kit.tap(Vec2{5, 5});
    EXPECT_FALSE(layer->visible());
    kit.run(1.1f);
    EXPECT_TRUE(layer->visible());

    endWait(first);
    endWait(first);
    kit.tap(Vec2{5, 5});
    EXPECT_THAT(notes, IsEmpty());
    second->leaveParent();
    kit.tap(Vec2{5, 5});
    EXPECT_THAT(notes, ElementsAre("tap"));
}

TEST_F(KitTest, theErrorPopupTellsThatItHasBeenReadHoweverItLeaves) {
    DataMultiLanguage["exception.tips.receive"].text = "Claimed before";
    listen(scene(), Msg_ExceptionConfirm, note("confirmed"));
    showError(scene(), ExceptionState_Receive);
    kit.run(0.5f);
    EXPECT_TRUE(kit.findText("Claimed before"));
    back();
    kit.run(0.5f);
    EXPECT_THAT(notes, ElementsAre("confirmed"));

    showError(scene(), ExceptionState(7));
    kit.run(0.5f);
    ASSERT_TRUE(kit.tap(kit.find("confirmBtn")));
    kit.run(0.5f);
    EXPECT_THAT(notes, ElementsAre("confirmed", "confirmed"));
    EXPECT_EQ(DataCommon.modalLayers, 0);
}

TEST_F(KitTest, theConsumeLayerStaysUntilItsOutcomeHasBeenSeen) {
    DataMultiLanguage["operate_result_connection_failed"].text = "No connection";
    const auto show = [this](ConsumeState state) {
        GoldConsumeLayer::showConsumeLayer(state);
        kit.run(0.5f);
        return DataCommon.modalLayers;
    };
    EXPECT_EQ(show(ConsumeState_Done), 0);
    show(ConsumeState_Waiting);
    back();
    EXPECT_EQ(show(ConsumeState_Waiting), 1);

    show(ConsumeState_ConnectionFailed);
    EXPECT_THAT(kit.texts(*kit.scene()), testing::Contains("No connection"));
    back();
    EXPECT_EQ(show(ConsumeState_Waiting), 1) << "the old notice took the new wait with it";
    EXPECT_THAT(kit.texts(*kit.scene()), IsEmpty());
    EXPECT_TRUE(std::ranges::any_of(kit.find("GoldConsumeLayer")->children(), [](const auto& child) {
        return dynamic_cast<Sprite*>(child.get()) && child->visible();
    })) << "no spinner";
    EXPECT_EQ(show(ConsumeState_Done), 0);

    show(ConsumeState_StoreUnavailable);
    ASSERT_TRUE(kit.tap(kit.find("confirmBtn")));
    kit.run(0.5f);
    EXPECT_EQ(DataCommon.modalLayers, 0);

    show(ConsumeState_Waiting);
    engine::Stage::replace(make<engine::Scene>());
    kit.run(0.1f);
    EXPECT_EQ(DataCommon.modalLayers, 0);
    EXPECT_EQ(show(ConsumeState_Waiting), 1);
}

} // namespace
