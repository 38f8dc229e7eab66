#include "events/collection/UserDataActivitySorbelCup.h"

#include <algorithm>
#include <climits>

#include "base/misfits.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "events/EventJson.h"
#include "events/EventRequest.h"
#include "events/EventRow.h"
#include "events/EventTime.h"
#include "gamedata/ActivityManager.h"
#include "net/GoodsDoubt.h"
#include "net/ServerReply.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "storage/AwardKinds.h"
#include "storage/AwardSources.h"
#include "storage/DataSave.h"
#include "storage/Transaction.h"

StrDataSorbelCup DataSorbelCup;

namespace {

namespace json = engine::json;

constexpr EventRow kRow("activity_sorbelcup");
constexpr OnceMark kGreeting("UserDataActivitySorbelCup_DayIndex");

StrDataSorbelCup& cup = DataSorbelCup;

int newestLevel() {
    return CDataSave::getInstance()->getCurrentMaxUnlockLevel();
}

// A win or a reply can come after the record was emptied. Its zeros must not reach the row.
bool hasCycle() {
    return cup.countdown_id != 0;
}

int cycleToSettle() {
    return cup.has_pre_user_data ? cup.pre_cycling : cup.cycling;
}

void readPreviousResult(const rapidjson::Value& result) {
    if (!result.IsObject()) return;
    readField(result, "cycling", cup.pre_cycling);
    if (int seconds = 0; readField(result, "resulting_left_time", seconds))
        startEventCountdown(cup.pre_countdown_id, seconds);
    readField(result, "self_rank", cup.self_rank);
    cup.has_pre_user_data = true;
}

// Rivals win levels too.
void followRivals(const rapidjson::Value& entry) {
    int cycling = 0;
    if (cup.score > 0 && !cup.has_pre_user_data && readField(entry, "cycling", cycling) &&
        cycling == cup.cycling)
        readField(entry, "self_rank", cup.self_rank);
}

// A row's place is its rank, so one that can't be read stays, empty.
bool readRanking(const rapidjson::Value& reply) {
    if (!json::member(reply, "rank_info").IsArray()) return false;
    cup.rank_info.clear();
    for (const rapidjson::Value& row : elementsOf(reply, "rank_info"))
        cup.rank_info.push_back({.name = json::toText(json::element(row, 1)),
                                 .head = json::toText(json::element(row, 2)),
                                 .score = json::toInt(json::element(row, 0)),
                                 .passFrame = json::toBool(json::element(row, 3))});
    readField(reply, "self_rank", cup.self_rank);
    return true;
}

} // namespace

void UserDataActivitySorbelCup::parseActivityData(const rapidjson::Value& entry) {
    if (!GoodsDoubt::getInstance()->wantsEntry(cup)) return followRivals(entry);
    const int cycle = cup.cycling, shown = cup.previous_score;
    cup.reset();
    cup.valid = 1;
    readField(entry, "cycling", cup.cycling);
    const json::Misfits misfits;
    readField(entry, "limit_level", cup.limit_level);
    const bool garbled = misfits.any();
    readField(entry, "limit_time_before_end", cup.limit_time_before_end);
    readField(entry, "time_for_resulting", cup.time_for_resulting);
    cup.time_for_resulting = std::max(0, cup.time_for_resulting);
    if (int seconds = 0; readField(entry, "left_time", seconds))
        startEventCountdown(cup.countdown_id, wholeAmount(double(seconds) + cup.time_for_resulting));
    readField(entry, "self_rank", cup.self_rank);
    readField(entry, "score", cup.score);
    readField(entry, "entry_awards", cup.entry_awards);
    for (const rapidjson::Value& box : elementsOf(entry, "rank_awards"))
        cup.rank_awards.push_back(
            StrAwardBox::withLook(json::getText(box, "box_type"), json::getText(box, "awards")));
    readPreviousResult(json::member(entry, "pre_user_data"));
    compareLocalData();
    if (garbled && cup.score == 0 && !cup.has_pre_user_data) cup.limit_level = INT_MAX; // nobody joins by it
    cup.previous_score = cup.cycling == cycle ? std::min(shown, cup.score) : cup.score;
}

// Within a cycle the higher score holds, and the other side is told.
void UserDataActivitySorbelCup::compareLocalData() {
    const auto row = kRow.read({"cycling", "cup", "entry_award"});
    if (row.failed) return cup.reset();
    if (!row.isOfCycle(cup.cycling)) return recordLocalData();

    cup.entry_award = row.num(2) != 0;
    if (row.num(1) < cup.score) {
        recordLocalData();
    } else if (row.num(1) > cup.score) {
        cup.score = row.num(1);
        uploadData();
    }
}

void UserDataActivitySorbelCup::recordLocalData() {
    if (hasCycle())
        kRow.write({{"cycling", cup.cycling}, {"cup", cup.score}, {"entry_award", cup.entry_award}});
}

bool UserDataActivitySorbelCup::checkDataUpdateNow() {
    if (cup.settled) return true;
    if (!cup.valid || secondsToPlay() > 0) return false;
    const CupStatus status = getStatus();
    return status == CupStatus_Closed || status == CupStatus_Refused;
}

int UserDataActivitySorbelCup::secondsToPlay() const {
    return secondsLeft(cup.countdown_id) - cup.time_for_resulting;
}

void UserDataActivitySorbelCup::clearCycleData() {
    cup.reset();
    cup.valid = 1;
    dk::MessageCenter::getInstance()->postMessage(Msg_SorbelCup_ResetData);
}

CupStatus UserDataActivitySorbelCup::getStatus() const {
    if (newestLevel() <= cup.limit_level || cup.settled) return CupStatus_Closed;
    if (cup.has_pre_user_data)
        return secondsLeft(cup.pre_countdown_id) > 0 ? CupStatus_PreviousResulting
                                                     : CupStatus_PreviousAwardDue;
    if (cup.join_failed) return CupStatus_Refused;

    const int64_t left = secondsLeft(cup.countdown_id);
    const int64_t leftToPlay = left - cup.time_for_resulting;
    if (cup.score == 0) return leftToPlay > cup.limit_time_before_end ? CupStatus_CanJoin : CupStatus_Closed;
    if (leftToPlay > 0) return CupStatus_Running;
    return left > 0 ? CupStatus_Resulting : CupStatus_AwardDue;
}

bool UserDataActivitySorbelCup::checkPostGreetLayer() const {
    return getStatus() == CupStatus_CanJoin && kGreeting.isDueToday();
}

void UserDataActivitySorbelCup::recordShowGreetLayer() {
    kGreeting.recordToday();
}

bool UserDataActivitySorbelCup::checkPostGreetAwardLayer() const {
    return cup.entry_award && !cup.entry_awards.empty();
}

bool UserDataActivitySorbelCup::claimEntryAward() {
    const bool granted = checkPostGreetAwardLayer() &&
                         CDataSave::getInstance()->claimOnce(cup.entry_awards, true, AwardFrom_SorbelCup, cup,
                                                             [this] { recordGetEntryAward(); });
    if (granted) GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ComSorbelCupEntry);
    return granted;
}

void UserDataActivitySorbelCup::recordGetEntryAward() {
    cup.entry_award = false;
    kRow.write({{"entry_award", false}});
}

bool UserDataActivitySorbelCup::checkPostRankAwardLayer() const {
    const CupStatus status = getStatus();
    return (status == CupStatus_AwardDue || status == CupStatus_PreviousAwardDue) &&
           ServerDataManager::getInstance()->checkConnectServerEnable();
}

int UserDataActivitySorbelCup::checkChallengeScore(StageTypeEnum type, int level) const {
    const CupStatus status = getStatus();
    if (status != CupStatus_CanJoin && status != CupStatus_Running) return 0;
    return ActivityManager::getInstance()->checkCollectCount(type, level);
}

int UserDataActivitySorbelCup::tryChallenge(StageTypeEnum type, int level) {
    return m_pendingPoints = checkChallengeScore(type, level);
}

void UserDataActivitySorbelCup::challengeSuccess() {
    if (m_pendingPoints <= 0 || !hasCycle()) return;
    Transaction::restoreIfUndone(cup);
    if (cup.score == 0) cup.entry_award = true; // with the first points the player joins
    cup.previous_score = cup.score;
    cup.score = wholeAmount(double(cup.score) + m_pendingPoints);
    recordLocalData();
    uploadData();
}

void UserDataActivitySorbelCup::checkChallengeInfo(int& points, bool& doubled) const {
    points = m_pendingPoints;
    doubled = false;
}

void UserDataActivitySorbelCup::uploadData() {
    uploadEventData(RequestNet_SorbelCup_UploadData, [] {
        return EventParameters{
            {"client_cycling", cup.cycling}, {"cur_level", newestLevel()}, {"score", cup.score}};
    });
}

void UserDataActivitySorbelCup::getRankInfo() {
    sendEventRequest(RequestNet_SorbelCup_GetRank, {{"client_cycling", cycleToSettle()},
                                                    {"cur_level", newestLevel()},
                                                    {"score", cup.has_pre_user_data ? 0 : cup.score}});
}

bool UserDataActivitySorbelCup::getRankAward(bool withRankInfo) {
    return sendEventRequest(withRankInfo ? RequestNet_SorbelCup_GetAwardWithRankInfo
                                         : RequestNet_SorbelCup_GetAward,
                            {{"client_cycling", cycleToSettle()}});
}

void UserDataActivitySorbelCup::requestNet_UploadData(const RequestProperty*, const MessageHttp* message) {
    enum { Taken, OtherCycle, TooLate, ScoreRefused, PlayerRefused };
    const ServerReply reply(message);
    if (!hasCycle()) return;
    switch (reply.result(0).value_or(-1)) {
    case Taken:
        readField(reply.root(), "self_rank", cup.self_rank);
        break;
    case OtherCycle:
        clearCycleData();
        break;
    case TooLate:
    case ScoreRefused: // the server's score holds; when it names none, the one before the last win
        readField(reply.root(), "score", cup.previous_score);
        cup.score = cup.previous_score;
        recordLocalData();
        break;
    case PlayerRefused:
        joinFaild();
        break;
    }
}

void UserDataActivitySorbelCup::joinFaild() {
    cup.entry_award = false;
    cup.score = cup.previous_score = cup.self_rank = 0;
    cup.join_failed = true;
    recordLocalData();
    dk::MessageCenter::getInstance()->postMessage(Msg_SorbelCup_JoinFaild);
}

void UserDataActivitySorbelCup::requestNet_GetRank(const RequestProperty*, const MessageHttp* message) {
    constexpr std::optional<int> kCycleIsGone[] = {1, 2, 4, 5};
    const ServerReply reply(message);
    if (reply.saysOrOmits(0) && readRanking(reply.root()))
        dk::MessageCenter::getInstance()->postMessage(Msg_SorbelCup_GetRank);
    else if (std::ranges::count(kCycleIsGone, reply.result()) > 0)
        clearCycleData();
}

// The screen may have been closed meanwhile. One that is open keeps what it shows.
void UserDataActivitySorbelCup::requestNet_ClaimAward(const RequestProperty*, const MessageHttp* message) {
    constexpr std::optional<int> kNothingToClaim[] = {1, 2, 3, 4};
    const ServerReply reply(message);
    cup.settled = reply.saysOrOmits(0) || std::ranges::count(kNothingToClaim, reply.result()) > 0;
    if (!reply.saysOrOmits(0)) return reply.post(Msg_SorbelCup_GetAward, false);

    readRanking(reply.root());
    std::string award;
    readField(reply.root(), "award_content", award);
    const bool stored =
        award.empty() || CDataSave::getInstance()->playerGetAward(award, false, AwardFrom_SorbelCup);
    if (stored && !award.empty()) GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ComSorbelCupRank);
    reply.post(Msg_SorbelCup_GetAward, stored);
}
