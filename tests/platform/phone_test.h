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
#include "tests/base/folder.h"
#include "tests/platform/small_save.h"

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

    // What has gone to Java since the last look: "method(first, second)".
    static std::vector<std::string> javaCalls();

    TestFolder folder;
};
