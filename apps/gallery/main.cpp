/*
 * Saves a picture of each wanted gallery row and, if asked, its node tree and a list of texts that
 * do not fit. main() reads the options and goes through the rows; portray() plays each in a game
 * of its own and tells whether it worked. A failed row is counted and named, and the others still
 * get their turn. The files of a row share its name and differ in their ending.
 */
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <string>
#include <vector>

#include "apps/gallery/spills.h"
#include "base/files.h"
#include "base/missing.h"
#include "tests/gallery/gallery.h"

namespace {

constexpr char kUsage[] =
    R"(gallery DIR [NAME...] [--size WxH] [--language N] [--store NAME] [--price TEXT] [--notch N] [--tree] [--spills]

Saves a picture of every scene and popup as DIR/NAME.png; with names, of the rows that begin with one of them.
  --size WxH     of the screen, in pixels (540x960)
  --language N   1 English, 2 and 3 Chinese, 4 Spanish, 5 French, 6 Portuguese, 7 Italian, 8 German, 9 Japanese, 10 Thai
  --store NAME   as a copy of the game from Amazon, ShareIt, AriesAha, AriesPs or TaVik (GooglePlay)
  --price TEXT   of every product, such as "NGN 3,200.00"
  --notch N      pixels at the top of the screen that its camera takes
  --tree         also writes the nodes of each screen to DIR/NAME.txt
  --spills       also tells, here and in DIR/NAME.spills, of each text that is too large for what it lies on,
                 leaves the screen or runs into another: by how many units (a screen is 1080 wide), and its key
)";

// The first word without a dash is the folder, and later ones are the beginnings of row names.
struct Options {
    std::string folder;
    std::vector<std::string> names;
    std::string store, price;
    int width = 540, height = 960, language = 0, notch = 0;
    bool tree = false, spills = false;

    bool read(int count, char** words) {
        for (int i = 1; i < count; ++i) {
            const std::string word = words[i];
            if (word == "--size") {
                // The step to the value is tested first, so an option at the very end is refused
                // before anything is read.
                if (++i == count || std::sscanf(words[i], "%dx%d", &width, &height) != 2) return false;
            } else if (word == "--language") {
                if (++i == count || std::sscanf(words[i], "%d", &language) != 1) return false;
            } else if (word == "--store") {
                if (++i == count) return false;
                store = words[i];
            } else if (word == "--notch") {
                if (++i == count || std::sscanf(words[i], "%d", &notch) != 1) return false;
            } else if (word == "--price") {
                if (++i == count) return false;
                price = words[i];
            } else if (word == "--tree")
                tree = true;
            else if (word == "--spills")
                spills = true;
            else if (word.starts_with("-"))
                return false;
            else if (folder.empty())
                folder = std::filesystem::absolute(word);
            else
                names.push_back(word);
        }
        // The folder is the one thing that must be given.
        return !folder.empty();
    }

    // Without names every row is wanted; with them, "shop" would take both "shop" and "shop_sale".
    bool wants(const std::string& row) const {
        return names.empty() ||
               std::ranges::any_of(names, [&](const auto& name) { return row.starts_with(name); });
    }
};

bool portray(const gallery::Row& row, const Options& options) {
    rig::Game game;
    game.frameWidth = options.width;
    game.frameHeight = options.height;
    game.language = options.language;
    const std::string file = options.folder + "/" + row.name;
    // A copy, because the options change the device while the row itself stays as listed.
    rig::Setup setup = row.setup;
    // Without --store the row keeps the store that its own setup names.
    if (!options.store.empty()) setup.device.store = options.store;
    setup.device.price = options.price;
    // Only a notch sets the device's height too, to that of the picture, so that both are in the
    // same pixels.
    if (options.notch > 0) {
        setup.device.notch = options.notch;
        setup.device.height = options.height;
    }
    return game.earlierRun([&] {
        game.start(setup);
        row.show(game);
        // The files are written before the check for missing resources, so a row that fails on
        // that check still leaves its picture to look at.
        if (!game.kit().savePicture(file + ".png")) throw std::runtime_error("No picture");
        if (options.tree) engine::Files::write(file + ".txt", game.dump());
        if (options.spills) engine::Files::write(file + ".spills", findSpills(row.name));
        // Gathers all missing resources first, so that one failure names them together.
        std::string missing;
        for (const std::string& resource : engine::missingResources())
            missing += "\nmisses " + resource;
        if (!missing.empty()) throw std::runtime_error(row.name + missing);
    });
}

} // namespace

int main(int count, char** words) {
    Options options;
    if (!options.read(count, words)) {
        std::fputs(kUsage, stderr);
        return 2;
    }
    int saved = 0, failed = 0;
    for (const gallery::Row& row : gallery::rows()) {
        if (!options.wants(row.name)) continue;
        const bool good = portray(row, options);
        ++(good ? saved : failed);
        if (!good) std::printf("%s failed\n", row.name.c_str());
        // portray() returns only success or failure, so the text is read back from the file it
        // wrote.
        if (options.spills)
            std::printf("%s", engine::Files::readText(options.folder + "/" + row.name + ".spills").c_str());
    }
    std::printf("%d pictures in %s\n", saved, options.folder.c_str());
    // No picture at all is a failure too, as when no row begins with the given names.
    return failed == 0 && saved > 0 ? 0 : 1;
}
