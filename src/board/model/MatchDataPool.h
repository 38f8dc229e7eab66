#pragma once

#include "board/config/MissionTypes.h"
#include "board/model/BoardTypes.h"
#include "board/model/Cells.h"
#include "board/model/Field.h"
#include "board/model/Pieces.h"

#include <algorithm>
#include <array>
#include <deque>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

class ItemFence;

// Far above any level; a larger board is a broken document.
inline constexpr int MaxBoardSide = 99;
inline constexpr int MaxBoardCells = 1000;

// Size, bounds and match zone of the one board that is played.
inline int TotalNumColumns = 9;
inline int TotalNumRows = 9;
inline int S_StartColumn = 0;
inline int S_EndColumn = 8;
inline int S_StartRow = 0;
inline int S_EndRow = 8;
// The cells that are in play. That is all of them, unless the board is oversize and has a window.
inline int MZ_StartColumn = 0;
inline int MZ_EndColumn = 8;
inline int MZ_StartRow = 0;
inline int MZ_EndRow = 8;

// How the refill keeps an element on the board.
struct ElementDropControlData {
    MyElement element = EleNone;
    int minCount = 0; // in the match zone
    int minGap = 0;   // pieces that a creator makes between the request and the element
    int maxGap = 0;
    std::vector<std::pair<int, int>> levels; // (level, weight)
};

// Points to show at a cell.
struct RecordScore {
    int column = -1;
    int row = -1;
    int score = 0;
    int showType = 0; // 1 chains, pieces and swaps; items 2 above the bottom layer, else 0
};

// One step of one mission; the extra values are what the view needs to draw it.
struct MissionUnit {
    MissionTypeEnum missionType = MissionNone;
    int column = -1;
    int row = -1;
    int count = 0;
    int extra1 = 0;
    int extra2 = 0;
};

struct RecordMission {
    bool fromSpecial = false; // all units fly from the cell of the chain's new special
    std::vector<MissionUnit> units;
};

// The data of one level's board: cells, pieces, items and their records, the level's settings, and the
// game's counters. No rule touches the board in any other way.
class MatchDataPool final {
public:
    struct PresetEffect {
        int column = 0;
        int row = 0;
        PiecesEffectType effect = EffectNone;
    };
    struct RandomElement {
        MyElement element = EleNone;
        int value = 0;
        int weight = 0; // or count, in `multiRandomElements`
    };
    using Line = std::vector<CoordinateInt>;

    // Lifecycle: MatchDataPool.cpp
    MatchDataPool();
    ~MatchDataPool();
    MatchDataPool(const MatchDataPool&) = delete;
    MatchDataPool& operator=(const MatchDataPool&) = delete;

    void initData(); // an empty board of TotalNumColumns by TotalNumRows cells
    void deleteData();

    // Pieces, items and their records: BoardContents.cpp
    Pieces* createPiecesAtColumnRow(int column, int row, PiecesType kind, PiecesEffectType effect, int level);
    void addPiecesAtColumnRow(Pieces* piece, int column, int row);
    void deletePieces(Pieces* piece);
    void addItemAtColumnRow(ItemBase* item, int column, int row);
    void addItemsAtColumnRow(const std::vector<ItemBase*>& items, int column, int row);
    // Takes the item from its cell and the records and deletes it; of a two-by-two item, all four parts.
    void deleteItem(ItemBase* item);

    void recordElement(BlockBase* block);
    void removeElementRecord(BlockBase* block);
    const std::vector<BlockBase*>& getElementList(MyElement element) const;
    // For controls whose items act from the top row down.
    void sortElementList(MyElement element, bool (*before)(const BlockBase*, const BlockBase*)) {
        auto& list = elementRecords[recordIndex(element)];
        std::stable_sort(list.begin(), list.end(), before);
    }
    int getElementCount(MyElement element) const;
    bool checkElementExistInRecord(MyElement element) const;
    int getElementCountInMatchZone(MyElement element) const;

    Pieces* getPiecesWithPos(int column, int row) const;
    Pieces* getPiecesWithPosInMatchZone(int column, int row) const;
    Pieces* getPiecesWithID(ObjectId id) const;
    MatchTile* getTile(int column, int row) const { return tiles[codeOf(column, row)].get(); }
    void removeTile(int column, int row) { tiles[codeOf(column, row)].reset(); }
    MatchItem* getItems(int column, int row) const { return items[codeOf(column, row)].get(); }
    // Writes the grid alone; the piece keeps its own cell. For tests of a swap that is taken back.
    void setPiecesInGrid(int column, int row, Pieces* piece) { pieces[codeOf(column, row)] = piece; }

    bool isPiecesCouldSwap(const Pieces* piece) const;
    void performSwap(Pieces* first, Pieces* second);
    void performSwap(MatchSwap* swap);

    // Elements of level documents: ElementFactory.cpp
    BlockBase* createElementAtColumnRow(int column, int row, MyElement element, int level, int option1,
                                        int option2, int option3, int option4);

    // Cells, zones and neighbours: BoardGeometry.cpp
    static bool isValidColumnRow(int column, int row);
    bool isMatchZoneColumnRow(int column, int row, bool wholeWindow) const;
    bool isInFixedFocusZoneColumnRow(int column, int row, int index) const;
    bool isExistTileMatchZone(int column, int row) const;
    bool isExistTile(int column, int row) const; // on the board and no hole
    void expandMatchZoneToWholeChessbard();
    void changeFocusPoint(int index);
    MatchVec2 pointForColumnRow(int column, int row) const;
    static int getEncodeColumnRow(int column, int row) { return column * TotalNumRows + row; }
    static void getDecodeColumnRow(int code, int& column, int& row);
    static int getEncodePiecesType(PiecesType kind);
    static bool checkTwoPosAdjacent(const CoordinateInt& a, const CoordinateInt& b);
    static bool checkTwoPosAdjacent(int columnA, int rowA, int columnB, int rowB);
    static DirectionTypeEnum getDirectionWithTwoPos(const CoordinateInt& a, const CoordinateInt& b);
    static bool isContainCoordinate(const std::vector<CoordinateInt>& list, const CoordinateInt& cell);
    static bool isContainCoordinate(const std::vector<CoordinateInt>& list, int column, int row);
    static void removeSameCoordinate(std::vector<CoordinateInt>& list,
                                     const std::vector<CoordinateInt>& other);
    static void getBearBottomIceHoldPosList(const CoordinateInt& anchor, int size, bool turned,
                                            std::vector<CoordinateInt>& out);
    bool isEmptyPiecesAtColumnRow(int column, int row) const; // starts without a piece
    bool getCreateElementPossibleInGiftPieces(MyElement element) const;

    void getSingleRoundPos(const CoordinateInt& cell, std::vector<CoordinateInt>& out, bool checkFence) const;
    void getSingleTopDownPos(const CoordinateInt& cell, std::vector<CoordinateInt>& out,
                             bool checkFence) const;
    void getSingleLeftRightPos(const CoordinateInt& cell, std::vector<CoordinateInt>& out,
                               bool checkFence) const;
    void getMultipleRoundPos(const std::vector<CoordinateInt>& cells, std::vector<CoordinateInt>& out,
                             bool checkFence) const;
    bool checkItemFenceExist(int column, int row, const CoordinateInt& side) const;
    ItemFence* getItemFence(int column, int row, const CoordinateInt& side) const;
    bool isUnderCurtain(int column, int row) const;
    bool isMatchValidAtColumnRow(int column, int row) const { return !isUnderCurtain(column, row); }
    bool isCellInPlay(int column, int row) const { // inside the match zone and not under a curtain
        return isMatchZoneColumnRow(column, row, true) && isMatchValidAtColumnRow(column, row);
    }

    // Locks.
    void increaseGlobalDropLock() { globalDropLock.increase(); }
    void decreaseGlobalDropLock() { globalDropLock.decrease(); }
    bool isGlobalDropLocked() const { return globalDropLock.isLocked(); }
    void increaseGlobalSwapLock() { globalSwapLock.increase(); }
    void decreaseGlobalSwapLock() { globalSwapLock.decrease(); }
    bool isGlobalSwapLocked() const { return globalSwapLock.isLocked(); }
    void increaseStateAtColumnRow(int column, int row, ChessBoardStateEnum kind, int n);
    void decreaseStateAtColumnRow(int column, int row, ChessBoardStateEnum kind, int n);
    bool getExistStateAtColumnRow(int column, int row, ChessBoardStateEnum kind) const;

    // The board's random stream, one for the program: BoardRandom.cpp
    static int Random();
    static int RandomInt(int a, int b); // a to b, both included; always one step of the stream
    static void setChessBoardSeed(uint64_t seed);
    static void setFixedSeed(bool fixed);
    static bool getFixedSeed();
    PiecesType randomGetPiecesType(bool useWeights) const;
    int randomGetLevelWithConfig(const std::vector<std::pair<int, int>>& levels) const;
    MissionTypeEnum randomGetMissionCollectType() const;

    // How pieces travel: MoveLines.cpp
    CoordinateInt getMoveDirection(int column, int row) const;
    bool isStartPosInMoveLine(int column, int row) const;
    bool isEndPosInMoveLine(int column, int row) const;
    bool findTargetColumnRow(int column, int row, int& outColumn, int& outRow) const;
    void findSourceColumnRow(int column, int row, std::vector<CoordinateInt>& out) const;
    void findFinalPosList(std::vector<CoordinateInt>& out) const;
    void findMoveLine(int column, int row, std::vector<Line>& lines) const;
    void findSourceMoveLine(int column, int row, std::vector<Line>& out) const;
    void setTansmitTagOnTile();
    void clearStartEndTagInMatchTile();
    void setTotalMoveLine();

    // Limits, missions and move counters: LevelProgress.cpp
    void initGameStart();
    void consumeStep();
    void decreaseRemainTime(float dt);
    bool checkLimitOver() const;
    bool checkMissionComplete() const;
    bool checkMissionPossible() const;
    int getCollectMissionTotalNeedNum() const;
    int getCollectMissionCollectedNum() const;
    int getCollectMissionCurrentNum() const;
    static PiecesType getPiecesTypeOfCollectMissionType(MissionTypeEnum type);
    static MissionTypeEnum getCollectMissionTypeOfPiecesType(PiecesType kind);

    // Why the level can't be played, for the log; empty while it can.
    std::string levelFault;

    // The level's settings.
    static int S_TotalColor;
    std::vector<PresetEffect> presetEffectCells;       // these get a random colour and the effect
    std::vector<std::pair<int, int>> randomEffectList; // (PiecesEffectType, count)
    std::vector<CoordinateInt> emptyStartCells;
    std::vector<CoordinateInt> presetPiecesCells;
    std::vector<std::vector<int>> colorWeights; // [from this move on, a weight for each normal kind]
    std::map<int, int> missionTargets;          // MissionTypeEnum: how many
    std::map<int, int> collectExpect;           // n-th collectable: the move by which it should be there
    std::map<int, int> collectOnBoard;          // MissionTypeEnum 7 and 8: collectables on the board
    std::vector<std::pair<int, int>> magicboxPriority;                     // (element, priority)
    std::map<int, std::deque<std::pair<int, PiecesEffectType>>> fixedDrop; // by creator cell
    std::vector<std::pair<int, int>> randomBearConfig; // n-th: (count, turn mode) of size n
    std::vector<CoordinateInt> randomBearCells;
    std::vector<CoordinateInt> collectionCreatorCells;
    std::vector<RandomElement> giftRandomElements;
    std::vector<std::pair<int, int>> fishFixedTargets; // (cell of the fish, cell that it flies to)
    std::array<bool, PiecesTypeCount> enabledColors{};
    std::map<MyElement, ElementDropControlData> elementDropControl;
    std::vector<CoordinateInt> focusPoints;
    std::vector<std::vector<RandomElement>> multiRandomElements; // one list a focus point
    // For the skills of the board, of which the game has none.
    int skillStartCollectedPieces = 0;
    std::vector<CoordinateInt> skillFixedPos;

    // What fish aim at when no mission applies.
    static constexpr std::array fishOtherTargetOrder{
        EleSnowCake,  EleVine,        EleLollipop,    EleCoin,      EleWalnut,    EleChocolate,
        EleWhiteChoc, EleFly,         EleColourStone, EleJellyCake, EleJellyBomb, EleIceBrick,
        EleHoney,     EleBlackSorbel, EleHardStone,   EleMushroom,  EleIceBox};

    // The running game.
    std::vector<BlockBase*> transmitCopies; // owned: what a portal shows of a passing piece
    std::map<int, int> missionCollected;    // MissionTypeEnum: how many so far
    std::vector<PiecesRef> giftPieces;      // matched gift boxes, to be opened
    std::vector<RecordScore> scoreRecords;
    std::vector<RecordMission> missionRecords;
    std::map<StatisticTypeEnum, int> statistics;
    std::array<bool, PiecesTypeCount> colorAimedFlags{}; // a colour effect aims at this colour
    std::vector<CoordinateInt> finalPositions;
    std::vector<Line> totalMoveLines; // from the cell where pieces stop up to the one that nothing feeds
    int currentFocusIndex = 0;

    BOARD_FIELD(bool, HavePiecesObstacleMatched, false)
    BOARD_FIELD(int, ChameleonStep, 0)
    BOARD_FIELD(int, ChameleonNum, 0)
    BOARD_FIELD(int, EggCreateNum, 4)
    BOARD_FIELD(int, MagicboxMatchNum, 0)
    BOARD_FIELD(bool, FenceMatchEnable, true)
    BOARD_FIELD(bool, FenceBreakMatch, true) // fences stop neighbour hits
    BOARD_FIELD(int, NeedCreateChameleonNum, 0)
    BOARD_FIELD(int, CollectMinNum, 1)
    BOARD_FIELD(bool, IsCollectMission, false)
    BOARD_FIELD(int, NeedCreateCollectNum, 0)
    BOARD_FIELD(bool, HadChocolateMatched, false)
    BOARD_FIELD(bool, HadMarshmallowMatched, false)
    BOARD_FIELD(int, CreateChocolateNum, 0)
    BOARD_FIELD(bool, HadWhiteChocMatched, false)
    BOARD_FIELD(int, CreateWhiteChocNum, 0)
    BOARD_FIELD(bool, NeedRemoveAllChocolate, false)
    BOARD_FIELD(int, CreateMarshmallowNum, 0)
    BOARD_FIELD(bool, NeedRemoveAllMarshmallow, false)
    BOARD_FIELD(int, ExistJamNum, 0)
    BOARD_FIELD(bool, ExistFenceThisRound, false)
    BOARD_FIELD(bool, SkillStrikedThisRound, false)
    BOARD_FIELD(bool, DoubleAmountFish, false)
    BOARD_FIELD(int, TimeLimit, 0)
    BOARD_FIELD(int, StepLimit, 0)
    BOARD_FIELD(int, OneStarScore, 0)
    BOARD_FIELD(int, TwoStarScore, 0)
    BOARD_FIELD(int, ThreeStarScore, 0)
    BOARD_FIELD(int, CurrentScore, 0)
    BOARD_FIELD(MissionLimitTypeEnum, MissionLimitType, MissionLimitNone)
    BOARD_FIELD(MissionTypeEnum, MissionMaxPriority, MissionNone)
    BOARD_FIELD(int, MoveStep, 0)
    BOARD_FIELD(int, RemainStepCompleteMission, 0)
    BOARD_FIELD(int, RemainStep, 0)
    BOARD_FIELD(float, RemainTime, 0)
    BOARD_FIELD(MatchVec2, CenterPos, {})
    BOARD_FIELD(bool, CoinLevel, false)

private:
    friend class BoardCheck;

    // ElementFactory.cpp
    void placeItem(ItemBase* item, int column, int row);
    void placeBlock(ItemMultiLink* block, int column, int row, int level);

    // BoardGeometry.cpp
    template <size_t count>
    void addNeighbours(const std::array<CoordinateInt, count>& directions, const CoordinateInt& cell,
                       std::vector<CoordinateInt>& out, bool checkFence) const;

    size_t codeOf(int column, int row) const { return static_cast<size_t>(column * TotalNumRows + row); }
    // BoardContents.cpp
    static size_t recordIndex(MyElement element);
    void clearElementRecords();
    void coverByCurtain(const BlockBase* curtain, bool cover);
    void clearSettings();

    // Every grid holds its cells column by column.
    std::vector<Pieces*> pieces;
    std::vector<std::unique_ptr<MatchTile>> tiles;
    std::vector<std::unique_ptr<MatchItem>> items;
    std::vector<std::array<LockCount, 2>> cellStates;    // by ChessBoardStateEnum
    std::vector<int> curtains;                           // how many lie over the cell
    std::vector<std::vector<BlockBase*>> elementRecords; // by recordIndex

    LockCount globalDropLock;
    LockCount globalSwapLock;
};
