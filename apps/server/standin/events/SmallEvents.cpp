/*
 * Runs a handful of small offers whose state is a value or two on the cycle's book page, so that a
 * new cycle starts them afresh. Purchases arrive in sell(), which compares the product with the
 * pack on show; requests arrive at the handlers that the constructors register. The describe()
 * methods then turn the same page into what the game sees, reading it with read(), while changes
 * go through book().
 */
#include <algorithm>

#include "standin/Server.h"
#include "standin/Sides.h"

namespace standin {

namespace {

// How an offer shows the product that `pack` names by "iap_type" and "iap_id".
Json showPack(const Server& server, const Json& pack) {
    const Json& product = server.product(pack["iap_type"].number(), pack["iap_id"].number());
    Json shown = pack;
    shown.merge({{"goods", joinAwards(product["goods"].text(), product["extra"].text())},
                 {"discount", product["discount"]}});
    return shown;
}

bool isPack(const Json& product, const Json& pack) {
    return product["type"] == pack["iap_type"] && product["id"] == pack["iap_id"];
}

// A ladder of packs: buying one brings out the next, and the last one stays.
class FestivalDiscount final : public Event {
public:
    explicit FestivalDiscount(Server& server)
        : Event(server, "festival_discount") {}

    void sell(Call& call, const Json& product, Json& reply) override {
        // The product must match the pack on show now, so a receipt for an earlier pack moves
        // nothing on.
        if (!cycle().running || !isPack(product, pack(call))) return;
        Json& bought = book(call.account)["bought"];
        bought = bought.number() + 1;
        // Asked again after the count was raised, so the reply already names the next pack.
        reply["activity_three"] = pack(call);
    }

private:
    Json pack(const Call& call) const {
        const Json& packs = offer()["packs"];
        // With three packs, 0, 1, 2 and 3 purchases give places 0, 1, 2 and 2. The level shown
        // counts from 1.
        const int place = std::min(read(call.account, cycle().number)["bought"].number(), packs.size() - 1);
        Json shown = showPack(m_server, packs.at(place));
        shown.merge({{"packageLevel", place + 1}, {"maxPackageLevel", packs.size()}});
        return shown;
    }

    void describe(Call& call, Json& entry) override { entry.merge(pack(call)); }
};

// One pack, once a cycle.
class FlippedGifts final : public Event {
public:
    explicit FlippedGifts(Server& server)
        : Event(server, "flipped_gifts") {}

    void sell(Call& call, const Json& product, Json&) override {
        if (cycle().running && isPack(product, offer()["entry"])) book(call.account)["bought"] = true;
    }

private:
    // A bought pack disappears from the list until the next cycle brings a page without the mark.
    bool listed(Call& call) override {
        return cycle().running && !read(call.account, cycle().number)["bought"].flag();
    }

    void describe(Call&, Json& entry) override {
        entry = showPack(m_server, entry);
        // The discount goes out as a real number here, whereas FestivalDiscount passes on what the
        // product holds.
        entry["discount"] = entry["discount"].real();
    }
};

// Extra moves on the next few levels; the game counts them down.
class OfflineStep final : public Event {
public:
    explicit OfflineStep(Server& server)
        : Event(server, "offline_step") {
        on(Kind::OfflineStepUsed, [this](Call& call) {
            Json& used = book(call.account)["used"];
            // The higher count wins, so an upload that arrives late cannot give moves back: 3
            // known and 2 told stay 3.
            used = std::max(used.number(), call.number("countUsed"));
            return status(0);
        });
    }

private:
    void describe(Call& call, Json& entry) override {
        entry["count_used"] = read(call.account, cycle().number)["used"].number();
    }
};

// The entry's "award", once a cycle, for the asking.
class FreeGift : public Event {
protected:
    FreeGift(Server& server, std::string name, Kind claim)
        : Event(server, std::move(name)) {
        on(claim, &FreeGift::hand);
    }

    void describe(Call& call, Json& entry) override {
        // This is 0 or 1, because hand() claims under the same id, 1, each time.
        entry["claim_count"] = read(call.account, cycle().number)["claimed"].size();
    }

private:
    Json hand(Call& call) {
        const Json& award = offer()["entry"]["award"];
        // The cycle is tested first, so a request after its end neither marks nor pays anything. A
        // second claim in the same cycle gets the same status as one that is too late.
        if (!cycle().running || !claim(call.account, book(call.account)["claimed"], 1, award.text()))
            return status(1);
        return {{"status", 0}, {"claim_count", 1}, {"award", award}};
    }
};

class PreventLoss final : public FreeGift {
public:
    explicit PreventLoss(Server& server)
        : FreeGift(server, "prevent_loss", Kind::PreventLossClaim) {}
};

class Promotion final : public FreeGift {
public:
    explicit Promotion(Server& server)
        : FreeGift(server, "promotion", Kind::PromotionClaim) {}

private:
    void describe(Call& call, Json& entry) override {
        // The base fills in the claim count; without this call the override would lose it.
        FreeGift::describe(call, entry);
        // The end is the first moment after the cycle. One less makes a cycle that ends at
        // midnight show its last day and not the day after.
        entry.merge({{"start_date", dateText(cycle().start)}, {"end_date", dateText(cycle().end - 1)}});
    }
};

} // namespace

void addSmallEvents(Server& server) {
    server.add<FestivalDiscount>();
    server.add<FlippedGifts>();
    server.add<OfflineStep>();
    server.add<PreventLoss>();
    server.add<Promotion>();
}

} // namespace standin
