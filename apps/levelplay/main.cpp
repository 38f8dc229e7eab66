// Plays levels in the terminal: by hand, by itself, or many games at once to measure levels and rules.

#include "levelplay.h"

#include "base/files.h"
#include "board/config/Tuning.h"

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <sstream>

namespace {

constexpr const char* Usage = R"(levelplay                        you play, from the first level on
levelplay DOCUMENT [options]     plays a level
levelplay --bench [DOCUMENT...]  plays a fixed set of games: speed and signature
levelplay --tune PERCENT DOCUMENT...  sets moves and star scores, so that it wins so many games

  --seed N       the board's seed (1)
  --swaps FILE   the moves: a line each, "column row column row" from the bottom left cell 0 0; "-" reads
                 them from the terminal
  --auto         the level plays itself; also goes on where the swaps of a file end
  --tuning FILE  plays by this tuning document in place of the built-in values; the levels of resources/stages
                 are meant for resources/MatchThreeConfig.yaml
  --messages     prints the ids of the board's messages
  --games N      plays N games of each document by itself, from the seed on, and prints a table of how they
                 went
  --fair         when it plays by itself, it notices five of the possible swaps and takes the best of them, as a
                 player of middling skill does
  --plain        when it plays by itself, it takes the first match that it sees and never looks for specials
)";

bool readOptions(int count, char** values, Options& options) {
    for (int i = 1; i < count; ++i) {
        const std::string name = values[i];
        const auto next = [&] { return i + 1 < count ? values[++i] : ""; };
        if (name == "--seed")
            options.seed = std::strtoull(next(), nullptr, 10);
        else if (name == "--swaps")
            options.swaps = next();
        else if (name == "--tuning")
            options.tuning = next();
        else if (name == "--games")
            options.games = std::atoi(next());
        else if (name == "--tune")
            options.tune = std::atoi(next());
        else if (name == "--auto")
            options.playsItself = true;
        else if (name == "--messages")
            options.messages = true;
        else if (name == "--fair")
            options.skill = LevelPlayer::Skill::Fair;
        else if (name == "--plain")
            options.skill = LevelPlayer::Skill::Plain;
        else if (name == "--bench")
            options.bench = true;
        else if (name.starts_with("--"))
            return false;
        else
            options.documents.push_back(name);
    }
    const bool byHand = options.games == 0 && !options.playsItself && options.swaps.empty();
    return options.bench || options.tune > 0 || options.documents.size() == 1 ||
           (options.games > 0 && !options.documents.empty()) ||
           (options.documents.empty() && (byHand || options.swaps == "-"));
}

} // namespace

std::string readDocument(const std::string& path) {
    std::ifstream file(path);
    std::stringstream text;
    text << file.rdbuf();
    return text.str();
}

std::vector<std::string> listLevels() {
    std::vector<std::string> paths;
    for (const std::string& name : engine::Files::list(LevelFolder))
        paths.push_back(LevelFolder + name);
    return paths;
}

int main(int count, char** values) {
    Options options;
    if (!readOptions(count, values, options)) {
        std::fputs(Usage, stderr);
        return 2;
    }
    Cof_SetShippedConfig();
    if (!options.tuning.empty() && !Cof_SetConfigData(readDocument(options.tuning))) {
        std::fprintf(stderr, "%s is no complete tuning document\n", options.tuning.c_str());
        return 1;
    }
    if (options.bench) return bench(options);
    if (options.tune > 0) return tune(options);
    if (options.games > 0) return playGames(options);
    return options.documents.empty() || options.swaps == "-" ? playByHand(options) : playOnce(options);
}
