#include <algorithm>

#include "base/clock.h"
#include "core/time/Days.h"
#include "events/EventTime.h"
#include "events/coins/UserDataActivitySorbelCoinTask.h"
#include "events/collection/UserDataActivityCollectPiece.h"
#include "events/collection/UserDataActivityJigsaw.h"
#include "events/collection/UserDataActivitySorbelCup.h"
#include "events/minor/SmallEventRecords.h"
#include "events/minor/UserDataActivityNine.h"
#include "events/minor/UserDataActivityRandGift.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "events/race/UserDataActivityChase.h"
#include "events/race/UserDataActivityCooking.h"
#include "events/race/UserDataActivityEndlessTreasure.h"
#include "events/savings/OfferRecords.h"
#include "events/savings/UserDataActivityDailyTasks.h"
#include "events/savings/UserDataActivityPiggyBank.h"
#include "gamedata/AppRecords.h"
#include "gamedata/ThisDay.h"
#include "tests/rig/phone.h"

using standin::Json;

namespace rig {

namespace {

// Orders by the written text and not by value, so 9 and 10 become 10, 9. That is enough, as both
// sides go through here and are only compared for equality. The list is taken by value, which
// leaves the caller's entry as it was.
Json sorted(Json list) {
    std::ranges::sort(list.items(), {}, [](const Json& item) { return item.write(); });
    return list;
}

Json listOf(const std::vector<int>& ids) {
    return sorted(Json::list({ids.begin(), ids.end()}));
}

// Reduces a map of records to the ids whose flag is set: with 1 and 3 marked out of 1, 2 and 3 the
// result holds 1 and 3. The server sends such ids directly.
template <class Item>
Json idsOf(const std::map<int, Item>& items, bool Item::* marked) {
    std::vector<int> ids;
    for (const auto& [id, item] : items)
        if (item.*marked) ids.push_back(id);
    return listOf(ids);
}

// "0110"
template <class Items, class IsMarked>
Json flagsOf(const Items& items, IsMarked isMarked) {
    // Unlike the lists of ids, this keeps the order of the items, because a flag has no id beside
    // it. Both sides must hold their tasks or awards in the same order.
    std::string flags;
    for (const auto& item : items)
        flags += std::invoke(isMarked, item) ? '1' : '0';
    return flags;
}

// Takes a member pointer for the game's records and a lambda for JSON items, as std::invoke
// accepts both. The order is kept here, too.
template <class Items, class CountOf>
Json countsOf(const Items& items, CountOf countOf) {
    Json counts = Json::list();
    for (const auto& item : items)
        counts.push(std::invoke(countOf, item));
    return counts;
}

// The server's counterpart to flagsOf() with a member pointer: the same string of digits, made
// from the entries of a JSON list.
Json flagsIn(const Json& list, const char* key) {
    return flagsOf(list, [key](const Json& item) { return item[key].flag(); });
}

// The wrapped progress is text. Parsing it lets it be compared with the server's JSON by content
// and not by spelling.
Json ranOf(const ChaseProgress& progress) {
    return Json::parse(UserDataActivityChase::wrapPlayerData(progress));
}

Json stockOf(const StrDataCooking::Materials& stock) {
    return Json::list(std::vector<Json>(stock.begin(), stock.end()));
}

// What an event's record says was reached, claimed and bought in which cycle, and what the entry says that
// the server would send now. `here` is null while the record holds on to a cycle that is over.
struct Facts {
    const char* event;
    // Refers to the live record, so its validity is read at the time of the comparison and not
    // when the table is built.
    const StrDataBase& record;
    Json (*here)();
    Json (*there)(const Json& entry);
};

// clang-format off
const Facts kFacts[] = {
    {"pass", DataSorbelPass,
     [] {
         // Once the time is up the record may still show the old pass while the server has gone on
         // to the next, so there is nothing to compare.
         if (secondsLeft(DataSorbelPass.countdownId) <= 0) return Json();
         const auto& pass = *UserDataActivitySorbelPass::getInstance();
         return Json::list({DataSorbelPass.cycling, DataSorbelPass.level, DataSorbelPass.score,
                            DataSorbelPass.gold, DataSorbelPass.purchased, pass.getLevelAwardFlag(true),
                            pass.getLevelAwardFlag(false), DataSorbelPass.goldBoxClaimed});
     },
     [](const Json& entry) {
         const Json& player = entry["user_data"];
         // The flags are turned into booleans to match the record's own; the levels, scores and
         // claim flags are passed on as they were sent.
         return Json::list({entry["cycling"], player["level"], player["score"], player["gold"],
                            player["purchase_status"].flag(), player["claim_free_flag"],
                            player["claim_gold_flag"], player["claim_gold_box"].flag()});
     }},
    {"cup", DataSorbelCup,
     [] {
         const CupStatus status = UserDataActivitySorbelCup::getInstance()->getStatus();
         // In these two states the player is still waiting for the result or the award of a cycle
         // that has ended, and the record rightly stays with it.
         if (status == CupStatus_Resulting || status == CupStatus_AwardDue) return Json();
         // The cycle counts as over when only the time for the results is left. With 3600 seconds
         // for them, it is over at 3000 seconds left but not at 4000.
         const bool over = secondsLeft(DataSorbelCup.countdown_id) <= DataSorbelCup.time_for_resulting;
         if (over && status == CupStatus_PreviousAwardDue) return Json(); // the next one waits for the map, too
         return Json::list({DataSorbelCup.cycling, DataSorbelCup.score, DataSorbelCup.pre_cycling});
     },
     [](const Json& entry) {
         return Json::list({entry["cycling"], entry["score"], entry["pre_user_data"]["cycling"].number()});
     }},
    {"jigsaw", DataJigsaw,
     [] {
         return Json::list({DataJigsaw.cycling, DataJigsaw.star, idsOf(DataJigsaw.pieces, &StrDataJigsaw::PieceInfo::lighted),
                            idsOf(DataJigsaw.gifts, &StrDataJigsaw::GiftInfo::claimed)});
     },
     [](const Json& entry) {
         // The order in which pieces were lighted or awards claimed doesn't matter, so both lists
         // are sorted like those made by idsOf().
         return Json::list({entry["cycling"], entry["star"], sorted(entry["lighted_pieces"]),
                            sorted(entry["claimed_awards"])});
     }},
    {"pieces", DataActivityCollectPiece,
     [] {
         return Json::list({DataActivityCollectPiece.cycling, DataActivityCollectPiece.collectCount,
                            listOf(DataActivityCollectPiece.claimedGifts)});
     },
     [](const Json& entry) {
         return Json::list({entry["cycling"], entry["collect_count"], sorted(entry["had_claim"])});
     }},
    {"redeem_lines", DataRedeemWithCL,
     [] {
         return Json::list({DataRedeemWithCL.period, DataRedeemWithCL.count, DataRedeemWithCL.receive_enable});
     },
     [](const Json& entry) {
         return Json::list({entry["period"], entry["collect_progress"], entry["receive_enable"]});
     }},
    {"chase", DataChase, [] { return Json::list({DataChase.cycling, ranOf(DataChase)}); },
     [](const Json& entry) {
         // A player who hasn't begun has no data on the server. The entry then stands for a
         // default progress, run through the same wrapping as the game's.
         return Json::list({entry["cycling"], entry.has("player_data") ? entry["player_data"] : ranOf({})});
     }},
    {"cooking", DataCooking,
     [] {
         return Json::list({DataCooking.cycling, DataCooking.cur_level, DataCooking.score,
                            stockOf(DataCooking.chess_collected)});
     },
     [](const Json& entry) {
         const Json& progress = entry["cooking_client_data"];
         const Json& stock = entry["chess_collected"];
         // An entry without progress means level 1. One without a stock means the pieces of the
         // filler order, which are looked up in the game's own list of orders.
         return Json::list({entry["cycling"], progress["cur_level"].number(1), progress["score"].number(),
                            stock.isNull() ? stockOf(DataCooking.orders[StrDataCooking::kFillerOrder].pieces)
                                           : stock});
     }},
    {"treasure", DataEndlessTreasure,
     [] { return Json::list({DataEndlessTreasure.cycling, DataEndlessTreasure.cur_index}); },
     [](const Json& entry) { return Json::list({entry["cycling"], entry["cur_index"]}); }},
    {"dailytasks", DataDailyTasks,
     [] {
         const StrDataDailyTasks::Period &day = DataDailyTasks.day, &week = DataDailyTasks.week;
         using Gift = StrDataDailyTasks::AwardInfo;
         // The claims are three separate strings, for the tasks, the day's awards and the week's
         // awards, so a difference shows which group it is in.
         return Json::list({day.time_id, day.activeness, week.activeness,
                            flagsOf(DataDailyTasks.tasks, &StrDataDailyTasks::TaskInfo::is_claim),
                            flagsOf(day.awards, &Gift::is_claim), flagsOf(week.awards, &Gift::is_claim)});
     },
     [](const Json& entry) {
         const Json &day = entry["day"], &week = entry["week"];
         return Json::list({day["day"], day["cur_activeness"], week["cur_activeness"],
                            flagsIn(day["task_info"], "is_claim"), flagsIn(day["awards_info"], "is_claim"),
                            flagsIn(week["awards_info"], "is_claim")});
     }},
    {"coin_tasks", DataActivitySorbelCoinTask,
     [] {
         return Json::list({DataActivitySorbelCoinTask.cycling,
                            flagsOf(DataActivitySorbelCoinTask.tasks, &SorbelCoinTaskInfo::hadClaim),
                            countsOf(DataActivitySorbelCoinTask.tasks, &SorbelCoinTaskInfo::complete)});
     },
     [](const Json& entry) {
         // Claimed and completed are kept apart: a task can have its full count and still be
         // unclaimed.
         return Json::list({entry["cycling"], flagsIn(entry["task_info"], "hadClaim"),
                            countsOf(entry["task_info"],
                                     [](const Json& task) { return task["complete"].number(); })});
     }},
    {"nine", DataActivityNine,
     [] {
         const auto& nine = *UserDataActivityNine::getInstance();
         // The level data comes as text and is parsed for the comparison with the JSON object of
         // the entry. The claimed boxes are sorted on both sides.
         return Json::list({DataActivityNine.cycle, Json::parse(nine.getLevelDataWithJson()),
                            listOf(DataActivityNine.claimedGiftBoxes)});
     },
     [](const Json& entry) {
         return Json::list({entry["cycling"], entry["levelProgress"], sorted(entry["hadReceiveLevel"])});
     }},
    {"piggybank", DataActivityPiggyBank,
     [] { return Json::list({DataActivityPiggyBank.pig_level, DataActivityPiggyBank.saved_gold}); },
     [](const Json& entry) { return Json::list({entry["pig_level"], entry["saved_gold"]}); }},
    {"randgift", DataRandGift, [] { return Json::list({DataRandGift.curDate, DataRandGift.userWatchCount}); },
     [](const Json& entry) { return Json::list({entry["cur_date"], entry["user_watch_count"]}); }},
    {"prevent_loss", DataPreventLoss,
     [] { return Json::list({DataPreventLoss.cycle, DataPreventLoss.claim_count}); },
     [](const Json& entry) { return Json::list({entry["cycle"], entry["claim_count"]}); }},
    {"offline_step", DataOfflineStep,
     [] { return Json::list({DataOfflineStep.cycle, DataOfflineStep.count_used}); },
     [](const Json& entry) { return Json::list({entry["cycle"], entry["count_used"]}); }},
    {"festival_discount", DataFestivalDiscount,
     [] { return Json::list({DataFestivalDiscount.packageLevel, DataFestivalDiscount.iap_id}); },
     [](const Json& entry) { return Json::list({entry["packageLevel"], entry["iap_id"]}); }},
    {"flipped_gifts", DataActivityFlippedGifts, [] { return Json::list({DataActivityFlippedGifts.iap_id}); },
     [](const Json& entry) { return Json::list({entry["iap_id"]}); }},
    {"promotion", DataPromotion, [] { return Json::list({DataPromotion.cycling, int(DataPromotion.claimed)}); },
     [](const Json& entry) { return Json::list({entry["cycling"], entry["claim_count"]}); }},
};
// clang-format on

// What follows an offer that was sold out is news to the game until its next day or list.
bool isNews(const standin::Cycle& cycle, Kind list, const standin::Server& server) {
    // Searched from the back, so this is the latest time the game asked for this list. If it never
    // asked, the answer below is false.
    const auto asked = std::ranges::find(server.heard().rbegin(), server.heard().rend(), list,
                                         &standin::Server::Heard::kind);
    // The cycle must have begun after both the last request and the start of the game's current
    // day. On day 3, which starts at 3 * 86400 = 259200, a cycle from 260000 is news if the list
    // was last asked for at 259500, but not if it was at 260100. The cast makes the product 64
    // bits wide; 32 bits would overflow from day 24856 on.
    return asked != server.heard().rend() && asked->second < cycle.start &&
           thisDay.number * int64_t(dk::one_day_second) < cycle.start;
}

} // namespace

// Gives one part for each event that differs, with both lists written out, and an empty string if
// there is none.
std::string Phone::eventsDifference() {
    std::string difference;
    for (const Facts& facts : kFacts) {
        standin::Event& event = server().event(facts.event);
        const Kind list = event.offer()["list"].number() == 2 ? Kind::SecondList : Kind::FirstList;
        // Built like a request of this account at the present moment, so the entry is what the
        // game would be told if it asked now.
        standin::Call call{{}, list, account(), engine::Clock::now()};
        Json entries = Json::list();
        event.list(call, entries);
        const bool listed = entries.size() > 0;
        // An event that is still running but not listed goes on to the comparison, where the game
        // must then hold no valid record of it.
        if (!listed && !event.cycle().running) continue; // the game needn't know that it was ended early

        // Only a missing record is excused here. If the game has a valid one, it is compared even
        // when the cycle is new.
        if (listed && !facts.record.valid && isNews(event.cycle(), list, server())) continue;
        // A word and not null, because a null from the game's side means that the event is to be
        // skipped. It also reads well in the message.
        const Json nothing = "nothing";
        const Json here = facts.record.valid ? facts.here() : nothing;
        const Json there = listed ? facts.there(entries.at(0)) : nothing;
        // A piggy bank that is behind would add something like: piggybank: [2,100] here, [2,120]
        // there. The inner parentheses are needed because the event's name is a plain char
        // pointer, which can't be added to another literal.
        if (!here.isNull() && here != there)
            difference += facts.event + (": " + here.write()) + " here, " + there.write() + " there; ";
    }
    return difference;
}

} // namespace rig
