#include "tests/rig/screens/level_play.h"

#include <cmath>
#include <set>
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

bool sceneIs(GameSceneStateEnum state) {
    return CSceneGame::getInstance() && CSceneGame::getInstance()->getGameSceneState() == state;
}

[[noreturn]] void fail(const std::string& what) {
    throw std::runtime_error(what + " On the screen:\n" + Game::dump());
}

bool hasOwnPlace(const ItemBase* item) {
    const ItemTypeEnum type = item->getItemType();
    return type == ItemTypeCollectionHole || type == ItemTypeBearBottomIce || type == ItemTypeTransmit;
}

std::string faultOf(const BlockBase* block, Node* node) {
    if (!node) return "has no node";
    if (!node->onStage() || !node->visible()) return "can't be seen";
    const auto* item = dynamic_cast<const ItemBase*>(block);
    const Vec2 off = node->position() - boardview::cellPoint(block);
    if (!(item && hasOwnPlace(item)) && std::hypot(off.x, off.y) > 1) return "is not on its cell";

    std::string picture;
    if (!item) {
        if (node->z() != PiecesSprite::kZ || std::abs(node->scaleY() - PiecesSprite::kScale) > 0.01f ||
            node->opacity() != 255)
            return "has not come to rest";
        picture =
            static_cast<PiecesSprite*>(CSceneGame::createNodeWithElement(block))->getPiecesPictureName();
    } else if (item->getItemType() != ItemTypeTransmit && item->getItemType() != ItemTypeChocMachine) {
        picture = CSceneGame::getItemPictureName(item);
    }
    const auto* sprite = dynamic_cast<const ui::Sprite*>(node);
    const std::string shown = sprite && sprite->frame() ? sprite->frame()->name() : picture;
    return picture.empty() || shown == picture ? "" : "shows " + shown + " for " + picture;
}

std::vector<const BlockBase*> blocksAt(int column, int row) {
    std::vector<const BlockBase*> blocks;
    if (const Pieces* piece = driver().piecesAtColumnRow(column, row)) blocks.push_back(piece);
    for (const ItemBase* item : driver().itemsAtColumnRow(column, row)->getWholeItems())
        if (item->getCell() == CoordinateInt{column, row} &&
            (boardview::nodeOf(item) || CSceneGame::createItemSprite(item)))
            blocks.push_back(item);
    return blocks;
}

} // namespace

// --- Getting there ---

void enterDocument(Game& game, const std::string& document, int level, int seed) {
    SStageConfig& config = *CDataGame::getInstance()->getStageConfig(level, StageType_Normal);
    config.levelData = document;
    config.seed = std::to_string(seed);
    config.missions.clear();
    config.parsed = false;
    game.toLevel(level);
}

void enterFile(Game& game, const std::string& name, int level, int seed) {
    const std::string document = engine::Files::readText(PROJECT_ROOT "/resources/levels/" + name + ".json");
    if (document.empty()) throw std::runtime_error("There is no level file " + name);
    enterDocument(game, document, level, seed);
}

// --- How it stands ---

bool isPlayersTurn() {
    return sceneIs(GameSceneState_Playing) && driver().getGameMatchState() == GameState::PlayerTurn &&
           driver().getPiecesOperateControl()->handleComplete();
}

bool isOver() {
    return sceneIs(GameSceneState_GameOver) ||
           (sceneIs(GameSceneState_Playing) && driver().getGameMatchState() == GameState::Idle);
}

std::string displayFaults() {
    std::string faults;
    std::set<ObjectId> living;
    for (int column = 0; column < TotalNumColumns; ++column)
        for (int row = 0; row < TotalNumRows; ++row)
            for (const BlockBase* block : blocksAt(column, row)) {
                living.insert(block->getObjUUID());
                if (const std::string fault = faultOf(block, boardview::nodeOf(block)); !fault.empty())
                    faults +=
                        ui::filled("element %d at %d,%d %s\n", block->getElementType(), column, row, fault);
            }

    std::set<const Node*> registered;
    for (const auto& [id, node] : boardview::scene().spriteMap()) {
        registered.insert(node.get());
        if (!living.contains(id)) faults += "registered for nothing: " + engine::TestKit::dump(*node);
    }
    boardview::scene().boardLayer()->inDrawingOrder([&](Node& node) {
        if (dynamic_cast<PiecesSprite*>(&node) && !registered.contains(&node))
            faults += "left over: " + engine::TestKit::dump(node);
    });
    return faults;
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
    if (NeophytyGuidePosList.size() >= 2) move = {NeophytyGuidePosList[0], NeophytyGuidePosList[1]};
    swipe(game, move->first, move->second);
    return CSceneGame::getInstance() && !isPlayersTurn();
}

bool playTurn(Game& game) {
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
    return driver().checkAllMissionComplete();
}

void win(Game& game) {
    if (awaitTurn(game)) {
        board().setRemainStep(std::clamp(board().getRemainStep(), 1, 3)); // a short bonus
        // No swap is granted once the targets are met, so they are met while the swap is under way.
        for (int tries = 0; !makeGoodSwap(game) && tries < kMostTriesOfTurn; ++tries)
            game.run(0.5);
        board().missionCollected = board().missionTargets;
        board().setCurrentScore(std::max(board().getCurrentScore(), board().getOneStarScore()));
    }
    if (!playToEnd(game)) fail("The level was not won.");
}

void lose(Game& game) {
    if (awaitTurn(game)) {
        board().setRemainStep(1);
        board().setRemainTime(std::min(board().getRemainTime(), 0.1f));
        if (board().missionTargets.empty()) board().setOneStarScore(kOutOfReach);
        for (auto& [mission, count] : board().missionTargets)
            count += 100;
    }
    if (playToEnd(game)) fail("The level was not lost.");
}

} // namespace rig::level
