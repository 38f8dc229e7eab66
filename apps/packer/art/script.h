#pragma once

#include <filesystem>
#include <map>
#include <stdexcept>
#include <string>
#include <vector>

// The words and lines of .art files, before anybody knows what they mean. docs/art.md has the format.
namespace art {

using Words = std::vector<std::string>;
using Lists = std::map<std::string, Words>;

// Something is wrong with what an artist wrote.
struct Error : std::runtime_error {
    using runtime_error::runtime_error;
};

struct Line {
    std::string place; // "file:line"
    Words words;
    double time = 0; // 0 to 1 through the members of its family

    const std::string& word(size_t index) const; // throws when the line is shorter
    Words from(size_t index) const;
};

// A line at the margin with those that are indented under it.
struct Block {
    Line head;
    std::vector<Line> body;
};

// The blocks of a file's text, families still folded.
std::vector<Block> readBlocks(const std::string& text, const std::string& file);

// One block for each member of the family that the braces in its name stand for.
std::vector<Block> unfold(const Block& block, const Lists& lists);

// Words such as "on=root" and "behind", each with one of the allowed keys.
class Settings {
public:
    Settings(const Words& words, const Words& allowed);
    bool has(const std::string& key) const { return m_values.contains(key); }
    std::string get(const std::string& key, const std::string& otherwise) const;

private:
    std::map<std::string, std::string> m_values;
};

// Runs `work`, and puts the place before what it complains of.
template <class Work>
auto at(const std::string& place, const Work& work) {
    try {
        return work();
    } catch (const Error& error) {
        const std::string what = error.what();
        if (what.find(".art:") != std::string::npos) throw;
        throw Error(place + ": " + what);
    }
}

Words split(const std::string& text, char separator); // keeps empty words
std::string joined(const Words& words);
std::string replaced(std::string text, const std::string& what, const std::string& with);
double toNumber(const std::string& word);               // throws unless all of it is a number
std::vector<double> toNumbers(const std::string& word); // parted by commas
std::string toText(double number);

template <class Map>
const auto& known(const Map& map, const std::string& name, const char* kind) {
    const auto found = map.find(name);
    if (found == map.end()) throw Error(std::string("unknown ") + kind + " \"" + name + "\"");
    return found->second;
}

std::string readFile(const std::filesystem::path& file);
void writeFile(const std::filesystem::path& file, const std::string& bytes); // makes the folders

} // namespace art
