/*
 * Checks how Files finds, reads, writes and remembers files, on a real temporary folder that holds
 * a package and a writable place. Names without a full path are looked up along the search paths,
 * and the answers, misses included, are remembered until a write, a rename or forget drops them. A
 * package reader supplied by the app can stand in for files that aren't on the disk. Paths and
 * reader are shared by the whole process, so each test sets the roots anew.
 */
#include "base/files.h"

#include <filesystem>
#include <fstream>

#include <gtest/gtest.h>

#include "tests/base/folder.h"

using namespace engine;

namespace {

class FilesTest : public testing::Test {
protected:
    void SetUp() override {
        Files::setPackageRoot(folder.path + "package");
        Files::setWritablePath(folder.path + "own");
        Files::makeFolders(folder.path + "package/data/more");
    }
    TestFolder folder;
};

TEST_F(FilesTest, findsNamesAlongTheSearchPathsInOrder) {
    const std::string package = folder.path + "package/";
    Files::write(package + "data/a.txt", "first");
    Files::write(package + "data/more/a.txt", "second");
    Files::write(package + "data/more/b.txt", "b");
    // The file is there, but only in subfolders, and those aren't searched unless they are added.
    EXPECT_EQ(Files::fullPath("a.txt"), "");
    EXPECT_EQ(Files::readText("data/a.txt"), "first");

    // One path is relative to the package and the other is absolute; both forms work. data was
    // added first, so its a.txt wins over the one in data/more.
    Files::addSearchPath("data");
    Files::addSearchPath(package + "data/more");
    EXPECT_EQ(Files::readText("a.txt"), "first");
    EXPECT_EQ(Files::readText("b.txt"), "b");
    EXPECT_EQ(Files::fullPath("./data//a.txt"), package + "data/a.txt");

    Files::write(package + "a.txt", "root");
    EXPECT_EQ(Files::readText("a.txt"), "root") << "the package root stays the first place";
    Files::write(Files::writablePath() + "own.txt", "x");
    EXPECT_FALSE(Files::exists("own.txt")) << "the writable folder is not searched";
    EXPECT_TRUE(Files::exists(Files::writablePath() + "own.txt"));
    EXPECT_TRUE(Files::isFolder("more"));
    EXPECT_EQ(Files::list(package + "data"), (std::vector<std::string>{"a.txt", "more"}));
}

TEST_F(FilesTest, tellsMissingFromEmpty) {
    const std::string path = folder.path + "package/empty.bin";
    EXPECT_FALSE(Files::readBytes("empty.bin").has_value());
    EXPECT_EQ(Files::size("empty.bin"), -1);
    ASSERT_TRUE(Files::write(path, ""));
    ASSERT_TRUE(Files::readBytes("empty.bin").has_value());
    EXPECT_TRUE(Files::readBytes("empty.bin")->empty());
    EXPECT_EQ(Files::size("empty.bin"), 0);
    ASSERT_TRUE(Files::write(path, "four"));
    // The second argument is an upper limit, not a demand: of 4 bytes, 2 are read for 2 and all 4
    // for 9.
    EXPECT_EQ(Files::readBytes("empty.bin", 2)->size(), 2u);
    EXPECT_EQ(Files::readBytes("empty.bin", 9)->size(), 4u);
    EXPECT_EQ(Files::readText(folder.path), "") << "a folder is no file";
    EXPECT_TRUE(Files::remove(path));
    EXPECT_TRUE(Files::remove(path)) << "a missing file is no error";
    EXPECT_FALSE(Files::exists("empty.bin"));
}

TEST_F(FilesTest, remembersLookUpsUntilSomebodyWrites) {
    const std::string path = folder.path + "package/late.txt";
    EXPECT_EQ(Files::fullPath("late.txt"), "");
    // Written past Files, which therefore can't know of it. The unnamed stream closes at the end
    // of the statement, so the file is complete for the look-ups below.
    std::ofstream(path) << "there";
    EXPECT_EQ(Files::fullPath("late.txt"), "") << "the miss is remembered";
    Files::forget(path);
    EXPECT_EQ(Files::fullPath("late.txt"), path);

    Files::write(folder.path + "package/data/inside.txt", "x");
    EXPECT_TRUE(Files::exists("data/inside.txt"));
    // The path inside was found a moment ago and is remembered. Renaming a folder must also drop
    // what is known about the files below it.
    Files::rename(folder.path + "package/data", folder.path + "package/moved");
    EXPECT_EQ(Files::fullPath("data/inside.txt"), "");
    EXPECT_EQ(Files::readText("moved/inside.txt"), "x");
}

TEST_F(FilesTest, leavesTheOldContentsWhenWritingFails) {
    const std::string path = folder.path + "package/kept.txt";
    ASSERT_TRUE(Files::write(path, "old"));
    ASSERT_TRUE(Files::write(path, "new and longer"));
    EXPECT_EQ(Files::readText("kept.txt"), "new and longer");
    // Besides the file there is only the folder from SetUp, so no temporary file stays after a
    // success; the last check asks the same after the failures.
    EXPECT_EQ(Files::list(folder.path + "package"), (std::vector<std::string>{"data", "kept.txt"}))
        << "nothing is left of the writing";

    Files::makeFolders(folder.path + "package/taken/x");
    EXPECT_FALSE(Files::write(folder.path + "package/taken", "a folder is in the way"));
    EXPECT_FALSE(Files::write(folder.path + "nowhere/file", "no such folder"));
    EXPECT_EQ(Files::list(folder.path + "package"), (std::vector<std::string>{"data", "kept.txt", "taken"}));
}

TEST_F(FilesTest, readsPackagedFilesThroughTheAppsReader) {
    size_t given = 0;
    Files::setPackageReader([&](const std::string& name, size_t most) -> std::optional<Bytes> {
        // Plays a package with a single file of three bytes, each 7. No value means that there is
        // no such file, and most limits what is handed over.
        if (name != "fonts/a.ttf") return std::nullopt;
        given = std::min<size_t>(most, 3);
        return Bytes(given, 7);
    });
    // Turns a.ttf into fonts/a.ttf, the one name the reader knows: search paths count for packaged
    // files too.
    Files::addSearchPath("fonts");
    EXPECT_TRUE(Files::exists("a.ttf"));
    EXPECT_EQ(given, 0u) << "a look-up reads nothing";
    EXPECT_EQ(Files::readBytes("a.ttf"), Bytes(3, 7));
    EXPECT_EQ(Files::readBytes(Files::fullPath("a.ttf"), 2), Bytes(2, 7));
    EXPECT_EQ(Files::size("a.ttf"), 3);
    EXPECT_FALSE(Files::exists("b.ttf"));
    // The reader refers to the local variable given, so it has to be taken out before the test
    // returns.
    Files::setPackageReader({});
}

} // namespace
