#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

class BaseControl;
class BearBottomIceControl;
class BearInHoneyControl;
class BlackSorbelControl;
class CatControl;
class ChocolateControl;
class CollectPiecesControl;
class CollectionCreatorControl;
class EggControl;
class ItemBase;
class ItemBlackSorbel;
class ItemControl;
class ItemCurtainControl;
class ItemFenceControl;
class ItemTransBoard;
class JellyBombControl;
class JellyCakeControl;
class LampControl;
class LevelDataLoader;
class MailBoxControl;
class MarshmallowControl;
class MatchChain;
class MatchControl;
class MatchDataPool;
class MatchItem;
class MatchShockControl;
class MatchSwap;
class MissionControl;
class MushroomControl;
class OverSizeChessboardControl;
class Pieces;
class PiecesOperateControl;
class ScoreControl;
class StepClearControl;
class TaskControl;
class TileControl;
struct CoordinateInt;
struct MatchVec2;

enum class GameState {
    Idle = 0,          // no level running, or the level has ended
    PlayerTurn = 1,    // the player may swap, tap and use boosters
    Running = 2,       // every control works each frame until all are idle
    Delay = 3,         // a timed pause with a stored next state
    AllComplete = 4,   // the pause before the end-of-level bonus
    ClearingSteps = 5, // moves left over turn into special pieces, one a tick
    GameOver = 6,      // stars are counted and the result is announced
};

// One level from its text to game over: owns the board model and every control, runs the state
// machine one step a frame and answers the scene's questions. It waits for no view, so a level can
// be played by calling matchGameLoop alone.
class GameDirector {
public:
    static GameDirector* getInstance();
    // Deletes the driver with all it owns; the next getInstance builds a new one. Called from
    // inside matchGameLoop (a message may close the scene), it takes effect when that call ends.
    void exitGame();

    // Life of a level.
    void setChessBoardSeed(unsigned long long seed, bool fixed);
    // False when the level can't be played; getLoadError says why. A second load on the same driver
    // starts from new controls and a new board.
    bool loadLevelData(const std::string& text, MatchVec2 centre);
    const std::string& getLoadError() const { return loadError; }
    void resetStarScore(int one, int two, int three);
    void resetStepLimit(int moves);
    void gameStart();
    void matchGameLoop(float dt);
    void setMsgDispatchLimit(const std::vector<int>& ids);
    void loadElementTypeWithData(const std::string& text, std::map<int, int>& out);
    void loadMissionWithData(const std::string& text, std::map<int, int>& out);
    void createControlWithElement(int element);
    void createControlWithExistedElement();

    // State machine.
    GameState getGameMatchState() const { return state; }
    void setGameMatchState(GameState next);
    void intoDelayToNextState(GameState next, float seconds, std::function<void()> callback = {});
    bool consumeStep();
    void operatePiecesStrikeMatch(bool withoutMove);
    bool checkAllMissionComplete();
    bool checkMatchComplete();
    bool triggerAfterHandleComplete();
    void handleAfterMatchRunning();
    bool checkHandleElementFunction();
    bool checkHandleElementWhenCompleteMissionOrBeforeChangeFocus();
    bool checkExistCouldSwaps();
    bool tryChessBoardShuffle();
    bool checkCompleteMissionPossible();
    bool checkStepOrTimeUseUp();
    void completeCurrentTurn();
    void intoNextTurn();
    void intoMissionAllComplete();
    void intoShowTime();

    // Boosters, continues and bonus pieces. Boosters act in the player's turn only.
    void useShuffleItem();
    bool checkUseHammerEnable(int column, int row);
    void useHammerItem(int column, int row);
    bool checkUseCrossMatchEnable(int column, int row);
    void useCrossMatchItem(int column, int row);
    void useForceSwapItem(int column1, int row1, int column2, int row2);
    // Takes (effect, count) pairs and lowers them as pieces are changed; what found no piece stays.
    bool randomChangeToEffectPieces(std::vector<std::pair<int, int>>& effects,
                                    std::vector<CoordinateInt>* excluded);
    void increaseStep(int moves);
    void increaseStepToContinue(int moves);
    void increaseTimeToContinue(int seconds);
    bool checkHaveRebornCondition() const { return !noContinue; }
    void increaseAllCompleteTime(float seconds);

    // Swaps.
    bool isCurrrentSwapPiecesEnable();
    void trySwapPieces(int column1, int row1, int column2, int row2);
    bool isExistSwapEnablePieces(int column, int row);
    MatchSwap* randomSwapOnce();

    // What stands on the board. Cells outside it answer null or false.
    Pieces* piecesAtColumnRow(int column, int row);
    MatchItem* itemsAtColumnRow(int column, int row);
    bool tilesExistAtColumnRow(int column, int row);
    MatchVec2 pointForColumnRow(int column, int row);
    bool isValidColumnRow(const int& column, const int& row);
    Pieces* getPiecesWithID(unsigned long long id);
    ItemBase* getClickRespondItemAtColumnRow(int column, int row);
    void getTransBoardList(std::vector<const ItemTransBoard*>& out);
    std::vector<std::pair<ItemBlackSorbel*, ItemBlackSorbel*>> getTwinBlackSorbelList();

    // How the level stands.
    int getMissionLimitType(); // 1 moves, 2 time
    int getMoveStep();
    int getRemainStep();
    float getRemainTime();
    int getCurrentScore();
    int getOneStarScore();
    const std::map<int, int>& getMissionTarget();
    const std::map<int, int>& getMissionProgress();
    void addMissionTargetNum(int mission, int count);

    // Called by the match engine.
    void completeMatchCollectPiecesWithChain(MatchChain* chain);
    void completeMatchCollectPieces(Pieces* piece);
    void updatePiecesMoveComplete();

    // The controls. An element's control is null while the level has no such element.
    MatchDataPool* getMatchDataPool() const { return pool.get(); }
    MatchControl* getMatchControl() const { return matchControl; }
    MissionControl* getMissionControl() const { return missionControl; }
    ScoreControl* getScoreControl() const { return scoreControl.get(); }
    PiecesOperateControl* getPiecesOperateControl() const { return piecesOperateControl; }
    StepClearControl* getStepClearControl() const { return stepClearControl.get(); }
    TaskControl* getTaskControl() const { return taskControl; }
    TileControl* getTileControl() const { return tileControl; }
    MatchShockControl* getMatchShockControl() const { return matchShockControl; }
    ItemControl* getItemControl() const { return itemControl; }
    ItemFenceControl* getItemFenceControl() const { return itemFenceControl; }
    CollectPiecesControl* getCollectPiecesControl() const { return collectPiecesControl; }
    ItemCurtainControl* getItemCurtainControl() const { return itemCurtainControl; }
    BearBottomIceControl* getBearBottomIceControl() const { return bearBottomIceControl; }
    BearInHoneyControl* getBearInHoneyControl() const { return bearInHoneyControl; }
    BlackSorbelControl* getBlackSorbelControl() const { return blackSorbelControl; }
    CatControl* getCatControl() const { return catControl; }
    ChocolateControl* getChocolateControl() const { return chocolateControl; }
    CollectionCreatorControl* getCollectionCreatorControl() const { return collectionCreatorControl; }
    EggControl* getEggControl() const { return eggControl; }
    JellyBombControl* getJellyBombControl() const { return jellyBombControl; }
    JellyCakeControl* getJellyCakeControl() const { return jellyCakeControl; }
    LampControl* getLampControl() const { return lampControl; }
    MailBoxControl* getMailBoxControl() const { return mailBoxControl; }
    MarshmallowControl* getMarshmallowControl() const { return marshmallowControl; }
    MushroomControl* getMushroomControl() const { return mushroomControl; }
    OverSizeChessboardControl* getOverSizeChessboardControl() const { return overSizeChessboardControl; }

private:
    GameDirector();
    ~GameDirector();

    void buildControls();
    void destroyControls();
    template <class Control>
    Control* addControl();
    template <class Control>
    void addElementControl(Control*& member);

    void stepRunning(float dt);
    void stepDelay(float dt);
    void stepAllComplete(float dt);
    void stepClearing(float dt);
    void stepGameOver();
    void flushMessages();
    void resetTurnMarks();
    void loseForGood();

    GameState state = GameState::Idle;
    GameState nextState = GameState::Idle;
    std::function<void()> delayCallback;

    std::unique_ptr<MatchDataPool> pool;
    std::unique_ptr<LevelDataLoader> loader;
    std::unique_ptr<ScoreControl> scoreControl;
    std::unique_ptr<StepClearControl> stepClearControl;
    // In the order in which they are updated and asked; owns those that the pointers below name.
    std::vector<std::unique_ptr<BaseControl>> controls;

    MatchControl* matchControl = nullptr;
    MissionControl* missionControl = nullptr;
    PiecesOperateControl* piecesOperateControl = nullptr;
    TaskControl* taskControl = nullptr;
    TileControl* tileControl = nullptr;
    MatchShockControl* matchShockControl = nullptr;
    ItemControl* itemControl = nullptr;
    ItemFenceControl* itemFenceControl = nullptr;
    CollectPiecesControl* collectPiecesControl = nullptr;
    ItemCurtainControl* itemCurtainControl = nullptr;
    BearBottomIceControl* bearBottomIceControl = nullptr;
    BearInHoneyControl* bearInHoneyControl = nullptr;
    BlackSorbelControl* blackSorbelControl = nullptr;
    CatControl* catControl = nullptr;
    ChocolateControl* chocolateControl = nullptr;
    CollectionCreatorControl* collectionCreatorControl = nullptr;
    EggControl* eggControl = nullptr;
    JellyBombControl* jellyBombControl = nullptr;
    JellyCakeControl* jellyCakeControl = nullptr;
    LampControl* lampControl = nullptr;
    MailBoxControl* mailBoxControl = nullptr;
    MarshmallowControl* marshmallowControl = nullptr;
    MushroomControl* mushroomControl = nullptr;
    OverSizeChessboardControl* overSizeChessboardControl = nullptr;

    float stateTimer = 0;
    bool moveSpent = false;
    // Steps that act at most once a turn.
    bool transBoardDone = false;
    bool flyJumpDone = false;
    bool colorChangeDone = false;
    int bonusStep = 0;        // 0 before the end-of-level bonus, 1 specials set off, 2 moves turning
    bool allComplete = false; // once true, true for the level
    bool noContinue = false;  // the level could no longer be won, so no continue is offered
    bool levelLoaded = false;
    bool inLoop = false;
    bool exitPending = false;
    std::string loadError;
};
