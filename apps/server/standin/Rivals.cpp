/*
 * Makes up rivals for rankings and draws lots, without storing any of it. Each choice comes from
 * hashing a text that names its subject, so the same text and count give the same result at every
 * call. A contest builds its field from the event and cycle number, scales the scores by the time
 * passed and puts the player in. Changing a subject's wording changes the names, scores or prizes
 * drawn from it.
 */
#include "standin/Rivals.h"

#include <algorithm>

#include "base/clock.h"

namespace standin {

namespace {

constexpr const char* kNames[] = {
    "Ada",  "Bruno",  "Carla", "Dev",   "Elif", "Finn",  "Greta", "Hugo",  "Ines", "Jun",   "Kofi",
    "Lena", "Mateo",  "Nora",  "Oskar", "Pia",  "Quinn", "Rosa",  "Sami",  "Tess", "Umut",  "Vera",
    "Wim",  "Ximena", "Yara",  "Zeno",  "Amir", "Bea",   "Chen",  "Dalia", "Emil", "Fatou",
};
constexpr int kHeads = 8;            // of the game's own
constexpr int kFirstRival = 9000000; // far from the ids of accounts
constexpr int kOneVipIn = 7;

} // namespace

int draw(const std::string& subject, int count) {
    uint64_t hash = 0xcbf29ce484222325; // FNV-1a, stirred once more for the sake of similar subjects
    for (const unsigned char letter : subject)
        hash = (hash ^ letter) * 0x100000001b3;
    hash = (hash ^ hash >> 29) * 0xbf58476d1ce4e5b9;
    // The upper half is used because the low bits of a product depend only on the low bits of its
    // factors. The result lies from 0 to count - 1.
    return count > 0 ? static_cast<int>((hash >> 32) % static_cast<uint64_t>(count)) : 0;
}

int drawByWeight(const std::string& subject, const Json& list) {
    int total = 0;
    for (const Json& item : list)
        total += item["weight"].number();
    int lot = draw(subject, total);
    // With weights 5, 3 and 2, a lot of 6 falls to 1 and then to -2, which picks place 1. A weight
    // of 0 is passed over; if the total is 0, place 0 results.
    for (int place = 0; place < list.size(); ++place)
        if ((lot -= list.at(place)["weight"].number()) < 0) return place;
    return 0;
}

std::vector<Rival> rivals(const std::string& group, int count, int best) {
    std::vector<Rival> rows;
    for (int place = 0; place < count; ++place) {
        const std::string who = group + "/" + std::to_string(place);
        // The form adds less than one place, so the rows stay sorted from strong to weak. Of 10
        // rivals with a best of 1001, place 5 with form 0 has strength 0.5 and scores 251.
        const double strength = 1 - (place + draw(who + " form", 100) / 100.0) / count;
        const std::string initial(1, static_cast<char>('A' + draw(who + " initial", 26)));
        rows.push_back({.id = std::to_string(kFirstRival + place),
                        .name = kNames[draw(who + " name", std::size(kNames))] + (" " + initial + "."),
                        .head = "head_icon_" + std::to_string(1 + draw(who + " head", kHeads)) + ".png",
                        .vip = draw(who + " vip", kOneVipIn) == 0,
                        .score = 1 + static_cast<int>((best - 1) * strength * strength)});
    }
    return rows;
}

Ranking contest(const std::string& event, const Cycle& cycle, int count, int best, const Account& player,
                int score) {
    constexpr double kHeadStart = 0.05; // a ranking of zeros would look deserted
    // The lower bound of 1 avoids dividing by 0 for a cycle without length.
    const double passed =
        double(engine::Clock::now() - cycle.start) / std::max<int64_t>(1, cycle.end - cycle.start);
    Ranking ranking{rivals(event + std::to_string(cycle.number), count, best)};
    for (Rival& rival : ranking.rows)
        rival.score = std::max(1, static_cast<int>(rival.score * std::clamp(passed, kHeadStart, 1.0)));

    // Scaling by one factor kept the order, so the first row not above the player marks the spot,
    // and ties go to the player. Against 90, 60 and 30, a score of 60 ranks second.
    const auto place =
        std::ranges::find_if(ranking.rows, [score](const Rival& row) { return row.score <= score; });
    // Counted before the insert, which may invalidate the iterator.
    ranking.rank = static_cast<int>(place - ranking.rows.begin()) + 1;
    ranking.rows.insert(place, {player.id(), player.name(), player.head(), player.privileged(), score});
    return ranking;
}

} // namespace standin
