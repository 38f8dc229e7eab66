/*
 * Draws sprites, sheet frames, nine-slice panels and progress sprites into a scene and checks
 * single pixels of the result; frame animations are checked by the size of the frame shown. The
 * drawing tests place nodes with put(), set them up, take the whole scene with picture() and read
 * it at points worked out from a node's centre and size. Setting up must come before the picture
 * is taken. Scene points count y upwards while fill() counts rows from the top, so the upper half
 * of an image is found at the larger y.
 */
#include "engine/sprite.h"

#include <fstream>

#include "base/log.h"

#include "tests/engine/gallery.h"

namespace engine {
namespace {

// Red, green, blue and white quarters: upper left, upper right, lower left, lower right.
Ptr<Image> quarters(int side) {
    // Starts all white, so the lower right quarter needs no fill of its own. With side 40 each
    // quarter is 20 x 20; an odd side would leave the spare row and column white.
    const int half = side / 2;
    Ptr<Image> image = Image::create(side, side, {255, 255, 255});
    image->fill(0, 0, half, half, {255, 0, 0});
    image->fill(half, 0, half, half, {0, 255, 0});
    image->fill(0, half, half, half, {0, 0, 255});
    return image;
}

class Sprites : public Gallery {
protected:
    // Hands back the sprite it was given, so a test can chain one more setting or keep the
    // pointer. What is set afterwards still counts, since nothing is drawn before the next frame
    // or picture.
    Sprite* put(Sprite* sprite, float x, float y) {
        sprite->setPosition(x, y);
        scene().add(sprite);
        return sprite;
    }
};

TEST_F(Sprites, ShowPicturesUprightFlippedTintedAndAdded) {
    Texture2D* texture = make<Texture2D>(quarters(40).get());
    put(make<Sprite>(texture), 50, 350);
    put(make<Sprite>(texture), 150, 350)->setFlippedX(true);
    put(make<Sprite>(texture), 250, 350)->setFlippedY(true);
    put(make<Sprite>(texture), 350, 350)->setRotation(90);
    Sprite* tinted = put(make<Sprite>(texture), 50, 250);
    tinted->setColor({0, 255, 255});
    tinted->setOpacity(128);
    put(make<Sprite>(plain(40, 40, {0, 255, 0})), 150, 250);
    put(make<Sprite>(plain(40, 40, {255, 0, 0})), 150, 250)->setBlend(Blend::Additive);
    put(make<Sprite>(), 250, 250); // an empty one draws nothing

    const Ptr<Image> shown = picture("sprites");
    // Reads upper left, upper right, lower left, lower right. A 40 x 40 sprite reaches 20 from its
    // centre, so 10 each way is the middle of a quarter, far from blurred edges.
    const auto corners = [&](float x, float y) {
        return std::vector{at(*shown, x - 10, y + 10), at(*shown, x + 10, y + 10), at(*shown, x - 10, y - 10),
                           at(*shown, x + 10, y - 10)};
    };
    EXPECT_EQ(corners(50, 350), (std::vector{kRed, kGreen, kBlue, kWhite}));
    EXPECT_EQ(corners(150, 350), (std::vector{kGreen, kRed, kWhite, kBlue}));
    EXPECT_EQ(corners(250, 350), (std::vector{kBlue, kWhite, kRed, kGreen}));
    // Turning by 90 goes clockwise: the lower left blue comes to the upper left and the upper left
    // red to the upper right.
    EXPECT_EQ(corners(350, 350), (std::vector{kBlue, kRed, kWhite, kGreen}));
    // The point lies in the white quarter. The tint leaves (0, 255, 255), and opacity 128 over
    // black brings 255 down to 128.
    EXPECT_EQ(at(*shown, 60, 240), (Color3B{0, 128, 128}));
    // Red added to the green sprite beneath gives yellow; ordinary blending would show plain red.
    EXPECT_EQ(at(*shown, 150, 250), (Color3B{255, 255, 0}));
    EXPECT_EQ(at(*shown, 250, 250), kBlack);
}

// One picture of 40 x 20 pixels, cut from 60 x 40, lies upright and turned in the same texture.
TEST_F(Sprites, SheetsKnowTurnedAndTrimmedFrames) {
    const std::string path = folder();
    Ptr<Image> sheet = Image::create(64, 64);
    sheet->fill(0, 0, 20, 20, {255, 0, 0}); // left half, then right half
    sheet->fill(20, 0, 20, 20, {0, 0, 255});
    // The turned frame fills 20 x 40 pixels of the sheet, from (40, 20) to (60, 60), though its
    // entry gives the size as it is when upright, 40 x 20.
    sheet->fill(40, 20, 20, 20, {255, 0, 0}); // turned clockwise: left is up
    sheet->fill(40, 40, 20, 20, {0, 0, 255});
    ASSERT_TRUE(sheet->savePng(path + "sheet.png"));
    // The stream is a temporary, so the file is written out and closed at the end of this
    // statement, before load() reads it. The two entries say the same things with different sets
    // of keys, and both spellings must be understood. The plist names no picture; sheet.png shares
    // its base name.
    std::ofstream(path + "sheet.plist") << R"(<plist version="1.0"><dict><key>frames</key><dict>
        <key>#up.png</key><dict><key>frame</key><string>{{0,0},{40,20}}</string>
          <key>rotated</key><false/><key>offset</key><string>{5,-5}</string>
          <key>sourceSize</key><string>{60,40}</string></dict>
        <key>100%.png</key><dict><key>textureRect</key><string>{{40,20},{40,20}}</string>
          <key>textureRotated</key><true/><key>spriteOffset</key><string>{5,-5}</string>
          <key>spriteSourceSize</key><string>{60,40}</string></dict>
        </dict></dict></plist>)";
    ASSERT_TRUE(Frames::load("sheet.plist"));
    put(Sprite::fromFrame("#up.png"), 100, 300);
    put(Sprite::fromFrame("100%.png"), 300, 300);
    Sprite* cut = Sprite::fromFrame("100%.png");
    // Takes 30 of the 40 pixels along the picture's own width: 20 red and then 10 blue. Were the
    // turn forgotten, the cut would run across the sheet instead of down it.
    cut->setTextureRect({40, 20, 30, 20});
    put(cut, 200, 50);
    const Ptr<Image> shown = picture("frames");
    EXPECT_EQ(at(*shown, 190, 50), kRed);
    EXPECT_EQ(at(*shown, 210, 50), kBlue) << "a part of it lies turned too";
    for (const float x : {100.0f, 300.0f}) {
        // The kept 40 x 20 part reaches from x - 15 to x + 25 and from 285 to 305. The first two
        // points lie one pixel inside opposite corners, the next two just outside the left and
        // upper edges, so a shift of a few pixels is noticed.
        EXPECT_EQ(at(*shown, x - 14, 286), kRed); // the kept part is centred on (x + 5, 295)
        EXPECT_EQ(at(*shown, x + 24, 304), kBlue);
        EXPECT_EQ(at(*shown, x - 17, 295), kBlack);
        EXPECT_EQ(at(*shown, x + 5, 306), kBlack);
    }
    // Size is pixels divided by the content scale: 60 / 0.5 = 120 and 40 / 0.5 = 80. The scale
    // goes back to 1 before the 8 x 8 frame is measured below.
    setContentScale(0.5f);
    EXPECT_EQ(Frames::find("#up.png")->size(), (Size{120, 80}));
    EXPECT_EQ(Frames::find("#up.png")->pixelSize(), (Size{60, 40}));
    setContentScale(1);

    // A second sheet covers the name until it goes; a missing name gives a stand-in to whoever asks for one.
    Frames::add(make<SpriteFrame>(plain(8, 8, {})), "#up.png");
    EXPECT_EQ(Frames::find("#up.png")->size(), (Size{8, 8}));
    Frames::remove("#up.png");
    // Removing the name does not bring the covered frame of the sheet back. From here find() gives
    // null, while get() gives a 64 x 64 frame and logs the name.
    EXPECT_EQ(Frames::find("#up.png"), nullptr);
    EXPECT_EQ(Frames::get("#up.png")->size(), (Size{64, 64}));
    EXPECT_TRUE(logHas("Invalid spriteFrameName: #up.png"));
}

// The picture is green with a red 10 x 10 middle, so the colour at a point tells whether it came
// from a border or from the stretched middle.
TEST_F(Sprites, NineSlicesKeepTheirBorders) {
    Ptr<Image> image = Image::create(30, 30, {0, 255, 0});
    image->fill(10, 10, 10, 10, {255, 0, 0});
    Texture2D* texture = make<Texture2D>(image.get());
    const auto panel = [&](Rect middle, Size size, float x, float y) {
        auto* slice = make<NineSlice>(texture, middle);
        slice->setContentSize(size);
        put(slice, x, y);
        return slice;
    };
    panel({10, 10, 10, 10}, {180, 80}, 100, 300);
    panel({10, 10, 20, 10}, {80, 80}, 300, 300); // no right cap
    panel({10, 10, 10, 10}, {10, 80}, 50, 100);  // narrower than its caps
    panel({10, 10, 10, 10}, {90, 90}, 200, 100)->setSlicing(false);
    // The right half of this picture was cut off as clear; that half is stretched too.
    const SpriteFrame::Area half{.rect = {0, 0, 30, 30}, .offset = {-15, 0}, .source = {60, 30}};
    auto* stretched = make<NineSlice>(make<SpriteFrame>(texture, half));
    stretched->setContentSize({120, 60});
    stretched->setSlicing(false);
    put(stretched, 320, 100);
    const Ptr<Image> shown = picture("nine_slices");
    EXPECT_EQ(at(*shown, 15, 300), kGreen);
    // The first panel spans x from 10 to 190 with caps of 10, so red runs from 20 to 180.
    // Stretched as a whole, it would be six times as wide and red only from 70 to 130, and both 40
    // and 160 would be green.
    EXPECT_EQ(at(*shown, 40, 300), kRed);
    EXPECT_EQ(at(*shown, 160, 300), kRed);
    EXPECT_EQ(at(*shown, 185, 300), kGreen);
    // With the middle reaching the picture's right edge, the stretched part starts at 270, right
    // after the left cap, and begins with red.
    EXPECT_EQ(at(*shown, 275, 300), kRed);
    EXPECT_EQ(at(*shown, 50, 100), kGreen);
    // The panel is 10 wide, from 45 to 55, but its two caps want 20. They must not spill over its
    // sides.
    EXPECT_EQ(at(*shown, 44, 100), kBlack);
    // Without slicing the picture is simply three times as large, from 155 to 245, with red from
    // 185 to 215. Sliced, red would start at 165 and cover this point.
    EXPECT_EQ(at(*shown, 180, 100), kGreen);
    EXPECT_EQ(at(*shown, 200, 100), kRed);
    // The 60 x 30 source is doubled to 120 x 60, from 260 to 380. The kept half is drawn from 260
    // to 320, and the clear half beyond it stays empty.
    EXPECT_EQ(at(*shown, 315, 100), kGreen);
    EXPECT_EQ(at(*shown, 325, 100), kBlack);
}

TEST_F(Sprites, ProgressShowsBarsAndRings) {
    SpriteFrame* frame = make<SpriteFrame>(plain(80, 80, {255, 0, 0}));
    const auto show = [&](ProgressSprite::Kind kind, float percent, float x, float y) {
        auto* progress = make<ProgressSprite>(frame);
        progress->setKind(kind);
        progress->setPercent(percent);
        put(progress, x, y);
        return progress;
    };
    auto* bar = show(ProgressSprite::Kind::Bar, 25, 100, 300);
    // Together these make the bar grow from its left edge along x only, with its full height from
    // the start.
    bar->setMidpoint({0, 0});
    bar->setChangeRate({1, 0});
    show(ProgressSprite::Kind::Ring, 30, 300, 300);
    show(ProgressSprite::Kind::Ring, 80, 100, 100)->setReversed(true);
    // A percentage below zero is raised to zero.
    EXPECT_EQ(show(ProgressSprite::Kind::Ring, -3, 300, 100)->percent(), 0);
    const Ptr<Image> shown = picture("progress");
    // The bar spans x from 60 to 140, and a quarter of 80 is 20, so its edge stands at 80.
    EXPECT_EQ(at(*shown, 78, 300), kRed);
    EXPECT_EQ(at(*shown, 82, 300), kBlack);
    // The ring starts at twelve o'clock and runs clockwise; 30 percent is 108 degrees. The four
    // points lie at about 18, 99, 162 and 342 degrees.
    EXPECT_EQ(at(*shown, 310, 330), kRed); // 30 percent: just past three o'clock
    EXPECT_EQ(at(*shown, 330, 295), kRed);
    EXPECT_EQ(at(*shown, 310, 270), kBlack);
    EXPECT_EQ(at(*shown, 290, 330), kBlack);
    // Reversed, 80 percent covers 288 degrees counterclockwise. This point is 18 degrees along
    // that way, the next one 342.
    EXPECT_EQ(at(*shown, 90, 130), kRed);
    EXPECT_EQ(at(*shown, 110, 130), kBlack);

    // One without a frame must get through drawing and keep its percentage.
    auto* empty = make<ProgressSprite>();
    empty->setPercent(40);
    put(empty, 200, 200);
    scene().run(act::delay(0));
    bar->run(act::progressTo(0.1f, 100));
    // The action takes 0.1 s, six frames at sixty to the second, so ten leave it finished, and it
    // must end on exactly 100.
    frames(10);
    EXPECT_EQ(bar->percent(), 100);
    EXPECT_EQ(empty->percent(), 40);
}

TEST_F(Sprites, FrameAnimationsEndOnTheLastFrame) {
    // Frame i is i x i pixels, so the sprite's width tells which frame is showing.
    std::vector<Ptr<SpriteFrame>> list;
    for (int i = 1; i <= 3; ++i)
        list.push_back(make<SpriteFrame>(plain(i, i, {})));
    const Ptr<FrameAnimation> animation = make<FrameAnimation>(list, 0.05f);
    Sprite* sprite = put(make<Sprite>(), 10, 10);
    Sprite* backwards = put(make<Sprite>(), 10, 10);
    sprite->run(act::animate(animation.get()));
    // Both actions share one animation; reversing the second must not change the order of the
    // first.
    backwards->run(act::animate(animation.get())->reverse());
    std::vector<float> widths;
    for (int i = 0; i < 12; ++i) {
        frames(1);
        // Notes a width only when it changes. Three frames of 0.05 s take about nine steps, so
        // twelve go past the end, and a jump back to the first frame would add another 1 to the
        // list.
        if (widths.empty() || widths.back() != sprite->contentSize().width)
            widths.push_back(sprite->contentSize().width);
    }
    EXPECT_EQ(widths, (std::vector<float>{1, 2, 3}));
    EXPECT_EQ(backwards->frame(), list[0]);
}

} // namespace
} // namespace engine
