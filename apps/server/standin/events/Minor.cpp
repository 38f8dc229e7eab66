/*
 * Runs four small events: levels with gift boxes, a list of endless levels, a counter of watched
 * videos and a package with a waiting time. describe() adds the player's part to the offer that
 * the game is shown, and the handlers update what it reads. The endless levels store nothing and
 * are worked out anew from the request. The package has no handler for its purchase; it notes the
 * time in sell().
 */
#include <algorithm>

#include "standin/Server.h"
#include "standin/Sides.h"

namespace standin {

namespace {

constexpr int kWrongCycle = 1, kNotEarned = 2, kClaimedBefore = 3;

// The garden's levels, and the gift boxes on some of them.
class Nine final : public Event {
public:
    explicit Nine(Server& server)
        : Event(server, "nine") {
        on(Kind::NineUpload, &Nine::takeProgress);
        on(Kind::NineClaim, &Nine::claimBox);
    }

private:
    void describe(Call& call, Json& entry) override {
        const Json& page = book(call.account);
        // A player without results gets one row, level 1 with no score and no stars.
        entry["levelProgress"] = page.has("levels") ? page["levels"] : Json::list({Json::list({1, 0, 0})});
        entry["hadReceiveLevel"] = page["claimed"].orList();
    }

    // Rows of [level, score, stars], of which the better results stay.
    Json takeProgress(Call& call) {
        if (!current(call)) return status(kWrongCycle);
        Json& known = book(call.account)["levels"];
        const Json sent = call.json("level_progress");
        Json merged = Json::list();
        // The longer list sets the length, so levels that only one side knows are kept. A row's
        // place gives its level. Score and stars are compared apart: [1, 500, 2] and [1, 400, 3]
        // become [1, 500, 3].
        for (int i = 0; i < std::max(known.size(), sent.size()); ++i) {
            const auto better = [&](int n) {
                return std::max(known.at(i).at(n).number(), sent.at(i).at(n).number());
            };
            merged.push(Json::list({i + 1, better(1), better(2)}));
        }
        // Replaced only after the loop, which still reads the old rows.
        known = merged;
        return status(0);
    }

    Json claimBox(Call& call) {
        // The results sent with the claim are merged first, so a level that was just finished
        // counts.
        if (takeProgress(call) != status(0)) return status(kWrongCycle);
        const int level = call.number("level");
        const Json& award = offer()["entry"]["package"].find("level", level)["award"];
        Json& page = book(call.account);
        // Level 1 is row 0, and column 2 holds the stars, of which the box needs at least one. A
        // level without a box has no award and gets the same answer.
        if (award.isNull() || page["levels"].at(level - 1).at(2).number() < 1) return status(kNotEarned);
        if (!claim(call.account, page["claimed"], level, award.text())) return status(kClaimedBefore);
        return {{"status", 0}, {"level", level}, {"award", award}};
    }
};

// The next few levels of the endless mode, from the one that the player is at.
class Endless final : public Event {
public:
    explicit Endless(Server& server)
        : Event(server, "endless") {}

private:
    void describe(Call& call, Json& entry) override {
        // Starts after the last finished level; a missing or negative number leads to level 1.
        const int first = std::max(call.number("completeUnlimitLevel"), 0) + 1;
        const Json& boards = offer()["boards"];
        Json levels = Json::list();
        for (int64_t level = first; levels.size() < offer()["levels_at_a_time"].number(); ++level) {
            const bool hard = level % offer()["hard_every"].number(1) == 0;
            // Boards go round by the level alone, so a level has the same board for all players.
            // With first 100, step 7 and count 50, level 10 gives 70 % 50 = 20 and so board 120.
            levels.push({{"id", boards["first"].number() +
                                    level * boards["step"].number() % boards["count"].number(1)},
                         {"ss", hard ? offer()["moves_off_when_hard"].number() : 0},
                         {"dl", hard ? 1 : 0}});
        }
        entry.merge({{"start_level", first}, {"unlimitLevelInfo", levels}});
    }
};

// Counts the day's videos. The game grants their gifts itself.
class RandGift final : public Event {
public:
    explicit RandGift(Server& server)
        : Event(server, "randgift") {
        on(Kind::RandGiftClaim, &RandGift::countVideo);
    }

private:
    void describe(Call& call, Json& entry) override {
        entry.merge(
            {{"cur_date", dateText(cycle().start)}, {"user_watch_count", book(call.account).number()}});
    }

    Json countVideo(Call& call) {
        // The day is compared as text, so yesterday's count cannot slip into today's page.
        if (call.text("cur_date") != dateText(cycle().start)) return status(kWrongCycle);
        Json& count = book(call.account);
        // The game sends its total, not one more video, so a repeated request does not count
        // twice.
        count = std::max(count.number(), call.number("user_watch_count"));
        return {{"status", 0}, {"user_watch_count", count}};
    }
};

// Remembers when the package after a loss was last bought.
class Reborn final : public Event {
public:
    explicit Reborn(Server& server)
        : Event(server, "reborn") {
        on(Kind::RebornGift, [this](Call& call) {
            Json settings = offer()["entry"];
            // The cooldown fields must already be in the settings, as describe() works out the
            // time left from them.
            describe(call, settings);
            return settings;
        });
    }

    void sell(Call& call, const Json& product, Json&) override {
        // The record is the bare time of purchase, not an object.
        if (product["type"] == offer()["product_type"]) call.account.change(name()) = call.now;
    }

private:
    void describe(Call& call, Json& entry) override {
        const int unit = entry["cd_type"] == "days" ? kDay : 1;
        // Both times are divided before the subtraction, so with "days" the change of date counts,
        // not 24 full hours. Bought at 23:00 and asked at 01:00, one day has passed, and a
        // cooldown of 3 leaves 2. Without a purchase the stored time is 0, so the wait is long
        // over.
        const int64_t passed = call.now / unit - call.account.read(name()).number64() / unit;
        entry["left_time"] = std::max<int64_t>(entry["purchase_cd"].number() - passed, 0);
    }
};

} // namespace

void addMinorEvents(Server& server) {
    server.add<Nine>();
    server.add<Endless>();
    server.add<RandGift>();
    server.add<Reborn>();
}

} // namespace standin
