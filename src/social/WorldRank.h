#pragma once

#include <optional>

#include <rapidjson/fwd.h>

struct RankCellInfo;

// What the leaderboard knows, without its popup. Its four lists lie in DataWorldRank: each is fetched once a
// day, and the player's own progress since then is worked in here. selfRanks says where the player's row
// stands in a list (its length + 1: below it, without a row), shownRanks where that row is to move.
class WorldRank {
public:
    enum Page : int { WorldLevel, WorldStars, FriendsLevel, FriendsStars };
    static constexpr int kPages = 4;

    // What the two pages of friends can show.
    enum class Friends {
        OtherService,  // the account is bound to Apple or WeChat
        NotConnected,  // no Facebook session
        WaitingForIds, // Facebook has not named them yet
        LoadingLevels,
        LoadingStars, // the page of levels is there
        Ready,
    };

    static bool checkShowBtn();
    static bool checkPostLayer(); // the board has never been seen, and a level was just won

    static void open(); // the popup is built: no row is on its way
    static void loginFB();
    static void shareFB();

    static bool isByLevel(int page);      // else by stars
    static RankCellInfo ownRow(int page); // the player, as this device knows

    static bool isAnswered(int page);  // perhaps with no rows
    static void getRankData(int page); // the player has chosen this page of the world: asks for it at once
    // In every frame; while lists don't come, they ask less and less often.
    static void tryUpdateWorldData(int page);
    static Friends tryUpdateFriendData(); // asks for the pages of friends, or drops them

    // Fills the list that a good reply carries; false when it has none, or that list has rows already.
    static bool readReply(const rapidjson::Value& reply);
    static std::optional<int> pageOf(const rapidjson::Value& reply);

    static void localRefresh(int page); // finds the rank that the player's progress deserves
    static void moveToTarget(int page); // and puts the row there
};
