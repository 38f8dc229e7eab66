#pragma once

#include "board/items/ItemBase.h"

#include <deque>
#include <utility>
#include <vector>

// Obstacles that act by themselves once they were hit, and creatures.

// Has a time that its control counts down.
class ItemTimed : public ItemBase {
public:
    using ItemBase::ItemBase;
    bool decreaseCDTime(float dt); // true while it ran

    BOARD_FIELD(float, CutDownTime, 0)
};

enum EleEggState : int {
    EleEggIdle = 0,
    EleEggShowHit = 1,
};

// Cracks hit by hit, then hatches specials.
class ItemEgg final : public ItemTimed {
public:
    ItemEgg(int column, int row, int level);
    bool takesHit() const override;
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;

    bool isBroodEnable() const;

    // Hits that the control still has to show: the level before the hit and how long it shows.
    std::deque<std::pair<int, float>> hitQueue;

    BOARD_FIELD(bool, NeedBrood, false)
    BOARD_FIELD(EleEggState, EggState, EleEggIdle)
    BOARD_FIELD(int, FreezeRound, 0)
};

enum EleMBState : int {
    ChargeReady = 1,
    ChargeFiring = 2,
    ChargeRecovering = 3,
};
using EleRSState = EleMBState;

// Charges hit by hit. A moment after the last hit its control fires it, then it recovers and starts anew.
class ItemCharger : public ItemTimed {
public:
    bool takesHit() const override;
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;

    BOARD_FIELD(EleMBState, ChargeState, ChargeReady)

protected:
    ItemCharger(ItemTypeEnum type, int level, const float& timeToFire)
        : ItemTimed(type, level)
        , m_timeToFire(timeToFire) {}

private:
    const float& m_timeToFire; // a tuning value
};

enum PlaceTypeEnum : int {
    PlaceTypeRow = 1,
    PlaceTypeColumn = 2,
};

// Flies along its row or column.
class ItemRocketShell final : public ItemCharger {
public:
    ItemRocketShell(int level, PlaceTypeEnum place);

    EleRSState getRocketShellState() const { return getChargeState(); } // the views' name for it

    BOARD_FIELD(PlaceTypeEnum, PlaceType, PlaceTypeRow)
};

// Strikes cells that the level's priorities choose.
class ItemMagicBox final : public ItemCharger {
public:
    explicit ItemMagicBox(int level);

    EleMBState getMagicBoxState() const { return getChargeState(); } // the views' name for it
};

enum ElePCState : int {
    ElePCReady = 1,
    ElePCReleasing = 2,
};

// Owes a collectable for every hit; its control pays them out one by one.
class ItemPoppingSorbel final : public ItemTimed {
public:
    explicit ItemPoppingSorbel(int level)
        : ItemTimed(ItemTypePoppingSorbel, level) {}
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;

    BOARD_FIELD(ElePCState, PoppingSorbelState, ElePCReady)
    BOARD_FIELD(int, CollectWaitCount, 0)
};

// Regains levels when it is left alone.
class ItemLamp final : public ItemBase {
public:
    explicit ItemLamp(int level)
        : ItemBase(ItemTypeLamp, level) {}
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;

    int getRecoverCountDown() const { return m_recoverCountDown; }
    void decreaseRecoverCountDown();
    void resetRecoverCountDown() { m_recoverCountDown = 1; }
    bool tryUpgrade();

private:
    int m_recoverCountDown = 1;
};

class ItemCatNest final : public ItemBase {
public:
    ItemCatNest(int level, bool existCat);

    BOARD_FIELD(bool, ExistCat, false)
};

// Hides when its nest is hit, and comes out of another one.
class ItemCat final : public ItemBase {
public:
    ItemCat()
        : ItemBase(ItemTypeCat, 1) {}

    bool getIsHide() const { return m_isHide; }
    void intoHide();
    void cancleHide();
    float getHideRemainTime() const { return m_hideRemainTime; }
    void decreaseHideRemainTime(float dt) { m_hideRemainTime -= dt; }

private:
    bool m_isHide = false;
    float m_hideRemainTime = 0;
};

// Waits under ice cakes; its level is its size.
class ItemBearBottomIce final : public ItemBase {
public:
    explicit ItemBearBottomIce(int level)
        : ItemBase(ItemTypeBearBottomIce, level) {}
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;

    void setPositionAndRotate(int column, int row, bool rotate);
    const std::vector<CoordinateInt>& getHoldPositionList() const { return m_holdPositionList; }

    BOARD_FIELD(bool, Rotate, false)
    BOARD_FIELD(int, HoldColumn, 0)
    BOARD_FIELD(int, HoldRow, 0)

private:
    std::vector<CoordinateInt> m_holdPositionList;
    bool m_collected = false;
};
