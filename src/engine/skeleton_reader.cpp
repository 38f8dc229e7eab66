// Reads the JSON form of skeletons, from the second generation of the tools that write it to the fourth.

#include <algorithm>
#include <map>

#include "base/files.h"
#include "base/missing.h"
#include "engine/skeleton_json.h"
#include "engine/texture.h"

namespace engine {

using namespace skeleton_file;

namespace {

// A named mode wins over the two switches, and "transform" over "inherit". "normal" and unknown
// names fall through to the switches, which both count as true when absent. With inheritRotation
// false alone the result is NoRotation, with both false PlaceOnly.
SkeletonData::Inherit inheritance(const json::Value& bone) {
    using Inherit = SkeletonData::Inherit;
    const std::string how = getText(bone, "transform", getText(bone, "inherit", "normal"));
    if (how == "onlyTranslation") return Inherit::PlaceOnly;
    if (how == "noRotationOrReflection") return Inherit::NoRotation;
    if (how == "noScale" || how == "noScaleOrReflection") return Inherit::NoScale;
    const bool turns = json::getBool(bone, "inheritRotation", true);
    const bool scales = json::getBool(bone, "inheritScale", true);
    return turns ? (scales ? Inherit::All : Inherit::NoScale)
                 : (scales ? Inherit::NoRotation : Inherit::PlaceOnly);
}

void readBone(const json::Value& bone, SkeletonData& data) {
    // The parent is looked up among the bones read so far, so its index is lower than the bone's
    // own and one pass in order can place them all. A parent that is not found leaves kNothing.
    data.bones.push_back({.name = getText(bone, "name"),
                          .parent = indexOf(data.bones, getText(bone, "parent")),
                          .x = number(bone, "x"),
                          .y = number(bone, "y"),
                          .rotation = number(bone, "rotation"),
                          .scaleX = number(bone, "scaleX", 1),
                          .scaleY = number(bone, "scaleY", 1),
                          .shearX = number(bone, "shearX"),
                          .shearY = number(bone, "shearY"),
                          .inherit = inheritance(bone)});
}

// An unknown bone becomes bone 0, which readFiles makes sure exists. The picture gets its number
// here, before the skins are read; they find the same number by name later.
void readSlot(const json::Value& slot, SkeletonData& data) {
    const std::string picture = getText(slot, "attachment");
    data.slots.push_back({.name = getText(slot, "name"),
                          .bone = std::max(indexOf(data.bones, getText(slot, "bone")), 0),
                          .picture = picture.empty() ? SkeletonData::kNothing : pictureName(data, picture),
                          .colour = colour(getText(slot, "color")),
                          .blend = getText(slot, "blend") == "additive" ? Blend::Additive : Blend::Normal});
}

Size pixels(const Texture2D& texture) {
    return {static_cast<float>(texture.pixelWidth()), static_cast<float>(texture.pixelHeight())};
}

std::shared_ptr<const SkeletonData> readFiles(std::string_view jsonFile, std::string_view atlasFile) {
    auto data = std::make_shared<SkeletonData>();
    Atlas atlas = Atlas::read(atlasFile);
    for (Atlas::Page& page : atlas.pages)
        if (page.size.width <= 0 || page.size.height <= 0) page.size = pixels(*Textures::load(page.file));
    data->pages = atlas.pages;

    json::Document file;
    const std::string text = Files::readText(jsonFile);
    // The result is then not null but has no bones, slots or skins, only the pages.
    if (text.empty() || !json::parse(text, file, jsonFile)) {
        reportMissing("skeleton", jsonFile);
        return data;
    }
    eachElement(member(file, "bones"), [&](const json::Value& bone) { readBone(bone, *data); });
    if (data->bones.empty()) data->bones.push_back({.name = "root"}); // slots hang on something
    // The order matters: slots look up bones, and skins look up slots and check their meshes
    // against the bones.
    eachElement(member(file, "slots"), [&](const json::Value& slot) { readSlot(slot, *data); });
    readSkins(member(file, "skins"), atlas, *data);
    readAnimations(file, *data);
    return data;
}

} // namespace

// The index is taken before the name is added, since adding may invalidate the iterator. With two
// names known, a new one gets 2.
int skeleton_file::pictureName(SkeletonData& data, std::string_view name) {
    const auto known = std::ranges::find(data.pictureNames, name);
    const auto index = static_cast<int>(known - data.pictureNames.begin());
    if (known == data.pictureNames.end()) data.pictureNames.emplace_back(name);
    return index;
}

// Tries the wanted skin, then the first one, so a skin need only hold what differs. The skin must
// be a valid index. The picture stays owned by its entry.
const SkeletonPicture* SkeletonData::picture(int skin, int slot, int name) const {
    for (const int tried : {skin, 0})
        for (const Skin::Entry& entry : skins[tried].entries)
            if (entry.slot == slot && entry.name == name) return entry.picture.get();
    return nullptr;
}

// The map keeps a reference of its own, so data stays loaded after its last user is gone. Files
// that exist but can't be parsed are kept too, and are not parsed again on each call.
std::shared_ptr<const SkeletonData> SkeletonData::of(std::string_view jsonFile, std::string_view atlasFile) {
    using Pair = std::pair<std::string, std::string>;
    static std::map<Pair, std::shared_ptr<const SkeletonData>> known;
    const Pair files(jsonFile, atlasFile);
    if (const auto found = known.find(files); found != known.end()) return found->second;
    auto data = readFiles(jsonFile, atlasFile);
    // A missing file may still be downloaded.
    if (Files::exists(jsonFile) && Files::exists(atlasFile)) known[files] = data;
    return data;
}

} // namespace engine
