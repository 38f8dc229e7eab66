/*
 * Keeps the total of a collecting event, in which the pieces of a level count once it is won.
 * parseActivityData fills the shared record from the server's entry and merges it with the saved
 * row. For a level, resetWithLevel decides whether it counts, addCollect gathers its pieces and
 * reapPiece moves them into the total, which is saved and uploaded. Gifts are claimed in two
 * steps: claimGift remembers the index that was asked for, and requestClaimGift grants that gift
 * when the reply matches it.
 */
#include "events/collection/UserDataActivityCollectPiece.h"

#include <algorithm>
#include <utility>

#include "core/Constants.h"
#include "events/EventJson.h"
#include "events/EventRequest.h"
#include "events/EventRow.h"
#include "events/EventTime.h"
#include "gamedata/ConfigRecords.h"
#include "gamedata/PlayedLevel.h"
#include "net/GoodsDoubt.h"
#include "net/ServerReply.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "storage/AwardKinds.h"
#include "storage/AwardSources.h"
#include "storage/DataSave.h"
#include "storage/Transaction.h"

StrDataActivityCollectPiece DataActivityCollectPiece;

namespace {

constexpr EventRow kRow("activity_eleven_info");
constexpr int kNoPopupInLastSeconds = 60;

StrDataActivityCollectPiece& collection = DataActivityCollectPiece;

bool isOpenLongerThan(int seconds) {
    // The comparison is strict: with exactly 60 seconds left, checkPopupLayer already says no.
    return secondsLeft(collection.countdownId) > seconds &&
           CDataSave::getInstance()->getCurrentMaxUnlockLevel() >= collection.limitStageLevel;
}

bool isBelowFinalTarget() {
    // The last target is taken as the highest one, so the list must be in rising order. The check
    // for an empty list guards back(), and reapPiece relies on it as well.
    return !collection.giftTargets.empty() && collection.collectCount < collection.giftTargets.back();
}

bool isGift(int index) {
    // claimingIndex starts at -1, and a new list can be shorter than the one an index came from,
    // so both ends are checked.
    return index >= 0 && index < int(collection.giftTargets.size());
}

void storeRow() {
    // Claimed gifts are not part of the row; parseActivityData takes them from had_claim.
    kRow.write({{"cycling", collection.cycling}, {"collect_count", collection.collectCount}});
}

} // namespace

void UserDataActivityCollectPiece::parseActivityData(const rapidjson::Value& entry) {
    // The lists are filled by appending, so without this a second entry would add its gifts behind
    // the old ones.
    collection.giftTargets.clear();
    collection.giftAwards.clear();
    collection.claimedGifts.clear();
    readField(entry, "limit_stage_level", collection.limitStageLevel);
    readField(entry, "cycling", collection.cycling);
    readField(entry, "collect_count", collection.collectCount);
    for (const rapidjson::Value& gift : elementsOf(entry, "award_info")) {
        int target = 0;
        std::string award;
        // Claims name a gift by its place, so the list ends before one that can't be read.
        if (!readField(gift, "count", target) || !readField(gift, "award", award)) break;
        collection.giftTargets.push_back(target);
        collection.giftAwards.push_back(award);
    }
    readField(entry, "had_claim", collection.claimedGifts);
    loadActivityData();
}

void UserDataActivityCollectPiece::loadActivityData() {
    const auto row = kRow.read({"cycling", "collect_count"});
    if (row.failed) return collection.reset();
    if (!row.found) return storeRow();
    // The higher count of the same cycle wins. If the server has 40 and the row 55, the total
    // becomes 55 and is uploaded; with 30 in the row the 40 stays. A row of another cycle says
    // nothing about this one.
    if (!row.isOfCycle(collection.cycling) || row.num(1) <= collection.collectCount) return;
    collection.collectCount = row.num(1);
    recordDataInDB();
}

void UserDataActivityCollectPiece::recordDataInDB() {
    storeRow();
    uploadCollectCount();
}

void UserDataActivityCollectPiece::uploadCollectCount() {
    // The parameters are read from the record when the callback runs, not when it is handed over.
    uploadEventData(RequestNet_ActCollectPiece_UploadCollect, [] {
        return EventParameters{{"request_type", "uploadCollectCount"},
                               {"cycling", collection.cycling},
                               {"collectCount", collection.collectCount}};
    });
}

bool UserDataActivityCollectPiece::checkPopupLayer() const {
    return isOpenLongerThan(kNoPopupInLastSeconds);
}

void UserDataActivityCollectPiece::resetWithLevel(int level) {
    const bool isNew =
        Play_StageType == StageType_Normal && CDataSave::getInstance()->getStageStar(level) == 0;
    // The decision is made once, at the start of the level. Later calls rely on it, so a level
    // that begins before the end of the event keeps collecting.
    m_collectEnabled =
        (isNew || Play_StageType == StageType_Unlimit) && isOpenLongerThan(0) && isBelowFinalTarget();
    m_levelCollectCount = 0;
}

bool UserDataActivityCollectPiece::checkCollectEnabel(bool withCount) const {
    return m_collectEnabled && (!withCount || m_levelCollectCount > 0);
}

void UserDataActivityCollectPiece::addCollect(int n) {
    if (m_collectEnabled) m_levelCollectCount += n;
}

void UserDataActivityCollectPiece::reapPiece() {
    if (!checkCollectEnabel(true) || !isBelowFinalTarget()) return; // the account may have changed
    // The total and the level's count are registered before they change, so that an undone
    // transaction can put both back together.
    Transaction::restoreIfUndone(collection);
    Transaction::restoreIfUndone(m_levelCollectCount);
    // The exchange empties the level's count, so a second call adds just what came in after the
    // first. The sum is a double so that it can't overflow an int. With a total of 95, 8 new
    // pieces and a last target of 100, the 103 is cut to 100.
    const double count = double(collection.collectCount) + std::exchange(m_levelCollectCount, 0);
    collection.collectCount = std::min(collection.giftTargets.back(), wholeAmount(count));
    recordDataInDB();
}

bool UserDataActivityCollectPiece::claimGift(int index) {
    // isGift has to stand first: it keeps giftTargets[index] from being evaluated for an index
    // outside the list.
    const bool sent = isGift(index) && sendEventRequest(RequestNet_ActCollectPiece_ClaimGift,
                                                        {{"request_type", "claimGift"},
                                                         {"cycling", collection.cycling},
                                                         {"collectCount", collection.collectCount},
                                                         {"claimTarget", collection.giftTargets[index]}});
    // A request that didn't go out leaves the index of the earlier one in place, whose reply may
    // still be due.
    if (sent) collection.claimingIndex = index;
    return sent;
}

void UserDataActivityCollectPiece::requestClaimGift(const RequestProperty*, const MessageHttp* message) {
    const ServerReply reply(message);
    const int index = collection.claimingIndex;
    std::string award;
    // The gift is known here by the index that claimGift stored. Comparing the award shows whether
    // the list has changed since the request, in which case the same index may mean another gift.
    const bool due = reply.saysOrOmits(0) && isGift(index) && readField(reply.root(), "award", award) &&
                     award == collection.giftAwards[index];
    const bool granted = due && CDataSave::getInstance()->claimOnce(
                                    award, false, AwardFrom_CollectPieceClaim, collection, [&] {
                                        collection.claimedGifts.push_back(index);
                                        recordDataInDB();
                                    });
    if (granted)
        GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ActCollectPiece, {index});
    else if (reply.saysOrOmits(0)) // the gift of another list
        GoodsDoubt::getInstance()->raise();
    reply.post(Msg_GetActCollectPiece, granted);
}

bool UserDataActivityCollectPiece::checkClaimed(int index) const {
    return std::ranges::count(collection.claimedGifts, index) > 0;
}
