/*
 * Puts values into the Settings store and reads them back from memory, from its journal and from
 * its main file. A set appends a record to settings.journal; a flush or a journal grown too long
 * folds the records into the file at Settings::path(). The tests call reload so that the next get
 * has to read the files again, and some change those files in between. The store is static, so the
 * fixture points it at its own folder before a test begins.
 */
#include "base/settings.h"

#include <csignal>
#include <fstream>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

#include <gtest/gtest.h>

#include "base/files.h"
#include "tests/base/folder.h"

using namespace engine;

namespace {

class SettingsTest : public testing::Test {
protected:
    void SetUp() override { Files::setWritablePath(folder.path); }
    TestFolder folder;
};

TEST_F(SettingsTest, keepsEveryKindAndConvertsNumbers) {
    EXPECT_EQ(Settings::getInt("none", 7), 7);
    EXPECT_TRUE(Settings::getBool("none", true));
    EXPECT_EQ(Settings::getText("none", "x"), "x");
    EXPECT_FALSE(Settings::has("none"));

    // Zero, newline, tab, backslash and 255 are the bytes that could break a record kept as a line
    // of text; the key below holds a tab and a newline for the same reason.
    const Bytes bytes = {0, 1, '\n', '\t', '\\', 255};
    Settings::setBool("flag", true);
    Settings::setInt("int", -2147483647 - 1);
    Settings::setFloat("float", 0.1f);
    Settings::setDouble("double", 1.0 / 3);
    Settings::setText("text", "line\nline\\n\t\"é\"");
    Settings::setText("empty", "");
    Settings::setText("digits", "42");
    Settings::setText("word", "4x");
    Settings::setBytes("odd\tkey\n", bytes);

    // Runs three times: on the values in memory, on those read back from the journal, and on those
    // read from the main file after the flush.
    const auto check = [&] {
        EXPECT_TRUE(Settings::getBool("flag"));
        EXPECT_EQ(Settings::getInt("flag"), 1);
        EXPECT_EQ(Settings::getInt("int"), -2147483647 - 1);
        EXPECT_EQ(Settings::getFloat("float"), 0.1f);
        EXPECT_EQ(Settings::getDouble("double"), 1.0 / 3);
        EXPECT_EQ(Settings::getInt("double", 5), 0);
        EXPECT_EQ(Settings::getText("text"), "line\nline\\n\t\"é\"");
        EXPECT_EQ(Settings::getText("empty", "x"), "") << "an empty text is a value";
        EXPECT_TRUE(Settings::has("empty"));
        EXPECT_EQ(Settings::getInt("digits"), 42);
        // 4x is no number as a whole, so the fallback comes back and not the leading 4.
        EXPECT_EQ(Settings::getInt("word", 3), 3);
        EXPECT_EQ(Settings::getBytes("odd\tkey\n"), bytes);
    };
    check();
    Settings::reload();
    check();
    Settings::flush();
    Settings::reload();
    check();

    // The flush has put text into the main file, so the removal needs a record of its own to
    // outlast the reload.
    Settings::remove("text");
    Settings::reload();
    EXPECT_FALSE(Settings::has("text"));
    Settings::clear();
    Settings::setInt("after", 1);
    Settings::reload();
    EXPECT_FALSE(Settings::has("int"));
    EXPECT_TRUE(Settings::has("after"));
}

TEST_F(SettingsTest, aSetAppendsOneRecordAndRewritesNothing) {
    Settings::setInt("kept", 1);
    Settings::flush();
    const std::string before = Files::readText(Settings::path());
    const auto start = Settings::counters();
    const int64_t writes = Files::counters().writes;
    for (int i = 0; i < 500; ++i)
        Settings::setInt("key" + std::to_string(i), i);
    EXPECT_EQ(Settings::counters().appends - start.appends, 500);
    EXPECT_EQ(Settings::counters().rewrites, start.rewrites);
    EXPECT_EQ(Files::counters().writes, writes);
    EXPECT_EQ(Files::readText(Settings::path()), before);

    // Sets of one key lengthen the journal too, so it has to be folded now and then; at most 5
    // folds in 5500 sets keep the rewriting rare.
    for (int i = 0; i < 5000; ++i)
        Settings::setInt("key", i);
    const int64_t folds = Settings::counters().rewrites - start.rewrites;
    EXPECT_GE(folds, 1) << "a long journal is folded";
    EXPECT_LE(folds, 5);
    Settings::reload();
    EXPECT_EQ(Settings::getInt("key"), 4999);
    EXPECT_EQ(Settings::getInt("key499"), 499);
}

TEST_F(SettingsTest, surviveAKillRightAfterTheSet) {
    Settings::setText("before", "old");
    Settings::flush();
    // SIGKILL runs no destructors or exit handlers in the child, so the parent finds only what the
    // sets themselves gave to the system. Its own memory still holds the old text, hence the
    // reload after the wait.
    const pid_t child = fork();
    if (child == 0) {
        Settings::setText("before", "new");
        Settings::setInt("coins", 1234);
        kill(getpid(), SIGKILL);
    }
    int state = 0;
    ASSERT_EQ(waitpid(child, &state, 0), child);
    ASSERT_TRUE(WIFSIGNALED(state));
    Settings::reload();
    EXPECT_EQ(Settings::getInt("coins"), 1234);
    EXPECT_EQ(Settings::getText("before"), "new");
}

// Killed while a long journal was on its way into the main file: it stands aside, a new one has begun.
TEST_F(SettingsTest, surviveAKillWhileTheJournalIsFolded) {
    Settings::setInt("a", 1);
    Settings::setInt("b", 1);
    Settings::reload();
    ASSERT_TRUE(Files::rename(folder.path + "settings.journal", folder.path + "settings.journal.older"));
    std::ofstream(folder.path + "settings.journal") << "";
    EXPECT_EQ(Settings::getInt("a"), 1);
    // b is 1 in the older journal and 2 in the new one, so the older has to be applied first for 2
    // to win.
    Settings::setInt("b", 2);
    Settings::reload();
    EXPECT_EQ(Settings::getInt("a"), 1);
    EXPECT_EQ(Settings::getInt("b"), 2);
    EXPECT_FALSE(Files::exists(folder.path + "settings.journal.older"));
}

TEST_F(SettingsTest, aCutRecordCostsOnlyItself) {
    Settings::setInt("a", 1);
    Settings::setInt("b", 2);
    const std::string journal = folder.path + "settings.journal";
    const std::string contents = Files::readText(journal);
    // Without this reload the gets would answer from memory and not notice the cut file.
    Settings::reload();
    std::ofstream(journal, std::ios::trunc) << contents.substr(0, contents.size() - 2);
    EXPECT_EQ(Settings::getInt("a"), 1);
    EXPECT_FALSE(Settings::has("b"));
    Settings::setInt("c", 3);
    Settings::reload();
    EXPECT_EQ(Settings::getInt("c"), 3) << "what follows the cut stands on a line of its own";
}

TEST_F(SettingsTest, whatCannotBeReadIsNotWrittenOver) {
    const std::string main = Settings::path();
    Settings::setInt("kept", 1);
    Settings::flush();
    Settings::reload();
    // Another user must still be able to add to the journal in this folder, while the main file is
    // closed even to its owner.
    std::filesystem::permissions(folder.path, std::filesystem::perms::all);
    std::filesystem::permissions(main, std::filesystem::perms::none);
    const uid_t user = geteuid();
    ASSERT_EQ(seteuid(user == 0 ? 65534 : user), 0); // root may read everything
    EXPECT_FALSE(Settings::has("kept"));
    // A fold now would replace the main file by one that lacks kept, so the records have to stay
    // in the journal.
    for (int i = 0; i < 5000; ++i) // more than a journal holds
        Settings::setInt("new", i);
    EXPECT_FALSE(Settings::flush());
    Settings::reload();
    // The identity comes back first, since only the owner or root may change the mode of the main
    // file.
    ASSERT_EQ(seteuid(user), 0);
    std::filesystem::permissions(main, std::filesystem::perms::owner_all);
    EXPECT_EQ(Settings::getInt("kept"), 1);
    EXPECT_EQ(Settings::getInt("new"), 4999);
}

TEST_F(SettingsTest, takeSetsFromSeveralThreads) {
    std::vector<std::thread> threads;
    for (int t = 0; t < 4; ++t)
        threads.emplace_back([t] {
            for (int i = 0; i < 300; ++i) {
                Settings::setInt("k" + std::to_string(t) + "/" + std::to_string(i), i);
                Settings::getInt("k0/0");
            }
        });
    for (std::thread& thread : threads)
        thread.join();
    Settings::reload();
    for (int t = 0; t < 4; ++t)
        EXPECT_EQ(Settings::getInt("k" + std::to_string(t) + "/299"), 299);
}

} // namespace
