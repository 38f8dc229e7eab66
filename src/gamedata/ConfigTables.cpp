/*
 * Copies the smaller configuration tables from SQLite into memory and answers lookups on them.
 * Each loader hands its query to a shared helper together with a static callback, which turns one
 * row into a record of the singleton. Keyed tables become maps, in which a later row with the same
 * key replaces the earlier one; the rest become vectors in row order. Compound texts are split
 * while loading, so that lookups find ready lists. Columns are read by position, so their order in
 * the database must match the callbacks.
 */
#include "gamedata/DataGame.h"

#include <algorithm>

#include "base/lot.h"
#include "core/text/Text.h"
#include "gamedata/SorbelMatchCommon.h"
#include "storage/AwardKinds.h"
#include "storage/LoadList.h"

using Common::Row;

AdsProjectData default_AdsProjectData = {{0, 0, 0, 0, 1, 1, 1, 1, 1}};

namespace {

// Answers a pointer to the first match, or null. It points into the list itself, and is const when
// the list is, so it must not be kept while the list is refilled.
template <class List, class Test>
auto* findIf(List& list, Test test) {
    const auto found = std::find_if(list.begin(), list.end(), test);
    return found == list.end() ? nullptr : &*found;
}

template <class Map>
auto* findKey(Map& map, int key) {
    // Uses find because operator[] would add an empty record for a missing key, and can't be
    // called on a const map.
    const auto found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}

} // namespace

// --- Reading the tables ---

void CDataGame::loadGoodsGoldData() {
    Common::loadList(m_sqlite.get(), m_vecGoodsGold, "goodsprice", "SELECT * FROM goodsprice",
                     loadGoodsGoldCallback);
}

int CDataGame::loadGoodsGoldCallback(void*, int columns, char** values, char** names) {
    const Row row(columns, values, names);
    // A nonzero answer is SQLite's signal to stop the query. Records that were added before the
    // bad row stay.
    if (!row) return -1;
    getInstance()->m_vecGoodsGold.push_back({row.num(0), row.num(1), row.num(2), float(row.real(3))});
    return 0;
}

void CDataGame::loadEnergyShopData() {
    Common::loadList(m_sqlite.get(), m_vecEnergyShop, "energyshopconfig", "SELECT * FROM energyshopconfig",
                     loadEnergyShopCallback);
}

int CDataGame::loadEnergyShopCallback(void*, int columns, char** values, char** names) {
    const Row row(columns, values, names);
    if (!row) return -1;
    EnergyShopData data{row.num(0), row.num(1), row.text(2)};
    // Splits the text at "+" into entries and each entry at "=" into name and amount: "a=1+b=2"
    // gives two pairs. This has to happen before the record is moved away below.
    SorbelMatchCommon::parseConfigData(data.award, data.awardList, "+", "=");
    getInstance()->m_vecEnergyShop.push_back(std::move(data));
    return 0;
}

void CDataGame::loadCheckInData() {
    // The sorting matters: getFixedTypeCheckInData copies the rows as they stand, and its callers
    // get the days in ascending order only because of it.
    Common::loadList(m_sqlite.get(), m_vecCheckIn, "checkindata",
                     "SELECT * FROM checkindata order by type ASC,day ASC", loadCheckInCallback);
}

int CDataGame::loadCheckInCallback(void*, int columns, char** values, char** names) {
    const Row row(columns, values, names);
    if (!row) return -1;
    getInstance()->m_vecCheckIn.push_back({row.num(0), row.num(1), row.text(2)});
    return 0;
}

// loadData does not call this, so it needs a call of its own before getChristmasAward can find a
// record.
void CDataGame::loadChristmasAwardData() {
    Common::loadList(m_sqlite.get(), m_vecChristmasAward, "christmasaward", "SELECT * FROM christmasaward",
                     loadChristmasAwardCallback);
}

int CDataGame::loadChristmasAwardCallback(void*, int columns, char** values, char** names) {
    const Row row(columns, values, names);
    if (!row) return -1;
    getInstance()->m_vecChristmasAward.push_back({row.num(0), row.num(1), row.text(2)});
    return 0;
}

// Not called by loadData either; until the rows are there, getFixedAdsData answers the default.
void CDataGame::loadAdsProjectData() {
    Common::loadList(m_sqlite.get(), m_vecAdsProject, "adsproject", "SELECT * FROM adsproject",
                     loadAdsProjectCallback);
}

int CDataGame::loadAdsProjectCallback(void*, int columns, char** values, char** names) {
    const Row row(columns, values, names);
    if (!row) return -1;
    auto& data = getInstance()->m_vecAdsProject.emplace_back();
    // Takes the first nine columns in order; getFixedAdsData matches on the second and third of
    // them.
    for (size_t i = 0; i < std::size(data.values); ++i)
        data.values[i] = row.num(int(i));
    return 0;
}

void CDataGame::loadRebornConfigData() {
    Common::loadTable(m_sqlite.get(), "rebornconfig", "SELECT * FROM rebornconfig", loadRebornConfigCallback);
}

int CDataGame::loadRebornConfigCallback(void*, int columns, char** values, char** names) {
    const Row row(columns, values, names);
    if (!row) return -1;
    SRebornConfig config{row.num(0), row.num(1), row.num(2), row.num(3), row.text(4)};
    std::vector<std::pair<std::string, std::string>> bonuses;
    SorbelMatchCommon::parseConfigData(config.bonus, bonuses, "+", "=");
    // Amounts arrive as text. atof gives 0 for one that does not begin with a number, so a bad
    // amount does not stop the loading.
    for (const auto& [name, count] : bonuses)
        config.bonusList.emplace_back(name, wholeAmount(std::atof(count.c_str())));
    // Using config on both sides is fine: std::move is only a cast, and the record is emptied by
    // the assignment itself, after the key has been read.
    getInstance()->m_mapReborn[config.times] = std::move(config);
    return 0;
}

void CDataGame::loadMissionConfigData() {
    Common::loadTable(m_sqlite.get(), "missionconfig", "SELECT * FROM missionconfig",
                      loadMissionConfigCallback);
}

int CDataGame::loadMissionConfigCallback(void*, int columns, char** values, char** names) {
    const Row row(columns, values, names);
    if (!row) return -1;
    MissionConfigData config{row.num(0),  row.text(1), row.num(2), row.text(3),
                             row.text(4), row.num(5),  row.text(6)};
    // A list of prices such as "10+20+30", from which getFixedMissionSkipGold picks by position.
    dk::split(config.skipGold, config.skipGoldList, "+");
    // The same format as the awards, but with numbers on both sides of the "=".
    SorbelMatchCommon::parseConfigData(config.targets, config.targetList, "+", "=");
    getInstance()->m_mapMission[config.id] = std::move(config);
    return 0;
}

void CDataGame::loadMissionDescribe() {
    Common::loadTable(m_sqlite.get(), "missiondescribe", "SELECT * FROM missiondescribe",
                      loadMissionDescribeCallback);
}

int CDataGame::loadMissionDescribeCallback(void*, int columns, char** values, char** names) {
    const Row row(columns, values, names);
    if (!row) return -1;
    getInstance()->m_mapMissionDescribe[row.num(0)] = row.text(1);
    return 0;
}

void CDataGame::loadStageAward() {
    Common::loadTable(m_sqlite.get(), "stageaward", "SELECT * FROM stageaward", loadStageAwardCallback);
}

int CDataGame::loadStageAwardCallback(void*, int columns, char** values, char** names) {
    const Row row(columns, values, names);
    if (!row) return -1;
    getInstance()->m_mapStageAward[row.num(0)] = {row.num(0), row.text(1), row.num(2)};
    return 0;
}

// The order of the rows counts, as transTreasureboxInfo opens the boxes in the order in which they
// are stored here.
void CDataGame::loadTreasureboxAward() {
    Common::loadList(m_sqlite.get(), m_vecTreasurebox, "treasureboxaward", "SELECT * FROM treasureboxaward",
                     loadTreasureboxAwardCallback);
}

int CDataGame::loadTreasureboxAwardCallback(void*, int columns, char** values, char** names) {
    const Row row(columns, values, names);
    if (!row) return -1;
    getInstance()->m_vecTreasurebox.push_back({row.num(0), row.num(1), row.text(2)});
    return 0;
}

// --- Looking up ---

void CDataGame::getFixedTypeGoodsGoldData(int goodsType, std::vector<GoodsGoldData>& out) const {
    // Appends to out and keeps what is already in it, so a caller that reuses its list has to
    // empty it first.
    std::copy_if(m_vecGoodsGold.begin(), m_vecGoodsGold.end(), std::back_inserter(out),
                 [goodsType](const auto& data) { return data.goodsType == goodsType; });
}

GoodsGoldData* CDataGame::getFixedTypeNumberGoodsGoldData(int goodsType, int number) {
    // Both values must match exactly. An amount without a row of its own gives null, not the
    // nearest offer.
    return findIf(m_vecGoodsGold, [goodsType, number](const auto& data) {
        return data.goodsType == goodsType && data.number == number;
    });
}

EnergyShopData* CDataGame::getFixedEnergyShopData(int id) {
    return findIf(m_vecEnergyShop, [id](const auto& data) { return data.id == id; });
}

std::vector<CheckInData> CDataGame::getFixedTypeCheckInData(int type) const {
    std::vector<CheckInData> days;
    std::copy_if(m_vecCheckIn.begin(), m_vecCheckIn.end(), std::back_inserter(days),
                 [type](const auto& data) { return data.type == type; });
    return days;
}

CheckInData* CDataGame::getFixedTypeDayCheckInData(int type, int day) {
    return findIf(m_vecCheckIn,
                  [type, day](const auto& data) { return data.type == type && data.day == day; });
}

std::string CDataGame::getChristmasAward(int key1, int key2) const {
    const auto* data = findIf(m_vecChristmasAward, [key1, key2](const auto& award) {
        return award.key1 == key1 && award.key2 == key2;
    });
    // Empty text can mean a missing record as well as a record without an award.
    return data ? data->award : "";
}

AdsProjectData* CDataGame::getFixedAdsData(int key1, int key2) {
    auto* data = findIf(m_vecAdsProject, [key1, key2](const auto& project) {
        return project.values[1] == key1 && project.values[2] == key2;
    });
    // Never null, unlike the other lookups that answer pointers. The default is one shared object,
    // so a change made through this pointer would reach every later caller that finds no row.
    return data ? data : &default_AdsProjectData;
}

// After the last offer that is configured, every further continue costs the same.
SRebornConfig* CDataGame::getFixedTimesRebornData(int n) {
    if (auto* config = findKey(m_mapReborn, n)) return config;
    // Takes the size as the last key, which holds only while the keys run from 1 without a gap:
    // with records 1 to 3, the fifth continue gets record 3. With a gap, operator[] could add a
    // blank record here.
    return n <= 0 ? nullptr : &m_mapReborn[int(m_mapReborn.size())];
}

MissionConfigData* CDataGame::randomFixedDifficultMission(int difficulty, int level, int excludedId) {
    std::vector<MissionConfigData*> candidates;
    for (auto& [id, mission] : m_mapMission) {
        // A mission stays available at every level from its unlockLevel on. Leaving out excludedId
        // prevents a repeat, but gives null when that mission was the only one that fits.
        if (mission.unlockLevel <= level && mission.difficulty == difficulty && id != excludedId) {
            candidates.push_back(&mission);
        }
    }
    if (candidates.empty()) return nullptr;
    return candidates[engine::drawLot(candidates.size())];
}

MissionConfigData* CDataGame::getFixedIdMission(int id) {
    return findKey(m_mapMission, id);
}

int CDataGame::getFixedMissionSkipGold(int id, int n) const {
    const auto* mission = findKey(m_mapMission, id);
    if (!mission || mission->skipGoldList.empty()) return 0;
    const auto& prices = mission->skipGoldList;
    // n counts from 1. Any n outside the list gets the last price: with 10, 20, 30, the second
    // skip costs 20 and the seventh 30, and so does n = 0.
    return n >= 1 && n <= int(prices.size()) ? prices[n - 1] : prices.back();
}

std::string CDataGame::getMissionDescribe(int type) const {
    const auto* key = findKey(m_mapMissionDescribe, type);
    return key ? *key : "";
}

std::string CDataGame::getStageAward(int level) const {
    const auto* award = findKey(m_mapStageAward, level);
    return award ? award->award : "";
}

int CDataGame::getStageAwardQuality(int level) const {
    const auto* award = findKey(m_mapStageAward, level);
    // A level without a record still has quality 1, though getStageAward answers empty text for
    // it.
    return award ? award->quality : 1;
}

// Opens boxes one after another, from the first again after the last, as long as the stars suffice.
void CDataGame::transTreasureboxInfo(int& boxes, int& nextStars, int& stars, std::string& award) const {
    boxes = nextStars = 0;
    award.clear();
    const auto costs = [](const auto& box) { return box.stars > 0; };
    // Without a box that costs stars the loop below might never end, and an empty list would be
    // indexed. In this case the stars stay untouched and the other results are 0 or empty.
    if (!std::any_of(m_vecTreasurebox.begin(), m_vecTreasurebox.end(), costs)) return;

    // With boxes at 10 and 20 stars and 45 stars in hand, it opens 10, 20 and 10, then stops at
    // the 20: boxes is 3, stars is 5, nextStars is 20, and award is that of the box not yet
    // opened.
    for (size_t i = 0;; i = (i + 1) % m_vecTreasurebox.size()) {
        const STreasureboxAwardConfig& box = m_vecTreasurebox[i];
        if (stars < box.stars) {
            nextStars = box.stars;
            award = box.award;
            return;
        }
        // A negative cost counts as 0, or opening the box would add stars. Each full round
        // therefore uses up at least one star, which ends the loop.
        stars -= std::max(box.stars, 0);
        ++boxes;
    }
}
