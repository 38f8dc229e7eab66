/*
 * Pays out a levelled reward track and remembers, in one book page per cycle, what was bought,
 * reached and claimed. The four requests all pass through answer(), which picks the page of the
 * cycle that the request names, lets a handler work on it and gives the account the handler's
 * "awards". The claims raise the progress with reach() before they work out their goods. sell()
 * marks the page as bought, and describe() shows the running cycle beside the one before it.
 */
#include <algorithm>

#include "standin/Server.h"
#include "standin/Sides.h"

namespace standin {

namespace {

// The season pass. The game says how far the player has come; the books say what was bought and claimed.
// Cycles that are over still pay what they owe.
class Pass : public Event {
public:
    explicit Pass(Server& server)
        : Event(server, "pass") {
        answer(Kind::PassUpload, &Pass::upload);
        answer(Kind::PassLevelAward, &Pass::claimLevel);
        answer(Kind::PassAllAwards, &Pass::claimAll);
        answer(Kind::PassGoldBox, &Pass::claimGoldBox);
    }

    void sell(Call& call, const Json& product, Json& reply) override {
        const int number = call.number("sorbelpass_cycling");
        if (product["type"] != entry()["iap_type"] || product["id"] != entry()["iap_id"] || !hasBegun(number))
            return;
        Json& page = book(call.account, number);
        page["bought"] = true;
        // Only a purchase for the newest cycle sets this, because the end written here is that
        // cycle's own.
        if (number == cycle().number) call.account.change("profile")["privileged_until"] = cycle().end;
        // Place 0 of the gold track comes with the purchase. take() marks it, so a repeated
        // receipt or a later claimAll() adds nothing for it.
        reply["goods"] = joinAwards(reply["goods"].text(), take(page, "gold", 0));
        reply["sorbelpass_cycling"] = number;
    }

private:
    static constexpr int kRefused = 1;

    const Json& entry() const { return offer()["entry"]; }
    const Json& levels() const { return entry()["level_award"]; }
    // Cycles count from 1. One that has ended still passes; 0 and those to come do not.
    bool hasBegun(int number) const { return number >= 1 && number <= cycle().number; }

    // Every reply names its cycle, and what it names as "awards" is given.
    void answer(Kind kind, Json (Pass::*handle)(Call&, Json& page)) {
        on(kind, [this, handle](Call& call) {
            const int number = call.number("cycling");
            if (!hasBegun(number)) return status(kRefused);
            Json reply = (this->*handle)(call, book(call.account, number));
            reply["cycling"] = number;
            call.account.give(reply["awards"].text());
            return reply;
        });
    }

    void describe(Call& call, Json& entry) override {
        const int number = cycle().number;
        const Json& page = read(call.account, number);
        entry["user_data"] = progress(page);
        entry["user_data"]["claim_gold_box"] = page["box"].flag();
        // In cycle 1 this reads page 0, which stays empty since hasBegun() refuses 0. The box goes
        // out as a number here but as a flag above.
        if (const Json& before = read(call.account, number - 1); before["level"].number() > 0) {
            entry["pre_user_data"] = progress(before);
            entry["pre_user_data"].merge(
                {{"cycling", number - 1}, {"claim_gold_box", before["box"].number()}});
        }
    }

    Json progress(const Json& page) const {
        Json data = {{"purchase_status", page["bought"].number()},
                     {"level", page["level"].number()},
                     {"score", page["score"].number()},
                     {"gold", page["gold"].number()}};
        // One character for each place: with four places, of which 0 and 2 are claimed, the text
        // is "1010".
        for (const std::string track : {"free", "gold"}) {
            std::string flags;
            for (int place = 0; place < levels().size(); ++place)
                flags += page["claimed"][track].contains(place) ? '1' : '0';
            data["claim_" + track + "_flag"] = flags;
        }
        return data;
    }

    // An upload may have been dropped, so a claim counts as one too.
    void reach(Json& page, int level, int score = 0, int gold = 0) const {
        // Pairs compare by level first: (5, 0) beats (4, 90), but (4, 0) does not, so a claim
        // without a score leaves the known one alone.
        const std::pair told(std::min(level, levels().size()), score);
        const std::pair known(page["level"].number(), page["score"].number());
        gold = std::min(gold, entry()["final_award"]["max_gold"].number());
        // More gold also lets the new pair in: at an unchanged level the score may drop from 80 to
        // 5 when the gold has risen from 10 to 20.
        if (told > known || gold > page["gold"].number())
            page.merge({{"level", told.first}, {"score", score}});
        // This must follow the comparison above, which needs the old amount.
        page["gold"] = std::max(page["gold"].number(), gold);
    }

    // Nothing the second time: a game that has missed the first reply gets the goods with its next login.
    std::string take(Json& page, const std::string& track, int place) const {
        Json& claimed = page["claimed"][track];
        if (claimed.contains(place)) return "";
        claimed.push(place);
        return levels().at(place)[track + "_award"].text();
    }

    Json upload(Call& call, Json& page) {
        reach(page, call.number("level"), call.number("score"), call.number("gold"));
        return status(0);
    }

    Json claimLevel(Call& call, Json& page) {
        const int place = call.number("level", -1), isFree = call.number("is_free");
        if (levels().at(place).isNull() || (!isFree && !page["bought"].flag())) return status(kRefused);
        // Places count from 0 and levels from 1, so claiming place 4 tells of level 5.
        reach(page, place + 1);
        return {{"status", 0},
                {"level", place},
                {"is_free", isFree},
                {"awards", take(page, isFree ? "free" : "gold", place)}};
    }

    Json claimAll(Call& call, Json& page) {
        // The number of ones is taken as the level: "11100" gives 3, and places 0 to 2 are paid.
        // The minimum keeps a longer text within the track.
        const int reached =
            std::min<int>(levels().size(), std::ranges::count(call.text("claim_free_flag"), '1'));
        reach(page, reached);
        std::string awards;
        for (int place = 0; place < reached; ++place) {
            awards = joinAwards(awards, take(page, "free", place));
            if (page["bought"].flag()) awards = joinAwards(awards, take(page, "gold", place));
        }
        return {{"status", 0}, {"awards", summed(awards)}};
    }

    Json claimGoldBox(Call& call, Json& page) {
        if (!page["bought"].flag()) return status(kRefused);
        reach(page, levels().size(), 0, call.number("gold"));
        // The text is made after reach() has raised the gold and before the box is marked. A
        // second claim succeeds with empty awards.
        const std::string awards = page["box"].flag() ? "" : "Gold=" + page["gold"].text();
        page["box"] = true;
        return {{"status", 0}, {"awards", awards}};
    }

    // The game shows one picture for each pair.
    static std::string summed(const std::string& awards) {
        Json sums;
        // Two pairs of one key, with 5 and 7, end as a single pair with 12.
        for (const auto& [key, amount] : splitAward(awards))
            sums[key] = sums[key].real() + amount;
        std::string text;
        for (const auto& [key, sum] : sums.members())
            text = joinAwards(text, key + "=" + sum.text());
        return text;
    }
};

} // namespace

void addPass(Server& server) {
    server.add<Pass>();
}

} // namespace standin
