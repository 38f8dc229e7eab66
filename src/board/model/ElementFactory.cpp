// The part of the pool that makes what the element ids of level documents name.

#include "board/items/Items.h"
#include "board/model/MatchDataPool.h"

namespace {

// Parts two to four of a block, in the order in which they are linked.
struct Part {
    SquareCornerTypeEnum corner;
    CoordinateInt offset;
};
constexpr Part otherParts[] = {
    {CornerTopRight, DirectionRight},
    {CornerBottomRight, DirectionDownRight},
    {CornerBottomLeft, DirectionDown},
};

ItemMultiLink* makePart(MyElement element, int level, ItemMultiLink* reality, SquareCornerTypeEnum corner) {
    switch (element) {
    case EleJellyCake:
        return new ItemJellyCake(reality, corner);
    case EleFruitDish:
        return new ItemFruitDish(reality, corner);
    case EleJellyBomb:
        return new ItemJellyBomb(reality, corner);
    case EleSafeBox:
        return new ItemSafeBox(reality ? 1 : level, reality, corner);
    case ElePotion:
        return new ItemPotion(reality, corner);
    case EleCollectionCreator:
        return new ItemCollectionCreator(reality, level);
    default:
        return nullptr;
    }
}

// An item that fills one cell; null for an id that names none.
ItemBase* makeItem(int column, int row, MyElement element, int level, int option1, int option2) {
    switch (element) {
    case EleCat:
        return new ItemCat();
    case EleMarshmallowNet:
        return new ItemMarshmallowNet();
    case ElePiecesCreate: {
        auto* creator = new ItemPiecesCreate(column, row);
        creator->setItemLevel(level);
        return creator;
    }
    case EleIceCake:
        return new ItemIceCake(level);
    case EleSnowCake:
        return new ItemSnowCake(level);
    case EleVine:
        return new ItemVine(level);
    case EleCollectionHole:
        return new ItemCollectionHole(column, row);
    case EleChocolate:
        return new ItemChocolate(level);
    case EleDoubleBox:
        return new ItemDoubleBox(column, row);
    case EleFly:
        return new ItemFly(level);
    case EleEgg:
        return new ItemEgg(column, row, level);
    case EleChocMachine:
        return new ItemChocMachine(column, row);
    case EleColourStone:
        return new ItemColourStone(level, PiecesType(option1));
    case EleBearBottomIce: {
        auto* bear = new ItemBearBottomIce(level);
        bear->setPositionAndRotate(column, row, option1 != 1);
        return bear;
    }
    case EleTransBoard:
        return new ItemTransBoard(column, row, DirectionTypeEnum(level), option1, option2);
    case EleWhiteChoc:
        return new ItemWhiteChoc(level);
    case EleJam:
        return new ItemJam(column, row);
    case EleMagicStone:
        return new ItemMagicStone(level, DirectionTypeEnum(option1));
    case EleIceBrick:
        return new ItemIceBrick(level);
    case EleMagicBox:
        return new ItemMagicBox(level);
    case EleMarshmallowLump:
        return new ItemMarshmallowLump();
    case ElePoppingSorbel:
        return new ItemPoppingSorbel(level);
    case EleHoney:
        return new ItemHoney(level);
    case EleBearInHoney:
        return new ItemBearInHoney(level);
    case EleBlackSorbel:
        return new ItemBlackSorbel(level);
    case EleHardStone:
        return new ItemHardStone(level);
    case EleRocketShell:
        return new ItemRocketShell(level, PlaceTypeEnum(option1));
    case EleRoadFinal:
        return new ItemRoadFinal(column, row);
    case EleFence: {
        const CoordinateInt side = ItemFence::sideOfOption(option1);
        return side == CoordinateInt{} ? nullptr : new ItemFence(column, row, level, side);
    }
    case EleLamp:
        return new ItemLamp(level);
    case EleMushroom:
        return new ItemMushroom(level);
    case EleIceBox:
        return new ItemIceBox(level);
    case EleCatNest:
        return new ItemCatNest(level, option1 == 1);
    case EleMailBox:
        return new ItemMailBox(level);
    default:
        return nullptr;
    }
}

} // namespace

BlockBase* MatchDataPool::createElementAtColumnRow(int column, int row, MyElement element, int level,
                                                   int option1, int option2, int option3, int option4) {
    switch (element) {
    case EleHole:
        removeTile(column, row);
        return nullptr;
    case EleEmptyStart:
        emptyStartCells.push_back({column, row});
        return nullptr;
    case EleRandomBear:
        randomBearCells.push_back({column, row});
        return nullptr;
    case EleCollectionCell:
        collectionCreatorCells.push_back({column, row});
        return nullptr;
    case EleTileDirection: {
        const CoordinateInt step = stepOfDirection(DirectionTypeEnum(option1));
        if (MatchTile* tile = getTile(column, row); tile && step != CoordinateInt{})
            tile->setTileDirection(step);
        return nullptr;
    }
    default:
        break;
    }
    if (ItemMultiLink* block = makePart(element, level, nullptr, CornerTopLeft)) {
        placeBlock(block, column, row, level);
        if (element == ElePotion)
            static_cast<ItemPotion*>(block)->setPotionType(PiecesType(option1), PiecesType(option2),
                                                           PiecesType(option3), PiecesType(option4));
        return block;
    }
    ItemBase* item = makeItem(column, row, element, level, option1, option2);
    if (item) placeItem(item, column, row);
    return item;
}

void MatchDataPool::placeItem(ItemBase* item, int column, int row) {
    addItemAtColumnRow(item, column, row);
    Pieces* under = getPiecesWithPos(column, row);
    switch (item->getItemType()) {
    case ItemTypeFly:
        static_cast<ItemFly*>(item)->setAttachPieces(under);
        break;
    case ItemTypeIceBox:
        static_cast<ItemIceBox*>(item)->setAttachPieces(under);
        break;
    case ItemTypeJam:
        setExistJamNum(getExistJamNum() + 1);
        break;
    case ItemTypeCatNest:
        if (static_cast<ItemCatNest*>(item)->getExistCat())
            createElementAtColumnRow(column, row, EleCat, 1, 0, 0, 0, 0);
        break;
    default:
        break;
    }
    recordElement(item);
}

void MatchDataPool::placeBlock(ItemMultiLink* block, int column, int row, int level) {
    addItemAtColumnRow(block, column, row);
    for (const Part& part : otherParts) {
        ItemMultiLink* linked = makePart(block->getElementType(), level, block, part.corner);
        addItemAtColumnRow(linked, column + part.offset.column, row + part.offset.row);
        block->addLinkedObject(linked);
    }
    recordElement(block);
}
