#include "map/MapLayouts.h"

#include <algorithm>
#include <span>

#include "gamedata/AppRecords.h"

using engine::Vec2;

namespace {

// The spots of one page, from the bottom up. resources/art/lands.art paints its roads through the same
// points.
// clang-format off
constexpr Vec2 kValley[] = {
    {1076.247f, 108.963f}, {801.796f, 222.722f}, {497.171f, 303.189f}, {255.77f, 488.55f},
    {282.429f, 778.806f}, {611.356f, 824.787f}, {844.904f, 1001.527f}, {589.133f, 1166.772f},
    {356.354f, 1360.755f}, {537.288f, 1569.107f}, {847.777f, 1587.787f}, {1064.752f, 1751.595f}};
constexpr Vec2 kForest[] = {
    {525.91f, 91.963f}, {349.169f, 317.558f}, {553.211f, 527.231f}, {853.525f, 624.998f},
    {1150.324f, 728.261f}, {1056.799f, 1007.158f}, {740.009f, 1053.256f}, {426.141f, 1116.48f},
    {263.383f, 1346.386f}, {649.484f, 1379.434f}, {944.05f, 1563.359f}, {824.787f, 1833.441f}};
constexpr Vec2 kBow[] = {
    {505.359f, 180.996f}, {751.261f, 344.104f}, {1020.218f, 454.398f}, {1170.976f, 735.048f},
    {1041.265f, 1071.629f}, {826.565f, 1276.677f}, {619.439f, 1468.668f}, {467.205f, 1744.419f}};
constexpr Vec2 kFalls[] = {
    {451, 96}, {665, 224}, {927, 282}, {1053, 536}, {862, 676}, {626, 751}, {410, 877},
    {333, 1136}, {557, 1250}, {802, 1220}, {1038, 1294}, {1036, 1564}, {794, 1677}, {555, 1770}};
constexpr Vec2 kDream[] = {
    {402, 258}, {658, 410}, {922, 568}, {1028, 835}, {744, 985}, {448, 1072}, {375, 1376},
    {689, 1478}, {1006, 1546}, {737, 1751}, {477, 1898}};
constexpr Vec2 kStroll[] = {
    {500, 190}, {820, 320}, {1060, 540}, {900, 810}, {570, 930}, {350, 1170}, {520, 1440},
    {820, 1600}, {640, 1850}};
constexpr Vec2 kBrook[] = {
    {420, 110}, {690, 250}, {980, 380}, {1090, 650}, {830, 820}, {520, 900}, {330, 1140},
    {560, 1340}, {820, 1520}, {600, 1760}};
constexpr Vec2 kRidge[] = {
    {1010, 150}, {730, 310}, {440, 430}, {370, 720}, {660, 850}, {970, 950}, {1060, 1240},
    {780, 1390}, {600, 1640}, {880, 1810}};
constexpr Vec2 kMills[] = {
    {600, 215}, {900, 300}, {1100, 530}, {930, 770}, {620, 810}, {350, 970}, {480, 1230},
    {790, 1270}, {1000, 1500}, {700, 1700}, {435, 1925}};
constexpr Vec2 kOrchard[] = {
    {760, 130}, {470, 250}, {320, 500}, {560, 690}, {870, 700}, {1110, 900}, {980, 1170},
    {680, 1240}, {420, 1410}, {560, 1670}, {860, 1770}};
constexpr Vec2 kPark[] = {
    {1030, 180}, {1090, 470}, {820, 610}, {520, 570}, {300, 770}, {450, 1020}, {750, 1040},
    {1040, 1140}, {990, 1430}, {690, 1500}, {490, 1740}, {768, 1928}};
constexpr Vec2 kCanyon[] = {
    {350, 110}, {610, 230}, {900, 220}, {1130, 410}, {980, 660}, {690, 700}, {400, 770},
    {310, 1050}, {570, 1190}, {860, 1180}, {1080, 1390}, {850, 1600}, {540, 1760}};
// clang-format on

constexpr bool kMirrored = true;

struct Layout {
    const char* name; // follows "gamemap_send_" in the key
    const char* icon;
    std::span<const Vec2> road;
    bool mirrored = false;
};

constexpr Layout kLayouts[] = {
    {"cottonsorbelvalley", "map_icon_sorbelcotton.png", kValley},
    {"chocolatefactory", "map_icon_factory.png", kForest, kMirrored},
    {"lollipopforest", "map_icon_sorbelback.png", kForest},
    {"halloweentown", "map_icon_helloween.png", kValley, kMirrored},
    {"cocoatown", "map_icon_festbck.png", kForest},
    {"dessertworkshop", "map_icon_garage.png", kBrook},
    {"icecreamfactory", "map_icon_icecream.png", kValley},
    {"lollipopparadise", "map_icon_lolipop.png", kForest, kMirrored},
    {"christmassnownountain", "map_icon_christmas.png", kValley, kMirrored},
    {"jellyfairyland", "map_icon_jellysf.png", kBow},
    {"chocolatecanyon", "map_img_chocalatemountains.png", kCanyon},
    {"marshmallowtown", "map_icon_marshmallowtown.png", kOrchard},
    {"mountainscreame", "map_icon_mountainscreame.png", kRidge},
    {"suger", "map_img_sugar.png", kForest},
    {"beefactory", "map_icon_beefactory.png", kDream, kMirrored},
    {"jamvolcano", "map_icon_jamvolcano.png", kBrook, kMirrored},
    {"zoojellydrops", "map_img_map_zoojellydrops.png", kOrchard, kMirrored},
    {"frostyfalls", "map_img_map_frostyfalls.png", kFalls},
    {"fantasy_forest", "map_icon_forest.png", kCanyon, kMirrored},
    {"windmils", "map_icon_windmils.png", kMills},
    {"sorbel_farm", "map_icon_sorbelfarm.png", kDream},
    {"Mountains", "map_icon_sorbelmountains.png", kOrchard},
    {"rainbow", "map_icon_rinbow.png", kDream, kMirrored},
    {"Paradise", "map_icon_sorbelparadise.png", kValley},
    {"beach", "map_icon_beach.png", kForest, kMirrored},
    {"Jellybean", "map_icon_jellybeancity.png", kOrchard, kMirrored},
    {"SorbelVOLCANO", "map_icon_mountainsorbel.png", kDream},
    {"terracedfields", "map_icon_terracedfields.png", kValley, kMirrored},
    {"cottage", "map_icon_cottage.png", kOrchard},
    {"Jurassic", "map_icon_sorbel_park.png", kPark},
    {"sweet_kingdom", "map_icon_sweet_kingdom.png", kDream, kMirrored},
    {"icecreamisland", "map_icon_icecreamforest.png", kStroll},
    {"tortoise", "map_icon_tortoise.png", kForest},
    {"Music", "map_icon_music.png", kRidge, kMirrored},
    {"prince", "map_icon_prince_frog.png", kBrook},
    {"Castle", "map_icon_sorbel_palace.png", kRidge},
    {"paradise", "map_icon_animal_paradise.png", kBrook, kMirrored},
    {"Thailand", "map_icon_thailand.png", kStroll, kMirrored},
    {"jungle", "map_icon_cakejungle.png", kRidge, kMirrored},
    {"Cherry", "map_icon_japan.png", kBrook},
    {"ice_kingdom", "map_icon_ice_kingdom.png", kRidge},
    {"Camp", "map_icon_camp.png", kValley},
    {"GoldBeach", "map_icon_goldbeach.png", kBrook, kMirrored},
    {"circuit", "map_icon_circuit.png", kOrchard, kMirrored},
    {"Factory", "map_icon_sorbelfactory.png", kRidge, kMirrored},
    {"dreams", "map_icon_dream.png", kDream},
};

const Layout* findLayout(int mapID) {
    return mapID >= 1 && mapID <= int(std::size(kLayouts)) ? &kLayouts[mapID - 1] : nullptr;
}

} // namespace

int getMapIDWithChapter(int chapter) {
    const std::vector<int>& maps = DataCommon.chapterMaps;
    if (maps.empty()) return 0;
    return chapter >= 1 && chapter <= int(maps.size()) ? maps[chapter - 1] : maps.back();
}

std::vector<Vec2> getLevelBtnPosWithID(int mapID) {
    const Layout* layout = findLayout(mapID);
    if (!layout) return {};
    std::vector<Vec2> spots(layout->road.begin(), layout->road.end());
    if (layout->mirrored)
        for (Vec2& spot : spots)
            spot.x = kMapPage.width - spot.x;
    return spots;
}

std::string getMapNameWithMapID(int mapID) {
    const Layout* layout = findLayout(mapID);
    return layout ? std::string("gamemap_send_") + layout->name : "";
}

std::string getMapIcon(int mapID) {
    const Layout* layout = findLayout(mapID);
    return layout ? layout->icon : "";
}

int getHeadOrderWithMapID(int mapID) {
    return mapID == 18 || mapID == 19 ? MapZ::HeadOverScenery : MapZ::Head;
}

int getSpineOrderWithMapID(int mapID) {
    constexpr int kUnderButtons[] = {11, 20, 21, 22, 23, 25, 27, 31, 32, 33, 34,
                                     35, 36, 37, 38, 40, 42, 43, 44, 45, 46};
    return std::ranges::binary_search(kUnderButtons, mapID) ? MapZ::LowScenery : MapZ::HighScenery;
}
