#pragma once

#include <map>

#include "board/messages/MsgDispatch.h"
#include "level/screens/scene/LevelGlobals.h"
#include "ui/Kit.h"
#include "ui/nodes/LayerOrderCtrl.h"

class BlockBase;
class GIItemBase;
class ItemBase;
class PiecesSprite;
class UIGameLayer;
enum GITypeEnum : int;
enum StatisticTypeEnum : int;

enum GameSceneStateEnum : int {
    GameSceneState_NotStarted, // the scene draws, the driver stands still
    GameSceneState_Playing,
    GameSceneState_Paused,
    GameSceneState_GameOver, // also while a continue is offered
};

// The boosters of the bar. All but the shuffle wait for their target on the board.
enum UseItemEnum : int { UseItem_None, UseItem_ForceSwap, UseItem_Hammer, UseItem_Shuffle, UseItem_Cross };

// How a continue was paid.
enum RebornType : int { RebornType_Gold = 1, RebornType_GiftBag, RebornType_Video, RebornType_Pass };

// An explosion of a row, a column or a bomb, to be played now or later.
struct ShowEffectDelay {
    enum Kind : int { Row = 1, Column, Bomb };

    bool played = false;
    int effectKind = 0;
    bool playSound = false;
    float delayTime = 0;
    Vec2 position; // on the board layer
};

inline UIGameLayer* uiGameLayer = nullptr; // the HUD of the level that is shown

// The screen on which a level is played. It loads the level into the driver and steps it, holds the layers
// and nodes that the board views animate, turns touches into swaps, and leads to the screens of the level's
// end. A replay keeps the scene and builds driver, layers, HUD and views anew.
class CSceneGame : public engine::Layer, public MsgDispatchDelegate, public LayerOrderBase {
public:
    static constexpr int kPopupZ = 4; // of popups and end screens, which are this layer's children

    // --- Life and frame (CSceneGame.cpp) ---

    static engine::Scene* createScene();
    static CSceneGame* getInstance(); // null outside a level
    CSceneGame();
    ~CSceneGame() override;

    bool init() override;
    void onEnter() override;
    void onExit() override;
    void update(float dt) override;

    void gameStart(float delay);
    void replayGame();
    void delayTimeHandle(ui::Call callback, float delay); // outlives a replay, but not the scene
    static int levelIdForStatistics(); // the map of a daily challenge, else the level; 0: none are kept
    static void recordBoosterUse(const std::string& key, int stock);

    GameSceneStateEnum getGameSceneState() const { return m_GameSceneState; }
    void setGameSceneState(GameSceneStateEnum state) { m_GameSceneState = state; }
    bool getGameLayerShakeEnable() const { return m_ShakeEnable; }
    void setGameLayerShakeEnable(bool on) { m_ShakeEnable = on; }
    UseItemEnum getUseItemType() const { return m_UseItemType; }
    void setUseItemType(UseItemEnum type) { m_UseItemType = type; }

    void playInstantGame(int level, float delay); // the board slides out, and that of another level in
    static void loadTestSeedMove();
    void gameReborn(float) {}

    // --- The display (SceneDisplay.cpp). Its layers share the scene's origin, except in a shake. ---

    ui::Ui<Node> boardLayer() const { return m_BoardLayer; } // holds the tiles and the next four
    ui::Ui<Node> pieceLayer() const { return m_PieceLayer; }
    ui::Ui<Node> clippedLayer() const { return m_ClippedLayer; } // in the piece layer; shows over tiles only
    ui::Ui<Node> scoreLayer() const { return m_OverLayer; }
    ui::Ui<Node> effectLayer() const { return m_EffectLayer; }
    ui::Ui<Node> topLayer() const { return m_TopLayer; } // over the HUD: shouts, flights to the targets
    GIItemBase* getView(GITypeEnum key) const;           // null when there is none

    void hideGameDisplay();
    static Vec2 pointForColumnRow(int column, int row);
    static Vec2 getChessboardCenterPos();

    // The node of each board object. The registry holds a reference of its own.
    void addSpriteToList(ObjectId id, Node* node);
    Node* getSpriteByID(ObjectId id) const;
    void removeSpriteFromList(Node* node);
    void refreshSpriteToList(ObjectId id, Node* node); // only for an id that is registered
    void nodeRemoveWithDelay(Node* node, float delay); // from the registry and from its parent
    const std::map<ObjectId, Ptr<Node>>& spriteMap() const { return m_SpriteMap; }

    void addRelyOnSpriteToList(Node* node, ObjectId id); // it goes when that object has no node any more
    void removeRelyOnSpriteFromList(Node* node);

    // --- The nodes of board objects (SceneObjects.cpp); not yet placed, scaled, registered or added ---

    static std::string getItemPictureName(const ItemBase* item); // "" when it has none
    static Node* createItemSprite(const ItemBase* item);         // null when it has no look
    static Node* createNodeWithElement(const BlockBase* block);
    static int getItemDisplayOrder(const ItemBase* item);
    static float getItemDisplayScale(const ItemBase* item);

    // --- Touches, swaps and boosters (SceneTouches.cpp) ---

    static void getColumnRowFromPoint(Vec2 point, int& column, int& row); // a point of the piece layer
    void tryGameSwapPieces(int column1, int row1, int column2, int row2);

    void showBoxSelected(int column, int row);
    void removeBoxSelected();
    void removeBoxSelectedWithPiecesID(ObjectId id);
    bool isExistBoxSelected() const { return m_SelectedCell != NoCell; }

    void showUseItemLayer(UseItemEnum type, Vec2 buttonWorldPos);
    void removeUseItemLayer();
    void hideUseItemLayer();
    void setNoviceGuiding(bool on);
    void useHammerItem(int column, int row);
    void useCrossMatchItem(int column, int row);

    void closeTouch(); // of board and HUD, not of popups. These two nest; a replay opens all
    void openTouch();

    // --- Effects, shake and idle hint (SceneEffects.cpp) ---

    void addEffectDelayTime(const ShowEffectDelay& effect) { m_EffectDelays.push_back(effect); }
    void palyHorizontalEffect(ShowEffectDelay& effect);
    void palyVerticalEffect(ShowEffectDelay& effect);
    void palyBombEffect(ShowEffectDelay& effect);
    void showCombinePiecesAnimate(PiecesSprite* sprite);
    void showTileLight(int column, int row);
    void showPropUseFlash(PiecesSprite* sprite); // its picture changes under it; the sound is the caller's
    void playPropUseAnimate();
    void setGameLayerShake(float seconds);
    void clearTipSwapAnimate(bool immediate); // immediate: the sprites are left as they are
    void tryRemoveEncourageText();

    // --- The board's messages, and what is brought into the level (SceneTurns.cpp) ---

    void receiveMsg(int id, MsgBase* message) override;
    void hadleItemsBringIn();
    void skipWhenComplete() { m_SkipRequested = true; }
    static PiecesEffectType randomLineEffect(); // the line piece that comes with a bomb as "Goods_3"

    // --- Pause, continue and the end (SceneEnd.cpp) ---

    void gameIntoPause();
    void gameCanclePause();
    void handleBackPress() override;

    void showWinCelebrateLayer();
    void intoGameOverLayer();
    void showContinueLayer();
    void continueGameWithType(RebornType type);
    void showWinLayer();
    void showFailLayer(bool byPlayer);
    void showActSorbelTreatLayer();
    void showSectionInfoLayer();
    void showRateLayer();
    void targetCompleteStatistics(bool) {}
    static void jumpToStageLevelSelect();

private:
    using Effects = std::vector<std::pair<int, int>>; // (PiecesEffectType, count)
    static constexpr ObjectId kNoObject = ObjectId(-1);

    bool loadLevel(bool replay);
    void gameStartDataHandle();
    void playByItself();
    void waitForPlayer(float dt);
    static bool isCovered();
    bool clockRuns() const;
    void skipBonus();
    void stepDriver(float dt);

    void initBackground();
    void loadGameDisplay();
    void unloadGameDisplay();
    void addTiles();
    void addSpritesForPieces();
    void loadItemSpriteShow();
    void updateRelyOnDelete();

    void listenForBoardTouches();
    CoordinateInt cellUnder(const Touch* touch) const;
    bool onTouchBegan(const Touch* touch);
    void onTouchMoved(const Touch* touch);
    void onTouchEnded(const Touch* touch);
    void elementRespondClick(ItemBase*) {}
    void startUseItem(CoordinateInt target);

    void handleDelayShowEffect(float dt);
    void playLineEffect(ShowEffectDelay& effect, float degrees);
    void updateGameLayerShake(float dt);
    void showIdleHint();
    void handleTipSwapAnimate(ObjectId idA, ObjectId idB);

    void handleWhenGameStateToWaitSwap();
    void beginFirstTurn();
    void placeBroughtEffects(const std::vector<CoordinateInt>* cellsToAvoid = nullptr);
    void bringChosenBoosters();
    void bringGoods(const std::vector<std::pair<std::string, int>>& goods);
    void bringBombsAndLines(int count);
    static void handleStatistic(const std::map<StatisticTypeEnum, int>& statistics);

    void bringContinueBonus(const std::vector<std::pair<std::string, int>>& bonus);
    static void recordContinue(RebornType type);
    void recordLoss(bool quit) const;

    GameSceneStateEnum m_GameSceneState = GameSceneState_NotStarted;
    float m_PlayTime = 0; // seconds, pauses aside
    int m_StartSteps = 0; // with those of continues

    ui::Ui<ui::Sprite> m_Background;
    ui::Ui<Node> m_BoardLayer, m_TileLayer, m_PieceLayer, m_ClippedLayer, m_OverLayer, m_EffectLayer,
        m_TopLayer;
    std::map<GITypeEnum, GIItemBase*> m_ViewMap;
    std::map<ObjectId, Ptr<Node>> m_SpriteMap;
    std::vector<std::pair<Ptr<Node>, ObjectId>> m_RelyOnMap;

    CoordinateInt m_SelectedCell = NoCell, m_TouchStartCell = NoCell;
    ObjectId m_SelectedPieceId = kNoObject;
    ui::Ui<ui::Sprite> m_SelectBox;
    UseItemEnum m_UseItemType = UseItem_None;
    CoordinateInt m_UseItemCell = NoCell; // once the waiting hammer or cross has its target
    int m_SwallowCount = 0;

    std::vector<ShowEffectDelay> m_EffectDelays;
    std::vector<Ptr<PiecesSprite>> m_PropUseSprites;
    bool m_ShakeEnable = false;
    float m_ShakeTime = 0;
    float m_IdleTime = 0;
    std::array<ObjectId, 2> m_HintPieceIds{kNoObject, kNoObject};
    bool m_NoviceGuiding = false;

    int m_TurnCount = 0; // 0 before the first turn, 1 while a tutorial may go on, 2 when there is none
    bool m_ItemsBroughtIn = false;
    Effects m_BringInEffects; // that have found no place yet

    bool m_SkipRequested = false;
    int m_BonusSteps = 0, m_BonusScore = 0; // when the bonus phase began
};

// Scripted swaps for testers: column, row, column, row.
inline std::vector<std::array<int, 4>> testSeedMoveList;

int getQuotietyLevel(float share); // a grade from 1 to 5
