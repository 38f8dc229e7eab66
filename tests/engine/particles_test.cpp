/*
 * Runs emitters through counted frames and looks at their particles in the rendered picture and
 * through their state. Settings come from a map built in code or from a plist written into the
 * test's folder. The fixture draws the texture those maps name, so it has to run before any such
 * emitter is made. Emitters that remove themselves are held by a Ptr, because the scene gives up
 * its own hold on them.
 */
#include "engine/particles.h"

#include <fstream>

#include "base/log.h"
#include "base/random.h"
#include "engine/action.h"
#include "tests/engine/gallery.h"

namespace engine {
namespace {

// Builds settings for plain red dots of constant size 6, so that a test can compare pixels with
// pure red. At 600 particles a second, "most" and "duration" decide how many there are; a duration
// of -1 emits until told to stop.
Value::Map sparks(int most, double life, double duration) {
    Value::Map settings{{"maxParticles", most},  {"particleLifespan", life},    {"duration", duration},
                        {"emissionRate", 600},   {"startParticleSize", 6},      {"finishParticleSize", 6},
                        {"startColorRed", 1},    {"startColorAlpha", 1},        {"finishColorRed", 1},
                        {"finishColorAlpha", 1}, {"textureFileName", "dot.png"}};
    return settings;
}

class Particles : public Gallery {
protected:
    Particles() {
        // A fixed seed makes the random spread the same in each run. The dot is white, so the
        // colour on screen is that of the settings.
        Random::seed(1);
        Image::create(8, 8, {255, 255, 255})->savePng(folder() + "dot.png");
    }
};

TEST_F(Particles, StayBehindAMovingEmitterUnlessToldToFollow) {
    // Both kinds run side by side, the one that leaves a trail at height 300 and the one that is
    // followed at 100.
    for (const bool follow : {false, true}) {
        auto* emitter = make<Emitter>(sparks(200, 5, -1));
        emitter->setParticlesFollow(follow);
        emitter->setPosition(50, follow ? 100 : 300);
        scene().add(emitter);
        emitter->run(act::moveBy(0.3f, {300, 0}));
    }
    // 20 frames of a sixtieth last 0.33 seconds, so the move of 0.3 is over and the emitters stand
    // at x = 350. With a life of 5 seconds no particle has died yet.
    frames(20);
    const Ptr<Image> shown = picture("trails");
    int trail = 0, following = 0;
    for (float x = 60; x < 330; x += 10) {
        trail += at(*shown, x, 300) == kRed;
        following += at(*shown, x, 100) == kRed;
    }
    EXPECT_GT(trail, 8);
    EXPECT_EQ(following, 0);
    EXPECT_EQ(at(*shown, 350, 100), kRed);
}

TEST_F(Particles, BurstsRemoveThemselvesAndAreUsedAgain) {
    // 0.05 seconds at 600 a second make exactly the 30 allowed. After 5 frames (0.08 s) all are
    // alive; after 25 (0.42 s) the last, born by 0.05 and living 0.2, are gone.
    const Ptr<Emitter> burst = make<Emitter>(sparks(30, 0.2, 0.05));
    burst->setRemoveWhenFinished(true);
    for (int round = 0; round < 2; ++round) {
        scene().add(burst.get());
        EXPECT_FALSE(burst->finished());
        frames(5);
        EXPECT_EQ(burst->living(), 30);
        frames(20);
        EXPECT_TRUE(burst->finished());
        EXPECT_EQ(burst->parent(), nullptr);
        // The same emitter goes into the scene again in the next round, so it must be made
        // unfinished first.
        burst->restart();
    }
    // Told to stop, it lets those that live fade out.
    const Ptr<Emitter> smoke = make<Emitter>(sparks(500, 0.2, -1));
    scene().add(smoke.get());
    frames(10);
    smoke->stopEmitting();
    EXPECT_FALSE(smoke->finished());
    // 13 frames are 0.217 seconds, just over the life of 0.2, so even the youngest particle has
    // died.
    frames(13);
    EXPECT_TRUE(smoke->finished());
}

TEST_F(Particles, AFileIsReadOnceAndAMissingOneEmitsNothing) {
    // Both radii are 80 and the angle varies by 180 either way, so the particles sit on a circle
    // around the emitter and its centre stays black.
    std::ofstream(folder() + "gold.plist")
        << R"(<plist version="1.0"><dict>
        <key>maxParticles</key><integer>20</integer><key>particleLifespan</key><real>1</real>
        <key>emitterType</key><integer>1</integer><key>maxRadius</key><real>80</real>
        <key>minRadius</key><real>80</real><key>angleVariance</key><real>180</real>
        <key>startParticleSize</key><real>20</real><key>finishParticleSize</key><real>20</real>
        <key>startColorGreen</key><real>1</real><key>startColorAlpha</key><real>1</real>
        <key>finishColorGreen</key><real>1</real><key>finishColorAlpha</key><real>1</real>
        <key>blendFuncDestination</key><integer>1</integer>
        <key>textureImageData</key><string>
)"
           // A white pixel, compressed.
           "eJzrDPBz5+WS4mJgYOD19HAJAtKMIMwBJBis6maHAikuTxfHkIo5yT/4GRgZGRk2WnwTAcl6uvq5rHNKaAIAcboNIg=="
           "</string></dict></plist>";
    // Read after the file is written and before the first emitter, so the difference counts only
    // what the three emitters load.
    const int64_t reads = Files::counters().reads;
    for (int i = 0; i < 3; ++i) {
        auto* ring = make<Emitter>("gold.plist");
        ring->setPosition(200, 200);
        scene().add(ring);
    }
    EXPECT_EQ(Files::counters().reads, reads + 1);
    frames(50);
    const Ptr<Image> shown = picture("ring");
    EXPECT_EQ(at(*shown, 200, 200), kBlack);
    int green = 0;
    // Walks round the circle from (280, 200) in 36 steps; the factor turns degrees into radians.
    // Random angles leave gaps, so more than 25 hits are enough.
    for (int degrees = 0; degrees < 360; degrees += 10) {
        const Vec2 place = Vec2{280, 200}.rotated({200, 200}, static_cast<float>(degrees) * 0.0174533f);
        green += at(*shown, place.x, place.y) == kGreen;
    }
    EXPECT_GT(green, 25);

    auto* missing = make<Emitter>("no such.plist");
    missing->setRemoveWhenFinished(true);
    scene().add(missing);
    EXPECT_TRUE(missing->finished());
    // Keeps the node alive after it has removed itself, since its parent is asked for below.
    const Ptr<Emitter> held = missing;
    frames(2);
    EXPECT_EQ(missing->parent(), nullptr);
    EXPECT_TRUE(logHas("no such.plist"));
}

} // namespace
} // namespace engine
