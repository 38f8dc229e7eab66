// From fingers to requests to the driver: selection, swaps, and the boosters that need a cell.

#include "level/screens/scene/CSceneGame.h"

#include "board/model/MatchDataPool.h"
#include "boardview/BoardShow.h"
#include "level/GameDirector.h"
#include "level/screens/scene/UIGameLayer.h"
#include "level/screens/scene/UseItemsLayer.h"

using namespace ui;

namespace {

constexpr char kUseItemLayer[] = "useItemLayer";
constexpr int kSoundSelect = 1, kSoundStrike = 21;
constexpr int kSwapTutorial = 5;
constexpr CoordinateInt kSwapTutorialCells[] = {{2, 4}, {2, 5}};

constexpr FrameRun kHammerSwings{"zzz_icehammer01_%d.png", 1, 15, 1 / 30.f};
constexpr FrameRun kHammerFades{"zzz_icehammer01_%d.png", 16, 25, 1 / 30.f};

GameDirector& driver() {
    return *GameDirector::getInstance();
}

bool adjacent(CoordinateInt a, CoordinateInt b) {
    return MatchDataPool::checkTwoPosAdjacent(a, b);
}

bool isPair(const CoordinateInt* pair, CoordinateInt a, CoordinateInt b) {
    return (a == pair[0] && b == pair[1]) || (a == pair[1] && b == pair[0]);
}

// The two cells that the tutorial allows; null when it leaves the choice to the player.
const CoordinateInt* guidedPair() {
    // The pointer leads into the list's own storage, so it holds only until the list changes.
    return NeophytyGuidePosList.size() >= 2 ? NeophytyGuidePosList.data() : nullptr;
}

} // namespace

void CSceneGame::listenForBoardTouches() {
    auto* listener =
        engine::listenForTouches(this, true, [this](Touch* touch, Event*) { return onTouchBegan(touch); });
    listener->moved = [this](Touch* touch, Event*) { onTouchMoved(touch); };
    listener->ended = [this](Touch* touch, Event*) { onTouchEnded(touch); };
}

// Measures the point from the edge where cell 0 begins and divides by the tile. int() cuts towards
// zero, so 1 is taken off below that edge: with 9 columns 100 wide, an offset of -460 lies at -10
// from the edge and gives column -1, where the cut alone would give 0 and put the touch on the
// board. The result is not clamped; callers have to check it.
void CSceneGame::getColumnRowFromPoint(Vec2 point, int& column, int& row) {
    const auto cellAt = [](float fromCentre, float tile, int count) {
        const float fromEdge = fromCentre + tile * float(count) / 2;
        return int(fromEdge / tile) - (fromEdge < 0);
    };
    const Vec2 offset = point - getChessboardCenterPos();
    column = cellAt(offset.x, Cof_TileWidth, TotalNumColumns);
    row = cellAt(offset.y, Cof_TileHeight, TotalNumRows);
}

CoordinateInt CSceneGame::cellUnder(const Touch* touch) const {
    CoordinateInt cell = NoCell;
    if (m_PieceLayer) getColumnRowFromPoint(m_PieceLayer->toLocal(touch->point()), cell.column, cell.row);
    return cell;
}

bool CSceneGame::onTouchBegan(const Touch* touch) {
    m_TouchStartCell = NoCell;
    // With a hammer or cross waiting, the touch is only accepted here: m_TouchStartCell stays
    // NoCell, so a drag swaps nothing, and onTouchEnded strikes the cell where the finger lifts.
    if (m_UseItemType == UseItem_Hammer || m_UseItemType == UseItem_Cross) return true;
    if (!driver().isCurrrentSwapPiecesEnable()) return false;

    const CoordinateInt cell = cellUnder(touch);
    const auto [column, row] = cell;
    if (!driver().isValidColumnRow(column, row)) {
        // A touch off the board still goes through tryGameSwapPieces, which drops the selection
        // first and leaves the target to the driver unless a guide's pair rules it out.
        if (isExistBoxSelected()) tryGameSwapPieces(m_SelectedCell.column, m_SelectedCell.row, column, row);
        return false;
    }
    if (driver().isExistSwapEnablePieces(column, row)) {
        m_TouchStartCell = cell;
        // A neighbour of the selected cell must not take over the selection, or a swap by two taps
        // could not work: with (3,4) selected, a tap on (3,5) leaves the box on (3,4), and
        // onTouchEnded finds the two adjacent and swaps them.
        const bool keepsSelection =
            isExistBoxSelected() && (cell == m_SelectedCell || adjacent(cell, m_SelectedCell));
        if (!keepsSelection) showBoxSelected(column, row);
        return true;
    }
    ItemBase* item = driver().getClickRespondItemAtColumnRow(column, row);
    if (!item) return true;
    elementRespondClick(item);
    removeBoxSelected();
    return false;
}

void CSceneGame::onTouchMoved(const Touch* touch) {
    const CoordinateInt from = m_TouchStartCell, to = cellUnder(touch);
    if (from == NoCell || !adjacent(from, to)) return;
    // Cleared before the swap, so one drag asks for one swap at most. The swap also drops the
    // selection, which keeps onTouchEnded from asking again.
    m_TouchStartCell = NoCell;
    tryGameSwapPieces(from.column, from.row, to.column, to.row);
}

// Boosters strike on release. m_UseItemCell is set by startUseItem and cleared by
// removeUseItemLayer, so a second tap while the first strike is still playing does nothing.
void CSceneGame::onTouchEnded(const Touch* touch) {
    const auto [column, row] = cellUnder(touch);
    // Outside the player's turn the driver would ignore a booster, and it would be paid all the same.
    const bool mayStrike = m_UseItemCell == NoCell && driver().getGameMatchState() == GameState::PlayerTurn;
    if (m_UseItemType == UseItem_Hammer) {
        if (mayStrike && driver().checkUseHammerEnable(column, row)) useHammerItem(column, row);
    } else if (m_UseItemType == UseItem_Cross) {
        if (mayStrike && driver().checkUseCrossMatchEnable(column, row)) useCrossMatchItem(column, row);
    } else if (isExistBoxSelected() && adjacent({column, row}, m_SelectedCell)) {
        tryGameSwapPieces(m_SelectedCell.column, m_SelectedCell.row, column, row);
    }
}

void CSceneGame::tryGameSwapPieces(int column1, int row1, int column2, int row2) {
    const CoordinateInt from{column1, row1}, to{column2, row2};
    // The selection goes first, so a swap that is refused below leaves no box on the board.
    removeBoxSelected();
    if (guidedPair() && !isPair(guidedPair(), from, to)) return;
    // A forced swap leaves m_UseItemType set; receiveMsg clears it, through removeUseItemLayer,
    // once the board reports the swap.
    if (m_UseItemType != UseItem_ForceSwap) return driver().trySwapPieces(column1, row1, column2, row2);
    if (Play_GuideType == kSwapTutorial && !isPair(kSwapTutorialCells, from, to)) return;
    driver().useForceSwapItem(column1, row1, column2, row2);
}

// --- The selection ---

void CSceneGame::showBoxSelected(int column, int row) {
    constexpr float kBlink = 0.5333f;
    const CoordinateInt cell{column, row};
    if (const CoordinateInt* pair = guidedPair(); pair && cell != pair[0] && cell != pair[1]) return;

    playSound(kSoundSelect);
    if (!m_SelectBox) {
        m_SelectBox = m_PieceLayer.picture("new_qizi_current.png").z(34).named("selectBox");
        m_SelectBox->run(forever(steps({fadeOut(kBlink), fadeIn(kBlink)})));
    }
    m_SelectBox.at(pointForColumnRow(column, row)).shown(true);
    const Pieces* piece = driver().piecesAtColumnRow(column, row);
    m_SelectedCell = cell;
    // The piece's id is kept beside the cell so that removeBoxSelectedWithPiecesID can drop the
    // selection knowing only the piece.
    m_SelectedPieceId = piece ? piece->getObjUUID() : kNoObject;
}

void CSceneGame::removeBoxSelected() {
    m_SelectedCell = NoCell;
    m_SelectedPieceId = kNoObject;
    if (m_SelectBox) m_SelectBox.shown(false);
}

void CSceneGame::removeBoxSelectedWithPiecesID(ObjectId id) {
    if (id == m_SelectedPieceId) removeBoxSelected();
}

// --- Boosters ---

void CSceneGame::showUseItemLayer(UseItemEnum type, Vec2 buttonWorldPos) {
    if (type == UseItem_None) return;
    removeBoxSelected();
    // This also resets m_UseItemType, so the new type has to be set after it.
    removeUseItemLayer();
    m_UseItemType = type;
    auto* overlay = UseItemsLayer::create(type);
    overlay->setItemPos(buttonWorldPos);
    add(overlay, 3, kUseItemLayer);
}

void CSceneGame::removeUseItemLayer() {
    if (Node* overlay = child(kUseItemLayer)) overlay->leaveParent();
    m_UseItemType = UseItem_None;
    m_UseItemCell = NoCell;
}

// Only the picture goes: m_UseItemType stays set, so the booster still waits for its cell.
void CSceneGame::hideUseItemLayer() {
    if (Node* overlay = child(kUseItemLayer)) overlay->setVisible(false);
}

// A guide that ends before its booster has struck must not leave it waiting unseen.
void CSceneGame::setNoviceGuiding(bool on) {
    m_NoviceGuiding = on;
    if (Node* overlay = child(kUseItemLayer); overlay && !on) overlay->setVisible(true);
}

void CSceneGame::startUseItem(CoordinateInt target) {
    m_UseItemCell = target;
    if (auto* overlay = dynamic_cast<UseItemsLayer*>(child(kUseItemLayer))) overlay->startUseItem();
}

// startUseItem comes first and marks the cell as taken. The board and the HUD are told at once,
// but the overlay stays until the strike between the two frame runs, and only then can another
// booster be aimed.
void CSceneGame::useHammerItem(int column, int row) {
    startUseItem({column, row});
    driver().useHammerItem(column, row);
    uiGameLayer->useItemSuccess(UseItem_Hammer);

    const auto strike = [this] {
        playSound(kSoundStrike);
        removeUseItemLayer();
    };
    play(m_EffectLayer.add(make<Sprite>()).at(pointForColumnRow(column, row) + Vec2{75, 0}),
         {animateFrames(kHammerSwings), strike, animateFrames(kHammerFades), removeSelf()});
}

void CSceneGame::useCrossMatchItem(int column, int row) {
    startUseItem({column, row});
    driver().useCrossMatchItem(column, row);
    uiGameLayer->useItemSuccess(UseItem_Cross);

    const Vec2 centre = pointForColumnRow(column, row);
    // Runs 0.4 s into the animation; the skeleton stays for another 0.6 s and then removes itself.
    const auto strike = [this, centre] {
        playSound(kSoundStrike);
        removeUseItemLayer();
        for (const int kind : {ShowEffectDelay::Column, ShowEffectDelay::Row})
            addEffectDelayTime({.effectKind = kind, .playSound = true, .position = centre});
    };
    const auto cross = m_EffectLayer.skeleton("spine_level_start_p_cross", "level_start_p_cross_#0.atlas");
    perform(cross.at(centre), "breath");
    play(cross, {0.4, strike, 0.6, removeSelf()});
}

// --- Blocking all touches ---

void CSceneGame::closeTouch() {
    // Locks nest: after two calls of closeTouch the first openTouch brings the count from 2 to 1
    // and the touches stay blocked, and the second unlocks them. An openTouch at count 0 does
    // nothing, so each closeTouch needs its own openTouch.
    lockTouches(uiGameLayer);
    ++m_SwallowCount;
}

void CSceneGame::openTouch() {
    if (m_SwallowCount > 0 && --m_SwallowCount == 0) unlockTouches(uiGameLayer);
}
