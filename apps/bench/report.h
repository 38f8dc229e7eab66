#pragma once

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <functional>
#include <string>
#include <string_view>

// What the programs that measure speed have in common.
namespace bench {

enum class Kind { Count, Time }; // counts hold in every build, times in the fast one

// The calling thread's own time for a piece of work, which a busy machine hardly stretches.
inline double milliseconds(const std::function<void()>& work) {
    const auto now = [] {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) * 1e-6;
    };
    const double start = now();
    work();
    return now() - start;
}

// Prints targets and measured values side by side, and remembers whether one was missed.
class Report {
public:
    explicit Report(bool times)
        : m_times(times) {
        std::printf("  %-*s    %-8s %10s\n", kWidth, "", "target", "measured");
    }
    bool times() const { return m_times; } // false: nobody asks for them now
    bool good() const { return m_good; }

    // Milliseconds that the quickest of some runs takes; one run when nobody asks for times.
    double quickest(const std::function<void()>& work, int runs = 5) const {
        double best = milliseconds(work);
        while (m_times && --runs > 0)
            best = std::min(best, milliseconds(work));
        return best;
    }

    void scene(const char* name) const { std::printf("\n%s\n", name); }
    void atMost(std::string_view what, double measured, double target, Kind kind = Kind::Count) {
        line(what, measured, "<=", target, measured <= target, kind);
    }
    void atLeast(std::string_view what, double measured, double target, Kind kind = Kind::Count) {
        line(what, measured, ">=", target, measured >= target, kind);
    }
    // A time that is good to know and has no target.
    void note(std::string_view what, double measured) const {
        if (m_times) std::printf("  %-*s %22.5g\n", kWidth, std::string(what).c_str(), measured);
    }

private:
    static constexpr int kWidth = 66;

    void line(std::string_view what, double measured, const char* sign, double target, bool holds,
              Kind kind) {
        if (kind == Kind::Time && !m_times) return;
        std::printf("  %-*s %s %-8.5g %10.5g%s\n", kWidth, std::string(what).c_str(), sign, target, measured,
                    holds ? "" : "  MISSED");
        m_good = m_good && holds;
    }

    bool m_times, m_good = true;
};

} // namespace bench
