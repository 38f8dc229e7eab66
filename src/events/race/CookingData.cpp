#include "events/race/UserDataActivityCooking.h"

#include <algorithm>
#include <cstdlib>
#include <numeric>
#include <tuple>

#include "core/text/Text.h"
#include "core/time/ServerClock.h"
#include "events/EventEntry.h"
#include "events/EventRequest.h"
#include "events/EventRow.h"

namespace json = engine::json;

namespace {

using Materials = StrDataCooking::Materials;

constexpr EventRow kRow("activity_cooking");
constexpr int kMostScore = 1'000'000'000; // no level asks for so much

StrDataCooking& kitchen = DataCooking;

// An order with absurd coins is left out, and with it an event that uses it.
void readOrder(const json::Value& element) {
    constexpr int kMostCoins = 100'000;

    StrDataCooking::OrderInfo order;
    readField(element, "score", order.score);
    readField(element, "red", order.pieces[0]);
    readField(element, "blue", order.pieces[1]);
    readField(element, "yellow", order.pieces[2]);
    if (order.score < 0 || order.score > kMostCoins) return;
    const json::Value& id = json::member(element, "order_id");
    if (!id.IsNull()) kitchen.orders[json::toInt(id)] = order;
}

// Its orders are named "3", or "7+" when timed. False when one of them is unknown.
bool readLevel(const json::Value& element) {
    constexpr size_t kMostOrders = 999;

    int number = 0;
    if (!readField(element, "level", number)) return true;
    StrDataCooking::LevelInfo level;
    readField(element, "awards", level.awards);
    for (const json::Value& value : elementsOf(element, "order")) {
        const std::string name = json::toText(value);
        const auto order = kitchen.orders.find(std::atoi(name.c_str()));
        if (order == kitchen.orders.end() || level.order.size() == kMostOrders) return false;
        if (name.ends_with('+')) {
            level.timed_positions.push_back(level.order.size());
            level.target_score += kitchen.orders.at(StrDataCooking::kFillerOrder).score;
        }
        level.order.push_back(order->first);
        level.target_score += order->second.score;
    }
    kitchen.levels[number] = level;
    return true;
}

// False when one can't cook with it.
bool readConfiguration(const json::Value& config) {
    readField(config, "keep_ui", kitchen.keep_ui);
    for (const json::Value& element : elementsOf(config, "order_config"))
        readOrder(element);
    return kitchen.orders.contains(StrDataCooking::kFillerOrder) &&
           std::ranges::all_of(elementsOf(config, "levels"), readLevel) && kitchen.levels.contains(1);
}

Materials materialsOf(std::vector<int> numbers) {
    numbers.resize(StrDataCooking::kMaterials);
    return {numbers[0], numbers[1], numbers[2]};
}

std::string stockText() {
    const Materials& stock = kitchen.chess_collected;
    return UserDataActivityCooking::vectorIntToStringInt({stock.begin(), stock.end()});
}

// A newcomer has just enough for the first order.
void readServerProgress(const json::Value& entry) {
    const json::Value& progress = json::member(entry, "cooking_client_data");
    readField(progress, "cur_level", kitchen.cur_level);
    kitchen.cur_level = std::max(kitchen.cur_level, 1);
    readField(progress, "score", kitchen.score);
    kitchen.score = std::clamp(kitchen.score, 0, kMostScore);
    readField(progress, "order_finish", kitchen.order_finish);

    std::vector<int> stock;
    kitchen.chess_collected = readField(entry, "chess_collected", stock)
                                  ? materialsOf(stock)
                                  : kitchen.orders.at(StrDataCooking::kFillerOrder).pieces;
}

// What decides which of two copies has come further.
auto rank(int level, int score, const Materials& stock) {
    return std::tuple(level, score, std::accumulate(stock.begin(), stock.end(), int64_t(0)));
}

// A running timer is stored as the second at which it ends.
std::string storedTimers() {
    std::vector<int> ends = kitchen.order_timers;
    for (int& timer : ends) {
        if (timer < 1) continue;
        const int left = secondsLeft(timer);
        timer = left > 0 ? dk::trueSecond() + left : StrDataCooking::kOver;
    }
    return UserDataActivityCooking::vectorIntToStringInt(ends);
}

void resumeTimers(const std::string& stored) {
    kitchen.order_timers = UserDataActivityCooking::stringIntToVectorInt(stored);
    for (int& timer : kitchen.order_timers) {
        if (timer < 1) continue;
        const int64_t left = std::min<int64_t>(std::exchange(timer, StrDataCooking::kOver) - dk::trueSecond(),
                                               kitchen.order_time_limit);
        if (left > 0) TimeRecover::getInstance()->addRecover(timer, int(left), 0);
    }
}

} // namespace

// A list can come again in the middle of a level, in which something was gathered.
void UserDataActivityCooking::parseActivityData(const json::Value& entry) {
    const int cycle = kitchen.cycling;
    const auto gathered = kitchen.level_counts, stocked = kitchen.stocked_counts;
    if (!beginEvent(kitchen, entry)) return;
    readField(entry, "limit_level", kitchen.limit_level);
    readField(entry, "cycling", kitchen.cycling);
    if (!readConfiguration(json::member(entry, "cooking_config"))) return refuseEvent(kitchen, "cooking");
    readServerProgress(entry);
    loadPlayerActivityData();
    if (kitchen.cycling != cycle) return;
    kitchen.level_counts = gathered;
    kitchen.stocked_counts = stocked;
}

void UserDataActivityCooking::loadPlayerActivityData() {
    enum Column { Cycling, Level, Score, Timers, Stock, Finished };
    const auto row =
        kRow.read({"cycling", "cur_level", "cur_score", "order_timeid", "collected_chess", "order_finish"});
    if (row.failed) return kitchen.reset();

    const Materials stock = materialsOf(stringIntToVectorInt(row.text(Stock)));
    if (row.isOfCycle(kitchen.cycling) &&
        rank(row.num(Level), row.num(Score), stock) >=
            rank(kitchen.cur_level, kitchen.score, kitchen.chess_collected)) {
        kitchen.cur_level = row.num(Level);
        kitchen.score = row.num(Score);
        kitchen.chess_collected = stock;
        kitchen.order_finish = stringIntToVectorInt(row.text(Finished));
        resumeTimers(row.text(Timers));
    }
    kitchen.fitListsToLevel();
    if (row.found)
        updateData();
    else
        writeRow();
}

void UserDataActivityCooking::updateData() {
    if (kitchen.levels.empty()) return; // the account changed: this is nobody's progress
    writeRow();
    uploadEventData(RequestNet_Cooking_Update, [] {
        const std::string progress = "{\"cur_level\": " + std::to_string(kitchen.cur_level) +
                                     ",\"score\": " + std::to_string(kitchen.score) +
                                     ",\"order_finish\":" + vectorIntToStringInt(kitchen.order_finish) + "}";
        return EventParameters{{"request_type", "upload_data"},
                               {"cycling", kitchen.cycling},
                               {"chess_collected", stockText()},
                               {"cooking_client_data", progress}};
    });
}

void UserDataActivityCooking::writeRow() {
    kRow.write({{"cycling", kitchen.cycling},
                {"cur_level", kitchen.cur_level},
                {"cur_score", kitchen.score},
                {"order_timeid", storedTimers()},
                {"collected_chess", stockText()},
                {"order_finish", vectorIntToStringInt(kitchen.order_finish)}});
}

void UserDataActivityCooking::recordTimeOrder() {
    kRow.write({{"order_timeid", storedTimers()}});
}

std::string UserDataActivityCooking::vectorIntToStringInt(const std::vector<int>& numbers) {
    return "[" + dk::join(numbers, ",") + "]";
}

std::vector<int> UserDataActivityCooking::stringIntToVectorInt(const std::string& text) {
    json::Document list;
    if (!text.empty()) json::parse(text, list, "list of the cooking event");
    std::vector<int> numbers;
    for (const json::Value& number : json::elements(list))
        numbers.push_back(json::toInt(number));
    return numbers;
}
