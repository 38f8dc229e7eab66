#include <algorithm>
#include <cstdlib>

#include "base/files.h"
#include "base/missing.h"
#include "engine/skeleton_data.h"

namespace engine {

namespace {

std::string_view trimmed(std::string_view text) {
    const size_t first = text.find_first_not_of(" \t\r");
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(" \t\r") - first + 1);
}

// The numbers after the colon of a line such as "xy: 2, 14".
std::array<float, 4> numbers(std::string_view text) {
    std::array<float, 4> result{};
    for (size_t i = 0; i < result.size() && !text.empty(); ++i) {
        const size_t comma = text.find(',');
        result[i] = std::strtof(std::string(trimmed(text.substr(0, comma))).c_str(), nullptr);
        text = comma == std::string_view::npos ? std::string_view() : text.substr(comma + 1);
    }
    return result;
}

void readRegion(AtlasRegion& region, std::string_view key, std::string_view value) {
    const auto n = numbers(value);
    if (key == "xy") {
        region.x = n[0];
        region.y = n[1];
    } else if (key == "size") {
        region.size = {n[0], n[1]};
    } else if (key == "orig") {
        region.source = {n[0], n[1]};
    } else if (key == "offset") {
        region.left = n[0];
        region.bottom = n[1];
    } else if (key == "bounds") {
        region.x = n[0];
        region.y = n[1];
        region.size = {n[2], n[3]};
    } else if (key == "offsets") {
        region.left = n[0];
        region.bottom = n[1];
        region.source = {n[2], n[3]};
    } else if (key == "rotate") {
        region.turned = value == "true" ? 90 : static_cast<int>(n[0]);
    }
}

} // namespace

Vec2 AtlasRegion::onPage(Vec2 fraction, Size page) const {
    const float top = source.height - bottom - size.height;
    const float px = fraction.x * source.width - left, py = fraction.y * source.height - top;
    Vec2 place{px, py};
    if (turned == 90) place = {py, size.width - px};
    if (turned == 180) place = {size.width - px, size.height - py};
    if (turned == 270) place = {size.height - py, px};
    return {(x + place.x) / page.width, (y + place.y) / page.height};
}

const AtlasRegion* Atlas::find(std::string_view name) const {
    const auto found = std::ranges::find(regions, name, &AtlasRegion::name);
    return found == regions.end() ? nullptr : &*found;
}

// An empty line ends a page. A line without a colon names a page or a region; the others describe it.
Atlas Atlas::read(std::string_view file) {
    Atlas atlas;
    const std::string text = Files::readText(file), shown(file);
    const std::string folder = shown.substr(0, shown.rfind('/') + 1);
    bool inPage = false, inRegion = false;
    for (size_t at = 0; at < text.size();) {
        const size_t end = std::min(text.find('\n', at), text.size());
        const std::string_view line = trimmed(std::string_view(text).substr(at, end - at));
        at = end + 1;
        const size_t colon = line.find(':');
        if (line.empty()) {
            inPage = inRegion = false;
        } else if (!inPage) {
            atlas.pages.push_back({folder + std::string(line), {}});
            inPage = true;
        } else if (colon == std::string_view::npos) {
            atlas.regions.push_back({.name = std::string(line), .page = int(atlas.pages.size()) - 1});
            inRegion = true;
        } else if (inRegion) {
            readRegion(atlas.regions.back(), trimmed(line.substr(0, colon)), trimmed(line.substr(colon + 1)));
        } else if (trimmed(line.substr(0, colon)) == "size") {
            const auto n = numbers(line.substr(colon + 1));
            atlas.pages.back().size = {n[0], n[1]};
        }
    }
    for (AtlasRegion& region : atlas.regions)
        if (region.source.width <= 0 || region.source.height <= 0) region.source = region.size;
    if (atlas.regions.empty()) reportMissing("atlas", file);
    return atlas;
}

} // namespace engine
