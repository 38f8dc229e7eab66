// Particles and skeletons.

#include <fstream>

#include "base/files.h"
#include "base/frame.h"
#include "bench.h"
#include "engine/particles.h"
#include "engine/skeleton.h"
#include "engine/sprite.h"

using namespace engine;

namespace bench {

// Measures the same build() twice: the first run shows how often files are read, the second what a
// node costs once the files are known.
void levelStart(Report& report, TestKit&) {
    report.scene("Level start: 1,581 emitters + 200 sprites from 41 files");
    constexpr int kFiles = 40, kEmitters = 1581, kSprites = 200;
    Image::create(16, 16, {255, 255, 255})->savePng(folder() + "spark.png");
    std::vector<std::string> names;
    for (int i = 0; i < kFiles; ++i) {
        names.push_back("burst" + std::to_string(i) + ".plist");
        std::ofstream(folder() + names.back())
            << "<plist version=\"1.0\"><dict><key>maxParticles</key><integer>" << 20 + i
            << "</integer><key>particleLifespan</key><real>1</real>"
               "<key>textureFileName</key><string>spark.png</string></dict></plist>";
    }

    // With the room reserved, and kept by clear(), the list itself adds nothing to the bytes
    // counted in the second build.
    std::vector<Ptr<Node>> nodes;
    nodes.reserve(kEmitters + kSprites);
    const auto build = [&] {
        // Drops the nodes of the build before, so a repeated run pays for taking down as well as
        // for setting up.
        nodes.clear();
        // The names repeat after 40: emitter 41 takes burst1.plist again, so some 40 emitters
        // share each file.
        for (int i = 0; i < kEmitters; ++i)
            nodes.push_back(make<Emitter>(names[i % kFiles]));
        for (int i = 0; i < kSprites; ++i)
            nodes.push_back(Sprite::fromFile("spark.png"));
        endPool();
    };
    const auto reads = Files::counters().reads;
    build();
    // 42 reads allow one for each of the 40 bursts and two more, however many emitters name them.
    report.atMost("file reads", double(Files::counters().reads - reads), kFiles + 2);
    const Allocations before = allocated();
    build();
    // The smallest of the bursts would need some 2,500 bytes for its particles.
    report.atMost("bytes for each node, particles would be more",
                  double(allocated().bytes - before.bytes) / kEmitters, 1000);

    // The yardstick makes as many nodes, 1,781, with the same clearing and pool handling. Dividing
    // by it leaves a ratio that depends little on the speed of the machine.
    const double empty = report.quickest([&] {
        nodes.clear();
        for (int i = 0; i < kEmitters + kSprites; ++i)
            nodes.push_back(make<Sprite>());
        endPool();
    });
    report.atMost("time, empty sprites being 1", report.quickest(build) / empty, 3, Kind::Time);
}

void manyParticles(Report& report, TestKit& kit) {
    report.scene("10,000 against 5,000 particles");
    // Gives the time of a tenth of a second with this many particles, and whether anything was
    // allocated meanwhile.
    const auto run = [&](int count) {
        // The rate would fill even 10,000 places within one frame, and a life of 1,000 seconds
        // outlasts the measuring, so the number of particles stays put.
        const Value::Map settings{{"maxParticles", count},  {"particleLifespan", 1000}, {"emissionRate", 1e9},
                                  {"startParticleSize", 1}, {"finishParticleSize", 1},  {"speed", 5},
                                  {"angleVariance", 180},   {"startColorAlpha", 1}};
        auto* emitter = make<Emitter>(settings);
        emitter->setPosition(540, 960);
        kit.scene()->add(emitter);
        // Fills the emitter first, so that neither its start nor its first allocations are
        // measured.
        kit.run(0.1f);
        const int64_t before = allocated().count;
        const double time = report.quickest([&] { kit.run(0.1f); }, 10);
        const bool allocates = allocated().count != before;
        // Otherwise the run with 10,000 would also carry the 5,000 of the run before.
        emitter->leaveParent();
        return std::pair(time, allocates);
    };
    const auto [less, first] = run(5000);
    const auto [more, second] = run(10000);
    // Twice the particles should take twice the time; 2.2 leaves a tenth for noise.
    report.atMost("time, 5,000 being 1", more / less, 2.2, Kind::Time);
    // Both are bools, so the sum is how many of the two runs allocated: 0, 1 or 2.
    report.atMost("frames with allocations", first + second, 0);
}

void skeletons(Report& report, TestKit& kit) {
    report.scene("20 skeletons of one file");
    Image::create(64, 64, {255, 255, 255})->savePng(folder() + "figure.png");
    std::ofstream(folder() + "figure.atlas")
        << "figure.png\nsize: 64, 64\npart\n  xy: 0, 0\n  size: 60, 60\n";
    std::ofstream json(folder() + "figure.json");
    std::string bones = R"({"name": "root"})", slots, skins, moves;
    // The lists start empty and need no comma before part 0, while the bones already hold the root
    // and need one each time. Part 3 becomes a bone at x 30 under the root, with a slot, a skin
    // entry and a rotation of its own.
    for (int i = 0; i < 30; ++i) {
        const std::string name = "\"part" + std::to_string(i) + "\"", comma = i ? "," : "";
        bones += ", {\"name\": " + name + R"(, "parent": "root", "x": )" + std::to_string(i * 10) + "}";
        slots += comma + "{\"name\": " + name + ", \"bone\": " + name + R"(, "attachment": "part"})";
        skins += comma + name + R"(: {"part": {"width": 60, "height": 60}})";
        moves += comma + name + R"(: {"rotate": [{"time": 0, "angle": 0, "curve": [0.3, 0, 0.7, 1]},
            {"time": 0.5, "angle": 90}, {"time": 1, "angle": 0}]})";
    }
    json << R"({"bones": [)" << bones << R"(], "slots": [)" << slots << R"(], "skins": {"default": {)"
         << skins << R"(}}, "animations": {"walk": {"bones": {)" << moves
         << R"(}, "events": [{"time": 0.5, "name": "step"}]}}})";
    // Closing writes out what the stream still buffers, before the first skeleton reads the file.
    json.close();

    // Twenty skeletons may together cost no more reads than one.
    const auto reads = Files::counters().reads;
    int steps = 0;
    for (int i = 0; i < 20; ++i) {
        auto* skeleton = make<Skeleton>("figure.json", "figure.atlas");
        skeleton->setPosition(200, 100 + float(i) * 90);
        skeleton->setAnimation("walk", true);
        skeleton->onEvent([&steps](const SkeletonEvent&) { ++steps; });
        kit.scene()->add(skeleton);
    }
    report.atMost("reads: skeleton, atlas, picture's size, picture", double(Files::counters().reads - reads),
                  4);
    // One and a half loops of the one-second walk, so that its first pass, event and restart are
    // over before the counting.
    kit.run(1.5f);
    const int64_t before = allocated().count;
    kit.run(2);
    report.atMost("allocations while looping", double(allocated().count - before), 0);
    // The step comes at 0.5 s of each second. In 3.5 s that is surely at 0.5, 1.5 and 2.5, three
    // times for 20 skeletons, which makes 60.
    report.atLeast("events told", steps, 60);
}

} // namespace bench
