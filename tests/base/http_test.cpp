/*
 * Runs the HTTP client and the downloader against a loopback server, and the client against
 * scripted answers too. Requests go out at once or from another thread, but their callbacks arrive
 * only while frames are turned, so the tests send, check that nothing has come yet, and then wait
 * with runUntil(). Replies and ended downloads gather in the fixtures, where the tests compare
 * them. Timeouts are reached by moving the running clock forward instead of waiting.
 */
#include <chrono>
#include <filesystem>
#include <thread>

#include <gmock/gmock.h>

#include "base/clock.h"
#include "base/download.h"
#include "base/files.h"
#include "base/frame.h"
#include "base/http.h"
#include "tests/base/await.h"
#include "tests/base/loopback_server.h"
#include "tests/base/synced.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// Turns frames while it waits, because callbacks are delivered by them; sleeping alone would never
// make done true.
bool runUntil(const std::function<bool()>& done) {
    return await(done, [] { runFrame(); });
}

class Http : public testing::Test {
protected:
    // The script belongs to HttpClient and not to the fixture, so it would otherwise answer
    // requests of the next test.
    void TearDown() override { HttpClient::clearScript(); }

    HttpClient::Completion keep() {
        // Stores a copy of the response. The callback holds this, so a test has to see its replies
        // before the fixture goes.
        return [this](const HttpResponse& response) { replies.push_back(response); };
    }

    std::vector<HttpResponse> replies;
};

TEST_F(Http, AnswersOfAServerArriveOnTheGameThread) {
    LoopbackServer server([](const LoopbackServer::Received& request) {
        return LoopbackServer::Reply{request.path == "/missing" ? 404 : 200, "to " + request.body};
    });
    // The length is given because the text holds a zero byte: six single bytes and two for ü make
    // 8. Without it the string would end after the a.
    const std::string body("a\0b&c=ü", 8);
    std::thread other([&] {
        HttpClient::send({HttpRequest::Method::Post, server.url("/in"), {"X-Mark: 7"}, body, "tag"}, keep());
    });
    other.join();
    // The sending thread is done, yet no frame has run, so nothing may have been delivered.
    EXPECT_TRUE(replies.empty());
    ASSERT_TRUE(runUntil([&] { return replies.size() == 1; }));
    EXPECT_TRUE(replies[0].ok);
    EXPECT_EQ(replies[0].status, 200);
    EXPECT_EQ(replies[0].body, "to " + body);
    EXPECT_EQ(replies[0].request.tag, "tag");
    EXPECT_EQ(server.received()[0].method, "POST");
    EXPECT_EQ(server.received()[0].headers.at("x-mark"), "7");

    HttpClient::send({.url = server.url("/missing")}, keep());
    ASSERT_TRUE(runUntil([&] { return replies.size() == 2; }));
    // ok says that an answer came, whatever its status; a 404 is still an answer.
    EXPECT_TRUE(replies[1].ok);
    EXPECT_EQ(replies[1].status, 404);
    EXPECT_EQ(replies[1].body, "to ");
}

TEST_F(Http, NoServerGivesAnErrorOnce) {
    LoopbackServer server([](const auto&) { return LoopbackServer::Reply{}; });
    server.stop();
    // Three ways to fail: a port that refuses, an empty address, and a scheme other than HTTP.
    // Each must be reported through the callback, like any other reply.
    for (const std::string& url : {server.url(), std::string(), std::string("file:///etc/hostname")})
        HttpClient::send({.url = url}, keep());
    EXPECT_TRUE(replies.empty());
    ASSERT_TRUE(runUntil([&] { return replies.size() == 3; }));
    for (const HttpResponse& reply : replies) {
        EXPECT_FALSE(reply.ok);
        EXPECT_EQ(reply.status, -1);
        EXPECT_FALSE(reply.error.empty());
        EXPECT_EQ(reply.body, "");
    }
    // The server takes its old port again, so the client must recover from the earlier refusal.
    server.start();
    HttpClient::send({.url = server.url()}, keep());
    ASSERT_TRUE(runUntil([&] { return replies.size() == 4; }));
    EXPECT_TRUE(replies[3].ok);
}

TEST_F(Http, AReplyThatNeverEndsCountsAsNone) {
    std::string body;
    // body is captured by reference: while it is empty the server trickles for ever, and once it
    // is filled below the same server sends it whole.
    LoopbackServer server(
        [&](const auto&) { return LoopbackServer::Reply{.body = body, .trickle = body.empty()}; });
    HttpClient::send({.url = server.url()}, keep());
    for (int seconds = 0, turns = 0; seconds < 100 && replies.empty(); seconds += 5) {
        Clock::shiftRun(5);
        // The condition counts its own calls and comes true at every twentieth, so the client gets
        // some frames to notice each jump of five seconds.
        runUntil([&] { return ++turns % 20 == 0; });
    }
    ASSERT_EQ(replies.size(), 1u) << "after 100 seconds";
    EXPECT_FALSE(replies[0].ok);

    // 40 << 20 is 41943040 bytes, which must go beyond what the client accepts.
    body.assign(40 << 20, 'x');
    HttpClient::send({.url = server.url()}, keep());
    ASSERT_TRUE(runUntil([&] { return replies.size() == 2; }));
    EXPECT_FALSE(replies[1].ok) << "nobody has so much to say";
}

TEST_F(Http, OrderedRequestsWaitForEachOther) {
    std::atomic<int> under = 0, most = 0;
    LoopbackServer server([&](const auto&) {
        // under counts the handlers now running and most keeps the highest count. The sleep keeps
        // a handler busy long enough for a second request to show up if the client sent one early.
        most = std::max(most.load(), ++under);
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        --under;
        return LoopbackServer::Reply{};
    });
    std::vector<std::string> order;
    for (const char* path : {"/1", "/2", "/3"})
        HttpClient::sendInOrder({.url = server.url(path), .tag = path},
                                [&](const HttpResponse& r) { order.push_back(r.request.tag); });
    ASSERT_TRUE(runUntil([&] { return order.size() == 3; }));
    EXPECT_THAT(order, ElementsAre("/1", "/2", "/3"));
    EXPECT_EQ(most, 1);
}

TEST_F(Http, AScriptAnswersInPlaceOfTheNetwork) {
    // Each script is picked by a piece of the address. Once scripts exist, an address that fits
    // none of them, such as "other", fails instead of reaching the network.
    HttpClient::script({.urlPart = "late", .status = 500, .body = "x", .delayFrames = 2});
    HttpClient::script({.urlPart = "never", .delayFrames = HttpClient::kNever});
    HttpClient::script({.urlPart = "echo", .answer = [](const HttpRequest& r) { return r.body + "!"; }});
    HttpClient::send({.url = "http://a/late", .tag = "late"}, keep());
    HttpClient::send({.url = "http://a/never", .tag = "never"}, keep());
    HttpClient::send({.url = "http://a/echo", .body = "hey", .tag = "echo"}, keep());
    HttpClient::send({.url = "http://a/other", .tag = "other"}, keep());
    EXPECT_TRUE(replies.empty());
    runFrame();
    // The first frame brings the echo and the failure. A delay of 2 lets that frame and the next
    // pass, so "late" comes with the third.
    ASSERT_EQ(replies.size(), 2u);
    EXPECT_EQ(replies[0].body, "hey!");
    EXPECT_FALSE(replies[1].ok);
    runFrame();
    EXPECT_EQ(replies.size(), 2u);
    runFrame();
    ASSERT_EQ(replies.size(), 3u);
    EXPECT_EQ(replies[2].status, 500);
    // Requests are recorded when sent, so the one that never gets an answer counts too.
    EXPECT_EQ(HttpClient::sent().size(), 4u);
}

TEST(UrlEncode, KeepsOnlyPlainCharacters) {
    // Escapes go byte by byte, so é becomes two of them, and a space becomes %20 rather than a
    // plus sign.
    EXPECT_EQ(urlEncode("aZ09-_.~ &=%é\n"), "aZ09-_.~%20%26%3D%25%C3%A9%0A");
}

class Downloads : public testing::Test {
protected:
    void SetUp() override {
        folder = std::filesystem::temp_directory_path() / ("downloads" + std::to_string(getpid()));
        // Clears what an earlier run with the same process number may have left behind.
        std::filesystem::remove_all(folder);
    }
    void TearDown() override { std::filesystem::remove_all(folder); }

    // The name serves both as the path below the folder and as the job's id, which ties progress
    // and ended back to the file.
    void start(const std::string& url, const std::string& name) {
        Downloader::start(
            {url, (folder / name).string(), name},
            {[this](const auto& job, int64_t received, int64_t) { progress[job.id] = received; },
             [this](const auto& job) { ended.push_back(job.id); },
             [this](const auto& job, const std::string&) { ended.push_back("failed " + job.id); }});
    }

    std::filesystem::path folder;
    std::map<std::string, int64_t> progress;
    std::vector<std::string> ended;
};

TEST_F(Downloads, AFileAppearsOnlyWhenComplete) {
    const std::string contents(300000, 'x');
    std::atomic<int> under = 0, most = 0;
    LoopbackServer server([&](const LoopbackServer::Received& request) {
        most = std::max(most.load(), ++under);
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        --under;
        return LoopbackServer::Reply{request.path == "/gone" ? 404 : 200, contents};
    });
    start(server.url("/gone"), "gone");
    // The folders deep/er do not exist yet, so the downloader has to make them, with several jobs
    // wanting them at once.
    for (int i = 0; i < 25; ++i)
        start(server.url("/file"), "deep/er/" + std::to_string(i));
    ASSERT_TRUE(runUntil([&] { return ended.size() == 26; }));
    // With 26 jobs waiting, no more than ten may be at the server together.
    EXPECT_LE(most, 10);
    EXPECT_EQ(std::ranges::count(ended, "failed gone"), 1);
    EXPECT_FALSE(std::filesystem::exists(folder / "gone"));
    // The error page of the 404 must not stay behind under the temporary name either.
    EXPECT_FALSE(std::filesystem::exists(folder / "gone.tmp"));
    EXPECT_EQ(Files::readText((folder / "deep/er/7").string()), contents);
    EXPECT_FALSE(std::filesystem::exists(folder / "deep/er/7.tmp"));
    EXPECT_EQ(progress["deep/er/7"], 300000);
    EXPECT_TRUE(synced::has(folder / "deep/er/7")) << "a power failure could leave an empty one";
}

TEST_F(Downloads, AStalledServerEndsThem) {
    LoopbackServer server(
        [&](const auto&) { return LoopbackServer::Reply{.body = "half of it", .stall = true}; });
    start(server.url(), "file");
    // The server sends 5 of the 10 bytes it announced, so progress proves that the download is in
    // the middle of the body before the clock moves.
    ASSERT_TRUE(runUntil([&] { return progress["file"] > 0; }));
    EXPECT_TRUE(ended.empty());
    Clock::shiftRun(9);
    ASSERT_TRUE(runUntil([&] { return !ended.empty(); }));
    EXPECT_THAT(ended, ElementsAre("failed file"));
    // A failed download takes its partial file with it.
    EXPECT_TRUE(std::filesystem::is_empty(folder));
}

} // namespace
