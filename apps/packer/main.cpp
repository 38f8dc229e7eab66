// Writes the pack that ships with the app from the readable sources in resources/:
//
//     packer RESOURCES PACK
//
// resources/data      SQL of the save's template (keyed) and of the configuration (zipped, with password)
// resources/levels    level documents, which the configuration takes up
// resources/texts     one file of texts per language; what a language lacks stays English
// pictures.json       names of the placeholders to draw
// anything else       copied as it stands

#include <cstdio>
#include <filesystem>

#include "base/files.h"
#include "pack.h"

namespace fs = std::filesystem;

int main(int argc, char** argv) {
    if (argc != 3) {
        std::fprintf(stderr, "packer RESOURCES PACK\n");
        return 2;
    }
    const fs::path resources = fs::absolute(argv[1]);
    const fs::path pack = fs::absolute(argv[2]);
    fs::remove_all(pack);
    fs::create_directories(pack / "data");
    engine::Files::setWritablePath(pack.string() + "/");

    const std::vector<Level> levels = readLevels(resources / "levels");
    const bool written = !levels.empty() && writeSaveTemplate(resources / "data/save.sql") &&
                         writeConfiguration(resources / "data/config", levels) &&
                         writeLevelFiles(pack, levels) && writeTexts(resources / "texts", pack) &&
                         writePictures(resources / "pictures.json", pack) && copyRest(resources, pack);
    if (!written) std::fprintf(stderr, "packer: the pack is not complete\n");
    return written ? 0 : 1;
}
