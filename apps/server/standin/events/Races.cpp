#include "standin/Server.h"
#include "standin/Sides.h"

namespace standin {

namespace {

constexpr int kWrongCycle = 1, kNotNext = 2;

// An event whose rules and awards are the game's. The server only keeps a copy of the progress, the
// parameters that the file names under "kept", and hands it back with the entry.
class KeptProgress : public Event {
protected:
    KeptProgress(Server& server, std::string name, Kind upload)
        : Event(server, std::move(name)) {
        on(upload, &KeptProgress::keep);
    }

private:
    void describe(Call& call, Json& entry) override { entry.merge(book(call.account)); }

    Json keep(Call& call) {
        if (!current(call)) return status(kWrongCycle);
        for (const Json& key : offer()["kept"])
            book(call.account)[key.text()] = call.json(key.text());
        return status(0);
    }
};

struct Chase final : KeptProgress {
    explicit Chase(Server& server)
        : KeptProgress(server, "chase", Kind::ChaseUpload) {}
};

struct Cooking final : KeptProgress {
    explicit Cooking(Server& server)
        : KeptProgress(server, "cooking", Kind::CookingUpload) {}
};

// The chain of boxes. The book holds how many are open; requests count the boxes from 1.
class Treasure final : public Event {
public:
    explicit Treasure(Server& server)
        : Event(server, "treasure") {
        on(Kind::TreasureClaim, &Treasure::openFreeBox);
    }

    // Every receipt names the next paid box, but only the box's own product opens it. The product holds its
    // goods, so they arrive even when the cycle is over.
    void sell(Call& call, const Json& product, Json& reply) override {
        const int number = call.number("endless_treasure_index");
        const Json& box = nextBox(call, "endless_treasure_cycling", number);
        if (box["iap_type"] != product["type"] || box["iap_id"] != product["id"]) return;
        book(call.account) = number;
        reply["endless_treasure"] = {{"status", 0}, {"cur_index", number}};
    }

private:
    void describe(Call& call, Json& entry) override { entry["cur_index"] = book(call.account).number(); }

    // Null unless it is the next one of the running cycle.
    const Json& nextBox(Call& call, const char* cycleKey, int number) const {
        const bool next = current(call, cycleKey) && number == book(call.account).number() + 1;
        return offer()["entry"]["treasure_list"].at(next ? number - 1 : -1);
    }

    Json openFreeBox(Call& call) {
        const int number = call.number("cur_index");
        const Json& box = nextBox(call, "cycling", number);
        if (box.isNull() || box["iap_type"].number() != 0) return status(kNotNext);
        std::string awards;
        for (const Json& content : box["award_list"])
            awards = joinAwards(awards, content["award"].text());
        call.account.give(awards);
        book(call.account) = number;
        return {{"status", 0}, {"awards", awards}, {"cur_index", number}};
    }
};

} // namespace

void addRaces(Server& server) {
    server.add<Chase>();
    server.add<Cooking>();
    server.add<Treasure>();
}

} // namespace standin
