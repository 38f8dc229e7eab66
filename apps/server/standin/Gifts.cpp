/*
 * Answers requests to look at a prize wheel, to spin it, and to cash in a code or a link. The
 * account's "wheel" page holds the number of spins and the time of the next one, while "codes" and
 * "links" list what was used up. A handler that grants something books the use first and then
 * gives the award, so a repeated request meets the booked state.
 */
#include <algorithm>
#include <utility>

#include "standin/Rivals.h"
#include "standin/Server.h"
#include "standin/Sides.h"

namespace standin {

namespace {

constexpr int kGranted = 1;

// What is given away: a spin of the wheel now and then, and the awards of redeem codes and of links.
class Gifts final : public Side {
public:
    explicit Gifts(Server& server)
        : Side(server) {
        on(Kind::Wheel, &Gifts::wheel);
        on(Kind::WheelSpin, &Gifts::spin);
        on(Kind::RedeemCode, &Gifts::redeem);
        on(Kind::DeepLink, &Gifts::followLink);
    }

private:
    Json wheel(Call& call) {
        // A page without "next" reads as 0, which allows a spin at once. The maximum keeps a time
        // already past from giving a negative wait.
        const int64_t wait = std::max<int64_t>(0, call.account.read("wheel")["next"].number64() - call.now);
        Json sectors = Json::list();
        for (const Json& sector : m_server.offer("wheel")["sectors"])
            sectors.push(Json::list({sectors.size() + 1, sector["award"]}));
        return {{"state", wait == 0 ? kGranted : 0}, {"list", sectors}, {"resetTime", wait}};
    }

    // The game counts down in whole seconds of another clock, so it may come a moment early.
    Json spin(Call& call) {
        constexpr int kGrace = 2;
        Json& page = call.account.change("wheel");
        // With "next" at 100, a spin at 98 goes through, while one at 97 gets the plain wheel
        // reply with state 0 and 3 seconds left.
        if (page["next"].number64() > call.now + kGrace) return wheel(call);

        const Json& offer = m_server.offer("wheel");
        const int spins = page["spins"].number() + 1;
        // For given weights the lot hangs only on the account and the spin number, so asking again
        // cannot change it until a spin is booked.
        const int sector =
            drawByWeight("wheel " + call.account.id() + " " + std::to_string(spins), offer["sectors"]);
        const Json& award = offer["sectors"].at(sector)["award"];
        page = {{"spins", spins}, {"next", call.now + offer["pause_seconds"].number()}};
        call.account.give(award.text());
        // The page now holds the new pause, so this reply normally says state 0; the merge puts
        // the success over it.
        Json reply = wheel(call);
        reply.merge({{"state", kGranted}, {"award", Json::list({award})}});
        return reply;
    }

    // Once for each account.
    static bool grant(Call& call, const char* page, const Json& award) {
        if (call.account.read(page).contains(call.text("code"))) return false;
        call.account.change(page).push(call.text("code"));
        call.account.give(award.text());
        return true;
    }

    Json redeem(Call& call) {
        constexpr int kUnknown = 0, kUsed = 2;
        // The constant view picks the reading form of operator[]; the changing form would add
        // every unknown code to the offer.
        const Json& code = std::as_const(m_server.offer("codes"))["redeem"][call.text("code")];
        if (code.isNull()) return status(kUnknown);
        if (!grant(call, "codes", code["reward"])) return status(kUsed);
        // Reached only after a grant, so a code sent twice counts its identifier once. A missing
        // count reads as 0 and becomes 1.
        if (code.has("identifier")) {
            Json& times = call.account.change("purchases")["times"][code["identifier"].text()];
            times = times.number() + 1;
        }
        return {{"status", kGranted}, {"reward", code["reward"]}, {"identifier", code["identifier"]}};
    }

    Json followLink(Call& call) {
        constexpr int kUnknown = 0, kExpired = 2, kUsed = 3;
        const Json& link = std::as_const(m_server.offer("codes"))["links"][call.text("code")];
        if (link.isNull()) return status(kUnknown);
        // Comes before the grant, so an expired link is not booked, and one used earlier also
        // reports as expired.
        if (link["expired"].flag()) return status(kExpired);
        if (!grant(call, "links", link["award"])) return status(kUsed);
        return {{"status", kGranted}, {"award", link["award"]}};
    }
};

} // namespace

void addGifts(Server& server) {
    server.add<Gifts>();
}

} // namespace standin
