/*
 * Runs four events around one coin: tasks pay it out, while goods, boosters and a wheel take it
 * in. Each constructor ties request kinds to handlers, which take prices and awards from offer()
 * and note the player's progress in the account. What belongs to a cycle goes through book() and
 * read(), what outlasts it lies directly under the event's name. The buying handlers take the
 * coins after their other checks, so that a refusal costs nothing.
 */
#include <algorithm>

#include "standin/Rivals.h"
#include "standin/Server.h"
#include "standin/Sides.h"

namespace standin {

namespace {

constexpr char kCoin[] = "SorbelCoin";
constexpr int kRefused = 1;
constexpr int kTooFewCoins = 20003;

// The tasks that earn coins; a cycle is a day. The welcome gift and the coins of levels outlive the cycles.
class CoinTasks : public Event {
public:
    explicit CoinTasks(Server& server)
        : Event(server, "coin_tasks") {
        on(Kind::CoinTaskUpload, &CoinTasks::upload);
        on(Kind::CoinTaskClaim, &CoinTasks::claimTask);
        on(Kind::CoinTaskRefresh, &CoinTasks::state);
        on(Kind::CoinTaskFreeCoins, &CoinTasks::claimGift);
    }

private:
    static constexpr int kShare = 4, kLevels = 5;

    // The entry must already hold "task_info", since each task there gets the player's count and
    // claim added. Counts and claims come from the cycle's page, the welcome gift from the lasting
    // record.
    void describe(Call& call, Json& entry) override {
        const Json& page = read(call.account, cycle().number);
        entry["timeToNextReset"] = cycle().left;
        entry["count_free_get"] = call.account.read(name())["gift"].size();
        for (Json& task : entry["task_info"].items())
            task.merge({{"complete", page["counts"][task["id"].text()].number()},
                        {"hadClaim", page["claimed"].contains(task["id"]) ? 1 : 0}});
    }

    // The offer is merged in before describe() runs, because describe() fills in the tasks that
    // the offer brings.
    Json state(Call& call) {
        if (!cycle().running) return status(kRefused);
        Json reply = {{"status", 0}, {"cycling", cycle().number}};
        reply.merge(offer()["entry"]);
        describe(call, reply);
        return reply;
    }

    // Answers the count that stands.
    int count(Call& call) {
        Json& count = book(call.account)["counts"][call.text("taskID")];
        // The larger count stays, so a late or repeated upload cannot lower it: 7 known and 5 sent
        // leaves 7.
        count = std::max(count.number(), call.number("complete"));
        return count.number();
    }

    Json upload(Call& call) {
        // An upload for another cycle changes nothing but still gets the present state, from which
        // the game can learn the cycle's number.
        if (current(call)) count(call);
        return state(call);
    }

    Json claimTask(Call& call) {
        const int id = call.number("taskID");
        // Levels are paid by how far the player has come, the other tasks by a count that reaches
        // a target.
        const std::string award = id == kLevels ? payLevels(call) : payTask(call, id);
        if (award.empty()) return status(kRefused);
        Json reply = state(call);
        // state() answers with a refusal when no cycle runs, yet the coins of levels are paid even
        // then. The merge therefore sets the status to 0 again.
        reply.merge({{"status", 0}, {"award", award}});
        return reply;
    }

    std::string payTask(Call& call, int id) {
        const Json& task = offer()["entry"]["task_info"].find("id", id);
        // current() is asked first, because count() also stores the number sent with the claim,
        // and a request for another cycle must not write to this page. The share task has no
        // target and skips the count.
        if (!current(call) || (id != kShare && (task.isNull() || count(call) < task["target"].number())))
            return "";
        const std::string award = (id == kShare ? offer()["share_award"] : task["award"]).text();
        return claim(call.account, book(call.account)["claimed"], id, award) ? award : "";
    }

    // No more than the levels since the last claim can have earned.
    std::string payLevels(Call& call) {
        // The first level that is not paid yet, 1 for a new player. It lies outside the cycle's
        // page, so a new day does not pay old levels again.
        Json& paidBelow = call.account.change(name())["paid_below"];
        const int coins = call.number("complete"), level = call.number("maxLevelProgress");
        // With 10 coins a level, a player who moves from 1 to 11 may claim up to 100. A second
        // claim at 11 allows 0 and is refused. The product is worked out in 64 bits so that a huge
        // level does not overflow.
        const int64_t most =
            (int64_t(level) - paidBelow.number(1)) * offer()["entry"]["each_level_get"].number();
        if (coins <= 0 || coins > most) return "";
        // The mark moves to the claimed level even if fewer coins than allowed were asked for; the
        // rest cannot be claimed later.
        paidBelow = level;
        const std::string award = kCoin + ("=" + std::to_string(coins));
        call.account.give(award);
        return award;
    }

    Json claimGift(Call& call) {
        const std::string award = offer()["entry"]["first_get_free"].text();
        // The claim is noted outside the cycle's page, which makes this a gift for once and not
        // for each day.
        if (!claim(call.account, call.account.change(name())["gift"], 1, award)) return status(kRefused);
        return {{"status", 0}, {"award", award}};
    }
};

// An event that shows its first and last day.
class DatedEvent : public Event {
public:
    using Event::Event;

protected:
    void describe(Call&, Json& entry) override {
        // The end is the first second after the cycle, so one second less gives the last day: an
        // end at midnight shows the day before.
        entry.merge({{"startDate", dateText(cycle().start)}, {"endDate", dateText(cycle().end - 1)}});
    }
};

// Real goods for coins. All players share a cycle's stock.
class CoinGoods : public DatedEvent {
public:
    explicit CoinGoods(Server& server)
        : DatedEvent(server, "coin_goods") {
        on(Kind::MomentGoods, &CoinGoods::goods);
        on(Kind::MomentExchange, &CoinGoods::exchange);
        on(Kind::MomentRecords, [this](Call& call) -> Json {
            return {{"status", 0}, {"data", call.account.read(name()).orList()}};
        });
    }

private:
    static constexpr int kClosed = 320000, kUnknownGood = 320001, kSoldOut = 320002;
    static constexpr int kVoucherDays = 30;

    // The count lies on the cycle's page of the house account, not the player's, which is how all
    // players draw on one stock.
    Json& sold(const Json& good) {
        Account house = m_server.account(Books::kHouse);
        return book(house)[good["id"].text()];
    }

    Json goods(Call&) {
        Json list = offer()["goods"].orList();
        for (Json& good : list.items())
            good["exchange_num"] = sold(good).number();
        return {{"status", 0}, {"shopInfo", list}};
    }

    Json exchange(Call& call) {
        // A copy, since the voucher's own dates and address are added to it below.
        Json good = offer()["goods"].find("id", call.number("id_shop"));
        if (!cycle().running) return status(kClosed);
        if (good.isNull()) return status(kUnknownGood);
        // This is both the new total and the voucher's number: with a stock of 10 and 9 sold, the
        // tenth is still sold and the next request is refused.
        const int number = sold(good).number() + 1;
        if (number > good["total_num"].number()) return status(kSoldOut);
        // Paying comes last of the checks, as nothing after it can refuse and the coins would
        // otherwise have to be returned.
        if (!call.account.pay(kCoin, good["sorbelcoin_price"].number())) return status(kTooFewCoins);

        sold(good) = number;
        good.merge({{"exchange_date", dateText(call.now)},
                    {"term_valid", dateText(call.now + kVoucherDays * kDay)},
                    {"reward_url",
                     offer()["voucher_url"].text() + good["id"].text() + "-" + std::to_string(number)}});
        Json& records = call.account.change(name());
        records.push(good);
        std::ranges::rotate(records.items(), records.items().end() - 1); // newest first
        // Set after the push, so that the stored record carries no status.
        good["status"] = 0;
        return good;
    }
};

// Boosters for coins. An offer's first member is its award with the price.
class CoinProps : public DatedEvent {
public:
    explicit CoinProps(Server& server)
        : DatedEvent(server, "coin_props") {
        on(Kind::CoinProps, &CoinProps::buy);
    }

private:
    Json buy(Call& call) {
        const std::string award = call.text("exchange_target");
        for (const Json& prop : offer()["entry"]["exchange_info"]) {
            // An offer may have more members than its award. Comparing with the first one stops a
            // request from naming another member and paying its value as the price.
            if (!cycle().running || !prop.has(award) || prop.members().front().key != award) continue;
            if (!call.account.pay(kCoin, prop[award].number())) return status(kTooFewCoins);
            call.account.give(award);
            return {{"status", 0}, {"award", award}, {"spend_sorbelcoin", prop[award]}};
        }
        return status(kRefused);
    }
};

// Draws a sector by weight for a fixed price. The name of the last grand prize winner lies in the
// house's books, so all players see the same one.
class CoinWheel : public DatedEvent {
public:
    explicit CoinWheel(Server& server)
        : DatedEvent(server, "coin_wheel") {
        on(Kind::CoinWheelSpin, &CoinWheel::spin);
        on(Kind::CoinWheelGrandPrize, [this](Call&) { return withGrandPrize(status(0)); });
    }

private:
    void describe(Call& call, Json& entry) override {
        DatedEvent::describe(call, entry);
        for (const Json& sector : offer()["sectors"])
            entry["spin_award_list"].push(sector["award"]);
        entry = withGrandPrize(entry);
    }

    Json withGrandPrize(Json object) {
        const Json& last = m_server.books().read(Books::kHouse, name());
        // Until someone wins the grand prize, the name of a made-up rival fills the place.
        object.merge({{"last_grandprize_name", last["name"].text(rivals(name(), 1, 1).front().name)},
                      {"last_grandprize_award", offer()["sectors"].find("grand", true)["award"]}});
        return object;
    }

    Json spin(Call& call) {
        if (!current(call)) return status(kRefused);
        if (!call.account.pay(kCoin, offer()["entry"]["spin_cost"].number())) return status(kTooFewCoins);
        Json& spins = call.account.change(name())["spins"];
        // Raised before the draw, because the number is part of the text that the draw is made
        // from. The event, the player and the number together give each spin of a player its own
        // text, and as the number outlasts the cycle, none comes back in the next one.
        spins = spins.number() + 1;
        const Json& sectors = offer()["sectors"];
        const Json& sector =
            sectors.at(drawByWeight(name() + call.account.id() + "/" + spins.text(), sectors));
        call.account.give(sector["award"].text());
        // Stored before the reply is built, so a winner already finds their own name in it.
        if (sector["grand"].flag())
            m_server.books().change(Books::kHouse, name())["name"] = call.account.name();
        return withGrandPrize({{"status", 0}, {"award", sector["award"]}});
    }
};

} // namespace

void addCoins(Server& server) {
    server.add<CoinTasks>();
    server.add<CoinGoods>();
    server.add<CoinProps>();
    server.add<CoinWheel>();
}

} // namespace standin
