#include "board/items/TimedItems.h"

#include "board/config/Tuning.h"
#include "board/model/MatchDataPool.h"

bool ItemTimed::decreaseCDTime(float dt) {
    if (getCutDownTime() <= 0) return false;
    setCutDownTime(getCutDownTime() - dt);
    return true;
}

ItemEgg::ItemEgg(int column, int row, int level)
    : ItemTimed(ItemTypeEgg, level) {
    setCell(column, row);
}

bool ItemEgg::takesHit() const {
    return !getNeedBrood() && getFreezeRound() <= 0;
}

bool ItemEgg::itemMatchDecreaseLevel(int, const MatchInfoDef*) {
    if (!takesHit()) return false;
    switch (getItemLevel()) {
    case 3:
        hitQueue.emplace_back(3, Cof_EggMatchWaitTime_3_2);
        break;
    case 2:
        hitQueue.emplace_back(2, Cof_EggMatchWaitTime_2_1);
        break;
    case 1:
        hitQueue.emplace_back(1, Cof_EggMatchWaitTime_1);
        setNeedBrood(true);
        return true;
    default:
        break;
    }
    setItemLevel(getItemLevel() - 1);
    itemIntoMatchRecover();
    return true;
}

bool ItemEgg::isBroodEnable() const {
    return getNeedBrood() && getFreezeRound() == 0 && getEggState() == EleEggIdle &&
           isMatchRecoverStateNone() && hitQueue.empty();
}

bool ItemCharger::takesHit() const {
    return getChargeState() == ChargeReady;
}

bool ItemCharger::itemMatchDecreaseLevel(int, const MatchInfoDef*) {
    if (!takesHit()) return false;
    if (getItemLevel() == 1) {
        setChargeState(ChargeFiring);
        setCutDownTime(m_timeToFire);
        return true;
    }
    setItemLevel(getItemLevel() - 1);
    itemIntoMatchRecover();
    return true;
}

ItemRocketShell::ItemRocketShell(int level, PlaceTypeEnum place)
    : ItemCharger(ItemTypeRocketShell, level, Cof_RocketShellWaitLuanchTime) {
    setPlaceType(place);
}

ItemMagicBox::ItemMagicBox(int level)
    : ItemCharger(ItemTypeMagicBox, level, Cof_MagicBoxWaitStrikeTime) {}

// The hit itself counts for nothing: the collectables that it releases do.
bool ItemPoppingSorbel::itemMatchDecreaseLevel(int, const MatchInfoDef*) {
    if (getItemLevel() <= 0) return false;
    setItemLevel(getItemLevel() - 1);
    setCollectWaitCount(getCollectWaitCount() + 1);
    itemIntoMatchRecover();
    return false;
}

bool ItemLamp::itemMatchDecreaseLevel(int count, const MatchInfoDef* info) {
    if (!ItemBase::itemMatchDecreaseLevel(count, info)) return false;
    if (getItemLevel() > 0) m_recoverCountDown = 2;
    return true;
}

void ItemLamp::decreaseRecoverCountDown() {
    if (m_recoverCountDown > 0) --m_recoverCountDown;
}

bool ItemLamp::tryUpgrade() {
    if (getItemLevel() > 1) return false;
    setItemLevel(getItemLevel() + 1);
    return true;
}

ItemCatNest::ItemCatNest(int level, bool existCat)
    : ItemBase(ItemTypeCatNest, level) {
    setExistCat(existCat);
}

void ItemCat::intoHide() {
    if (m_isHide) return;
    m_isHide = true;
    m_hideRemainTime = Cof_Time_CatHide;
}

void ItemCat::cancleHide() {
    if (!m_isHide) return;
    m_isHide = false;
    m_hideRemainTime = 0;
}

bool ItemBearBottomIce::itemMatchDecreaseLevel(int, const MatchInfoDef*) {
    return !std::exchange(m_collected, true);
}

void ItemBearBottomIce::setPositionAndRotate(int column, int row, bool rotate) {
    const int size = getItemLevel();
    setCell(column, row);
    setRotate(rotate);
    setHoldColumn(rotate ? 2 * size : size);
    setHoldRow(rotate ? size : 2 * size);
    MatchDataPool::getBearBottomIceHoldPosList({column, row}, size, rotate, m_holdPositionList);
}
