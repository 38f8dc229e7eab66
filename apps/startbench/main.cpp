// Times what the start of the game does with the player's save and the configuration:
//
//     startbench PACK
//
// The save is that of a player who has won 3,000 levels. Under half a second in all on a desktop.

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <functional>

#include "base/files.h"
#include "gamedata/DataGame.h"
#include "storage/DataSave.h"
#include "storage/Transaction.h"

namespace {

constexpr int kWonLevels = 3000;

double time(const char* step, const std::function<void()>& run) {
    const auto begin = std::chrono::steady_clock::now();
    run();
    const std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - begin;
    std::printf("%-34s %7.1f ms\n", step, taken.count());
    return taken.count();
}

void winLevels(CDataSave& save) {
    Transaction levels(save.getSqliteDataSave());
    for (int level = 2; level <= kWonLevels; ++level) {
        save.execSQL("INSERT INTO stage VALUES('0', ?, 5000, 3, 0)", {level});
    }
    levels.commit();
}

} // namespace

int main(int argc, char** argv) {
    if (argc != 2) {
        std::fprintf(stderr, "startbench PACK\n");
        return 2;
    }
    const auto folder = std::filesystem::temp_directory_path() / "startbench";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    engine::Files::setPackageRoot(std::filesystem::absolute(argv[1]).string() + "/");
    engine::Files::setWritablePath(folder.string() + "/");

    CDataSave::getInstance()->tryUpgradeDB();
    winLevels(*CDataSave::getInstance());
    CDataSave::destroyInstance();

    CDataSave& save = *CDataSave::getInstance();
    double sum = time("configuration: extract and load", [] { CDataGame::getInstance()->loadData(); });
    sum += time("save: open and check the version", [&save] { save.tryUpgradeDB(); });
    sum += time("save: the device's part", [&save] { save.loadDataGameStart(); });
    sum += time("save: the player with 3,000 levels", [&save] { save.loadData(); });
    std::printf("%-34s %7.1f ms\n", "together", sum);
    std::filesystem::remove_all(folder);
    return 0;
}
