/*
 * Builds the driver with its board model and controls, takes a level from text to a board ready to
 * play, and tears it all down again. build() makes the controls that don't depend on the level;
 * loadLevelData() renews them for a replay and has setUpLevel() parse the text, add the controls
 * of the level's elements and lay out the board. The loader and the controls share one pool, and a
 * fault noted there ends the load and keeps gameStart() from running the board. Star and move
 * resets belong between loadLevelData() and gameStart().
 */
#include "level/GameDirector.h"

#include "base/log.h"
#include "board/config/Tuning.h"
#include "board/match/MatchControl.h"
#include "board/match/RoundControls.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "board/refill/DropControl.h"
#include "level/LevelDataLoader.h"
#include "level/MissionControl.h"
#include "level/OverSizeChessboardControl.h"
#include "level/PiecesOperateControl.h"
#include "level/ScoreControl.h"
#include "level/StepClearControl.h"
#include "level/TileControl.h"
#include "level/elements/BearBottomIceControl.h"
#include "level/elements/BearInHoneyControl.h"
#include "level/elements/BlackSorbelControl.h"
#include "level/elements/CatControl.h"
#include "level/elements/ChocolateControl.h"
#include "level/elements/CollectPiecesControl.h"
#include "level/elements/CollectionCreatorControl.h"
#include "level/elements/EggControl.h"
#include "level/elements/GiftPiecesControl.h"
#include "level/elements/ItemControl.h"
#include "level/elements/ItemCurtainControl.h"
#include "level/elements/ItemFenceControl.h"
#include "level/elements/JellyBombControl.h"
#include "level/elements/JellyCakeControl.h"
#include "level/elements/LampControl.h"
#include "level/elements/MagicBoxControl.h"
#include "level/elements/MailBoxControl.h"
#include "level/elements/MarshmallowControl.h"
#include "level/elements/MushroomControl.h"
#include "level/elements/PoppingSorbelControl.h"
#include "level/elements/RocketShellControl.h"

#include <algorithm>

// The life of the driver: what it owns, how a level is loaded, how it ends. The turns are in
// GameDirectorTurns.cpp, boosters and continues in GameDirectorBoosters.cpp, questions in
// GameDirectorQueries.cpp.

namespace {

GameDirector* instance = nullptr;

} // namespace

GameDirector* GameDirector::getInstance() {
    if (!instance) {
        instance = new GameDirector;
        instance->build(); // controls may ask for the driver while they are made
    }
    return instance;
}

GameDirector::GameDirector() = default;

GameDirector::~GameDirector() = default;

// The pool comes first because the loader and each control are handed its raw pointer. Every
// member that names a control is set anew here, since destroy() leaves those outside m_elements
// pointing at deleted objects.
void GameDirector::build() {
    m_pool = std::make_unique<MatchDataPool>();
    m_loader = std::make_unique<LevelDataLoader>(m_pool.get());
    m_scoreControl = std::make_unique<CommonScoreControl>(m_pool.get());
    m_stepClearControl = std::make_unique<StepClearControl>(m_pool.get());

    // The order of these calls is the order in which the controls are later asked. Controls for a
    // level's elements are appended behind them.
    m_taskControl = addControl<TaskControl>();
    m_piecesOperateControl = addControl<PiecesOperateControl>();
    m_matchControl = addControl<MatchControl>();
    m_itemFenceControl = addControl<ItemFenceControl>();
    if (Cof_DropModel == 1)
        addControl<DropControl>();
    else
        addControl<DropControlV2>();
    m_itemControl = addControl<ItemControl>();
    addControl<TileControl>();
    m_collectPiecesControl = addControl<CollectPiecesControl>();
    addControl<GiftPiecesControl>();
    addControl<PoppingSorbelControl>();
    addControl<MagicBoxControl>();
    addControl<RocketShellControl>();
    m_missionControl = addControl<MissionControl>();
    m_matchShockControl = addControl<MatchShockControl>();
}

// The board goes first, so a control must not touch it when it is deleted.
void GameDirector::destroy() {
    m_pool.reset();
    m_loader.reset();
    m_stepClearControl.reset();
    m_scoreControl.reset();
    m_controls.clear();
    m_delayCallback = nullptr;
    // Without this, addElementControl() would take an old pointer for a living control and the
    // next level would go without it.
    m_elements = {};
    m_levelLoaded = false;
}

void GameDirector::exitGame() {
    MsgDispatch::getInstance()->clearMsgDispatchLimit();
    // Deleting now would pull the controls from under the frame that is calling them, so only a
    // mark is left for the loop.
    if (m_inLoop) {
        m_exitPending = true;
        return;
    }
    destroy();
    // Cleared after destroy(), so a control that asks for the driver while it is deleted gets this
    // one and doesn't start a new one. Nothing may touch a member after the delete.
    instance = nullptr;
    delete this;
}

template <class Control>
Control* GameDirector::addControl() {
    auto control = std::make_unique<Control>(m_pool.get());
    // The raw pointer stays good when the list grows: that moves the unique_ptrs, not the controls
    // they own.
    Control* added = control.get();
    m_controls.push_back(std::move(control));
    return added;
}

template <class Control>
void GameDirector::addElementControl(Control*& member) {
    // Elements that share a control meet here: with both EleChocolate and EleWhiteChoc on a level,
    // the second call finds the member set and adds nothing.
    if (!member) member = addControl<Control>();
}

// Only makes the control and doesn't call its initData(); setUpLevel() does that afterwards for
// the whole list. An element without a case here gets no control of its own.
void GameDirector::createControlWithElement(MyElement element) {
    switch (element) {
    case EleChocolate:
    case EleWhiteChoc:
        return addElementControl(m_elements.chocolate);
    case EleEgg:
        return addElementControl(m_elements.egg);
    case EleBearBottomIce:
        return addElementControl(m_elements.bearBottomIce);
    case EleJellyCake:
        return addElementControl(m_elements.jellyCake);
    case EleMarshmallowLump:
    case EleMarshmallowNet:
        return addElementControl(m_elements.marshmallow);
    case EleHoney:
    case EleBearInHoney:
        return addElementControl(m_elements.bearInHoney);
    case EleBlackSorbel:
        return addElementControl(m_elements.blackSorbel);
    case EleLamp:
        return addElementControl(m_elements.lamp);
    case EleMushroom:
        return addElementControl(m_elements.mushroom);
    case EleJellyBomb:
        return addElementControl(m_elements.jellyBomb);
    case EleCatNest:
    case EleCat:
        return addElementControl(m_elements.cat);
    case EleMailBox:
        return addElementControl(m_elements.mailBox);
    case EleCollectionCreator:
        return addElementControl(m_elements.collectionCreator);
    case EleCurtain:
        return addElementControl(m_elements.curtain);
    default:
        return;
    }
}

// The order is that of the control list, and so of the updates.
void GameDirector::createControlWithExistedElement() {
    // Reads what the loader has recorded in the pool, so the level text must be parsed before this
    // runs.
    const auto isHeld = [&](MyElement element) { return m_pool->checkElementExistInRecord(element); };
    // What only a gift brings needs its control as well.
    const auto isPossible = [&](MyElement element) {
        return isHeld(element) || m_pool->getCreateElementPossibleInGiftPieces(element);
    };
    const auto comesAtRandom = [&](MyElement element) {
        for (const auto& window : m_pool->multiRandomElements)
            for (const auto& entry : window)
                if (entry.element == element) return true;
        return false;
    };
    const auto createFor = [&](MyElement element, bool needed) {
        if (needed) createControlWithElement(element);
    };

    createFor(EleJellyBomb, isHeld(EleJellyBomb));
    createFor(EleJellyCake, isHeld(EleJellyCake));
    // Bears may all be placed by the control itself.
    createFor(EleBearBottomIce, isHeld(EleBearBottomIce) || !m_pool->randomBearConfig.empty() ||
                                    comesAtRandom(EleBearBottomIce));
    // Machines alone make chocolate too.
    createFor(EleChocolate,
              isPossible(EleChocolate) || isPossible(EleWhiteChoc) || isPossible(EleChocMachine));
    createFor(EleMushroom, isPossible(EleMushroom));
    createFor(EleLamp, isPossible(EleLamp));
    createFor(EleMarshmallowLump, isPossible(EleMarshmallowLump));
    createFor(EleBlackSorbel, isPossible(EleBlackSorbel));
    createFor(EleEgg, isPossible(EleEgg));
    createFor(EleHoney, isPossible(EleHoney) || isPossible(EleBearInHoney));
    createFor(EleCatNest, isPossible(EleCatNest));
    createFor(EleMailBox, isPossible(EleMailBox));
    createFor(EleCurtain, isHeld(EleCurtain));
    createFor(EleCollectionCreator, isHeld(EleCollectionCreator));
    // The window control hangs on the level's focus points, not on an element, so it has no case
    // in createControlWithElement().
    if (!m_pool->focusPoints.empty()) addElementControl(m_elements.window);
}

void GameDirector::setChessBoardSeed(unsigned long long seed, bool fixed) {
    // Both setters are static and don't go through m_pool, so the seed can be set before a load
    // that replaces the pool.
    MatchDataPool::setChessBoardSeed(seed);
    MatchDataPool::setFixedSeed(fixed);
}

bool GameDirector::loadLevelData(const std::string& text, MatchVec2 centre) {
    // A reload deletes all controls, and one of them may be in the middle of its update.
    if (m_inLoop) {
        engine::logLine("a level can't be loaded from inside its own frame");
        return false;
    }
    setGameMatchState(GameState::Idle);
    if (m_levelLoaded) { // a replay: nothing of the last play may be left
        destroy();
        build();
    }
    // Set before the level is known to be playable, so that the load after a failed one also
    // starts from a new pool and new controls.
    m_levelLoaded = true;
    const bool playable = setUpLevel(text, centre);
    if (!playable) engine::logLine("level: %s", getLoadError().c_str());
    return playable;
}

bool GameDirector::setUpLevel(const std::string& text, MatchVec2 centre) {
    MatchUUIDCreator::getInstance()->clearUUID();
    m_pool->setCenterPos(centre);
    m_loader->loadLevelFromDataString(text);
    // A text that can't be read ends here, before any element control is made from half a level.
    if (!getLoadError().empty()) return false;

    createControlWithExistedElement();
    // Runs once all controls exist, so one may look up another in its initData(). None may be
    // added during these loops: growing the list would invalidate the iteration.
    for (const auto& control : m_controls)
        control->initData();
    m_pool->initGameStart();
    for (const auto& control : m_controls)
        control->readyBeforeInitChessBoard();
    // A fault noted earlier says more than this general one and is kept. The check below also
    // catches a fault noted while initPieces() returned true.
    if (!m_matchControl->initPieces() && m_pool->levelFault.empty())
        m_pool->levelFault = "no board can be laid out";
    if (!getLoadError().empty()) return false;
    m_itemControl->setItemsBeforeStart();
    for (const auto& control : m_controls)
        control->readyAfterInitChessBoard();

    resetTurnMarks();
    m_bonusStep = 0;
    m_allComplete = m_winTold = false;
    m_noContinue = false;
    return true;
}

// The reference leads into the pool and dies with it: copy the text to keep it past the next load
// or exitGame().
const std::string& GameDirector::getLoadError() const {
    return m_pool->levelFault;
}

// Call it after loadLevelData(): the scores live in the pool, which a replay replaces.
void GameDirector::resetStarScore(int one, int two, int three) {
    m_pool->setOneStarScore(one);
    m_pool->setTwoStarScore(two);
    m_pool->setThreeStarScore(three);
}

// Sets the limit and what is left together, so it belongs before play. With 20, a level without a
// limit type becomes one of 20 moves; a timed level stays timed, and 0 leaves the type as it is.
void GameDirector::resetStepLimit(int moves) {
    m_pool->setStepLimit(moves);
    m_pool->setRemainStep(moves);
    // A document may leave its limit to the scene.
    if (moves > 0 && m_pool->getMissionLimitType() == MissionLimitNone)
        m_pool->setMissionLimitType(MissionLimitSteps);
}

void GameDirector::gameStart() {
    // Starts in Running, not in the player's turn, so the controls settle the new board first.
    // After a failed load the state stays Idle.
    if (m_levelLoaded && getLoadError().empty()) setGameMatchState(GameState::Running);
}

// The limit sits in the dispatcher, not in this driver, so it outlasts a replay; exitGame() lifts
// it.
void GameDirector::setMsgDispatchLimit(const std::vector<MsgDispatchType>& ids) {
    MsgDispatch::getInstance()->setMsgDispatchLimit(ids);
}

void GameDirector::loadElementTypeWithData(const std::string& text, std::map<int, int>& out) {
    // Uses the loader that build() has made, so no level has to be loaded first.
    m_loader->loadElementTypeWithData(text, out);
}

void GameDirector::loadMissionWithData(const std::string& text, std::map<int, int>& out) {
    m_loader->loadMissionWithData(text, out);
}
