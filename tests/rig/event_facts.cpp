#include <algorithm>

#include "base/clock.h"
#include "events/coins/UserDataActivitySorbelCoinTask.h"
#include "events/collection/UserDataActivityCollectPiece.h"
#include "events/collection/UserDataActivityJigsaw.h"
#include "events/minor/SmallEventRecords.h"
#include "events/minor/UserDataActivityNine.h"
#include "events/minor/UserDataActivityRandGift.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "events/race/UserDataActivityEndlessTreasure.h"
#include "events/savings/UserDataActivityDailyTasks.h"
#include "events/savings/UserDataActivityPiggyBank.h"
#include "tests/rig/phone.h"

using standin::Json;

namespace rig {

namespace {

Json sorted(Json list) {
    std::ranges::sort(list.items(), {}, [](const Json& item) { return item.write(); });
    return list;
}

Json listOf(const std::vector<int>& ids) {
    return sorted(Json::list({ids.begin(), ids.end()}));
}

template <class Item>
Json idsOf(const std::map<int, Item>& items, bool Item::*marked) {
    std::vector<int> ids;
    for (const auto& [id, item] : items)
        if (item.*marked) ids.push_back(id);
    return listOf(ids);
}

// "0110"
template <class Items, class IsMarked>
Json flagsOf(const Items& items, IsMarked isMarked) {
    std::string flags;
    for (const auto& item : items)
        flags += std::invoke(isMarked, item) ? '1' : '0';
    return flags;
}

Json flagsIn(const Json& list, const char* key) {
    return flagsOf(list, [key](const Json& item) { return item[key].flag(); });
}

// What an event's record says was claimed and bought, and what the entry says that the server would send now.
// Both begin with the cycle.
struct Facts {
    const char* event;
    const StrDataBase& record;
    Json (*here)();
    Json (*there)(const Json& entry);
};

// clang-format off
const Facts kFacts[] = {
    {"pass", DataSorbelPass,
     [] {
         const auto& pass = *UserDataActivitySorbelPass::getInstance();
         return Json::list({DataSorbelPass.cycling, DataSorbelPass.purchased, pass.getLevelAwardFlag(true),
                            pass.getLevelAwardFlag(false), DataSorbelPass.goldBoxClaimed});
     },
     [](const Json& entry) {
         const Json& player = entry["user_data"];
         return Json::list({entry["cycling"], player["purchase_status"].flag(), player["claim_free_flag"],
                            player["claim_gold_flag"], player["claim_gold_box"].flag()});
     }},
    {"jigsaw", DataJigsaw,
     [] {
         return Json::list({DataJigsaw.cycling, idsOf(DataJigsaw.pieces, &StrDataJigsaw::PieceInfo::lighted),
                            idsOf(DataJigsaw.gifts, &StrDataJigsaw::GiftInfo::claimed)});
     },
     [](const Json& entry) {
         return Json::list({entry["cycling"], sorted(entry["lighted_pieces"]), sorted(entry["claimed_awards"])});
     }},
    {"pieces", DataActivityCollectPiece,
     [] {
         return Json::list({DataActivityCollectPiece.cycling, listOf(DataActivityCollectPiece.claimedGifts)});
     },
     [](const Json& entry) { return Json::list({entry["cycling"], sorted(entry["had_claim"])}); }},
    {"treasure", DataEndlessTreasure,
     [] { return Json::list({DataEndlessTreasure.cycling, DataEndlessTreasure.cur_index}); },
     [](const Json& entry) { return Json::list({entry["cycling"], entry["cur_index"]}); }},
    {"dailytasks", DataDailyTasks,
     [] {
         const StrDataDailyTasks::Period &day = DataDailyTasks.day, &week = DataDailyTasks.week;
         using Gift = StrDataDailyTasks::AwardInfo;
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
                            flagsOf(DataActivitySorbelCoinTask.tasks, &SorbelCoinTaskInfo::hadClaim)});
     },
     [](const Json& entry) { return Json::list({entry["cycling"], flagsIn(entry["task_info"], "hadClaim")}); }},
    {"nine", DataActivityNine,
     [] { return Json::list({DataActivityNine.cycle, listOf(DataActivityNine.claimedGiftBoxes)}); },
     [](const Json& entry) { return Json::list({entry["cycling"], sorted(entry["hadReceiveLevel"])}); }},
    {"piggybank", DataActivityPiggyBank, [] { return Json::list({1, DataActivityPiggyBank.pig_level}); },
     [](const Json& entry) { return Json::list({1, entry["pig_level"]}); }},
    {"randgift", DataRandGift, [] { return Json::list({DataRandGift.curDate, DataRandGift.userWatchCount}); },
     [](const Json& entry) { return Json::list({entry["cur_date"], entry["user_watch_count"]}); }},
    {"prevent_loss", DataPreventLoss,
     [] { return Json::list({DataPreventLoss.cycle, DataPreventLoss.claim_count}); },
     [](const Json& entry) { return Json::list({entry["cycle"], entry["claim_count"]}); }},
    {"promotion", DataPromotion, [] { return Json::list({DataPromotion.cycling, int(DataPromotion.claimed)}); },
     [](const Json& entry) { return Json::list({entry["cycling"], entry["claim_count"]}); }},
};
// clang-format on

} // namespace

std::string Phone::eventsDifference() {
    std::string difference;
    for (const Facts& facts : kFacts) {
        standin::Event& event = server().event(facts.event);
        const Kind list = event.offer()["list"].number() == 2 ? Kind::SecondList : Kind::FirstList;
        standin::Call call{{}, list, account(), engine::Clock::now()};
        Json entries = Json::list();
        event.list(call, entries);
        if (entries.size() == 0 || !facts.record.valid) continue;

        const Json here = facts.here(), there = facts.there(entries.at(0));
        if (here.at(0) == there.at(0) && here != there)
            difference += facts.event + (": " + here.write()) + " here, " + there.write() + " there; ";
    }
    return difference;
}

} // namespace rig
