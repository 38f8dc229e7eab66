#include "tests/storage/save_test.h"

#include <sys/wait.h>
#include <unistd.h>

void SaveTest::killAtEachCommit(const std::function<void()>& prepare, const std::function<void()>& play,
                                const std::function<void()>& check, int first, int slices) {
    constexpr int kKilled = 9;
    for (int point = first, status = kKilled; status == kKilled; point += slices) {
        SCOPED_TRACE("killed at commit point " + std::to_string(point));
        install();

        const pid_t child = fork();
        if (child == 0) {
            prepare();
            int left = point;
            Common::MySQLite::setCommitHook([&left] {
                if (--left == 0) _exit(kKilled);
            });
            play();
            _exit(0);
        }
        waitpid(child, &status, 0);
        ASSERT_TRUE(WIFEXITED(status));
        status = WEXITSTATUS(status);
        engine::Settings::reload();
        check();
        ASSERT_LT(point, 500);
    }
}
