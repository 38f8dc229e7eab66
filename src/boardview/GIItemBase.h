#pragma once

#include <map>

#include "board/messages/MsgDispatch.h"
#include "engine/names.h"

// The thirty views, in the order in which they hear a message.
enum GITypeEnum : int {
    GIType_PiecesMatch,
    GIType_PiecesDrop,
    GIType_ChessBoard,
    GIType_GameOver,
    GIType_TransBoard,
    GIType_JellyCake,
    GIType_Chocolate,
    GIType_WhiteChoc,
    GIType_Marshmallow,
    GIType_BearBottomIce,
    GIType_Fly,
    GIType_Egg,
    GIType_MagicBox,
    GIType_MagicStone,
    GIType_PoppingSorbel,
    GIType_Jam,
    GIType_ColorStone,
    GIType_Chameleon,
    GIType_GiftPieces,
    GIType_Vine,
    GIType_IceCake,
    GIType_Snow,
    GIType_IceBrick,
    GIType_Honey,
    GIType_BearInHoney,
    GIType_BlackSorbel,
    GIType_HardStone,
    GIType_RocketShell,
    GIType_Mushroom,
    GIType_IceBox,
};

// The base of the board views. A view hears every message of the board for as long as it is part of a level's
// display, and shows those that it knows on the level scene's nodes; it never changes the board.
class GIItemBase : public Node, public MsgDispatchDelegate {
public:
    // From a board node to a companion that lives outside it: the back of an ice box. Owns nothing.
    static inline std::map<Node*, Node*> mapItemUnit;
    static void cleanMapItemUnit() { mapItemUnit.clear(); }

    ~GIItemBase() override;
    bool init() override;
    void cleanup() override; // whoever still holds a view that was removed: it hears no more
    void receiveMsg(int, MsgBase*) override {}
};

std::map<GITypeEnum, GIItemBase*> createBoardViews(); // BoardViews.cpp has their table

// The function by which that table makes a view whose class stays in its source file.
#define VIEW_MAKER(Class)                                                                                    \
    GIItemBase* make##Class() {                                                                              \
        return engine::make<Class>();                                                                        \
    }
