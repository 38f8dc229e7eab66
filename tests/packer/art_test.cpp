/*
 * Small recipe texts are turned into pictures, sheets, skeletons, sounds, layouts and language
 * files, and the results are compared with worked-out values. Recipes take one of two ways:
 * pixelOf paints the first preview in memory, while the Packing fixture writes to a folder and
 * reads the files back. Both read the text as a.art beside the same small stock file. The cache
 * lies in the fixture's folder, so a second pack in the same test finds what the first one made.
 */
#include <algorithm>
#include <cstring>

#include <gmock/gmock.h>

#include "art/canvas.h"
#include "art/studio.h"
#include "base/log.h"
#include "base/value.h"
#include "pack.h"
#include "tests/base/folder.h"

using namespace art;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

// The recipes below take red, blue, still and disc from here. The colours have to stay on the
// first line, because a fault case expects stock.art:1.
constexpr char kStock[] = "colour {red,blue} {ff0000,0000ff}\nmotion still\nshape disc O0,0,50\n";

// The text comes before the stock, so a name declared in both is reported at the stock's line,
// with a.art as the earlier place.
Catalogue catalogueOf(const std::string& text) {
    return readCatalogue({{"a.art", text}, {"stock.art", kStock}});
}

// 0xAARRGGBB, at a share of the first picture's width and height from its upper left corner.
uint32_t pixelOf(const std::string& text, double x, double y) {
    // The sheet line is put in front because a frame without a sheet is a fault. Further pictures
    // in the text may serve the first one, as y.png does for x.png.
    const Surface surface = paint(catalogueOf("sheet s0\n" + text).previews.at(0).drawing);
    const Pixels pixels(surface.get());
    // Both shares must stay below 1: x = 1 would already be the first pixel of the next row.
    const uint8_t* p = pixels[size_t(int(y * pixels.height) * pixels.width + int(x * pixels.width))];
    return uint32_t(p[3]) << 24 | p[2] << 16 | p[1] << 8 | p[0];
}

class Packing : public testing::Test {
protected:
    // Answers how many things had to be made.
    int pack(const std::string& text) {
        // The cache object is new at each call but its path is the same, so results carry over on
        // disk while made() counts this call alone.
        Cache cache(folder.path + "cache");
        writeArt(catalogueOf(text), folder.path, cache);
        return cache.made();
    }
    std::string file(const std::string& name) const { return readFile(folder.path + name); }
    engine::Value frames(const std::string& sheet) const {
        return engine::parsePlist(file("autores/" + sheet + ".plist"), sheet)["frames"];
    }

    // Names are appended to its path as they are, with no separator added.
    TestFolder folder;
};

} // namespace

TEST(ArtFiles, MultiplyFamiliesAndKeepOtherBracesInStep) {
    // The note makes no block, and the indented line continues the head, so the block at 0 holds
    // the whole recipe.
    const Block block =
        readBlocks("# note\nx_{PETS}_{09..10}.png {a,b} $2$1\n  | \"two words\"", "a.art").at(0);
    Words lines;
    // Two pets times two numbers give four members. {a,b} follows the pets, $1 and $2 are the pet
    // and the number with its leading zero, and the time is the place within the number range.
    for (const Block& member : unfold(block, {{"PETS", {"cat", "dog"}}}))
        lines.push_back(joined(member.head.words) + " " + toText(member.head.time));
    EXPECT_THAT(lines, ElementsAre("x_cat_09.png a 09cat | \"two words\" 0",
                                   "x_cat_10.png a 10cat | \"two words\" 1",
                                   "x_dog_09.png b 09dog | \"two words\" 0",
                                   "x_dog_10.png b 10dog | \"two words\" 1"));
}

TEST_F(Packing, TellsFileAndLineOfEachFault) {
    // Blank lines count, so the colour after an empty line is declared at a.art:2. The three large
    // pictures of the last case do pack once their sheet's name ends in #, as a later test shows.
    const std::pair<const char*, const char*> cases[] = {
        {"sheet s0\nx.png 8 flat mauve", "a.art:2: unknown colour \"mauve\""},
        {"sheet s0\nx.png 8 flat red sise=2", "a.art:2: unknown option \"sise\""},
        {"sheet s0\nx.png 8 gem disc", "a.art:2: it is: gem SHAPE COLOUR"},
        {"sheet s0\nx.png 8 use x.png", "a.art:2: a recipe uses itself"},
        {"sheet s0\nx.png 8 emoji abc", "a.art:2: \"abc\" is not one simple emoji"},
        {"x.png 8 none", "a.art:1: a frame needs"},
        {"sheet s0", "a.art:1: the sheet s0 has no frame"},
        {"\ncolour red 00ff00", "stock.art:1: the colour red is also declared at a.art:2"},
        {"single/x.png 8 none\nsingle/x.jpg 8 none", "a.art:2: the picture x is also declared at a.art:1"},
        {"skeleton s s0 8 none\n  play go still 1 late@1.1", "a.art:2: the event late comes after"},
        {"skeleton s s0 8 none\n  play go still 1 arm=still", "a.art:2: unknown bone \"arm\""},
        {"layout L\n  one 1,2\n  two 1;2", "a.art:3: it is: NODE X,Y"},
        {"sound s.mp3\n  9 .1 60 zero", "a.art:2: \"zero\" is no number"},
        {"sheet s0\nx{1..3}.png {2600x2000,2600x2004,2600x2008} none", "a.art:1: s0 doesn't fit one texture"},
    };
    for (const auto& each : cases)
        EXPECT_THAT([&] { pack(each.first); }, testing::ThrowsMessage<Error>(HasSubstr(each.second)));
}

TEST(Recipes, PutLayersWhereTheyAreAskedFor) {
    constexpr uint32_t kRed = 0xffff0000, kBlue = 0xff0000ff;
    // Heights run upwards: in a picture of 80, box=60,20,40 is 40 wide around a point 60 from the
    // left and 20 from the bottom, which is the lower right quarter. Turning by 180 moves it to
    // the upper left. The 400 wide picture shrinks to a fifth, so its 300,100,200 lands on the
    // same box.
    const struct {
        const char* text;
        uint32_t upperLeft, lowerRight;
    } cases[] = {
        {"x.png 80 flat red size=.5 at=-.25,.25", kRed, 0},
        {"x.png 80 flat red box=60,20,40", 0, kRed},
        {"x.png 80 flat red | flat blue box=60,20,40 erase", kRed, 0},
        {"x.png 80 flat red box=60,20,40 | flat blue inside", 0, kBlue},
        {"x.png 80 flat red box=60,20,40 | flat blue under", kBlue, kRed},
        {"x.png 80 pair blue turn=180\nrecipe pair A AB=red : flat $A | flat $AB box=60,20,40", kRed, kBlue},
        {"x.png 80 use y.png\ny.png 400 flat red box=300,100,200", 0, kRed},
    };
    for (const auto& [text, upperLeft, lowerRight] : cases) {
        // The points are the middles of two opposite quarters, well away from soft edges. Zero
        // means nothing was painted or it was erased.
        EXPECT_EQ(pixelOf(text, 0.25, 0.25), upperLeft) << text;
        EXPECT_EQ(pixelOf(text, 0.75, 0.75), lowerRight) << text;
    }
}

TEST_F(Packing, TrimsRunsOfFramesAndNothingElse) {
    // 80 units become 60 pixels. The box's centre goes from 20 in the first frame to 60 in the
    // second.
    pack("sheet s0\nrun{1..2}.png 80 flat red box=20>60,20,40\nstill.png 80 flat red box=20,20,40");
    const engine::Value all = frames("s0");
    EXPECT_THAT(all["run1.png"]["frame"].toText(), HasSubstr("{31,31}"));
    // The cut frame covers 31 pixels from the left edge, so its centre is at 15.5, which is 14.5
    // short of the picture's centre at 30.
    EXPECT_EQ(all["run1.png"]["offset"].toText(), "{-14.5,-14.5}");
    EXPECT_EQ(all["run2.png"]["offset"].toText(), "{14.5,-14.5}");
    EXPECT_EQ(all["run2.png"]["sourceSize"].toText(), "{60,60}");
    // The same box in a single picture keeps its empty border.
    EXPECT_THAT(all["still.png"]["frame"].toText(), HasSubstr("{60,60}"));
}

TEST_F(Packing, GoesOnInTheNextSheetOfAGroup) {
    // Two pictures fill s_#0 and the remaining one opens s_#1.
    pack("sheet s_#\nx{1..3}.png {2600x2000,2600x2004,2600x2008} none");
    EXPECT_EQ(frames("s_#0").map().size(), 2u);
    EXPECT_EQ(frames("s_#1").map().size(), 1u);
    EXPECT_THAT(file("autores/s_#1.webp"), HasSubstr("WEBP"));
}

TEST_F(Packing, SharesOneTextureBetweenSkeletonsAndTheSheetOfItsName) {
    pack("sheet both_#\nx.png 8 flat red\nskeleton {one,two} both_#0 8 flat {red,blue}");
    EXPECT_THAT(file("autospine/both_#0.atlas"),
                testing::AllOf(HasSubstr("one/body"), HasSubstr("two/body")));
    // The atlas lists the parts of both skeletons, but a skeleton's own file names just its own.
    EXPECT_THAT(file("autospine/two.json"), Not(HasSubstr("one/body")));
    EXPECT_FALSE(std::filesystem::exists(folder.path + "autospine/both_#0.webp")) << "it would be hidden";
    EXPECT_EQ(frames("both_#0").map().size(), 1u);
}

TEST_F(Packing, PaintsOnlyWhatChangedAndEqualRecipesOnce) {
    const std::string pictures =
        "single/{a,b,c}.png 8 flat ink\nsingle/d.png 8 flat blue\nsound s.mp3 9 .1 60 0\n";
    // The three equal ink pictures count as one, and the blue one and the sound make three.
    EXPECT_EQ(pack(pictures + "colour ink 102030"), 3);
    const std::string before = file("autores/single/a.webp");
    // Two blank lines move every recipe down without changing it, so line numbers must not count
    // as a change.
    EXPECT_EQ(pack("\n\n" + pictures + "colour ink 102030"), 0);
    EXPECT_EQ(file("autores/single/a.webp"), before);
    EXPECT_EQ(pack(pictures + "colour ink 302010"), 1);
    EXPECT_NE(file("autores/single/a.webp"), before);
}

TEST_F(Packing, CutsMusicToItsStepsSoThatItLoops) {
    pack("music m.mp3 9 .25 60 0 . _ 7");
    // Four steps of .25 come to 22050 samples of two bytes behind a 44 byte header. A note ringing
    // on after the last step would make the file longer.
    EXPECT_EQ(file("music/m.mp3").size(), 44u + 2 * 22050);
}

TEST_F(Packing, MakesASoundAsLoudAsItsVolumeSays) {
    pack("sound full.mp3 9 .1 60 0\nsound half.mp3 volume=.5 9 .1 60 0");
    const auto loudest = [this](const char* name) {
        const std::string wave = file(std::string("music/") + name);
        std::vector<int16_t> samples((wave.size() - 44) / 2);
        // Copying avoids reading 16 bit samples from a text buffer that need not be aligned for
        // them.
        std::memcpy(samples.data(), &wave[44], 2 * samples.size());
        return *std::ranges::max_element(samples);
    };
    // Without this, two silent files would pass the comparison below.
    EXPECT_GT(loudest("full.mp3"), 1000);
    EXPECT_NEAR(loudest("half.mp3") * 2, loudest("full.mp3"), 10);
}

TEST_F(Packing, WritesLayoutsInUnitsAndShares) {
    // 50%-40 splits into the share rw 0.5 and the offset px -40, while a plain 120 leaves its
    // share rh at 0. One scale serves both axes.
    pack("layout Home\n  logo 50%-40,120 scale=2 anchor=0,1");
    EXPECT_EQ(file("data/configui/Home"),
              R"({"name":"Home","data":[{"name":"logo","px":-40,"rw":0.5,"py":120,)"
              R"("rh":0,"sx":2,"sy":2,"ax":0,"ay":1}]})");
}

TEST_F(Packing, MergesTextsAndFillsLanguagesWithEnglish) {
    const std::string texts = folder.path + "texts/";
    writeFile(texts + "EN/a.json", R"({"yes": "Yes", "no": "No"})");
    // "yes" may stand in two files as long as the text is the same.
    writeFile(texts + "EN/b.json", R"({"yes": "Yes", "go": "Go"})");
    writeFile(texts + "FR/a.json", R"({"yes": "Oui"})");
    ASSERT_TRUE(writeTexts(texts, folder.path));
    EXPECT_EQ(file("Config_MultiLanguage_FR.json"), R"([{"go":"Go"},{"no":"No"},{"yes":"Oui"}])");
    // German has no folder at all and so gets the English texts whole.
    EXPECT_EQ(file("Config_MultiLanguage_DE.json"), file("Config_MultiLanguage_EN.json"));
    EXPECT_TRUE(engine::logHas("FR lacks go no"));

    // The part before the dot names the output file and is dropped from the key.
    writeFile(texts + "EN/tale.json", R"({"StoryTale.1_1": "Once", "StoryTale.1_2": "upon"})");
    writeFile(texts + "FR/tale.json", R"({"StoryTale.1_1": "Il était"})");
    ASSERT_TRUE(writeTexts(texts, folder.path));
    EXPECT_EQ(file("StoryTale_MultiLanguage_FR.json"), R"([{"1_1":"Il était"},{"1_2":"upon"}])");

    // "go" now has two different English texts, which makes the whole run fail.
    writeFile(texts + "EN/c.json", R"({"go": "Off you go"})");
    EXPECT_FALSE(writeTexts(texts, folder.path));
}
