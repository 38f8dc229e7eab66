// Items that fire or burst once they have taken enough hits.

#include "level_kit.h"

#include "level/elements/BlackSorbelControl.h"

#include <set>

namespace {

// A mission that no short game completes, so that the level goes on.
constexpr const char* EndlessMission = "[1,900]";

// Plays whole levels built from text. A test hits an item, lets idleMove run the level until it is
// quiet, and then compares levels, counts and the messages seen on the way.
class Chargers : public LevelTest {
protected:
    static LevelText level() { return LevelText().with("mission", EndlessMission); }
};

// Two boxes with three targets each give six strikes. The priority list puts element 15 at 1 and
// element 43 at 2, so the four snow cakes go first, the item at 0,6 fifth, and a plain piece fills
// the last place.
TEST_F(Chargers, MagicBoxesStrikeCellsOfTheirOwn) {
    LevelText document = level().with("magicboxMatchNum", "3").with("magicboxPriority", "[43,2,15,1]");
    document.element(2, 4, "37,1").element(6, 4, "37,1").element(0, 6, "43,2");
    for (int column = 0; column < 4; ++column)
        document.element(column, 0, "15,3");
    start(document);
    std::vector<MagicBoxTarget> targets;
    messages.onMsg = [&](int id, MsgBase* msg) {
        if (id != MsgTypeStrikeMatchMagicBox) return;
        const auto& strike = *static_cast<MsgStrikeMatchMagicBox*>(msg);
        targets.insert(targets.end(), strike.targets.begin(), strike.targets.end());
    };
    hit(2, 4);
    hit(6, 4);
    idleMove();

    ASSERT_EQ(targets.size(), 6u);
    // A set drops repeated cells, so six entries prove that the two boxes did not choose the same
    // cell twice.
    std::set<int> cells;
    for (size_t i = 0; i < targets.size(); ++i) {
        const auto& [cell, piecesID] = targets[i];
        cells.insert(MatchDataPool::getEncodeColumnRow(cell.column, cell.row));
        EXPECT_TRUE(cell.row == 0 || i >= 4) << "snow cakes come first";
        EXPECT_EQ(piecesID > 0, i == 5) << "only the last one is a piece";
    }
    EXPECT_EQ(cells.size(), 6u);
    EXPECT_EQ(targets[4].first, (CoordinateInt{0, 6}));
    for (int column = 0; column < 4; ++column)
        EXPECT_LT(levelAt(column, 0, EleSnowCake), 3);
    EXPECT_EQ(levelAt(2, 4, EleMagicBox), 2); // however low it started
}

// The shell at 4,4 lies along its column: the stones at 4,0 and 4,7 lose one level, while the one
// in its row at 0,4 keeps all three. Having fired, the shell is loaded to level 3 again.
TEST_F(Chargers, RocketShellsFireAlongTheirLine) {
    start(level().element(4, 4, "44,1,2").element(4, 0, "43,3").element(4, 7, "43,3").element(0, 4, "43,3"));
    hit(4, 4);
    idleMove();
    EXPECT_EQ(messages.count(MsgTypeStrikeLuanchRocketShell), 1);
    EXPECT_EQ(levelAt(4, 0, EleHardStone), 2);
    EXPECT_EQ(levelAt(4, 7, EleHardStone), 2);
    EXPECT_EQ(levelAt(0, 4, EleHardStone), 3);
    EXPECT_EQ(levelAt(4, 4, EleRocketShell), 3);
}

TEST_F(Chargers, RocketShellsInOneRowComeToRest) {
    LevelText document = level();
    const std::string levels = "132232123"; // so they would set each other off for ever
    for (int column = 0; column < 9; ++column)
        document.obstacle(column, 0, std::string("44,") + levels[static_cast<size_t>(column)] + ",1");
    start(document);
    hit(0, 0);
    idleMove();
    // Nine shells and more than nine launches mean that at least one was set off again by another.
    // That idleMove returns at all shows the chain has an end.
    EXPECT_GT(messages.count(MsgTypeStrikeLuanchRocketShell), 9);
}

// Both hits fall in the same frame, but the second unit may be collected only after the recover
// time. The frame numbers are noted as the messages arrive and turned into seconds for the
// comparison.
TEST_F(Chargers, PoppedUnitsCountOneAfterTheOther) {
    start(level().with("mission", "[27,5,1,900]").element(4, 4, "39,2"));
    std::vector<int64_t> frames;
    messages.onMsg = [&](int id, MsgBase*) {
        if (id == MsgTypePoppingSorbelCollect) frames.push_back(player.getFrames());
    };
    ItemBase* popping = item(4, 4, ElePoppingSorbel);
    popping->itemMatchDecreaseLevel(1, nullptr);
    popping->itemMatchDecreaseLevel(1, nullptr);
    idleMove();
    ASSERT_EQ(frames.size(), 2u);
    EXPECT_GE(static_cast<float>(frames[1] - frames[0]) * LevelPlayer::FrameTime,
              Cof_PoppingSorbelRecoverTime);
    EXPECT_EQ(pool().missionCollected[MissionPoppingSorbel], 2);
    EXPECT_FALSE(item(4, 4, ElePoppingSorbel));
}

// The black pieces at 2,4, 3,4, 4,4 and 3,5 hang together; the one at 7,2 does not. Mode 1 reports
// the four in one message. Mode 2 spreads outwards from the hit: 2,4 first, then 3,4, then 4,4 and
// 3,5 together.
TEST_F(Chargers, BlackPiecesTakeTheirNeighboursAlong) {
    struct Case {
        int mode;
        std::vector<size_t> groups; // black pieces in each message
    };
    for (const Case& one : {Case{1, {4}}, Case{2, {1, 1, 2}}}) {
        Cof_BlackSorbelMatchMode = one.mode;
        LevelText document = level().element(7, 2, "42,2");
        start(
            document.element(2, 4, "42,1").element(3, 4, "42,3").element(4, 4, "42,2").element(3, 5, "42,2"));
        // One entry for each pair of neighbours: 3,4 touches the other three.
        EXPECT_EQ(director().getTwinBlackSorbelList().size(), 3u);

        std::vector<size_t> groups;
        messages.onMsg = [&](int id, MsgBase* msg) {
            if (id != MsgTypeBlackSorbelMatch) return;
            const auto& items = *static_cast<MsgBlackSorbelMatch*>(msg)->items;
            EXPECT_TRUE(!groups.empty() || items.front()->getCell() == (CoordinateInt{2, 4}));
            groups.push_back(items.size());
        };
        hit(2, 4);
        idleMove();
        EXPECT_EQ(groups, one.groups) << "mode " << one.mode;
        EXPECT_EQ(pool().getElementCount(EleBlackSorbel), 1); // the one that stands apart
        // The handler refers to groups, which ends with this pass of the loop; it must be gone
        // before the next level starts.
        messages.onMsg = nullptr;
    }
}

// The parts are set to 0 except the bottom right one at 5,4, so the first idleMove must not burst
// the cake. The hit on 5,4 breaks the last part. Swaps are locked when the burst starts and free
// again when it is over, and even the stone in the far corner loses a level.
TEST_F(Chargers, AJellyCakeBurstsOnceAllItsPartsAreBroken) {
    start(level().element(4, 5, "33,1").element(0, 0, "43,3"));
    for (ItemMultiLink* part : static_cast<ItemMultiLink*>(item(4, 5, EleJellyCake))->getAllObject())
        part->setItemLevel(part->getCornerType() == CornerBottomRight ? 1 : 0);
    idleMove();
    EXPECT_EQ(messages.count(MsgTypeJellyCakeBombStart), 0);

    messages.onMsg = [](int id, MsgBase*) {
        EXPECT_TRUE(id != MsgTypeJellyCakeBombStart || pool().isGlobalSwapLocked());
    };
    hit(5, 4);
    idleMove();
    EXPECT_EQ(messages.count(MsgTypeJellyCakeBombStart), 1);
    EXPECT_FALSE(pool().isGlobalSwapLocked());
    EXPECT_FALSE(item(4, 5, EleJellyCake));
    EXPECT_EQ(levelAt(0, 0, EleHardStone), 2);
}

// Both bombs are ready at once, and each start notes two numbers. At the first, the bomb at 1,5 is
// still there with its four cells of jam. At the second it is gone and jam covers more than 40
// cells, so the first burst was finished before the other began.
TEST_F(Chargers, JellyBombsBurstOneAtATimeAndSpreadTheJamTheyStandOn) {
    LevelText document = level().element(1, 5, "54,1").element(6, 5, "54,1");
    for (const CoordinateInt cell : {CoordinateInt{1, 5}, {2, 5}, {2, 4}, {1, 4}})
        document.element(cell.column, cell.row, "34,1");
    start(document);
    item(1, 5, EleJellyBomb)->setItemLevel(0);
    item(6, 5, EleJellyBomb)->setItemLevel(0);
    std::vector<int> standing; // jelly bombs and jam at each start
    messages.onMsg = [&](int id, MsgBase*) {
        if (id != MsgTypeJellyBombBombStart) return;
        standing.push_back(item(1, 5, EleJellyBomb) ? 1 : 0);
        standing.push_back(pool().getElementCount(EleJam));
    };
    idleMove();
    ASSERT_EQ(standing.size(), 4u);
    EXPECT_EQ(standing[0], 1);
    EXPECT_EQ(standing[1], 4);
    EXPECT_EQ(standing[2], 0);
    EXPECT_GT(standing[3], 40);
}

// With the setting on, the two starts fall in the same frame: two messages, but one entry in the
// set of frames.
TEST_F(Chargers, JellyBombsMayBurstTogether) {
    Cof_JellyBombTriggerImmediately = true;
    start(level().element(1, 5, "54,1").element(6, 5, "54,1"));
    item(1, 5, EleJellyBomb)->setItemLevel(0);
    item(6, 5, EleJellyBomb)->setItemLevel(0);
    std::set<int64_t> frames;
    messages.onMsg = [&](int id, MsgBase*) {
        if (id == MsgTypeJellyBombBombStart) frames.insert(player.getFrames());
    };
    idleMove();
    EXPECT_EQ(messages.count(MsgTypeJellyBombBombStart), 2);
    EXPECT_EQ(frames.size(), 1u);
    EXPECT_FALSE(pool().isGlobalSwapLocked());
}

} // namespace
