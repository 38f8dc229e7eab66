#include "engine/clip.h"

#include <algorithm>

#include "engine/layer.h"
#include "engine/sprite.h"
#include "tests/engine/gallery.h"

namespace engine {
namespace {

class Masks : public Gallery {
protected:
    static Node* placed(Node* node, float x, float y, float degrees = 0) {
        node->setPosition(x, y);
        node->setRotation(degrees);
        return node;
    }
    static Node* block(float width, float height, Color4B colour, float x, float y) {
        return placed(make<Sprite>(plain(int(width), int(height), colour)), x, y);
    }
};

// A picture of a disc: clear corners, a soft edge.
Texture2D* disc(int side) {
    Ptr<Image> image = Image::create(side, side);
    const float radius = static_cast<float>(side) / 2;
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) {
            const float inside = radius - Vec2{x + 0.5f - radius, y + 0.5f - radius}.length();
            image->fill(x, y, 1, 1, {255, 255, 255, uint8_t(std::clamp(inside * 32, 0.0f, 255.0f))});
        }
    return make<Texture2D>(image.get());
}

// A dark cover over a bright ground, with two holes of a picture's shape; the second lies in a tree.
TEST_F(Masks, HolesInACoverFollowThePicture) {
    scene().add(make<ColorLayer>(Color4B{255, 0, 0}));
    Node* holes = make<Node>();
    Texture2D* shape = disc(80);
    holes->add(placed(make<Sprite>(shape), 100, 300));
    Node* turned = placed(make<Node>(), 300, 100, 45);
    turned->add(make<Sprite>(shape));
    Node* hidden = placed(make<Sprite>(shape), 300, 300);
    hidden->setVisible(false);
    holes->add(turned);
    holes->add(hidden);
    auto* cover = make<ClipNode>(holes);
    cover->setInverted(true);
    cover->setAlphaThreshold(0.5f);
    cover->add(make<ColorLayer>(Color4B{0, 0, 255}));
    scene().add(cover);

    const Ptr<Image> shown = picture("holes");
    for (const Vec2 centre : {Vec2{100, 300}, Vec2{300, 100}}) {
        EXPECT_EQ(at(*shown, centre.x, centre.y), kRed);
        EXPECT_EQ(at(*shown, centre.x + 32, centre.y), kRed);
        EXPECT_EQ(at(*shown, centre.x + 42, centre.y), kBlue);
        EXPECT_EQ(at(*shown, centre.x + 32, centre.y + 32), kBlue); // a clear corner of the picture
    }
    EXPECT_EQ(at(*shown, 300, 300), kBlue);

    cover->setAlphaThreshold(-1); // now the clear corners count too
    turned->setPosition(200, 200);
    const Ptr<Image> whole = picture("holes_whole");
    EXPECT_EQ(at(*whole, 136, 336), kRed);
    EXPECT_EQ(at(*whole, 300, 100), kBlue); // and the other has moved
    EXPECT_EQ(at(*whole, 200, 200), kRed);

    cover->setStencil(make<Node>()); // no hole at all
    EXPECT_EQ(at(*picture("no_hole"), 100, 300), kBlue);
    cover->setInverted(false);
    EXPECT_EQ(at(*picture("all_hole"), 100, 300), kRed);

    cover->setInverted(true); // a cover that fades or is lifted keeps its hole
    cover->setAlphaThreshold(0.5f);
    cover->setStencil(placed(make<Sprite>(shape), 100, 300));
    cover->setOpacity(100);
    cover->setGlobalZ(5);
    EXPECT_EQ(at(*picture("hole_of_a_faded_cover"), 100, 300), kRed);
}

// A picture seen through turned pieces, inside a scaled frame that cuts upright.
TEST_F(Masks, PiecesInsideAScaledFrame) {
    auto* frame = make<ClipRectangle>(Size{100, 100});
    frame->setPosition(100, 100);
    frame->setScale(2);
    Node* pieces = make<Node>();
    for (int i = 0; i < 17; ++i)
        pieces->add(placed(block(16, 16, {}, 0, 0), 10 + float(i % 4) * 30, 10 + float(i / 4) * 30, 45));
    auto* clip = make<ClipNode>(pieces);
    clip->add(block(400, 400, {0, 255, 0}, 50, 50));
    // A clip inside the clip: blue, only where a piece and the bar cross.
    auto* inner = make<ClipNode>(block(100, 8, {}, 50, 40));
    inner->add(block(400, 400, {0, 0, 255}, 50, 50));
    clip->add(inner);
    clip->add(block(4, 4, {255, 0, 0}, 10, 10)); // after the inner one, the outer clip holds again
    clip->add(block(4, 4, {255, 0, 0}, 25, 10));
    frame->add(clip);
    scene().add(frame);

    const Ptr<Image> shown = picture("pieces");
    const auto inside = [&](float x, float y) { return at(*shown, 100 + 2 * x, 100 + 2 * y); };
    EXPECT_EQ(inside(10, 10), kRed);
    EXPECT_EQ(inside(25, 10), kBlack);
    EXPECT_EQ(inside(10, 20), kGreen); // a turned square reaches 11.3 up and down
    EXPECT_EQ(inside(17, 17), kBlack);
    EXPECT_EQ(inside(40, 40), kBlue);
    EXPECT_EQ(inside(40, 46), kGreen);
    EXPECT_EQ(inside(55, 40), kBlack);
    EXPECT_EQ(inside(99, 10), kGreen);
    EXPECT_EQ(inside(101, 10), kBlack); // the piece goes on, the frame does not
    EXPECT_EQ(inside(10, 101), kBlack);

    frame->setRotation(30); // no longer upright
    const Ptr<Image> turned = picture("pieces_turned");
    const auto seen = [&](Vec2 point) {
        const Vec2 place = frame->toWorld(point);
        return at(*turned, place.x, place.y);
    };
    EXPECT_EQ(seen({99, 10}), kGreen);
    EXPECT_EQ(seen({101, 10}), kBlack);
}

} // namespace
} // namespace engine
