#include "core/Logger.h"

#include <algorithm>

#include <gtest/gtest.h>

#include "base/clock.h"
#include "base/files.h"
#include "base/log.h"
#include "tests/base/folder.h"

using Common::Logger;
using Common::MemLogCache;
using engine::Files;

namespace {

class LoggerTest : public testing::Test {
protected:
    void SetUp() override {
        setenv("TZ", "UTC", 1);
        engine::Clock::freeze(1'741'338'303'042); // 7 March 2025, 9:05:03 and 42 milliseconds
        Files::setWritablePath(folder.path);
    }
    void TearDown() override { engine::Clock::reset(); }

    TestFolder folder;
    const std::string firstFile = "log/2025-3-7 9-5-3-042_log";
};

TEST_F(LoggerTest, writesAFileWhenTheStoreIsFull) {
    for (int i = 1; i <= 999; ++i)
        Logger::log_info("line %d", i);
    EXPECT_FALSE(Files::exists(folder.path + firstFile));
    engine::Clock::shiftWall(1);
    Logger::log_error("the thousandth");
    const std::string text = Files::readText(folder.path + "log/2025-3-7 9-5-3-043_log");
    EXPECT_EQ(std::count(text.begin(), text.end(), '\n'), 999);
    EXPECT_TRUE(text.starts_with("|info|2025-3-7 9:5:3:042 line 1 \n|info|2025-3-7 9:5:3:042 line 2 \n"));

    engine::Clock::shiftWall(1000);
    Logger::log_warn("left out");
    Logger::printToFile(Commmon::LogError);
    const std::string errors = "|error|2025-3-7 9:5:3:043 the thousandth \n";
    EXPECT_EQ(Files::readText(folder.path + "log/2025-3-7 9-5-4-043_log"), errors);
    engine::Clock::shiftWall(1000);
    Logger::printToFile(Commmon::LogAll);
    EXPECT_EQ(Files::size(folder.path + "log/2025-3-7 9-5-5-043_log"), 0);
}

TEST_F(LoggerTest, cutsLongMessages) {
    Logger::log_debug("%s", std::string(20'000, 'x').c_str());
    EXPECT_EQ(engine::recentLog().back().size(), 16'380u);
}

TEST_F(LoggerTest, survivesAFileThatCannotBeWritten) {
    ASSERT_TRUE(Files::write(folder.path + "log", std::string_view("no folder")));
    for (int i = 0; i < 1001; ++i)
        Logger::log_info("line");
    EXPECT_TRUE(engine::logHas("FileOperation::SaveFile:fopen failed to open"));
    Files::remove(folder.path + "log");
    Logger::printToFile(Commmon::LogInfo);
    const std::string text = Files::readText(folder.path + firstFile);
    EXPECT_EQ(std::count(text.begin(), text.end(), '\n'), 2); // those of the failed write are lost
}

} // namespace
