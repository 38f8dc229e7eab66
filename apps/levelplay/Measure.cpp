// Many games without a look at them: how hard is a level, how fast are the rules, do they play as before.

#include "levelplay.h"

#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"
#include "level/play/LevelPlayer.h"

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <filesystem>
#include <fstream>

namespace {

constexpr int BenchGames = 5; // of each level
constexpr int StillFrames = 100;

// Frames in which nothing happens take no memory.
int64_t allocationsOfStillFrames() {
    const int64_t before = allocationCount();
    for (int frame = 0; frame < StillFrames; ++frame)
        GameDirector::getInstance()->matchGameLoop(LevelPlayer::FrameTime);
    return allocationCount() - before;
}

struct Game {
    bool win = false;
    int score = 0;
    int stars = 0;
    int left = 0; // moves or seconds
};

bool playGame(const std::string& document, uint64_t seed, LevelPlayer::Skill skill, Game& game) {
    LevelPlayer player(skill);
    if (!player.start(document, seed) || !player.playToEnd()) {
        std::fprintf(stderr, "seed %llu: %s\n", static_cast<unsigned long long>(seed),
                     player.getError().c_str());
        return false;
    }
    const MsgGameOver& result = player.getResult();
    const MatchDataPool& pool = *GameDirector::getInstance()->getMatchDataPool();
    const bool timed = pool.getMissionLimitType() == MissionLimitTime;
    game = {result.win, result.score, result.stars,
            timed ? static_cast<int>(pool.getRemainTime()) : result.remainSteps};
    return true;
}

// The limits of a document: seconds, moves and three star scores.
using Limits = std::array<int, 5>;
constexpr const char* LimitKey = "\"missionLimit\"";

// Answers false when the document doesn't list all five.
bool readLimits(const std::string& document, Limits& limits) {
    const size_t key = document.find(LimitKey);
    return key != std::string::npos &&
           std::sscanf(document.c_str() + key + std::strlen(LimitKey), ": [%d , %d , %d , %d , %d",
                       &limits[0], &limits[1], &limits[2], &limits[3], &limits[4]) == 5;
}

std::string withLimits(std::string document, const Limits& limits) {
    const size_t begin = document.find('[', document.find(LimitKey));
    std::string text;
    for (const int value : limits)
        text += (text.empty() ? "[" : ", ") + std::to_string(value);
    return document.replace(begin, document.find(']', begin) - begin, text);
}

int rounded(int score) {
    const int step = score < 10000 ? 500 : score < 100000 ? 1000 : 5000;
    return std::max(score / step * step, step);
}

// Moves or seconds first, from what the games need that have plenty; then the stars, from the scores of the
// games that are won with those.
bool tuneLevel(const std::string& path, const Options& options) {
    const int games = options.games > 0 ? options.games : 100;
    const std::string document = readDocument(path);
    Limits limits{};
    if (!readLimits(document, limits)) {
        std::fprintf(stderr, "%s has no \"missionLimit\" of five numbers\n", path.c_str());
        return false;
    }
    const bool timed = limits[1] == 0;
    const int plenty = timed ? 600 : 99;
    int& limit = limits[timed ? 0 : 1];
    const int before = limit;
    limits = {0, 0, 1, 2, 3};
    limit = plenty;
    std::vector<int> needed;
    Game game;
    for (int i = 0; i < games; ++i) {
        if (!playGame(withLimits(document, limits), options.seed + static_cast<uint64_t>(i), options.skill,
                      game))
            return false;
        needed.push_back(game.win ? plenty - game.left : plenty);
    }
    std::ranges::sort(needed);
    // Where all games take whatever they get, as when coins are collected, the document's own limit stays.
    limit = needed.front() == plenty ? before : needed[static_cast<size_t>(games * options.tune / 100)];

    std::vector<int> scores;
    for (int i = 0; i < games; ++i) {
        if (!playGame(withLimits(document, limits), options.seed + static_cast<uint64_t>(i), options.skill,
                      game))
            return false;
        if (game.win) scores.push_back(game.score);
    }
    if (scores.empty()) {
        std::fprintf(stderr, "%s is never won\n", path.c_str());
        return false;
    }
    std::ranges::sort(scores);
    limits[2] = rounded(scores.front());
    limits[3] = std::max(rounded(scores[scores.size() / 2]), limits[2] + 500);
    limits[4] = std::max(rounded(scores[scores.size() * 4 / 5]), limits[3] + 500);
    std::ofstream(path) << withLimits(document, limits);
    std::printf("%-40s %3d %s, %zu of %d won (needed %d to %d), stars %d %d %d\n", path.c_str(), limit,
                timed ? "seconds" : "moves", scores.size(), games, needed.front(), needed.back(), limits[2],
                limits[3], limits[4]);
    return true;
}

} // namespace

int playGames(const Options& options) {
    std::printf("%-24s %5s %5s %5s   %5s %5s %5s   %7s %7s %7s\n", "", "won", "of", "left", "1 star", "2",
                "3", "lowest", "middle", "highest");
    for (const std::string& path : options.documents) {
        const std::string document = readDocument(path);
        int won = 0;
        int left = 0;
        int stars[4] = {};
        std::vector<int> scores;
        Game game;
        for (int i = 0; i < options.games; ++i) {
            if (!playGame(document, options.seed + static_cast<uint64_t>(i), options.skill, game)) return 1;
            won += game.win;
            left += game.win ? game.left : 0;
            ++stars[game.stars];
            scores.push_back(game.score);
        }
        std::ranges::sort(scores);
        std::printf("%-24s %5d %5d %5.1f   %6d %5d %5d   %7d %7d %7d\n",
                    std::filesystem::path(path).stem().c_str(), won, options.games,
                    won ? static_cast<double>(left) / won : 0.0, stars[1], stars[2], stars[3], scores.front(),
                    scores[scores.size() / 2], scores.back());
    }
    return 0;
}

int bench(const Options& options) {
    int64_t frames = 0;
    int64_t stillAllocations = 0;
    int games = 0;
    uint64_t signature = 0;
    std::clock_t time = 0; // of the processor, so that a busy machine counts less
    for (const std::string& path : options.documents.empty() ? listLevels() : options.documents) {
        const std::string document = readDocument(path);
        for (uint64_t seed = 1; seed <= BenchGames; ++seed, ++games) {
            const std::clock_t begin = std::clock();
            LevelPlayer player;
            if (!player.start(document, seed) || !player.playToEnd()) {
                std::fprintf(stderr, "%s, seed %d: %s\n", path.c_str(), static_cast<int>(seed),
                             player.getError().c_str());
                return 1;
            }
            time += std::clock() - begin;
            frames += player.getFrames();
            signature = signature * 31 + player.getSignature();
        }
        LevelPlayer player;
        player.start(document, 1);
        stillAllocations += allocationsOfStillFrames();
    }
    const double seconds = static_cast<double>(time) / CLOCKS_PER_SEC;
    std::printf("%d games, %.1f games a second, %.2f microseconds a frame, %lld allocations in still frames\n"
                "signature %016llx\n",
                games, games / seconds, seconds * 1e6 / static_cast<double>(frames),
                static_cast<long long>(stillAllocations), static_cast<unsigned long long>(signature));
    return 0;
}

int tune(const Options& options) {
    bool tuned = true;
    for (const std::string& path : options.documents)
        tuned &= tuneLevel(path, options);
    return tuned ? 0 : 1;
}
