#include "board/items/Items.h"

#include "board/config/Tuning.h"
#include "board/model/MatchDataPool.h"

namespace {

// The countdown that several kinds share: true while it ran.
template <class Item>
bool countDown(Item& item, float dt) {
    if (item.getCutDownTime() <= 0) return false;
    item.setCutDownTime(item.getCutDownTime() - dt);
    return true;
}

} // namespace

ItemEgg::ItemEgg(int column, int row, int level)
    : ItemBase(ItemTypeEgg, level) {
    setCell(column, row);
}

bool ItemEgg::itemMatchDecreaseLevel(int, const MatchInfoDef*) {
    if (getNeedBrood() || getFreezeRound() > 0) return false;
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

bool ItemEgg::decreaseCDTime(float dt) {
    return countDown(*this, dt);
}

bool ItemEgg::isBroodEnable() const {
    return getNeedBrood() && getFreezeRound() == 0 && getEggState() == EleEggIdle &&
           isMatchRecoverStateNone() && hitQueue.empty();
}

ItemRocketShell::ItemRocketShell(int level, PlaceTypeEnum place)
    : ItemBase(ItemTypeRocketShell, level) {
    setPlaceType(place);
}

bool ItemRocketShell::itemMatchDecreaseLevel(int, const MatchInfoDef*) {
    if (getRocketShellState() != EleRSReady) return false;
    if (getItemLevel() == 1) {
        setRocketShellState(EleRSLaunching);
        setCutDownTime(Cof_RocketShellWaitLuanchTime);
        return true;
    }
    setItemLevel(getItemLevel() - 1);
    itemIntoMatchRecover();
    return true;
}

bool ItemRocketShell::decreaseCDTime(float dt) {
    return countDown(*this, dt);
}

bool ItemMagicBox::itemMatchDecreaseLevel(int, const MatchInfoDef*) {
    if (getMagicBoxState() != EleMBReady) return false;
    if (getItemLevel() == 1) {
        setMagicBoxState(EleMBStriking);
        setCutDownTime(Cof_MagicBoxWaitStrikeTime);
        return true;
    }
    setItemLevel(getItemLevel() - 1);
    itemIntoMatchRecover();
    return true;
}

bool ItemMagicBox::decreaseCDTime(float dt) {
    return countDown(*this, dt);
}

// The hit itself counts for nothing: the collectables that it releases do.
bool ItemPoppingSorbel::itemMatchDecreaseLevel(int, const MatchInfoDef*) {
    if (getItemLevel() <= 0) return false;
    setItemLevel(getItemLevel() - 1);
    setCollectWaitCount(getCollectWaitCount() + 1);
    itemIntoMatchRecover();
    return false;
}

bool ItemPoppingSorbel::decreaseCDTime(float dt) {
    return countDown(*this, dt);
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
