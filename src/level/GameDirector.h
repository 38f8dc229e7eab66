#pragma once

#include "board/model/BoardTypes.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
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
enum MissionLimitTypeEnum : int;
enum MissionTypeEnum : int;
enum MsgDispatchType : int;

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
    // starts from new controls and a new board. Not to be called from inside matchGameLoop.
    bool loadLevelData(const std::string& text, MatchVec2 centre);
    const std::string& getLoadError() const;
    void resetStarScore(int one, int two, int three);
    void resetStepLimit(int moves);
    void gameStart();
    void matchGameLoop(float dt, bool clockRuns = true); // the clock of a timed level
    void setMsgDispatchLimit(const std::vector<MsgDispatchType>& ids);
    void loadElementTypeWithData(const std::string& text, std::map<int, int>& out);
    void loadMissionWithData(const std::string& text, std::map<int, int>& out);
    void createControlWithElement(MyElement element);
    void createControlWithExistedElement();

    // State machine.
    GameState getGameMatchState() const { return m_state; }
    bool isAwaitingPlayer() const; // no swap is under way either
    void setGameMatchState(GameState next);
    void intoDelayToNextState(GameState next, float seconds, std::function<void()> callback = {});
    bool consumeStep();
    void operatePiecesStrikeMatch(bool withoutMove);
    bool checkAllMissionComplete();
    bool isWon() const { return m_allComplete; } // as the last check has found; the bonus may still run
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
                                    const std::vector<CoordinateInt>* excluded);
    static constexpr int kSecondsOfMove = 3; // what a move is worth on a timed level
    void increaseStep(int moves);
    void increaseStepToContinue(int moves);
    void increaseTimeToContinue(int seconds);
    bool checkHaveRebornCondition() const { return !m_noContinue; }
    void increaseAllCompleteTime(float seconds);

    // Swaps.
    bool isCurrrentSwapPiecesEnable();
    void trySwapPieces(int column1, int row1, int column2, int row2);
    bool isExistSwapEnablePieces(int column, int row);
    const MatchSwap* randomSwapOnce(); // for the idle hint; null when there is none
    // A good move for a level that plays itself: two cells to swap, or twice that of a special to tap.
    std::optional<std::pair<CoordinateInt, CoordinateInt>> randomSwapOnceAI();
    bool tryClickEffectPiecesMatch(int column, int row); // fires a special where it stands, for a move

    // What stands on the board. Cells outside it answer null or false.
    Pieces* piecesAtColumnRow(int column, int row);
    MatchItem* itemsAtColumnRow(int column, int row);
    bool tilesExistAtColumnRow(int column, int row);
    MatchVec2 pointForColumnRow(int column, int row);
    bool isValidColumnRow(const int& column, const int& row);
    Pieces* getPiecesWithID(ObjectId id);
    ItemBase* getClickRespondItemAtColumnRow(int column, int row);
    void getTransBoardList(std::vector<const ItemTransBoard*>& out);
    std::vector<std::pair<ItemBlackSorbel*, ItemBlackSorbel*>> getTwinBlackSorbelList();

    // How the level stands.
    MissionLimitTypeEnum getMissionLimitType();
    int getMoveStep();
    int getRemainStep();
    float getRemainTime();
    int getCurrentScore();
    int getOneStarScore();
    // By MissionTypeEnum.
    const std::map<int, int>& getMissionTarget();
    const std::map<int, int>& getMissionProgress();
    void addMissionTargetNum(MissionTypeEnum mission, int count);

    // Called by the match engine.
    void completeMatchCollectPiecesWithChain(MatchChain* chain);
    void completeMatchCollectPieces(Pieces* piece);
    void updatePiecesMoveComplete();

    // The controls. An element's control is null while the level has no such element.
    MatchDataPool* getMatchDataPool() const { return m_pool.get(); }
    MatchControl* getMatchControl() const { return m_matchControl; }
    MissionControl* getMissionControl() const { return m_missionControl; }
    ScoreControl* getScoreControl() const { return m_scoreControl.get(); }
    PiecesOperateControl* getPiecesOperateControl() const { return m_piecesOperateControl; }
    TaskControl* getTaskControl() const { return m_taskControl; }
    MatchShockControl* getMatchShockControl() const { return m_matchShockControl; }
    ItemControl* getItemControl() const { return m_itemControl; }
    ItemFenceControl* getItemFenceControl() const { return m_itemFenceControl; }
    BearInHoneyControl* getBearInHoneyControl() const { return m_elements.bearInHoney; }
    JellyBombControl* getJellyBombControl() const { return m_elements.jellyBomb; }
    JellyCakeControl* getJellyCakeControl() const { return m_elements.jellyCake; }
    MailBoxControl* getMailBoxControl() const { return m_elements.mailBox; }

private:
    GameDirector();
    ~GameDirector();

    void build();
    void destroy();
    template <class Control>
    Control* addControl();
    template <class Control>
    void addElementControl(Control*& member);
    bool setUpLevel(const std::string& text, MatchVec2 centre);
    bool isOnBoard(int column, int row) const;

    void stepPlayerTurn(float dt);
    void stepRunning(float dt);
    void stepDelay(float dt);
    void stepAllComplete(float dt);
    void stepClearing(float dt);
    void stepGameOver();
    int starsOfWin() const;
    void flushMessages();
    void tellWin();
    void resetTurnMarks();
    bool checkJellyTrigger();
    bool checkItemMoves();
    bool checkColorChange();

    GameState m_state = GameState::Idle;
    GameState m_nextState = GameState::Idle;
    std::function<void()> m_delayCallback;

    std::unique_ptr<MatchDataPool> m_pool;
    std::unique_ptr<LevelDataLoader> m_loader;
    std::unique_ptr<ScoreControl> m_scoreControl;
    std::unique_ptr<StepClearControl> m_stepClearControl;
    // In the order in which they are updated and asked; owns those that the pointers below name.
    std::vector<std::unique_ptr<BaseControl>> m_controls;

    MatchControl* m_matchControl = nullptr;
    MissionControl* m_missionControl = nullptr;
    PiecesOperateControl* m_piecesOperateControl = nullptr;
    TaskControl* m_taskControl = nullptr;
    MatchShockControl* m_matchShockControl = nullptr;
    ItemControl* m_itemControl = nullptr;
    ItemFenceControl* m_itemFenceControl = nullptr;
    CollectPiecesControl* m_collectPiecesControl = nullptr;
    // Null while the level has no such element.
    struct ElementControls {
        BearBottomIceControl* bearBottomIce = nullptr;
        BearInHoneyControl* bearInHoney = nullptr;
        BlackSorbelControl* blackSorbel = nullptr;
        CatControl* cat = nullptr;
        ChocolateControl* chocolate = nullptr;
        CollectionCreatorControl* collectionCreator = nullptr;
        ItemCurtainControl* curtain = nullptr;
        EggControl* egg = nullptr;
        JellyBombControl* jellyBomb = nullptr;
        JellyCakeControl* jellyCake = nullptr;
        LampControl* lamp = nullptr;
        MailBoxControl* mailBox = nullptr;
        MarshmallowControl* marshmallow = nullptr;
        MushroomControl* mushroom = nullptr;
        OverSizeChessboardControl* window = nullptr;
    };
    ElementControls m_elements;

    float m_stateTimer = 0;
    bool m_moveSpent = false;
    // Steps that act at most once a turn.
    bool m_transBoardDone = false;
    bool m_flyJumpDone = false;
    bool m_colorChangeDone = false;
    int m_bonusStep = 0;        // 0 before the end-of-level bonus, 1 specials set off, 2 moves turning
    bool m_allComplete = false; // once true, true for the level
    bool m_winTold = false;
    bool m_noContinue = false; // the level could no longer be won, so no continue is offered
    bool m_levelLoaded = false;
    bool m_inLoop = false;
    bool m_exitPending = false;
};
