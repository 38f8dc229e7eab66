/*
 * Builds the belts from the director's list and animates one cell's move for each message.
 * Pictures slide through masked layers: a cell is opened in the moving layer's mask, and in the
 * mask for its own kind of arrow. For a move, handleTransboard works out a Way, sends the load
 * along it and runs the arrows, all within kStepTime, so that everything comes to rest together.
 * loadTransBoardShow has to run first, since it creates the layers that the moves use.
 */
#include "boardview/GIItemTransBoard.h"

#include <cmath>
#include <numbers>

#include "board/items/Furniture.h"
#include "boardview/GIItemIceBox.h"
#include "boardview/ItemShow.h"
#include "engine/clip.h"
#include "level/GameDirector.h"
#include "ui/nodes/CircleMoveTo.h"
#include "ui/nodes/ScreenScale.h"

using namespace boardview;
using namespace ui;
using engine::ClipNode;

namespace {

constexpr float kStepTime = 0.7f;
constexpr Name kStraightArrow = "new_qizi_transarrow1.png", kCornerArrow = "new_qizi_transarrow2.png";

bool isCorner(const ItemTransBoard* board) {
    return board->getCornerType() != CornerTypeNone;
}

// Of the pictures of a straight belt, which are painted running upwards.
float headingOf(const ItemTransBoard* board) {
    // Needs the direction types to be numbered clockwise in quarter turns from up: one past up
    // gives 90 degrees.
    return 90 * float(board->getDirection() - DirectionTypeUp);
}

Vec2 inCells(float columns, float rows) {
    return {columns * Cof_TileWidth, rows * Cof_TileHeight};
}

Vec2 stepOf(const ItemTransBoard* board) {
    const auto [columns, rows] = stepOfDirection(board->getDirection());
    return inCells(float(columns), float(rows));
}

// A corner is a quarter circle about a corner of its cell, from the middle of one edge to that of the next.
struct Corner {
    // The pivot is the corner of the cell that the arc bends around; the entry is the middle of
    // the edge where the belt comes in.
    Vec2 pivot, entry;
    float sweep;     // clockwise degrees of half the arc
    float baseAngle; // of an arrow in the middle of the arc

    // Turns the arm from pivot to entry clockwise by half the arc. For type 1 in a square cell of
    // width w, the arm (-w/2, 0) becomes about (-0.35w, 0.35w), which lies up and left of the
    // lower right pivot, inside the cell.
    Vec2 middle() const {
        const float radians = sweep * std::numbers::pi_v<float> / 180;
        const float cosine = std::cos(radians), sine = std::sin(radians);
        const Vec2 arm = entry - pivot;
        return pivot + Vec2{arm.x * cosine + arm.y * sine, arm.y * cosine - arm.x * sine};
    }
};

// Corner types 1 to 4 turn right, 5 to 8 turn left about the same four pivots.
Corner getTransBoardCornerRotate(const ItemTransBoard* board) {
    constexpr CoordinateInt kPivots[] = {DirectionDownRight, DirectionDownLeft, DirectionUpLeft,
                                         DirectionUpRight};
    // One entry for each type, while the pivots repeat after four. Type 6 has index 5: it comes in
    // from below and turns left about the lower left corner.
    constexpr CoordinateInt kEntries[] = {DirectionDown,  DirectionLeft, DirectionUp,   DirectionRight,
                                          DirectionRight, DirectionDown, DirectionLeft, DirectionUp};
    const auto towards = [board](CoordinateInt side) {
        return cellPoint(board) + inCells(float(side.column), float(side.row)) / 2;
    };
    const int index = board->getCornerType() - 1;
    const float sweep = index < 4 ? 45 : -45;
    // The board's direction is the one in which the belt leaves the bend, so the middle of the arc
    // lies one sweep before it. A right turn that leaves at 90 degrees has its arrow at 45 in the
    // middle and at 0 on entry.
    return {towards(kPivots[index % 4]), towards(kEntries[index]), sweep, headingOf(board) - sweep};
}

// Returns the group inside the clip node, not the clip node itself; maskOf finds the stencil
// through the group's parent.
Ui<Node> addMaskedLayer(int z) {
    return scene().boardLayer().add(make<ClipNode>(make<Node>()), z).group();
}

// Only for a layer made by addMaskedLayer: the cast relies on its parent being a ClipNode.
Ui<Node> maskOf(const Node* maskedLayer) {
    return static_cast<ClipNode*>(maskedLayer->parent())->stencil();
}

// Both ends of a jump glow alike; there are three colours.
void addJumpGlows(const ItemTransBoard* board, int number) {
    // Jump 0 loops pictures 1 to 3, jump 1 has 4 to 6, jump 2 has 7 to 9, and jump 3 starts again
    // at 1.
    const int first = 3 * (number % 3) + 1;
    const auto addGlow = [first](const ItemTransBoard* end, float side) {
        const Ui glow = loopingFrames({"effect_transboard_%d.png", first, first + 2, kFrame});
        scene().effectLayer().add(glow.at(cellPoint(end) + stepOf(end) * side).rotated(headingOf(end)).get(),
                                  13);
    };
    // Half a step forward is the edge where the load leaves; half a step back from the target is
    // the edge where it comes in.
    addGlow(board, 0.5f);
    if (const ItemTransBoard* target = board->getTargetTransBoard()) addGlow(target, -0.5f);
}

} // namespace

VIEW_MAKER(GIItemTransBoard)

void GIItemTransBoard::loadTransBoardShow() {
    std::vector<const ItemTransBoard*> boards;
    GameDirector::getInstance()->getTransBoardList(boards);
    if (boards.empty()) return;

    m_movingLayer = addMaskedLayer(5); // over the piece layer; the others lie under it
    m_beltLayer = scene().boardLayer().group().z(1);
    m_straightArrowLayer = addMaskedLayer(2);
    m_cornerArrowLayer = addMaskedLayer(2);
    int jumps = 0;
    for (const ItemTransBoard* board : boards) {
        addBelt(board);
        // Only boards that jump are counted, so the colours change from one jump to the next.
        if (board->getTransLongDistance()) addJumpGlows(board, jumps++);
    }
}

// The board's arrow is its node in the scene's registry.
void GIItemTransBoard::addBelt(const ItemTransBoard* board) const {
    const Vec2 at = cellPoint(board);
    // Adds the cell's shape to a mask; without it, whatever slides over this cell in that layer
    // would stay invisible.
    const auto openCell = [at](Node* layer) {
        maskOf(layer).picture("Tile_0.png").at(at).scale(TileScaleNumber);
    };
    openCell(m_movingLayer);
    Node* arrow = nullptr;
    if (isCorner(board)) {
        // Right and left bends about the same pivot share their pictures: types 2 and 6 are both
        // turned by 90 degrees.
        const float turn = 90 * float((board->getCornerType() - 1) % 4);
        const Corner corner = getTransBoardCornerRotate(board);
        maskOf(m_cornerArrowLayer).picture("new_qizi_transboard_marsk.png").at(at).rotated(turn);
        m_beltLayer.picture("new_qizi_transboard2.png").at(at).rotated(turn);
        arrow = m_cornerArrowLayer.picture(kCornerArrow).at(corner.middle()).rotated(corner.baseAngle);
    } else {
        openCell(m_straightArrowLayer);
        m_beltLayer.picture("new_qizi_transboard1.png").at(at).rotated(headingOf(board));
        arrow = m_straightArrowLayer.picture(kStraightArrow).at(at).rotated(headingOf(board));
    }
    scene().addSpriteToList(board->getObjUUID(), arrow);
}

void GIItemTransBoard::receiveMsg(int id, MsgBase* msg) {
    if (id == MsgTypeItemTransBoard) hadnleTransboardMsg(*static_cast<MsgItemTransBoard*>(msg));
}

// The show waits a frame, until the whole belt has moved.
void GIItemTransBoard::hadnleTransboardMsg(const MsgItemTransBoard& msg) {
    // The load is copied out of the message because it is used a frame later. For the same reason
    // both boards are tested again before the move is shown.
    Load load(msg.items.begin(), msg.items.end());
    load.emplace_back(msg.pieces);
    const BlockRef<ItemTransBoard> source = msg.board, destination = msg.partner;
    play(this, {0.01, [this, source, destination, load] {
                    if (source && destination) handleTransboard(source, destination, load);
                }});
}

void GIItemTransBoard::handleTransboard(const ItemTransBoard* source, const ItemTransBoard* destination,
                                        const Load& load) const {
    const Vec2 from = cellPoint(source), to = cellPoint(destination);
    // Neighbouring cells are one tile apart, so a distance above 1.2 tiles can only be a jump.
    const bool jump = std::hypot(to.x - from.x, to.y - from.y) > 1.2f * Cof_TileHeight;
    // With a jump from column 2 to column 7 on belts that run right, the exit is column 3 and the
    // entry column 6. Without a jump the load simply starts from its own cell.
    const Way way{from, from + stepOf(source), jump ? to - stepOf(destination) : from, to, jump};

    for (const BlockBase* block : load) {
        Node* node = nodeOf(block);
        if (!node) continue;
        ride(node, way);
        // The skin is not a child of the box, so it needs the same ride of its own.
        if (Node* skin = GIItemIceBox::skinOf(node)) ride(skin, way);
        if (jump) sendCopyOut(block, way);
    }

    // A straight arrow runs one cell on and is then set back to its own, which makes the belt seem
    // to run without end.
    if (Node* arrow = nodeOf(source); arrow && isCorner(source))
        turnCornerArrow(source, arrow, to);
    else if (arrow)
        play(arrow, {moveTo(kStepTime, way.exit), place(from)});
    // The corner's own arrow shows only over corner cells, so a straight one has to come in on the
    // next cell. If that cell is a corner too, the mask hides it.
    if (isCorner(source)) sendArrowIn(destination, way);
    // After a jump the source's arrow runs out at the exit, and another has to appear at the far
    // end.
    if (jump) sendArrowIn(destination, way);
}

// The two layers share their origin.
void GIItemTransBoard::ride(Node* node, const Way& way) const {
    // The position is set before the change of layer, and the shared origin keeps it valid in
    // both. The node goes back to the piece layer only once it has arrived.
    node->setPosition(way.entry);
    moveToLayer(node, m_movingLayer);
    play(node, {moveTo(kStepTime, way.destination), [node] { moveToLayer(node, scene().pieceLayer()); }});
}

// A likeness slides out under the belt's end while the object itself comes in at the other one.
void GIItemTransBoard::sendCopyOut(const BlockBase* block, const Way& way) const {
    const Ui copy = addNodeFor(block, m_movingLayer);
    if (!copy) return;
    copy.at(way.source);
    // The likeness has to match the stone that the player was just looking at, so it takes over
    // the live node's rotation and, at level 1, the glow.
    if (block->getElementType() == EleMagicStone) {
        copy.rotated(nodeOf(block)->rotation());
        if (block->getItemLevel() == 1) addChargedGlow(copy);
    }
    // The skin has to go before the copy does: it is found through the copy and lives outside it,
    // so it would otherwise stay on the board.
    play(copy, {moveTo(kStepTime, way.exit), [copy] { GIItemIceBox::removeOtherSkin(copy); }, removeSelf()});
    if (GIItemIceBox::adjustSkinZOrder(copy)) GIItemIceBox::skinOf(copy)->run(moveTo(kStepTime, way.exit));
}

// The arrow leaves and is put back, where by then a second one has come round the bend and ends.
void GIItemTransBoard::turnCornerArrow(const ItemTransBoard* board, Node* arrow, Vec2 destination) const {
    const Corner corner = getTransBoardCornerRotate(board);
    const auto putBack = [arrow, corner] { Ui{arrow}.at(corner.middle()).rotated(corner.baseAngle); };
    // The arrow rests in the middle of the arc, so one sweep of 45 degrees brings it to the exit
    // edge in half the time; the other half takes it straight on.
    play(arrow, {CircleMoveTo::create(kStepTime / 2, corner.pivot, corner.sweep),
                 moveTo(kStepTime / 2, destination), putBack});

    const Vec2 outward = corner.entry - cellPoint(board);
    // Half the arrow's width outwards from the entry edge, so that the second arrow slides in
    // rather than appearing on the edge.
    const Vec2 lead = outward * (arrow->contentSize().width / 2 / std::hypot(outward.x, outward.y));
    const Ui next = m_cornerArrowLayer.picture(kCornerArrow);
    // 0.3 and 0.7 of the step make up the whole, and the sweep ends in the middle of the arc. The
    // second arrow is removed there just as the first is put back, so the exchange does not show.
    play(next.at(corner.entry + lead).rotated(corner.baseAngle - corner.sweep),
         {moveTo(0.3f * kStepTime, corner.entry),
          CircleMoveTo::create(0.7f * kStepTime, corner.pivot, corner.sweep), removeSelf()});
}

void GIItemTransBoard::sendArrowIn(const ItemTransBoard* destination, const Way& way) const {
    const Ui arrow =
        m_straightArrowLayer.picture(kStraightArrow).at(way.entry).rotated(headingOf(destination));
    play(arrow, {moveTo(kStepTime, way.destination), removeSelf()});
}
