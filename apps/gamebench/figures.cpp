/*
 * Gathers measured values from several processes in one shared mapping and reports them against
 * their targets. put() keeps one entry for each pair of what and which, so repeated runs only
 * improve a time or worsen a count. tell() then groups the entries by what. The object must exist
 * before the child processes that write to it.
 */
#include "figures.h"

#include <span>
#include <stdexcept>
#include <vector>

#include <sys/mman.h>

namespace bench {

Figures::Figures()
    : m_shared(static_cast<Shared*>(
          mmap(nullptr, sizeof(Shared), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0))) {
    // The mapping starts zeroed, so size is 0 without a constructor.
    if (m_shared == MAP_FAILED) throw std::runtime_error("No room for the figures");
}

Figures::~Figures() {
    munmap(m_shared, sizeof(Shared));
}

void Figures::time(const std::string& what, double ms, double target, const std::string& which) {
    put(what + ", ms", which, ms, target, Kind::Time);
}

void Figures::count(const std::string& what, double measured, double target, const std::string& which) {
    put(what, which, measured, target, Kind::Count);
}

void Figures::put(const std::string& what, const std::string& which, double measured, double target,
                  Kind kind) {
    for (Figure& known : std::span(m_shared->all, m_shared->size)) {
        if (what != known.what || which != known.which) continue;
        if (kind == Kind::Time ? measured < known.measured : measured > known.measured)
            known.measured = measured;
        return;
    }
    if (m_shared->size == Shared::kMost) throw std::length_error("Too many figures");
    // This also zeroes both names, so the shortened copies below stay terminated.
    Figure& figure = m_shared->all[m_shared->size++] = {.measured = measured, .target = target, .kind = kind};
    what.copy(figure.what, sizeof figure.what - 1);
    which.copy(figure.which, sizeof figure.which - 1);
}

void Figures::tell(Report& report) const {
    std::vector<Figure> left(m_shared->all, m_shared->all + m_shared->size);
    while (!left.empty()) {
        // A copy, since partitioning moves the entries about.
        const std::string what = left.front().what;
        const auto others =
            std::stable_partition(left.begin(), left.end(), [&](const Figure& f) { return what == f.what; });
        std::ranges::stable_sort(left.begin(), others, std::greater(), &Figure::measured);
        // Sorted from the worst: of 12, 9 and 5 with a target of 8, the first two are reported; of
        // 7 and 5 only the 7.
        for (auto f = left.begin(); f != others && (f == left.begin() || f->measured > f->target); ++f)
            report.atMost(*f->which ? what + ": " + f->which : what, f->measured, f->target, f->kind);
        left.erase(left.begin(), others);
    }
}

} // namespace bench
