#pragma once

#include <functional>

#include <gtest/gtest.h>

#include "apps/folders.h"
#include "base/clock.h"
#include "base/files.h"
#include "base/log.h"
#include "base/settings.h"
#include "gamedata/DataGame.h"
#include "storage/DataSave.h"
#include "tests/base/folder.h"

// A device with the development pack and an empty writable directory; the clock stands still.
class SaveTest : public testing::Test {
protected:
    static constexpr int64_t kNow = 1'735'689'600; // 1 January 2025, 0:00 UTC

    SaveTest() {
        setenv("TZ", "UTC", 1);
        engine::Clock::freeze(kNow * 1000);
        engine::Files::setPackageRoot(inBuild("pack/"));
        engine::Files::setWritablePath(folder.path);
        engine::Settings::reload();
        engine::clearLog();
    }
    ~SaveTest() override {
        CDataSave::destroyInstance();
        CDataGame::destroyInstance();
        engine::Clock::reset();
    }

    static CDataSave& save() { return *CDataSave::getInstance(); }
    static CDataGame& game() { return *CDataGame::getInstance(); }

    // The three save steps of a start.
    static void start() {
        save().tryUpgradeDB();
        save().loadDataGameStart();
        save().loadData();
    }
    static void restart() {
        CDataSave::destroyInstance();
        engine::Settings::reload();
        start();
    }

    void install() { // anew: nothing is left of what was written
        CDataSave::destroyInstance();
        engine::Files::remove(folder.path);
        engine::Files::makeFolders(folder.path);
        engine::Settings::reload();
    }

    static std::string text(const std::string& sql) { // the first column of the first row
        const auto& rows = save().getSqliteDataSave()->query(sql);
        return rows.empty() ? "no row" : rows[0][0];
    }

    // Runs `prepare` and `play` in child processes that end right before or after the first, second,
    // third... commit of `play`, and `check` here after each of them. Ends with the child that got through.
    // A long play can be cut into `slices`: each takes every so many-th point, from `first` on.
    void killAtEachCommit(const std::function<void()>& prepare, const std::function<void()>& play,
                          const std::function<void()>& check, int first = 1, int slices = 1);

    TestFolder folder;
};
