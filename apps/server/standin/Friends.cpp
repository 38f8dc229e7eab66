/*
 * Answers where others stand: friends on the map, friends on one level, and the rankings. Accounts
 * and made-up players are first brought into one shape, Player, then filtered or sorted alike and
 * written as rows. `friends` turns the ids sent by the game into players, taking the account bound
 * to an id where there is one and inventing somebody otherwise; `world` joins the accounts with a
 * made-up crowd. Nothing is stored here, so the lists are built anew for a request.
 */
#include <algorithm>

#include "standin/Rivals.h"
#include "standin/Server.h"
#include "standin/Sides.h"

namespace standin {

namespace {

constexpr int kListed = 100;  // rows of a world ranking
constexpr int kStarsEach = 2; // of a made-up player's levels

// Somebody on a map or in a ranking: an account, or a made-up player.
struct Player {
    // Empty for an account without a binding and for the made-up players of the world.
    std::string socialId;
    Rival looks;
    int won = 0; // levels
    int stars = 0;
    int trophies = 0; // of the endless mode
    // Empty for a made-up player, which is how scoreOn tells the two apart.
    std::string account;
};

// The level of an account is the highest unlocked, so one fewer is won: level 8 means 7.
Player playerOf(const Account& account) {
    return {account.read("account")["social_id"].text(),
            {account.id(), account.name(), account.head(), account.privileged()},
            account.level() - 1,
            account.stars(),
            account.read("progress")["unlimit_stage_trophy"].number(),
            account.id()};
}

// The rival's score serves as the levels won. With 10 won the stars are 20 plus a draw; trophies
// stay 0 and the account empty.
Player madeUp(const Rival& rival, std::string socialId = "") {
    return {std::move(socialId), rival, rival.score,
            rival.score * kStarsEach + draw(rival.name, rival.score)};
}

// How far the others have come: friends on the map and on a level, and the rankings. A friend without an
// account is made up, and so is the world.
class Friends final : public Side {
public:
    explicit Friends(Server& server)
        : Side(server) {
        on(Kind::FriendsLevels, &Friends::levels);
        on(Kind::FriendsScores, &Friends::scores);
        on(Kind::WorldRank, &Friends::ranking);
    }

private:
    const Json& offer() { return m_server.offer("world"); }

    std::vector<Player> accounts() {
        std::vector<Player> players;
        for (const std::string& id : m_server.books().owners())
            players.push_back(playerOf(m_server.account(id)));
        return players;
    }

    std::vector<Player> friends(const Json& ids) {
        const std::vector<Player> real = accounts();
        std::vector<Player> players;
        for (const Json& entry : ids) {
            const std::string id = entry.text();
            // Empty ids are skipped, as they would match accounts without a binding; repeated ids
            // give one player.
            if (id.empty() || std::ranges::find(players, id, &Player::socialId) != players.end()) continue;
            const auto known = std::ranges::find(real, id, &Player::socialId);
            Rival stranger = rivals(id, 1, 1).front();
            stranger.score = 1 + draw(id, offer()["best_friend_level"].number());
            players.push_back(known != real.end() ? *known : madeUp(stranger, id));
        }
        return players;
    }

    static Json friendRow(const Player& player, int value) {
        return Json::list(
            {player.socialId, value, player.looks.name, player.looks.head, int(player.looks.vip)});
    }

    Json levels(Call& call) {
        Json rows = Json::list();
        // One more than the levels won, so an account gets back its unlocked level.
        for (const Player& player : friends(call.json("data")["friends"]))
            rows.push(friendRow(player, player.won + 1));
        return {{"friendsLevelInfo", rows}};
    }

    Json scores(Call& call) {
        const int level = call.number("level");
        Json rows = Json::list();
        for (const Player& player : friends(call.json("data")["friends"]))
            if (player.won >= level) rows.push(friendRow(player, scoreOn(level, player)));
        return {{"level", level}, {"friendsPoint", rows}};
    }

    int scoreOn(int level, const Player& player) {
        constexpr int kLeast = 3000, kStep = 20, kSteps = 1500;
        // A draw of 100 gives 3000 + 20 * 100 = 5000. The level joins the id in the draw, so that
        // one player can score differently from level to level.
        if (player.account.empty())
            return kLeast + kStep * draw(player.socialId + std::to_string(level), kSteps);
        const Account account = m_server.account(player.account);
        // Rows hold the level first and its score second; a level without a row scores 0.
        for (const Json& row : account.read("levels"))
            if (row.at(0).number() == level) return row.at(1).number();
        return 0;
    }

    std::vector<Player> world() {
        std::vector<Player> players = accounts();
        for (const Rival& rival :
             rivals("world", offer()["players"].number(), offer()["best_level"].number()))
            players.push_back(madeUp(rival));
        return players;
    }

    static Json rankRow(const Player& player, bool ofFriends, bool byStars) {
        // World rows start with the name, friend rows with the id and carry the name later. Rows
        // by levels have the trophies after the value, rows by stars don't.
        Json row = Json::list(
            {ofFriends ? player.socialId : player.looks.name, byStars ? player.stars : player.won});
        if (!byStars) row.push(player.trophies);
        if (ofFriends) row.push(player.looks.name);
        row.push(player.looks.head);
        row.push(int(player.looks.vip));
        return row;
    }

    Json ranking(Call& call) {
        const std::string type = call.text("request_type");
        const bool ofFriends = type.starts_with("friends_rank_"), byStars = type.ends_with("_star");
        if (!ofFriends && !type.starts_with("global_rank_")) return status(1);

        std::vector<Player> players = ofFriends ? friends(call.json("friends_id")) : world();
        // The asker may be in the list already; taken out first, he can't appear twice.
        std::erase_if(players, [&call](const Player& player) { return player.account == call.account.id(); });
        players.insert(players.begin(), playerOf(call.account)); // who asks wins a tie
        // Descending, and stable, so that equal players keep their order and the asker stays ahead
        // of them.
        std::ranges::stable_sort(players, std::greater(), byStars ? &Player::stars : &Player::won);
        // Counted from 1 over the whole list, before it is cut: whoever stands at 120 hears 120,
        // though the rows end at 100.
        const auto rank =
            std::ranges::find(players, call.account.id(), &Player::account) - players.begin() + 1;

        Json rows = Json::list();
        for (const Player& player : players)
            if (rows.size() < kListed) rows.push(rankRow(player, ofFriends, byStars));
        // Among friends the game looks for its rank under the name for levels, whatever it asked for.
        const char* ownRank = byStars && !ofFriends ? "self_rank_star" : "self_rank_level";
        // Friends' rows come back under the request type itself, the world's under a fixed name.
        return {{"status", 0},
                {ofFriends ? type
                 : byStars ? "star_rank"
                           : "level_rank",
                 rows},
                {ownRank, rank}};
    }
};

} // namespace

void addFriends(Server& server) {
    server.add<Friends>();
}

} // namespace standin
