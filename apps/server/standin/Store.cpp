/*
 * Sells products and keeps track of what each account has bought. Some stores first ask for an
 * order, whose id comes back as the transaction of the receipt; `verify` then books each
 * transaction once. Ordinary goods pass through the `sell` of all sides before they are given,
 * while a subscription opens a term with an award to claim each day. Purchases, orders and
 * subscriptions lie in the account's pages, but receipts lie in the house's, so that one account's
 * receipt is known when another shows it.
 */
#include <algorithm>

#include "standin/Server.h"
#include "standin/Sides.h"

namespace standin {

namespace {

// The game drops a receipt on each of these.
constexpr int kUsedReceipt = 13005, kWrongOrder = 13006, kUnknownProduct = 13009;

constexpr int kSubscription = 4; // type of product
// The numbers go to the game as they are, and `greet` relies on their order.
enum SubscriptionState { NotSubscribed, AwardWaits, AwardTaken };

// What is sold for money: the catalogue, the orders that some stores need first, receipts, subscriptions, and
// the gift for new players. It believes every receipt; there is no store to ask.
class Store final : public Side {
public:
    explicit Store(Server& server)
        : Side(server) {
        on(Kind::Catalogue, &Store::catalogue);
        on(Kind::ShopData, &Store::catalogue);
        on(Kind::NewPlayerGift, &Store::newPlayerGift);
        // One method answers all three and tells them apart by the call's kind.
        for (const Kind kind : {Kind::PartnerOrder, Kind::ShareItOrder, Kind::AriesOrder})
            on(kind, &Store::order);
        on(Kind::OpenOrders, &Store::openOrders);
        on(Kind::VerifyReceipt, &Store::verify);
        on(Kind::Subscriptions, &Store::subscriptions);
        on(Kind::SubscriptionAward, &Store::subscriptionAward);
    }

    void greet(Call& call, Json& reply) override {
        const Json& purchases = call.account.read("purchases");
        // The highest state of all subscriptions counts, so an expired one (0) can't hide one
        // whose award waits (1).
        int state = NotSubscribed;
        for (const auto& [transaction, subscription] : call.account.read("subscriptions").members())
            state = std::max<int>(state, stateOf(subscription, call));
        // "times" appears with the first ordinary purchase; an account that has only subscribed
        // has none, and an empty object stands in.
        reply.merge({{"purchase_info", purchases.has("times") ? purchases["times"] : Json::object()},
                     {"sub_award_info", {{"is_award_get", state}}},
                     {"count_purchase", purchases["count"].number()},
                     {"purchase_sum", purchases["sum"].real()}});
    }

private:
    const Json& offer() { return m_server.offer("store"); }
    const Json& productOf(const Json& identifier) {
        return m_server.products().find("identifier", identifier);
    }

    Json catalogue(Call& call) {
        return {{"status", 0},
                {"iapdata", m_server.catalogueFor(call.text("packagename"))},
                {"shopinfo", offer()["shopinfo"]}};
    }

    Json newPlayerGift(Call& call) {
        const Json& gift = offer()["new_player_gift"];
        // The offer closes `days` days after the account was created, or as soon as `book` has
        // counted a purchase of the gift. At the second `end` itself it is already closed.
        const int64_t end = call.account.read("account")["created"].number64() + gift["days"].number() * kDay;
        const bool open =
            call.now < end && !call.account.read("purchases")["times"].has(gift["identifier"].text());
        return {{"status", open ? 1 : 0},
                {"identifier", gift["identifier"]},
                {"gift_enable", open ? 1 : 0},
                {"deadline", open ? end - call.now : 0}};
    }

    // --- Orders ---

    // The partner's good status is 1, that of the others 0.
    Json order(Call& call) {
        const bool known = !productOf(call.text("identifier")).isNull();
        // For a known product the comparison gives 1 to the partner and 0 to the others; for an
        // unknown one it gives 0 to the partner and 1 to the others, which is the bad status for
        // each.
        Json reply = status(known == (call.kind == Kind::PartnerOrder) ? 1 : 0);
        if (!known) return reply;

        Json& orders = call.account.change("orders");
        // Nothing in this class removes an order, so the count gives a fresh number: after two
        // orders the next id ends in "-3". The account's id keeps the orders of different players
        // apart.
        const std::string id =
            "order-" + call.account.id() + "-" + std::to_string(orders.members().size() + 1);
        orders[id] = call.text("identifier");
        reply.merge({{"order_id", id}, {"identifier", call.text("identifier")}});
        if (call.kind == Kind::ShareItOrder)
            reply.merge({{"token", "token-" + id}, {"callback_url", offer()["callback_url"]}});
        return reply;
    }

    Json openOrders(Call& call) {
        Json open = Json::list();
        // A paid order stays in the page; it counts as closed once a receipt is booked under its
        // id.
        for (const auto& [id, identifier] : call.account.read("orders").members())
            if (m_server.books().read(Books::kHouse, receiptPage(id)).isNull())
                open.push(Json::list({id, identifier}));
        return {{"order_id", open}};
    }

    // --- Receipts ---

    static std::string receiptPage(const std::string& transaction) { return "receipt/" + transaction; }

    // A login hands the game all its goods. So a receipt that comes again gets its answer again only if there
    // has been no login since: its first answer must have been lost.
    Json verify(Call& call) {
        const std::string transaction = call.text("transaction_id");
        const Json& product = productOf(call.text("identifier"));
        if (product.isNull()) return errorCode(kUnknownProduct);
        // Null for stores that need no order, whose transactions are taken as they come. Where
        // there is an order, the receipt must be for the same product.
        const Json& ordered = call.account.read("orders")[transaction];
        // Receipts without a transaction would all share a single page.
        if (transaction.empty() || (!ordered.isNull() && ordered != product["identifier"]))
            return errorCode(kWrongOrder);

        Json& receipt = m_server.books().change(Books::kHouse, receiptPage(transaction));
        const Json logins = call.account.read("account")["logins"];
        if (receipt.isNull()) {
            // The reply is stored with the receipt so that it can be sent again unchanged.
            // `receipt` is held while `book` changes other pages, so these must not move it.
            receipt = {{"account", call.account.id()}, {"logins", logins}, {"reply", book(call, product)}};
            return receipt["reply"];
        }
        if (receipt["reply"]["identifier"] != product["identifier"]) return errorCode(kWrongOrder);
        // Has to come before the test for a lost answer, as a subscription may be shown again
        // after any number of logins and by another account.
        if (product["type"].number() == kSubscription) return restore(call, receipt);
        // Booked with "logins" at 7 and shown again at 7, the receipt gets its first reply; at 8
        // it counts as used.
        const bool lost = receipt["account"].text() == call.account.id() && receipt["logins"] == logins;
        return lost ? receipt["reply"] : errorCode(kUsedReceipt);
    }

    Json book(Call& call, const Json& product) {
        Json& purchases = call.account.change("purchases");
        // The price comes from the table of the player's store, but the goods from the usual one.
        const Json paid =
            m_server.catalogueFor(call.text("packagename")).find("identifier", product["identifier"]);
        purchases["sum"] = purchases["sum"].real() + paid["price"].real();
        // A subscription adds to the sum only: it leaves before the counts, and no side's `sell`
        // sees it.
        if (product["type"].number() == kSubscription) return subscribe(call, product);

        Json& times = purchases["times"][product["identifier"].text()];
        times = times.number() + 1;
        purchases["count"] = purchases["count"].number() + 1;
        Json reply = {
            {"identifier", product["identifier"]}, {"goods", product["goods"]}, {"extra", product["extra"]}};
        // Sides may change the reply, so the goods are given only after the last of them.
        // "activity_get" isn't set here and can come only from a side.
        for (const auto& side : m_server.sides())
            side->sell(call, product, reply);
        for (const char* part : {"goods", "activity_get", "extra"})
            call.account.give(reply[part].text());
        return reply;
    }

    // --- Subscriptions: their goods are the award of one day, which the player claims ---

    Json subscribe(Call& call, const Json& product) {
        // Has no "claimed_day" yet, so the first award can be claimed at once. It must be stored
        // before `confirm`, which reads the state back from the account.
        call.account.change("subscriptions")[call.text("transaction_id")] = {
            {"identifier", product["identifier"]},
            {"until", call.now + offer()["subscription_days"].number() * kDay}};
        return confirm(call, true);
    }

    // It follows whoever shows its receipt.
    Json restore(Call& call, Json& receipt) {
        const std::string transaction = call.text("transaction_id");
        Account holder = m_server.account(receipt["account"].text());
        // If the account already holds the subscription, there is nothing to move and its state is
        // only confirmed.
        if (holder.id() != call.account.id() && holder.read("subscriptions").has(transaction)) {
            // Copied before it is erased from the old holder. The receipt's account has to change
            // with it, or the next restore would look for the subscription in the wrong place.
            call.account.change("subscriptions")[transaction] = holder.read("subscriptions")[transaction];
            holder.change("subscriptions").erase(transaction);
            receipt["account"] = call.account.id();
        }
        return confirm(call, false);
    }

    Json confirm(Call& call, bool first) {
        const std::string transaction = call.text("transaction_id");
        return {{"identifier", call.text("identifier")},
                {"original_transaction_id", transaction},
                {"is_award_get", int(stateOf(call.account.read("subscriptions")[transaction], call))},
                {"is_first", first ? 1 : 0}};
    }

    SubscriptionState stateOf(const Json& subscription, const Call& call) {
        // A subscription nobody knows is null and has no "until", so it ends here too, like one
        // that has run out.
        if (subscription["until"].number64() <= call.now) return NotSubscribed;
        // Compares days, not hours: an award claimed on day 100 waits again on day 101. A day
        // without a claim is not made up for later.
        return subscription["claimed_day"].number() == m_server.calendar().today() ? AwardTaken : AwardWaits;
    }

    // The game asks every second until it has heard of each transaction, so unknown ones are named too.
    Json subscriptions(Call& call) {
        Json states = Json::list();
        for (const Json& transaction : call.json("original_transaction_ids")) {
            const Json& subscription = call.account.read("subscriptions")[transaction.text()];
            states.push({{"original_transaction_id", transaction},
                         {"is_award_get", int(stateOf(subscription, call))},
                         {"sub_account_type", subscription["sub_account_type"].number()}});
        }
        return {{"status", 0}, {"sub_info", states}};
    }

    Json subscriptionAward(Call& call) {
        const Json& known = call.account.read("subscriptions")[call.text("original_id")];
        // The identifier the game names must fit the transaction, or the request is treated as one
        // without a subscription.
        const int state =
            known["identifier"].text() == call.text("type") ? stateOf(known, call) : NotSubscribed;
        if (state != AwardWaits) return {{"state", state}};

        const Json& product = productOf(known["identifier"]);
        // The day is marked and the award given within one request, so `handle` commits both
        // together.
        call.account.change("subscriptions")[call.text("original_id")]["claimed_day"] =
            m_server.calendar().today();
        call.account.give(joinAwards(product["goods"].text(), product["extra"].text()));
        // `state` is the one from before the claim, so a granted award travels with 1, not 2.
        return {{"state", state}, {"award_info", {{"goods", product["goods"]}, {"extra", product["extra"]}}}};
    }
};

} // namespace

void addStore(Server& server) {
    // The constructor registers the answers, so nothing else is needed.
    server.add<Store>();
}

} // namespace standin
