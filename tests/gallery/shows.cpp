// The board in the middle of its shows.

#include <stdexcept>

#include "board/items/ItemBase.h"
#include "board/messages/BoardMessages.h"
#include "tests/gallery/gallery.h"
#include "tests/rig/screens/level_play.h"

namespace gallery {
namespace {

namespace level = rig::level;

// Listens for one kind of message; of hits, for those on one type of item.
class Ear final : public MsgDispatchDelegate {
public:
    // The type counts only when the id is MsgTypeItemMatch; with another id it is not looked at,
    // so ItemTypeNone will do.
    Ear(MsgDispatchType id, ItemTypeEnum type)
        : m_id(id)
        , m_type(type) {
        // The dispatcher is given the object itself, so an Ear has to stay in place until its
        // destructor takes it off the list.
        MsgDispatch::getInstance()->registMsgReceive(this);
    }
    ~Ear() { MsgDispatch::getInstance()->removeMsgReceive(this); }

    void receiveMsg(int id, MsgBase* msg) override {
        // The cast is reached only for MsgTypeItemMatch, as || stops once the left side is true.
        // An Ear for ItemTypeVine stays deaf to a hit on ItemTypeIceCake, and once it has heard a
        // vine, later hits on other items don't undo that.
        if (id == m_id)
            heard |= id != MsgTypeItemMatch || static_cast<MsgItemMatch*>(msg)->item->getItemType() == m_type;
    }

    bool heard = false;

private:
    MsgDispatchType m_id;
    ItemTypeEnum m_type;
};

// Plays good swaps, one a turn, until the ear has heard its message. The ear is const here, but
// the dispatcher changes it while the game runs.
void playUntil(Game& game, const Ear& ear) {
    level::prolong();
    while (!ear.heard) {
        // Without the exception, a level that ended too early would keep the loop going for ever.
        if (!level::awaitTurn(game)) throw std::runtime_error("The level is over before its show.");
        level::makeGoodSwap(game);
        // Stopping at the message itself makes the seconds in showOf count from there. If the swap
        // brought no such message, the player's next turn or the level's end stops the wait
        // instead.
        game.runUntil([&] { return ear.heard || level::isPlayersTurn() || level::isOver(); });
    }
}

// The picture is taken so many seconds after the first such message.
Row showOf(const std::string& name, const char* stage, MsgDispatchType id, double seconds,
           ItemTypeEnum type = ItemTypeNone) {
    // The lambda copies the pointer to the stage's name, not its text, so callers must pass a
    // string that lives on, such as a literal.
    return {"show_" + name, {.level = 30}, [=](Game& game) {
                level::enterStage(game, stage);
                // This Ear is a temporary: it is registered only after the stage has been entered,
                // and gone again before the last seconds run.
                playUntil(game, Ear(id, type));
                game.run(seconds);
            }};
}

Row hitOf(const std::string& name, const char* stage, ItemTypeEnum type, double seconds = 0.15) {
    return showOf(name, stage, MsgTypeItemMatch, seconds, type);
}

// No Ear is needed here: the swap itself starts the show, so the seconds count from the return of
// swapSpecials.
Row swapOf(const std::string& name, PiecesEffectType first, PiecesEffectType second, double seconds) {
    return {"show_" + name, {.level = 30}, [=](Game& game) {
                level::enterStage(game, "01_first_steps");
                level::swapSpecials(game, first, second);
                game.run(seconds);
            }};
}

// The seconds belong to each show's own pace: chocolate is caught 0.1 after its message, the cake
// only 2 after its start. A row called "swap" ends up as "show_swap".
const Rows kRows{
    showOf("swap", "01_first_steps", MsgTypeSwapPieces, 0.4),
    showOf("single_line", "03_lines", MsgTypeHorizontalMatch, 0.2),
    showOf("single_bomb", "07_bombs", MsgTypeBombMatch, 0.2),
    swapOf("single_colour", EffectColor, EffectNone, 0.9),
    swapOf("line_line", EffectHorizontal, EffectVertical, 0.5),
    swapOf("bomb_line", EffectBomb, EffectVertical, 0.7),
    swapOf("bomb_bomb", EffectBomb, EffectBomb, 0.5),
    swapOf("colour_line", EffectColor, EffectVertical, 1),
    swapOf("colour_colour", EffectColor, EffectColor, 1.4),
    showOf("chocolate", "12_chocolate_shop", MsgTypeChocolateSpread, 0.1),
    showOf("jam", "16_jam_roll", MsgTypeCreateJam, 0.15),
    showOf("fly", "18_flies", MsgTypeItemFlyBreakDown, 0.15),
    showOf("cake", "20_layer_cake", MsgTypeJellyCakeBombStart, 2),
    showOf("egg", "21_egg_hunt", MsgTypeItemEggBrood, 0.5),
    showOf("marshmallow", "22_marshmallows", MsgTypeMarshmallowSpread, 0.2),
    showOf("magic_box", "24_magic_boxes", MsgTypeStrikeMatchMagicBox, 0.4),
    showOf("rocket", "25_rockets", MsgTypeStrikeLuanchRocketShell, 0.2),
    showOf("popping", "27_popping", MsgTypePoppingSorbelCollect, 0.3),
    showOf("belt", "28_belts", MsgTypeItemTransBoard, 0.35),
    showOf("gift", "29_gifts", MsgTypeGiftPiecesMatch, 0.1),
    showOf("magic_stone", "32_magic_stones", MsgTypeMagicStoneBombStart, 0.25),
    showOf("twins", "33_black_sorbels", MsgTypeBlackSorbelMatch, 0.1),
    showOf("chameleon", "34_portals", MsgTypeChameleonEffect, 0.3),
    showOf("white_chocolate", "35_white_chocolate", MsgTypeChocolateGrow, 0.1),
    hitOf("thin_ice", "04_thin_ice", ItemTypeIceCake),
    hitOf("vine", "09_vines", ItemTypeVine),
    hitOf("stone", "14_stepping_stones", ItemTypeColourStone),
    hitOf("ice_brick", "19_frozen_pond", ItemTypeIceBrick),
    hitOf("ice_bear", "23_sleeping_bears", ItemTypeBearBottomIce, 1),
    hitOf("honey_bear", "26_honey_bears", ItemTypeBearInHoney, 0.5),
    hitOf("mushroom", "36_mushroom_wood", ItemTypeMushroom),
    hitOf("ice_box", "37_grand_feast", ItemTypeIceBox),
};

} // namespace
} // namespace gallery
