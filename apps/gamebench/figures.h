#pragma once

#include <string>

#include "../bench/report.h"

namespace bench {

// What the runs of one scene have measured. A process can start the game once, so each run is a child
// process, and the figures lie in memory that they all share. Of a time the best run counts, of a count the
// worst.
class Figures {
public:
    Figures();
    Figures(const Figures&) = delete;
    Figures& operator=(const Figures&) = delete;
    ~Figures();

    // `which` tells apart several things with one promise. The worst of them is reported, and all that miss.
    void time(const std::string& what, double ms, double target, const std::string& which = "");
    void count(const std::string& what, double measured, double target, const std::string& which = "");

    void tell(Report& report) const;

private:
    struct Figure {
        char what[80], which[40];
        double measured, target;
        Kind kind;
    };
    struct Shared {
        static constexpr int kMost = 1000;
        Figure all[kMost];
        int size;
    };

    void put(const std::string& what, const std::string& which, double measured, double target, Kind kind);

    Shared* m_shared;
};

} // namespace bench
