#include "events/race/UserDataActivityChase.h"

#include <algorithm>

#include <rapidjson/prettywriter.h>
#include <rapidjson/stringbuffer.h>

#include "events/EventEntry.h"
#include "events/EventRequest.h"
#include "events/EventRow.h"
#include "gamedata/DataGame.h"
#include "storage/DataSave.h"

namespace json = engine::json;

namespace {

constexpr EventRow kRow("activity_chase");

StrDataChase& race = DataChase;

void readStage(const json::Value& element) {
    StrDataChase::ChaseInfo stage;
    readField(element, "init_distance", stage.init_distance);
    readField(element, "max_move_count", stage.max_move_count);
    readField(element, "awards", stage.awards);
    if (int index = 0; readField(element, "index", index)) race.chase_index[index] = stage;
}

// There are some, numbered from 1 without a gap, and each at a distance that lies on the map.
bool areStagesPlayable() {
    const int levels = CDataGame::getInstance()->getTotalLevelCurrentVersion();
    int expected = 0;
    return !race.chase_index.empty() && std::ranges::all_of(race.chase_index, [&](const auto& entry) {
        const auto& [index, stage] = entry;
        return index == ++expected && stage.init_distance >= 1 && stage.init_distance <= levels;
    });
}

bool readProgress(ChaseProgress& progress, const json::Value& value) {
    const auto readFlag = [&value](const char* key, bool& flag) {
        return json::member(value, key).IsBool() && readField(value, key, flag);
    };
    return readField(value, "cur_stage", progress.cur_stage) &&
           readField(value, "dest_level", progress.dest_level) &&
           readField(value, "loss_count", progress.loss_count) &&
           readField(value, "total_level", progress.total_level) &&
           readFlag("flag_start", progress.flag_start) && readFlag("flag_finish", progress.flag_finish);
}

// She can stand a stage's distance beyond the last level.
bool isOnTheMap(const ChaseProgress& progress) {
    const int most = 2 * CDataGame::getInstance()->getTotalLevelCurrentVersion();
    const int numbers[] = {progress.cur_stage, progress.dest_level, progress.loss_count,
                           progress.total_level};
    return std::ranges::all_of(numbers, [most](int number) { return number >= 0 && number <= most; });
}

// The copy that has come further wins.
void merge(const ChaseProgress& stored) {
    if (stored.cur_stage > race.cur_stage) static_cast<ChaseProgress&>(race) = stored;
    if (stored.cur_stage != race.cur_stage) return;
    race.dest_level = std::max(race.dest_level, stored.dest_level);
    race.loss_count = std::max(race.loss_count, stored.loss_count);
    race.total_level = std::max(race.total_level, stored.total_level);
    race.flag_start |= stored.flag_start;
    race.flag_finish |= stored.flag_finish;
}

void writeRow() {
    kRow.write({{"cycling", race.cycling},
                {"player_data", UserDataActivityChase::wrapPlayerData(race)},
                {"caught", race.caught}});
}

} // namespace

// A list can come again in the middle of a level, or before the map has shown her latest move.
void UserDataActivityChase::parseActivityData(const json::Value& entry) {
    const int cycle = race.cycling, dest = race.dest_level, shown = race.shown_level;
    const bool inRaceLevel = race.in_race_level;
    if (!beginEvent(race, entry)) return;
    readField(entry, "cycling", race.cycling);
    readField(entry, "limit_level", race.limit_level);
    readField(entry, "max_minus_lv", race.max_minus_lv);
    readField(entry, "keep_ui", race.keep_ui);
    for (const json::Value& element : elementsOf(entry, "chase_index"))
        readStage(element);
    if (!areStagesPlayable()) return refuseEvent(race, "chase");

    parsePlayerData(race, json::member(entry, "player_data"));
    race.shown_level = race.dest_level;
    loadPlayerActivityData();
    if (race.cycling != cycle || race.dest_level != dest) return;
    race.shown_level = shown;
    race.in_race_level = inRaceLevel;
}

void UserDataActivityChase::loadPlayerActivityData() {
    const auto row = kRow.read({"cycling", "player_data", "caught"});
    if (row.failed) return race.reset();
    if (!row.isOfCycle(race.cycling)) {
        race.enabled = checkEnable();
        writeRow();
        if (!row.found) updateData();
        return;
    }

    json::Document document;
    json::parse(row.text(1), document, "progress of the chase");
    if (ChaseProgress stored; parsePlayerData(stored, document)) {
        merge(stored);
        race.caught = row.num(2) != 0 && stored.cur_stage == race.cur_stage;
    }
    const int newest = CDataSave::getInstance()->getCurrentMaxUnlockLevel();
    if (!race.caught && race.dest_level > 0 && newest >= race.dest_level) race.dest_level = newest + 1;
    race.shown_level = race.dest_level;
    race.enabled = checkEnable();
    updateData();
}

// A race that is under way goes on, however few levels are left.
bool UserDataActivityChase::checkEnable() {
    const int newest = CDataSave::getInstance()->getCurrentMaxUnlockLevel();
    const bool inFirstStage = race.cur_stage == 1 && race.chase_index.size() > 1 &&
                              race.dest_level < newest + race.chase_index.at(1).init_distance;
    if (race.cur_stage > 1 || race.loss_count > 0 || inFirstStage) {
        race.flag_start = true;
        return true;
    }
    return CDataGame::getInstance()->getTotalLevelCurrentVersion() - newest - 1 > race.max_minus_lv;
}

void UserDataActivityChase::updateData() {
    if (!race.enabled) return;
    writeRow();
    uploadEventData(RequestNet_ChaseUpdateData, [] {
        return EventParameters{{"request_type", "update_data"},
                               {"cycling", race.cycling},
                               {"player_data", wrapPlayerData(race)}};
    });
}

std::string UserDataActivityChase::wrapPlayerData(const ChaseProgress& progress) {
    json::Document object(rapidjson::kObjectType);
    auto& memory = object.GetAllocator();
    object.AddMember("cur_stage", progress.cur_stage, memory)
        .AddMember("dest_level", progress.dest_level, memory)
        .AddMember("loss_count", progress.loss_count, memory)
        .AddMember("total_level", progress.total_level, memory)
        .AddMember("flag_start", progress.flag_start, memory)
        .AddMember("flag_finish", progress.flag_finish, memory);
    rapidjson::StringBuffer text;
    rapidjson::PrettyWriter writer(text);
    object.Accept(writer);
    return text.GetString();
}

bool UserDataActivityChase::parsePlayerData(ChaseProgress& progress, const json::Value& value) {
    const bool whole = readProgress(progress, value);
    if (isOnTheMap(progress)) return whole;
    progress = {};
    return false;
}
