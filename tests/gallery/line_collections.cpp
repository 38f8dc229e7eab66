#include "base/settings.h"
#include "core/PopupLayerEnum.h"
#include "events/collection/UserDataActivityCollectPiece.h"
#include "gamedata/AppRecords.h"
#include "tests/gallery/gallery.h"

namespace gallery {
namespace {

const rig::Setup kPieces{.level = 30, .events = {"pieces"}};
const rig::Setup kContest{.level = 30, .events = {"collected_lines"}};
const rig::Setup kRedeem{.level = 30, .events = {"redeem_lines"}};

auto pieces(int total, int moreGifts = 0) {
    return [=](Game& game) {
        auto& record = DataActivityCollectPiece;
        record.collectCount = total;
        if (total > 0) record.claimedGifts = {0};
        for (int gift = 1; gift <= moreGifts; ++gift) {
            record.giftTargets.push_back(100 * gift);
            record.giftAwards.push_back("Gold=100");
        }
        game.open(PopupLayerEnum_ActCollectPiece);
    };
}

void preview(Game& game) {
    pieces(0)(game);
    game.tap("giftBox_1/btnBox");
}

void backTwice(Game& game) {
    game.back();
    game.back();
}

void warning(Game& game) {
    game.toLevel(30);
    DataCommon.lineCountsInLevel = true;
    DataCommon.levelLineCount = 4;
    game.run(5);
    game.open(PopupLayerEnum_ActCLConfirmQuit);
}

auto contest(PopupLayerEnum type, int count) {
    return [=](Game& game) {
        DataCollectedLine.count = count;
        game.open(type, 2);
    };
}

auto contestResult(const char* award) {
    return [=](Game& game) {
        DataContestResults.unshown = {{.rank = 2, .award = award}};
        game.open(PopupLayerEnum_ActCLRankAward, 2);
    };
}

auto redeem(bool hatched, int count, int receivable = 1) {
    return [=](Game& game) {
        engine::Settings::setBool("CallRabbit", hatched);
        DataRedeemWithCL.count = count;
        DataRedeemWithCL.receive_enable = receivable;
        game.open(PopupLayerEnum_ActRedeemWithCL);
    };
}

const Rows kRows{
    {"lines_pieces", kPieces, pieces(35)},
    {"lines_pieces_five", kPieces, pieces(12, 2)},
    {"lines_pieces_preview", kPieces, preview, backTwice},
    {"lines_warning", kContest, warning},
    {"lines_rules", kContest, contest(PopupLayerEnum_ActCLDescribe, 7)},
    {"lines_attending", kContest, contest(PopupLayerEnum_ActCLAttendingAward, 20), backTwice},
    {"lines_ranking", kContest, contest(PopupLayerEnum_ActCLRank, 8)},
    {"lines_ranking_top", kContest, contest(PopupLayerEnum_ActCLRank, 900)},
    {"lines_rank_award", kContest, contestResult("Gold=150+Goods_1=2")},
    {"lines_rank_no_award", kContest, contestResult("")},
    {"lines_redeem_egg", kRedeem, redeem(false, 0)},
    {"lines_redeem_collecting", kRedeem, redeem(true, 25)},
    {"lines_redeem_received", kRedeem, redeem(true, 0, 0)},
};

} // namespace
} // namespace gallery
