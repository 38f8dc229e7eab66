#include "base/files.h"
#include "board/config/Tuning.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"
#include "level/play/BoardText.h"
#include "level/play/LevelPlayer.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <optional>
#include <sstream>
#include <string>
#include <vector>

// Plays levels in the terminal: one of them turn by turn, many games of it, or a fixed set for the clock.

namespace {

constexpr const char* Usage = R"(levelplay DOCUMENT [options]     plays a level
levelplay --bench [DOCUMENT...]  plays a fixed set of games: speed and signature

  --seed N       the board's seed (1)
  --swaps FILE   the moves: a line each, "column row column row" from the bottom left cell 0 0
  --auto         the level plays itself; also goes on where the swaps of a file end
  --messages     prints the ids of the board's messages
  --games N      plays N games by itself, from the seed on, and prints how they went
)";

constexpr int BenchGames = 20; // of each level

struct Options {
    std::vector<std::string> documents;
    uint64_t seed = 1;
    std::string swaps;
    bool playsItself = false;
    bool messages = false;
    bool bench = false;
    int games = 0;
};

bool readOptions(int count, char** values, Options& options) {
    for (int i = 1; i < count; ++i) {
        const std::string name = values[i];
        const auto next = [&] { return i + 1 < count ? values[++i] : ""; };
        if (name == "--seed")
            options.seed = std::strtoull(next(), nullptr, 10);
        else if (name == "--swaps")
            options.swaps = next();
        else if (name == "--games")
            options.games = std::atoi(next());
        else if (name == "--auto")
            options.playsItself = true;
        else if (name == "--messages")
            options.messages = true;
        else if (name == "--bench")
            options.bench = true;
        else if (name.starts_with("--"))
            return false;
        else
            options.documents.push_back(name);
    }
    return options.bench || options.documents.size() == 1;
}

std::string readFile(const std::string& path) {
    std::ifstream file(path);
    std::stringstream text;
    text << file.rdbuf();
    return text.str();
}

class MessagePrinter final : public MsgDispatchDelegate {
public:
    MessagePrinter() { MsgDispatch::getInstance()->registMsgReceive(this); }
    ~MessagePrinter() { MsgDispatch::getInstance()->removeMsgReceive(this); }

    void receiveMsg(int id, MsgBase*) override {
        if (id != MsgTypeItemMove) std::printf("%d ", id); // that one comes every frame
    }
};

void printBoard() {
    const MatchDataPool& pool = *GameDirector::getInstance()->getMatchDataPool();
    std::printf("\n%s%s\n", boardText(pool).c_str(), progressText(pool).c_str());
}

int printEnd(const LevelPlayer& player) {
    if (!player.getError().empty()) {
        std::fprintf(stderr, "%s\n", player.getError().c_str());
        return 1;
    }
    const MsgGameOver& result = player.getResult();
    if (player.isOver())
        std::printf("%s: %d stars, score %d, %d moves used, %d left over\n", result.win ? "won" : "lost",
                    result.stars, result.score, result.usedSteps, result.remainSteps);
    std::printf("signature %016llx\n", static_cast<unsigned long long>(player.getSignature()));
    return 0;
}

void playSwaps(LevelPlayer& player, const std::string& path) {
    std::ifstream file(path);
    CoordinateInt from;
    CoordinateInt to;
    while (!player.isOver() && file >> from.column >> from.row >> to.column >> to.row) {
        const bool accepted = player.swap(from, to);
        std::printf("\n%d %d %d %d%s", from.column, from.row, to.column, to.row,
                    accepted ? "" : ": no match");
        printBoard();
    }
}

int playOnce(const Options& options) {
    std::optional<MessagePrinter> printer;
    if (options.messages) printer.emplace();
    LevelPlayer player;
    if (player.start(readFile(options.documents[0]), options.seed)) {
        printBoard();
        if (!options.swaps.empty()) playSwaps(player, options.swaps);
        while (options.playsItself && player.playTurn())
            printBoard();
    }
    return printEnd(player);
}

int playGames(const Options& options) {
    const std::string document = readFile(options.documents[0]);
    int won = 0;
    int movesLeft = 0;
    int stars[4] = {};
    std::vector<int> scores;
    for (int game = 0; game < options.games; ++game) {
        LevelPlayer player;
        if (!player.start(document, options.seed + static_cast<uint64_t>(game)) || !player.playToEnd())
            return printEnd(player);
        const MsgGameOver& result = player.getResult();
        won += result.win;
        movesLeft += result.remainSteps;
        ++stars[result.stars];
        scores.push_back(result.score);
    }
    std::sort(scores.begin(), scores.end());
    std::printf(
        "%d of %d won, %.1f moves left when won; stars 1: %d, 2: %d, 3: %d; scores %d to %d, middle %d\n",
        won, options.games, won ? static_cast<double>(movesLeft) / won : 0.0, stars[1], stars[2], stars[3],
        scores.front(), scores.back(), scores[scores.size() / 2]);
    return 0;
}

int bench(const Options& options) {
    std::vector<std::string> documents = options.documents;
    if (documents.empty())
        for (const std::string& name : engine::Files::list("resources/levels"))
            documents.push_back("resources/levels/" + name);
    int64_t frames = 0;
    int games = 0;
    uint64_t signature = 0;
    const auto begin = std::chrono::steady_clock::now();
    for (const std::string& path : documents) {
        const std::string document = readFile(path);
        for (int game = 0; game < BenchGames; ++game, ++games) {
            LevelPlayer player;
            if (!player.start(document, static_cast<uint64_t>(game) + 1) || !player.playToEnd()) {
                std::fprintf(stderr, "%s, seed %d: %s\n", path.c_str(), game + 1, player.getError().c_str());
                return 1;
            }
            frames += player.getFrames();
            signature = signature * 31 + player.getSignature();
        }
    }
    const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - begin;
    std::printf("%d games, %.1f games a second, %.2f microseconds a frame\nsignature %016llx\n", games,
                games / seconds.count(), seconds.count() * 1e6 / static_cast<double>(frames),
                static_cast<unsigned long long>(signature));
    return 0;
}

} // namespace

int main(int count, char** values) {
    Options options;
    if (!readOptions(count, values, options)) {
        std::fputs(Usage, stderr);
        return 2;
    }
    Cof_SetShippedConfig();
    if (options.bench) return bench(options);
    return options.games > 0 ? playGames(options) : playOnce(options);
}
