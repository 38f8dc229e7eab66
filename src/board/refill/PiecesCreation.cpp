// The part of the refill that decides what a pieces creator makes. The order of the draws is behaviour:
// first which creator, then what the rule that applies asks for.

#include "base/log.h"
#include "board/config/Tuning.h"
#include "board/items/PiecesCreate.h"
#include "board/model/MatchDataPool.h"
#include "board/model/PiecesElements.h"
#include "board/refill/DropControl.h"

#include <algorithm>

namespace {

// Obstacles that the create control keeps on the board, in the order in which a creator looks at them.
constexpr PiecesType controlledKinds[] = {PiecesLollipop, PiecesWalnut, PiecesCoin};

} // namespace

void RefillControl::piecesCreateNew(std::vector<ItemPiecesCreate*>& creators) {
    while (!creators.empty()) {
        const int picked = MatchDataPool::RandomInt(0, static_cast<int>(creators.size()) - 1);
        ItemPiecesCreate* creator = creators[static_cast<size_t>(picked)];
        creators.erase(creators.begin() + picked);
        createPieces(creator);
    }
}

void RefillControl::createPieces(ItemPiecesCreate* creator) {
    const NewPieces made = chooseNewPieces(creator);
    const auto [column, row] = creator->getCell();
    Pieces* piece = m_pool->createPiecesAtColumnRow(column, row, made.kind, made.effect, made.level);
    startNewPieces(piece, creator);
    MyElement controlled = piece->getElementType();
    if (made.iceBoxLevel && !hasStandingCover(creator->getCell())) {
        controlled = EleIceBox;
        m_pool->createElementAtColumnRow(column, row, EleIceBox, *made.iceBoxLevel, 0, 0, 0, 0)
            ->setCurrentPos(piece->getCurrentPos());
    }
    creator->increaseCreateEleCount(1);
    if (controlled != EleNone) checkElementCreateControl(controlled, true);
}

RefillControl::NewPieces RefillControl::chooseNewPieces(const ItemPiecesCreate* creator) {
    NewPieces made;
    const bool fixed = takeFixedDrop(creator, made);
    if (fixed ? made.kind != PiecesColourless
              : takeCollectable(creator, made) || takeControlledKind(creator, made))
        return made;

    made.kind = drawColour();
    if (m_pool->getNeedCreateChameleonNum() > 0 && creator->checkDropAvailable(DropChameleons)) {
        m_pool->setNeedCreateChameleonNum(m_pool->getNeedCreateChameleonNum() - 1);
        made.effect = EffectChameleon;
    }
    if (isElementWillBeCreateAtFixedDropItem(creator, EleIceBox)) made.iceBoxLevel = drawLevel(EleIceBox);
    return made;
}

// The next of the sequence that the level sets for this creator. Without a kind it is a random colour
// with the given effect.
bool RefillControl::takeFixedDrop(const ItemPiecesCreate* creator, NewPieces& made) {
    const int code = MatchDataPool::getEncodeColumnRow(creator->getColumn(), creator->getRow());
    const auto found = m_pool->fixedDrop.find(code);
    if (found == m_pool->fixedDrop.end()) return false;
    auto& queue = found->second;
    const bool any = !queue.empty();
    if (any) {
        made.kind = kindOfFixedDrop(queue.front().first);
        made.effect = queue.front().second;
        queue.pop_front();
    }
    if (queue.empty()) m_pool->fixedDrop.erase(found);
    return any;
}

bool RefillControl::takeCollectable(const ItemPiecesCreate* creator, NewPieces& made) {
    if (m_pool->getNeedCreateCollectNum() <= 0 || !creator->checkDropAvailable(DropCollectables) ||
        m_pool->checkElementExistInRecord(EleCollectionCreator))
        return false;
    const MissionTypeEnum mission = m_pool->randomGetMissionCollectType();
    if (mission == MissionNone) return false; // all that the missions ask for are there
    made.kind = MatchDataPool::getPiecesTypeOfCollectMissionType(mission);
    m_pool->setNeedCreateCollectNum(m_pool->getNeedCreateCollectNum() - 1);
    ++m_pool->collectOnBoard[mission];
    return true;
}

bool RefillControl::takeControlledKind(const ItemPiecesCreate* creator, NewPieces& made) const {
    for (const PiecesType kind : controlledKinds) {
        const MyElement element = elementOfPieces(kind);
        if (!isElementWillBeCreateAtFixedDropItem(creator, element)) continue;
        made.kind = kind;
        made.level = drawLevel(element);
        return true;
    }
    return false;
}

// With one or two colours in effect new pieces would match for ever. No sound level needs this many in a
// move; from then on they come in all colours, and the board gets to rest.
PiecesType RefillControl::drawColour() {
    constexpr int MostForEachCell = 25;
    if (++coloursDrawn <= MostForEachCell * TotalNumColumns * TotalNumRows)
        return m_pool->randomGetPiecesType(true);
    engine::logOnce("endless cascade", "the level has too few colours to come to rest; all are used");
    return PiecesType(MatchDataPool::RandomInt(PiecesRed, PiecesPurple));
}

// At least 1, also where the level document weighs none: an ice box without a level could never be broken.
int RefillControl::drawLevel(MyElement element) const {
    const auto found = m_pool->elementDropControl.find(element);
    const int drawn = m_pool->randomGetLevelWithConfig(found == m_pool->elementDropControl.end()
                                                           ? std::vector<std::pair<int, int>>{}
                                                           : found->second.levels);
    return std::max(drawn, 1);
}

void RefillControl::checkElementCreateControl(MyElement element, bool force) {
    for (const auto& [controlled, control] : m_pool->elementDropControl) {
        if (element != EleNone && element != controlled) continue;
        bool& requested = createRequestFlags[controlled];
        // Lollipops hit in the first wave of a turn do not come back within it.
        const bool heldBack =
            Cof_ObstacleControl == 1 && controlled == EleLollipop && m_pool->getHavePiecesObstacleMatched();
        const bool missing = !heldBack && m_pool->getElementCountInMatchZone(controlled) < control.minCount;
        if (missing && (force || !requested)) setCreateRequestWithElement(controlled);
        requested = missing;
    }
}

void RefillControl::setCreateRequestWithElement(MyElement element) {
    const auto control = m_pool->elementDropControl.find(element);
    for (BlockBase* block : m_pool->getElementList(ElePiecesCreate)) {
        const int gap = control == m_pool->elementDropControl.end()
                            ? 0
                            : MatchDataPool::RandomInt(control->second.minGap, control->second.maxGap);
        static_cast<ItemPiecesCreate*>(block)->requestCreateElement(element, gap);
    }
}

bool RefillControl::isElementWillBeCreateAtFixedDropItem(const ItemPiecesCreate* creator,
                                                         MyElement element) const {
    const bool controlled = element == EleCoin || m_pool->elementDropControl.contains(element);
    if (controlled && creator->checkCreateElementOnly(element)) return true;
    const auto requested = createRequestFlags.find(element);
    return requested != createRequestFlags.end() && requested->second &&
           creator->checkCreateElementAvailaable(element);
}
