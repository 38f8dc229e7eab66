/*
 * Drives an app one frame at a time on a clock that only frames move, and finds or describes the
 * nodes of its scene. Each input is handed to Input and followed by a frame. Searches, text lists
 * and dumps all walk the tree in drawing order and judge nodes with the helpers at the top. The
 * frozen clock belongs to the whole program, so two kits at once would disturb each other.
 */
#include "engine/testkit.h"

#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <cxxabi.h>
#include <dlfcn.h>
#include <filesystem>
#include <link.h>
#include <typeinfo>

#include "base/clock.h"
#include "engine/label.h"
#include "engine/skeleton.h"
#include "engine/sprite.h"
#include "engine/widgets/atlas_text.h"

namespace engine {

namespace {

// Graphics drivers keep some memory until the program ends. The leak checker can tell that only while
// they are loaded, so they stay.
void keepDriversLoaded() {
    dl_iterate_phdr(
        [](dl_phdr_info* library, size_t, void*) {
            // RTLD_NOLOAD loads nothing new: it only finds what is already there, and
            // RTLD_NODELETE then pins it. The callback returns 0 because any other value ends the
            // walk.
            dlopen(library->dlpi_name, RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
            return 0;
        },
        nullptr);
}

std::string textOf(const Node& node) {
    if (const auto* label = dynamic_cast<const Label*>(&node)) return label->string();
    const auto* letters = dynamic_cast<const AtlasText*>(&node);
    return letters ? letters->string() : "";
}

// The name of a frame, of a picture's file or of the animation that plays.
std::string pictureOf(const Node& node) {
    if (const auto* skeleton = dynamic_cast<const Skeleton*>(&node))
        return std::string(skeleton->animation());
    const auto* sprite = dynamic_cast<const Sprite*>(&node);
    if (!sprite || !sprite->frame()) return "";
    // A frame without a name goes by its file: "ui/gold.png" gives "gold.png". Without a slash,
    // rfind gives npos, and npos + 1 is 0, so the whole name stays.
    if (!sprite->frame()->name().empty()) return sprite->frame()->name();
    const std::string& file = sprite->texture()->file();
    return file.substr(file.rfind('/') + 1);
}

// The last part must be the node's own name; the rest may fit any ancestor up to and including
// `root`. For "shop/close" on a "close" in a "panel" in a "shop", the rest fails at "panel" and
// fits at "shop". The node must lie in the tree of `root`, or the climb runs past the top.
bool hasPath(const Node& node, std::string_view path, const Node* root) {
    const size_t cut = path.rfind('/');
    if (node.name() == path) return true;
    if (cut == std::string_view::npos || node.name() != path.substr(cut + 1)) return false;
    for (const Node* below = &node; below != root; below = below->parent())
        if (hasPath(*below->parent(), path.substr(0, cut), root)) return true;
    return false;
}

Node* topmost(Node* root, const std::function<bool(const Node&)>& fits) {
    Node* found = nullptr;
    if (!root) return nullptr;
    root->inDrawingOrder([&](Node& node) {
        // A later match replaces an earlier one, except where it is hidden and the earlier one
        // shows.
        if (fits(node) && (!found || node.visibleInTree() || !found->visibleInTree())) found = &node;
    });
    return found;
}

std::string line(const Node& node) {
    const Vec2 at = node.position();
    const Size size = node.contentSize();
    char text[200];
    // Text beyond the buffer is cut off, so a very long name loses its end and the numbers behind
    // it.
    std::snprintf(text, sizeof text, "%s '%s' (%g, %g) %g x %g", TestKit::kindOf(node).c_str(),
                  node.name().c_str(), at.x, at.y, size.width, size.height);
    std::string result = text;
    if (const std::string says = textOf(node); !says.empty()) result += " \"" + says + '"';
    if (const std::string shows = pictureOf(node); !shows.empty()) result += " [" + shows + ']';
    const auto note = [&](const char* what, double value, double usual) {
        if (value == usual) return;
        std::snprintf(text, sizeof text, " %s %g", what, value);
        result += text;
    };
    note("scale", node.scaleX(), 1);
    // Measured against the width's scale, so an even scale of 2 is noted once, as "scale 2".
    note("high", node.scaleY(), node.scaleX());
    note("turned", node.rotation(), 0);
    note("opacity", node.opacity(), 255);
    note("z", node.z(), 0);
    note("global z", node.globalZ(), 0);
    if (!node.visible()) result += " hidden";
    return result;
}

} // namespace

TestKit::TestKit(int width, int height, std::unique_ptr<App> app, int64_t nowMs)
    : m_app(std::move(app)) {
    // Comes before open, so that the app already starts at the given time.
    Clock::freeze(nowMs);
    m_app->setDrawing(false);
    m_app->open({.width = width, .height = height, .headless = true});
    // Comes after open, since only libraries loaded by then can be pinned.
    keepDriversLoaded();
    if (Stage::scene()) return;
    Stage::replace(make<Scene>());
    // Called directly, so the scene is there before the first frame.
    Stage::changeScene();
}

TestKit::~TestKit() {
    // The app goes first, while the clock still stands.
    m_app = nullptr;
    Clock::reset();
}

void TestKit::frame(float dt) {
    // The clock moves first, so the frame already sees its new time.
    Clock::pass(dt);
    m_app->frame(dt);
}

void TestKit::run(float seconds) {
    // Rounded to whole frames: 0.5 s gives 30, and less than half a frame gives none.
    for (int frames = static_cast<int>(std::lround(seconds * 60)); frames > 0; --frames)
        frame();
}

bool TestKit::runUntil(const std::function<bool()>& done, float seconds) {
    // The condition is asked before the first frame and once more after the last. If it holds at
    // once no frame runs; 10 s allow 600.
    for (int frames = static_cast<int>(std::lround(seconds * 60)); !done(); --frames) {
        if (frames <= 0) return false;
        frame();
    }
    return true;
}

void TestKit::down(Vec2 point, int finger) {
    Input::touch(Input::Phase::Began, finger, point);
    frame();
}

void TestKit::move(Vec2 point, int finger) {
    Input::touch(Input::Phase::Moved, finger, point);
    frame();
}

void TestKit::up(Vec2 point, int finger) {
    Input::touch(Input::Phase::Ended, finger, point);
    frame();
}

// Takes two frames, one for each half of the touch.
void TestKit::tap(Vec2 point) {
    down(point);
    up(point);
}

bool TestKit::tap(const Node* node) {
    if (!node || !node->onStage() || !node->visibleInTree()) return false;
    const Vec2 point = middle(*node);
    // Only the middle counts: a node that is partly on the screen is refused if its middle is not.
    if (!Screen::visible().contains(point)) return false;
    tap(point);
    return true;
}

void TestKit::drag(Vec2 from, Vec2 to, int steps) {
    down(from);
    // The last move lands on `to` itself: from 0 to 100 in 5 steps, it goes 20, 40, 60, 80, 100.
    // With the press and the release that takes 7 frames.
    for (int i = 1; i <= steps; ++i)
        move(from + (to - from) * (static_cast<float>(i) / static_cast<float>(steps)));
    up(to);
}

void TestKit::key(Key key) {
    Input::key(key);
    frame();
}

void TestKit::type(std::string_view text) {
    Input::text(text);
    frame();
}

bool TestKit::savePicture(const std::string& path) {
    const Ptr<Image> image = picture();
    std::filesystem::create_directories(std::filesystem::path(path).parent_path());
    return image && image->savePng(path);
}

Color4B TestKit::pixel(Vec2 point) {
    const Ptr<Image> image = picture();
    if (!image) return {0, 0, 0, 0};
    const Vec2 corner = Screen::viewport().origin;
    const float scale = Screen::scale();
    // Points count from the bottom, picture rows from the top. At scale 1, without a margin and
    // with a height of 960, y = 0 is row 959.
    return image->pixel(static_cast<int>(corner.x + point.x * scale),
                        image->height() - 1 - static_cast<int>(corner.y + point.y * scale));
}

Node* TestKit::find(std::string_view path, Node* root) {
    if (!root) root = Stage::scene();
    return topmost(root, [&](const Node& node) { return hasPath(node, path, root); });
}

Node* TestKit::findText(std::string_view text, Node* root) {
    return topmost(root ? root : Stage::scene(), [&](const Node& node) { return textOf(node) == text; });
}

std::vector<std::string> TestKit::texts(Node& root) {
    std::vector<std::string> shown;
    root.inDrawingOrder([&](Node& node) {
        if (std::string text = textOf(node); !text.empty() && node.visibleInTree())
            shown.push_back(std::move(text));
    });
    return shown;
}

Vec2 TestKit::middle(const Node& node) {
    return node.toWorld({node.contentSize().width / 2, node.contentSize().height / 2});
}

std::string TestKit::kindOf(const Node& node) {
    int status = 0;
    // The text is allocated with malloc and must be freed here. On failure it is null, which free
    // accepts, and the raw name is used.
    char* readable = abi::__cxa_demangle(typeid(node).name(), nullptr, nullptr, &status);
    std::string kind = status == 0 ? readable : typeid(node).name();
    std::free(readable);
    // Drops the namespaces: "engine::Sprite" becomes "Sprite".
    return kind.substr(kind.rfind(':') + 1);
}

std::string TestKit::dump(Node& root) {
    std::string result;
    root.inDrawingOrder([&](Node& node) {
        // One indent for each step up to `root`, which itself stands at the margin, however deep
        // it lies in the scene.
        for (const Node* above = &node; above != &root; above = above->parent())
            result += "  ";
        result += line(node) + "\n";
    });
    return result;
}

} // namespace engine
