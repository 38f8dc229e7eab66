/*
 * Checks what a new player is taught and which steps are counted on the way. The first test loads
 * one level after another and compares what lies on the board with what the guides have lit so
 * far. The second plays the first ten levels through the real screens and collects the events that
 * the game sends to Java.
 */
#include <set>

#include "base/files.h"
#include "base/settings.h"
#include "board/config/Tuning.h"
#include "board/model/MatchDataPool.h"
#include "core/JavaSide.h"
#include "gamedata/DataGame.h"
#include "gamedata/DebugSwitches.h"
#include "level/GameDirector.h"
#include "level/play/LevelPlayer.h"
#include "popups/guide/NoviceGuideManager.h"
#include "tests/rig/screens/level_play.h"
#include "tests/rig/screens/screen_test.h"

namespace {

// What a player must be told of; colours, lines and bombs are the first five levels' subject.
std::set<int> thingsOn(const MatchDataPool& board, CoordinateInt cell) {
    // The offsets keep three kinds of numbers apart in one set: item type 7 stays 7, piece type 7
    // becomes 107 and effect 7 becomes 207. This holds while types stay below 100.
    constexpr int kPieces = 100, kEffects = 200;
    std::set<int> things;
    for (const ItemBase* item : board.getItems(cell.column, cell.row)->getWholeItems())
        things.insert(item->getItemType());
    // A cell may have no piece; its items still count.
    if (const Pieces* piece = board.getPiecesWithPos(cell.column, cell.row)) {
        if (piece->getPiecesType() > PiecesPurple) things.insert(kPieces + piece->getPiecesType());
        if (piece->getPiecesEffectType() > EffectColor)
            things.insert(kEffects + piece->getPiecesEffectType());
    }
    // Taken out at the end, so that these types never ask for a lesson.
    for (const int unseen : {ItemTypePiecesCreate, ItemTypeRoadFinal, ItemTypeBearBottomIce})
        things.erase(unseen);
    return things;
}

class Lessons : public ScreenTest, public testing::WithParamInterface<std::string> {};
// Each group has its own run, because the group decides which levels are loaded.
INSTANTIATE_TEST_SUITE_P(Groups, Lessons, testing::Values(TestAB_A, TestAB_B));

TEST_P(Lessons, LightWhateverALevelBringsForTheFirstTime) {
    constexpr int kBoards = 37; // then they come again
    start();
    Switch_Game_Test = 1;
    engine::Settings::setText(Debug::kLevelGroupKey, GetParam());
    NoviceGuideManager& guides = *NoviceGuideManager::getInstance();
    guides.reloadData();
    // Kept across all levels: a thing lit on level 3 needs no lesson on level 9.
    std::set<int> known;
    for (int level = 1; level <= kBoards; ++level) {
        LevelPlayer player;
        ASSERT_TRUE(
            player.start(CDataGame::getInstance()->getStageConfig(level, StageType_Normal)->levelData, 1));
        const MatchDataPool& board = *GameDirector::getInstance()->getMatchDataPool();
        std::vector<CoordinateInt> lit;
        guides.getGuidePosInChessBoard(NoviceGuide_Level, level, lit);
        // The lit cells go in before the board is searched. A thing that is lit on one cell
        // thereby counts as taught wherever else it lies on the same level.
        for (const CoordinateInt cell : lit)
            known.merge(thingsOn(board, cell));
        for (int column = MZ_StartColumn; column <= MZ_EndColumn; ++column)
            for (int row = MZ_StartRow; row <= MZ_EndRow; ++row)
                for (const int thing : thingsOn(board, {column, row}))
                    if (known.insert(thing).second)
                        ADD_FAILURE() << "level " << level << ": " << thing << " at " << column << ' ' << row;
    }
}

// The steps of a new player that the analytics service counts, from the first launch to the gift on level 11.
class CountedSteps : public ScreenTest {
protected:
    void launch() override {
        ScreenTest::launch(); // the first of them
        // Set after the base launch, so an event sent during that launch isn't among the steps.
        // The handler holds this fixture and keeps only names with the one prefix.
        engine::JavaTable::set(APP_PACKAGE "GameAnalyticsAndroid", "addDesignEventWithEventId",
                               "(Ljava/lang/String;)V", [this](const auto& values) {
                                   const auto& event = std::get<std::string>(values[0]);
                                   if (event.starts_with("NG1_")) steps.push_back(event);
                                   return engine::JavaResult{};
                               });
    }
    // Waits up to 20 seconds for the button and one more before the tap. The assertion leaves only
    // this function, so a test goes on after a failed press.
    void press(std::string_view path) {
        ASSERT_TRUE(runUntil([&] { return shows(path); }, 20)) << path << " doesn't come:\n" << dump();
        run(1);
        tap(path, 0);
    }

    std::vector<std::string> steps;
};

TEST_F(CountedSteps, AllComeButTheOldConsent) {
    startAsPlayer();
    press("acceptButton");
    awaitScene("GameScene");
    for (int level = 1; level <= 10; ++level) {
        SCOPED_TRACE(level);
        // Level 7 is won only after a hammer has been used on the middle cell, so the steps of
        // that lesson are sent too.
        if (level == 7) {
            rig::level::awaitTurn(*this);
            run(1);
            press("btnItemHammer");
            run(1.5);
            rig::level::tapCell(*this, {4, 4});
        }
        rig::level::win(*this);
        // A gift may lie over the win popup, so either button ends the wait, and the gift is
        // claimed first.
        ASSERT_TRUE(runUntil([] { return shows("WinLayer/close_btn") || shows("claimBtn"); }, 30)) << dump();
        if (shows("claimBtn")) press("claimBtn");
        press("WinLayer/close_btn");
        awaitScene("StageScene");
        run(8); // the head walks on, and a gift may open
        if (shows("claimBtn")) press("claimBtn");
        closePopups();
        // The map offers the next level: after level 1 this is levelBtn_2, and the last round
        // enters level 11.
        press("levelBtn_" + std::to_string(level + 1));
        run(1.5);
        if (shows("NewGuideLayer")) press("ItemStartBtn1"); // the boosters' lesson waits for a choice
        press("PopupLayerStageInfo/btnStart");
        awaitScene("GameScene");
    }
    // An exact count, so a step sent twice fails as surely as one that is lost.
    EXPECT_EQ(steps.size(), 24u) << testing::PrintToString(steps);
}

} // namespace
