/*
 * Settles who plays and what each start finds. complete() fills in what the command line left
 * open, with the dice that later seed the lives. beginDay() then changes the server's offers and
 * accounts in place and returns the phone's setup. It is const: the player stays the same from
 * start to start, while offers, energy, network and the like are drawn again.
 */
#include "Player.h"

#include "base/clock.h"

using standin::Json;

namespace {

constexpr int kLastMapLevel = 5700;
constexpr char kSister[] = "fb_sister";

// What offer() returns is a reference, so writing to it changes the offer itself. An offer that
// the dice pass over is left as it was.
void chooseOffers(standin::Server& server, Dice& dice) {
    Json& app = server.offer("app");
    if (dice.oneIn(6)) app["version_check"] = {{"status", 1}, {"update_image_id", "version_update_1.png"}};
    if (dice.oneIn(8)) app["update_mode"] = dice.oneOf({"Tips", "Force"});
    if (dice.oneIn(4)) app["login"]["iap_activity_3"] = dice.oneOf({100, 3600, 300'000});
    if (dice.oneIn(10)) server.offer("events/endless")["entry"]["need_update"] = 1;
    if (dice.oneIn(12)) server.offer("ads")["valid_seconds"] = 45; // they lapse between two lists of events
    server.offer("events/festival_discount")["entry"]["festival"] =
        dice.oneOf({"", "Christmas", "BlackFriday"});
}

// The store could not collect a subscription's fee, or can again.
void reviewSubscriptions(standin::Server& server, Dice& dice) {
    constexpr int kRecovered = 1, kOnHold = 5;
    for (const std::string& owner : server.books().owners()) {
        // Only subscriptions that an account already has are touched, each with an even chance of
        // the three types.
        standin::Account account = server.account(owner);
        for (const auto& [transaction, known] : account.read("subscriptions").members())
            account.change("subscriptions")[transaction]["sub_account_type"] =
                dice.oneOf({0, kRecovered, kOnHold});
    }
}

// This version of the app has no way into the contest, but a player may have joined it with an earlier one.
void enterContest(standin::Server& server, Dice& dice) {
    const standin::Event& contest = server.event("collected_lines");
    if (!contest.cycle().running) return;
    for (const std::string& owner : server.books().owners())
        if (standin::Account account = server.account(owner); account.exists() && dice.oneIn(2))
            contest.book(account)["count"] = dice.oneOf({100, 500});
}

// On a phone that the monkey doesn't hold.
void useUpEnergy(standin::Server& server) {
    for (const std::string& owner : server.books().owners()) {
        standin::Account account = server.account(owner);
        if (!account.exists()) continue;
        // Pays exactly what the account holds, so that 7 becomes 0 and never less.
        account.pay("Energy", account.count("Energy"));
        account.change("energytime")["getenergystart"] = engine::Clock::now();
    }
}

// On her own phone, with other events and other things done in them than he.
void playSister(standin::Server& server) {
    const std::pair<const char*, Json> pages[] = {
        {"pass", {{"level", 3}, {"score", 1}, {"bought", true}, {"claimed", {{"free", Json::list({0, 2})}}}}},
        {"jigsaw", {{"star", 9}, {"lit", Json::list({1, 2, 6})}}},
        {"pieces", {{"count", 40}, {"claimed", Json::list({0})}}},
        {"nine", {{"levels", Json::list({Json::list({1, 5000, 3}), Json::list({2, 0, 0})})}}},
        {"treasure", 2},
        {"randgift", 1},
    };
    for (const std::string& owner : server.books().owners()) {
        standin::Account account = server.account(owner);
        // Books are kept by owner, so her account has to be found by the social id it is tied to.
        if (account.read("account")["social_id"].text() != kSister) continue;
        for (const auto& [event, page] : pages)
            if (Json& own = server.event(event).book(account); own.isNull()) own = page;
    }
}

void shortenPass(standin::Server& server) {
    Json& pass = server.offer("events/pass")["entry"];
    // The track keeps its first four awards, and the levels with tips, 1 and 2, lie within them.
    pass["level_award"].items().resize(4);
    pass["tips_level"] = Json::list({1, 2});
}

} // namespace

// Draws a whole player even where the command line has decided, and only then puts the given
// values over the drawn ones. The dice thus make the same throws with any options: adding --level
// 20 to a seed changes neither its store nor the seeds of its lives.
void Player::complete(Dice& dice, rig::Game& game) {
    Player drawn{
        .level = dice.oneOf({1, 8, 20, 45, 150, 400, kLastMapLevel}),
        .store =
            dice.oneIn(2) ? "GooglePlay" : dice.oneOf({"Amazon", "ShareIt", "AriesAha", "AriesPs", "TaVik"}),
        .pays = !dice.oneIn(3),
        .language = dice.oneOf({"en", "en", "zh", "de", "ja", "fi"}),
        .shortPass = dice.oneIn(2),
    };
    for (const std::string& event : game.server().eventNames())
        if (dice.oneIn(2)) drawn.events.push_back(event);
    game.addAccount(kSister, dice.oneOf({1, 12, 31, 77, 301}));

    // A level of 0 and empty events or store mean that nothing was given, so --level 0 is the same
    // as leaving it out.
    if (level != 0) drawn.level = level;
    if (!events.empty()) drawn.events = events;
    if (!store.empty()) drawn.store = store;
    // Asks whether the optional holds a value, not what it is, so that --pays 0 counts as given.
    if (pays) drawn.pays = pays;
    *this = drawn;
}

rig::Setup Player::beginDay(rig::Game& game, Dice& dice, int appUpdates) const {
    chooseOffers(game.server(), dice);
    // Comes at every start, not once in complete(), because the offers are set up afresh for the
    // day while shortPass belongs to the player.
    if (shortPass) shortenPass(game.server());
    enterContest(game.server(), dice);
    if (dice.oneIn(8)) useUpEnergy(game.server());
    reviewSubscriptions(game.server(), dice);
    playSister(game.server());

    if (dice.oneIn(12)) game.useDevice("tablet");
    rig::Setup setup{.level = level, .events = events};
    setup.device.store = store;
    setup.device.language = language;
    // The last number counts the updates so far: 1.0.0 at first, 1.0.2 after two. A player whom
    // the server turned away thus returns with another version.
    setup.device.version = "1.0." + std::to_string(appUpdates);
    setup.device.network = !dice.oneIn(12);
    setup.device.storeWaits = dice.oneIn(2);
    if (dice.oneIn(4)) setup.device.facebookId = kSister;
    return setup;
}
