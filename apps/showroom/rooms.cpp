/*
 * Furnishes the demonstration scenes, each by a function that fills the scene it is handed. Small
 * helpers make the squares, labels and buttons, add them to their parent and return them for
 * further changes. The table in rooms() at the end joins names to functions, and a scene is
 * reached only through it.
 */
#include "showroom.h"

#include <algorithm>
#include <string>

#include "engine/action.h"
#include "engine/clip.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/layer.h"
#include "engine/particles.h"
#include "engine/texture.h"
#include "engine/widgets/check_box.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/scroll_view.h"

using namespace engine;

namespace {

Node* square(Node& parent, Vec2 place, float side, Color4B color) {
    auto* made = make<ColorLayer>(color, Size{side, side});
    made->setAnchor({0.5f, 0.5f});
    // Half a side is taken off so that place names the middle: a square of 420 at (540, 1300) gets
    // the position (330, 1090).
    made->setPosition(place - Vec2{side / 2, side / 2});
    parent.add(made);
    return made;
}

Label* text(Node& parent, Vec2 place, std::string_view words, float size) {
    auto* made = make<Label>(words, "", size);
    // With this anchor, place is the left end of the words at half their height.
    made->setAnchor({0, 0.5f});
    made->setPosition(place);
    parent.add(made);
    return made;
}

// A button that is a plain panel with a word on it.
Button* panel(Node& parent, Vec2 place, Size size, std::string_view word) {
    auto* made = make<Button>();
    made->setContentSize(size);
    made->setPosition(place);
    auto* ground = make<ColorLayer>(Color4B(70, 110, 170), size);
    // The negative order puts the ground behind the word.
    made->add(ground, -1);
    Label* label = text(*made, {}, word, 44);
    // text() has set an anchor at the left, so both anchor and position are set again to centre
    // the word.
    label->setAnchor({0.5f, 0.5f});
    label->setPositionInParent({0.5f, 0.5f});
    parent.add(made);
    return made;
}

// The same way, once with each easing.
void moves(Scene& scene) {
    const struct {
        const char* name;
        Ease ease;
        float parameter;
    } kinds[] = {
        {"sine in", Ease::SineIn, 0}, {"sine out", Ease::SineOut, 0}, {"sine in and out", Ease::SineInOut, 0},
        {"back in", Ease::BackIn, 0}, {"back out", Ease::BackOut, 0}, {"back in and out", Ease::BackInOut, 0},
        {"in, cubed", Ease::In, 3},   {"out, cubed", Ease::Out, 3},   {"elastic out", Ease::ElasticOut, 0.3f},
    };
    // Nine rows at steps of 180 run from 1750 down to 310.
    float y = 1750;
    for (const auto& [name, ease, parameter] : kinds) {
        text(scene, {60, y + 50}, name, 36);
        Node* runner = square(scene, {200, y}, 70, {255, 170, 40});
        // The way back is the same move with the sign turned, so a round ends where it began and
        // the runner does not drift however long it repeats.
        const auto way = [&](float x) { return act::ease(ease, act::moveBy(1, {x, 0}), parameter); };
        const auto pause = [] { return act::delay(0.6f); };
        runner->run(act::forever(act::sequence({way(650), pause(), way(-650), pause()})));
        // One turn takes as long as one round: 1 + 0.6 + 1 + 0.6 = 3.2 seconds.
        runner->run(act::forever(act::rotateBy(3.2f, 360)));
        y -= 180;
    }
}

// A cover swallows all touches but those of the lifted button.
void touches(Scene& scene) {
    Label* said = text(scene, {100, 1500}, "One button is lifted over the cover.", 48);
    for (int i = 0; i < 3; ++i) {
        Button* button = panel(scene, {540, 1200 - 200.0f * static_cast<float>(i)}, {500, 140}, "tap me");
        button->setHandler([said, i](Button*, Button::Event event) {
            // The event's value is the index, so these words must keep the order of Button::Event.
            const char* kinds[] = {"began", "moved", "released", "cancelled"};
            said->setString("Button " + std::to_string(i + 1) + ": " + kinds[static_cast<int>(event)]);
        });
        // Only the middle button is lifted. Its ground and its word get the same order as the
        // button, so that they too show above the cover.
        if (i != 1) continue;
        button->setGlobalZ(10);
        for (const Ptr<Node>& child : button->children())
            child->setGlobalZ(10);
    }
    // Added after the buttons, the cover lies over those that were not lifted. Its listener claims
    // a touch by returning true.
    auto* cover = make<ColorLayer>(Color4B(0, 0, 0, 150));
    listenForTouches(cover, true, [](Touch*, Event*) { return true; });
    scene.add(cover);
}

void list(Scene& scene) {
    constexpr float kRow = 150;
    constexpr int kRows = 40;
    Label* said = text(scene, {100, 1700}, "Drag, throw, tap", 48);
    auto* view = make<ScrollView>(Size{800, 1300});
    view->setPosition(140, 250);
    view->setInnerSize({800, kRow * kRows});
    scene.add(view);
    for (int i = 0; i < kRows; ++i) {
        // Heights count from the bottom, so the rows are laid from the top down: of 6000 in all,
        // row 1 has its middle at 5925 and row 40 at 75.
        const float y = view->innerSize().height - kRow * (static_cast<float>(i) + 0.5f);
        const std::string name = "Row " + std::to_string(i + 1);
        // The panel is 14 lower than its row, which leaves a gap between neighbours.
        panel(*view, {400, y}, {780, kRow - 14}, name)
            ->setHandler([said, name](Button*, Button::Event event) {
                // Only a release counts as a tap; a press that ends as cancelled leaves the text
                // alone.
                if (event == Button::Event::Released) said->setString(name);
            });
    }
}

void words(Scene& scene) {
    text(scene, {80, 1700}, "Crème brûlée, naïve façade", 60);
    // Several scripts and signs share one label, so a glyph that the fonts lack is noticed at
    // once.
    text(scene, {80, 1580}, "开心消除 · パズル · ภาษาไทย · ∞ ₹", 60);
    Label* outlined = text(scene, {80, 1400}, "Outline and shadow", 90);
    outlined->setOutline({120, 40, 0}, 6);
    outlined->setShadow({0, 0, 0, 160}, {4, -8}, 2);
    outlined->setTextColor({255, 230, 90});
    Label* boxed = text(scene, {80, 1000},
                        "A text in a box breaks its lines at blanks, and stands in their middle.", 54);
    boxed->setBox({600, 0});
    boxed->setAlign(Align::Centre);
    auto* field = make<EditBox>(Size{900, 110});
    // The ground goes behind what is typed, hence the negative order.
    field->add(make<ColorLayer>(Color4B(60, 60, 80), Size{900, 110}), -2);
    field->setPosition(540, 800);
    field->setPlaceholder("Type here");
    field->setPlaceholderColor({160, 160, 160});
    field->setFont("", 60);
    scene.add(field);
}

// A dark cover with a turning hole, and a picture that shows only through moving shapes.
void masks(Scene& scene) {
    for (int i = 0; i < 40; ++i) {
        // The shade runs from 60 to 216 and so fits a byte. With more than 49 squares it would
        // pass 255 and wrap around.
        const auto shade = static_cast<uint8_t>(60 + 4 * i);
        // Five squares to a row: number 7 stands in column 2 of row 1, at (540, 580).
        square(scene, {100 + 220.0f * static_cast<float>(i % 5), 400 + 180.0f * static_cast<float>(i / 5)},
               160, {shade, 200, static_cast<uint8_t>(255 - shade)});
    }
    auto* holes = make<Node>();
    Node* turning = square(*holes, {540, 1300}, 420, {255, 255, 255});
    turning->run(act::forever(act::rotateBy(4, 360)));
    Node* moving = square(*holes, {250, 650}, 260, {255, 255, 255});
    moving->run(act::forever(act::sequence({act::moveBy(1.5f, {500, 0}), act::moveBy(1.5f, {-500, 0})})));
    // The shapes are handed to the clip and not added to the scene, so they serve as its mask.
    // Their actions keep the holes moving.
    auto* clip = make<ClipNode>(holes);
    // Inverted, the clip draws the cover everywhere but in the shapes, and the squares behind show
    // through there.
    clip->setInverted(true);
    clip->add(make<ColorLayer>(Color4B(10, 10, 30, 230)));
    scene.add(clip);
}

Texture2D* softDot() {
    constexpr int kSide = 32;
    const Ptr<Image> image = Image::create(kSide, kSide);
    for (int y = 0; y < kSide; ++y)
        for (int x = 0; x < kSide; ++x) {
            // The distance from the middle is measured in half sides: 0 at (16, 16), 0.5 at (8,
            // 16), which gives an alpha of 127, and about 1.41 at the corner. The maximum below
            // keeps the corners at 0, as a negative value would not fit the byte.
            const float away = Vec2(x, y).distance({kSide / 2, kSide / 2}) / (kSide / 2);
            image->fill(x, y, 1, 1, {255, 255, 255, static_cast<uint8_t>(255 * std::max(0.0f, 1 - away))});
        }
    return make<Texture2D>(image.get());
}

void sparks(Scene& scene) {
    Texture2D* dot = softDot();
    // The three emitters share one texture and differ in place, angle, red and blue. The emitter
    // is returned so that a caller can also set it moving.
    const auto emitter = [&scene, dot](Vec2 place, double angle, double red, double blue) {
        const Value::Map settings{
            {"maxParticles", Value(400)},
            {"emissionRate", Value(150)},
            {"duration", Value(-1)},
            {"particleLifespan", Value(2)},
            {"particleLifespanVariance", Value(0.8)},
            {"angle", Value(angle)},
            {"angleVariance", Value(20)},
            {"speed", Value(600)},
            {"speedVariance", Value(200)},
            {"gravityy", Value(-500)},
            {"startParticleSize", Value(34)},
            {"finishParticleSize", Value(4)},
            {"startColorRed", Value(red)},
            {"startColorGreen", Value(0.6)},
            {"startColorBlue", Value(blue)},
            {"startColorAlpha", Value(1)},
            {"finishColorRed", Value(red)},
            {"finishColorBlue", Value(blue)},
            {"finishColorAlpha", Value(0)},
            {"blendFuncSource", Value(770)},
            {"blendFuncDestination", Value(1)},
        };
        auto* made = make<Emitter>(settings);
        made->setTexture(dot);
        made->setPosition(place);
        scene.add(made);
        return made;
    };
    // The two lower fountains mirror each other about the middle at 540, and their angles of 70
    // and 110 lean them inwards.
    emitter({200, 700}, 70, 1, 0.2);
    emitter({880, 700}, 110, 0.3, 1);
    emitter({300, 1400}, 90, 0.9, 0.9)
        ->run(act::forever(act::sequence({act::moveBy(1, {480, 0}), act::moveBy(1, {-480, 0})})));
}

} // namespace

const std::vector<showroom::Room>& showroom::rooms() {
    // Built at the first call and kept until the program ends, so references to a room stay valid.
    // The order here is the order of showing, and each name also becomes the file name of a
    // picture, so two rooms must not share one.
    static const std::vector<Room> all = {
        {"moves", moves}, {"touches", touches}, {"list", list},
        {"words", words}, {"masks", masks},     {"sparks", sparks},
    };
    return all;
}
