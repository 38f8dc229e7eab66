// The replies of the events that don't read theirs in a class of their own.

#include "net/NetDataActivity.h"

#include <cstdlib>

#include "core/Constants.h"
#include "core/Screens.h"
#include "events/EventJson.h"
#include "events/coins/SorbelCoins.h"
#include "events/minor/SmallEventRecords.h"
#include "events/minor/UserDataActivityNine.h"
#include "gamedata/ActivityManager.h"
#include "gamedata/AppRecords.h"
#include "gamedata/Texts.h"
#include "gamedata/ThisDay.h"
#include "net/ServerReply.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "social/FacebookData.h"
#include "social/WorldRank.h"
#include "storage/AwardSources.h"
#include "storage/DataSave.h"
#include "store/SorbelSubscribeManager.h"

namespace json = engine::json;

namespace {

CDataSave& save() {
    return *CDataSave::getInstance();
}

// [rank, player, count, name, head, badge]
StrDataCollectedRank rankRow(const json::Value& row) {
    const auto number = [&row](size_t place) { return json::toInt(json::element(row, place)); };
    const auto text = [&row](size_t place) { return json::toText(json::element(row, place)); };
    return {std::to_string(json::toInt64(json::element(row, 1))),
            number(0),
            number(2),
            text(3),
            text(4),
            number(5)};
}

} // namespace

// --- Collected lines ---

// A full list that lacks the player gives up its last row for him.
void NetDataActivity::handleDataActCLRank(const RequestProperty*, const MessageHttp* message) {
    constexpr size_t kFullList = 100;
    const ServerReply reply(message);
    if (!reply.readable()) return;

    std::vector<StrDataCollectedRank>& rows = DataCollectedLine.rankList;
    rows.clear();
    const std::string player = save().getPlayerID();
    bool found = false;
    for (const json::Value& values : elementsOf(reply.root(), "list")) {
        StrDataCollectedRank& row = rows.emplace_back(rankRow(values));
        if (row.playerId != player) continue;
        row.name = DataFacebook.name;
        row.icon = DataFacebook.picture;
        found = true;
    }
    if (!found && rows.size() >= kFullList)
        rows.back() = {player, reply.integer("current_rank").value_or(0),
                       reply.integer("current_count").value_or(0), DataFacebook.name, DataFacebook.picture};
    dk::MessageCenter::getInstance()->postMessage(Msg_UpdateActCLRank);
}

// Nobody waits for it: the map finds the result, and shows it.
void NetDataActivity::handleDataActCLRankAward(const RequestProperty* request, const MessageHttp* message) {
    constexpr int kGranted = 1, kLastRefusal = 4;
    StrDataCollected& contest = DataCollectedLine;
    const int period = std::atoi(request->extraData1.c_str());
    const ServerReply reply(message);
    const std::optional<int> status = reply.result();
    if (period == contest.period)
        contest.rankAwardRequest = status              ? StrDataCollected::Answered
                                   : reply.isVerdict() ? StrDataCollected::Unreadable
                                                       : StrDataCollected::Failed;
    const std::string award = reply.text("reward").value_or("");
    if (status == kGranted) {
        DataContestResults.unshown.push_back({reply.integer("current_rank").value_or(0), award});
        ActivityManager::getInstance()->claimCollectedLineRankAward(period, award);
    }
    const bool nothingToClaim =
        status == kGranted ? award.empty() : status > kGranted && status <= kLastRefusal;
    if (nothingToClaim) save().closeContest(period);
    if (!reply.isVerdict()) return;
    thisDay.visit.answeredContests.insert(period);
    ActivityManager::getInstance()->findMissedContest();
}

void NetDataActivity::handleDataActRedeemCLAward(const RequestProperty*, const MessageHttp* message) {
    StrDataCollected& redeem = DataRedeemWithCL;
    redeem.rankAwardRequest = StrDataCollected::Failed;
    redeem.rankAwardGoods.clear();
    if (const ServerReply reply(message); reply.says(0)) {
        const std::string award = reply.text("reward").value_or("");
        save().claimOnce(award, false, AwardFrom_RedeemCLAward, redeem, [&] {
            redeem.rankAwardRequest = StrDataCollected::Answered;
            redeem.rankAwardGoods = award;
            redeem.receive_enable = redeem.count = 0;
            save().updateActivityInfoInDB(redeem);
        });
    }
    dk::MessageCenter::getInstance()->postMessage(Msg_GetActRedeemCLResult);
}

// --- Gifts ---

// The popup reads a refusal from the document; an award that the save couldn't store is no success to it.
void NetDataActivity::handleDataClaimGiftBoxActNine(const RequestProperty*, const MessageHttp* message) {
    const ServerReply reply(message);
    bool usable = reply.result(0).has_value();
    if (reply.saysOrOmits(0)) {
        const int level = reply.integer("level").value_or(0);
        usable = save().claimOnce(reply.text("award").value_or(""), false, AwardFrom_ActivityNine,
                                  DataActivityNine,
                                  [level] { DataActivityNine.claimedGiftBoxes.push_back(level); });
        if (usable) GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ActNineGift, {level});
    }
    reply.post(Msg_ClaimGiftBoxActNine, usable);
}

void NetDataActivity::handleDataClaimPreventLoss(const RequestProperty*, const MessageHttp* message) {
    const ServerReply reply(message);
    bool granted = false;
    if (reply.saysOrOmits(0)) {
        readField(reply.root(), "claim_count", DataPreventLoss.claim_count);
        if (const std::optional<std::string> award = reply.text("award")) {
            granted = save().playerGetAward(*award, false, AwardFrom_PreventLossAward);
            DataPreventLoss.award.clear();
        }
    }
    reply.post(Msg_GetPreventLossAward, granted);
}

void NetDataActivity::handleDataPromotionAward(const RequestProperty*, const MessageHttp* message) {
    const ServerReply reply(message);
    const std::optional<std::string> award = reply.saysOrOmits(0) ? reply.text("award") : std::nullopt;
    const auto mark = [&award] {
        DataPromotion.award = *award;
        DataPromotion.claimed = DataPromotion.claimedNow = true;
    };
    const bool granted =
        award && save().claimOnce(*award, false, AwardFrom_FacebookPromotion, DataPromotion, mark);
    reply.post(Msg_PromotionAward, granted);
}

// --- Boosters for coins, rankings, subscriptions ---

void NetDataActivity::handleDataMomentProps(const RequestProperty*, const MessageHttp* message) {
    const ServerReply reply(message);
    const std::optional<std::string> award = reply.text("award");
    const auto pay = [&reply] {
        if (const std::optional<int> price = reply.integer("spend_sorbelcoin"))
            spendSorbelCoins(*price, "exchange_props");
    };
    const bool bought =
        reply.saysOrOmits(0) && save().claimOnce(award.value_or(""), false, AwardFrom_MomentProps, pay);
    if (bought && award) screens().showTip(DataMultiLanguage["common.purchase.success"].text);
    reply.post(Msg_MomentPropsExchange, bought);
}

void NetDataActivity::handleDataWorldRank(const RequestProperty*, const MessageHttp* message) {
    const ServerReply reply(message);
    reply.post(Msg_GetWorldRank, reply.saysOrOmits(0) && WorldRank::readReply(reply.root()));
}

void NetDataActivity::handleDataSubscribeState(const RequestProperty*, const MessageHttp* message) {
    const ServerReply reply(message);
    if (reply.saysOrOmits(0)) CSorbelSubscribeManager::getInstance()->handleSubscribeState(reply.root());
}
