/*
 * Turns the text of recipe files into one catalogue of textures, single pictures, previews, sounds
 * and finished files. Text becomes blocks, blocks are unfolded with the lists, names go into the
 * vocabulary and its companions, and only then are the blocks that use them turned into results.
 * Faults are gathered on the way and thrown together at the end, so one run can report many of
 * them. A Reader serves for one reading, since it hands its catalogue away. Sources arrive sorted
 * by name, which settles the order of everything appended.
 */
#include "catalogue.h"

#include <algorithm>
#include <set>

#include "brushes.h"
#include "formats.h"
#include "skeletons.h"

namespace fs = std::filesystem;

namespace art {

namespace {

// A dot in the first word is all that tells a picture from a declaration, so no kind of
// declaration can have one.
bool isPicture(const Block& block) {
    return block.head.words[0].find('.') != std::string::npos;
}

// One axis of a place in a layout: "530", "50%" of the parent, or "50%-40".
std::string layoutAxis(const std::string& word, const char* offset, const char* reference) {
    const Words parts = split(word, '%');
    // "530" has no percent sign and is all units. "50%-40" splits into 50 and -40, a share of 0.5
    // and -40 units. After a bare "50%" nothing is left to read, which counts as 0 units.
    const double share = parts.size() > 1 ? toNumber(parts[0]) / 100 : 0;
    const double units = parts.size() > 1 && parts[1].empty() ? 0 : toNumber(parts.back());
    return member(offset, units) + member(reference, share);
}

std::string layoutEntry(const Line& line) {
    const Words place = split(line.word(1), ',');
    if (place.size() != 2) throw Error("it is: NODE X,Y [scale=S] [anchor=X,Y]");
    const Settings settings(line.from(2), {"scale", "anchor"});
    // Front and back of these lists are the two axes, so a single number serves for both: scale=2
    // doubles width and height, and the default anchor is the middle.
    const auto scale = toNumbers(settings.get("scale", "1")),
               anchor = toNumbers(settings.get("anchor", ".5"));
    return object(member("name", inQuotes(line.words[0])) + layoutAxis(place[0], "px", "rw") +
                  layoutAxis(place[1], "py", "rh") + member("sx", scale.front()) +
                  member("sy", scale.back()) + member("ax", anchor.front()) + member("ay", anchor.back()));
}

// Reads in three rounds, so that no file depends on the order of files: the lists, then all other names,
// then what uses them.
class Reader {
public:
    Catalogue read(const std::vector<Source>& sources) {
        std::vector<Block> folded, blocks;
        // Each file is tried on its own: one that can't be read adds no blocks, and the others are
        // still read.
        for (const Source& source : sources)
            attempt(source.name,
                    [&] { std::ranges::move(readBlocks(source.text, source.name), back_inserter(folded)); });
        for (const Block& block : folded)
            if (block.head.words[0] == "list") attempt(block.head.place, [&] { defineList(block.head); });
        for (const Block& block : folded)
            if (block.head.words[0] != "list")
                attempt(block.head.place,
                        [&] { std::ranges::move(unfold(block, m_lists), back_inserter(blocks)); });
        for (const Block& block : blocks)
            attempt(block.head.place, [&] { define(block); });
        // This round runs even after faults in the earlier ones, to find as many as possible in
        // one go.
        for (const Block& block : blocks)
            attempt(block.head.place, [&] { add(block); });
        for (const auto& [name, texture] : m_catalogue.textures)
            if (texture.frames.empty() && texture.regions.empty() && m_faults.empty())
                m_faults = texture.place + ": the sheet " + name + " has no frame\n";
        if (!m_faults.empty()) throw Error(m_faults);
        return std::move(m_catalogue);
    }

private:
    // Of a family's faults only the first is told.
    template <class Work>
    void attempt(const std::string& place, const Work& work) {
        try {
            at(place, work);
        } catch (const Error& error) {
            // A place is told once, which also silences a block that failed in define and fails
            // again in add.
            if (m_faulty.insert(place).second) m_faults += std::string(error.what()) + "\n";
        }
    }

    // The kind is part of the key, so a colour and a shape may share a name. The first declaration
    // stays in the map, and the fault names both places.
    void claim(const std::string& kind, const std::string& name, const std::string& place) {
        const auto [first, fresh] = m_claims.emplace(kind + " " + name, place);
        if (!fresh) throw Error(place + ": the " + first->first + " is also declared at " + first->second);
    }

    void defineList(const Line& line) {
        claim("list", line.word(1), line.place);
        line.word(2);
        m_lists[line.words[1]] = line.from(2);
    }

    void define(const Block& block) {
        const Line& line = block.head;
        const std::string &kind = line.words[0], &name = line.word(1);
        static const std::set<std::string> withBody = {"skeleton", "particles", "emitter",
                                                       "layout",   "sound",     "music"};
        if (!block.body.empty() && !withBody.contains(kind))
            throw Error(block.body[0].place + ": a line that goes on with a recipe starts with |");
        if (isPicture(block)) {
            // A name with a slash is claimed without folder and ending, so a/gem.png and b/gem.png
            // clash. A frame is claimed by its whole name.
            const bool single = kind.find('/') != std::string::npos; // these are found by their stems
            claim("picture", single ? fs::path(kind).stem().string() : kind, line.place);
            m_vocabulary.pictures[kind] = line;
            return;
        }
        // A sheet may be opened repeatedly, also from several files, so it isn't claimed. Sound
        // and music share one set of names because both are stored under music/.
        if (kind != "sheet") claim(kind == "music" ? "sound" : kind, name, line.place);
        if (kind == "colour") m_vocabulary.colours[name] = line.word(2);
        if (kind == "shape") m_vocabulary.shapes[name] = joined(line.from(2));
        if (kind == "recipe") defineRecipe(line);
        if (kind == "motion") m_motions[name] = readMotion(line);
        if (kind == "emitter") m_emitters[name] = withBodyWords(line.from(2), block);
    }

    void defineRecipe(const Line& line) {
        const auto colon = std::ranges::find(line.words, ":");
        // The colon must come after the name. In "recipe drop SIZE : gem" it is word 3, which
        // makes SIZE the parameter and gem the layers. No parameters are fine: the colon is then
        // word 2.
        if (colon - line.words.begin() < 2 || colon == line.words.end())
            throw Error("it is: recipe NAME [PARAMETER...] : LAYERS");
        if (findBrush(line.words[1])) throw Error(line.words[1] + " is the name of a brush");
        m_vocabulary.recipes[line.words[1]] = {{line.words.begin() + 2, colon},
                                               {colon + 1, line.words.end()}};
    }

    // Appends the words of the body behind the given ones. The order matters to addParticles,
    // where a later setting replaces an earlier one.
    static Words withBodyWords(Words words, const Block& block) {
        for (const Line& line : block.body)
            words.insert(words.end(), line.words.begin(), line.words.end());
        return words;
    }

    void add(const Block& block) {
        // These kinds were dealt with entirely by define, so add passes over them. Define doesn't
        // reject an unknown kind; its lookup comes below.
        static const std::set<std::string> definitions = {"colour", "shape", "recipe", "motion", "emitter"};
        static const std::map<std::string, void (Reader::*)(const Block&)> adders = {
            {"sheet", &Reader::openSheet},
            {"skeleton", &Reader::addSkeleton},
            {"particles", &Reader::addParticles},
            {"layout", &Reader::addLayout},
            {"sound", &Reader::addSound},
            {"music", &Reader::addSound},
            {"font", &Reader::addFont}};
        if (isPicture(block)) return addPicture(block.head);
        if (!definitions.contains(block.head.words[0]))
            (this->*known(adders, block.head.words[0], "word"))(block);
    }

    // A place ends in a colon and what follows it; cutting at the last colon leaves the file even
    // if its name has one too.
    static std::string fileOf(const Line& line) { return line.place.substr(0, line.place.rfind(':')); }

    void openSheet(const Block& block) {
        const std::string& name = block.head.word(1);
        if (name.find('.') != std::string::npos) throw Error("a sheet is named without its ending");
        // A name that ends in a digit is one texture as it stands. Any other is a group and starts
        // at 0: "candy" opens candy0. Once a texture is marked as a group, opening it by its full
        // name doesn't undo that.
        const bool group = !std::isdigit(name.back());
        Texture& texture = m_catalogue.textures[group ? name + "0" : name];
        texture.place = block.head.place;
        texture.group |= group;
        // Frames further down in the same file go here until another sheet is opened. The pointer
        // stays good while textures are added, since a map doesn't move its entries, but none may
        // be erased during the reading.
        m_openSheets[fileOf(block.head)] = &texture;
    }

    void addPicture(const Line& line) {
        Picture picture{line.words[0], line.place,
                        m_vocabulary.drawing(line.word(1), line.from(2), line.time)};
        // The preview is a copy taken before the name gets its folder, so it keeps the name from
        // the recipe.
        m_catalogue.previews.push_back(picture);
        if (picture.name.find('/') != std::string::npos) {
            picture.name = "autores/" + picture.name;
            m_catalogue.singles.push_back(std::move(picture));
        } else if (Texture* sheet = m_openSheets[fileOf(line)]) {
            sheet->frames.push_back(std::move(picture));
        } else {
            throw Error("a frame needs a line \"sheet NAME\" above it");
        }
    }

    void addSkeleton(const Block& block) {
        const SkeletonFiles made = makeSkeleton(block, m_vocabulary, m_motions);
        m_catalogue.files["autospine/" + block.head.words[1] + ".json"] = made.json;
        // Skeletons that name the same atlas share it: each adds its regions to those already
        // there.
        Texture& atlas = m_catalogue.textures[block.head.words[2]];
        atlas.place = block.head.place;
        std::ranges::copy(made.regions, back_inserter(atlas.regions));
        std::ranges::copy(made.previews, back_inserter(m_catalogue.previews));
    }

    // particles NAME EMITTER COUNT SIZE RECIPE, and under it what differs from the emitter
    void addParticles(const Block& block) {
        const Line& line = block.head;
        const std::string& name = line.words[1];
        const Drawing bit = m_vocabulary.drawing(line.word(4), line.from(5));
        // Defaults that follow the picture: a width of 40 gives a starting size of 40, give or
        // take 10, and a final size of 10. The emitter's words replace them, and the words under
        // the block replace those.
        std::map<std::string, double> settings = {{"maxParticles", toNumber(line.words[3])},
                                                  {"startParticleSize", bit.width},
                                                  {"startParticleSizeVariance", bit.width / 4},
                                                  {"finishParticleSize", bit.width / 4}};
        // One in every channel leaves the picture its own colours and full opacity.
        for (const std::string part : {"Red", "Green", "Blue", "Alpha"})
            settings["startColor" + part] = settings["finishColor" + part] = 1;
        for (const std::string& word : withBodyWords(known(m_emitters, line.words[2], "emitter"), block))
            settings[split(word, '=').front()] = toNumber(split(word, '=').back());

        std::string entries = "<key>textureFileName</key><string>" + name + "_bit.webp</string>\n";
        for (const auto& [key, value] : settings)
            entries += "<key>" + key + "</key><real>" + toText(value) + "</real>\n";
        m_catalogue.files["effect/" + name + ".plist"] = propertyList(entries);
        m_catalogue.singles.push_back({"effect/" + name + "_bit.png", line.place, bit});
        m_catalogue.previews.push_back({name, line.place, bit});
    }

    void addLayout(const Block& block) {
        const std::string& name = block.head.words[1];
        std::string entries;
        for (const Line& line : block.body)
            entries += at(line.place, [&] { return layoutEntry(line); }) + ",";
        m_catalogue.files["data/configui/" + name] =
            object(member("name", inQuotes(name)) + member("data", array(entries)));
    }

    void addSound(const Block& block) {
        Line first = block.head;
        Sound sound{"music/" + first.words[1], first.place, block.body, first.words[0] == "music"};
        // Drops the kind and the name; what remains is an optional volume and then an optional
        // voice. The volume is recognised only as the first of these words.
        first.words = first.from(2);
        if (!first.words.empty() && first.words[0].starts_with("volume=")) {
            sound.volume = toNumber(split(first.words[0], '=')[1]);
            first.words = first.from(1);
        }
        // A voice on the head line goes behind those of the body, which are already in the list.
        // Either alone is enough.
        if (!first.words.empty()) sound.voices.push_back(first);
        if (sound.voices.empty()) throw Error("the sound has no voice");
        m_catalogue.sounds.push_back(std::move(sound));
    }

    void addFont(const Block& block) {
        m_catalogue.files["fonts/" + block.head.words[1]] = readFile(block.head.word(2));
    }

    Catalogue m_catalogue;
    // Emitters have the same form as lists, a name with its words, but only particles look them
    // up.
    Lists m_lists, m_emitters;
    Vocabulary m_vocabulary;
    Motions m_motions;
    std::map<std::string, std::string> m_claims;  // where each name was declared
    std::map<std::string, Texture*> m_openSheets; // by file
    std::set<std::string> m_faulty;
    std::string m_faults;
};

} // namespace

Catalogue readCatalogue(const std::vector<Source>& sources) {
    return Reader().read(sources);
}

// The order in which a folder is walked isn't specified, so sorting makes the catalogue and its
// faults come out alike on each run. Names are relative to the folder, so they don't depend on
// where it lies.
std::vector<Source> readSources(const fs::path& folder) {
    std::vector<Source> sources;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (const fs::path& file = entry.path(); file.extension() == ".art")
            sources.push_back({file.lexically_relative(folder), readFile(file)});
    std::ranges::sort(sources, {}, &Source::name);
    return sources;
}

} // namespace art
