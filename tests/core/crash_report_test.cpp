#include <gtest/gtest.h>

#include "base/java.h"
#include "base/log.h"
#include "core/kit/BuglyMediation.h"

namespace {

TEST(BuglyMediationTest, leavesBreadcrumbs) {
    using engine::JavaTable;
    const std::string path = "com/sorbelmatch/app/AndroidBuglyMediation";
    std::string heard;
    JavaTable::set(path, "LogWarn", "(Ljava/lang/String;)V", [&](const auto& arguments) {
        heard = std::get<std::string>(arguments.at(0));
        return engine::JavaResult();
    });
    BuglyMediation::LogWarn("Ärger");
    EXPECT_EQ(heard, "Ärger");
    EXPECT_FALSE(engine::logHas("AndroidBuglyMediation"));
    BuglyMediation::SetUserId("7");
    EXPECT_TRUE(engine::logHas("AndroidBuglyMediation-SetUserId error"));
    JavaTable::clear();
}

} // namespace
