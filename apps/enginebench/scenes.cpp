// Nodes, pictures and texts.

#include "base/random.h"
#include "bench.h"
#include "engine/action.h"
#include "engine/clip.h"
#include "engine/counters.h"
#include "engine/input.h"
#include "engine/label.h"
#include "engine/particles.h"
#include "engine/renderer.h"
#include "engine/sprite.h"

using namespace engine;

namespace bench {

namespace {

// A sheet of equal pictures.
std::vector<Ptr<SpriteFrame>> sheet(int count, int side, Color4B colour) {
    // The frames share one texture, so sprites that use different ones can still be drawn
    // together. Rows are rounded up: 24 pictures need (24 + 7) / 8 = 3. With a side of 64, picture
    // 10 lies in column 2, row 1, at (128, 64).
    constexpr int kColumns = 8;
    const int rows = (count + kColumns - 1) / kColumns;
    auto* texture = make<Texture2D>(Image::create(kColumns * side, rows * side, colour).get());
    std::vector<Ptr<SpriteFrame>> frames;
    const auto size = static_cast<float>(side);
    for (int i = 0; i < count; ++i)
        frames.push_back(make<SpriteFrame>(
            texture,
            SpriteFrame::Area{.rect = {float(i % kColumns) * size, float(i / kColumns) * size, size, size},
                              .source = {size, size}}));
    return frames;
}

// Returns the node in its own type, so that a caller can go on setting it up.
template <class T>
T* put(Node* parent, T* node, float x, float y) {
    node->setPosition(x, y);
    parent->add(node);
    return node;
}

// main() seeds Random before each scene, so the places are the same in every run.
float anywhere(float extent) {
    return Random::unit() * extent;
}

} // namespace

// Nothing changes between the measured frames, so each of the counted kinds of work has to be
// zero.
void still(Report& report, TestKit& kit) {
    report.scene("Still: 2,000 nodes, 300 labels, 100 listeners");
    const auto frames = sheet(16, 64, {200, 100, 50});
    for (int i = 0; i < 1700; ++i)
        put(kit.scene(), make<Sprite>(frames[i % 16].get()), anywhere(1080), anywhere(1920));
    for (int i = 0; i < 300; ++i)
        put(kit.scene(), make<Label>("Level " + std::to_string(i), "", 40.0f), anywhere(1080),
            anywhere(1920));
    for (int i = 0; i < 100; ++i)
        kit.scene()->attach(make<TouchListener>());
    // Lets the first layouts, sorts and allocations happen before the counters are read.
    kit.run(0.1f);

    // A copy of the engine's running totals, to be subtracted below.
    const Counters before = counters;
    const int64_t allocations = allocated().count;
    constexpr int kFrames = 10;
    for (int i = 0; i < kFrames; ++i)
        kit.frame();
    report.atMost("allocations", double(allocated().count - allocations), 0);
    report.atMost("sorts", double(counters.sorts - before.sorts), 0);
    report.atMost("text layouts", double(counters.textLayouts - before.textLayouts), 0);
    report.atMost("moved nodes", double(counters.movedNodes - before.movedNodes), 0);
}

// Seventeen pages one above the other, two of them on the screen.
void mapChapter(Report& report, TestKit& kit) {
    report.scene("Map chapter: 500 nodes, 150 outlined labels in 3 styles, 17 pages, 2 in view");
    constexpr int kPages = 17, kSprites = 20, kLabels = 9;
    const auto ground = sheet(1, 512, {80, 160, 80}), things = sheet(32, 64, {200, 100, 50});
    Node* map = make<Node>();
    kit.scene()->add(map);
    std::vector<Node*> pages;
    for (int p = 0; p < kPages; ++p) {
        Node* page = put(map, make<Node>(), 0, float(p) * 960);
        pages.push_back(page);
        auto* back = put(page, make<Sprite>(ground[0].get()), 540, 480);
        // Stretches the 512 picture to 1080 by 950. The page is 960 high, so grounds of
        // neighbouring pages do not overlap.
        back->setScale(1080 / 512.0f, 950 / 512.0f);
        for (int i = 0; i < kSprites; ++i)
            put(page, make<Sprite>(things[Random::below(32)].get()), 50 + anywhere(980), 50 + anywhere(850));
        // Nine on each of 17 pages are 153 labels, numbered through, with the three outline styles
        // taking turns.
        for (int i = 0; i < kLabels; ++i) {
            auto* label = put(page, make<Label>(std::to_string(p * kLabels + i), "", 60.0f),
                              50 + anywhere(980), 80 + anywhere(800));
            label->setScale(0.5f);
            const Color4B kStyles[] = {{120, 40, 0}, {0, 60, 120}, {40, 40, 40}};
            label->setOutline(kStyles[i % 3], 6);
        }
    }
    // Moves the map down by five pages: page 5 then covers heights 0 to 960 and page 6 covers 960
    // to 1920, which fills the screen.
    map->setPosition(0, -960 * 5);
    kit.run(0.1f);
    const Renderer::Counters all = kit.app().renderer().counters();
    // Hides by hand what is out of view, as a yardstick for what the renderer leaves out by itself
    // in the run before.
    for (int p = 0; p < kPages; ++p)
        pages[p]->setVisible(p == 5 || p == 6);
    kit.run(0.1f);
    const Renderer::Counters inView = kit.app().renderer().counters();
    // Drawing all 17 pages would give about 17 / 2 = 8.5; the 0.2 above 1 is room for nodes at the
    // edges.
    report.atMost("quads, for each one in view", double(all.quads) / inView.quads, 1.2);
    report.atMost("draw calls", all.drawCalls, 20);
}

void board(Report& report, TestKit& kit) {
    report.scene("Board: 81 pieces, 140 tiles, tile mask, 200 bursts of 30 particles");
    const auto pieces = sheet(24, 100, {220, 60, 60}), tiles = sheet(16, 110, {60, 60, 120});
    // Nine columns and nine rows, 110 apart: cell 10 is column 1, row 1, at (210, 610). From 81 on
    // the cells repeat, so the later tiles and bursts lie on earlier ones.
    const auto cell = [](int i) { return Vec2{100 + float(i % 9) * 110, 500 + float(i / 9 % 9) * 110}; };
    // The mask is a node with a tile on each of the 81 cells, and clip shows its children, the
    // pieces, only where the mask has something.
    Node* mask = make<Node>();
    auto* clip = make<ClipNode>(mask);
    for (int i = 0; i < 81; ++i)
        put(mask, make<Sprite>(tiles[0].get()), cell(i).x, cell(i).y);
    for (int i = 0; i < 140; ++i)
        put(kit.scene(), make<Sprite>(tiles[i % 16].get()), cell(i).x, cell(i).y);
    kit.scene()->add(clip);
    for (int i = 0; i < 81; ++i)
        put(clip, make<Sprite>(pieces[i % 24].get()), cell(i).x, cell(i).y);

    // Bursts take one of eight textures at random, so those that follow each other often differ. A
    // draw call for each burst would come to 200, far above the 20 allowed.
    constexpr int kTextures = 8;
    std::vector<Ptr<Emitter>> bursts;
    std::vector<Ptr<Texture2D>> textures;
    for (int i = 0; i < kTextures; ++i)
        textures.push_back(make<Texture2D>(Image::create(16, 16, {255, 200, 100}).get()));
    const Value::Map settings{{"maxParticles", 30},   {"particleLifespan", 0.4}, {"duration", 0.05},
                              {"emissionRate", 2000}, {"startParticleSize", 12}, {"speed", 200},
                              {"angleVariance", 180}, {"startColorAlpha", 1},    {"startColorRed", 1}};
    for (int i = 0; i < 200; ++i) {
        bursts.push_back(make<Emitter>(settings));
        bursts.back()->setTexture(textures[Random::below(kTextures)].get());
        put(kit.scene(), bursts.back().get(), cell(i).x, cell(i).y);
    }
    // At 2,000 a second the 30 particles are out after 0.015 s, and they live for 0.4 s, so at 0.2
    // s all of them are there.
    kit.run(0.2f);
    report.atMost("draw calls", kit.app().renderer().counters().drawCalls, 20);
    // The bursts have equal settings, so the first speaks for all: 30 times 200 is 6,000.
    report.atLeast("particles", double(bursts[0]->living()) * 200, 6000);
    // Brings the clock to 0.6 s, past the 0.45 s at which the last particle can die, so the
    // restart begins with spent bursts.
    kit.run(0.4f);

    const int64_t before = allocated().count;
    // The same emitters are used again and may not ask for memory a second time.
    for (const auto& burst : bursts)
        burst->restart();
    kit.run(0.5f);
    report.atMost("allocations of later bursts", double(allocated().count - before), 0);
}

void clockText(Report& report, TestKit& kit) {
    report.scene("Clock text changed each frame for 60 s");
    auto* label = put(kit.scene(), make<Label>("", "", 60.0f), 540, 960);
    kit.frame();
    const Counters before = counters;
    char text[16];
    for (int i = 0; i < 3600; ++i) {
        // Each frame moves the clock on by a whole second, from 00:00:00 to 00:59:59; frame 754
        // shows 00:12:34. So the text differs in every one of the 3,600 frames.
        std::snprintf(text, sizeof text, "%02d:%02d:%02d", i / 3600, i / 60 % 60, i % 60);
        label->setString(text);
        kit.frame();
    }
    // Ten digits and the colon are 11 glyphs. More than 12 would mean that known glyphs are made
    // again.
    report.atMost("new glyphs", double(counters.newGlyphs - before.newGlyphs), 12);
}

} // namespace bench
