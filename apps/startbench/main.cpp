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

#include "../bench/report.h"
#include "base/files.h"
#include "base/json.h"
#include "gamedata/DataGame.h"
#include "storage/DataSave.h"

using bench::Report;
using Common::MySQLite;
namespace json = engine::json;

namespace {

constexpr int kWonLevels = 3000;

CDataSave& save() {
    return *CDataSave::getInstance();
}

// By the clock on the wall: waiting for the disk counts.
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
void mergeLevels(Report& report) {
    std::string text = "[[" + std::to_string(kWonLevels) + ",5000,3]";
    for (int level = 1; level < kWonLevels; level += 2)
        text += ",[" + std::to_string(level) + ",5000,3]";
    json::Document levels;
    json::parse(text + "]", levels, "levels");

    int64_t run = 0;
    const int written = commits([&] { run = statements([&] { save().levelDataSync(levels); }); });
    report.atMost("merging 3,000 levels: commits", written, 1);
    report.atMost("  statements besides one for each level", double(run - kWonLevels),
                  12); // it reads no document
}

void startWithTheWonLevels(Report& report) {
    CDataSave::destroyInstance();
    CDataGame::destroyInstance();
    double sum = 0;
    const auto step = [&](const char* what, const std::function<void()>& run) {
        const double taken = milliseconds(run);
        report.note(std::string(what) + ", ms", taken);
        sum += taken;
    };
    step("configuration: extract and load, 5,700 levels", [] { CDataGame::getInstance()->loadData(); });
    step("save: open and check the version", [] { save().tryUpgradeDB(); });
    step("save: the device's part", [] { save().loadDataGameStart(); });
    step("save: the player with 3,000 levels", [] { save().loadData(); });
    report.atMost("together, ms", sum, 500, bench::Kind::Time);
}

void playing(Report& report) {
    const auto award = [] {
        save().playerGetAward("Gold=1+Goods_1=1+Goods_2=1+Goods_3=1+SorbelCoin=1+Energy=1", true, "bench");
    };
    report.atMost("an award of six goods: commits, with that of its statistics", commits(award), 2);
    const int64_t asked = statements([] {
        for (int frame = 0; frame < 1000; ++frame) {
            save().getPlayerEnergy();
            save().getPlayerGold();
            save().checkUnlimitGoodsRemaining(1);
            save().getCurrentMaxUnlockLevel();
        }
    });
    report.atMost("energy, goods, free time, highest level: statements", double(asked), 0);

    const auto mean = [](const std::function<void()>& run) {
        constexpr int kTimes = 50;
        double sum = 0;
        for (int i = 0; i < kTimes; ++i)
            sum += milliseconds(run);
        return sum / kTimes;
    };
    report.note("an award of six goods, until it is on the disk, ms", mean(award));
    report.note("a row of the statistics, which doesn't wait for that, ms",
                mean([] { save().addFixedTypeCountTimes(1, 1); }));
}

} // namespace

int main(int argc, char** argv) {
    if (argc < 2) {
        std::fprintf(stderr, "startbench PACK [--counts]\n");
        return 2;
    }
    Report report(argc < 3 || std::string_view(argv[2]) != "--counts");
    const auto folder = std::filesystem::temp_directory_path() / ("startbench-" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    engine::Files::setPackageRoot(std::filesystem::absolute(argv[1]).string() + "/");
    engine::Files::setWritablePath(folder.string() + "/");

    CDataGame::getInstance()->loadData();
    save().tryUpgradeDB();
    save().loadDataGameStart();
    save().loadData();
    mergeLevels(report);
    startWithTheWonLevels(report);
    playing(report);
    std::filesystem::remove_all(folder);
    return report.good() ? 0 : 1;
}
