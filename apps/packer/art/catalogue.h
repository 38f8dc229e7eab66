#pragma once

#include "drawing.h"

namespace art {

// A drawing, and the line that asked for it.
struct Picture {
    std::string name, place;
    Drawing drawing;
};

// The pictures of one texture: a sheet's frames and an atlas's regions share it when they share its name.
struct Texture {
    std::string place;
    std::vector<Picture> frames, regions;
    bool group = false; // its name ends in 0, and what doesn't fit goes on in 1, 2, ...
};

struct Sound {
    std::string name, place;
    std::vector<Line> voices;
    bool loops = false;
    double volume = 1;
};

// All that the .art files ask for, checked and ready to be made.
struct Catalogue {
    std::map<std::string, Texture> textures; // by name without ending
    std::vector<Picture> singles;            // named by their files in the pack
    std::vector<Sound> sounds;
    std::map<std::string, std::string> files; // those that need no painter, with their contents
    std::vector<Picture> previews;            // for contact sheets, in the order of the lines
};

struct Source {
    std::string name, text;
};

// Throws an Error with one line for each fault.
Catalogue readCatalogue(const std::vector<Source>& sources);
std::vector<Source> readSources(const std::filesystem::path& folder); // every .art file below it

} // namespace art
