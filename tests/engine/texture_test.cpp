/*
 * Checks how textures are loaded, shared, freed, restored after a lost context, tiled and drawn
 * through custom programs. The fixture writes small picture files, which the tests then load by
 * bare name, at once or in the background. Work done in the background comes to its end over later
 * frames, so tests step frames with waitFor() or take a picture before judging the result. What
 * the cache holds is read from its report, from reference counts and from whether two loads give
 * the same object.
 */
#include "engine/texture.h"

#include <fstream>

#include "base/frame.h"
#include "base/log.h"
#include "engine/late_textures.h"
#include "engine/material.h"
#include "engine/sprite.h"
#include "tests/base/await.h"
#include "tests/engine/gallery.h"

namespace engine {
namespace {

// Every good picture is 10 wide and 20 high, so a swapped width and height would show. The broken
// one begins as a PNG does but holds no image, so it fails in decoding, not in opening.
class TextureCache : public Gallery {
protected:
    TextureCache()
        : m_path(folder()) {
        for (const char* name : {"red.png", "other.jpg", "third.png"}) {
            const Ptr<Image> image = Image::create(10, 20, {255, 0, 0});
            EXPECT_TRUE(std::string_view(name).ends_with("jpg") ? image->saveJpg(m_path + name, 95)
                                                                : image->savePng(m_path + name));
        }
        std::ofstream(m_path + "broken.png") << "\x89PNG and then nothing";
    }
    // Steps a frame at a time until the condition holds, then two more, so that an answer too many
    // still arrives in time to spoil the caller's comparison.
    void waitFor(const std::function<bool()>& done) {
        EXPECT_TRUE(await(done, [this] { frames(1); }));
        frames(2);
    }
    std::string m_path;
};

TEST_F(TextureCache, RefusesPicturesTooLargeForAPhone) {
    // The longest side allowed is 8192 pixels, and height is held to it as well as width. Writing
    // larger files works; reading them gives null.
    for (const auto& [width, height] : {std::pair{8192, 1}, {8193, 1}, {1, 8193}}) {
        const Ptr<Image> image = Image::create(width, height);
        ASSERT_TRUE(image->savePng(m_path + "long.png") && image->saveJpg(m_path + "long.jpg"));
        for (const char* name : {"long.png", "long.jpg"})
            EXPECT_EQ(Image::read(name) != nullptr, width == 8192) << name << width;
    }
}

TEST_F(TextureCache, ASceneChangeCanFreeWhatOnlyTheOldSceneShowed) {
    for (const auto unused : {Stage::UnusedTextures::Keep, Stage::UnusedTextures::Free}) {
        scene().add(Sprite::fromFile("red.png"));
        // The frame lets the old scene show its picture before the change is asked for.
        frames(1);
        auto* next = make<Scene>();
        next->add(Sprite::fromFile("third.png"));
        Stage::replace(next, unused);
        frames(1);
        // With Keep the texture is still listed after the change, with Free it is gone. The one
        // the new scene shows must stay either way.
        EXPECT_EQ(Textures::report().find("red.png") == std::string::npos,
                  unused == Stage::UnusedTextures::Free);
        EXPECT_NE(Textures::report().find("third.png"), std::string::npos);
    }
}

TEST_F(TextureCache, HoldsOneForEachFile) {
    const Ptr<Texture2D> red = Textures::load("red.png");
    // The bare name and the full path lead to the same file, and so to the same object.
    EXPECT_EQ(red, Textures::load(m_path + "red.png"));
    EXPECT_EQ(red->pixelHeight(), 20);
    EXPECT_NE(Textures::report().find("red.png"), std::string::npos);
    EXPECT_EQ(Textures::find("broken.png"), nullptr);
    EXPECT_EQ(Textures::load("missing.png")->size(), (Size{64, 64}));
    EXPECT_TRUE(logHas("missing.png"));

    // Removing again what is already gone must not give up a second reference, or the holder's own
    // would be lost. After a frame the count is 1, which is the Ptr in this test.
    for (int i = 0; i < 3; ++i)
        Textures::remove("red.png");
    frames(1);
    EXPECT_EQ(red->refCount(), 1); // who uses it keeps it
    // The cache has forgotten the removed texture and makes a new one. As the old one is still
    // held, its address cannot be used again, so comparing pointers is sound.
    EXPECT_NE(red, Textures::load("red.png"));
}

TEST_F(TextureCache, LoadsInTheBackgroundAndAnswersOnce) {
    std::vector<std::string> log;
    const auto ask = [&](const char* name) {
        Textures::loadInBackground(name, [&log, name](Texture2D* texture) {
            EXPECT_TRUE(onGameThread());
            log.push_back(std::string(name) +
                          (texture ? " " + std::to_string(texture->pixelWidth()) : " null"));
        });
    };
    const int64_t reads = Files::counters().reads;
    ask("red.png");
    ask("red.png");
    ask("third.png");
    ask("broken.png");
    ask("missing.png");
    ask("other.jpg");
    Textures::cancel("third.png");
    // No answer comes from within the call that asks, not even for a file that does not exist.
    EXPECT_TRUE(log.empty());
    // Six are asked for and one is cancelled, which leaves five answers, in the order of asking. A
    // failed load answers too, with null.
    waitFor([&] { return log.size() == 5; });
    EXPECT_EQ(log, (std::vector<std::string>{"red.png 10", "red.png 10", "broken.png null",
                                             "missing.png null", "other.jpg 10"}));
    // Six requests name five files, so the two for red.png must share one read. The cancelled file
    // may or may not have been read by then.
    EXPECT_LE(Files::counters().reads - reads, 5);
    ask("red.png"); // known by now, but the answer still waits for the next frame
    EXPECT_EQ(log.size(), 5u);
    frames(1);
    EXPECT_EQ(log.back(), "red.png 10");
}

TEST_F(TextureCache, KnowsItsSizeAtOnceAndShowsInEveryPicture) {
    auto* sprite = Sprite::fromFile("red.png");
    // No frame has run since the sprite was made, yet its size is already right, so layout need
    // not wait for the pixels.
    EXPECT_EQ(sprite->contentSize(), (Size{10, 20}));
    sprite->setPosition(100, 200);
    scene().add(sprite);
    EXPECT_EQ(at(*picture("late"), 100, 200), kRed);
}

TEST_F(TextureCache, ReadsTheSizeBehindACamerasRemarks) {
    std::string file = Files::readText("other.jpg");
    constexpr char kRemark[] = "\xff\xe1\xff\xff"; // with its length, 65,535
    // The remark goes in after the two bytes that start a JPEG. Its length counts the two length
    // bytes themselves, hence 65,533 bytes of filler. The picture's size thus stands more than 64
    // KB into the file, where reading a short head would not find it.
    file.insert(2, kRemark + std::string(65533, 'x'));
    ASSERT_TRUE(Files::write(m_path + "camera.jpg", file));
    EXPECT_EQ(Sprite::fromFile("camera.jpg")->contentSize(), (Size{10, 20}));
}

TEST_F(TextureCache, ComesBackAfterALostContext) {
    scene().add(Sprite::fromFile("red.png"));
    scene().add(make<Sprite>(plain(20, 20, {0, 255, 0})));
    // Places each by its width: 10 puts the one from a file at x = 100, 20 puts the one made in
    // memory at x = 200. Both kinds must come back.
    for (const Ptr<Node>& child : scene().children())
        child->setPosition(child->contentSize().width * 10, 200);
    kit().app().renewContext();
    EXPECT_TRUE(LateTextures::none()); // the first frame is whole
    const Ptr<Image> shown = picture("again");
    EXPECT_EQ(at(*shown, 100, 200), kRed);
    EXPECT_EQ(at(*shown, 200, 200), kGreen);
}

// As the loading screen is, which is kept loaded for the next change of scene.
TEST_F(TextureCache, WhatIsOnlyKeptReadyIsReadyAgainAfterALostContext) {
    const Ptr<Texture2D> kept = Textures::load("red.png");
    picture("before"); // its pixels have arrived
    kit().app().renewContext();
    // No sprite shows the texture at this point; it has to be restored merely because it is held.
    // Were that put off until it is drawn, the frame further down would leave it late.
    waitFor([] { return LateTextures::none(); });
    auto* sprite = make<Sprite>(kept.get());
    sprite->setPosition(100, 200);
    scene().add(sprite);
    frames(1);
    EXPECT_TRUE(LateTextures::none()) << "it is asked for only when it shows";
}

TEST_F(TextureCache, RepeatsInTilesAndReachesBeyondItsEdge) {
    Ptr<Image> image = Image::create(30, 30, {255, 0, 0}); // no power of two
    image->fill(15, 0, 15, 30, {0, 0, 255});
    auto* sprite = make<Sprite>(make<Texture2D>(image.get()));
    sprite->texture()->setRepeat(true);
    // The area is larger than the picture, so it is filled by repeating: three whole tiles of 30
    // and 10 pixels of a fourth.
    sprite->setTextureRect({0, 0, 100, 100});
    sprite->setPosition(200, 200);
    scene().add(sprite);
    const Ptr<Image> shown = picture("tiles");
    for (int tile = 0; tile < 3; ++tile) {
        // The sprite spans 150 to 250. Each tile is red for 15 pixels and then blue, so 157 and
        // 172 lie near the middle of the first pair of stripes.
        EXPECT_EQ(at(*shown, 157 + float(tile) * 30, 160), kRed);
        EXPECT_EQ(at(*shown, 172 + float(tile) * 30, 240), kBlue);
    }
    // The fourth tile starts at 240 and is cut at 250, so just its red part is seen.
    EXPECT_EQ(at(*shown, 245, 200), kRed);
    EXPECT_EQ(at(*shown, 255, 200), kBlack);
}

TEST_F(TextureCache, ProgramsChangeTheLook) {
    // Swaps red and blue and adds the second texture, weighted by mix_in. Red becomes (0, 0, 1),
    // white times (0, 1, 0) adds green, and the result is (0, 255, 255). That takes the second
    // texture and the uniform both arriving.
    Programs::add("swap", "", R"(precision mediump float;
        varying vec2 v_texCoord;
        uniform sampler2D u_texture, second;
        uniform vec3 mix_in;
        void main() { gl_FragColor = vec4(texture2D(u_texture, v_texCoord).bgr + texture2D(second, v_texCoord).rgb * mix_in, 1.0); })");
    Programs::add("bad", "", "this is no program");
    Texture2D* red = Textures::load("red.png");
    const auto put = [&](const char* program, float x) {
        auto* sprite = make<Sprite>(red);
        sprite->setPosition(x, 200);
        auto* material = make<Material>(program);
        material->set("second", plain(4, 4, {255, 255, 255}));
        material->set("mix_in", 0, 1, 0);
        sprite->setMaterial(material);
        scene().add(sprite);
    };
    put("swap", 100);
    put("bad", 200);
    put("unknown", 300);
    frames(3);
    const Ptr<Image> shown = picture("programs");
    EXPECT_EQ(at(*shown, 100, 200), (Color3B{0, 255, 255}));
    // A program that does not compile and a name nobody added both fall back to the usual look.
    EXPECT_EQ(at(*shown, 200, 200), kRed);
    EXPECT_EQ(at(*shown, 300, 200), kRed);
    int complaints = 0;
    for (const std::string& line : recentLog())
        complaints += line.find("program ") != std::string::npos;
    // Several frames were drawn, but each of the two bad programs is reported once, not once a
    // frame.
    EXPECT_EQ(complaints, 2);
}

} // namespace
} // namespace engine
