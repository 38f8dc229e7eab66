#pragma once

#include <optional>
#include <string>
#include <vector>

// What the desktop program is told on its command line. The game itself has no options.
struct Options {
    std::string home;              // of the save and of the server's books
    int width = 540, height = 960; // of the window
    bool offline = false;
    int level = 1;
    std::vector<std::string> events;

    static std::optional<Options> read(int count, char** words); // nothing: the usage was printed
};
