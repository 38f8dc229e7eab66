#include <algorithm>

#include "base/clock.h"
#include "standin/Server.h"
#include "standin/Sides.h"

namespace standin {

namespace {

constexpr int kSpent = 10000, kRefused = 10001;
constexpr int kRememberedChanges = 2000;
constexpr const char* kEndlessKeys[] = {"unlimit_stage_level", "unlimit_stage_trophy", "unlimit_stage_star"};

// What a player has reached and owns: levels, goods, gold and the times of energy. A login hands it all back.
class Progress final : public Side {
public:
    explicit Progress(Server& server)
        : Side(server) {
        on(Kind::UploadLevels, &Progress::takeLevels);
        on(Kind::UploadGoods, &Progress::takeGoodsChanges);
        on(Kind::UploadEnergy, &Progress::takeTimes);
        on(Kind::SpendGold, &Progress::spendGold);
    }

    void greet(Call& call, Json& reply) override {
        call.account.change("account")["greeted_ms"] = engine::Clock::nowMs();
        reply["level"] = call.account.read("levels").orList();
        for (const char* page : {"goods", "energytime", "unlimit_goods"})
            reply[page] = call.account.read(page);
        for (const char* key : kEndlessKeys)
            reply[key] = call.account.read("progress")[key].number();
    }

private:
    // Rows of [level, score, stars]. Two devices may upload in turn, so the better result of each level
    // stays.
    Json takeLevels(Call& call) {
        const Json data = call.json("data");
        if (!data.has("level")) return status(1);
        std::map<int, std::pair<int, int>> best;
        for (const Json* rows : {&call.account.read("levels"), &data["level"]}) {
            for (const Json& row : *rows) {
                auto& [score, stars] = best[row.at(0).number()];
                score = std::max(score, row.at(1).number());
                stars = std::max(stars, std::min(row.at(2).number(), 3));
            }
        }

        Json levels = Json::list();
        int total = 0;
        for (const auto& [level, result] : best) {
            levels.push(Json::list({level, result.first, result.second}));
            total += result.second;
        }
        call.account.change("levels") = std::move(levels);
        Json& progress = call.account.change("progress");
        progress.merge({{"level", best.empty() ? 1 : best.rbegin()->first}, {"stars", total}});
        for (const char* key : kEndlessKeys)
            progress[key] = std::max(progress[key].number(), data[key].number());
        return status(0);
    }

    // The game sends a change until it hears that it was booked; it counts once. No count goes below 0. Of
    // the changes from before its login the game has kept only the sum above that, so they are booked as one.
    Json takeGoodsChanges(Call& call) {
        const Json changes = call.json("goodsChangeRecord");
        std::vector<Json>& booked = call.account.change("changes").items();
        const int64_t login = call.account.read("account")["greeted_ms"].number64();
        std::map<std::string, double> earlier;
        std::string later;
        Json handled = Json::list();
        for (const auto& [time, change] : changes.members()) {
            const int64_t id = Json(time).number64();
            handled.push(id);
            if (std::ranges::any_of(booked, [id](const Json& known) { return known.number64() == id; }))
                continue;
            booked.push_back(id);
            if (id >= login)
                later = joinAwards(later, change.text());
            else
                for (const auto& [key, amount] : splitAward(change.text()))
                    earlier[key] += amount;
        }
        for (const auto& [key, amount] : earlier)
            call.account.give(key + "=" + std::to_string(amount));
        call.account.give(later);
        const int surplus = static_cast<int>(booked.size()) - kRememberedChanges - handled.size();
        if (surplus > 0) booked.erase(booked.begin(), booked.begin() + surplus);
        return {{"status", 1}, {"handleTimeId", handled}};
    }

    Json takeTimes(Call& call) {
        Json& times = call.account.change("energytime");
        times["getenergystart"] = call.number("getEnergyStart");
        if (call.number("unlimitEnergyEnd") >= times["unlimitenergyend"].number())
            times.merge({{"unlimitenergystart", call.number("unlimitEnergyStart")},
                         {"unlimitenergyend", call.number("unlimitEnergyEnd")}});
        call.account.change("unlimit_goods").merge(call.json("unlimit_goods"));
        return status(0);
    }

    // "payfor" is an award, or a word for something that the game does itself.
    Json spendGold(Call& call) {
        const int price = call.number("gold", -1);
        if (!call.account.pay("Gold", price))
            return {{"code", kRefused}, {"gold", call.account.count("Gold")}};
        const int left = call.account.count("Gold");
        call.account.give(call.text("payfor"));
        return {{"code", kSpent}, {"gold", left}, {"payfor", call.text("payfor")}, {"price", price}};
    }
};

} // namespace

void addProgress(Server& server) {
    server.add<Progress>();
}

} // namespace standin
