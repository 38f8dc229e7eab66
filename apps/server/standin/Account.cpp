/*
 * Turns award strings into changes on a player's pages and answers questions about the player from
 * those pages. splitAward cuts the string into pairs, and `give` sends a pair to the page its key
 * calls for: timed energy, another timed good, or a plain count. Nothing is kept here; reads and
 * changes go straight to the books.
 */
#include "standin/Account.h"

#include <algorithm>
#include <climits>

#include "base/clock.h"
#include "standin/Wire.h"

namespace standin {

namespace {

constexpr std::string_view kForATime = "Unlimit_";

int limited(double amount) {
    // The clamp comes before the cast, because casting a double beyond the range of int is
    // undefined.
    return static_cast<int>(std::clamp<double>(amount, 0, INT_MAX));
}

// A time of free use that runs gets longer; any other begins now.
void prolong(Json& start, Json& end, double hours) {
    const int64_t now = engine::Clock::now();
    const bool waiting = start.number() == -1; // for its booster to unlock; `end` is a length then
    // With now at 5000 and half an hour given, an end of 4000 becomes 6800, while one of 6000
    // becomes 7800. A waiting length of 0 becomes 1800.
    if (!waiting && end.number64() <= now) start = end = now;
    end = limited(end.real() + hours * 3600);
}

} // namespace

std::vector<std::pair<std::string, double>> splitAward(std::string_view award) {
    std::vector<std::pair<std::string, double>> pairs;
    while (!award.empty()) {
        const std::string_view pair = award.substr(0, award.find('+'));
        // The last pair has no "+" behind it, so the step is capped at what is left.
        award.remove_prefix(std::min(pair.size() + 1, award.size()));
        // A piece without "=" or with nothing before it is dropped.
        if (const size_t cut = pair.find('='); cut != pair.npos && cut > 0)
            pairs.emplace_back(pair.substr(0, cut), Json(std::string(pair.substr(cut + 1))).real());
    }
    return pairs;
}

std::string joinAwards(const std::string& first, const std::string& second) {
    return first + (first.empty() || second.empty() ? "" : "+") + second;
}

void Account::give(std::string_view award) {
    for (const auto& [key, amount] : splitAward(award)) {
        if (key == "EnergyTime") {
            Json& times = change("energytime");
            prolong(times["unlimitenergystart"], times["unlimitenergyend"], amount);
        } else if (key.starts_with(kForATime)) {
            Json& period = change("unlimit_goods")[key.substr(kForATime.size())];
            prolong(period["start"], period["end"], amount);
        } else {
            change("goods")[key] = limited(count(key) + amount);
        }
    }
}

bool Account::pay(const std::string& key, int price) {
    // A negative price would add goods, so it is refused.
    if (price < 0 || count(key) < price) return false;
    change("goods")[key] = count(key) - price;
    return true;
}

int Account::level() const {
    return read("progress")["level"].number(1);
}

int Account::stars() const {
    return read("progress")["stars"].number();
}

std::string Account::name() const {
    const Json& profile = read("profile");
    const std::string chosen = profile["user_name"].text();
    return chosen.empty() ? profile["social_name"].text("Player" + m_id) : chosen;
}

std::string Account::head() const {
    const std::string chosen = unpackText(read("profile")["avatar"].text());
    return chosen.empty() ? "head_icon_1.png" : chosen;
}

bool Account::privileged() const {
    return read("profile")["privileged_until"].number64() > engine::Clock::now();
}

} // namespace standin
