#include "engine/widgets/edit_box.h"
#include "tests/ui/stage_test.h"
#include "ui/nodes/UIEdit.h"

using namespace ui;

namespace {

class LayoutTest : public StageTest {
protected:
    LayoutTest() {
        write("configui/shop", R"({"name": "shop", "data": [
            {"name": "b", "px": -40, "py": 0.25, "rw": 0.5, "rh": 99.5, "sx": 1.2, "sy": 0.8, "ax": 0, "ay": 1},
            {"name": "a", "px": 10, "py": 20, "rw": "wide", "sx": 1.2, "sy": 0.8}]})");
        panel = scene().group({400, 200});
    }

    Ui<Node> panel;
};

TEST_F(LayoutTest, entriesGoToTheMarkedNodesInTheirOrder) {
    for (int opening = 0; opening < 2; ++opening) {
        const auto first = panel.group().layout("a");
        const auto button = panel.button("any.png", nullptr).layout("b");
        const auto beyond = panel.group().at(7, 7).layout("c");
        applyLayout(panel, "shop");

        EXPECT_EQ(first->position(), (Vec2{160, 50}));
        EXPECT_EQ(first->anchor(), (Vec2{0, 1}));
        EXPECT_EQ(first->scaleY(), 0.8f);
        EXPECT_EQ(button->position(), (Vec2{10, 20}));
        EXPECT_EQ(button->scaleY(), 1.2f);
        EXPECT_EQ(beyond->position(), (Vec2{7, 7}));
        write("configui/shop", "not read again");
    }
}

TEST_F(LayoutTest, marksOfOtherScreensNeverTakeAnEntry) {
    panel.group().layout("of a screen without a group");
    applyLayout(panel, "");
    panel.group().layout("of a screen that is gone")->leaveParent();
    kit.frame();

    const auto own = panel.group().layout("b");
    applyLayout(panel, "shop");
    EXPECT_EQ(own->position(), (Vec2{160, 50}));
}

TEST_F(LayoutTest, theEditorWritesWhatWasDraggedAndTyped) {
    CUIEdit::enableUIEdit(true);
    CUIEdit::m_strUIConfigOutputPath = folder.path + "edited.json";
    const auto node = panel.group({100, 100}).layout("a");
    applyLayout(panel, "shop");
    EXPECT_EQ(node->position(), (Vec2{10, 20})) << "the editor matches by name";
    kit.run(0.3f);

    ASSERT_TRUE(kit.tap(kit.findText("Open")));
    kit.drag({10, 20}, {110, 70});
    ASSERT_TRUE(kit.tap(kit.find("RW:")));
    auto* box = static_cast<engine::EditBox*>(kit.find("RW:"));
    box->setString("100");
    engine::Input::enter();
    kit.frame();
    ASSERT_TRUE(kit.tap(kit.findText("Close")));

    CUIEdit::deleteEditableGroupByName("shop");
    CUIEdit::loadEditableGroupsDate(CUIEdit::m_strUIConfigOutputPath);
    ASSERT_TRUE(CUIEdit::getEditableGroupByName("shop"));
    const SEdtNode& entry = CUIEdit::getEditableGroupByName("shop")->entries.at(0);
    EXPECT_NEAR(entry.px, 110.0 / 400, 0.001);
    EXPECT_NEAR(entry.py, 70, 0.01);
}

TEST_F(LayoutTest, piecesOfAPanelMeetInItsMiddle) {
    addFrame("corner.png", 120, 80);
    const Node* stretched =
        UiUtils::createPiecePanel("corner.png", UiUtils::Corners, {400, 300}, {9, 9, 2, 2});
    EXPECT_EQ(stretched->child("Piece_LeftTop")->box(), Rect(0, 150, 200, 150));
    const auto* last = static_cast<Sprite*>(stretched->child("Piece_BottomRight"));
    EXPECT_EQ(last->box(), Rect(200, 0, 200, 150));
    EXPECT_TRUE(last->flippedX() && last->flippedY());

    const Node* natural = UiUtils::createPiecePanel("corner.png", UiUtils::TopBottom, {400, 300}, {});
    EXPECT_EQ(natural->contentSize(), (Size{120, 160}));
    EXPECT_EQ(UiUtils::checkPieceStyle(natural), UiUtils::TopBottom);
    EXPECT_EQ(UiUtils::createPiecePanel("corner.png", UiUtils::PieceStyle(4), {}, {}), nullptr);
}

} // namespace
