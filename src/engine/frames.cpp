// Named parts of textures, and the sheets they come from.

#include <algorithm>
#include <array>
#include <cstdlib>
#include <cstring>
#include <unordered_map>

#include "base/files.h"
#include "base/log.h"
#include "base/missing.h"
#include "base/value.h"
#include "engine/texture.h"

namespace engine {

namespace {

struct NameHash {
    using is_transparent = void;
    size_t operator()(std::string_view name) const { return std::hash<std::string_view>{}(name); }
};

struct Sheet {
    std::vector<Ptr<SpriteFrame>> frames;
    bool whole = true; // false once a frame was removed: loading it again brings that back
};

struct Store {
    // The last one of a name shows.
    std::unordered_map<std::string, std::vector<Ptr<SpriteFrame>>, NameHash, std::equal_to<>> byName;
    std::unordered_map<std::string, Sheet, NameHash, std::equal_to<>> sheets; // by full path
    Ptr<SpriteFrame> standIn;
};

Store& store() {
    static Store theStore;
    return theStore;
}

// The numbers of a text such as "{{2,2},{100,50}}".
template <size_t N>
std::array<float, N> numbers(const std::string& text) {
    std::array<float, N> result{};
    const char* at = text.c_str();
    for (float& number : result) {
        while (*at && !std::strchr("-+.0123456789", *at))
            ++at;
        char* end = nullptr;
        number = std::strtof(at, &end);
        at = end;
    }
    return result;
}

Rect toRect(const Value& value) {
    const auto n = numbers<4>(value.toText());
    return {n[0], n[1], n[2], n[3]};
}

Vec2 toPoint(const Value& value) {
    const auto n = numbers<2>(value.toText());
    return {n[0], n[1]};
}

float number(const Value& frame, std::string_view key) {
    return static_cast<float>(frame[key].toDouble());
}

// Three generations of tools wrote frames with keys of their own.
SpriteFrame::Area readArea(const Value& frame) {
    SpriteFrame::Area area;
    Vec2 source;
    if (!frame["textureRect"].isNull()) {
        area.rect = toRect(frame["textureRect"]);
        area.turned = frame["textureRotated"].toBool();
        area.offset = toPoint(frame["spriteOffset"]);
        source = toPoint(frame["spriteSourceSize"]);
    } else if (!frame["frame"].isNull()) {
        area.rect = toRect(frame["frame"]);
        area.turned = frame["rotated"].toBool();
        area.offset = toPoint(frame["offset"]);
        source = toPoint(frame["sourceSize"]);
    } else {
        area.rect = {number(frame, "x"), number(frame, "y"), number(frame, "width"), number(frame, "height")};
        area.offset = {number(frame, "offsetX"), number(frame, "offsetY")};
        source = {std::abs(number(frame, "originalWidth")), std::abs(number(frame, "originalHeight"))};
    }
    area.source = {source.x, source.y};
    if (source.x <= 0 || source.y <= 0) area.source = area.rect.size;
    return area;
}

void take(SpriteFrame* frame) {
    store().byName[frame->name()].push_back(frame);
}

void drop(SpriteFrame* frame) {
    const auto found = store().byName.find(frame->name());
    if (found == store().byName.end()) return;
    std::erase(found->second, frame);
    if (found->second.empty()) store().byName.erase(found);
}

Texture2D* textureOf(const std::string& sheet, const Value& description) {
    const std::string stem = sheet.substr(0, sheet.rfind('.'));
    const std::string folder = sheet.substr(0, sheet.rfind('/') + 1);
    std::vector<std::string> names{stem + ".webp"};
    for (const char* key : {"realTextureFileName", "textureFileName"})
        if (const std::string name = description["metadata"][key].toText(); !name.empty())
            names.push_back(folder + name);
    names.push_back(stem + ".png");
    names.push_back(stem + ".jpg");
    for (const std::string& name : names)
        if (Files::exists(name))
            if (Texture2D* texture = Textures::find(name)) return texture;
    return nullptr;
}

} // namespace

bool SpriteFrame::init(Texture2D* texture, const Area& area, std::string name) {
    m_texture = texture;
    m_area = area;
    m_name = std::move(name);
    return texture != nullptr;
}

bool SpriteFrame::init(Texture2D* texture) {
    if (!texture) return false;
    const Size all{float(texture->pixelWidth()), float(texture->pixelHeight())};
    return init(texture, {.rect = {{}, all}, .source = all});
}

Size SpriteFrame::size() const {
    return m_area.source * (1 / contentScale());
}

bool Frames::load(std::string_view name, Texture2D* texture) {
    const std::string path = Files::fullPath(name);
    const auto known = store().sheets.find(path);
    if (known != store().sheets.end() && known->second.whole) return true;

    const Value description = path.empty() ? Value() : readPlist(path);
    const Value::Map& frames = description["frames"].map();
    if (!texture && !frames.empty()) texture = textureOf(path, description);
    if (!texture || frames.empty()) {
        reportMissing("sheet", name);
        return false;
    }

    removeSheet(path);
    Sheet sheet;
    for (const auto& [frameName, frame] : frames) {
        const SpriteFrame::Area area = readArea(frame);
        sheet.frames.push_back(make<SpriteFrame>(texture, area, frameName));
        take(sheet.frames.back().get());
        for (const Value& alias : frame["aliases"].list()) {
            sheet.frames.push_back(make<SpriteFrame>(texture, area, alias.toText()));
            take(sheet.frames.back().get());
        }
    }
    store().sheets[path] = std::move(sheet);
    return true;
}

bool Frames::loaded(std::string_view sheet) {
    return store().sheets.contains(Files::fullPath(sheet));
}

void Frames::add(SpriteFrame* frame, std::string_view name) {
    if (!frame) return;
    take(make<SpriteFrame>(frame->texture(), frame->area(), std::string(name)));
}

SpriteFrame* Frames::find(std::string_view name) {
    const auto found = store().byName.find(name);
    return found == store().byName.end() ? nullptr : found->second.back().get();
}

SpriteFrame* Frames::get(std::string_view name) {
    if (SpriteFrame* frame = find(name)) return frame;
    const std::string text(name);
    logOnce(name, "Invalid spriteFrameName: %s", text.c_str());
    reportMissing("frame", name);
    Ptr<SpriteFrame>& standIn = store().standIn;
    if (!standIn || standIn->texture() != Textures::standIn())
        standIn = make<SpriteFrame>(Textures::standIn());
    return standIn.get();
}

void Frames::remove(std::string_view name) {
    const auto found = store().byName.find(name);
    if (found == store().byName.end()) return;
    for (auto& [path, sheet] : store().sheets)
        if (std::erase_if(sheet.frames, [name](const auto& frame) { return frame->name() == name; }) > 0)
            sheet.whole = false;
    store().byName.erase(found);
}

void Frames::removeSheet(std::string_view sheet) {
    const auto found = store().sheets.find(Files::fullPath(sheet));
    if (found == store().sheets.end()) return;
    for (const auto& frame : found->second.frames)
        drop(frame.get());
    store().sheets.erase(found);
}

void Frames::clear() {
    store().byName.clear();
    store().sheets.clear();
}

} // namespace engine
