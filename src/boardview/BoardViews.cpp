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
        {GIType_PiecesMatch, VIEW(GIPiecesMatch)},
        {GIType_PiecesDrop, VIEW(GIPiecesDrop)},
        {GIType_ChessBoard, VIEW(GIChessBoard)},
        {GIType_GameOver, VIEW(GIGameOver)},
        {GIType_TransBoard, VIEW(GIItemTransBoard)},
        {GIType_JellyCake, VIEW(GIItemJellyCake)},
        {GIType_Chocolate, VIEW(GIItemChocolate)},
        {GIType_WhiteChoc, VIEW(GIItemWhiteChoc)},
        {GIType_Marshmallow, VIEW(GIItemMarshmallow)},
        {GIType_BearBottomIce, VIEW(GIItemBearBottomIce)},
        {GIType_Fly, VIEW(GIItemFly)},
        {GIType_Egg, VIEW(GIItemEgg)},
        {GIType_MagicBox, VIEW(GIItemMagicBox)},
        {GIType_MagicStone, VIEW(GIItemMagicStone)},
        {GIType_PoppingSorbel, VIEW(GIItemPoppingSorbel)},
        {GIType_Jam, VIEW(GIItemJam)},
        {GIType_ColorStone, VIEW(GIItemColorStone)},
        {GIType_Chameleon, VIEW(GIEleChameleon)},
        {GIType_GiftPieces, VIEW(GIEleGiftPieces)},
        {GIType_Vine, VIEW(GIItemVine)},
        {GIType_IceCake, VIEW(GIItemIceCake)},
        {GIType_Snow, VIEW(GIItemSnow)},
        {GIType_IceBrick, VIEW(GIItemIceBrick)},
        {GIType_Honey, VIEW(GIItemHoney)},
        {GIType_BearInHoney, VIEW(GIItemBearInHoney)},
        {GIType_BlackSorbel, VIEW(GIItemBlackSorbel)},
        {GIType_HardStone, VIEW(GIItemHardStone)},
        {GIType_RocketShell, VIEW(GIItemRocketShell)},
        {GIType_Mushroom, VIEW(GIItemMushroom)},
        {GIType_IceBox, VIEW(GIItemIceBox)},
    };
}
