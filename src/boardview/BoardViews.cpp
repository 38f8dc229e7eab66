#include "boardview/GIItemBase.h"

// Each row names the function that VIEW_MAKER has made in its view's source file.
#define VIEW(Class)                                                                                          \
    [] {                                                                                                     \
        extern GIItemBase* make##Class();                                                                    \
        return make##Class();                                                                                \
    }()

// They are made, and so begin to listen, in the order of their keys.
std::map<GITypeEnum, GIItemBase*> createBoardViews() {
    return {
        // WIRE: {GIType_PiecesMatch, VIEW(GIPiecesMatch)},
        {GIType_PiecesDrop, VIEW(GIPiecesDrop)},
        {GIType_ChessBoard, VIEW(GIChessBoard)},
        // WIRE: {GIType_GameOver, VIEW(GIGameOver)},
        // WIRE: {GIType_TransBoard, VIEW(GIItemTransBoard)},
        // WIRE: {GIType_JellyCake, VIEW(GIItemJellyCake)},
        // WIRE: {GIType_Chocolate, VIEW(GIItemChocolate)},
        // WIRE: {GIType_WhiteChoc, VIEW(GIItemWhiteChoc)},
        // WIRE: {GIType_Marshmallow, VIEW(GIItemMarshmallow)},
        // WIRE: {GIType_BearBottomIce, VIEW(GIItemBearBottomIce)},
        // WIRE: {GIType_Fly, VIEW(GIItemFly)},
        // WIRE: {GIType_Egg, VIEW(GIItemEgg)},
        // WIRE: {GIType_MagicBox, VIEW(GIItemMagicBox)},
        // WIRE: {GIType_MagicStone, VIEW(GIItemMagicStone)},
        // WIRE: {GIType_PoppingSorbel, VIEW(GIItemPoppingSorbel)},
        // WIRE: {GIType_Jam, VIEW(GIItemJam)},
        // WIRE: {GIType_ColorStone, VIEW(GIItemColorStone)},
        // WIRE: {GIType_Chameleon, VIEW(GIEleChameleon)},
        // WIRE: {GIType_GiftPieces, VIEW(GIEleGiftPieces)},
        // WIRE: {GIType_Vine, VIEW(GIItemVine)},
        // WIRE: {GIType_IceCake, VIEW(GIItemIceCake)},
        // WIRE: {GIType_Snow, VIEW(GIItemSnow)},
        // WIRE: {GIType_IceBrick, VIEW(GIItemIceBrick)},
        // WIRE: {GIType_Honey, VIEW(GIItemHoney)},
        // WIRE: {GIType_BearInHoney, VIEW(GIItemBearInHoney)},
        // WIRE: {GIType_BlackSorbel, VIEW(GIItemBlackSorbel)},
        // WIRE: {GIType_HardStone, VIEW(GIItemHardStone)},
        // WIRE: {GIType_RocketShell, VIEW(GIItemRocketShell)},
        // WIRE: {GIType_Mushroom, VIEW(GIItemMushroom)},
        // WIRE: {GIType_IceBox, VIEW(GIItemIceBox)},
    };
}
