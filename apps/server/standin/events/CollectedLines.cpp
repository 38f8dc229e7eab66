/*
 * Runs two events that count line pieces. In the contest a player's best count is ranked against
 * rivals, and the award can be fetched once the cycle has ended; in the other, one fixed award is
 * due as soon as the count reaches a target. Both keep the count on the cycle's page, where an
 * upload can raise but not lower it, and both mark that page when the award is settled.
 */
#include <algorithm>

#include "standin/Rivals.h"
#include "standin/Server.h"
#include "standin/Sides.h"

namespace standin {

namespace {

// Who makes the most line pieces in a cycle; its award is fetched after the end.
class LinesContest final : public Event {
public:
    explicit LinesContest(Server& server)
        : Event(server, "collected_lines") {
        on(Kind::LinesUpload, &LinesContest::upload);
        on(Kind::LinesRank, &LinesContest::rank);
        on(Kind::LinesAward, &LinesContest::award);
    }

private:
    // These positions are the numbers sent to the game, so their order must stay. Unlike in the
    // other replies, 0 means that the cycle still runs and 1 is the success.
    enum Verdict { StillRunning, Granted, NoAward, Taken, NotJoined };

    bool listed(Call& call) override {
        const Json& page = read(call.account, cycle().number);
        // After the end the contest stays visible only to a player who took part and has not
        // settled yet.
        return cycle().running || (page["count"].number() > 0 && !page["settled"].flag());
    }

    void describe(Call& call, Json& entry) override {
        entry.merge({{"deadline", std::max(0, cycle().left)}, {"count", count(call, cycle().number)}});
    }

    int count(const Call& call, int period) const { return read(call.account, period)["count"].number(); }

    Ranking ranking(const Call& call, const Cycle& run) const {
        return contest(name(), run, offer()["rivals"].number(), offer()["best_count"].number(), call.account,
                       count(call, run.number));
    }

    // The first prize whose limit covers the rank wins, so the list must go from the best rank
    // down. With limits 1, 3 and 10, rank 2 gets the second prize. Past the last limit the index
    // equals the list's size, and award() expects a null prize for that.
    const Json& prizeOf(int rank) const {
        const Json& prizes = offer()["prizes"];
        const auto reached = [rank](const Json& prize) { return rank <= prize["up_to_rank"].number(); };
        return prizes.at(std::find_if(prizes.begin(), prizes.end(), reached) - prizes.begin());
    }

    Json upload(Call& call) {
        if (!current(call, "period")) return status(1);
        book(call.account)["count"] = std::max(count(call, cycle().number), call.number("count"));
        return status(0);
    }

    Json rank(Call& call) {
        constexpr int kListed = 100;
        // The count sent along is stored first, so that the ranking includes it. Its status is
        // ignored: a refused upload still gets the table.
        upload(call);
        const Ranking standing = ranking(call, cycle());
        Json rows = Json::list();
        for (const Rival& row : standing.rows) {
            const int place = rows.size() + 1;
            if (place > kListed) break;
            rows.push(Json::list({place, Json(row.id).number(), row.score, row.name, row.head,
                                  prizeOf(place)["gift"].number()}));
        }
        return {
            {"current_rank", standing.rank}, {"current_count", count(call, cycle().number)}, {"list", rows}};
    }

    Json award(Call& call) {
        constexpr int kGrace = 2; // seconds that the game's countdown may be ahead
        const int period = call.number("period");
        // With 3 seconds left the claim is too early, with 2 it is accepted.
        if (current(call, "period") && cycle().left > kGrace) return status(StillRunning);
        // Checked with a plain read, before book() is asked for a page to write to.
        if (count(call, period) == 0) return status(NotJoined);
        Json& page = book(call.account, period);
        if (page["settled"].flag()) return status(Taken);

        // Set before the prize is known, so a rank without a prize settles the cycle too: the
        // first claim hears NoAward, a repeated one Taken.
        page["settled"] = true;
        const int rank = ranking(call, {.number = period}).rank; // a cycle that is long over
        const Json& prize = prizeOf(rank);
        if (prize.isNull()) return status(NoAward);
        call.account.give(prize["reward"].text());
        return {{"status", int(Granted)}, {"reward", prize["reward"]}, {"current_rank", rank}};
    }
};

// One award for so many line pieces.
class LinesRedeem final : public Event {
public:
    explicit LinesRedeem(Server& server)
        : Event(server, "redeem_lines") {
        on(Kind::RedeemUpload, &LinesRedeem::upload);
        on(Kind::RedeemAward, &LinesRedeem::award);
    }

private:
    void describe(Call& call, Json& entry) override {
        const Json& page = read(call.account, cycle().number);
        entry.merge(
            {{"collect_progress", page["count"].number()}, {"receive_enable", page["taken"].flag() ? 0 : 1}});
    }

    Json upload(Call& call) {
        // Once the award is taken no upload counts, so the progress stays at zero until the next
        // cycle.
        if (!current(call, "period") || book(call.account)["taken"].flag()) return status(1);
        Json& count = book(call.account)["count"];
        count = std::max(count.number(), call.number("target"));
        return status(0);
    }

    Json award(Call& call) {
        // The upload stores the count that comes with the claim, and its refusal after "taken" is
        // what prevents a second award. With a target of 50 and 30 stored, a claim that brings 50
        // succeeds at once.
        if (upload(call) != status(0)) return status(1);
        Json& page = book(call.account);
        if (page["count"].number() < offer()["entry"]["collect_target"].number()) return status(2);
        // Replaces the whole page, which drops the count along with setting the mark.
        page = {{"taken", true}};
        call.account.give(offer()["reward"].text());
        return {{"status", 0}, {"reward", offer()["reward"]}};
    }
};

} // namespace

void addCollectedLines(Server& server) {
    server.add<LinesContest>();
    server.add<LinesRedeem>();
}

} // namespace standin
