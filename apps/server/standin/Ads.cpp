/*
 * Hands out the rules for ad placements and pays for watched videos. The day's counts live on the
 * player's "videos" page, and both the listing and the payment reach them through videosToday,
 * which starts them afresh on a new day. payVideo counts the video, gives the award and then
 * answers with the same state that the listing shows.
 */
#include "standin/Server.h"
#include "standin/Sides.h"

namespace standin {

namespace {

constexpr int kFreeRewards = 46; // id of the rule that carries the player's videos of the day

// The rules of the ad placements, and the energy and gold that videos earn.
class Ads final : public Side {
public:
    explicit Ads(Server& server)
        : Side(server) {
        on(Kind::AdRevenue,
           [this](Call&) { return Json({{"status", 0}, {"ads_revenue", offer()["revenue"]}}); });
        on(Kind::VideoGift, &Ads::payVideo);
        for (const Kind report : {Kind::UploadAdControl, Kind::UploadAdValue})
            on(report, [](Call&) { return status(0); });
    }

    void list(Call& call, Json& entries) override {
        if (call.kind != Kind::SecondList) return;
        for (Json rule : offer()["rules"]) {
            rule.merge({{"cycling", 1}, {"left_time", offer()["valid_seconds"]}});
            if (rule["event_id"].number() == kFreeRewards) rule["user_info"] = freeRewards(call);
            entries.push(std::move(rule));
        }
    }

private:
    const Json& offer() { return m_server.offer("ads"); }

    Json& videosToday(Call& call) {
        Json& page = call.account.change("videos");
        // A page of another day is replaced whole, which resets the counts and the package flag
        // together. Merely listing the rules can therefore change the page.
        if (page["day"].number() != m_server.calendar().today())
            page = {{"day", m_server.calendar().today()}};
        return page;
    }

    Json freeRewards(Call& call) {
        const Json& today = videosToday(call);
        Json state = {{"status", 1},
                      {"count_video_energy", today["energy"].number()},
                      {"count_video_gold", today["gold"].number()},
                      {"gift_package_received", today["package"].number()},
                      {"time_to_next_reset", m_server.calendar().secondsToMidnight()}};
        state.merge(offer()["free_rewards"]);
        return state;
    }

    // The pause between two videos for energy is the game's to keep.
    Json payVideo(Call& call) {
        const Json& terms = offer()["free_rewards"];
        // A missing status counts as 1, so the offer stands unless the terms say otherwise.
        if (terms["status"].number(1) != 1) return freeRewards(call); // the offer is withdrawn
        const std::string type = call.text("request_type");
        Json& today = videosToday(call);
        // Gold has a daily limit, energy has none here. Past the limit, or with another type,
        // nothing is counted or awarded, yet the reply still tells the state.
        const bool gold = type == "3" && today["gold"].number() < terms["limit_video_gold"].number();
        std::string award, package;
        if (gold || type == "2") {
            Json& count = today[gold ? "gold" : "energy"];
            count = count.number() + 1;
            award = terms[gold ? "video_get_gold" : "video_get_energy"].text();
            const int videos = today["gold"].number() + today["energy"].number();
            // With a package limit of 5, two gold and three energy videos bring the package; the
            // flag keeps the sixth from bringing another.
            if (videos >= terms["limit_gift_package"].number() && !today["package"].flag()) {
                today["package"] = 1;
                package = terms["gift_package_content"].text();
            }
        }
        call.account.give(joinAwards(award, package));
        // Built after the counting, so that it shows this video too.
        Json reply = freeRewards(call);
        reply.merge({{"requestType", type}, {"award", award}, {"giftPackage", package}});
        return reply;
    }
};

} // namespace

void addAds(Server& server) {
    server.add<Ads>();
}

} // namespace standin
