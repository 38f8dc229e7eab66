/*
 * Compares the nodes on the board with the model behind them and returns a text that names the
 * faults. It walks the cells of GameDirector, looks up the node of each piece and item and holds
 * it against a fresh one built from the same object. Nodes accounted for go into m_explained, so
 * the walk has to come before checkNothingElse(), which reports what is left. The board must be at
 * rest, since a piece with a running action is a fault.
 */
#include "tests/rig/screens/level_play.h"

#include <cmath>
#include <set>

#include "board/items/Items.h"
#include "board/model/MatchDataPool.h"
#include "boardview/GIItemIceBox.h"
#include "engine/testkit.h"
#include "level/GameDirector.h"

using namespace boardview;
using ui::Skeleton, ui::Sprite;

namespace rig::level {

namespace {

bool near(float a, float b) {
    return std::abs(a - b) < 0.01f;
}

// Half a unit of distance is let pass, while the scales above must agree to a hundredth.
bool near(Vec2 a, Vec2 b) {
    return std::hypot(a.x - b.x, a.y - b.y) < 0.5f;
}

// Each object that has a look has one node, with its picture and in its place, and nothing else is left over.
class Comparison {
public:
    std::string run() {
        GameDirector& director = *GameDirector::getInstance();
        for (int column = 0; column < TotalNumColumns; ++column)
            for (int row = 0; row < TotalNumRows; ++row) {
                if (const Pieces* piece = director.piecesAtColumnRow(column, row)) checkPiece(piece);
                if (const MatchItem* stack = director.itemsAtColumnRow(column, row))
                    for (const ItemBase* item : stack->getWholeItems())
                        checkItem(item);
            }
        checkNothingElse(director.getTwinBlackSorbelList().size());
        return m_text;
    }

private:
    void expect(bool good, const BlockBase* block, const char* otherwise) {
        if (good) return;
        m_text += "element " + std::to_string(block->getElementType()) + " of level " +
                  std::to_string(block->getItemLevel()) + " at " + std::to_string(block->getColumn()) + "," +
                  std::to_string(block->getRow()) + " " + otherwise + "\n";
    }

    // Marks the node as explained even when it can't be seen, so that one fault isn't reported
    // again as a leftover.
    Node* shownNode(const BlockBase* block) {
        Node* node = nodeOf(block);
        expect(node, block, "has no node");
        if (!node) return nullptr;
        m_explained.insert(node);
        expect(node->onStage() && node->visible(), block, "can't be seen");
        return node;
    }

    void checkPiece(const Pieces* piece) {
        const auto* sprite = static_cast<Sprite*>(shownNode(piece));
        if (!sprite) return;
        // Built from the model alone, so it has the picture that belongs to the piece now.
        const auto* fresh = static_cast<Sprite*>(CSceneGame::createNodeWithElement(piece));
        expect(sprite->frame() == fresh->frame(), piece, "has the wrong picture");
        expect(near(sprite->position(), cellPoint(piece)), piece, "is not on its cell");
        expect(sprite->parent() == scene().pieceLayer() && sprite->z() == PiecesSprite::kZ, piece,
               "is in the wrong layer");
        expect(near(sprite->scaleX(), PiecesSprite::kScale) && near(sprite->scaleY(), PiecesSprite::kScale) &&
                   sprite->opacity() == 255 && sprite->runningActions() == 0,
               piece, "is not at rest");
    }

    void checkItem(const ItemBase* item) {
        const ItemTypeEnum type = item->getItemType();
        if (type == ItemTypeTransBoard) return checkBelt(static_cast<const ItemTransBoard*>(item));
        // An item for which no sprite is made needs no node and is passed over.
        Node* fresh = CSceneGame::createItemSprite(item);
        Node* node = fresh ? shownNode(item) : nullptr;
        if (!node) return;
        expect(node->parent() == scene().pieceLayer() && node->z() == CSceneGame::getItemDisplayOrder(item),
               item, "is in the wrong layer");
        if (type != ItemTypeTransmit && type != ItemTypeCollectionHole && type != ItemTypeBearBottomIce)
            expect(near(node->position(), cellPoint(item)), item, "is not on its cell");
        if (type != ItemTypeTransmit && type != ItemTypeChocMachine) // these two run through frames
            expect(lookAlike(node, fresh), item, "has the wrong picture");
        if (type == ItemTypeIceBox) checkIceBox(item, node, fresh);
    }

    // The casts of the fresh node aren't checked, so both must be of the same kind. Skeletons are
    // compared by their animation, other nodes by their frame.
    static bool lookAlike(Node* node, Node* fresh) {
        if (const auto* skeleton = dynamic_cast<Skeleton*>(node))
            return skeleton->animation() == static_cast<Skeleton*>(fresh)->animation();
        return static_cast<Sprite*>(node)->frame() == static_cast<Sprite*>(fresh)->frame();
    }

    // An ice box has two nodes: its own, and a back that must be in the same layer and place. The
    // count taken here must later match the number of entries in mapItemUnit.
    void checkIceBox(const ItemBase* box, Node* node, const Node* fresh) {
        ++m_iceBoxes;
        const Node* skin = GIItemIceBox::skinOf(node);
        m_explained.insert(skin);
        expect(skin && skin->parent() == node->parent() && near(skin->position(), node->position()), box,
               "has lost its back");
        expect(node->child("IceBox_FrontSpr")->visible() == fresh->child("IceBox_FrontSpr")->visible(), box,
               "has the wrong front");
    }

    // Remembers the arrow's layer, which may then hold nothing but explained nodes. A belt with a
    // long distance adds two glows to those expected in the effect layer, so three such belts make
    // six. Corners aren't held to their cell.
    void checkBelt(const ItemTransBoard* board) {
        const Node* arrow = shownNode(board);
        if (!arrow) return;
        m_layers.insert(arrow->parent());
        if (board->getTransLongDistance()) m_glows += 2;
        if (board->getCornerType() == CornerTypeNone)
            expect(near(arrow->position(), cellPoint(board)), board, "has its arrow elsewhere");
    }

    // Links between twins and the glows of belts belong to no object's id; they are counted.
    void checkNothingElse(size_t links) {
        for (const auto& [id, node] : scene().spriteMap())
            if (!m_explained.contains(node.get()))
                m_text += "registered in vain: " + engine::TestKit::dump(*node);
        if (GIItemBase::mapItemUnit.size() != m_iceBoxes) m_text += "the back of an ice box is left over\n";
        // These two nodes belong to the board itself, not to an object.
        m_explained.insert({scene().clippedLayer()->parent(), scene().pieceLayer()->child("selectBox")});
        expectOthers(scene().pieceLayer(), links);
        expectOthers(scene().effectLayer(), m_glows);
        m_layers.insert({scene().clippedLayer(), scene().scoreLayer(), scene().topLayer()});
        for (Node* layer : m_layers)
            expectOthers(layer, 0);
    }

    // Works on a copy of the children. With two links expected and three nodes left, all three are
    // dumped, as nothing tells which one is too many. Too few is a fault as well.
    void expectOthers(const Node* layer, size_t count) {
        std::vector<Ptr<Node>> others = layer->children();
        std::erase_if(others, [this](const Ptr<Node>& node) { return m_explained.contains(node.get()); });
        if (others.size() == count) return;
        m_text +=
            std::to_string(others.size()) + " other nodes in a layer, not " + std::to_string(count) + ":\n";
        for (const Ptr<Node>& node : others)
            m_text += engine::TestKit::dump(*node);
    }

    std::string m_text;
    std::set<const Node*> m_explained;
    std::set<Node*> m_layers; // that hold nothing but the nodes of objects
    size_t m_iceBoxes = 0, m_glows = 0;
};

} // namespace

// Each call starts with empty sets and counts. An empty text means that no fault was found.
std::string displayFaults() {
    return Comparison().run();
}

} // namespace rig::level
