/*
 * Keeps two kinds of savings: activeness earned by daily tasks, and gold in a pig that is sold for
 * money. For the tasks, counts come in by upload or with a claim, a claimed task adds activeness
 * to the pages of the day and the week, and that activeness opens the gifts of each. The pig has
 * one page for the player with its saved gold and the number sold; pigOf() works out the present
 * pig from it for every other method.
 */
#include <algorithm>

#include "standin/Server.h"
#include "standin/Sides.h"

namespace standin {

namespace {

constexpr int kWrongDay = 1, kNotEarned = 2, kClaimedBefore = 3;

// The day's tasks, and the gifts of the day and the week. Each of the two periods has a page with its
// "activeness" and the "gifts" that were claimed; that of the day also has "counts" and claimed "tasks".
class DailyTasks final : public Event {
public:
    explicit DailyTasks(Server& server)
        : Event(server, "dailytasks") {
        on(Kind::DailyTasksUpload, &DailyTasks::takeCounts);
        on(Kind::DailyTasksActiveness, &DailyTasks::claimTask);
        on(Kind::DailyTasksDayGift, [this](Call& call) { return claimGift(call, "day"); });
        on(Kind::DailyTasksWeekGift, [this](Call& call) { return claimGift(call, "week"); });
    }

private:
    static constexpr int kWeek = 7;

    int today() const { return m_server.calendar().today(); }
    // A request made for yesterday is refused after midnight, so old work cannot land on the new
    // day's page.
    bool isToday(const Call& call) const { return call.number("cur_day") == today(); }
    // Days 1 to 7 are week 1, and day 8 begins week 2.
    int numberOf(const std::string& period) const {
        return period == "day" ? today() : (today() - 1) / kWeek + 1;
    }
    // The list of days repeats: with three of them, day 4 shows the first again. The maximum keeps
    // an empty list from causing a division by zero.
    const Json& todaysTasks() const {
        return offer()["days"].at((today() - 1) % std::max(offer()["days"].size(), 1));
    }
    // The number is part of the page's name, so a new day or week starts on a new page and nothing
    // has to be reset.
    Json& pageOf(Call& call, const std::string& period) const {
        return call.account.change(name() + "/" + period + "/" + std::to_string(numberOf(period)));
    }

    void describe(Call& call, Json& entry) override {
        // This assignment comes before the loop, which pushes the tasks into the same object.
        entry["day"] = describePeriod(call, "day", 0);
        // The days left after today: day 10 lies in week 2, so 2 * 7 - 10 gives 4.
        entry["week"] = describePeriod(call, "week", numberOf("week") * kWeek - today());
        const Json& page = pageOf(call, "day");
        for (Json task : todaysTasks()) {
            const Json id = task["task_id"];
            task.merge(offer()["looks"][id.text()]);
            task.merge(
                {{"count", page["counts"][id.text()].number()}, {"is_claim", page["tasks"].contains(id)}});
            entry["day"]["task_info"].push(task);
        }
    }

    Json describePeriod(Call& call, const std::string& period, int moreDays) {
        const Json& page = pageOf(call, period);
        Json gifts = offer()["gifts"][period];
        for (Json& gift : gifts.items())
            gift["is_claim"] = page["gifts"].contains(gift["award_id"]);
        return {{period, numberOf(period)},
                {"left_time", m_server.calendar().secondsToMidnight() + moreDays * kDay},
                {"cur_activeness", page["activeness"].number()},
                {"awards_info", gifts}};
    }

    // Counts only rise: if 5 is known and 3 is told, 5 stays and is returned. A late or repeated
    // upload does no harm to the progress.
    int raiseCount(Call& call, const std::string& taskId, int count) {
        Json& known = pageOf(call, "day")["counts"][taskId];
        known = std::max(known.number(), count);
        return known.number();
    }

    Json takeCounts(Call& call) {
        if (!isToday(call)) return status(kWrongDay);
        for (const Json& task : call.json("tasks"))
            raiseCount(call, task["id"].text(), task["count"].number());
        return status(0);
    }

    Json claimTask(Call& call) {
        if (!isToday(call)) return status(kWrongDay);
        const std::string id = call.text("task_id");
        const Json& task = todaysTasks().find("task_id", id);
        // The null test stands first, so an unknown task leaves no count behind. The claim brings
        // its own count, which may be newer than the last upload.
        if (task.isNull() || raiseCount(call, id, call.number("task_count")) < task["target"].number())
            return status(kNotEarned);
        // The mark is made before any activeness is added, so a second claim adds none. The award
        // is empty because a task pays in activeness alone.
        if (!claim(call.account, pageOf(call, "day")["tasks"], id, "")) return status(kClaimedBefore);
        for (const char* period : {"day", "week"}) {
            Json& activeness = pageOf(call, period)["activeness"];
            activeness = activeness.number() + task["activeness"].number();
        }
        return {{"status", 0}, {"task_id", id}, {"activeness", task["activeness"]}};
    }

    Json claimGift(Call& call, const std::string& period) {
        if (!isToday(call)) return status(kWrongDay);
        const Json& gift = offer()["gifts"][period].find("award_id", call.number("award_id"));
        Json& page = pageOf(call, period);
        // Activeness is compared but not spent, so one total can open several gifts.
        if (gift.isNull() || page["activeness"].number() < gift["require_activeness"].number())
            return status(kNotEarned);
        if (!claim(call.account, page["gifts"], gift["award_id"], gift["awards"].text()))
            return status(kClaimedBefore);
        return {{"status", 0}, {"award_id", gift["award_id"]}, {"award", gift["awards"]}};
    }
};

// The player's pig, which outlasts the cycles. Each one that is sold makes room for a bigger one.
class PiggyBank final : public Event {
public:
    explicit PiggyBank(Server& server)
        : Event(server, "piggybank") {
        on(Kind::PiggyUpload, [this](Call& call) {
            takeSavings(call);
            return status(0);
        });
        on(Kind::PiggyCheck, [this](Call& call) {
            return status(takeSavings(call) >= pigOf(call)["buy_min_gold"].number() ? 0 : kNotEarned);
        });
    }

    void sell(Call& call, const Json& product, Json& reply) override {
        // Worked out before the page is replaced below, since the level and the gold of the sold
        // pig are still needed.
        const Json pig = pigOf(call);
        if (product["identifier"] != pig["identifier"]) return;
        // The buyer gets at least the minimum: 300 saved with a minimum of 500 pays 500.
        const int gold = std::max(pig["saved_gold"].number(), pig["buy_min_gold"].number());
        reply["activity_get"] = joinAwards(reply["activity_get"].text(), "Gold=" + std::to_string(gold));
        // Replacing the whole page also drops "saved", so the next pig starts empty. Selling the
        // pig of level 1 stores 1, and pigOf() then shows level 2.
        call.account.change(name()) = {{"sold", pig["pig_level"]}};
        reply["piggybank"] = pigOf(call);
    }

private:
    void describe(Call& call, Json& entry) override { entry.merge(pigOf(call)); }

    Json pigOf(const Call& call) const {
        const Json& page = call.account.read(name());
        const int sold = page["sold"].number();
        Json pig = offer()["entry"];
        // The last pig stays when the list runs out: with three pigs and five sold, place 2 is
        // used, while the level goes on to 6.
        pig.merge(offer()["pigs"].at(std::min(sold, offer()["pigs"].size() - 1)));
        pig.merge({{"pig_level", sold + 1}, {"saved_gold", page["saved"].number()}});
        return pig;
    }

    int takeSavings(Call& call) {
        const Json pig = pigOf(call);
        // The savings never fall by an upload and stop at the pig's limit: 400 known, 900 told and
        // a limit of 800 make 800.
        const int saved = std::min(std::max(pig["saved_gold"].number(), call.number("savedGold")),
                                   pig["max_gold"].number());
        call.account.change(name())["saved"] = saved;
        return saved;
    }
};

} // namespace

void addSavings(Server& server) {
    server.add<DailyTasks>();
    server.add<PiggyBank>();
}

} // namespace standin
