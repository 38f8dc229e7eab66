/*
 * Plays a running level by real touches. A document is planted in the level's config before the
 * scene is entered; after that, turns alternate between awaitTurn, which waits for the board to
 * rest, and makeGoodSwap, which drags one swap. win and lose bend the counts on the board first
 * and then let playToEnd finish the level. The state lives in the game's singletons, so these
 * functions act on whichever level is on. A wait that runs out throws with a dump of the screen.
 */
#include "tests/rig/screens/level_play.h"
#include "apps/folders.h"

#include <stdexcept>

#include "base/files.h"
#include "board/model/MatchDataPool.h"
#include "boardview/BoardShow.h"
#include "gamedata/DataGame.h"
#include "level/GameDirector.h"
#include "level/PiecesOperateControl.h"

namespace rig::level {

namespace {

constexpr int kMostTurns = 500, kMostTriesOfTurn = 12;
constexpr int kOutOfReach = 1'000'000;

GameDirector& driver() {
    return *GameDirector::getInstance();
}

MatchDataPool& board() {
    return *driver().getMatchDataPool();
}

// The instance is tested first, so outside a level the answer is false instead of a call on null.
bool sceneIs(GameSceneStateEnum state) {
    return CSceneGame::getInstance() && CSceneGame::getInstance()->getGameSceneState() == state;
}

[[noreturn]] void fail(const std::string& what) {
    throw std::runtime_error(what + " On the screen:\n" + Game::dump());
}

// An empty text counts as a missing file, so that no level is entered with nothing in it.
std::string documentOf(const std::string& name) {
    std::string document = engine::Files::readText(inProject("resources/" + name + ".json"));
    if (document.empty()) throw std::runtime_error("There is no level file " + name);
    return document;
}

void changePiece(CoordinateInt cell, PiecesEffectType effect) {
    Pieces* piece = driver().piecesAtColumnRow(cell.column, cell.row);
    piece->changePiecesEffect(effect);
    // The sprite is told separately from the model. The kind is read again after the change,
    // because an effect can turn a piece colourless.
    boardview::spriteOf(piece)->updateDisplay(piece->getPiecesType(), effect, 1);
}

} // namespace

// --- Getting there ---

void enterDocument(Game& game, const std::string& document, int level, int seed) {
    // This is a reference into the shared config, which is why the change outlasts the level. The
    // old missions go and the parsed mark is taken back, so that nothing read from the former
    // document stands beside the new text.
    SStageConfig& config = *CDataGame::getInstance()->getStageConfig(level, StageType_Normal);
    config.levelData = document;
    config.seed = std::to_string(seed);
    config.missions.clear();
    config.parsed = false;
    game.toLevel(level);
}

void enterFile(Game& game, const std::string& name, int level, int seed) {
    enterDocument(game, documentOf("levels/" + name), level, seed);
}

void enterStage(Game& game, const std::string& name, int seed) {
    enterDocument(game, documentOf("stages/" + name), 30, seed);
}

// --- How it stands ---

bool isPlayersTurn() {
    return sceneIs(GameSceneState_Playing) && driver().getGameMatchState() == GameState::PlayerTurn &&
           driver().getPiecesOperateControl()->handleComplete();
}

bool isOver() {
    // An idle match in a scene that still plays counts as over too; otherwise awaitTurn would wait
    // there for a turn.
    return sceneIs(GameSceneState_GameOver) ||
           (sceneIs(GameSceneState_Playing) && driver().getGameMatchState() == GameState::Idle);
}

// --- Touches ---

Vec2 pointOf(CoordinateInt cell) {
    return CSceneGame::pointForColumnRow(cell.column, cell.row);
}

void tapCell(Game& game, CoordinateInt cell) {
    game.kit().tap(pointOf(cell));
}

void swipe(Game& game, CoordinateInt from, CoordinateInt to) {
    game.kit().drag(pointOf(from), pointOf(to), 2);
}

// --- Playing ---

bool awaitTurn(Game& game) {
    if (!game.runUntil([] { return isPlayersTurn() || isOver(); })) fail("The player's turn doesn't come.");
    return !isOver();
}

bool makeGoodSwap(Game& game) {
    auto move = isPlayersTurn() ? driver().randomSwapOnceAI() : std::nullopt;
    if (!move) return false;
    // The tutorial's two cells replace the move found, but a move must have been found first:
    // without one the function has already returned false.
    if (NeophytyGuidePosList.size() >= 2) move = {NeophytyGuidePosList[0], NeophytyGuidePosList[1]};
    swipe(game, move->first, move->second);
    // The swap counts as taken when the turn has ended by it. After a refused drag it is still the
    // player's turn, and the caller may try again.
    return CSceneGame::getInstance() && !isPlayersTurn();
}

void prolong() {
    board().setRemainStep(99);
    // The index creates the red target in a level that had none.
    board().missionTargets[MissionRed] += 999; // of an obstacle, so many would lose the level at once
}

void swapSpecials(Game& game, PiecesEffectType first, PiecesEffectType second) {
    // Two cells side by side in row 6; both must hold a piece when the turn comes.
    constexpr CoordinateInt from{3, 6}, to{4, 6};
    if (!awaitTurn(game)) fail("The level is over.");
    changePiece(from, first);
    changePiece(to, second);
    swipe(game, from, to);
}

bool playTurn(Game& game) {
    // Twelve tries with half a second after each refusal give whatever covers the board about six
    // seconds to go, besides the waits for the turn.
    for (int tries = 0; tries < kMostTriesOfTurn; ++tries) {
        if (!awaitTurn(game)) return false;
        if (makeGoodSwap(game)) return awaitTurn(game);
        game.run(0.5); // something covers the board: a flight of moves, or a text that the touch has ended
    }
    fail("The board takes no swap.");
}

bool playToEnd(Game& game) {
    for (int turn = 0; playTurn(game); ++turn)
        if (turn > kMostTurns) fail("The level doesn't end.");
    // The verdict comes from the missions, not from the scene, which looks the same after a win
    // and a loss here.
    return driver().checkAllMissionComplete();
}

void meetTargets(Game& game) {
    if (!awaitTurn(game)) return;
    // 20 moves become 3, 2 stay 2, and 0 becomes 1, so that a swap is still possible.
    board().setRemainStep(std::clamp(board().getRemainStep(), 1, 3)); // a short bonus
    // No swap is granted once the targets are met, so they are met while the swap is under way.
    for (int tries = 0; !makeGoodSwap(game) && tries < kMostTriesOfTurn; ++tries)
        game.run(0.5);
    board().missionCollected = board().missionTargets;
    // The score is only ever raised, so a better one that the level already has is kept.
    board().setCurrentScore(std::max(board().getCurrentScore(), board().getOneStarScore()));
    if (!game.runUntil([] { return driver().isWon(); }, 5)) fail("The targets count for nothing.");
}

void win(Game& game) {
    meetTargets(game);
    if (!playToEnd(game)) fail("The level was not won.");
}

void lose(Game& game) {
    if (awaitTurn(game)) {
        board().setRemainStep(1);
        // The smaller value is taken, so a remaining time of 0 stays 0.
        board().setRemainTime(std::min(board().getRemainTime(), 0.1f));
        // With no targets the score decides, so that is put out of reach; otherwise 100 more of
        // each target can't be had with one move.
        if (board().missionTargets.empty()) board().setOneStarScore(kOutOfReach);
        for (auto& [mission, count] : board().missionTargets)
            count += 100;
    }
    if (playToEnd(game)) fail("The level was not lost.");
}

} // namespace rig::level
