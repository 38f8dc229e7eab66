/*
 * Turns the words of a recipe into a tree of layers whose colours, shapes and numbers are settled
 * for one moment of a run. Vocabulary::drawing() starts a Resolver, which splits the recipe at its
 * bars and makes each layer from a brush, from another picture or from another recipe; the last
 * two go through a new Resolver one level deeper. The finished tree can be written out as text,
 * and comparing that text at two moments tells whether a drawing moves.
 */
#include "drawing.h"

#include <algorithm>
#include <cmath>

#include "brushes.h"

namespace art {

namespace {

constexpr int kDeepest = 12; // recipes within recipes
constexpr double kLongestSide = 5400;

// What every layer takes, whatever its brush.
const Words kPlacings = {"size", "at", "box", "turn", "flip", "fade", "repeat", "blur", "grey", "thick"};
// These stand alone, without "=", so layer() has to know them to tell them from arguments.
const Words kFlags = {"inside", "erase", "under"};
const Words kInks = {"tint", "outline"};

bool among(const Words& words, const std::string& word) {
    return std::ranges::find(words, word) != words.end();
}

// "a>b>c" goes evenly through its stops, "a~b" starts fast and slows down.
double numberAt(const std::string& word, double time) {
    // "0>10>4" at time 0.75 is 1.5 steps along, halfway from 10 to 4, so 7. "0~8" at 0.5 has
    // already gone 0.75 of the way, so 6. A plain number is a single stop and stays the same at
    // all times. At time 1 `from` is the last stop, and the min keeps `to` from passing it.
    const bool slowing = word.find('~') != std::string::npos;
    const Words stops = split(word, slowing ? '~' : '>');
    const double way = (slowing ? 1 - (1 - time) * (1 - time) : time) * double(stops.size() - 1);
    const size_t from = size_t(way), to = std::min(from + 1, stops.size() - 1);
    return std::lerp(toNumber(stops[from]), toNumber(stops[to]), way - double(from));
}

// A word without "x" is its own front and back, so "116" makes a square.
std::pair<double, double> toSize(const std::string& word) {
    const Words sides = split(word, 'x');
    const double width = toNumber(sides.front()), height = toNumber(sides.back());
    if (std::min(width, height) < 1 || std::max(width, height) > kLongestSide)
        throw Error("no picture can be " + word + " big");
    return {width, height};
}

// Keeps only a reference to the vocabulary, which must outlive it. The time is fixed for the whole
// object, and the depth grows by one with each recipe or picture entered.
class Resolver {
public:
    Resolver(const Vocabulary& vocabulary, double time, int depth = 0)
        : m_vocabulary(vocabulary)
        , m_time(time)
        , m_depth(depth) {
        // Without this limit a recipe that leads back to itself, directly or through others, would
        // recurse until the stack ran out.
        if (depth > kDeepest) throw Error("a recipe uses itself");
    }

    Layer group(const Words& recipe) const {
        Layer all;
        for (auto from = recipe.begin(); from < recipe.end();) {
            const auto to = std::find(from, recipe.end(), "|");
            // Nothing between two bars, or before the first, makes no layer. That also gives
            // layer() at least one word, which it takes as the name.
            if (to != from) all.layers.push_back(layer({from, to}));
            from = to + (to != recipe.end());
        }
        if (all.layers.empty()) throw Error("the recipe is missing");
        return all;
    }

private:
    // Sorts the words after the name into arguments and options, so the two may be mixed freely. A
    // word that starts with a quote is an argument even if it holds "=".
    Layer layer(const Words& words) const {
        Words arguments, options;
        for (auto word = words.begin() + 1; word != words.end(); ++word) {
            const bool quoted = word->starts_with('"');
            const bool option = !quoted && (word->find('=') != std::string::npos || among(kFlags, *word));
            (option ? options : arguments).push_back(*word);
        }
        // Brushes are looked up first and "use" next, so a recipe with such a name is never
        // reached.
        const Brush* brush = findBrush(words[0]);
        Layer made = brush               ? stroke(words[0], *brush, arguments)
                     : words[0] == "use" ? used(arguments)
                                         : called(words[0], arguments);
        // Options come last and act on the finished layer. For a recipe or a used picture that is
        // the group as a whole, which takes only the common options; a brush adds its own.
        for (const std::string& option : options)
            setOption(made, option, brush ? split(brush->options, ' ') : Words());
        return made;
    }

    // The brush's `arguments` has one letter for each argument: C for a colour, S for a shape,
    // others for text. Capitals are required and small letters optional, and if there are optional
    // ones the last letter also serves for further arguments. "Cs" would take a colour and then as
    // many shapes as are given.
    Layer stroke(const std::string& name, const Brush& brush, const Words& arguments) const {
        const std::string kinds = brush.arguments;
        const size_t needed = size_t(std::ranges::count_if(kinds, [](char c) { return std::isupper(c); }));
        // When all letters are capitals the count must match exactly. This also turns away
        // arguments for a brush with no letters, so the index below never starts from an empty
        // string.
        if (arguments.size() < needed || (kinds.size() == needed && arguments.size() > needed))
            throw Error("it is: " + name + " " + brush.usage);
        Layer made;
        made.brush = name;
        for (size_t i = 0; i < arguments.size(); ++i) {
            const std::string& word = arguments[i];
            const int kind = std::toupper(kinds[std::min(i, kinds.size() - 1)]);
            if (kind == 'C')
                made.colours.push_back(m_vocabulary.colour(word));
            else if (kind == 'S')
                made.words.push_back(known(m_vocabulary.shapes, word, "shape"));
            else
                made.words.push_back(replaced(word, "\"", ""));
        }
        return made;
    }

    Layer used(const Words& arguments) const {
        if (arguments.size() != 1) throw Error("it is: use PICTURE");
        const Line& picture = known(m_vocabulary.pictures, arguments[0], "picture");
        // The picture is resolved at the time of its own line, not at the user's, so a frame taken
        // from a run stands still inside another run.
        Layer made = Resolver(m_vocabulary, picture.time, m_depth + 1).group(picture.from(2));
        const auto [width, height] = toSize(picture.word(1));
        // Painting needs the picture's own size to fit it into the new place without distorting
        // it.
        made.numbers["own"] = {width, height};
        return made;
    }

    Layer called(const std::string& name, const Words& arguments) const {
        const Vocabulary::Recipe& recipe = known(m_vocabulary.recipes, name, "brush or recipe");
        const std::string usage = "it is: " + name + " " + joined(recipe.parameters);
        if (arguments.size() > recipe.parameters.size()) throw Error(usage);
        std::map<std::string, std::string, std::greater<>> values; // $SIGNS before $SIGN
        for (size_t i = 0; i < recipe.parameters.size(); ++i) {
            const Words parameter = split(recipe.parameters[i], '=');
            // A parameter without a default must be given, so parameter[1] below is read only
            // where it exists.
            if (i >= arguments.size() && parameter.size() == 1) throw Error(usage);
            values["$" + parameter[0]] = i < arguments.size() ? arguments[i] : parameter[1];
        }
        // A copy, as the recipe itself must keep its signs for the next call. Arguments are put in
        // as plain text before anything is resolved, so a parameter can also be part of a word, as
        // in "size=$S".
        Words layers = recipe.layers;
        for (std::string& word : layers)
            for (const auto& [parameter, value] : values)
                word = replaced(word, parameter, value);
        return Resolver(m_vocabulary, m_time, m_depth + 1).group(layers);
    }

    void setOption(Layer& layer, const std::string& option, const Words& own) const {
        const Words pair = split(option, '=');
        const std::string& key = pair[0];
        if (among(kFlags, key)) {
            // The value doesn't matter: has() only asks whether the key is there.
            layer.numbers[key] = {1};
        } else if (among(kInks, key)) {
            // Words without "=" got here only as flags, so from here on pair[1] exists.
            layer.inks[key] = m_vocabulary.colour(pair[1]);
        } else if (key == "flip") {
            // "x" mirrors left and right, "y" top and bottom, and "xy" both.
            layer.numbers[key] = {pair[1].starts_with('x') ? -1.0 : 1.0, pair[1].ends_with('y') ? -1.0 : 1.0};
        } else if (among(kPlacings, key) || among(own, key)) {
            // Cleared first, so that an option given twice counts as last written rather than
            // adding up.
            std::vector<double>& numbers = layer.numbers[key] = {};
            for (const std::string& number : split(pair[1], ','))
                numbers.push_back(numberAt(number, m_time));
            // The height may be left out because the last number stands for it: box=10,20,50 is 50
            // wide and 50 high.
            if (key == "box" && numbers.size() < 3) throw Error("it is: box=X,Y,WIDTH[,HEIGHT]");
        } else {
            throw Error("unknown option \"" + key + "\"");
        }
    }

    const Vocabulary& m_vocabulary;
    const double m_time;
    const int m_depth;
};

void describe(const Colour& colour, std::string& text) {
    for (const double part : {colour.r, colour.g, colour.b, colour.a})
        text += toText(part) + ",";
}

// Writes down all fields of a layer and then its inner layers, with brackets and separators so
// that neighbours don't run together. The maps go by key, so the order in which options were
// written makes no difference. A new field in Layer that affects pixels has to be added here, or
// different drawings would get the same key.
void describe(const Layer& layer, std::string& text) {
    text += "(" + layer.brush;
    for (const std::string& word : layer.words)
        text += "\"" + word;
    text += "\n";
    for (const Colour& colour : layer.colours)
        describe(colour, text);
    for (const auto& [option, numbers] : layer.numbers) {
        text += option;
        for (const double number : numbers)
            text += toText(number) + ",";
    }
    for (const auto& [option, colour] : layer.inks)
        describe(colour, text += option);
    for (const Layer& inner : layer.layers)
        describe(inner, text);
    text += ")";
}

} // namespace

// Goes the given share of the way to white: 0.5 with a share of 0.3 becomes 0.65.
Colour Colour::light(double share) const {
    return {r + (1 - r) * share, g + (1 - g) * share, b + (1 - b) * share, a};
}

Colour Colour::dark(double share) const {
    // The power lowers weak parts more than strong ones, which deepens the colour. With a share of
    // 0.5 a part of 1 falls to 0.69, but one of 0.5 to about 0.2.
    const auto deep = [share](double part) { return std::pow(part, 1 + 1.6 * share) * (1 - 0.62 * share); };
    return {deep(r), deep(g), deep(b), a};
}

double Layer::number(const std::string& option, double otherwise, size_t index) const {
    const auto found = numbers.find(option);
    // Relies on stored lists never being empty; setOption() gets at least one number from its
    // split.
    return found == numbers.end() ? otherwise : found->second[std::min(index, found->second.size() - 1)];
}

int Drawing::pixelWidth() const {
    // toSize() allows nothing below 1 unit, which rounds from 0.75 to 1, so a resolved drawing has
    // at least one pixel each way.
    return int(std::lround(width * kPixelsPerUnit));
}

int Drawing::pixelHeight() const {
    return int(std::lround(height * kPixelsPerUnit));
}

std::string Drawing::key() const {
    // Numbers go through toText() and so count as equal when their first six digits are.
    std::string text = toText(width) + "x" + toText(height) + (trimmed ? " trimmed" : "");
    describe(layer, text);
    return text;
}

Drawing Vocabulary::drawing(const std::string& size, const Words& recipe, double time) const {
    const auto [width, height] = toSize(size);
    Drawing made{width, height, Resolver(*this, time).group(recipe)};
    // Whether the recipe moves is judged at two fixed moments and not at `time`, so all frames of
    // a run get the same answer. The second isn't 1, because numbers that return to their start,
    // as in "0>5>0", would then seem to stand still.
    const Drawing first{width, height, Resolver(*this, 0).group(recipe)};
    const Drawing later{width, height, Resolver(*this, 0.37).group(recipe)};
    made.trimmed = first.key() != later.key();
    return made;
}

// A name or rrggbb[aa]; after it, +30 makes it lighter, -30 darker and /30 leaves 30 % of its opacity.
Colour Vocabulary::colour(const std::string& word) const {
    // The last change is taken off first and the rest resolved before it, so changes apply from
    // left to right: "ff0000+30/50" is made lighter, then loses half its opacity.
    if (const size_t change = word.find_last_of("+-/"); change != std::string::npos) {
        const Colour base = colour(word.substr(0, change));
        const double share = toNumber(word.substr(change + 1)) / 100;
        return word[change] == '+'   ? base.light(share)
               : word[change] == '-' ? base.dark(share)
                                     : base.faint(share);
    }
    // What a name stands for must be hexadecimal digits itself; it is not looked up again and can
    // carry no change.
    const std::string digits = colours.contains(word) ? colours.at(word) : word;
    if ((digits.size() != 6 && digits.size() != 8) ||
        digits.find_first_not_of("0123456789abcdefABCDEF") != std::string::npos)
        throw Error("unknown colour \"" + word + "\"");
    const auto part = [&digits](size_t i) { return std::stoi(digits.substr(2 * i, 2), nullptr, 16) / 255.0; };
    return {part(0), part(1), part(2), digits.size() == 8 ? part(3) : 1};
}

} // namespace art
