/*
 * Draws simple pictures from a JSON list of names: round icons, striped pages, and skeletons with
 * their atlas and texture. writePictures() goes through the three kinds in turn, and forEach()
 * expands each entry into the names for one call of the drawing code. Colours come from the names
 * alone, so a second run draws the same. The first failure that is answered with false ends the
 * whole run.
 */
#include "pack.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "base/files.h"
#include "base/json.h"
#include "base/log.h"
#include "engine/image.h"

namespace fs = std::filesystem;
namespace json = engine::json;
using engine::Color4B;
using engine::Image;

namespace {

constexpr int kIcon = 128;
constexpr int kPageWidth = 1440, kPageHeight = 1920, kBand = 160;

// The same name, the same colour.
Color4B colourOf(const std::string& name) {
    // This is the 32-bit FNV-1a hash, which relies on unsigned overflow wrapping round.
    uint32_t sum = 2166136261u;
    for (const char c : name)
        sum = (sum ^ uint8_t(c)) * 16777619u;
    // Each channel takes seven bits of its own and lies between 96 and 223, so it is neither very
    // dark nor very bright.
    return {uint8_t(96 + (sum & 127)), uint8_t(96 + (sum >> 8 & 127)), uint8_t(96 + (sum >> 16 & 127)), 255};
}

engine::Ptr<Image> drawIcon(Color4B colour) {
    auto icon = Image::create(kIcon, kIcon);
    constexpr int radius = kIcon / 2;
    for (int y = 0; y < kIcon; ++y) {
        const int height = y - radius;
        // Half the width of the disc in this row: for y = 32 it is the root of 4096 - 1024, cut to
        // 55, so the row starts at 9 and is 110 wide. Row 0 gets no width.
        const int half = int(std::sqrt(double(radius * radius - height * height)));
        icon->fill(radius - half, y, 2 * half, 1, colour);
    }
    return icon;
}

engine::Ptr<Image> drawPage(Color4B colour) {
    auto page = Image::create(kPageWidth, kPageHeight, colour);
    // Channels from colourOf() are at least 96, so taking 16 away cannot wrap below zero.
    const Color4B darker{uint8_t(colour.r - 16), uint8_t(colour.g - 16), uint8_t(colour.b - 16), 255};
    // Every other band is darker, starting at the top: six of them, the last from 1600 to 1760.
    for (int y = 0; y < kPageHeight; y += 2 * kBand)
        page->fill(0, y, kPageWidth, kBand, darker);
    return page;
}

// Pages are big, so the first few are drawn and the others copied from them. Readers tell the format by
// the content: a name may end as it likes.
class Pages {
public:
    bool write(const fs::path& shown, const fs::path& preloaded) {
        fs::create_directories(shown.parent_path());
        if (m_count < kDrawn) {
            if (!drawPage(colourOf(shown.filename()))->saveJpg(shown.string())) return false;
            m_drawn[m_count] = shown;
        } else {
            // The sixth page copies the first, the seventh the second, and so on, colour included.
            // The drawn files must therefore stay in place until the last page is written. Copying
            // onto an existing file throws.
            fs::copy_file(m_drawn[m_count % kDrawn], shown);
        }
        ++m_count;
        return fs::copy_file(shown, preloaded);
    }

private:
    static constexpr size_t kDrawn = 5;
    fs::path m_drawn[kDrawn];
    size_t m_count = 0;
};

// A figure of one picture that swells a little, with its atlas and its texture.
bool writeSkeleton(const fs::path& pack, const std::string& name, const std::string& atlas) {
    std::string skeleton =
        "{'bones':[{'name':'root'},{'name':'body','parent':'root'}],"
        "'slots':[{'name':'body','bone':'body','attachment':'body'}],"
        "'skins':{'default':{'body':{'body':{'width':128,'height':128}}}},"
        "'animations':{'breath':{'bones':{'body':{'scale':[{'time':0,'x':1,'y':1},{'time':1,'x':1.1,'y':1.1},"
        "{'time':2,'x':1,'y':1}]}}}}}";
    // Single quotes keep the text above readable; JSON needs double ones, so the text cannot hold
    // a real apostrophe.
    std::replace(skeleton.begin(), skeleton.end(), '\'', '"');
    // The region must be called "body" like the attachment, and its size must match kIcon, which
    // the drawn texture has.
    const std::string page = "\n" + atlas +
                             ".webp\nsize: 128,128\nformat: RGBA8888\nfilter: Linear,Linear\nrepeat: none\n"
                             "body\n  rotate: false\n  xy: 0, 0\n  size: 128, 128\n  orig: 128, 128\n"
                             "  offset: 0, 0\n  index: -1\n";
    return engine::Files::write((pack / name).string(), skeleton) &&
           engine::Files::write((pack / (atlas + ".atlas")).string(), page) &&
           drawIcon(colourOf(name))->savePng((pack / (atlas + ".webp")).string());
}

// Calls `make` with the names of an entry, once for each word of the list that they mention.
using Names = std::vector<std::string>;
// The mark is looked for in the first name. With the list x of "red" and "blue", the names "a_{x}"
// and "b_{x}" lead to two calls: "a_red" with "b_red", then "a_blue" with "b_blue". Without a mark
// there is one call, with an empty list none.
bool forEach(const json::Value& lists, const json::Value& entry,
             const std::function<bool(const Names&)>& make) {
    Names names;
    if (entry.IsString()) names.push_back(json::toText(entry));
    for (size_t i = 0; i < json::size(entry); ++i)
        names.push_back(json::toText(json::element(entry, i)));

    // An entry without names throws here.
    const size_t open = names.at(0).find('{'), close = names[0].find('}');
    if (open == std::string::npos) return make(names);
    const std::string mark = names[0].substr(open, close - open + 1);
    const json::Value& words = json::member(lists, mark.substr(1, mark.size() - 2));
    for (size_t i = 0; i < json::size(words); ++i) {
        Names filled = names;
        for (std::string& name : filled) {
            // Each name must hold the mark, or replace() throws; only its first occurrence is
            // filled in.
            name.replace(name.find(mark), mark.size(), json::toText(json::element(words, i)));
        }
        if (!make(filled)) return false;
    }
    return true;
}

} // namespace

bool writePictures(const fs::path& list, const fs::path& pack) {
    json::Document file;
    if (!json::parse(engine::Files::readText(list.string()), file, list.string())) return false;
    const auto all = [&file](const char* kind, const std::function<bool(const Names&)>& make) {
        const json::Value& entries = json::member(file, kind);
        for (size_t i = 0; i < json::size(entries); ++i) {
            if (!forEach(json::member(file, "lists"), json::element(entries, i), make)) return false;
        }
        return true;
    };
    // One object serves all entries, since it counts the pages and remembers which ones were
    // drawn.
    Pages pages;
    return all("icons",
               [&](const Names& names) {
                   return drawIcon(colourOf(names[0]))->savePng((pack / names[0]).string());
               }) &&
           all("pages", [&](const Names& names) { return pages.write(pack / names[0], pack / names[1]); }) &&
           all("skeletons", [&](const Names& names) { return writeSkeleton(pack, names[0], names[1]); });
}
