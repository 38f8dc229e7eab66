// A player's week in real durations: levels of a minute and a half, three visits a day, and nights in the
// background of a phone on which nobody ever closes the game, or which ends it after each visit.

#include <cmath>
#include <filesystem>
#include <fstream>
#include <map>
#include <set>

#include "apps/folders.h"
#include "base/clock.h"
#include "base/files.h"
#include "core/time/Days.h"
#include "gamedata/AppRecords.h"
#include "gamedata/PlayedLevel.h"
#include "map/scene/MapPopups.h"
#include "tests/platform/java_calls.h"
#include "tests/rig/screens/level_play.h"
#include "tests/rig/screens/screen_test.h"
#include "tests/rig/screens/sight.h"
#include "ui/nodes/VisibleRect.h"

namespace {

namespace level = rig::level;
using engine::Clock;

constexpr int kDays = 7, kHoursOfVisits[] = {8, 13, 20}, kVisits = std::size(kHoursOfVisits);
constexpr int kWinsOfTen = 7;
constexpr double kLevelSeconds = 90, kSecondsForASwap = 15, kAnswerSeconds = 0.3;
constexpr int kMostTries = 60; // to get out of a screen
constexpr int kPatience = 4;   // back keys that a screen may refuse while it moves

struct Player {
    const char* name;
    int level;
    int levelsADay;
    bool phoneEndsTheGame = false;
};

// What the game does by itself is written down twice, in the build's folder "weeks": as a diary, worth
// reading with the eyes of that player, and as a table of how often each came. The table is also in
// tests/game/weeks, and a commit that changes it says why: cp build/check/weeks/*.txt tests/game/weeks
class WeekTest : public ScreenTest, public testing::WithParamInterface<Player> {
protected:
    void SetUp() override {
        std::filesystem::create_directories(inBuild("weeks"));
        m_diary.open(fileOf("diary"));
        m_events.open(fileOf("events"));
        m_frameSeconds = 1.0f / 15; // nobody looks
        answerSeconds = kAnswerSeconds;
        for (const std::string& event : server().eventNames())
            server().calendar().followPlan(event);
        carrier = [this](const std::string& path, const std::string& body) {
            count(kRequests, path.substr(0, path.find('?')));
            return server().handle(path, body);
        };
    }
    static std::string fileOf(const char* ending) {
        return inBuild("weeks/") + GetParam().name + "." + ending;
    }

    // --- Writing down ---

    static constexpr char kOnMap[] = "On the map, in a week", kInLevels[] = "Around levels, in a week",
                          kRequests[] = "Requests, in an hour of play", kPlayed[] = "Seconds of play";

    // Into a file, since the process may end with the visit.
    void count(const char* title, const std::string& event) {
        m_events << title << '\t' << event << std::endl;
    }
    void look() {
        constexpr char kLesson[] = "NewGuideLayer"; // the one that hears no back key
        rig::Sight sight = rig::Sight::take();
        if (shows(kLesson)) sight.screens.insert(sight.front = kLesson);
        const bool isNew = !m_open.contains(sight.front); // not one that another had covered
        if (isNew && (DataCommon.modalLayers > 0 || sight.front == kLesson)) m_seen.push_back(sight.front);
        if (sight.front != m_front) m_refused = 0;
        m_front = sight.front;
        m_open = std::move(sight.screens);
    }
    void note(const std::string& what, const char* title) {
        const int64_t now = Clock::now();
        char time[40];
        std::snprintf(time, sizeof time, "day %d %02d:%02d  ", server().calendar().today(),
                      int(now / dk::one_hour_second % 24), int(now / 60 % 60));
        m_diary << time << what << ':';
        for (size_t ads = callsOf("showADInterstitial").size(); ads > 0; --ads)
            m_seen.push_back("an ad");
        for (const std::string& one : std::exchange(m_seen, {})) {
            m_diary << ' ' << one;
            count(title, one);
        }
        m_diary << std::endl;
        engine::JavaTable::clearCalls();
    }
    static std::string table() {
        std::map<std::string, std::map<std::string, int>> counts;
        double played = 0; // seconds
        std::ifstream events(fileOf("events"));
        for (std::string title, event; std::getline(events, title, '\t') && std::getline(events, event);)
            title == kPlayed ? played += std::stod(event) : ++counts[title][event];

        std::string text;
        for (const char* title : {kOnMap, kInLevels, kRequests}) {
            text += title + std::string("\n");
            const double share = title == kRequests ? dk::one_hour_second / played : 1;
            for (const auto& [event, times] : counts[title])
                if (const long rounded = std::lround(times * share); rounded > 0)
                    text += (rounded < 10    ? "   "
                             : rounded < 100 ? "  "
                                             : " ") +
                            std::to_string(rounded) + " " + event + "\n";
        }
        return text;
    }

    // --- Playing ---

    // As a patient player sends a screen away: by the way that is shown, the back key, or one button after
    // the other.
    void goOn() {
        for (const char* button : {"LayerGuidance/hand", "m_btnSkip", "WinLayer/close_btn", "giveUpBtn",
                                   "PopupLayerActSorbelCupMain/claimBtn"})
            if (shows(button) && kit().tap(find(button))) return run(1); // unless it still flies in
        back(1.5);
        const rig::Sight sight = rig::Sight::take();
        if (sight.front != m_front || ++m_refused < kPatience) return;
        const size_t buttons = sight.buttons.size() - sight.firstInFront;
        const size_t next = m_tried++ % (buttons + 1);
        kit().tap(next < buttons ? sight.buttons[sight.firstInFront + next].middle : VisibleRect::center());
    }
    // Closes all that greets him, but for the next level's popup: he may play on from it.
    void readGreetings(const char* where) {
        for (int quiet = 0, tries = 0; quiet < 3; ++tries) {
            ASSERT_LT(tries, kMostTries) << "Nothing leads on:\n" << dump();
            run(1.5);
            look();
            const bool still = DataCommon.modalLayers == 0 || m_front == "PopupLayerStageInfo";
            quiet = still ? quiet + 1 : 0;
            if (!still) goOn();
        }
        note(where, kOnMap);
    }
    void enterLevel() {
        for (int tries = 0; engine::Stage::sceneName() != "GameScene"; ++tries) {
            ASSERT_LT(tries, kMostTries) << "Nothing leads into the level:\n" << dump();
            if (DataCommon.modalLayers == 0) {
                openLevelOnMap(save().getCurrentMaxUnlockLevel(), StageType_Normal);
                m_open.insert(m_front = "PopupLayerStageInfo");
            }
            run(1.5);
            look();
            if (m_front == "PopupLayerStageInfo")
                tap("btnStart");
            else if (DataCommon.modalLayers > 0)
                goOn();
        }
    }
    void playLevel(bool toWin) {
        const int number = Play_LevelID;
        for (const double end = Clock::runTime() + kLevelSeconds;
             Clock::runTime() < end && level::awaitTurn(*this); run(kSecondsForASwap)) {
            look();
            if (shows("m_btnSkip")) tap("m_btnSkip");
            level::makeGoodSwap(*this);
        }
        look();
        if (level::awaitTurn(*this)) toWin ? level::win(*this) : level::lose(*this);
        for (int tries = 0; engine::Stage::sceneName() == "GameScene"; ++tries) {
            ASSERT_LT(tries, kMostTries) << "The level doesn't end:\n" << dump();
            run(2);
            look();
            if (DataCommon.modalLayers > 0 || tries % 5 == 4) goOn();
        }
        const bool won = save().getCurrentMaxUnlockLevel() > number;
        note("level " + std::to_string(number) + (won ? " won" : " lost"), kInLevels);
        awaitScene("StageScene");
        run(6); // the head walks on
    }
    void visit(int levels) {
        const double begun = Clock::runTime();
        readGreetings("comes");
        for (; levels > 0; --levels) {
            ASSERT_NO_FATAL_FAILURE(enterLevel());
            ASSERT_NO_FATAL_FAILURE(playLevel(m_games++ * 7 % 10 < kWinsOfTen));
            ASSERT_NO_FATAL_FAILURE(readGreetings("map"));
        }
        closePopups();
        count(kPlayed, std::to_string(Clock::runTime() - begun));
    }
    void stayAwayUntil(int hour) {
        const int64_t sinceThen = Clock::now() - hour * dk::one_hour_second;
        kit().app().goToBackground();
        Clock::pass(double(dk::one_day_second - sinceThen % dk::one_day_second));
    }

    int m_games = 0;

private:
    std::ofstream m_diary, m_events;
    std::vector<std::string> m_seen; // since the last note
    std::string m_front;
    std::set<std::string> m_open;
    int m_refused = 0;  // back keys, by the one in front
    size_t m_tried = 0; // buttons of screens that heed no back key
};

TEST_P(WeekTest, isAsWrittenDown) {
    const Player& player = GetParam();
    const auto startTheGame = [&] {
        start({.level = player.level});
        toMap();
    };
    if (!player.phoneEndsTheGame) startTheGame();
    for (int number = 0; number < kDays * kVisits; ++number) {
        const bool onceMore = number % kVisits < player.levelsADay % kVisits;
        const int levels = player.levelsADay / kVisits + onceMore;
        const auto play = [&] {
            ASSERT_NO_FATAL_FAILURE(visit(levels));
            stayAwayUntil(kHoursOfVisits[(number + 1) % kVisits]);
        };
        if (player.phoneEndsTheGame) {
            ASSERT_NO_FATAL_FAILURE(earlierRun([&] {
                startTheGame();
                play();
            }));
            m_games += levels; // of which this process knows nothing
        } else {
            ASSERT_NO_FATAL_FAILURE(play());
            kit().app().comeToForeground();
        }
    }
    const std::string found = table();
    std::ofstream(fileOf("txt")) << found;
    EXPECT_EQ(found, engine::Files::readText(inProject("tests/game/weeks/") + player.name + ".txt"));
}

INSTANTIATE_TEST_SUITE_P(Of, WeekTest,
                         testing::Values(Player{"aNewPlayerWithALevelADay", 2, 1},
                                         Player{"aNewPlayerWithTwelveLevelsADay", 2, 12},
                                         Player{"anOldPlayerWithALevelADay", 60, 1},
                                         Player{"anOldPlayerWithTwelveLevelsADay", 60, 12},
                                         Player{"anOldPlayerWhosePhoneEndsTheGame", 60, 4, true}),
                         [](const auto& each) { return each.param.name; });

} // namespace
