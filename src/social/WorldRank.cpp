/*
 * Fetches the four leaderboard lists, keeps them in DataWorldRank and moves the player's row as
 * progress is made. The update methods send requests through request(), which lets one through at
 * a time and spaces the tries for each page. readReply() recognises the page by the list that the
 * reply carries, fills it and sets the player's rank. After that, localRefresh() works out the
 * rank that is now deserved, and moveToTarget() puts a row already in the list there.
 */
#include "social/WorldRank.h"

#include <algorithm>

#include "base/json.h"
#include "base/settings.h"
#include "core/time/GrowingPause.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "gamedata/AppRecords.h"
#include "gamedata/PlayedLevel.h"
#include "net/ServerDataManager.h"
#include "social/Binding.h"
#include "social/SorbelFacebookManager.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"

namespace json = engine::json;

namespace {

constexpr int kFirstLevel = 30;
constexpr char kSeen[] = "KEY_SHOWED";
// Can't be mistaken for a rank, since ranks begin at 1.
constexpr int kUnknown = -1;
GrowingPause s_pauses[WorldRank::kPages]; // between requests for a page

// How each page is asked for and answered. A row is a list, with the score in its second place.
struct PageForm {
    const char* request;
    const char* listKey;
    const char* rankKey;
    bool byLevel; // the third place then holds the endless mode's count
    size_t name, head, passFrame;
};
// Indexed by page, so the order must be that of WorldRank::Page. A row of the first form reads
// name, level, endless count, head, pass frame. In the third form the name comes after the two
// numbers, at index 3.
constexpr PageForm kForms[WorldRank::kPages] = {
    {"global_rank_level", "level_rank", "self_rank_level", true, 0, 3, 4},
    {"global_rank_star", "star_rank", "self_rank_star", false, 0, 2, 3},
    {"friends_rank_level", "friends_rank_level", "self_rank_level", true, 3, 4, 5},
    {"friends_rank_star", "friends_rank_star", "self_rank_level", false, 2, 3, 4},
};

SorbelFacebookManager& facebook() {
    return *SorbelFacebookManager::getInstance();
}

void request(int page) {
    ServerDataManager& server = *ServerDataManager::getInstance();
    // The first test covers all pages together, the second only this one.
    if (server.existFixedTypeRequest(RequestNet_WorldRank) || !s_pauses[page].isOver()) return;
    Parameters parameters{{"request_type", kForms[page].request}};
    if (page >= WorldRank::FriendsLevel) parameters["friends_id"] = facebook().getFriendIDs();
    // The pause starts only when the request was really sent. After a refusal the page may be
    // tried again at once.
    if (server.requestNetData(RequestNet_WorldRank, &parameters) == ServerDataManager::Sent)
        s_pauses[page].begin();
}

RankCellInfo readRow(const PageForm& form, const json::Value& row) {
    return {.name = json::toText(json::element(row, form.name)),
            .head = json::toText(json::element(row, form.head)),
            .score = json::toInt(json::element(row, 1)),
            .scoreEx = form.byLevel ? json::toInt(json::element(row, 2)) : 0,
            .passFrame = json::toInt(json::element(row, form.passFrame)) != 0};
}

} // namespace

bool WorldRank::checkShowBtn() {
    return CDataSave::getInstance()->getCurrentMaxUnlockLevel() >= kFirstLevel;
}

bool WorldRank::checkPostLayer() {
    return g_ChallengeResult == ChallengeResult_Won && !engine::Settings::getBool(kSeen) && checkShowBtn();
}

void WorldRank::open() {
    DataWorldRank.shownRanks = DataWorldRank.selfRanks;
    engine::Settings::setBool(kSeen, true);
}

void WorldRank::loginFB() {
    if (!SorbelFacebookManager::isOffered()) return;
    G_LoginNotShare = true;
    facebook().requestLogin();
}

void WorldRank::shareFB() {
    if (SorbelFacebookManager::isOffered()) facebook().showShareDialog(ShareDialog_Energy);
}

bool WorldRank::isByLevel(int page) {
    return kForms[page].byLevel;
}

RankCellInfo WorldRank::ownRow(int page) {
    CDataSave& save = *CDataSave::getInstance();
    return {.name = save.getPlayerInfo().pet_name,
            .head = save.getPlayerInfo().head_url,
            .score = isByLevel(page) ? save.getCurrentMaxCompleteLevel() : save.getTotalStar(),
            .scoreEx = isByLevel(page) ? DataUnlimitModel.stageTrophy : DataUnlimitModel.stageStar,
            .passFrame = UserDataActivitySorbelPass::getInstance()->checkPrivilege()};
}

bool WorldRank::isAnswered(int page) {
    return DataWorldRank.selfRanks[page] != kUnknown;
}

void WorldRank::getRankData(int page) {
    // The friends' pages need Facebook's ids first, so they are left to tryUpdateFriendData().
    if (page >= FriendsLevel) return;
    // Earlier tries may have made the pause long, and the player's choice shouldn't wait for it.
    s_pauses[page] = {};
    request(page);
}

void WorldRank::tryUpdateWorldData(int page) {
    if (page < FriendsLevel && !isAnswered(page)) request(page);
}

WorldRank::Friends WorldRank::tryUpdateFriendData() {
    if (isBoundElsewhere()) return Friends::OtherService;
    if (!facebook().isLoggedInLately()) {
        for (const int page : {FriendsLevel, FriendsStars}) {
            // Both the rows and the ranks must go: an unknown rank makes the page be asked for
            // again after the next login, and readReply() fills only an empty list.
            DataWorldRank.rankLists[page].clear();
            DataWorldRank.selfRanks[page] = DataWorldRank.shownRanks[page] = kUnknown;
        }
        return Friends::NotConnected;
    }
    if (!facebook().isFriendsRequestSuccess()) return Friends::WaitingForIds;
    if (isAnswered(FriendsLevel) && isAnswered(FriendsStars)) return Friends::Ready;
    // Levels come first and stars follow once those are answered, since only one request may be
    // under way.
    const int page = isAnswered(FriendsLevel) ? FriendsStars : FriendsLevel;
    request(page);
    return page == FriendsLevel ? Friends::LoadingLevels : Friends::LoadingStars;
}

std::optional<int> WorldRank::pageOf(const rapidjson::Value& reply) {
    // No two forms share a list key, so the first match settles the page.
    for (int page = 0; page < kPages; ++page)
        if (json::member(reply, kForms[page].listKey).IsArray()) return page;
    return {};
}

bool WorldRank::readReply(const rapidjson::Value& reply) {
    const std::optional<int> page = pageOf(reply);
    // A second reply for the same page must not add its rows again, or undo moves already made in
    // the list.
    if (!page || !DataWorldRank.rankLists[*page].empty()) return false;
    s_pauses[*page] = {};
    const PageForm& form = kForms[*page];
    std::vector<RankCellInfo>& rows = DataWorldRank.rankLists[*page];
    for (const json::Value& row : json::member(reply, form.listKey).GetArray())
        rows.push_back(readRow(form, row));
    // With 100 rows this is 101, the place below the list. A reported rank of 37 stays 37, while 0
    // or 250 becomes 101. An empty list gives rank 1, which still counts as answered.
    const int below = static_cast<int>(rows.size()) + 1;
    const int rank = json::getInt(reply, form.rankKey);
    DataWorldRank.selfRanks[*page] = DataWorldRank.shownRanks[*page] =
        rank > 0 ? std::min(rank, below) : below;
    return true;
}

void WorldRank::localRefresh(int page) {
    std::vector<RankCellInfo>& rows = DataWorldRank.rankLists[page];
    // Rows come only with an answer, so past this line the rank is at least 1 and rows[rank - 1]
    // can't reach before the list.
    if (rows.empty()) return;
    const RankCellInfo own = ownRow(page);
    const int score = own.score, scoreEx = own.scoreEx;

    int& rank = DataWorldRank.selfRanks[page];
    const int length = static_cast<int>(rows.size());
    if (rank <= length) {
        rows[rank - 1].score = score;
        rows[rank - 1].scoreEx = scoreEx;
    }
    int target = rank;
    // Compares with the row above, which is at target - 2. From rank 5 with a score of 50, and 40,
    // 45, 50 and 60 going upwards from rank 4, this stops at rank 3.
    while (target > 1 && score > rows[target - 2].score)
        --target;
    // Decides ties by the second score: in that example a higher scoreEx lifts the player to rank
    // 2, and the 60 stops the climb. A full tie leaves the other row ahead.
    while (target > 1 && score >= rows[target - 2].score && scoreEx > rows[target - 2].scoreEx)
        --target;
    DataWorldRank.shownRanks[page] = target;

    // A row already in the list stays put until moveToTarget() is called, and a player still below
    // it has no row to place.
    if (rank <= length || target > length) return;
    // The player enters the list, and its last row leaves it.
    rows.pop_back();
    // The length stays the same: with 100 rows and target 98, the row goes in at index 97 and the
    // former 98th becomes the 99th.
    rows.insert(rows.begin() + target - 1, {facebook().getUserID(), "", score, scoreEx, own.passFrame});
    // Now equal to shownRanks, so moveToTarget() finds nothing left to do.
    rank = target;
}

void WorldRank::moveToTarget(int page) {
    std::vector<RankCellInfo>& rows = DataWorldRank.rankLists[page];
    int& rank = DataWorldRank.selfRanks[page];
    const int target = DataWorldRank.shownRanks[page];
    // Progress only ever lifts a row.
    if (target < 1 || target >= rank || rank > static_cast<int>(rows.size())) return;
    // Moves one row up and the rows it passes down by one. From rank 5 to 2, index 4 goes to index
    // 1, and indices 1 to 3 become 2 to 4.
    std::rotate(rows.begin() + target - 1, rows.begin() + rank - 1, rows.begin() + rank);
    rank = target;
}
