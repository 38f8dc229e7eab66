// What the packer writes, as the engine reads it.

#include <gmock/gmock.h>

#include "apps/folders.h"
#include "base/files.h"
#include "base/missing.h"
#include "engine/emitter_settings.h"
#include "engine/program.h"
#include "engine/skeleton.h"
#include "engine/testkit.h"
#include "engine/texture.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Pack : public testing::Test {
protected:
    Pack() {
        Files::setPackageRoot(inBuild("pack"));
        for (const char* folder : {"autores", "autospine", "effect", "shader"})
            Files::addSearchPath(folder);
    }
    ~Pack() override { EXPECT_THAT(missingResources(), IsEmpty()); }

    TestKit kit;
};

} // namespace

TEST_F(Pack, HasABoxThatOpensInTime) {
    auto* box = make<Skeleton>("icon_box3.json", "icon_box3#0.atlas");
    kit.scene()->add(box);
    std::vector<std::string> events;
    box->onEvent([&](const SkeletonEvent& event) { events.emplace_back(event.name); });
    box->setSkin("3");
    box->setAnimation("Animations1", false);
    EXPECT_FLOAT_EQ(box->animationLength("Animations1"), 1);
    EXPECT_FLOAT_EQ(box->animationLength("Animations2"), 8) << "although its body stands still";

    kit.run(0.4f);
    const float shut = box->bone("lid")->place.y;
    EXPECT_THAT(events, IsEmpty());
    kit.run(0.7f);
    EXPECT_THAT(events, ElementsAre("light", "lizi", "award"));
    EXPECT_GT(box->bone("lid")->place.y, shut + 300);
}

TEST_F(Pack, HasParticlesAndShadersThatWork) {
    for (const std::string& name : Files::list(inBuild("pack/effect")))
        EXPECT_TRUE(!name.ends_with(".plist") || EmitterSettings::ofFile(name)) << name;
    kit.app().setDrawing(true);
    kit.frame();
    for (const std::string name : {"gray", "stream_light", "edge_color"})
        EXPECT_NE(Program::build(name, Files::readText(name + ".vsh"), Files::readText(name + ".fsh")), 0u);
}

TEST_F(Pack, LetsTestsKnowOfAFrameThatIsNotThere) {
    ASSERT_TRUE(Frames::load("Waiting_#0.plist"));
    EXPECT_EQ(Frames::get("Waiting_2.png")->pixelSize().width, 120);
    for (int round = 0; round < 2; ++round) { // the log would stay silent the second time
        Frames::get("Waiting_9.png");
        EXPECT_THAT(missingResources(), ElementsAre("frame Waiting_9.png"));
        forgetMissing();
    }
}
