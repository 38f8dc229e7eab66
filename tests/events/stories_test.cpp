/*
 * Checks what the garden and chase story stores answer. The first test walks the packed data in
 * each language from EN to TH and wants text and figures for the scenes of the events the server
 * offers. The other two ship a few small JSON files as the whole package and set the language
 * before they ask for the singleton; keep that order.
 */
#include "base/files.h"
#include "events/minor/DataStoryChase.h"
#include "events/minor/DataStoryGarden.h"
#include "events/race/UserDataActivityChase.h"
#include "gamedata/Texts.h"
#include "tests/rig/state_test.h"

using testing::ElementsAre;

namespace {

class StoriesTest : public StateTest {
protected:
    void SetUp() override { start({.loggedIn = false}); }

    // These files alone, in place of the pack's.
    void ship(const std::map<std::string, std::string>& files) {
        for (const auto& [name, contents] : files)
            engine::Files::write(home() + name, contents);
        engine::Files::setPackageRoot(home());
    }
};

TEST_F(StoriesTest, thePackHasEverySceneThatTheServersEventsAskForInEveryLanguage) {
    DataStoryGarden& garden = *DataStoryGarden::getInstance();
    DataStoryChase& chase = *DataStoryChase::getInstance();
    // A fatal assertion leaves only this lambda, so a missing scene is reported, its lines stay
    // untouched and the test goes on.
    const auto expectTold = [](const DataStory& story, const BaseSceneInof* scene) {
        ASSERT_TRUE(scene);
        for (const BaseDialoguesInfo* line : scene->lines) {
            EXPECT_NE(story.textOf(*line), "") << line->id;
            EXPECT_THAT(story.textOf(*line), testing::Not(testing::HasSubstr("%")));
            EXPECT_FALSE(line->npcCoords.empty()) << line->id;
        }
    };
    const int rounds = server().offer("events/chase")["entry"]["chase_index"].size();
    // Indexing creates the entry of each round, from 1 to the number that the server offers.
    for (int round = 1; round <= rounds; ++round)
        DataChase.chase_index[round];

    for (Texts::CurLanguage = Texts::EN; Texts::CurLanguage <= Texts::TH; ++Texts::CurLanguage) {
        std::vector<int> decorations;
        for (const int level : garden.getStoryInLevel()) {
            expectTold(garden, garden.getSceneInfo(level));
            if (garden.checkChangeBgWithLevel(level) > 0)
                decorations.push_back(garden.checkChangeBgWithLevel(level));
        }
        EXPECT_THAT(decorations, ElementsAre(1, 2, 3));
        for (const auto kind :
             {chase.GuidanceAtStage, chase.GuidanceAtDialogues, chase.GirlMove, chase.FinishZero})
            expectTold(chase, chase.getSceneInfo(kind, 1));
        for (const auto kind : {chase.GetGiftBefor, chase.GetGiftAfter, chase.Finish})
            for (int round = 1; round <= rounds; ++round)
                expectTold(chase, chase.getSceneInfo(kind, round));
    }
}

TEST_F(StoriesTest, theGardenSkipsWhatItsFilesLack) {
    // Scene 1 asks for three dialogues but 1_2 is absent, so it keeps two. Scene 3 has none and
    // drops out, and so does the bare 7. Levels 3 and 9 remain, sorted although the file has 9
    // first.
    ship({{"StoryGarden_scene.json",
           R"([{"id":1,"level":9,"dialogues":3},{"id":2,"level":3,"dialogues":1,"changebg":2},
                                         {"id":3,"level":4,"dialogues":2},7])"},
          {"StoryGarden_dialogues.json",
           R"([{"id":"1_1","npc":"2_4+1_7+3_8+3","textcolor":16711680},{"id":"1_3"},{"id":"2_1"}])"},
          {"StoryGarden_coord.json", R"([{"id":4,"x":-150},{"id":7,"x":120}])"},
          {"StoryGarden_MultiLanguage_EN.json", R"([{"1_1":"old"},{"1_1":"Hello","1_3":"ignored"},{},3])"}});
    Texts::CurLanguage = Texts::ES;
    DataStoryGarden& garden = *DataStoryGarden::getInstance();

    EXPECT_THAT(garden.getStoryInLevel(), ElementsAre(3, 9));
    EXPECT_EQ(garden.checkShowStoryWithLevel(4), 0);
    EXPECT_EQ(garden.checkChangeBgWithLevel(9), -1);
    const auto& lines = garden.getSceneInfo(9)->lines;
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_EQ(garden.textOf(*lines[0]), "Hello");
    // An entry gives one text: 1_3 stands second in its object and stays empty, while the later
    // 1_1 wins.
    EXPECT_EQ(garden.textOf(*lines[1]), "");
    // 16711680 is 0xFF0000; the alpha byte FF is added at the low end.
    EXPECT_EQ(lines[0]->textcolor, 0xFF0000FF);
    std::vector<std::pair<int, int>> figures;
    for (const auto& [figure, place] : lines[0]->npcCoords)
        figures.emplace_back(figure, place->direction);
    // Figure 2 stands at x -150 and gets direction 2, figure 1 at x 120 gets 1. Place 8 does not
    // exist and the last 3 names no place, so both are left out.
    EXPECT_THAT(figures, ElementsAre(std::pair(2, 2), std::pair(1, 1)));
}

TEST_F(StoriesTest, theFairyNeverRepeatsHerselfAndCountsTheCatches) {
    ship({{"StoryChase_scene.json", R"([{"type":4,"level":1,"rand":9,"piece":"3+0+1"},
              {"type":6,"level":2,"rand":1,"piece":1},{"type":6,"level":5,"rand":1,"piece":2}])"},
          {"StoryChase_MultiLanguage_EN.json", R"([{"6_2_1_1":"%d times, %s"}])"}});
    Texts::CurLanguage = Texts::EN;
    DataStoryChase& chase = *DataStoryChase::getInstance();
    DataChase.chase_index = {{1, {}}, {2, {}}, {3, {}}, {4, {}}, {5, {}}};

    size_t before = chase.getSceneInfo(chase.GetGiftBefor, 0)->lines.size();
    for (int i = 0; i < 6; ++i) {
        const size_t lines = chase.getSceneInfo(chase.GetGiftBefor, 1)->lines.size();
        // The variants have 3, 0 and 1 lines. Two scenes in a row must add up to 4, so 3 and 1
        // take turns and the empty one never comes.
        EXPECT_EQ(lines + std::exchange(before, lines), 4u);
    }
    // These counts have no row of their own and use the one of level 2, whose text has the key
    // 6_2_1_1.
    for (const int catches : {1, 3, 4})
        EXPECT_EQ(chase.textOf(*chase.getSceneInfo(chase.Finish, catches)->lines[0]),
                  std::to_string(catches) + " times, %s");
    DataChase.chase_index = {{1, {}}, {2, {}}, {3, {}}};
    EXPECT_EQ(chase.textOf(*chase.getSceneInfo(chase.Finish, 3)->lines[0]), "3 times, %s") << "all of them";
    EXPECT_EQ(chase.getSceneInfo(chase.Finish, 5)->lines.size(), 2u);
    EXPECT_FALSE(chase.getSceneInfo(chase.Finish, 6));
}

} // namespace
