// What the save and the configuration promise to be fast at: target and measured value of each, and 1 when
// one is missed.
//
//     startbench PACK [--counts]
//
// The player has won 3,000 levels. With --counts the times are left out, for builds and machines that are
// not made for speed.

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <unistd.h>

#include "base/files.h"
#include "base/json.h"
#include "gamedata/DataGame.h"
#include "storage/DataSave.h"

using Common::MySQLite;
namespace json = engine::json;

namespace {

constexpr int kWonLevels = 3000;

bool s_times = true, s_good = true;

CDataSave& save() {
    return *CDataSave::getInstance();
}

void line(const char* what, double measured, const char* unit, double target) {
    const bool missed = measured > target;
    std::printf("  %-58s <= %-5g %8.4g %s%s\n", what, target, measured, unit, missed ? "  MISSED" : "");
    s_good = s_good && !missed;
}

void note(const char* what, double milliseconds) {
    if (s_times) std::printf("  %-58s %17.4g ms\n", what, milliseconds);
}

double milliseconds(const std::function<void()>& run) {
    const auto begin = std::chrono::steady_clock::now();
    run();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count();
}

int commits(const std::function<void()>& run) {
    int points = 0; // two for each commit
    MySQLite::setCommitHook([&points] { ++points; });
    run();
    MySQLite::setCommitHook({});
    return points / 2;
}

int64_t statements(const std::function<void()>& run) {
    const int64_t before = MySQLite::statements();
    run();
    return MySQLite::statements() - before;
}

// The server knows every other level; the save fills the gaps.
void mergeLevels() {
    std::string text = "[[" + std::to_string(kWonLevels) + ",5000,3]";
    for (int level = 1; level < kWonLevels; level += 2)
        text += ",[" + std::to_string(level) + ",5000,3]";
    json::Document levels;
    json::parse(text + "]", levels, "levels");

    int64_t run = 0;
    const int written = commits([&] { run = statements([&] { save().levelDataSync(levels); }); });
    line("merging 3,000 levels: commits", written, "", 1);
    line("  statements besides one for each level", double(run - kWonLevels), "", 12); // it reads no document
}

void startWithTheWonLevels() {
    CDataSave::destroyInstance();
    CDataGame::destroyInstance();
    double sum = 0;
    const auto step = [&sum](const char* what, const std::function<void()>& run) {
        const double taken = milliseconds(run);
        note(what, taken);
        sum += taken;
    };
    step("configuration: extract and load, 5,700 levels", [] { CDataGame::getInstance()->loadData(); });
    step("save: open and check the version", [] { save().tryUpgradeDB(); });
    step("save: the device's part", [] { save().loadDataGameStart(); });
    step("save: the player with 3,000 levels", [] { save().loadData(); });
    if (s_times) line("together", sum, "ms", 500);
}

void playing() {
    const auto award = [] {
        save().playerGetAward("Gold=1+Goods_1=1+Goods_2=1+Goods_3=1+SorbelCoin=1+Energy=1", true, "bench");
    };
    line("an award of six goods: commits, with that of its statistics", commits(award), "", 2);
    const int64_t asked = statements([] {
        for (int frame = 0; frame < 1000; ++frame) {
            save().getPlayerEnergy();
            save().getPlayerGold();
            save().checkUnlimitGoodsRemaining(1);
            save().getCurrentMaxUnlockLevel();
        }
    });
    line("energy, goods, free time, highest level: statements", double(asked), "", 0);

    constexpr int kTimes = 50;
    note("an award of six goods, until it is on the disk", milliseconds([&award] {
                                                               for (int i = 0; i < kTimes; ++i)
                                                                   award();
                                                           }) / kTimes);
    note("a row of the statistics, which doesn't wait for that", milliseconds([] {
                                                                     for (int i = 0; i < kTimes; ++i)
                                                                         save().addFixedTypeCountTimes(1, 1);
                                                                 }) / kTimes);
}

} // namespace

int main(int argc, char** argv) {
    if (argc < 2) {
        std::fprintf(stderr, "startbench PACK [--counts]\n");
        return 2;
    }
    s_times = argc < 3 || std::string_view(argv[2]) != "--counts";
    const auto folder = std::filesystem::temp_directory_path() / ("startbench-" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    engine::Files::setPackageRoot(std::filesystem::absolute(argv[1]).string() + "/");
    engine::Files::setWritablePath(folder.string() + "/");

    CDataGame::getInstance()->loadData();
    save().tryUpgradeDB();
    save().loadDataGameStart();
    save().loadData();
    mergeLevels();
    startWithTheWonLevels();
    playing();
    std::filesystem::remove_all(folder);
    return s_good ? 0 : 1;
}
