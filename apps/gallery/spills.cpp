/*
 * Finds texts that stick out of the screen or of the sprite beneath them, or that overlap another
 * text. A Survey walks the scene once, in drawing order, while it is constructed: sprites become
 * plates, labels become words with the topmost plate that fits, and a colour layer or sprite drawn
 * later drops the words whose middle it hides. Only then does report() compare the words that are
 * left with the screen, their plate and each other. A fault is told only if the text may come from
 * DataMultiLanguage.
 */
#include "apps/gallery/spills.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/clip.h"
#include "engine/label.h"
#include "engine/layer.h"
#include "engine/screen.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/testkit.h"
#include "ui/UiUtils.h"
#include "ui/nodes/Lettering.h"

using namespace engine;

namespace {

constexpr float kTolerance = 3;    // units
constexpr uint8_t kSeenAlpha = 60; // fainter things neither carry a text nor are read

struct Plate {
    std::string name;
    Rect area;
};

struct Words {
    // Not owned: the label must live until report() is done, which reads its string again.
    const Label* label = nullptr;
    Rect area;
    float line = 0; // the height of one
    Plate plate;    // what they lie on
};

// Adds up what sticks out on both sides: -5 to 110 in an outer area of 0 to 100 gives 5 + 10 = 15.
// A side that stays within counts as 0, so spare room there doesn't make up for the other.
float widthBeyond(const Rect& inner, const Rect& outer) {
    return std::max(outer.minX() - inner.minX(), 0.0f) + std::max(inner.maxX() - outer.maxX(), 0.0f);
}

float heightBeyond(const Rect& inner, const Rect& outer) {
    return std::max(outer.minY() - inner.minY(), 0.0f) + std::max(inner.maxY() - outer.maxY(), 0.0f);
}

Vec2 middleOf(const Rect& area) {
    return {area.midX(), area.midY()};
}

// What a format's values stand for may be anything.
bool couldSay(std::string_view text, std::string_view format) {
    size_t at = 0, letters = 0;
    bool open = false;
    while (!format.empty()) {
        // A placeholder that isn't there gives npos, the largest value, so the nearest one wins,
        // or else the end of the format.
        const size_t mark = std::min({format.find("%d"), format.find("%s"), format.find("[I]"),
                                      format.find("{0}"), format.find("{1}"), format.size()});
        const std::string_view piece = format.substr(0, mark);
        const size_t found = text.find(piece, at);
        // The first piece must start the text. A later one follows a placeholder and may stand
        // anywhere behind the piece before it.
        if (found == std::string_view::npos || (!open && found != at)) return false;
        at = found + piece.size();
        letters += piece.size();
        open = mark < format.size();
        // After the last piece mark equals the format's size, so open must be tested before
        // format[mark] is read.
        format.remove_prefix(std::min(format.size(), mark + (open && format[mark] == '%' ? 2 : 3)));
    }
    // "Level %d" matches "Level 12": six letters agree and the format ends open. "%d/%d" has one
    // letter of its own and so matches nothing.
    return letters > 2 && (open || at == text.size());
}

std::string keysOf(std::string_view text) {
    std::string keys;
    for (const auto& [key, value] : DataMultiLanguage)
        if (value.text.size() > 1 &&
            (couldSay(text, value.text) || couldSay(text, ui::shownText(key, "INSANIBU.TTF"))))
            keys += (keys.empty() ? "" : ", ") + key;
    return keys;
}

// The lines themselves, also where they leave their box. The label keeps no box.
Rect areaOf(Label& label) {
    constexpr float kRounding = 0.5f;
    const Affine world = label.world();
    // Read before the box goes, because contentSize() then gives the size of the lines.
    const Size box = label.contentSize();
    label.setMaxLineWidth(box.width + kRounding);
    label.setBox({});
    const Size taken = label.contentSize();
    // Centres the lines on the former box: 60 high in a box of 40, they reach from -10 to 50.
    return world.apply(Rect{{(box.width - taken.width) / 2, (box.height - taken.height) / 2}, taken});
}

// All that is seen of a screen, from the bottom up.
class Survey {
public:
    explicit Survey(std::string screen)
        : m_screen(std::move(screen)) {
        Stage::scene()->inDrawingOrder([this](Node& node) {
            if (node.visibleInTree() && node.shownColor().a >= kSeenAlpha) look(node);
        });
    }

    std::string report() {
        for (const Words& words : m_words) {
            expectInside(words, {"the screen", Screen::visible()});
            if (!words.plate.name.empty()) expectInside(words, words.plate);
            for (const Words* other = &words + 1; other != m_words.data() + m_words.size(); ++other)
                expectApart(words, *other);
        }
        return m_text;
    }

private:
    void look(Node& node) {
        const Rect area = node.world().apply(Rect{{}, node.contentSize()});
        if (dynamic_cast<ColorLayer*>(&node)) {
            cover(area);
        } else if (auto* label = dynamic_cast<Label*>(&node)) {
            if (!label->string().empty()) read(*label);
        } else if (auto* sprite = dynamic_cast<Sprite*>(&node); sprite && sprite->frame()) {
            // The words known so far were drawn earlier, so they lie under this sprite; those read
            // later may lie on it.
            cover(area);
            const Node* panel = node.parent(); // of which it may be a mirrored piece
            const bool whole = !panel || UiUtils::checkPieceStyle(panel) < 0;
            m_plates.push_back({sprite->frame()->name(),
                                whole ? area : panel->world().apply(Rect{{}, panel->contentSize()})});
        }
    }

    // Whatever lies under it belongs to another screen, or to nobody.
    void cover(const Rect& area) {
        std::erase_if(m_words, [&](const Words& words) { return area.contains(middleOf(words.area)); });
    }

    void read(Label& label) {
        Words words{.label = &label, .area = areaOf(label)};
        // At least one line, so that nothing is divided by zero.
        words.line = words.area.size.height / static_cast<float>(std::max(label.lines(), 1));
        for (const Node* above = label.parent(); above; above = above->parent()) {
            if (dynamic_cast<const ClipNode*>(above)) return; // it runs through a strip
            const bool clips = dynamic_cast<const ClipRectangle*>(above);
            const Rect window = above->world().apply(Rect{{}, above->contentSize()});
            // A text scrolled out of the window, or cut at its top or bottom, is no fault. One
            // that leaves it sideways is still judged.
            if (clips && (!window.contains(middleOf(words.area)) || heightBeyond(words.area, window) > 0))
                return;
        }
        if (!Screen::visible().contains(middleOf(words.area))) return;
        const auto carries = [&](const Plate& plate) {
            constexpr float kMostBeyond = 1.6f, kLowest = 0.7f; // else it is a picture beside or behind them
            return plate.area.contains(middleOf(words.area)) &&
                   words.area.size.width < kMostBeyond * plate.area.size.width &&
                   words.line * kLowest < plate.area.size.height;
        };
        // Backwards, since the plates stand in drawing order and the topmost one counts.
        const auto plate = std::find_if(m_plates.rbegin(), m_plates.rend(), carries);
        if (plate != m_plates.rend()) words.plate = *plate;
        m_words.push_back(words);
    }

    void expectInside(const Words& words, const Plate& plate) {
        const float wide = widthBeyond(words.area, plate.area);
        // Lines leave some air above and below their letters.
        const float high = heightBeyond(words.area, plate.area) - words.line * 0.4f;
        if (wide > kTolerance) tell(words, std::lround(wide), "wider than " + plate.name);
        if (high > kTolerance) tell(words, std::lround(high), "higher than " + plate.name);
    }

    void expectApart(const Words& words, const Words& other) {
        if (words.label->string() == other.label->string()) return; // one is the other's shadow
        const Rect &a = words.area, &b = other.area;
        // Width and height of the part they share, negative when they lie apart: 0 to 100 and 90
        // to 200 share 10.
        const float wide = std::min(a.maxX(), b.maxX()) - std::max(a.minX(), b.minX());
        const float high = std::min(a.maxY(), b.maxY()) - std::max(a.minY(), b.minY());
        if (wide > kTolerance && high > std::min(words.line, other.line) * 0.4f)
            tell(words, std::lround(wide), "over \"" + other.label->string() + "\"");
    }

    void tell(const Words& words, long units, const std::string& fault) {
        std::string text = words.label->string();
        // Looked up before the line breaks are replaced, as the texts of the table are compared
        // with the label's own.
        const std::string keys = keysOf(text);
        if (keys.empty()) return; // a number or a name
        std::ranges::replace(text, '\n', '|');
        m_text +=
            m_screen + ": " + std::to_string(units) + " " + fault + ": \"" + text + "\" (" + keys + ")\n";
    }

    std::vector<Plate> m_plates;
    std::vector<Words> m_words;
    std::string m_screen, m_text;
};

} // namespace

std::string findSpills(const std::string& screen) {
    return Survey(screen).report();
}
