/*
 * Checks the file helpers and the unpacking of archives in the writable folder. The fixture writes
 * a real archive with libzip and hands it to ZipHelper, which unpacks it into the folder the
 * archive lies in. The tests then look at the result and at the files on the disk: good archives
 * arrive whole, while those with a wrong password, a path that leaves the folder, a name the game
 * uses itself or too much content are refused.
 */
#include <zip.h>

#include "core/FileOperation.h"
#include "storage/ZipHelper.h"
#include "tests/storage/save_test.h"

using Common::FileOperation;
using engine::Files;

namespace {

// The names serve as contents too, so a test can tell from a file's text which entry it came from.
class FilesTest : public SaveTest {
protected:
    // Each entry holds its own name; one that ends in "/" is a folder.
    bool unpack(const std::vector<const char*>& names, const std::string& password = "",
                const std::string& opened = "", const std::string& place = "") {
        const std::string path = folder.path + place + "a.zip";
        // ZIP_TRUNCATE drops the archive of an earlier call, so that a test can unpack several
        // times under the same name.
        zip_t* archive = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
        for (const char* name : names) {
            if (std::string_view(name).ends_with('/')) {
                zip_dir_add(archive, name, 0);
                continue;
            }
            // libzip doesn't copy the buffer and reads it as late as zip_close(), so the names
            // have to live until then.
            const auto index =
                zip_file_add(archive, name, zip_source_buffer(archive, name, strlen(name), 0), 0);
            if (!password.empty()) {
                zip_file_set_encryption(archive, index, ZIP_EM_TRAD_PKWARE, password.c_str());
            }
        }
        // Writes the archive to the disk; before this there is nothing to unpack.
        zip_close(archive);
        return Common::ZipHelper::getInstance()->decompressZip(path, opened);
    }
};

TEST_F(FilesTest, copiesAPackagedFileWholeOrNotAtAll) {
    EXPECT_TRUE(FileOperation::copyData("sorbelmatch_save.sqlite", "data"));
    EXPECT_TRUE(engine::logHas("Copy sorbelmatch_save.sqlite to WRDir Compeleted!"));
    EXPECT_TRUE(FileOperation::isFileExistInWRDir("data/sorbelmatch_save.sqlite"));

    // A failed copy must not leave an empty or partial file behind.
    EXPECT_FALSE(FileOperation::copyData("nothing", "data"));
    EXPECT_TRUE(engine::logHas("Copy nothing to WRDir Failed!"));
    EXPECT_FALSE(FileOperation::isFileExistInWRDir("data/nothing"));
    EXPECT_FALSE(FileOperation::isFileExistInWRDir(nullptr));
}

TEST_F(FilesTest, readsAndWritesTexts) {
    const std::string path = FileOperation::getPathInWRDir("/a.txt");
    EXPECT_EQ(path, FileOperation::getPathInWRDir("a.txt"));
    // The explicit length keeps the zero byte inside; as a plain literal the text would end after
    // "a".
    EXPECT_TRUE(FileOperation::SaveFile(path, std::string("a\0b", 3)));
    EXPECT_EQ(FileOperation::GetStringFromFile(path), std::string("a\0b", 3));
    EXPECT_EQ(FileOperation::getData(path, true), std::string("a\0b", 3));
    // A missing file throws here, whereas a failed write returns false.
    EXPECT_THROW(FileOperation::GetStringFromFile(path + "x"), std::runtime_error);
    EXPECT_FALSE(FileOperation::SaveFile(folder.path, "a folder"));

    Files::makeFolders(folder.path + "sub");
    // The list has bare names and leaves out the folder "sub".
    EXPECT_EQ(FileOperation::getDirAllFiles(folder.path), std::vector<std::string>{"a.txt"});
    EXPECT_TRUE(FileOperation::getDirAllFiles(folder.path + "none").empty());
}

TEST_F(FilesTest, unpacksNextToTheArchive) {
    EXPECT_TRUE(unpack({"a", "sub/", "sub/b"}));
    EXPECT_EQ(Files::readText(folder.path + "sub/b"), "sub/b");
    EXPECT_TRUE(unpack({"secret"}, "right", "right"));
    EXPECT_EQ(Files::readText(folder.path + "secret"), "secret");

    EXPECT_FALSE(unpack({"hidden"}, "right", "wrong"));
    // Folders aren't made for an entry on the way. "sub/b" above works because "sub/" comes before
    // it.
    EXPECT_FALSE(unpack({"no-such-folder/a"}));
    EXPECT_FALSE(Common::ZipHelper::getInstance()->decompressZip("a.zip", ""));
    // Returns the part before the last separator, not the one after it, and takes both kinds of
    // slash.
    EXPECT_EQ(Common::ZipHelper::basename("a/b\\c"), "a/b");
}

// The names climb out directly, climb out through a folder that exists, start at the root, or use
// backslashes and a drive letter.
TEST_F(FilesTest, writesNothingOutsideOfTheFolder) {
    for (const char* name : {"../out", "sub/../../out", "/tmp/out-of-the-archive", "..\\out", "c:\\out"}) {
        EXPECT_FALSE(unpack({"sub/", name})) << name;
    }
    EXPECT_FALSE(Files::exists("/tmp/out-of-the-archive"));
    EXPECT_FALSE(Files::exists(folder.path + "../out"));
}

TEST_F(FilesTest, noArchiveReplacesWhatTheGameWritesItself) {
    start();
    const std::string save = Files::readText(folder.path + "data/sorbelmatch_save.sqlite");
    // Place and name together make the target. Some spell the path to the save differently, with
    // "./" or a double slash, so comparing plain texts isn't enough to notice them; "-wal" is the
    // log that SQLite keeps beside a database.
    const std::pair<const char*, const char*> cases[] = {{"data/", "sorbelmatch_save.sqlite"},
                                                         {"data/", "./sorbelmatch_save.sqlite-wal"},
                                                         {"", "data//sorbelmatch_save.sqlite"},
                                                         {"", "settings.txt"},
                                                         {"", "settings.journal"},
                                                         {"", "manifest/"}};
    for (const auto& [place, name] : cases)
        EXPECT_FALSE(unpack({name}, "", "", place)) << place << name;
    // Compared with == so that a failure doesn't print the whole binary file.
    EXPECT_TRUE(Files::readText(folder.path + "data/sorbelmatch_save.sqlite") == save);
}

TEST_F(FilesTest, aSmallArchiveDoesNotFillTheDisk) {
    // 130 << 20 is 136,314,880 equal bytes, which deflate packs into well under one megabyte.
    const std::string path = folder.path + "a.zip", much(130 << 20, 'x');
    zip_t* archive = zip_open(path.c_str(), ZIP_CREATE, nullptr);
    zip_file_add(archive, "much", zip_source_buffer(archive, much.data(), much.size(), 0), 0);
    zip_set_file_compression(archive, 0, ZIP_CM_DEFLATE, 1);
    zip_close(archive);
    EXPECT_FALSE(Common::ZipHelper::getInstance()->decompressZip(path, ""));
    // Nothing of the refused entry may remain, not even a part.
    EXPECT_EQ(FileOperation::getDirAllFiles(folder.path), std::vector<std::string>{"a.zip"});
}

} // namespace
