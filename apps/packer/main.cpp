// Writes the pack that ships with the app from the readable sources in resources/:
//
//     packer RESOURCES PACK
//
// resources/art       recipes of pictures, skeletons, particles, layouts and sounds (docs/art.md)
// resources/data      SQL of the save's template (keyed) and of the configuration (zipped, with password)
// resources/stages    level documents, which the configuration takes up
// resources/levels    left out: the levels by which the rules are tested and measured
// resources/texts     one folder of texts per language; what a language lacks stays English
// resources/stories   scenes of the stories, whose texts lie with the others
// anything else       copied as it stands
//
// What was painted is kept in the folder that PACK_CACHE names, or else beside the pack.
//
//     packer --show RESOURCES FILTER FILE.png
//
// draws a contact sheet of the pictures that have FILTER in their own name or in their .art file's.

#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "art/studio.h"
#include "base/files.h"
#include "pack.h"

namespace fs = std::filesystem;

namespace {

art::Catalogue readArt(const fs::path& resources) {
    return art::readCatalogue(art::readSources(resources / "art"));
}

bool writePack(const fs::path& resources, const fs::path& pack) {
    const art::Catalogue catalogue = readArt(resources);
    fs::remove_all(pack);
    fs::create_directories(pack / "data");
    engine::Files::setWritablePath(pack.string() + "/");

    const char* shared = std::getenv("PACK_CACHE");
    art::Cache cache(shared && *shared ? shared : pack.string() + ".cache");
    art::writeArt(catalogue, pack, cache);

    const std::vector<Level> levels = readLevels(resources / "stages");
    fs::copy(resources / "stories", pack);
    return !levels.empty() && writeSaveTemplate(resources / "data/save.sql") &&
           writeConfiguration(resources / "data/config", levels) && writeLevelFiles(pack, levels) &&
           writeTexts(resources / "texts", pack) && copyRest(resources, pack);
}

} // namespace

int main(int argc, char** argv) try {
    if (argc == 5 && std::string(argv[1]) == "--show") {
        for (const std::string& file : art::writeContactSheets(readArt(argv[2]), argv[3], argv[4]))
            std::puts(file.c_str());
        return 0;
    }
    if (argc != 3) {
        std::fprintf(stderr, "packer RESOURCES PACK\npacker --show RESOURCES FILTER FILE.png\n");
        return 2;
    }
    if (writePack(fs::absolute(argv[1]), fs::absolute(argv[2]))) return 0;
    std::fprintf(stderr, "packer: the pack is not complete\n");
    return 1;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
