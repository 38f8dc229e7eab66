#pragma once

#include <string>
#include <vector>

#include <gmock/gmock.h>

#include "base/clock.h"
#include "base/files.h"
#include "base/frame.h"
#include "base/java.h"
#include "base/log.h"
#include "base/settings.h"
#include "platform/DesktopJava.h"
#include "platform/PlatformInterface.h"
#include "storage/BuildKeys.h"
#include "storage/DataSave.h"
#include "tests/base/folder.h"

// A phone of the given store channel, with an empty save; the clock stands still.
class PhoneTest : public testing::Test {
protected:
    static constexpr int64_t kNow = 1'735'689'600; // 1 January 2025, 0:00 UTC

    PhoneTest() {
        engine::Clock::freeze(kNow * 1000);
        engine::Files::setWritablePath(folder.path);
        engine::Settings::reload();
        useStore("GooglePlay");
        engine::clearLog();
    }
    ~PhoneTest() override {
        CDataSave::destroyInstance();
        engine::Clock::reset();
        engine::JavaTable::clear();
    }

    static void useStore(const std::string& name) {
        engine::JavaTable::clear();
        DesktopJava::install({.store = name});
        PlatformInterface::checkIapChannel();
        engine::JavaTable::clearCalls();
    }

    // The save's tables that this room writes to, and nothing else in it.
    static void openSave() {
        constexpr char kPath[] = "data/sorbelmatch_save.sqlite";
        engine::Files::makeFolders(engine::Files::writablePath() + "data");
        engine::Files::write(engine::Files::writablePath() + kPath, "");
        {
            Common::MySQLite file(kPath, SavePassPhrase);
            file.openDB();
            file.execSQL(
                "CREATE TABLE statisticsrecord(id INTEGER PRIMARY KEY AUTOINCREMENT, message TEXT, "
                "userid TEXT, resetuserid INTEGER);"
                "CREATE TABLE recordgameusetime(id TEXT, usetime INTEGER, recordtime TEXT);"
                "CREATE TABLE iaprecord(orderid TEXT, identifier TEXT, receipt TEXT, extradata TEXT);"
                "CREATE TABLE exchangecode(code TEXT, productid TEXT);");
        }
        CDataSave::getInstance()->openDB();
    }

    // All rows of a query, the columns joined by "|".
    static std::vector<std::string> rows(const std::string& sql) {
        std::vector<std::string> result;
        CDataSave::getInstance()->getSqliteDataSave()->execSQL(sql, {}, [&](const Common::Row& row) {
            std::string line = row.text(0);
            for (int i = 1; i < row.count(); ++i)
                line += "|" + row.text(i);
            result.push_back(line);
        });
        return result;
    }

    // What has gone to Java since the last look: "method(first, second)".
    static std::vector<std::string> javaCalls();

    TestFolder folder;
};
