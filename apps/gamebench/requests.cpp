// What talking to the server costs the game thread.

#include <stdexcept>

#include "base/http.h"
#include "base/json.h"
#include "core/text/Text.h"
#include "gamedata/AppRecords.h"
#include "net/ServerDataManager.h"
#include "social/WorldRank.h"
#include "watched_game.h"

using engine::HttpClient;

namespace bench {

namespace {

constexpr unsigned kWonLevels = 3000;
constexpr int kTries = 10;
constexpr size_t kLargeReply = 100 * 1024;

unsigned scattered(unsigned number) {
    return number * 2654435761u;
}

// The stand-in server works on the game thread, so a ready answer takes its place.
void answerAllWith(std::string body) {
    HttpClient::clearScript();
    HttpClient::script({.body = std::move(body)});
}

// Scores that differ, as a player's do: equal ones would be packed in no time.
void winLevels() {
    std::string rows = "[";
    for (unsigned level = 1; level <= kWonLevels; ++level)
        rows += "[" + std::to_string(level) + "," + std::to_string(20000 + scattered(level) % 30000 * 10) +
                "," + std::to_string(1 + scattered(level) % 7 % 3) + "],";
    rows.back() = ']';
    engine::json::Document levels;
    engine::json::parse(rows, levels, "levels");
    rig::Phone::save().levelDataSync(levels);
}

// A world ranking of that size, packed as the server does it.
std::string largeReply() {
    std::string text = R"({"status":0,"self_rank_level":7,"level_rank":[)";
    for (unsigned row = 1; text.size() < kLargeReply; ++row)
        text += "[\"player" + std::to_string(scattered(row)) + "\"," + std::to_string(6000 - row) +
                ",0,\"head_icon_" + std::to_string(row % 9) + ".png\",0],";
    text.back() = ']';
    return R"({"iscompress":1,"data":")" + dk::url_custom_encode(dk::strZipCompressBase64(text + "}")) +
           "\"}";
}

// From the call to the end of the frame that has read the reply.
double roundTrip(WatchedGame& game, RequestNetEnum kind, const std::function<void()>& send) {
    const auto underWay = [kind] { return ServerDataManager::getInstance()->existFixedTypeRequest(kind); };
    return milliseconds([&] {
        send();
        if (!underWay() || !game.runUntil([&] { return !underWay(); }, 1))
            throw std::runtime_error(ServerDataManager::getRequestNameWithType(kind) +
                                     " has not been answered.");
    });
}

} // namespace

void requests(WatchedGame& game, Figures& figures) {
    game.start();
    winLevels();
    game.settle();
    ServerDataManager& server = *ServerDataManager::getInstance();
    for (int i = 0; i < kTries; ++i) {
        answerAllWith(R"({"status":0})");
        figures.time(
            "an ordinary request",
            roundTrip(game, RequestNet_VersionUpdateCheck, [&] { server.requestVersionUpdateCheck(); }), 0.5);
        figures.time("the upload of 3,000 levels",
                     roundTrip(game, RequestNet_UploadLevelData, [&] { server.uploadLevelData(); }), 5);

        answerAllWith(largeReply());
        auto& rows = DataWorldRank.rankLists[WorldRank::WorldLevel];
        rows.clear();
        figures.time(
            "a reply of 100 KB",
            roundTrip(game, RequestNet_WorldRank, [] { WorldRank::getRankData(WorldRank::WorldLevel); }), 5);
        if (rows.empty()) throw std::runtime_error("The large reply has not been read.");
    }
}

} // namespace bench
