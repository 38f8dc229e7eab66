/*
 * Reads the line-based text that describes the art, and holds the small helpers for words, numbers
 * and files. readBlocks() comes first and groups rows into blocks, each a head with the indented
 * lines below it. unfold() then turns a block whose names have braces into one block for each
 * member of the family, filling in the other words to match. Faults are thrown as an Error.
 */
#include "script.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fstream>

namespace art {

namespace {

// Blanks part words, except between double quotes. The quotes stay, so that "|" and "a=b" can be texts.
Words wordsOf(const std::string& text) {
    Words words;
    bool quoted = false, open = false;
    for (const char sign : text) {
        if (sign == '"') quoted = !quoted;
        if (!quoted && (sign == ' ' || sign == '\t' || sign == '\r')) {
            open = false;
            continue;
        }
        // `open` tells whether the last sign belonged to a word, so several blanks in a row make
        // no empty words.
        if (!open) words.emplace_back();
        open = true;
        words.back() += sign;
    }
    if (quoted) throw Error("a quote is not closed");
    return words;
}

// What stands between braces: the name of a list, words with commas, or a range such as 1..30 or 01..12.
Words choices(const std::string& inside, const Lists& lists) {
    const size_t dots = inside.find("..");
    // Commas are looked for first, so dots inside a list of words are just part of a word.
    if (inside.find(',') != std::string::npos) return split(inside, ',');
    if (dots == std::string::npos) return known(lists, inside, "list");
    const int last = int(toNumber(inside.substr(dots + 2)));
    Words numbers;
    for (int n = int(toNumber(inside.substr(0, dots))); n <= last; ++n) {
        const std::string digits = std::to_string(n);
        // `dots` is also the length of the first number as written, and shorter numbers are padded
        // to it: 08..10 gives 08, 09, 10, while 1..30 gets no zeros. The min keeps the count from
        // going below zero once a number is longer.
        numbers.push_back(std::string(dots - std::min(dots, digits.size()), '0') + digits);
    }
    if (numbers.empty()) throw Error("the range {" + inside + "} is empty");
    return numbers;
}

struct Braces {
    std::string before, after;
    Words choices; // none when the word has no braces
};

Braces firstBraces(const std::string& word, const Lists& lists) {
    // With no opening brace `close` means nothing, so that case has to be tested first.
    const size_t open = word.find('{'), close = word.find('}', open);
    if (open == std::string::npos) return {};
    if (close == std::string::npos) throw Error("a brace is not closed in " + word);
    return {word.substr(0, open), word.substr(close + 1),
            choices(word.substr(open + 1, close - open - 1), lists)};
}

// One of a family: what its braces stood for.
struct Member {
    std::string name;
    Words chosen;    // $1, $2, ...
    size_t step = 0; // its index in the name's first braces
    double time = 0; // how far it is through the last ones
};

// Fills the first braces with each choice and calls itself for those left, so the last braces
// change fastest: "a{1,2}{x,y}" gives a1x, a1y, a2x, a2y.
void multiply(const Member& member, bool first, const Lists& lists, std::vector<Member>& members) {
    const Braces braces = firstBraces(member.name, lists);
    if (braces.choices.empty()) return members.push_back(member);
    for (size_t i = 0; i < braces.choices.size(); ++i) {
        Member next = member;
        next.name = braces.before + braces.choices[i] + braces.after;
        next.chosen.push_back(braces.choices[i]);
        // Only the outermost call sets the step, while each level overwrites the time, which
        // therefore ends up belonging to the last braces.
        if (first) next.step = i;
        // Five choices get 0, 0.25, 0.5, 0.75 and 1. A single one gets 0, as the max avoids
        // dividing by zero.
        next.time = double(i) / double(std::max<size_t>(braces.choices.size() - 1, 1));
        multiply(next, false, lists, members);
    }
}

// Braces outside the name don't multiply the line; they follow the member's step and start over
// when they run out. With {red,blue} the third member is red again.
std::string filled(std::string word, const Member& member, const Lists& lists) {
    for (Braces braces; !(braces = firstBraces(word, lists)).choices.empty();)
        word = braces.before + braces.choices[member.step % braces.choices.size()] + braces.after;
    for (size_t i = 0; i < member.chosen.size(); ++i)
        word = replaced(word, "$" + std::to_string(i + 1), member.chosen[i]);
    return word;
}

// `outer` is the member of the enclosing block. A body line whose name has no braces keeps its
// step, time and choices; one with braces sets a step and time of its own and adds its choices
// after the block's, so $1 still means the block's first.
std::vector<std::pair<Line, Member>> unfoldLine(const Line& line, size_t nameAt, Member outer,
                                                const Lists& lists) {
    return at(line.place, [&] {
        std::vector<Member> members;
        outer.name = line.word(nameAt);
        multiply(outer, true, lists, members);
        std::vector<std::pair<Line, Member>> lines;
        for (const Member& member : members) {
            Line made{line.place, {}, member.time};
            for (size_t i = 0; i < line.words.size(); ++i) {
                // The name has no braces left by now, but it may still hold $1 and the like.
                std::string word = filled(i == nameAt ? member.name : line.words[i], member, lists);
                // An empty choice removes the word, so "{,flip=x}" gives the option only to every
                // second member.
                if (!word.empty()) made.words.push_back(std::move(word));
            }
            lines.emplace_back(std::move(made), member);
        }
        return lines;
    });
}

} // namespace

const std::string& Line::word(size_t index) const {
    if (index >= words.size()) throw Error("the line ends too early");
    return words[index];
}

Words Line::from(size_t index) const {
    // An index past the end gives no words rather than an error.
    return {words.begin() + long(std::min(index, words.size())), words.end()};
}

Settings::Settings(const Words& words, const Words& allowed) {
    for (const std::string& word : words) {
        const Words pair = split(word, '=');
        if (std::ranges::find(allowed, pair[0]) == allowed.end())
            throw Error("\"" + pair[0] + "\" is none of: " + joined(allowed));
        // A word without "=" becomes its own value, and a key given twice keeps the last.
        m_values[pair[0]] = pair.back();
    }
}

std::string Settings::get(const std::string& key, const std::string& otherwise) const {
    return has(key) ? m_values.at(key) : otherwise;
}

std::vector<Block> readBlocks(const std::string& text, const std::string& file) {
    std::vector<Block> blocks;
    int number = 0;
    for (const std::string& row : split(text, '\n')) {
        const std::string place = file + ":" + std::to_string(++number);
        const size_t start = row.find_first_not_of(" \t\r");
        if (start == std::string::npos || row[start] == '#') continue;
        // The row has something besides blanks, so the line has at least one word, and words[0]
        // can be read here and in unfold().
        const Line line{place, at(place, [&] { return wordsOf(row); })};
        if (start == 0) {
            blocks.push_back({line, {}});
        } else if (blocks.empty()) {
            throw Error(place + ": the first line is indented");
        } else if (line.words[0] == "|") {
            // An indented row that starts with "|" continues the line above it, which is the head
            // while the body is still empty. The joined line keeps the place of its first row.
            Words& above =
                (blocks.back().body.empty() ? blocks.back().head : blocks.back().body.back()).words;
            above.insert(above.end(), line.words.begin(), line.words.end());
        } else {
            blocks.back().body.push_back(line);
        }
    }
    return blocks;
}

std::vector<Block> unfold(const Block& block, const Lists& lists) {
    const std::string& kind = block.head.words[0];
    // A head that starts with a file name is its own name; otherwise the name follows the kind.
    const bool picture = kind.find('.') != std::string::npos;
    std::vector<Block> blocks;
    for (const auto& [head, member] : unfoldLine(block.head, picture ? 0 : 1, {}, lists)) {
        Block& made = blocks.emplace_back(Block{head, {}});
        // The body is unfolded anew for each head, because its words depend on that member's
        // choices.
        for (const Line& line : block.body)
            for (const auto& inner : unfoldLine(line, kind == "skeleton" ? 1 : 0, member, lists))
                made.body.push_back(inner.first);
    }
    return blocks;
}

Words split(const std::string& text, char separator) {
    // Starts with one word, so the result is never empty: "" gives one empty word, and "a,,b" has
    // one in the middle. Callers rely on this when they take the first or last part.
    Words words(1);
    for (const char sign : text) {
        if (sign == separator)
            words.emplace_back();
        else
            words.back() += sign;
    }
    return words;
}

std::string joined(const Words& words) {
    std::string text;
    for (const std::string& word : words)
        text += (text.empty() ? "" : " ") + word;
    return text;
}

std::string replaced(std::string text, const std::string& what, const std::string& with) {
    // Goes on behind what was put in, so a replacement that contains `what` isn't replaced again.
    // `what` must not be empty, as an empty text is found everywhere.
    for (size_t at = 0; (at = text.find(what, at)) != std::string::npos; at += with.size())
        text.replace(at, what.size(), with);
    return text;
}

double toNumber(const std::string& word) {
    char* end = nullptr;
    const double number = std::strtod(word.c_str(), &end);
    // The number must take up the whole word, so "12px" is refused.
    if (word.empty() || *end) throw Error("\"" + word + "\" is no number");
    return number;
}

std::vector<double> toNumbers(const std::string& word) {
    std::vector<double> numbers;
    for (const std::string& part : split(word, ','))
        numbers.push_back(toNumber(part));
    return numbers;
}

std::string toText(double number) {
    char text[32];
    // Six significant digits without trailing zeros: 0.5 stays 0.5, and 1234567 becomes
    // 1.23457e+06.
    std::snprintf(text, sizeof text, "%g", number);
    return text;
}

std::string readFile(const std::filesystem::path& file) {
    // Opened at its end, so that tellg() gives the size.
    std::ifstream stream(file, std::ios::binary | std::ios::ate);
    std::string bytes(stream ? size_t(stream.tellg()) : 0, '\0');
    // If the file didn't open, the seek fails and this throws. An empty file reads zero bytes and
    // passes.
    if (!stream.seekg(0).read(bytes.data(), long(bytes.size()))) throw Error("cannot read " + file.string());
    return bytes;
}

void writeFile(const std::filesystem::path& file, const std::string& bytes) {
    std::error_code ignored; // the writing tells
    std::filesystem::create_directories(file.parent_path(), ignored);
    // The flush pushes the bytes out before the test, so that a full disk shows here and not
    // unnoticed when the stream closes.
    if (!(std::ofstream(file, std::ios::binary) << bytes << std::flush))
        throw Error("cannot write " + file.string());
}

} // namespace art
