/*
 * Turns dice throws into the text of a level. The size is drawn first, then the creators' rows are
 * reserved, and after that holes, elements, pieces, furniture and refill settings are added. Cells
 * handed out by freeCell() are remembered as taken, which is why the reservation has to come
 * before the first such call. The steps that place things also add up what they placed, so the
 * missions can be written last and ask for what is there. An added or moved throw changes
 * everything made after it, and with it the level that a known seed gives.
 */
#include "RandomLevel.h"

#include "LevelText.h"

#include "board/config/MissionTypes.h"

#include <algorithm>
#include <set>
#include <vector>

namespace {

// What the options behind an element's level may be.
enum class Options { None, Color, FourColors, Direction, Line, Flag };

// One kind of element: its level is drawn from 1 to highest, and the number of those placed is
// added to the target of its mission. MissionNone keeps it out of the missions.
struct Row {
    MyElement element;
    int highest; // level
    Options options = Options::None;
    MissionTypeEnum mission = MissionNone;
};

// Rows may share a mission: 3 of EleChocolate and 2 of EleWhiteChoc make one MissionChocolate
// target of 5.
constexpr Row Blocks[] = {
    {EleIceCake, 3, Options::None, MissionIceCake},
    {EleSnowCake, 4, Options::None, MissionSnowCake},
    {EleVine, 2, Options::Flag},
    {EleChocolate, 1, Options::None, MissionChocolate},
    {EleFly, 2, Options::None, MissionFly},
    {EleEgg, 3},
    {EleChocMachine, 1},
    {EleColourStone, 3, Options::Color, MissionColourStone},
    {EleWhiteChoc, 2, Options::None, MissionChocolate},
    {EleMagicStone, 1, Options::Direction},
    {EleIceBrick, 3},
    {EleMagicBox, 3},
    {EleMarshmallowLump, 2, Options::None, MissionMarshmallow},
    {ElePoppingSorbel, 3, Options::None, MissionPoppingSorbel},
    {EleHoney, 3},
    {EleBlackSorbel, 2},
    {EleHardStone, 2, Options::None, MissionHardStone},
    {EleRocketShell, 3, Options::Line},
    {EleLamp, 2, Options::None, MissionLamp},
    {EleMushroom, 3},
    {EleIceBox, 2},
    {EleCatNest, 2, Options::Flag, MissionCat},
    {EleMailBox, 2, Options::None, MissionMailBox},
};

// These take two by two cells. The record is written at the upper left one, since freeCell()
// reserves to the right and downwards from the cell it answers.
constexpr Row Squares[] = {
    {EleJellyCake, 1},
    {EleFruitDish, 1, Options::None, MissionFruitDish},
    {EleJellyBomb, 1},
    {EleSafeBox, 3, Options::None, MissionSafeBox},
    {ElePotion, 1, Options::FourColors, MissionPotion},
    {EleCollectionCreator, 4, Options::None, MissionCollectA},
};

class Maker {
public:
    // Fields are set in the order they are declared, and each of these needs the ones before it:
    // the size depends on the windows and the level text on the size. One level in eight has two
    // windows and is 9 by 18; the others are 6 to 9 cells each way.
    explicit Maker(Dice& dice)
        : m_dice(dice)
        , m_windows(dice.once(8) ? 2 : 1)
        , m_columns(m_windows > 1 ? 9 : dice.between(6, 9))
        , m_rows(m_windows > 1 ? 18 : dice.between(6, 9))
        , m_level(m_columns, m_rows) {}

    std::string make() {
        // The top row belongs to the creators; whatever is placed is placed below it.
        for (int row = m_rows / m_windows - 1; row < m_rows; row += m_rows / m_windows)
            for (int column = 0; column < m_columns; ++column) {
                // One window of 7 rows reserves row 6; two windows in 18 rows reserve rows 8 and
                // 17.
                m_taken.insert({column, row});
                // The topmost row is left out because addRefill() writes it.
                if (row < m_rows - 1) m_level.element(column, row, "1,1");
            }
        addShape();
        // The same kind may be drawn twice; its counts then add up in the mission.
        for (int kinds = m_dice.between(2, 6); kinds > 0; --kinds)
            scatter(Blocks[m_dice.below(std::size(Blocks))], m_dice.between(1, 8));
        for (int kinds = m_dice.below(3); kinds > 0; --kinds)
            addSquares(Squares[m_dice.below(std::size(Squares))]);
        addPieces();
        addFurniture();
        addRefill();
        addMissions();
        return m_level.text();
    }

private:
    using Cell = std::pair<int, int>;

    std::string number(int value) { return std::to_string(value); }
    Cell anyCell() { return {m_dice.below(m_columns), m_dice.below(m_rows)}; }
    // Answers false when chance meets only taken cells.
    bool freeCell(Cell& cell, int size = 1) {
        // The limit lets a crowded board end the search. After a false answer the cell still holds
        // the last try, so callers must not use it then.
        for (int tries = 0; tries < 20; ++tries) {
            cell = anyCell();
            std::vector<Cell> cells;
            for (int column = 0; column < size; ++column)
                for (int row = 0; row < size; ++row)
                    cells.emplace_back(cell.first + column, cell.second - row);
            // With size 2 on nine columns, column 8 fails because column 9 is outside, and row 0
            // fails because row -1 is.
            if (!std::ranges::all_of(cells, [this](const Cell& one) {
                    return one.first < m_columns && one.second >= 0 && !m_taken.contains(one);
                }))
                continue;
            // Cells are reserved only after the whole square has passed, so a failed try takes
            // nothing.
            m_taken.insert(cells.begin(), cells.end());
            return true;
        }
        return false;
    }

    void addShape() {
        Cell cell;
        // Half of the levels get 0 to 5 holes. A hole stays in m_taken, so later searches go round
        // it.
        for (int holes = m_dice.once(2) ? m_dice.below(6) : 0; holes > 0; --holes)
            if (freeCell(cell)) m_level.element(cell.first, cell.second, "2,0");
    }

    std::string record(const Row& row) {
        std::string text = number(row.element) + "," + number(m_dice.between(1, row.highest));
        switch (row.options) {
        case Options::None:
            return text;
        case Options::Color:
            return text + "," + number(m_dice.between(1, 5));
        // Three colours are fixed and the last is 4 or 5, so the four always differ.
        case Options::FourColors:
            return text + ",1,2,3," + number(m_dice.between(4, 5));
        case Options::Direction:
            return text + "," + number(m_dice.between(1, 4));
        case Options::Line:
            return text + "," + number(m_dice.between(1, 2));
        case Options::Flag:
            return text + "," + number(m_dice.below(2));
        }
        return text;
    }

    void scatter(const Row& row, int count) {
        Cell cell;
        int placed = 0;
        // Counts what was really placed: if 8 are wanted and the search fails after 5, the mission
        // asks for 5.
        for (; count > 0 && freeCell(cell); --count, ++placed)
            m_level.element(cell.first, cell.second, record(row));
        want(row.mission, placed);
    }

    void addSquares(const Row& row) {
        Cell cell;
        int placed = 0;
        for (int count = m_dice.between(1, 2); count > 0 && freeCell(cell, 2); --count, ++placed)
            m_level.element(cell.first, cell.second, record(row));
        want(row.mission, placed);
        // The exits and the extra cells come only with an element that was really placed.
        if (row.element == EleCollectionCreator && placed) {
            addExits();
            for (int cells = 4; cells > 0 && freeCell(cell); --cells)
                m_level.element(cell.first, cell.second, "63,1");
        }
    }

    void addPieces() {
        Cell cell;
        // Puts down 0 to 3 pieces of one kind; the last number of each is drawn between lowest and
        // highest.
        const auto put = [&](int kind, int lowest, int highest, MissionTypeEnum mission) {
            int placed = 0;
            for (int count = m_dice.below(4); count > 0 && freeCell(cell); --count, ++placed)
                m_level.piece(cell.first, cell.second, kind, m_dice.between(lowest, highest));
            want(mission, placed);
        };
        // The effects are drawn by number, so the range takes in whatever the enum has between its
        // two ends. Changing the order of that enum changes what can come.
        put(0, EffectFish, EffectGift, MissionNone);
        if (m_dice.once(2)) put(0, EffectFish, EffectColor, MissionNone);
        if (m_dice.once(4)) put(PiecesLollipop, 1, 3, MissionLollipop);
        if (m_dice.once(4)) put(PiecesWalnut, 1, 3, MissionWalnut);
        if (m_dice.once(4)) put(PiecesBrittle, 1, 2, MissionBrittle);
        if (m_dice.once(4)) put(PiecesBalloon, 0, 0, MissionBalloon);
        if (m_dice.once(4)) {
            addExits();
            put(PiecesCollectA, 0, 0, MissionCollectA);
        }
        m_level.with("giftRandomEle", "[10,1,2,12,1,2,13,1,1,15,2,1,22,1,1,24,1,1,38,1,1,48,2,1]");
        if (m_dice.once(3)) m_level.with("randomElement", "[10,1,11,1,12,1,13,1]");
    }

    void addExits() {
        // Both addSquares() and addPieces() may ask for exits, and the bottom row must get them
        // once.
        if (m_hasExits) return;
        m_hasExits = true;
        for (int column = 0; column < m_columns; ++column)
            m_level.element(column, 0, "19,1");
    }

    void addFurniture() {
        // Fences use anyCell() and reserve nothing, so they can share a cell with another element
        // or with each other.
        for (int fences = m_dice.once(4) ? m_dice.between(1, 8) : 0; fences > 0; --fences) {
            const auto [column, row] = anyCell();
            m_level.element(column, row,
                            "49," + number(m_dice.between(1, 2)) + "," + number(m_dice.between(1, 4)));
        }
        Cell cell;
        for (int jam = m_dice.once(5) ? m_dice.between(1, 4) : 0; jam > 0 && freeCell(cell); --jam) {
            m_level.element(cell.first, cell.second, "34,1");
            // A fixed target, not a count of the cells placed; setting it again for each of them
            // changes nothing.
            m_missions[MissionJam] = 30;
        }
        if (m_dice.once(5) && freeCell(cell)) m_level.element(cell.first, cell.second, "23,1");
        if (m_dice.once(6)) addBelt();
        if (m_dice.once(6) && m_windows == 1)
            m_level.with("curtain", "[{\"x\":1,\"y\":3,\"w\":3,\"h\":2,\"t\":1,\"c\":10}]");
        if (m_dice.once(6)) addBears();
        if (m_dice.once(6)) {
            // Pieces that reach the foot of the first column go on in the middle of the last one.
            const int exit = m_rows / m_windows / 2;
            // With 9 columns and 7 rows this leads from 0, 0 to column 8, row 3. With two windows
            // the exit is row 4, inside the lower one.
            m_level.with("transmit", "[[0,0," + number(m_columns - 1) + "," + number(exit) + "," +
                                         number(m_dice.below(2)) + "]]");
        }
    }

    // Four boards in a circle.
    void addBelt() {
        Cell cell;
        if (!freeCell(cell, 2)) return;
        const auto [column, row] = cell;
        const auto board = [&](int c, int r, int direction, int toColumn, int toRow) {
            m_level.element(c, r, "30," + number(direction) + "," + number(toColumn) + "," + number(toRow));
        };
        // Each board names the cell it hands on to. From 3, 5 the way is 4, 5, then 4, 4, then 3,
        // 4 and back to 3, 5; the last one has to close the circle.
        board(column, row, 2, column + 1, row);
        board(column + 1, row, 3, column + 1, row - 1);
        board(column + 1, row - 1, 4, column, row - 1);
        board(column, row - 1, 1, column, row);
    }

    void addBears() {
        Cell cell;
        if (m_dice.once(2)) {
            if (!freeCell(cell, 2)) return;
            // The remainder gives the column and the half gives the row: i from 0 to 3 covers
            // upper left, upper right, lower left and lower right.
            for (int i = 0; i < 4; ++i)
                m_level.element(cell.first + i % 2, cell.second - i / 2, "14,1");
            m_level.element(cell.first, cell.second, "28,1,1");
            want(MissionBearBottomIce, 1);
        } else {
            int placed = 0;
            for (; placed < 3 && freeCell(cell); ++placed)
                m_level.element(cell.first, cell.second, "41,1,40,2");
            want(MissionBearInHoney, placed);
        }
    }

    void addRefill() {
        if (m_dice.once(4)) m_level.with("chameleon", "[2,1]");
        if (m_dice.once(4)) m_level.with("liqMinCount", "2").with("liqMaxGap", "4");
        if (m_dice.once(4)) m_level.with("walMinCount", "2").with("walPro_1", "5").with("walPro_3", "5");
        if (m_dice.once(4)) m_level.with("iBoxMinCount", "2").with("iBoxPro_1", "5").with("iBoxPro_2", "5");
        if (m_dice.once(6)) m_level.with("coinMinCount", "2").with("coinMaxGap", "4");
        if (m_dice.once(4)) m_level.with("colorProbability", "[[0,5,5,5,5,5,0,5],[5,1,2,3,4,5,6,0]]");
        if (m_dice.once(3))
            m_level.with("colorEnable", m_dice.once(2) ? "[1,1,1,1,1,1,1]" : "[1,1,1,1,0,0,0]");
        if (m_dice.once(3)) m_level.with("magicboxMatchNum", "3").with("magicboxPriority", "[15,1,14,2]");
        if (m_dice.once(4)) m_level.with("fenceBreakMatch", "2");
        for (int column = 0; column < m_columns; ++column)
            m_level.onlyElement(column, m_rows - 1, "1,127");
        if (m_windows > 1) m_level.with("focus", "[4,4,4,13]");
        if (m_windows > 1 && m_dice.once(2)) m_level.with("transmit", "[[2,0,6,12]]"); // out of the window
    }

    void want(MissionTypeEnum mission, int count) {
        // Indexing the map creates an entry, so a kind of which nothing was placed must stop here
        // or it would become a mission with target 0.
        if (mission != MissionNone && count > 0) m_missions[mission] += count;
    }

    void addMissions() {
        // A level needs at least one mission, so an empty list always gets a plain one; otherwise
        // one level in four gets it as an extra. If its number is already there, the amounts add
        // up.
        if (m_missions.empty() || m_dice.once(4)) m_missions[m_dice.between(1, 4)] += m_dice.between(10, 40);
        std::string text;
        // Targets of 20 for mission 1 and 3 for mission 8 give [1,20,8,3]. The map keeps them
        // sorted by mission number.
        for (const auto& [mission, count] : m_missions)
            text += (text.empty() ? "[" : ",") + number(mission) + "," + number(count);
        m_level.with("mission", text + "]");
        const bool timed = m_dice.once(12);
        m_level.with("missionLimit", timed ? "[20,0,1000,2000,3000]"
                                           : "[0," + number(m_dice.between(4, 14)) + ",1000,2000,3000]");
    }

    // The caller's dice, not a copy: the throws made here move it on, and a game goes on with the
    // same dice after its level is made.
    Dice& m_dice;
    int m_windows;
    int m_columns;
    int m_rows;
    LevelText m_level;
    std::set<Cell> m_taken;
    // Mission number to target, filled while things are placed and read by addMissions().
    std::map<int, int> m_missions;
    bool m_hasExits = false;
};

} // namespace

std::string randomLevel(Dice& dice) {
    return Maker(dice).make();
}
