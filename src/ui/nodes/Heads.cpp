// Which picture stands for a player.

#include "core/text/Text.h"
#include "engine/texture.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"
#include "ui/UiUtils.h"
#include "ui/widgets/SpriteEx.h"

namespace {

constexpr char kIconPrefix[] = "head_icon", kFirstIcon[] = "head_icon_1.png";

// A stored head is an icon name, an address or packed text, told apart by how it begins. Anything
// that begins with neither "head_icon" nor "http" is unpacked, and an empty head stays empty.
std::string unpacked(const std::string& head) {
    const bool packed = !head.empty() && !head.starts_with(kIconPrefix) && !head.starts_with("http");
    return packed ? dk::strZipUnCompressBase64(head) : head;
}

// Whatever is neither empty nor an icon name counts as an address; the beginning "http" isn't
// asked for here. With needConnected the Facebook connection must stand as well.
bool isUsableAddress(const std::string& value, bool needConnected) {
    if (value.empty() || value.starts_with(kIconPrefix)) return false;
    return !needConnected || CDataSave::getInstance()->getConnetedServer(SocialType_Facebook);
}

} // namespace

bool UiUtils::checkUseFbHead(const std::string& head, bool needConnected) {
    return isUsableAddress(unpacked(head), needConnected);
}

std::string UiUtils::transHeadUrl(const std::string& head, bool needConnected) {
    const std::string value = unpacked(head);
    // An icon name counts only if its frame is found; otherwise it falls through to the first
    // icon, as isUsableAddress refuses icon names.
    const bool knownIcon = value.starts_with(kIconPrefix) && engine::Frames::find(value);
    return knownIcon || isUsableAddress(value, needConnected) ? value : kFirstIcon;
}

SpriteEx* UiUtils::getMyHead(const std::string& defaultImage, Size size) {
    const std::string& head = CDataSave::getInstance()->getPlayerInfo().head_url;
    const std::string value = transHeadUrl(head, true);
    if (size.width == 0 || size.height == 0) size = engine::Frames::get(defaultImage)->size();
    // Without a usable address the value is an icon's name, so it goes in as the default image.
    return checkUseFbHead(head, true) ? SpriteEx::createWithUrl(value, size, defaultImage)
                                      : SpriteEx::createWithUrl({}, size, value);
}

void UiUtils::updateMyHead(SpriteEx* sprite) {
    const std::string& head = CDataSave::getInstance()->getPlayerInfo().head_url;
    const std::string value = transHeadUrl(head, true);
    checkUseFbHead(head, true) ? sprite->updateWithUrl(value) : sprite->updateWithDefaultImage(value);
}
