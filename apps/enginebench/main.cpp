#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <string_view>

#include "base/files.h"
#include "base/random.h"
#include "bench.h"
#include "engine/screen.h"

namespace bench {

void Report::scene(const char* name) {
    std::printf("\n%s\n", name);
}

void Report::atMost(const char* what, double measured, double target, Kind kind) {
    line(what, measured, "<=", target, measured <= target, kind);
}

void Report::atLeast(const char* what, double measured, double target, Kind kind) {
    line(what, measured, ">=", target, measured >= target, kind);
}

void Report::line(const char* what, double measured, const char* sign, double target, bool holds, Kind kind) {
    if (kind == Kind::Time && !m_times) return;
    std::printf("  %-52s %s %-8.5g %10.5g  %s\n", what, sign, target, measured, holds ? "" : "MISSED");
    m_good = m_good && holds;
}

// The thread's own time, which a busy machine does not stretch.
double Report::seconds(const std::function<void()>& run, int runs) const {
    const auto now = [] {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
    };
    double best = 1e9;
    for (int i = 0; i < (m_times ? runs : 1); ++i) {
        const double start = now();
        run();
        best = std::min(best, now() - start);
    }
    return best;
}

const std::string& folder() {
    struct Folder {
        std::string path =
            std::filesystem::temp_directory_path() / ("enginebench-" + std::to_string(getpid())) / "";
        Folder() {
            std::filesystem::create_directories(path);
            engine::Files::addSearchPath(path);
        }
        ~Folder() { std::filesystem::remove_all(path); }
    };
    static const Folder made;
    return made.path;
}

} // namespace bench

// enginebench [--counts]: target and measured value of each promise; 1 when one is missed. With --counts
// the times are left out, for builds and machines that are not made for speed.
int main(int count, char** arguments) {
    bench::Report report(count < 2 || std::string_view(arguments[1]) != "--counts");
    std::printf("  %-52s    %-8s %10s\n", "", "target", "measured");
    const int width = report.times() ? 540 : 54; // counts are the same in a tiny window
    for (const auto scene :
         {bench::still, bench::mapChapter, bench::board, bench::levelStart, bench::manyParticles,
          bench::clockText, bench::skeletons, bench::actions, bench::settings, bench::level}) {
        engine::Random::seed(1);
        engine::Screen::setDesign(1080, 1920, engine::Screen::Keep::Width);
        engine::TestKit kit(width, width * 16 / 9);
        kit.app().setDrawing(true);
        scene(report, kit);
    }
    return report.good() ? 0 : 1;
}
