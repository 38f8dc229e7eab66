#pragma once

#include "board/items/ItemBase.h"

#include <array>
#include <deque>
#include <optional>
#include <utility>
#include <vector>

// The 42 kinds of items. What differs only by values stands in the table of kinds; a class here has the
// fields and answers that are its own.

// Layered blockers: LayeredBlockers.cpp

class ItemIceCake final : public ItemBase {
public:
    explicit ItemIceCake(int level)
        : ItemBase(ItemTypeIceCake, level) {}
};

class ItemSnowCake final : public ItemBase {
public:
    explicit ItemSnowCake(int level)
        : ItemBase(ItemTypeSnowCake, level) {}
};

class ItemHardStone final : public ItemBase {
public:
    explicit ItemHardStone(int level)
        : ItemBase(ItemTypeHardStone, level) {}
};

// Never hit; its control collects it when the honey over it is gone.
class ItemBearInHoney final : public ItemBase {
public:
    explicit ItemBearInHoney(int level)
        : ItemBase(ItemTypeBearInHoney, level) {}
};

// Answers only to its own colour.
class ItemColourStone final : public ItemBase {
public:
    ItemColourStone(int level, PiecesType color);
    bool itemNeedPiecesRoundMatch(PiecesType color) const override;
    bool itemNeedEffectRoundMatch(MatchTypeEnum type, PiecesType color) const override;

    BOARD_FIELD(PiecesType, MatchPiecesType, PiecesColourless)
};

// The last hit does not break it: it shows its magic and strikes in its direction.
class ItemMagicStone final : public ItemBase {
public:
    ItemMagicStone(int level, DirectionTypeEnum direction);
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;

    BOARD_FIELD(DirectionTypeEnum, Direction, DirectionTypeNone)
    BOARD_FIELD(bool, NeedShowMagic, false)
};

// Stays at level 0 until its control breaks it, perhaps with its neighbours.
class ItemBlackSorbel final : public ItemBase {
public:
    explicit ItemBlackSorbel(int level)
        : ItemBase(ItemTypeBlackSorbel, level) {}
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;
};

// Mushrooms stop at level 1 and go together, once all of them are there.
class ItemMushroom final : public ItemBase {
public:
    explicit ItemMushroom(int level)
        : ItemBase(ItemTypeMushroom, level) {}
    bool isFishFirstMatchTarget() const override;
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;
};

// Takes hits without end until the mission closes it.
class ItemMailBox final : public ItemBase {
public:
    explicit ItemMailBox(int level)
        : ItemBase(ItemTypeMailBox, level) {}
    bool isFishFirstMatchTarget() const override;
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;

    BOARD_FIELD(bool, IsClosed, false)
};

// Spreading obstacles: their controls make them grow.

class ItemChocolate final : public ItemBase {
public:
    explicit ItemChocolate(int level)
        : ItemBase(ItemTypeChocolate, level) {}

    BOARD_FIELD(bool, IsGrowing, false)
};

class ItemWhiteChoc final : public ItemBase {
public:
    explicit ItemWhiteChoc(int level)
        : ItemBase(ItemTypeWhiteChoc, level) {}

    BOARD_FIELD(bool, IsGrowing, false)
};

class ItemChocMachine final : public ItemBase {
public:
    ItemChocMachine(int column, int row);
};

class ItemMarshmallowLump final : public ItemBase {
public:
    ItemMarshmallowLump()
        : ItemBase(ItemTypeMarshmallowLump, 1) {}

    BOARD_FIELD(bool, IsGrowing, false)
};

class ItemMarshmallowNet final : public ItemBase {
public:
    ItemMarshmallowNet()
        : ItemBase(ItemTypeMarshmallowNet, 1) {}

    BOARD_FIELD(bool, IsGrowing, false)
};

class ItemJam final : public ItemBase {
public:
    ItemJam(int column, int row);
};

// Covers on pieces: Covers.cpp

class ItemVine final : public ItemBase {
public:
    explicit ItemVine(int level)
        : ItemBase(ItemTypeVine, level) {}
};

class ItemIceBrick final : public ItemBase {
public:
    explicit ItemIceBrick(int level)
        : ItemBase(ItemTypeIceBrick, level) {}
};

class ItemHoney final : public ItemBase {
public:
    explicit ItemHoney(int level)
        : ItemBase(ItemTypeHoney, level) {}
};

// Sits on a piece and travels with it. Above level 1 a hit only marks it; the item control then splits it.
class ItemFly final : public ItemBase {
public:
    explicit ItemFly(int level)
        : ItemBase(ItemTypeFly, level) {}
    bool itemNeedPiecesRoundMatch(PiecesType color) const override;
    bool itemNeedEffectRoundMatch(MatchTypeEnum type, PiecesType color) const override;
    bool isFishFirstMatchTarget() const override;
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;

    BOARD_FIELD(PiecesRef, AttachPieces, {})
    BOARD_FIELD(bool, NeedBreakDown, false)
};

class ItemIceBox final : public ItemBase {
public:
    explicit ItemIceBox(int level)
        : ItemBase(ItemTypeIceBox, level) {}

    BOARD_FIELD(PiecesRef, AttachPieces, {})
};

// The piece on which a fly or an ice box sits; null for every other item.
Pieces* piecesUnder(const ItemBase* item);

// Two-by-two items: MultiCellItems.cpp

// Each part has its own level and states; the control sets the cake off when all four are at 0.
class ItemJellyCake final : public ItemMultiLink {
public:
    ItemJellyCake(ItemMultiLink* reality, SquareCornerTypeEnum corner);
    int getItemLevel() const override;
    void setItemLevel(int level) override;
    bool isMatchStateNone() const override;
    bool isMatchRecoverStateNone() const override;
    bool isFishFirstMatchTarget() const override;
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;
};

// One level for the block, but each part shows its own hits.
class ItemFruitDish final : public ItemMultiLink {
public:
    ItemFruitDish(ItemMultiLink* reality, SquareCornerTypeEnum corner);
    bool isMatchStateNone() const override;
    bool isMatchRecoverStateNone() const override;
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;
};

class ItemJellyBomb final : public ItemMultiLink {
public:
    ItemJellyBomb(ItemMultiLink* reality, SquareCornerTypeEnum corner);
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;
};

class ItemSafeBox final : public ItemMultiLink {
public:
    ItemSafeBox(int level, ItemMultiLink* reality, SquareCornerTypeEnum corner);
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;
};

// Four colours, one in each corner; every strike that counts takes one of them.
class ItemPotion final : public ItemMultiLink {
public:
    ItemPotion(ItemMultiLink* reality, SquareCornerTypeEnum corner);
    bool itemNeedPiecesRoundMatch(PiecesType color) const override;
    bool itemNeedEffectRoundMatch(MatchTypeEnum type, PiecesType color) const override;
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;

    void setPotionType(PiecesType first, PiecesType second, PiecesType third, PiecesType fourth);
    const std::array<PiecesType, 4>& getPotionTypeList() const; // colourless where one is gone

    BOARD_FIELD(int, SortIndex, 0) // of the part's colour: 0, 1, 3, 2 for corners 1 to 4

private:
    bool strikeAt(int index, const MatchInfoDef* info);
    void removeColor(size_t index, PiecesType color);

    std::array<PiecesType, 4> m_colors{};
};

// Releases a collectable each time it is hit down to level 1.
class ItemCollectionCreator final : public ItemMultiLink {
public:
    ItemCollectionCreator(ItemMultiLink* reality, int createNum);
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;

    int getRemainCollectionCreateNum() const;
    void setRemainCollectionCreateNum(int count);
    static constexpr int getMaxLevel() { return 4; }

private:
    int m_remainCollectionCreateNum = 0;
};

// Pieces creator: PiecesCreate.cpp

DropAvailableEnum transformElementTypeToDropAvailable(MyElement element);

// Marks a cell where new pieces enter. Its level is the mask of what it drops; a request holds a kind
// back until the creator has made some more pieces.
class ItemPiecesCreate final : public ItemBase {
public:
    ItemPiecesCreate(int column, int row);
    void setItemLevel(int mask) override;

    bool checkDropAvailable(DropAvailableEnum kind) const;
    bool checkCreateElementOnly(MyElement element) const;
    bool checkCreateElementAvailaable(MyElement element) const;
    void requestCreateElement(MyElement element, int gap);
    void increaseCreateEleCount(int n) { m_createEleCount += n; }
    int getCreateEleCount() const { return m_createEleCount; }

private:
    struct Request {
        int countThen; // pieces made when it came
        int gap;
    };
    struct DropKind {
        bool allowed = false;
        std::optional<Request> request;
    };
    DropKind* findKind(DropAvailableEnum kind);
    const DropKind* findKind(DropAvailableEnum kind) const;

    std::array<DropKind, TotalDropAvailableList.size()> m_kinds;
    int m_createEleCount = 0;
};

// Furniture: Furniture.cpp

enum ItemTransmitTypeEnum : int {
    ItemTransmitIn = 1,
    ItemTransmitOut = 2,
};

// One end of a portal. While a piece passes, both ends keep what is shown there.
class ItemTransmit final : public ItemBase {
public:
    ItemTransmit(int column, int row, int partnerColumn, int partnerRow, ItemTransmitTypeEnum type);

    void addTransmitingItem(ItemBase* item) { m_transmitingItems.push_back(item); }
    void clearTransmitingItems() { m_transmitingItems.clear(); }
    const std::vector<BlockRef<ItemBase>>& getAllTransmitingItem() const { return m_transmitingItems; }

    BOARD_FIELD(ItemTransmitTypeEnum, TransmitType, ItemTransmitIn)
    BOARD_FIELD(int, PartnerColumn, -1)
    BOARD_FIELD(int, PartnerRow, -1)
    BOARD_FIELD(PiecesRef, TransmitingPieces, {})
    BOARD_FIELD(bool, IsTransmiting, false)
    BOARD_FIELD(bool, IsShowOnChessboard, true)

private:
    std::vector<BlockRef<ItemBase>> m_transmitingItems;
};

class ItemCollectionHole final : public ItemBase {
public:
    ItemCollectionHole(int column, int row);
};

// Pieces stop here, wherever the cell's direction leads.
class ItemRoadFinal final : public ItemBase {
public:
    ItemRoadFinal(int column, int row);
};

// A piece collected here counts twice.
class ItemDoubleBox final : public ItemBase {
public:
    ItemDoubleBox(int column, int row);
};

// The bend of a belt at one of its boards: 0 for none, 1 to 8 for the eight bends.
enum CornerTypeEnum : int { CornerTypeNone = 0 };

// One board of a belt: carries what stands on its cell to the next one.
class ItemTransBoard final : public ItemBase {
public:
    ItemTransBoard(int column, int row, DirectionTypeEnum direction, int transColumn, int transRow);

    BOARD_FIELD(DirectionTypeEnum, Direction, DirectionTypeNone)
    BOARD_FIELD(int, TransColumn, -1)
    BOARD_FIELD(int, TransRow, -1)
    BOARD_FIELD(bool, HadTransOver, false)
    BOARD_FIELD(CornerTypeEnum, CornerType, CornerTypeNone)
    BOARD_FIELD(bool, TransLongDistance, false) // the target is no neighbour
    BOARD_FIELD(ItemTransBoard*, TargetTransBoard, nullptr)
};

// Stands on one side of its cell. Level documents number the sides 1 right, 2 down, 3 left, 4 up.
class ItemFence final : public ItemBase {
public:
    ItemFence(int column, int row, int level, const CoordinateInt& direction);

    // The side of an element record's option, (0, 0) when it names none.
    static CoordinateInt sideOfOption(int option);

    BOARD_FIELD(CoordinateInt, DirectionType, {})
};

// Covers cells to the right of and below its own until enough pieces of its colour are collected.
class ItemCurtain final : public ItemBase {
public:
    ItemCurtain(int column, int row, int width, int height, PiecesType collectType, int collectCount);

    BOARD_FIELD(int, Width, 0)
    BOARD_FIELD(int, Height, 0)
    BOARD_FIELD(PiecesType, CollectType, PiecesColourless)
    BOARD_FIELD(int, CollectCount, 0)
};

// Timed and living items: TimedItems.cpp

enum EleEggState : int {
    EleEggIdle = 0,
    EleEggShowHit = 1,
};

// Cracks hit by hit, then hatches specials.
class ItemEgg final : public ItemBase {
public:
    ItemEgg(int column, int row, int level);
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;

    bool decreaseCDTime(float dt);
    bool isBroodEnable() const;

    // Hits that the control still has to show: the level before the hit and how long it shows.
    std::deque<std::pair<int, float>> hitQueue;

    BOARD_FIELD(bool, NeedBrood, false)
    BOARD_FIELD(EleEggState, EggState, EleEggIdle)
    BOARD_FIELD(float, CutDownTime, 0)
    BOARD_FIELD(int, FreezeRound, 0)
};

enum PlaceTypeEnum : int {
    PlaceTypeRow = 1,
    PlaceTypeColumn = 2,
};

enum EleRSState : int {
    EleRSReady = 1,
    EleRSLaunching = 2,
    EleRSRecharging = 3,
};

// Flies along its row or column after the last hit, then recharges.
class ItemRocketShell final : public ItemBase {
public:
    ItemRocketShell(int level, PlaceTypeEnum place);
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;
    bool decreaseCDTime(float dt);

    BOARD_FIELD(PlaceTypeEnum, PlaceType, PlaceTypeRow)
    BOARD_FIELD(EleRSState, RocketShellState, EleRSReady)
    BOARD_FIELD(float, CutDownTime, 0)
};

enum EleMBState : int {
    EleMBReady = 1,
    EleMBStriking = 2,
    EleMBRecharging = 3,
};

// Strikes chosen cells after the last hit, then recharges.
class ItemMagicBox final : public ItemBase {
public:
    explicit ItemMagicBox(int level)
        : ItemBase(ItemTypeMagicBox, level) {}
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;
    bool decreaseCDTime(float dt);

    BOARD_FIELD(EleMBState, MagicBoxState, EleMBReady)
    BOARD_FIELD(float, CutDownTime, 0)
};

enum ElePCState : int {
    ElePCReady = 1,
    ElePCReleasing = 2,
};

// Owes a collectable for every hit; its control pays them out one by one.
class ItemPoppingSorbel final : public ItemBase {
public:
    explicit ItemPoppingSorbel(int level)
        : ItemBase(ItemTypePoppingSorbel, level) {}
    bool itemMatchDecreaseLevel(int count, const MatchInfoDef* info) override;
    bool decreaseCDTime(float dt);

    BOARD_FIELD(ElePCState, PoppingSorbelState, ElePCReady)
    BOARD_FIELD(int, CollectWaitCount, 0)
    BOARD_FIELD(float, CutDownTime, 0)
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
