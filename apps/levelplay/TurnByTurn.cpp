// One game, turn by turn on the terminal: from a file of swaps, by itself, or typed by a person.

#include "levelplay.h"

#include "board/config/MissionTypes.h"
#include "level/GameDirector.h"
#include "level/play/BoardText.h"
#include "level/play/LevelPlayer.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <memory>
#include <optional>
#include <sstream>

#include <unistd.h>

namespace {

constexpr const char* HowToPlay =
    "To swap a piece, type its column, its row and where it goes (u, d, l or r), such as: 3 4 u\n"
    "Or type levels for the list of levels, the number of one to play it, or quit.\n";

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
    const std::string legend = legendText(pool);
    std::printf("\n%s%s%s%s\n", boardText(pool, isatty(STDOUT_FILENO)).c_str(), legend.c_str(),
                legend.empty() ? "" : "\n", progressText(pool).c_str());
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

// A person at the terminal, who goes from level to level.
class HandPlay {
public:
    explicit HandPlay(const Options& options)
        : m_levels(listLevels())
        , m_seed(options.seed) {
        if (options.documents.empty()) return;
        const std::string& wanted = options.documents.front();
        const auto same = [&](const std::string& path) {
            std::error_code missing;
            return std::filesystem::equivalent(path, wanted, missing);
        };
        auto found = std::ranges::find_if(m_levels, same);
        if (found == m_levels.end()) found = m_levels.insert(m_levels.end(), wanted);
        m_level = static_cast<size_t>(found - m_levels.begin());
    }

    int play() {
        if (m_levels.empty()) {
            std::fprintf(stderr, "There are no levels in %s\n", LevelFolder);
            return 1;
        }
        std::fputs(HowToPlay, stdout);
        start(m_level);
        std::string line;
        while (prompt(), std::getline(std::cin, line) && line != "quit")
            obey(line);
        std::puts("");
        return m_player->getError().empty() ? 0 : 1;
    }

private:
    void start(size_t level) {
        m_level = level;
        m_player = std::make_unique<LevelPlayer>();
        m_turnBegin = Clock::now();
        std::printf("\nLevel %zu: %s", level + 1, nameOf(level).c_str());
        if (m_player->start(readDocument(m_levels[level]), m_seed++))
            printBoard();
        else
            std::printf(" can't be played: %s\n", m_player->getError().c_str());
    }

    // "07_bombs.json" is called "bombs".
    std::string nameOf(size_t level) const {
        std::string name = std::filesystem::path(m_levels[level]).stem().string();
        name.erase(0, name.find_first_not_of("0123456789_"));
        std::ranges::replace(name, '_', ' ');
        return name;
    }

    void prompt() const {
        const bool won = m_player->isOver() && m_player->getResult().win;
        if (m_player->isOver()) std::fputs(won ? "Enter plays the next level" : "Enter tries again", stdout);
        std::fputs("> ", stdout);
        std::fflush(stdout);
    }

    void obey(const std::string& line) {
        std::istringstream text(line);
        const std::vector<std::string> words{std::istream_iterator<std::string>(text), {}};
        if (words.empty()) {
            if (m_player->isOver()) start((m_level + m_player->getResult().win) % m_levels.size());
        } else if (line == "levels") {
            for (size_t level = 0; level < m_levels.size(); ++level)
                std::printf("%3zu %-22s%s", level + 1, nameOf(level).c_str(), level % 3 == 2 ? "\n" : "");
            std::puts("");
        } else if (const int level = words.size() == 1 ? std::atoi(line.c_str()) : 0;
                   level > 0 && level <= static_cast<int>(m_levels.size())) {
            start(static_cast<size_t>(level) - 1);
        } else if (const auto cells = readSwap(words)) {
            swap(cells->first, cells->second);
        } else {
            std::fputs(HowToPlay, stdout);
        }
    }

    // "3 4 u", or both cells: "3 4 3 5".
    static std::optional<std::pair<CoordinateInt, CoordinateInt>>
    readSwap(const std::vector<std::string>& words) {
        const auto isNumber = [](const std::string& word) {
            return word.find_first_not_of("0123456789") == std::string::npos && word.size() < 4;
        };
        if (words.size() < 3 || words.size() > 4 || !isNumber(words[0]) || !isNumber(words[1])) return {};
        const CoordinateInt from{std::stoi(words[0]), std::stoi(words[1])};
        if (words.size() == 4) {
            if (!isNumber(words[2]) || !isNumber(words[3])) return {};
            return {{from, {std::stoi(words[2]), std::stoi(words[3])}}};
        }
        switch (words[2][0]) {
        case 'u':
            return {{from, from + DirectionUp}};
        case 'd':
            return {{from, from + DirectionDown}};
        case 'l':
            return {{from, from + DirectionLeft}};
        case 'r':
            return {{from, from + DirectionRight}};
        default:
            return {};
        }
    }

    void swap(const CoordinateInt& from, const CoordinateInt& to) {
        if (m_player->isOver() || !m_player->getError().empty()) return;
        if (GameDirector::getInstance()->getMissionLimitType() == MissionLimitTime)
            m_player->wait(std::chrono::duration<float>(Clock::now() - m_turnBegin).count());
        m_turnBegin = Clock::now();
        if (!m_player->isOver() && !m_player->swap(from, to) && !m_player->isOver()) {
            std::puts("Nothing would match there.");
            return;
        }
        printBoard();
        const MsgGameOver& result = m_player->getResult();
        if (!m_player->getError().empty())
            std::puts(m_player->getError().c_str());
        else if (m_player->isOver() && result.win)
            std::printf("\nWell done! Score %d, stars: %.*s\n", result.score, result.stars, "***");
        else if (m_player->isOver())
            std::puts("\nNot quite. Have another go!");
    }

    using Clock = std::chrono::steady_clock;

    std::vector<std::string> m_levels;
    size_t m_level = 0;
    uint64_t m_seed;
    Clock::time_point m_turnBegin;
    std::unique_ptr<LevelPlayer> m_player;
};

} // namespace

int playOnce(const Options& options) {
    std::optional<MessagePrinter> printer;
    if (options.messages) printer.emplace();
    LevelPlayer player(options.skill);
    if (player.start(readDocument(options.documents[0]), options.seed)) {
        printBoard();
        if (!options.swaps.empty()) playSwaps(player, options.swaps);
        while (options.playsItself && player.playTurn())
            printBoard();
    }
    return printEnd(player);
}

int playByHand(const Options& options) {
    std::optional<MessagePrinter> printer;
    if (options.messages) printer.emplace();
    return HandPlay(options).play();
}
