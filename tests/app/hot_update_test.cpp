/*
 * Runs the update of the game's data from the manifest to the stored files, with one temporary
 * folder as the installed package and another as the device. Most tests script the answers of
 * HttpClient, run frames by hand and then compare the files, the stored version and the outcome
 * events gathered in told. The stored manifest is the record of what the device has, so the tests
 * watch above all that it changes last. Two tests kill a forked process in the middle of an
 * update, one by a limit on file size and one during a real transfer, and then let another start
 * finish the work.
 */
#include <filesystem>
#include <functional>

#include <fcntl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>
#include <zip.h>

#include <gmock/gmock.h>

#include "app/update/UpdateCtrl.h"
#include "app/update/Updator.h"
#include "base/files.h"
#include "base/frame.h"
#include "base/http.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "gamedata/DataVersion.h"
#include "net/BuildAddresses.h"
#include "tests/base/folder.h"
#include "tests/base/loopback_server.h"
#include "tests/base/synced.h"

using namespace engine;
using Common::AssetsUpdator;
using Common::Manifest;
using testing::ElementsAre;

namespace {

std::string manifest(int version, const std::string& assets) {
    return R"({"url": "http://files", "dataversion": )" + std::to_string(version) + R"(, "assets": {)" +
           assets + "}}";
}

class HotUpdateTest : public testing::Test {
protected:
    HotUpdateTest() {
        Files::setPackageRoot(package.path);
        Files::setWritablePath(device.path);
        ship(347, "shipped");
        // Outcomes are kept in the order they come, so a test can also see that there was no
        // second one.
        for (const char* outcome :
             {"ERROR_CONNECT", "ALREADY_UP_TO_DATE", "ERROR_UPDATING", "ERROR_DECOMPRESS", "UPDATE_FINISHED"})
            NamedEvents::listen(outcome, 0, [this](std::string_view name) { told.emplace_back(name); });
    }

    // Writes the package's manifest and archive, but neither old.txt nor same.txt. The package
    // merely claims them, and what differs is decided by the manifests.
    void ship(int version, const std::string& archive) {
        put(package.path + "manifest/manifest.json",
            manifest(version, R"("old.txt": {"md5": "1"}, "same.txt": {"md5": "2"})"));
        put(package.path + "data/sorbelmatch_game.db", archive);
    }
    static void put(const std::string& path, const std::string& text) {
        // Files::write fails when the folder is missing, so the parents are made first.
        Files::makeFolders(path.substr(0, path.rfind('/')));
        Files::write(path, text);
    }
    static void serve(const std::string& name, const std::string& body, int delayFrames = 0) {
        HttpClient::script({.urlPart = name, .body = body, .delayFrames = delayFrames});
    }
    std::string onDevice(const std::string& name) const { return Files::readText(device.path + name); }
    std::string storedVersion() const { return Manifest(onDevice("manifest/manifest.json")).getVersion(); }

    std::string zipped(const char* name, const char* text) const {
        const std::string path = package.path + "made.zip";
        zip_t* archive = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
        // libzip doesn't copy the text here and reads it only in zip_close, so text has to live
        // until then.
        zip_file_add(archive, name, zip_source_buffer(archive, text, strlen(text), 0), 0);
        zip_close(archive);
        // libzip wrote the file without Files knowing, so a remembered look-up of this path has to
        // be dropped before reading.
        Files::forget(path);
        return Files::readText(path);
    }

    static void frames(int count) {
        while (count-- > 0)
            runFrame();
    }
    // One start of the app, as far as the update goes.
    void start() {
        // Each start is judged by its own outcomes, so those of the one before go first. The
        // script is cleared at the end for the same reason: an answer meant for this start must
        // not serve the next.
        told.clear();
        const Ptr<AssetsUpdator> updater = AssetsUpdator::create();
        updater->loadLocal();
        updater->update();
        frames(30);
        HttpClient::clearScript();
    }

    TestFolder package, device;
    std::vector<std::string> told;
};

TEST_F(HotUpdateTest, fetchesWhatDiffersAndTellsTheNewVersion) {
    put(device.path + "old.txt", "old");
    // The md5 values needn't be real digests: b.db is offered with "3" and accepted with the
    // contents "new". They matter only in comparison with the manifest on the device.
    serve(
        "request.php",
        manifest(348, R"("same.txt": {"md5": "2"}, "a/b.db": {"md5": "3"}, "a/c.zip": {"compressed": true})"),
        3);
    serve("http://files/a/b.db", "new");
    serve("http://files/a/c.zip", zipped("inner.txt", "unpacked"));
    Common::UpdateCtrl& control = *Common::UpdateCtrl::getInstance();
    EXPECT_EQ(control.loadLocal(), 347);
    control.beginUpdate();
    frames(30);

    EXPECT_THAT(told, ElementsAre("UPDATE_FINISHED"));
    // The manifest, a/b.db and a/c.zip. same.txt has the md5 "2" in both manifests and isn't asked
    // for.
    EXPECT_EQ(HttpClient::sent().size(), 3u);
    EXPECT_EQ(onDevice("a/b.db"), "new");
    EXPECT_EQ(onDevice("a/inner.txt"), "unpacked");
    EXPECT_TRUE(synced::has(device.path + "a/inner.txt")) << "the manifest vouches for it";
    EXPECT_FALSE(Files::exists(device.path + "a/c.zip"));
    // old.txt is in the package's manifest but not in the new one, which is what makes the update
    // delete it.
    EXPECT_FALSE(Files::exists(device.path + "old.txt"));
    EXPECT_EQ(Manifest(onDevice("manifest/manifest.json")).getAssets().at("a/b.db").downloadState,
              Manifest::DOWNLOADED);
    // The two versions part here: the files are at 348, while the control still answers with the
    // 347 that loadLocal found.
    EXPECT_EQ(G_CurrentDataVersion, 348);
    EXPECT_EQ(control.getLastVersionCode(), 347);
}

// Whoever comes back on the next day, and then again before the files are there.
TEST_F(HotUpdateTest, eachVisitFetchesWhatTheServiceHasByThen) {
    put(device.path + "old.txt", "old");
    serve("request.php", manifest(347, ""));
    Common::UpdateCtrl& control = *Common::UpdateCtrl::getInstance();
    control.loadLocal();
    control.beginUpdate();
    frames(30);
    told.clear();

    // The file takes 20 frames and the second message comes after 10, so it arrives in the middle
    // of the download. It must not lead to a second outcome.
    const auto visit = [&](int version, const char* name) {
        HttpClient::clearScript();
        serve("request.php", manifest(version, "\"" + std::string(name) + R"(": {"md5": "3"})"));
        serve(name, name, 20);
        dk::post(Msg_VisitBegins);
        frames(10);
        dk::post(Msg_VisitBegins);
        frames(50);
    };
    visit(348, "new.txt");
    EXPECT_THAT(told, ElementsAre("UPDATE_FINISHED"));
    EXPECT_EQ(onDevice("new.txt"), "new.txt");
    EXPECT_EQ(G_CurrentDataVersion, 348);
    visit(349, "newer.txt");
    // Deleted because the manifest stored by the visit before lists it and the one for 349
    // doesn't. Each visit compares with the last update, not with the package.
    EXPECT_FALSE(Files::exists(device.path + "new.txt"));
    EXPECT_EQ(onDevice("newer.txt"), "newer.txt");
    EXPECT_EQ(storedVersion(), "349");
    EXPECT_EQ(control.getLastVersionCode(), 347) << "what the game has opened";
    visit(349, "newer.txt");
    EXPECT_EQ(told.back(), "ALREADY_UP_TO_DATE");
}

TEST_F(HotUpdateTest, whatOneVisitLostComesWithTheNext) {
    serve("request.php", manifest(348, R"("one.zip": {"compressed": true}, "two.txt": {})"));
    serve("one.zip", zipped("one.txt", "1"));
    Common::UpdateCtrl& control = *Common::UpdateCtrl::getInstance();
    control.loadLocal();
    control.beginUpdate();
    frames(30);
    // two.txt has no answer yet, so the update fails although one.zip has come. The next visit has
    // to succeed with the same control, without a new start.
    EXPECT_THAT(told, ElementsAre("ERROR_UPDATING"));
    serve("two.txt", "2");
    dk::post(Msg_VisitBegins);
    frames(30);
    EXPECT_EQ(told.back(), "UPDATE_FINISHED");
    EXPECT_EQ(storedVersion(), "348");
}

TEST_F(HotUpdateTest, keepsTheOldVersionUntilAllHasArrivedAndIsUnpacked) {
    put(device.path + "old.txt", "old");
    const std::string offer = manifest(348, R"("one.txt": {}, "two.zip": {"compressed": true})");
    const auto startWith = [&](const std::string& archive, int delayFrames) {
        serve("request.php", offer);
        serve("one.txt", "1");
        // An empty archive stands for a file that the service doesn't have; any other text is sent
        // as it is, even if it can't be unpacked.
        if (!archive.empty()) serve("two.zip", archive, delayFrames);
        start();
    };
    startWith("", 0);
    EXPECT_THAT(told, ElementsAre("ERROR_UPDATING"));
    // one.txt could be fetched, yet nothing old is deleted as long as another file is missing.
    EXPECT_EQ(onDevice("old.txt"), "old");
    startWith("no archive", 0);
    EXPECT_THAT(told, ElementsAre("ERROR_DECOMPRESS"));
    EXPECT_EQ(storedVersion(), "347");
    startWith(zipped("two.txt", "2"), 5);
    EXPECT_THAT(told, ElementsAre("UPDATE_FINISHED"));
    EXPECT_EQ(storedVersion(), "348");
}

// A process dies at the write that passes its limit of file size. The sizes are such that each stage has its
// turn: the first download, the second, the unpacking and the manifest.
TEST_F(HotUpdateTest, killedInAnyWriteItLeavesWholeFilesAndTheNextStartFinishes) {
    // The inner text is one repeated letter, so its archive stays below 1000 bytes while the
    // unpacked file has 20000. The long md5 makes the manifest larger than 40000. This gives four
    // writes, each larger than the one before: archive, plain file, unpacked file, manifest.
    const std::string plain(2000, 'p'), inner(20000, 'i'), archive = zipped("inner.txt", inner.c_str());
    const std::string offer = manifest(348, R"("a.zip": {"compressed": true}, "b.txt": {"md5": ")" +
                                                std::string(40000, '5') + "\"}");
    const auto update = [&] {
        serve("request.php", offer);
        serve("a.zip", archive);
        // The delay of 2 frames puts the archive first, as the growing limits need it.
        serve("b.txt", plain, 2);
        start();
    };
    // With 10 the archive is cut off, with 1000 the plain file of 2000, with 10000 the inner file
    // of 20000, and with 30000 the manifest. Another size or limit must keep this order.
    for (const rlim_t limit : {10, 1000, 10000, 30000}) {
        SCOPED_TRACE(limit);
        put(device.path + "manifest/manifest.json", manifest(347, ""));
        for (const char* name : {"b.txt", "inner.txt"})
            put(device.path + name, "old");
        if (fork() == 0) {
            const rlimit size{limit, limit};
            setrlimit(RLIMIT_FSIZE, &size);
            // The system sends this signal for a write past the limit. Ending with its number as
            // the exit code lets the parent tell this death from a finished update, which ends
            // with 0. _exit also skips the destructors and exit handlers copied from the parent.
            signal(SIGXFSZ, [](int) { _exit(SIGXFSZ); });
            close(STDOUT_FILENO); // the log may be a file too
            close(STDERR_FILENO);
            // A new descriptor takes the lowest free number, so these two fill the places of the
            // output and the error stream. Otherwise the next files opened would get those
            // numbers, and the log would be written into them.
            for (int i = 0; i < 2; ++i)
                open("/dev/null", O_WRONLY);
            update();
            _exit(0);
        }
        int end = 0;
        wait(&end);
        ASSERT_EQ(WEXITSTATUS(end), SIGXFSZ);
        EXPECT_EQ(storedVersion(), "347");
        // A file is either wholly old or wholly new. At 10000 the plain file is already in place
        // and the inner one still old; the version stays 347 even at 30000, where both are new.
        EXPECT_TRUE(onDevice("b.txt") == (limit > plain.size() ? plain : "old"));
        EXPECT_TRUE(onDevice("inner.txt") == (limit > inner.size() ? inner : "old"));

        // Runs in the parent, which has no limit, on the files the dead process left.
        update();
        EXPECT_EQ(storedVersion(), "348");
        EXPECT_TRUE(onDevice("b.txt") == plain && onDevice("inner.txt") == inner);
    }
}

// Over a real connection, each of them halfway in its turn: the manifest, a plain file, an archive.
// Each start has a process of its own, with the server in it: a process that has threads can't be forked
// safely.
TEST_F(HotUpdateTest, killedInADownloadItStartsAfreshTheNextTime) {
    const std::string plain(300'000, 'p'), archive = zipped("inner.txt", "unpacked");
    // A download grows under its name with .tmp added. This asks the disk directly, since Files
    // would remember the first miss and go on answering with it.
    const auto begun = [&](const char* name) { return std::filesystem::exists(device.path + name + ".tmp"); };
    const auto endOfStart = [&](const std::string& stalled, const std::function<bool()>& killWhen) {
        int end = 0;
        const pid_t app = fork();
        // The comma lets waitpid fill end before it is returned. The result is the raw status: 9
        // for a process killed by SIGKILL, 0 for a clean exit and 256 for _exit(1).
        if (app != 0) return waitpid(app, &end, 0), end;
        // Ends a child that hangs, so that the parent doesn't wait forever; the status then is
        // neither of the two expected ones.
        alarm(60);
        // The offer must contain the server's address, which is known only once the server exists.
        // The handler therefore holds a reference and the text is filled in below, before the
        // first request is made.
        std::string offer;
        LoopbackServer server([&](const LoopbackServer::Received& request) {
            const std::string name = request.path.substr(0, request.path.find('?'));
            const std::string& body = name == "/a.txt" ? plain : name == "/b.zip" ? archive : offer;
            return LoopbackServer::Reply{.body = body, .stall = name == stalled};
        });
        offer = R"({"url": ")" + server.url() +
                R"(", "dataversion": 348, "assets": {"a.txt": {"md5": "1"}, "b.zip": {"compressed": true}}})";
        setServiceAddresses({.updateService = server.url()});
        const Ptr<AssetsUpdator> updater = AssetsUpdator::create();
        updater->loadLocal();
        updater->update();
        for (; told.empty(); usleep(1000)) {
            runFrame(0.001f); // as long as it takes: the request's time must not run out before the kill
            // The check for a received request matters in the first case, whose condition is true
            // from the beginning: without it the process would die before asking for anything.
            if (!server.received().empty() && killWhen()) kill(getpid(), SIGKILL);
        }
        _exit(told.front() == "UPDATE_FINISHED" ? 0 : 1);
    };
    const struct {
        std::string stalled;
        std::function<bool()> halfway;
        std::string plainAfterwards;
    } cases[] = {
        {"/request.php", [] { return true; }, "old"},
        {"/a.txt", [&] { return begun("a.txt"); }, "old"},
        {"/b.zip", [&] { return begun("b.zip") && onDevice("a.txt") == plain; }, plain},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.stalled);
        put(device.path + "manifest/manifest.json", manifest(347, ""));
        put(device.path + "a.txt", "old");
        put(device.path + "inner.txt", "old");
        EXPECT_EQ(endOfStart(one.stalled, one.halfway), SIGKILL);
        EXPECT_EQ(storedVersion(), "347");
        EXPECT_TRUE(onDevice("a.txt") == one.plainAfterwards);
        EXPECT_EQ(onDevice("inner.txt"), "old");

        EXPECT_EQ(endOfStart("", [] { return false; }), 0);
        EXPECT_EQ(storedVersion(), "348");
        EXPECT_TRUE(onDevice("a.txt") == plain);
        EXPECT_EQ(onDevice("inner.txt"), "unpacked");
        EXPECT_FALSE(begun("a.txt") || begun("b.zip"));
    }
}

TEST_F(HotUpdateTest, answersEachKindOfManifest) {
    const struct {
        std::string text;
        std::vector<std::string> told;
        const char* version;
    } cases[] = {
        {"<html>busy</html>", {"ALREADY_UP_TO_DATE"}, "347"},
        {R"({"dataversion": "348", "assets": {"x": {}}})", {"ALREADY_UP_TO_DATE"}, "347"},
        {manifest(347, R"("x": {})"), {"ALREADY_UP_TO_DATE"}, "347"},
        {manifest(348, R"("same.txt": {"md5": "2"}, "odd": 5)"), {"UPDATE_FINISHED"}, "348"},
        {manifest(999, R"("../outside": {})"), {"ERROR_UPDATING", "UPDATE_FINISHED"}, "999"},
        {manifest(1000, ""), {"UPDATE_FINISHED"}, "1000"},
    };
    // The cases build on each other, as each start finds the manifest that the one before stored.
    // The last one shows that versions are compared as numbers: as text, 1000 would come before
    // 999.
    for (const auto& one : cases) {
        serve("request.php", one.text);
        start();
        EXPECT_EQ(told, one.told) << one.text;
        EXPECT_EQ(storedVersion(), one.version) << one.text;
    }
}

TEST_F(HotUpdateTest, leavesAloneWhatTheGameWritesItself) {
    // These names are spared both ways: the first start offers them for download, and the second
    // has them in the old manifest but not in the new one, which deletes other files.
    const std::string own[] = {"data/sorbelmatch_save.sqlite", "data/sorbelmatch_save.sqlite-wal",
                               "settings.txt", "settings.journal"};
    std::string assets;
    for (const std::string& name : own) {
        put(device.path + name, "own");
        assets += (assets.empty() ? "" : ", ") + ('"' + name + R"(": {"md5": "1"})");
    }
    serve("request.php", manifest(348, assets));
    serve("http://files", "theirs");
    start();
    // The version goes back to 347 so that the next offer of 348 counts as newer again.
    put(device.path + "manifest/manifest.json", manifest(347, assets)); // which the next one has no more
    serve("request.php", manifest(348, ""));
    start();
    for (const std::string& name : own)
        EXPECT_EQ(onDevice(name), "own") << name;
}

TEST_F(HotUpdateTest, givesUpOnASilentService) {
    serve("request.php", manifest(348, ""), HttpClient::kNever);
    const Ptr<AssetsUpdator> updater = AssetsUpdator::create();
    // 1860 frames are 31 seconds at sixty a second, by which the request must be given up.
    // update() isn't called: create() alone already asks for the manifest.
    frames(31 * 60);
    EXPECT_THAT(told, ElementsAre("ERROR_CONNECT"));
    EXPECT_EQ(updater->checkUpdate(), AssetsUpdator::NoManifest);
}

TEST_F(HotUpdateTest, aNewerPackageReplacesTheArchiveBeforeTheManifest) {
    serve("nothing", "");
    start();
    put(device.path + "data/sorbelmatch_game.db", "downloaded");
    ship(350, "newer");
    // A newer package whose archive can't be copied must leave the stored version at 347. If the
    // manifest went first, the device would claim 350 with the old archive, and later starts would
    // see nothing to do.
    Files::remove(package.path + "data/sorbelmatch_game.db");
    serve("nothing", "");
    start();
    EXPECT_EQ(storedVersion(), "347");

    ship(350, "newer");
    serve("nothing", "");
    start();
    EXPECT_EQ(storedVersion(), "350");
    EXPECT_EQ(onDevice("data/sorbelmatch_game.db"), "newer");
}

TEST_F(HotUpdateTest, theStubbornUpdaterAsksFourTimesMore) {
    serve("request.php", manifest(348, R"("gone.txt": {})"));
    make<Common::Updator>()->update();
    frames(60);
    // One request for the manifest and five for gone.txt: the first try and four more.
    EXPECT_EQ(HttpClient::sent().size(), 1u + 5u);
}

} // namespace
