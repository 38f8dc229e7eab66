/*
 * Carries out the behaviour that items share. The constructor copies element, layer, flags and
 * score from the kind's row, while the rule questions and times go back to the row at each call. A
 * hit lowers the level and then starts either breaking or, if the item survives, recovering. Parts
 * of a two-by-two item are chained through RealityObject, and level and match state are read from
 * the part at the end of that chain.
 */
#include "board/items/ItemBase.h"

namespace {

constexpr float shortestRecoverTime = 0.00001f;

} // namespace

ItemBase::ItemBase(ItemTypeEnum type, int level)
    : m_kind(&itemKind(type)) {
    setBlockType(BlockTypeItem);
    setItemType(type);
    // Virtual calls in a base constructor stay in this class, so a part of a two-by-two item
    // stores the level in itself, before its reality pointer is set.
    setItemLevel(level);
    setElementType(m_kind->element);
    setOrderType(m_kind->order);
    setIsForbidPiecesDrop(m_kind->flags & ItemKind::ForbidDrop);
    setIsForbidPiecesSwap(m_kind->flags & ItemKind::ForbidSwap);
    setIsOccupyTerrain(m_kind->flags & ItemKind::Occupy);
    setIsForbidPiecesNormalMatch(m_kind->flags & ItemKind::ForbidMatch);
    setIsOverCoverPieces(m_kind->flags & ItemKind::Cover);
    setEnableWithTransBoard(m_kind->flags & ItemKind::TransBoard);
    setIsMultiLinkItem(m_kind->flags & ItemKind::MultiLink);
    setMatchBaseScore(m_kind->baseScore ? *m_kind->baseScore : 0);
}

bool ItemBase::answer(ItemAnswer rule, MatchTypeEnum type) const {
    switch (rule) {
    case ItemAnswer::Never:
        return false;
    case ItemAnswer::Always:
        return true;
    case ItemAnswer::ColorEffect:
        return type == MatchTypeColor;
    case ItemAnswer::WhileIdle:
        return isMatchStateNone();
    }
    return false;
}

bool ItemBase::itemNeedEffectMatch() const {
    return answer(m_kind->effectMatch);
}

bool ItemBase::itemNeedPiecesRoundMatch(PiecesType) const {
    return answer(m_kind->piecesRoundMatch);
}

bool ItemBase::itemNeedEffectRoundMatch(MatchTypeEnum type, PiecesType) const {
    return answer(m_kind->effectRoundMatch, type);
}

bool ItemBase::getBreakJamSpread() const {
    return answer(m_kind->breakJamSpread);
}

bool ItemBase::isFishFirstMatchTarget() const {
    return answer(m_kind->fishFirstMatchTarget);
}

float ItemBase::itemMatchProcessTime() const {
    return m_kind->processTime ? *m_kind->processTime : 0;
}

float ItemBase::itemMatchRecoverTime() const {
    return m_kind->recoverTime ? *m_kind->recoverTime : 0;
}

bool ItemBase::itemMatchDecreaseLevel(int count, const MatchInfoDef*) {
    if (getItemLevel() < 1) return false;
    setItemLevel(getItemLevel() - count);
    if (getItemLevel() < 1) {
        // A hit may overshoot: level 1 with count 2 gives -1, which becomes 0 before breaking
        // starts.
        setItemLevel(0);
        intoMatching(itemMatchProcessTime());
    }
    // Has no effect on an ordinary item that has just begun to break, as its match state is no
    // longer none.
    itemIntoMatchRecover();
    return true;
}

void ItemBase::itemIntoMatchRecover() {
    // Kinds whose recover time is null give 0 and are turned away here.
    if (!isMatchStateNone() || itemMatchRecoverTime() <= shortestRecoverTime) return;
    setMatchRecoverState(MatchRecovering);
    setMatchRecoverTime(itemMatchRecoverTime());
}

void ItemBase::intoMatching(float processTime) {
    setMatchState(MatchStateMatching);
    setMatchProcessTime(processTime);
}

ItemMultiLink::ItemMultiLink(ItemTypeEnum type, int level, ItemMultiLink* reality,
                             SquareCornerTypeEnum corner)
    : ItemBase(type, level) {
    setRealityObject(reality);
    setCornerType(corner);
}

const ItemMultiLink& ItemMultiLink::reality() const {
    const ItemMultiLink* part = this;
    while (part->getRealityObject())
        part = part->getRealityObject();
    return *part;
}

ItemMultiLink& ItemMultiLink::reality() {
    // std::as_const picks the const overload; without it this method would call itself forever.
    return const_cast<ItemMultiLink&>(std::as_const(*this).reality());
}

int ItemMultiLink::getItemLevel() const {
    // The ItemBase:: prefix switches off virtual dispatch, which would otherwise lead back here
    // without end.
    return reality().ItemBase::getItemLevel();
}

void ItemMultiLink::setItemLevel(int level) {
    reality().ItemBase::setItemLevel(level);
}

bool ItemMultiLink::isMatchStateNone() const {
    return reality().ItemBase::isMatchStateNone();
}

bool ItemMultiLink::isMatchRecoverStateNone() const {
    return reality().ItemBase::isMatchRecoverStateNone();
}

const std::vector<ItemMultiLink*>& ItemMultiLink::getLinkedObject() const {
    return reality().m_linkedObject;
}

const std::vector<ItemMultiLink*>& ItemMultiLink::getAllObject() const {
    return reality().m_allObject;
}

void ItemMultiLink::addLinkedObject(ItemMultiLink* part) {
    m_linkedObject.push_back(part);
    // Call this on the reality part, whose lists the getters read. Adding three parts gives three
    // linked and four in all, with the reality part first.
    if (m_allObject.empty()) m_allObject.push_back(this);
    m_allObject.push_back(part);
}

void ItemMultiLink::allIntoMatching() {
    const float processTime = reality().itemMatchProcessTime();
    for (ItemMultiLink* part : getAllObject())
        part->intoMatching(processTime);
}
