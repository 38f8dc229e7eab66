#include <cstdio>
#include <cstdlib>
#include <string>

#include "Monkey.h"
#include "core/text/Text.h"

namespace {

constexpr char kUsage[] = R"(monkey --seed N --minutes M [--level N] [--events A,B] [--store NAME]

Plays the whole game at random for M simulated minutes, and fails on a crash, a missing resource, a screen that
leads nowhere, or goods that differ from the server's books. The same words give the same game.
  --level N      how far the player has come (by the seed)
  --events A,B   the events that run, or "all" (by the seed)
  --store NAME   GooglePlay, Amazon, ShareIt, AriesAha, AriesPs or TaVik (GooglePlay)
The game's log goes to the standard error.
)";

struct Options {
    uint32_t seed = 1;
    double minutes = 0;
    rig::Setup setup{.level = 0};

    bool read(int count, char** words) {
        for (int i = 1; i + 1 < count; i += 2) {
            const std::string name = words[i], value = words[i + 1];
            if (name == "--seed")
                seed = static_cast<uint32_t>(std::atoi(value.c_str()));
            else if (name == "--minutes")
                minutes = std::atof(value.c_str());
            else if (name == "--level")
                setup.level = std::atoi(value.c_str());
            else if (name == "--events")
                dk::split(value, setup.events, ",");
            else if (name == "--store")
                setup.device.store = value;
            else
                return false;
        }
        return count % 2 == 1 && minutes > 0;
    }
};

// What the words have left open.
void completeBySeed(rig::Setup& setup, std::mt19937& random, standin::Server& server) {
    constexpr int kLevels[] = {1, 8, 20, 45, 150, 400, 5700};
    const int level = kLevels[random() % std::size(kLevels)];
    if (setup.level == 0) setup.level = level;
    if (!setup.events.empty()) return;
    for (const std::string& event : server.eventNames())
        if (random() % 3 == 0) setup.events.push_back(event);
}

} // namespace

int main(int count, char** words) {
    Options options;
    if (!options.read(count, words)) {
        std::fputs(kUsage, stderr);
        return 2;
    }
    Diary& diary = Diary::create();
    rig::Game game;
    game.frameWidth = 108; // nothing is drawn
    game.frameHeight = options.seed % 2 ? 192 : 234;
    std::mt19937 random(options.seed);
    completeBySeed(options.setup, random, game.server());

    const double end = options.minutes * 60;
    bool good = true;
    while (good && diary.seconds < end) {
        const uint32_t seed = random();
        good = game.earlierRun([&] { Monkey(game, diary, seed).live(options.setup, end); });
    }

    std::printf("Seed %u, from level %d, %.0f minutes\n", options.seed, options.setup.level,
                diary.seconds / 60);
    diary.printCounts("did ");
    diary.printCounts("reached ");
    if (good) return 0;
    std::printf("FAILED. The last steps:\n");
    diary.printLastSteps();
    return 1;
}
