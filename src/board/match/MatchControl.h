/*
 * Declares the controller that turns input into matches and carries their effects over many
 * frames. Input is kept in waiting lists and booster cells until update handles it; chains and
 * effects then hit pieces and items, and whatever needs time goes into effectDelayList, which owns
 * it until it is over. Specials and effect rounds noted during a frame are worked off later in the
 * same frame. The groups of methods share these lists, so their order in update is part of the
 * design. The level calls initData before the first frame, prepareIntoNextTurn between turns and
 * deleteData at the end.
 */
#pragma once

#include "board/config/MissionTypes.h"
#include "board/effects/MatchEffectDelay.h"
#include "board/match/MatchInfo.h"
#include "board/model/Cells.h"
#include "level/BaseControl.h"

#include <array>
#include <memory>
#include <utility>
#include <vector>

class EliminateChainRoundControl;
class EliminateEffectRoundControl;
class FishControl;
class ItemCatNest;
class ItemRocketShell;
class MatchDataPool;

using MatchChainList = std::vector<std::unique_ptr<MatchChain>>;

// What an effect does at each cell that it strikes, besides the hit itself; as bits.
enum StrikeOptionEnum : unsigned {
    // Each option is a bit of its own, so they combine with |: StrikeFalling | StrikeLock is 1 | 4
    // = 5, and & finds each one again. The combined value is a plain number, which is why the
    // strike methods take unsigned. A further option would need the next free bit, 16.
    StrikeFalling = 1,   // falling pieces are hit, too
    StrikeHighlight = 2, // the view lights the cell up
    StrikeLock = 4,      // nothing falls in until unlockCells
    StrikeFences = 8,    // the fences around the cell are hit, too
};

// Turns swaps, taps and boosters into matches, specials, combinations and hits, frame by frame. One
// class, since every rule can set off every other; each group below has a source file of its own.
class MatchControl : public BaseControl {
public:
    // The frame and the turn: match/MatchControl.cpp
    explicit MatchControl(MatchDataPool* pool);
    // Has to be defined in the source file: the unique_ptr members point to classes that are only
    // declared here, and destroying them needs the full types. The same holds for the constructor.
    ~MatchControl() override;
    static MatchControl* getInstance(); // of the running level, or null

    void initData() override;
    void deleteData() override;
    void update(float dt) override;
    bool handleComplete() override;
    // Resets what is counted or remembered per turn, both here and in the pool. Effects still
    // running and queued pieces are left alone.
    void prepareIntoNextTurn();
    FishControl* getFishControl() const { return fishControl.get(); }

    // Tags last until the end of the current update. The cell must be on the board, because its
    // code is used as an index without a check.
    void setCBMatchTag(int column, int row, CBMatchTagEnum tag);
    bool getCBMatchTagExist(int column, int row, CBMatchTagEnum tag) const;
    void clearCurrentCBMatchState();

    // BOARD_FIELD supplies the get and set calls used in the source, such as getIntoFinalMatching.
    // While this flag is set, every update looks for further specials and queues them.
    BOARD_FIELD(bool, IntoFinalMatching, false) // the specials left on the board fire one by one
    BOARD_FIELD(int, MatchBonus, 0)             // chains resolved in this turn
    BOARD_FIELD(float, AutoMatchTimeGap, 0)     // seconds until the next automatic match

    bool piecesIntoAutoMatch(Pieces* piece);
    // Fills the waiting list that startMatchCouldAutoMatchPieces then moves into the queue; called
    // alone, it starts no match.
    void checkCouldAutoMatchPiecesIntoWait();
    // Returns false when the waiting list is empty. With resetGap the first piece need not wait
    // for the rest of the running pause.
    bool startMatchCouldAutoMatchPieces(bool resetGap);
    bool checkNeedIntoShowTime();

    // What matches on the board: match/MatchDetection.cpp
    bool piecesCouldMatchByNormal(const Pieces* piece, bool allowDropping) const;
    // The caller owns the returned chains, and they are destroyed with the list, so no pointer to
    // one may be kept longer than that.
    MatchChainList detectHorizontalMatches() const;
    MatchChainList detectVerticalMatches() const;
    MatchChainList detectSquareMatches() const;
    static bool combineChain(MatchChain* a, MatchChain* b);
    static bool checkSamePiecesWithChain(const MatchChain* a, const MatchChain* b);
    MatchChainList checkEnableMatchChain() const;
    // The last question that handleComplete asks: a board at rest is not finished while this is
    // true.
    bool isExistCouldMatchs() const;
    bool hasChainAtColumnRow(int column, int row) const;
    bool isCouldIntoChain(int column, int row, PiecesType type) const;
    bool hasSquareAtColumnRow(int column, int row, SquareCornerTypeEnum corner) const;

    // Chains, specials and the start of every match: match/MatchResolution.cpp
    void handleNormalMatches();
    // The list itself is constant here, but the chains it points to are not, so a chain can be
    // changed while it is being processed. Ownership stays with the caller.
    void processMatchChains(const MatchChainList& chains);
    // Automatic matches come through here as well, with MatchWayAuto and the match type that the
    // piece names for being struck; they ignore the result.
    ItemBase* tryMakePiecesMatch(Pieces* piece,
                                 const MatchInfoDef& info); // the item that took the hit, or null
    void piecesIntoMatchStart(Pieces* piece, const MatchInfoDef& info);
    void itemIntoMatchStart(ItemBase* item, const MatchInfoDef& info);
    ItemBase* tryMatchFlyAtColumnRow(int column, int row, const MatchInfoDef& info);
    void setPiecesCombieFirst(Pieces* piece);
    void resetCombieFirst();
    void increaseCombineStatistic(PiecesEffectType effect, int count);
    static bool isTreatPiecesNoneWithMatch(const Pieces* piece);

    // Possible swaps, the first board, the shuffle: match/BoardSetup.cpp
    void detectPossibleSwaps();
    // Hands out the live list and not a copy. Entries must not be held across a change of the
    // list, and deleteData empties it.
    const std::vector<MatchSwap>& getAllSwapEnableData() const { return swapEnableData; }
    // Reads the stored list and searches nothing, so the answer is only as fresh as the last time
    // the list was filled.
    bool isExistCouldSwaps() const { return !swapEnableData.empty(); }
    MatchSwap* randomSwapOnce();
    bool initPieces(); // false when the level has no board that could start
    // Takes the list of created pieces by reference, so the caller's own vector receives what is
    // added.
    bool randomInitialChessBoard(std::vector<Pieces*>& created);
    bool shuffle(std::vector<Pieces*>& moved);
    std::vector<Pieces*> randomAddPiecesEffect(std::vector<std::pair<int, int>>& effects,
                                               const std::vector<CoordinateInt>* excluded);
    bool isCouldAddPiecesEffect(int column, int row) const;

    // Chameleons: match/Chameleon.cpp
    bool picesChameleon();
    void piecesChameleonType_1(std::vector<Pieces*>& changed);
    void piecesChameleonType_2(std::vector<Pieces*>& changed);

    // Running effects and how they strike a cell: effects/EffectList.cpp
    void increaseDelayMatch(std::unique_ptr<MatchEffectDelay> effect);
    // Builds an effect of the given class and hands it to the controller, which owns it from then
    // on. The returned pointer is for setting the effect up and must not be deleted; it dangles
    // once the effect is destroyed. Effect has to derive from MatchEffectDelay, or the handover
    // does not compile.
    template <class Effect, class... Args>
    Effect* startEffect(Args&&... args) {
        auto effect = std::make_unique<Effect>(std::forward<Args>(args)...);
        // Taken before the move, because the unique_ptr is null afterwards.
        Effect* running = effect.get();
        increaseDelayMatch(std::move(effect));
        return running;
    }
    BlockBase* fixedPosHappenEffectMatch(MatchInfoDef& info, int column, int row, bool force);

    // Jam: effects/Jam.cpp
    void tryCreateJamAtColumnRow(int column, int row, bool check);
    void tryCreateJamWithPos(const std::vector<CoordinateInt>& cells);
    bool handleNormalMatchCreateJam(const std::vector<CoordinateInt>& cells);
    void handleEffectMatchCreateJam(int column, int row, MatchInfoDef* info, bool lollipopPasses);
    void handleHorVerMatchStart(int column, int row, LineMatchDelay* line);

    // Lines, bombs and single hits: effects/LineEffects.cpp, effects/BombEffects.cpp
    HorizontalMatchDelay* effectHorizontalPiecesMatch(int column, int row, EffectSwapEnum swapType,
                                                      MatchWayEnum way);
    VerticalMatchDelay* effectVerticalPiecesMatch(int column, int row, EffectSwapEnum swapType,
                                                  MatchWayEnum way);
    BombMatchDelay* effectBombPiecesMatch(int column, int row);

    // The colour effect: effects/ColorEffect.cpp
    bool isPiecesCouldAimedByColorEffect(const Pieces* piece) const;
    PiecesType getColorAimPiecesType(bool skipMissionColors, bool skipBalloon);
    ColorMatchDelay* effectColorPiecesMatch(Pieces* colorPieces, PiecesType color);

    // Two specials swapped, specials tapped: effects/SwapCombinations.cpp
    void increaseEffectSwapWaitMatch(std::unique_ptr<MatchSwap> swap);
    // Only borrows the swap, whereas increaseEffectSwapWaitMatch takes it over and leaves the
    // caller's unique_ptr empty.
    void effectPiecesSwapToMatch(MatchSwap* swap);
    void piecesIntoMatchOfSwapEffect(Pieces* piece, MatchTypeEnum type, EffectSwapEnum kind);
    void swap_effectHorWithVerMatch(Pieces* first, Pieces* second, Pieces* moved);
    void swap_effectBombWithHorVerMatch(Pieces* bomb, Pieces* line, Pieces* moved);
    void swap_effectBombWithBombMatch(Pieces* first, Pieces* second);
    bool isPiecesCouldDoubleClickMatch(const Pieces* piece) const;
    bool tryClickEffectPiecesMatch(Pieces* piece);
    void increaseEffectDoubleClickWaitMatch(Pieces* piece);

    // Colour pieces swapped: effects/ColorCombinations.cpp
    void swap_effectColorWithNormalMatch(Pieces* colorPieces, Pieces* plainPieces, PiecesType color);
    void swap_effectColorWithEffectMatch(Pieces* colorPieces, Pieces* special, PiecesType color);
    void swap_effectColorWithEffectColorMatch(Pieces* first, Pieces* second);

    // Fish: effects/FishStrikes.cpp
    void effectFishPiecesMatch(PiecesType color, int column, int row, ObjectId piecesID);
    FishRoundMatchDelay* fishRoundMatch(int column, int row, FishMixType mix);
    // Works on the caller's own flights, so whatever is written into them, such as a target, is
    // visible there after the call.
    FishMatchDelay* strikeFishFly(std::vector<FishFlyInfo>& flights, const FishRoundMatchDelay* round);
    void swap_effectFishWithHorVerMatch(Pieces* fish, Pieces* line, Pieces* moved);
    void swap_effectFishWithFishMatch(Pieces* first, Pieces* second, Pieces* moved);
    void swap_effectFishWithBombMatch(Pieces* fish, Pieces* bomb, Pieces* moved);

    // Boosters: effects/Boosters.cpp
    bool checkHammerEnableAtColumnRow(int column, int row) const;
    bool checkCrossMatchEnableAtColumnRow(int column, int row) const;
    bool checkBombPropEnableAtColumnRow(int column, int row) const;
    void useHammerMatchAtColumnRow(int column, int row);
    void useCrossMatchAtColumnRow(int column, int row);
    void useBombPropAtColumnRow(int column, int row);
    void useRandomMatchProp();
    BombPropMatchDelay* effectBombPropMatch(int column, int row);

    // Obstacles that burst: effects/ObstacleBursts.cpp, effects/JellyBursts.cpp
    void processBalloonBombInMatchChains(const MatchChainList& chains);
    BalloonMatchDelay* createBalloonBombMatch(Pieces* balloon, float delay);
    // Asked before a magic stone, magic box or rocket shell strikes: false once they have set each other off
    // so often in one turn that they would never end.
    bool takeObstacleStrike();
    void checkMagicStoneShowMagic(ItemMagicStone* stone);
    void eleStrikeMatch_MagicBox(const std::vector<std::pair<CoordinateInt, int64_t>>& targets);
    void eleStrikeMatch_RocketShell(ItemRocketShell* shell);
    void increaseWaitBearBottomIceMatchPos(const CoordinateInt& cell);

private:
    // match/MatchControl.cpp
    void updateWaitMatchPieces(float dt);
    // Counterpart of piecesIntoAutoMatch: it clears the tag and takes the piece out of the queue,
    // so the piece could be queued again. For a piece that is not queued it does nothing.
    void removeFromAutoMatch(Pieces* piece);

    // match/BoardSetup.cpp
    bool isSwapPossible(const CoordinateInt& cell, const CoordinateInt& step);
    bool isMatchedAfterSwap(const CoordinateInt& cell, const CoordinateInt& neighbour,
                            const CoordinateInt& step) const;
    void addStartEffects();
    bool drawKindWithoutRun(Pieces* piece);
    void placeFirstCollectables();

    // match/MatchResolution.cpp
    void resolveChain(MatchChain* chain);
    void hitChain(const MatchChain& chain, std::vector<ItemBase*>& items,
                  std::vector<CreateRoundMatch>& rounds);
    void noteItemMatched(ItemBase* item);
    void scareCat(ItemCatNest* nest);
    // First step of update, so matches already running move on before this frame's input starts
    // new ones.
    void updateElementMatchState(float dt);
    void updatePiecesMatchState(Pieces* piece, float dt);
    void updateItemMatchState(ItemBase* item, float dt);
    void updatePiecesCombineState(float dt);
    // Comes after chains and effects in update, so a special that either of them records is dealt
    // with in the same frame.
    void handleEffectPiecesMatchRecord();
    void fireEffect(Pieces* piece);

    // effects/EffectList.cpp
    void updateEffectDelayMatch(float dt);
    void handleEffect(MatchEffectDelay* effect, float dt);
    // The info is passed by reference, so anything a strike writes into it stays there for the
    // caller and for the next cell struck with it. The options are the bits of StrikeOptionEnum.
    BlockBase* strikeCell(const CoordinateInt& cell, MatchInfoDef& info, unsigned options);
    void strikeCells(const std::vector<CoordinateInt>& cells, MatchInfoDef& info, unsigned options);
    void strikeFencesAround(const CoordinateInt& cell, const MatchInfoDef& info);
    // Each lock needs its unlock: an effect that ends without releasing its cells would leave them
    // closed to falling pieces.
    void lockCell(const CoordinateInt& cell);
    void unlockCell(const CoordinateInt& cell);
    void unlockCells(const std::vector<CoordinateInt>& cells);

    // effects/Jam.cpp
    ItemBase* layJam(int column, int row);
    bool isJamStopped(int column, int row, bool lollipopPasses) const;

    // effects/LineEffects.cpp, effects/BombEffects.cpp
    struct LineAxis;
    // The two pointers to members let the caller name the fields of Message that hold the ids, so
    // one template serves different messages. Its body is not in this header, so it can be used
    // only in the source file that defines it.
    template <class Line, class Message>
    Line* startLine(int column, int row, float delay, EffectSwapEnum swapType, MatchWayEnum way,
                    ObjectId Message::* firstId, ObjectId Message::* secondId);
    void readyLine(LineMatchDelay* line, EffectSwapEnum swapType, MatchWayEnum way);
    // The axis carries what differs between a row and a column, so both directions can share the
    // same steps.
    void advanceLine(LineMatchDelay* line, const LineAxis& axis, float dt);
    void spreadLine(LineMatchDelay* line, const LineAxis& axis);
    void spreadHalf(LineMatchDelay* line, const LineAxis& axis, bool isFirst);
    void releaseLine(LineMatchDelay* line, bool atOnce);
    void handleHorizontalDelayMatch(HorizontalMatchDelay* effect, float dt);
    void handleVerticalDelayMatch(VerticalMatchDelay* effect, float dt);
    std::vector<CoordinateInt> cellsInPattern(const CoordinateInt& center, const std::vector<int>& offsets,
                                              const CoordinateInt& spared) const;
    void advanceArea(AreaMatchDelay* area, float holdTime, float dt);
    void handleBombDelayMatch(BombMatchDelay* effect, float dt);
    void handleSingleDelayMatch(SingleMatchDelay* effect, float dt);

    // effects/ColorEffect.cpp
    static void reserveForColorEffect(Pieces* piece);
    // Undoes reserveForColorEffect; a piece that was reserved but is not matched in the end has to
    // come through here.
    static void releaseFromColorEffect(Pieces* piece);
    void markNextAim(ColorMatchDelay* effect);
    void matchAims(ColorMatchDelay* effect);
    void handleColorDelayMatch(ColorMatchDelay* effect, float dt);

    // effects/SwapCombinations.cpp
    bool openCombination(EffectSwapEnum kind, Pieces* first, Pieces* second);
    bool rewardCombination(EffectSwapEnum kind, Pieces* first, Pieces* second);
    void fireSwappedSpecial(const MatchSwap& swap);
    void startLinesOfBomb(const BombWithLineMatchDelay* lines, const CoordinateInt& side);
    // The flag is shared: update passes the same one through all six input handlers, from the
    // swaps to the random booster. A handler may set it to true but must never set it to false, or
    // it would hide that an earlier one has fired.
    void handleEffectSwapMatches(bool& active);
    void handleEffectDoubleClickMatches(bool& active);
    void handleLineWithLineDelayMatch(LineWithLineMatchDelay* effect, float dt);
    void handleBombWithLineDelayMatch(BombWithLineMatchDelay* effect, float dt);
    void handleBombWithBombDelayMatch(BombWithBombMatchDelay* effect, float dt);

    // effects/ColorCombinations.cpp
    std::vector<Pieces*> findAimsOfCombination(const Pieces* colorPieces, Pieces* special,
                                               PiecesType color) const;
    bool handOutNextAim(ColorWithNormalEffectDelay* effect, Pieces* piece);
    bool strikeRingPart(const std::vector<CoordinateInt>& cells, MatchInfoDef& info, MyElement spared);
    void handleColorWithNormalEffectDelayMatch(ColorWithNormalEffectDelay* effect, float dt);
    void handleColorWithColorDelayMatch(ColorWithColorMatchDelay* effect, float dt);

    // effects/FishStrikes.cpp
    void strikeFencesOfFishRound(FishRoundMatchDelay* round);
    template <class Record, class Message>
    void startFishCombination(EffectSwapEnum kind, Pieces* fish, Pieces* partner, const Pieces* moved);
    // The flights come by value, so this method can change its list without touching the caller's,
    // unlike strikeFishFly.
    template <class Message>
    void fireFishCombination(FishSwapMatchDelay* swap, EffectSwapEnum kind, FishMixType burst,
                             std::vector<FishFlyInfo> flights);
    void handleFishDelayMatch(FishMatchDelay* effect, float dt);
    void handleFishRoundDelayMatch(FishRoundMatchDelay* effect, float dt);
    void handleFishWithLineDelayMatch(FishWithLineMatchDelay* effect, float dt);
    void handleFishWithFishDelayMatch(FishWithFishMatchDelay* effect, float dt);
    void handleFishWithBombDelayMatch(FishWithBombMatchDelay* effect, float dt);

    // effects/Boosters.cpp
    void handleHammerMatch(bool& active);
    void handleCrossMatch(bool& active);
    void handleBombPropMatch(bool& active);
    void handleRandomPropMatch(bool& active);
    void handleBombPropDelayMatch(BombPropMatchDelay* effect, float dt);
    void handleRandomMatchPropDelayMatch(RandomPropMatchDelay* effect, float dt);

    // effects/ObstacleBursts.cpp, effects/JellyBursts.cpp
    void handleBalloonMatchDelayMatch(BalloonMatchDelay* effect, float dt);
    void handleMagicStoneBombDelayMatch(MagicStoneMatchDelay* effect, float dt);
    void growJellyBurst(JellyBurstMatchDelay* burst, MyElement spared, float dt);
    void handleJellyCakeBombDelayMatch(JellyCakeBombMatchDelay* effect, float dt);
    void handleJellyBombBombDelayMatch(JellyBombBombMatchDelay* effect, float dt);
    void handleWaitBearBottomIceMatch();

    // Owns the running effects. The turn cannot complete while one is left, so an effect that
    // never ends would block the game.
    std::vector<std::unique_ptr<MatchEffectDelay>> effectDelayList;
    // Queue of the automatic matches. References to pieces that have left the board turn null and
    // are dropped before the next one is chosen.
    std::vector<PiecesRef> autoMatchPiecesList; // their Tag is 1
    // Candidates only: they carry no tag yet and are rebuilt by each scan.
    std::vector<PiecesRef> autoMatchWaitList;
    std::unique_ptr<FishControl> fishControl;
    std::unique_ptr<EliminateChainRoundControl> chainRoundControl;
    std::unique_ptr<EliminateEffectRoundControl> effectRoundControl;
    std::vector<MatchSwap> swapEnableData;
    // Has one entry for each cell of the whole board, but only the match zone is wiped after a
    // frame.
    std::vector<uint32_t> cbMatchTags; // by cell code
    std::vector<std::unique_ptr<MatchSwap>> effectSwapWaitList;
    std::vector<PiecesRef> doubleClickWaitList;
    // NoCell, (-1, -1), marks the lack of a cell here and in the two fields below; initData puts
    // all three back to it.
    CoordinateInt hammerPos = NoCell;
    CoordinateInt crossPos = NoCell;
    CoordinateInt bombPropPos = NoCell;
    std::vector<CoordinateInt> randomPropTargetList;
    // Goes back to true with each new turn; update clears it as soon as a swap, tap or booster
    // fires.
    bool firstMatchWave = true;                     // no frame has followed the turn's first chain yet
    std::vector<PiecesRef> effectPiecesMatchRecord; // specials matched in this frame, to fire at its end
    std::vector<EffectRoundRecord> effectRoundRecordList;
    std::array<int, PiecesTypeCount> colorAimCount{};
    // Holds ids and not pointers, so an entry can still be compared after its piece is gone.
    std::vector<ObjectId> combineFirstPiecesIDs;
    // As long as a cell waits here, handleComplete returns false.
    std::vector<CoordinateInt> waitBearBottomIcePosList;
    // One count shared by magic stones, magic boxes and rocket shells; prepareIntoNextTurn puts it
    // back to 0, which gives the next turn its full allowance.
    int obstacleStrikes = 0; // in this turn
};
