/*
 * Keeps a register of the living blocks and answers what a piece may do, from its kind, its effect
 * and its current state. The constructor enters a block under its id and the destructor takes it
 * out, so withID, and BlockRef through it, gives null once the block is gone. Kind and effect are
 * tied together: changePiecesEffect may strip the kind, and several questions test a range of enum
 * values, so the order of those enums matters.
 */
#include "board/model/Pieces.h"

#include "board/config/Tuning.h"
#include "board/model/PiecesElements.h"

#include <algorithm>

namespace {

// Every living block, by its id.
std::vector<BlockBase*>& livingBlocks() {
    // Built at first use, so even a block made during static start-up finds it ready.
    static std::vector<BlockBase*> blocks;
    return blocks;
}

} // namespace

BlockBase::BlockBase()
    : m_objUUID(MatchUUIDCreator::getInstance()->getUUID()) {
    auto& blocks = livingBlocks();
    // At least doubling keeps growth rare, and the new slots are null. With 16 slots, id 16 gives
    // 32; id 40 gives 41, because doubling would not reach it.
    if (m_objUUID >= blocks.size()) blocks.resize(std::max<size_t>(2 * blocks.size(), m_objUUID + 1));
    blocks[m_objUUID] = this;
}

BlockBase::~BlockBase() {
    // A later level may have given the id to a block of its own.
    BlockBase*& entry = livingBlocks()[m_objUUID];
    if (entry == this) entry = nullptr;
}

BlockBase* BlockBase::withID(ObjectId id) {
    const auto& blocks = livingBlocks();
    return id < blocks.size() ? blocks[id] : nullptr;
}

bool BlockBase::isMoveStraight() const {
    // Drop model 1 goes by the drop type. Otherwise a step along one axis is straight, and so is
    // no step at all.
    if (Cof_DropModel == 1) return getDropType() == DropTypeVertical;
    const CoordinateInt step = getMoveDirection();
    return step.column == 0 || step.row == 0;
}

void BlockBase::keepBrokenIDs(size_t room) {
    m_brokenIDRoom = room;
    m_brokenIDBuffer.reserve(m_brokenIDRoom);
}

bool BlockBase::checkBrokenIDRepeat(ObjectId id) const {
    return std::ranges::find(m_brokenIDBuffer, id) != m_brokenIDBuffer.end();
}

void BlockBase::recordBrokenID(ObjectId id) {
    // With the default room of 0 nothing is kept. Once full, the list ignores further ids and
    // keeps the older ones.
    if (m_brokenIDBuffer.size() < m_brokenIDRoom) m_brokenIDBuffer.push_back(id);
}

MyElement Pieces::getElementType() const {
    const PiecesType kind = getPiecesType();
    // Colours and the balloon have names in the element table but answer EleNone here.
    // changePiecesEffect depends on this to see which pieces can carry an effect.
    const bool matches = kind < PiecesCollectA || kind == PiecesBalloon;
    return matches ? EleNone : elementOfPieces(kind);
}

void Pieces::changePiecesEffect(PiecesEffectType effect) {
    if (getElementType() != EleNone) { // collectables and obstacles carry none
        m_effectType = EffectNone;
        return;
    }
    m_effectType = effect;
    // couldSwapMatchDirectly reads m_effectType, so the new effect has to be stored before this
    // test.
    if (effect == EffectColor || (Cof_EffectWithColor == 2 && couldSwapMatchDirectly()))
        setPiecesType(PiecesColourless);
}

void Pieces::changePiecesLevel(int level) {
    // Other pieces ignore the call and keep their level.
    if (isObstaclePieces()) setItemLevel(level);
}

float Pieces::piecesMatchNeedTime() const {
    return Cof_PiecesMatchNeedTime;
}

MatchTypeEnum Pieces::getMatchTypeWhenStriked() const {
    switch (m_effectType) {
    case EffectFish:
        return MatchTypeFish;
    case EffectVertical:
        return MatchTypeVertical;
    case EffectHorizontal:
        return MatchTypeHorizontal;
    case EffectBomb:
        return MatchTypeBomb;
    case EffectColor:
        return MatchTypeColor;
    default:
        return MatchTypeSingle;
    }
}

void Pieces::piecesIntoCombining() {
    if (!Cof_NeedCombineProcess) return;
    setBeInCombining(true);
    setCombineRemainTime(Cof_PiecesCombineTime);
}

bool Pieces::needEffectRoundMatch(MatchTypeEnum matchType) const {
    const bool breaks = getPiecesType() == PiecesBrittle || getPiecesType() == PiecesCoin;
    // The piece must be at rest: one that is already matching, dropping or being swapped is left
    // alone.
    return breaks && matchType == MatchTypeColor && isMatchStateNone() && isDropStateNone() &&
           !getBeInSwapping();
}

bool Pieces::isBaseColorTypePieces() const {
    return getPiecesType() >= PiecesRed && getPiecesType() <= PiecesPurple;
}

bool Pieces::isCouldNormalMatchType() const {
    return isBaseColorTypePieces() || getPiecesType() == PiecesBalloon;
}

bool Pieces::isNormalOrColorPieces() const {
    return isCouldNormalMatchType() || m_effectType == EffectColor;
}

bool Pieces::isCollectionTypePieces() const {
    return getPiecesType() == PiecesCollectA || getPiecesType() == PiecesCollectB;
}

bool Pieces::isObstaclePieces() const {
    const PiecesType kind = getPiecesType();
    return kind == PiecesLollipop || kind == PiecesWalnut || kind == PiecesBrittle;
}

bool Pieces::isBreakJamSpread() const {
    return isObstaclePieces();
}

bool Pieces::isFishFirstMatchTarget() const {
    return (getPiecesType() == PiecesLollipop || getPiecesType() == PiecesWalnut) && isMatchStateNone();
}

bool Pieces::isEffectNone() const {
    return m_effectType == EffectNone;
}

bool Pieces::isNormalEffectPieces() const {
    // Needs the fish, line and bomb effects to stay next to each other in the enum.
    return m_effectType >= EffectFish && m_effectType <= EffectBomb;
}

bool Pieces::couldSwapMatchDirectly() const {
    return m_effectType >= EffectFish && m_effectType <= EffectColor;
}

bool Pieces::couldBeCombine() const {
    // A chameleon counts as free to become a special, although it has an effect.
    return m_effectType == EffectNone || m_effectType == EffectChameleon;
}

bool Pieces::couldMatchByEffect() const {
    return !isCollectionTypePieces() && !getBeInCombining() && !getBeInSwapping();
}
