// What runs: actions, settings, a whole level.

#include <string>

#include "base/files.h"
#include "base/random.h"
#include "base/settings.h"
#include "bench.h"
#include "engine/action.h"
#include "engine/label.h"
#include "engine/particles.h"
#include "engine/sprite.h"

using namespace engine;

namespace bench {

// A hundred end in each frame and a hundred start.
void actions(Report& report, TestKit& kit) {
    constexpr int kEach = 100;
    report.scene("1,000 running actions, 100 started and 100 ended per frame");
    // Gives two things: the time to end and start 100 actions while this many run, and the
    // allocations of frames in which none is started.
    const auto frameTime = [&](int running) {
        std::vector<Node*> nodes;
        for (int i = 0; i < running; ++i) {
            nodes.push_back(make<Node>());
            kit.scene()->add(nodes.back());
        }
        // Lives on between the calls of startSome, so each call takes the next hundred nodes and
        // begins again at the first after the last.
        size_t next = 0;
        const auto startSome = [&] {
            for (int i = 0; i < kEach; ++i) {
                Node* node = nodes[next++ % nodes.size()];
                // The action would last 1,000 seconds and never ends by itself here. Stopping the
                // node is what ends it, and the new one keeps the number running the same.
                node->stopAll();
                node->run(act::moveBy(1000, {1, 0}));
            }
        };
        // Ten rounds for 1,000 nodes, a hundred for 10,000: afterwards each node has exactly one
        // action.
        for (int i = 0; i < running / kEach; ++i)
            startSome();
        kit.run(0.1f);
        const int64_t before = allocated().count;
        kit.run(0.2f);
        const int64_t allocations = allocated().count - before;
        const double time = report.quickest(startSome, 20);
        // Clears the scene, so that a second call does not measure among the nodes of the first.
        kit.scene()->removeChildren();
        kit.frame();
        return std::pair(time, allocations);
    };
    const auto [time, allocations] = frameTime(1000);
    report.atMost("allocations of stepping", double(allocations), 0);
    // The 10,000 are built only when times are wanted. If starting or ending searched through all
    // running actions, the ratio would be near 10 instead of below 3.
    if (report.times())
        report.atMost("start and end among 10,000, among 1,000 being 1", frameTime(10000).first / time, 3,
                      Kind::Time);
}

void settings(Report& report, TestKit&) {
    report.scene("500 settings written in a frame");
    // Keeps the written settings in the folder that is removed at the end.
    Files::setWritablePath(folder());
    // Writes out what is pending from earlier, which would otherwise mix with the 500 counted
    // here.
    Settings::flush();
    const Settings::Counters before = Settings::counters();
    for (int i = 0; i < 500; ++i)
        Settings::setInt("key" + std::to_string(i), i);
    const Settings::Counters after = Settings::counters();
    report.atMost("journal appends", double(after.appends - before.appends), 500);
    report.atMost("file rewrites", double(after.rewrites - before.rewrites), 0);
}

// Pieces that fall and breathe, bursts, counters: ten seconds of a lively board.
void level(Report& report, TestKit& kit) {
    // The only result is a time, so a run for counts has nothing to do here.
    if (!report.times()) return;
    report.scene("Level scene without drawing");
    Texture2D* texture = make<Texture2D>(Image::create(100, 100, {255, 0, 0}).get());
    std::vector<Node*> pieces;
    // The places repeat after 81, so sprite 81 lies on sprite 0. Only the first 81 move; the other
    // 140 are still ground.
    for (int i = 0; i < 221; ++i) {
        auto* piece = make<Sprite>(texture);
        piece->setPosition(float(i % 9) * 110, float(i / 9 % 9) * 110);
        kit.scene()->add(piece);
        if (i < 81) pieces.push_back(piece);
    }
    const Value::Map sparks{
        {"maxParticles", 30}, {"particleLifespan", 0.5}, {"duration", 0.1},     {"emissionRate", 400},
        {"speed", 100},       {"startParticleSize", 10}, {"startColorAlpha", 1}};
    auto* score = make<Label>("0", "", 60.0f);
    kit.scene()->add(score);
    kit.app().setDrawing(false);
    constexpr int kSeconds = 10;
    // A single run, as 600 frames are long enough to even out chance.
    const double taken = report.quickest(
        [&] {
            for (int frame = 0; frame < kSeconds * 60; ++frame) {
                score->setString(std::to_string(frame * 10));
                if (frame % 30 == 0)
                    for (Node* piece : pieces) {
                        piece->stopAll();
                        // Falls for 0.2 s, jumps back at once, then breathes for 0.2 s. These 0.4
                        // s fit into the 30 frames until the next round, so a piece is home again
                        // before it falls anew.
                        piece->run(act::sequence({act::moveBy(0.2f, {0, -110}), act::moveBy(0, {0, 110}),
                                                  act::ease(Ease::ElasticOut, act::scaleTo(0.2f, 1), 0.3f)}));
                    }
                // Twenty bursts a second, each gone after about 0.6 s (0.1 of emitting, 0.5 of
                // life), keep some twelve alive at a time. Without the removal all 200 would pile
                // up.
                if (frame % 3 == 0) {
                    auto* burst = make<Emitter>(sparks);
                    burst->setTexture(texture);
                    burst->setRemoveWhenFinished(true);
                    kit.scene()->add(burst);
                }
                kit.frame();
            }
        },
        1);
    // Ten seconds played in 400 ms make 25, which passes; more than 500 ms miss the target.
    report.atLeast("times as fast as real time", kSeconds * 1000 / taken, 20, Kind::Time);
}

} // namespace bench
