#include "engine/skeleton.h"

#include <cmath>
#include <fstream>

#include "base/log.h"
#include "base/misfits.h"
#include "tests/engine/gallery.h"

namespace engine {
namespace {

// An arm of red 60 x 20 on a body of blue 40 x 40, both cut from one page; the arm lies there turned.
constexpr const char* kAtlas = R"(
page.png
size: 128, 64
format: RGBA8888
filter: Linear, Linear
repeat: none
body
  rotate: false
  xy: 0, 0
  size: 40, 40
  orig: 40, 40
  offset: 0, 0
  index: -1
arm
  rotate: true
  xy: 64, 0
  size: 60, 20
  orig: 80, 20
  offset: 20, 0
  index: -1
)";

constexpr const char* kBox = R"({
"skeleton": {"hash": "7fYx", "version": "3.6.53"},
"bones": [{"name": "root"}, {"name": "body", "parent": "root", "x": 10},
          {"name": "arm", "parent": "body", "x": 20, "rotation": 90, "scaleX": 0.5}],
"slots": [{"name": "arm", "bone": "arm", "attachment": "arm"}, {"name": "body", "bone": "body", "attachment": "body"}],
"skins": {"default": {"body": {"body": {"width": 40, "height": 40}},
                      "arm": {"arm": {"x": 40, "width": 80, "height": 20}}},
          "green": {"body": {"body": {"width": 40, "height": 40, "color": "00ff00ff"}}}},
"events": {"award": {"int": 7}, "begin": {}},
"animations": {
 "open": {"bones": {"body": {"translate": [{"time": 0, "x": 0, "y": 0}, {"time": 0.5, "x": 100, "y": 0}]}},
          "slots": {"arm": {"attachment": [{"time": 0.25, "name": null}]}},
          "drawOrder": [{"time": 0.1, "offsets": [{"slot": "arm", "offset": 1}]}],
          "events": [{"time": 0, "name": "begin"}, {"time": 0.5, "name": "award"}]},
 "idle": {"bones": {"arm": {"rotate": [{"time": 0, "angle": 0, "curve": "stepped"}, {"time": 0.2, "angle": 170},
                                       {"time": 0.4, "angle": -170}]}},
          "events": [{"time": 0, "name": "round"}]}
}})";

class Skeletons : public Gallery {
protected:
    Skeletons()
        : path(folder()) {
        Ptr<Image> page = Image::create(128, 64);
        page->fill(0, 0, 40, 40, {0, 0, 255});
        page->fill(64, 0, 20, 60, {255, 0, 0});
        page->fill(64, 0, 20, 10, {255, 255, 255}); // the tip of the arm: its right end, which lies up
        page->savePng(path + "page.png");
        std::ofstream(path + "box.atlas") << kAtlas;
        std::ofstream(path + "box.json") << kBox;
    }
    Skeleton* put(float x, float y, float scale = 1) {
        auto* skeleton = make<Skeleton>("box.json", "box.atlas", scale);
        skeleton->setPosition(x, y);
        skeleton->onEvent([this](const SkeletonEvent& event) {
            m_log += std::string(event.name) + (event.intValue ? std::to_string(event.intValue) : "") + " ";
        });
        skeleton->onEnd([this](std::string_view name) { m_log += "end:" + std::string(name) + " "; });
        scene().add(skeleton);
        return skeleton;
    }
    std::string log() { return std::exchange(m_log, ""); }
    const std::string path;

private:
    std::string m_log;
};

TEST_F(Skeletons, StandInTheirPose) {
    const json::Misfits misfits; // also counted for an answer whose reader opens a page with skeletons
    Skeleton* skeleton = put(100, 300);
    EXPECT_FALSE(misfits.any());
    put(300, 300, 2)->setOpacity(0);
    put(300, 100)->setSkin("green");
    const Ptr<Image> shown = picture("skeletons");
    EXPECT_EQ(at(*shown, 110, 295), kBlue);
    EXPECT_EQ(at(*shown, 140, 300), kBlack); // the arm stands upright, at half its length,
    EXPECT_EQ(at(*shown, 130, 325), kRed);   // from (30, 0) up; its first quarter was cut off as clear
    EXPECT_EQ(at(*shown, 130, 338), kWhite); // with its tip above
    EXPECT_EQ(at(*shown, 130, 342), kBlack);
    EXPECT_EQ(at(*shown, 300, 300), kBlack);
    EXPECT_EQ(at(*shown, 310, 95), kBlack); // blue times green
    EXPECT_EQ(skeleton->box(), (Rect{90, 280, 50, 60}));

    const Bone* arm = skeleton->bone("arm");
    ASSERT_TRUE(arm);
    EXPECT_EQ((Vec2{arm->x, arm->y}), (Vec2{30, 0}));
    EXPECT_EQ(arm->scaleX, 0.5f);
    EXPECT_EQ(arm->rotation, 90);
    EXPECT_EQ(skeleton->bone("leg"), nullptr);
    EXPECT_FALSE(skeleton->setAnimation("dance", true));
    EXPECT_TRUE(logHas("dance"));

    skeleton->setAnimation("idle", false);
    skeleton->advance(0.1f); // stepped
    EXPECT_EQ(arm->rotation, 90);
    skeleton->advance(0.2f); // the short way from 170 to -170
    EXPECT_NEAR(arm->rotation, 90 + 180, 0.01);
}

TEST_F(Skeletons, TellEventsAndEndsOnceAndInOrder) {
    Skeleton* skeleton = put(100, 300);
    skeleton->setSetupPose();
    skeleton->setAnimation("open", false);
    skeleton->queueAnimation("idle", true);
    skeleton->advance(0);
    EXPECT_EQ(log(), "begin ");
    frames(10);
    EXPECT_NEAR(skeleton->bone("body")->x, 10 + 100 * 10.0 / 60 / 0.5, 0.1);
    skeleton->setVisible(false);
    frames(22);
    EXPECT_EQ(log(), "award7 end:open round ");
    EXPECT_EQ(skeleton->animation(), "idle");
    EXPECT_EQ(skeleton->bone("body")->x, 10); // each starts from the setup pose
    frames(25);
    EXPECT_EQ(log(), "round ");
    skeleton->queueAnimation("open", false); // after the running round
    EXPECT_EQ(log(), "");
    frames(24);
    EXPECT_EQ(log(), "end:idle begin ");

    // Replaced before its end, it ends too; played out, it does not end again.
    skeleton->setAnimation("open", false);
    skeleton->advance(0);
    EXPECT_EQ(log(), "end:open begin ");
    skeleton->advance(9);
    EXPECT_EQ(log(), "award7 end:open ");
    EXPECT_EQ(skeleton->bone("body")->x, 110);
    skeleton->queueAnimation("idle", false); // at once
    skeleton->advance(0);
    EXPECT_EQ(log(), "round ");
    skeleton->pause();
    frames(60);
    EXPECT_EQ(log(), "");
    skeleton->resume();

    // A listener may start the next one and take the node away.
    skeleton->onEnd([&](std::string_view) {
        skeleton->setAnimation("open", false);
        skeleton->advance(0);
        skeleton->leaveParent();
    });
    frames(60);
    EXPECT_EQ(log(), "begin ");
}

TEST_F(Skeletons, AnEndListenerHearsNothingOfTheAnimationBefore) {
    Skeleton* skeleton = put(100, 100);
    skeleton->setAnimation("idle", true);
    frames(2);
    std::string ended;
    skeleton->setAnimation("open", false);
    skeleton->onEnd([&](std::string_view name) { ended += name; });
    frames(60);
    EXPECT_EQ(ended, "open");
}

TEST_F(Skeletons, AbsurdNumbersInAFileDoNoHarm) {
    std::string text = kBox;
    const std::string animations = "\"animations\": {";
    text.insert(text.find(animations) + animations.size(), R"("absurd": {"drawOrder": [
        {"time": 1e-30, "offsets": [{"slot": "body", "offset": 2147483647}]}]},)");
    std::ofstream(path + "box.json") << text;
    ASSERT_TRUE(put(100, 100)->setAnimation("absurd", true));
    frames(3);
    EXPECT_EQ(at(*picture("absurd"), 110, 100), kBlue);
}

// A sheet that hangs on two bones; one of them moves, and later a corner moves by itself.
TEST_F(Skeletons, MeshesBendWithTheirBones) {
    std::ofstream(path + "flag.json") << R"({
        "skeleton": {"version": "4.1.17"},
        "bones": [{"name": "root"}, {"name": "end", "parent": "root", "x": 40}],
        "slots": [{"name": "flag", "bone": "root", "attachment": "flag"}],
        "skins": [{"name": "default", "attachments": {"flag": {"flag": {"type": "mesh", "path": "body",
            "uvs": [0, 1, 1, 1, 1, 0, 0, 0], "triangles": [0, 1, 2, 0, 2, 3],
            "vertices": [1, 0, 0, 0, 1, 2, 0, 40, 0, 0.5, 1, 0, 0, 0.5, 1, 1, 0, 40, 1, 1, 0, 0, 40, 1]}}}}],
        "animations": {"wave": {
            "bones": {"end": {"translatey": [{"curve": [0.5, 0, 0.5, 100]}, {"time": 1, "value": 100}]}},
            "attachments": {"default": {"flag": {"flag": {"deform": [
                {}, {"time": 1, "offset": 8, "vertices": [0, 20]}]}}}}}}})";
    auto* skeleton = make<Skeleton>("flag.json", "box.atlas");
    skeleton->setPosition(100, 100);
    scene().add(skeleton);
    EXPECT_EQ(skeleton->box(), (Rect{100, 100, 40, 40}));
    skeleton->setAnimation("wave", false);
    skeleton->advance(0.5f);
    EXPECT_NEAR(skeleton->bone("end")->y, 50, 0.1);
    skeleton->advance(0.5f);
    EXPECT_EQ(skeleton->box(), (Rect{100, 100, 40, 140}));
    const Ptr<Image> shown = picture("mesh");
    EXPECT_EQ(at(*shown, 102, 145), kBlue);
    EXPECT_EQ(at(*shown, 135, 210), kBlue);
    EXPECT_EQ(at(*shown, 135, 120), kBlack); // the lower right corner has gone half of the way up
}

// A follower that reads a bone in its update stands where the bone is drawn.
TEST_F(Skeletons, FollowersDoNotLag) {
    struct Rider : Node {
        const Bone* bone = nullptr;
        void update(float) override { setPosition(bone->x, bone->y); }
    };
    Skeleton* skeleton = put(0, 0);
    auto* rider = make<Rider>();
    rider->bone = skeleton->bone("body");
    rider->everyFrame(true);
    scene().add(rider, -5); // drawn and registered before or after, it makes no difference
    skeleton->setAnimation("open", false);
    for (int i = 0; i < 20; ++i) {
        frames(1);
        if (i > 2) {
            EXPECT_GT(rider->position().x, 10);
            EXPECT_EQ(rider->position().x, skeleton->bone("body")->x);
        }
    }
}

TEST_F(Skeletons, MissingFilesGiveAnEmptyOne) {
    auto* skeleton = make<Skeleton>("none.json", "none.atlas");
    scene().add(skeleton);
    EXPECT_FALSE(skeleton->setAnimation("open", true));
    EXPECT_EQ(skeleton->bone("root"), nullptr);
    frames(2);
    EXPECT_TRUE(logHas("none.json"));
    EXPECT_TRUE(logHas("none.atlas"));

    // Once they have been downloaded they are found. A mesh without triangles shows nothing.
    Files::write(path + "none.atlas", kAtlas);
    Files::write(path + "none.json", R"({"bones": [{"name": "root"}],
        "slots": [{"name": "flag", "bone": "root", "attachment": "body"}],
        "skins": {"default": {"flag": {"body": {"type": "mesh", "uvs": [0, 0], "vertices": [5, 5]}}}}})");
    auto* found = make<Skeleton>("none.json", "none.atlas");
    scene().add(found);
    EXPECT_TRUE(found->bone("root"));
    frames(1);
}

} // namespace
} // namespace engine
