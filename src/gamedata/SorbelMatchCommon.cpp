/*
 * Turns booster types, award keys and map ids into the file names of pictures, backgrounds and
 * Spine skeletons, using the fixed tables at the top. Boosters and maps are numbered from 1 and
 * find their row by position, so a row moved or put in between changes what the ids after it show.
 * Award keys are compared as text, and a goods key is changed into a booster type first. A chapter
 * goes through DataCommon.chapterMaps to a map id before the map table is asked.
 */
#include "gamedata/SorbelMatchCommon.h"

#include <algorithm>
#include <iterator>

#include "core/text/Text.h"
#include "gamedata/AppRecords.h"
#include "storage/Boosters.h"

namespace {

// The row of a booster is its type minus 1: type 5 reads kProps[4], the hammer.
struct Prop {
    const char* icon;
    const char* background;
};
// Boosters 1 to 7
constexpr Prop kProps[] = {
    {"common_coin_item_color.png", "level_start_powerup_color_bg.png"},
    {"common_coin_item_addstep_5.png", "level_start_powerup_addstep_bg.png"},
    {"common_coin_item_boomandrow.png", "level_start_powerup_boomandrow_bg.png"},
    {"common_coin_item_change.png", "level_start_powerup_change_bg.png"},
    {"common_coin_item_hammer.png", "level_start_powerup_hammer_bg.png"},
    {"common_coin_item_refresh.png", "level_start_powerup_refresh_bg.png"},
    {"common_coin_item_cross.png", "level_start_powerup_cross_bg.png"},
};
constexpr int kPropCount = std::size(kProps);

struct AwardIcon {
    const char* key;
    const char* file;
};
// Whole keys are compared, so "Energy" doesn't catch "EnergyTime". Plain goods keys have no row
// here; getFileNameWithAwardString finds them through their booster type.
constexpr AwardIcon kAwardIcons[] = {
    {"Gold", "common_coin_gold_3.png"},
    {"Energy", "common_coin_energy_1.png"},
    {"EnergyTime", "common_coin_unlimit_energy.png"},
    {"Unlimit_Goods_1", "common_coin_unlimit_item_color.png"},
    {"Unlimit_Goods_2", "common_coin_unlimit_item_addstep_5.png"},
    {"Unlimit_Goods_3", "common_coin_unlimit_item_boomandrow.png"},
    {"SorbelCoin", "common_coin_sorbelcoin_3.png"},
    {"EnergyMaxLimit", "common_coin_energy_1.png"},
};

struct Map {
    const char* word;
    // Used by getMapBgWithID only; getResourceWithMapID names a .webp for each map.
    const char* extension = "jpg";
    const char* skeleton = nullptr; // "gamemap_" and the word where nothing stands
    // Only for a map whose json and atlas have different names.
    const char* json = nullptr;     // as the skeleton
};
// The id is the position counted from 1: "sorbelcutton" is map 1, "frosty" map 18.
constexpr Map kMaps[] = {
    {"sorbelcutton"},
    {"factory"},
    {"sorbelback"},
    {"helloween"},
    {"festbck"},
    {"garage"},
    {"icecream"},
    {"lolipop"},
    {"christmas"},
    {"jelly"},
    {"chocalatemountains"},
    {"marshmallow"},
    {"mountainscreame"},
    {"sugar"},
    {"beefactory", "jpg", "fengmigongchang"},
    {"jamvolcano", "jpg", "jamvolcano"},
    {"zooofjellydrops", "png", "zooofjellydrops"},
    {"frosty", "png"},
    {"fantasyforest", "jpg", "gamemap_forest"},
    {"windmills", "jpg", "gamemap_windmill"},
    {"sorbelfarm"},
    {"sorbelmountains", "png"},
    {"rinbow", "png"},
    {"sorbelparadise"},
    {"beach", "png"},
    {"jellybeancity", "jpg", "gamemap_jellybeancity", "gamemap_wall"},
    {"mountainsorbel", "png"},
    {"terracedfields", "png"},
    {"cottage", "png", "gamemap_fruit"},
    {"sorbel_park", "png"},
    {"sweet_kingdom", "png"},
    {"icecreamforest", "png", "gamemap_icecream_forest"},
    {"tortoise", "png"},
    {"music", "png", "gamemap_music", "map_music"},
    {"prince_frog"},
    {"sorbel_palace"},
    {"animal_paradise"},
    {"thailand"},
    {"cakejungle"},
    {"japan"},
    {"ice_kingdom"},
    {"camp"},
    {"goldbeach"},
    {"circuit", "jpg", "gamemap_racing"},
    {"sorbfactory", "jpg", "gamemap_sorbel_factory"},
    {"dream"},
};
constexpr int kZoo = 17; // the one map whose background lacks "_bg"

// Null for an id outside the table, which the public functions test before they build a name.
const Map* findMap(int id) {
    return id >= 1 && id <= int(std::size(kMaps)) ? &kMaps[id - 1] : nullptr;
}

// The id must have a row, as the result of findMap is used at once. Map 18 gives
// "gamemap_frosty_bg", map 17 "gamemap_zooofjellydrops".
std::string backgroundOf(int id) {
    return std::string("gamemap_") + findMap(id)->word + (id == kZoo ? "" : "_bg");
}

std::string skeletonOf(const Map& map) {
    return "spine_" + (map.skeleton ? map.skeleton : std::string("gamemap_") + map.word);
}

} // namespace

std::string SorbelMatchCommon::getGoodsIconFileName(int propType) {
    return propType >= 1 && propType <= kPropCount ? kProps[propType - 1].icon : "";
}

std::string SorbelMatchCommon::geItemBgNameWithItemType(int propType) {
    return propType >= 1 && propType <= kPropCount ? kProps[propType - 1].background : "";
}

std::string SorbelMatchCommon::getLockedItemBgNameWithItemType(int) {
    return "icon_props_lock.png";
}

// The table goes first. It holds unlimited keys for types 1 to 3; another unlimited key doesn't
// start with "Goods_" either and gives "".
std::string SorbelMatchCommon::getFileNameWithAwardString(const std::string& key) {
    for (const AwardIcon& icon : kAwardIcons) {
        if (key == icon.key) return icon.file;
    }
    return key.starts_with("Goods_") ? getGoodsIconFileName(getItemTypeWithGoodsStr(key)) : "";
}

// Two keys have a smaller picture of their own; the rest share the normal one.
std::string SorbelMatchCommon::getSmalllFileWithAwardString(const std::string& key) {
    if (key == "Gold") return "common_coin_gold_2.png";
    if (key == "SorbelCoin") return "common_coin_sorbelcoin_2.png";
    return getFileNameWithAwardString(key);
}

// An unlimited key counts as its plain one, so "Unlimit_Goods_3" is compared as "Goods_3". The
// result 0 suits getGoodsIconFileName, which answers it with "".
int SorbelMatchCommon::getItemTypeWithGoodsStr(const std::string& key) {
    const std::string goods = dk::replace_all_distinct(key, "Unlimit_Goods", "Goods");
    for (int type = 1; type <= kPropCount; ++type) {
        if (goods == goodsKeyOf(type)) return type;
    }
    return 0;
}

std::string SorbelMatchCommon::getMapBgWithID(int mapId) {
    const Map* map = findMap(mapId);
    return map ? "single/" + backgroundOf(mapId) + "." + map->extension : "";
}

// An unknown id leaves both strings as they were. Map 34 gives "spine_map_music.json" with
// "spine_gamemap_music_#0.atlas".
void SorbelMatchCommon::getMapSpineWithID(int mapId, std::string& json, std::string& atlas) {
    const Map* map = findMap(mapId);
    if (!map) return;
    json = (map->json ? std::string("spine_") + map->json : skeletonOf(*map)) + ".json";
    atlas = skeletonOf(*map) + "_#0.atlas";
}

std::vector<std::string> SorbelMatchCommon::getResourceWithMapID(int mapId) {
    const Map* map = findMap(mapId);
    if (!map) return {};
    return {backgroundOf(mapId) + ".webp", skeletonOf(*map) + "_#0.webp"};
}

// A chapter below 1 or past the end of the list takes the list's last map.
std::vector<std::string> SorbelMatchCommon::getResourceWithChapter(int chapter) {
    const std::vector<int>& maps = DataCommon.chapterMaps;
    return getResourceWithMapID(chapter >= 1 && chapter <= int(maps.size()) ? maps[chapter - 1]
                                                                            : maps.back());
}
