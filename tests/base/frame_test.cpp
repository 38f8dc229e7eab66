/*
 * Checks posted callbacks, the references held by a post or by the pool, and a list that changes
 * while it is walked. The tests turn frames by hand, so whatever was posted or pooled stays
 * pending until runFrame() or runPosts() is called.
 */
#include "base/frame.h"

#include <thread>

#include <gtest/gtest.h>

#include "base/walk_list.h"

using namespace engine;

namespace {

struct Counted : Ref {
    explicit Counted(int& count)
        : alive(count) {
        ++alive;
    }
    ~Counted() override { --alive; }
    int& alive;
};

TEST(Posts, runOnceInOrderAndAFrameLaterWhenPostedInside) {
    std::string order;
    post([&] {
        order += 'a';
        // Posted while the frame's posts are running, so it waits for the next frame: "ab" after
        // the first, "abc" after the second. The third frame shows that nothing runs twice.
        post([&] { order += 'c'; });
    });
    post([&] { order += 'b'; });
    EXPECT_EQ(order, "");
    runFrame();
    EXPECT_EQ(order, "ab");
    runFrame();
    runFrame();
    EXPECT_EQ(order, "abc");
}

TEST(Posts, comeFromAnyThreadInTheOrderOfEach) {
    constexpr int kThreads = 4, kEach = 500;
    std::vector<int> last(kThreads, -1);
    int wrong = 0, ran = 0;
    std::vector<std::thread> threads;
    for (int t = 0; t < kThreads; ++t)
        threads.emplace_back([&, t] {
            for (int i = 0; i < kEach; ++i)
                post([&, t, i] {
                    // last[t] starts at -1, so a thread's first post, i = 0, fits. Threads may mix
                    // with each other, but within one thread no number may be skipped or swapped.
                    if (last[t] != i - 1 || !onGameThread()) ++wrong;
                    last[t] = i;
                    ++ran;
                });
        });
    for (int i = 0; i < 20; ++i)
        runFrame();
    for (std::thread& thread : threads)
        thread.join();
    // With the threads joined everything is queued, and this frame runs what the twenty before it
    // missed.
    runFrame();
    EXPECT_EQ(ran, kThreads * kEach);
    EXPECT_EQ(wrong, 0);
}

TEST(Posts, holdTheirObjectUntilTheyRan) {
    int alive = 0;
    auto* object = new Counted(alive);
    int seen = 0;
    post(object, [&] { seen = alive; });
    // Gives up the test's own reference, leaving the post as the only holder.
    object->release();
    EXPECT_EQ(alive, 1);
    runPosts();
    EXPECT_EQ(seen, 1);
    EXPECT_EQ(alive, 0);
}

TEST(Pool, letsGoAtTheFramesEnd) {
    struct Made : Ref {
        bool init(bool works) { return works; }
    };
    EXPECT_EQ(make<Made>(false), nullptr);
    const Ptr<Made> kept = make<Made>(true);
    // One reference belongs to kept, the other to the pool until the frame ends.
    EXPECT_EQ(kept->refCount(), 2);
    runFrame();
    EXPECT_EQ(kept->refCount(), 1);
}

TEST(WalkList, entriesMayLeaveAndJoinWhileWalked) {
    WalkList<const char*> list;
    static const char a[] = "a", b[] = "b", c[] = "c", d[] = "d";
    for (const char* entry : {a, b, c})
        list.add(entry);

    std::string seen;
    list.walk([&](const char* entry) {
        seen += entry;
        if (entry != a) return;
        list.remove(b);
        list.add(d);
        // Begun after the changes, the inner walk sees a, c and d. The outer one was already under
        // way, so it skips the removed b and does not reach the new d.
        list.walk([&](const char* inner) { seen += std::string("(") + inner + ")"; });
        EXPECT_EQ(list.slots(), 4u) << "tidied up only after the outermost walk";
    });
    EXPECT_EQ(seen, "a(a)(c)(d)c");
    EXPECT_EQ(list.slots(), 3u);

    list.walk([&](const char* entry) { list.remove(entry); });
    EXPECT_TRUE(list.empty());
    EXPECT_EQ(list.slots(), 0u);
}

} // namespace
