/*
 * Adds the rows of the jigsaw and the cup. The functions prepare the event's data, directly or
 * through the rig's helpers, and open the popup afterwards, so that it finds the state ready. A
 * moment in motion is caught by a shorter wait, and the way out then first lets the motion end.
 */
#include "core/PopupLayerEnum.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "map/overlay/StageConstantUI.h"
#include "tests/gallery/gallery.h"
#include "tests/rig/screens/collection_play.h"

namespace gallery {
namespace {

using namespace rig::collection;

const rig::Setup kJigsaw{.level = 30, .events = {"jigsaw"}}, kCup{.level = 30, .events = {"cup"}};

auto opened(PopupLayerEnum popup) {
    return [=](Game& game) { game.open(popup, 2); };
}

// The count is the number of layers to close: 2 where a guide or a further popup lies over the
// main one, 1 where it stands alone.
auto backKeys(int count) {
    return [=](Game& game) {
        game.run(2);
        for (int i = 0; i < count; ++i)
            game.back();
    };
}

void openJigsaw(Game& game) {
    prepareJigsaw(game, {1, 2, 6, 7, 10, 13}, 3);
    game.open(PopupLayerEnum_ActJigsawMain, 2);
}

// Each tap turns the guide one page on, so 0 taps leave the first page.
void showGuide(Game& game, int taps) {
    game.open(PopupLayerEnum_ActJigsawMain, 2);
    for (int i = 0; i < taps; ++i)
        game.tap("PopupLayerActGuide", 1.5);
}

void showLine(Game& game) {
    prepareJigsaw(game, {3, 7, 11, 15}, 1);
    game.open(PopupLayerEnum_ActJigsawMain, 1.2);
}

void showSecondPicture(Game& game) {
    DataJigsaw.cycling = 2;
    DataJigsaw.finished = true;
    // The binding is a reference, so the change reaches the event's own data and not a copy.
    for (auto& [id, piece] : DataJigsaw.pieces)
        piece.lighted = true;
    for (auto& [id, gift] : DataJigsaw.gifts)
        gift.claimed = true;
    game.open(PopupLayerEnum_ActJigsawMain);
}

void showStarsOnMap(Game& game) {
    prepareJigsaw(game, {}, 3);
    // Cleared after the preparation, so that the stars in the picture come from jigsawCollect()
    // alone.
    DataJigsaw.pendingStar = 0;
    game.toMap();
    // Gives the map three seconds and closes whatever opens over it meanwhile.
    for (int i = 0; i < 3; ++i)
        game.run(1), game.back(0);
    StageConstantUI::getInstance()->jigsawCollect(3);
    game.run(0.9);
}

void showRanking(Game& game) {
    joinCup(game, 1, 900);
    game.skip(standin::kDay);
    DataSorbelPass.purchased = true;
    game.open(PopupLayerEnum_ActSorbelCupMain, 2);
}

void showOddNames(Game& game) {
    joinCup(game, 1, 900);
    Game::save().setPlayerProfile("สวัสดีครับผมชื่อสมชาย", "head_icon_2.png");
    // The prepared answer must be in place before the popup asks for the ranking. It holds eight
    // rivals, from rank 9 down to 2, with names in several scripts and one of 24 wide letters, to
    // try fonts and widths; the player is first.
    game.server().setFault(rig::Kind::CupRank, rig::Fault::answers(R"({"self_rank":1,"rank_info":[
        [9,"","",0],[8,"น้ำผึ้งหวานอร่อยที่สุด","",1],[7,"三个相同的糖果在一起真好吃","",0],
        [6,"Александра Константиновна","",0],[5,"Maximiliane von Hohenberg","",0],
        [4,"WWWWWWWWWWWWWWWWWWWWWWWW","",1],[3,"がんばれ～！さくら","",0],[2,"Ann","",0]]})"));
    game.open(PopupLayerEnum_ActSorbelCupMain, 2);
}

// The two scores decide the outcome: 5 against 1 wins the cup, 1 against 90 ends without a gift.
// Joining comes before the skip, as the result belongs to a cup that the player has entered.
void showResult(Game& game, int score, int bestRival) {
    joinCup(game, score, bestRival);
    skipToCupResult(game);
    game.open(PopupLayerEnum_ActSorbelCupMain, 2);
}

const Rows kRows{
    {"jigsaw_post", kJigsaw, opened(PopupLayerEnum_ActJigsawPost)},
    {"jigsaw_help", kJigsaw, opened(PopupLayerEnum_ActJigsawHelp)},
    {"jigsaw_guide_1", kJigsaw, [](Game& game) { showGuide(game, 0); }, backKeys(2)},
    {"jigsaw_guide_2", kJigsaw, [](Game& game) { showGuide(game, 1); }, backKeys(2)},
    {"jigsaw_main", kJigsaw, openJigsaw},
    {"jigsaw_lighting", kJigsaw, [](Game& game) { openJigsaw(game), tapPiece(game, 9, 0.8); }, backKeys(1)},
    {"jigsaw_line", kJigsaw, showLine, noWayOut},
    {"jigsaw_too_few", kJigsaw, [](Game& game) { openJigsaw(game), tapPiece(game, 16, 1); }, backKeys(2)},
    {"jigsaw_finished", kJigsaw, showSecondPicture},
    {"jigsaw_stars_on_map", kJigsaw, showStarsOnMap},
    {"cup_post", kCup, opened(PopupLayerEnum_ActSorbelCupPost)},
    {"cup_ranking", {.level = 30, .events = {"cup", "pass"}}, showRanking},
    {"cup_odd_names", {.level = 30, .events = {"cup", "pass"}}, showOddNames},
    {"cup_first", kCup, [](Game& game) { showResult(game, 5, 1); }, noWayOut},
    {"cup_no_gift", kCup, [](Game& game) { showResult(game, 1, 90); }},
    {"cup_award", kCup, [](Game& game) { showResult(game, 5, 1), game.tap("claimBtn", 3); }, noWayOut},
};

} // namespace
} // namespace gallery
