/*
 * Runs each gallery row as a test of its own: it opens on an empty scene, is drawn, is closed, and
 * must leave the scene exactly as it was.
 */
#include "gamedata/AppRecords.h"
#include "tests/gallery/gallery.h"
#include "tests/rig/screens/screen_test.h"

namespace gallery {

// GoogleTest finds this by the namespace of Row, so it has to stay in gallery.
void PrintTo(const Row& row, std::ostream* out) {
    *out << row.name;
}

namespace {

class GalleryTest : public ScreenTest, public testing::WithParamInterface<Row> {
protected:
    static bool onEmptyScene() { return scene()->name() == "EmptyScene"; }
};

TEST_P(GalleryTest, opensDrawsAndCloses) {
    const Row& row = GetParam();
    frameWidth = 135; // drawn in software, so small
    frameHeight = 240;
    start(row.setup);
    const std::string empty = dump();

    row.show(*this);
    ASSERT_NE(dump(), empty) << "nothing has opened";
    kit().picture();

    // A row's own way of closing comes first; going back is tried only while still on the empty
    // scene.
    if (row.close)
        row.close(*this);
    else if (onEmptyScene())
        back();
    run(3);
    if (!onEmptyScene()) toEmptyScene();

    EXPECT_EQ(dump(), empty);
    EXPECT_EQ(DataCommon.modalLayers, 0);
    EXPECT_TRUE(touchGetsThrough());
}

INSTANTIATE_TEST_SUITE_P(All, GalleryTest, testing::ValuesIn(rows()),
                         [](const auto& info) { return info.param.name; });

} // namespace
} // namespace gallery
