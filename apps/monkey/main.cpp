/*
 * Plays one life after the other until the diary's clock reaches the minutes asked for or a life
 * fails. The dice thrown from --seed first complete the player and then give each life a seed of
 * its own. The shared diary carries time, counts and steps from life to life, and the summary is
 * made from it. The program returns 0 if all went well, 1 after a failure and 2 if it can't read
 * its words.
 */
#include <cstdio>
#include <cstdlib>
#include <optional>
#include <string>

#include "Monkey.h"
#include "app/PopupTable.h"
#include "core/text/Text.h"

namespace {

constexpr char kUsage[] =
    R"(monkey --seed N --minutes M [--level N] [--events A,B] [--store NAME] [--pays 0|1] [--threads 0|1]

Plays the whole game at random for M simulated minutes, and fails on a crash, a missing resource, a screen that
leads nowhere, or goods that differ from the server's books. The same words give the same game.
  --level N      how far the player has come (by the seed)
  --events A,B   the events that run, or "all" (by the seed)
  --store NAME   GooglePlay, Amazon, ShareIt, AriesAha, AriesPs or TaVik (by the seed)
  --pays 0|1     whether the player ever spends money (by the seed)
  --threads 0|1  whether pictures come from other threads, as on a phone (by the seed); such a game is never
                 quite the same again
The game's log goes to the standard error.
)";

struct Options {
    uint32_t seed = 1;
    double minutes = 0;
    Player player;
    std::optional<bool> threads;

    // Takes names and values in pairs. The program's own name is in the count, so it must be odd:
    // "--seed 5 --minutes 10" makes 5. Minutes start at 0, which is refused, so they have to be
    // given. A number that atoi() can't read becomes 0.
    bool read(int count, char** words) {
        for (int i = 1; i + 1 < count; i += 2) {
            const std::string name = words[i], value = words[i + 1];
            if (name == "--seed")
                seed = static_cast<uint32_t>(std::atoi(value.c_str()));
            else if (name == "--minutes")
                minutes = std::atof(value.c_str());
            else if (name == "--level")
                player.level = std::atoi(value.c_str());
            else if (name == "--events")
                dk::split(value, player.events, ",");
            else if (name == "--store")
                player.store = value;
            else if (name == "--pays")
                player.pays = value != "0";
            else if (name == "--threads")
                threads = value != "0";
            else
                return false;
        }
        return count % 2 == 1 && minutes > 0;
    }
};

// Needs a player that complete() has filled in, since it reads pays without asking whether it is
// set.
void printSummary(const Options& options, const Diary& diary) {
    const Player& player = options.player;
    std::printf("Seed %u, from level %d, %s, %s, %.0f minutes, fingerprint %08x\n", options.seed,
                player.level, player.store.c_str(), *player.pays ? "pays" : "never pays", diary.seconds / 60,
                diary.fingerprint());
    diary.printCounts("did ");
    diary.printCounts("reached ");
    std::printf("numbered popups not reached:");
    for (const PopupRow& popup : popupTable())
        if (diary.countOf(std::string("reached ") + popup.name) == 0) std::printf(" %s,", popup.name);
    std::printf("\n");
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
    // Odd seeds get a screen of 9:16, even ones the longer 9:19.5.
    game.frameHeight = options.seed % 2 ? 192 : 234;
    // Without --threads, every fifth seed decodes in the usual way.
    if (options.threads.value_or(options.seed % 5 == 0)) game.decoding = engine::Textures::Decoding::Usual;
    Dice dice(options.seed);
    options.player.complete(dice, game);

    const double end = options.minutes * 60;
    bool good = true;
    while (good && diary.seconds < end) {
        // Drawn outside the lambda: a life can end in _exit() and so needs a process of its own,
        // where a throw would not move these dice, and the next life would get the same seed.
        const uint32_t seed = dice.seed();
        good = game.earlierRun([&] { Monkey(game, options.player, diary, seed).live(end); });
    }

    printSummary(options, diary);
    if (good) return 0;
    std::printf("FAILED. The last steps:\n");
    diary.printLastSteps();
    return 1;
}
