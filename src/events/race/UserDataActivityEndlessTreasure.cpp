/*
 * Keeps the endless treasure's record and carries out its claims. The event's entry fills one
 * global record, and the checks, the claim and the receipt text all read from it. tryClaim either
 * sends a request for the box or starts a purchase, and does not itself move the player's
 * position. The position comes back with the reply, through requestNet_ClaimAward or
 * requestNet_Purchase, and success or failure is then posted as a message, so no screen is called
 * from here.
 */
#include "events/race/UserDataActivityEndlessTreasure.h"

#include <algorithm>

#include "base/files.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "events/EventEntry.h"
#include "events/EventRequest.h"
#include "events/PurchaseNote.h"
#include "gamedata/DataGame.h"
#include "net/GoodsDoubt.h"
#include "net/ServerReply.h"
#include "storage/AwardSources.h"
#include "storage/DataSave.h"
#include "store/IapManager.h"

StrDataEndlessTreasure DataEndlessTreasure;

namespace {

using StrTreasure = StrDataEndlessTreasure::StrTreasure;

constexpr OnceMark kOpenedInCycle("UserDataActivityEndlessTreasure_Cycling");
constexpr OnceMark kOpenedOnDay("UserDataActivityEndlessTreasure_DayIndex");

StrDataEndlessTreasure& chain = DataEndlessTreasure;

} // namespace

void UserDataActivityEndlessTreasure::parseActivityData(const rapidjson::Value& entry) {
    if (!beginEvent(chain, entry)) return;
    readField(entry, "cycling", chain.cycling);
    readField(entry, "limit_level", chain.limit_level);
    readField(entry, "cur_index", chain.cur_index);
    parseTreasureList(entry);
}

void UserDataActivityEndlessTreasure::loadTestData() {
    constexpr char kFile[] = "activity_endless_treasure.json";
    engine::json::Document entry;
    if (!engine::json::parse(engine::Files::readText(kFile), entry, kFile)) return;
    // Cleared only after the file has parsed, so a file that can't be parsed leaves the boxes as
    // they were.
    chain.treasure_list.clear();
    parseTreasureList(entry);
}

// Appends and clears nothing, so the list must be empty before the call, or older boxes end up
// sorted in among the new ones.
void UserDataActivityEndlessTreasure::parseTreasureList(const rapidjson::Value& entry) {
    for (const rapidjson::Value& element : elementsOf(entry, "treasure_list")) {
        // The reference holds until treasure_list grows again, which is not before the next
        // element; the inner loop grows only the box's own award list.
        StrTreasure& treasure = chain.treasure_list.emplace_back();
        readField(element, "index", treasure.index);
        readField(element, "iap_type", treasure.iap_type);
        readField(element, "iap_id", treasure.iap_id);
        for (const rapidjson::Value& content : elementsOf(element, "award_list")) {
            StrAwardBox& box = treasure.award_list.emplace_back();
            readField(content, "box_type", box.boxType);
            readField(content, "box_id", box.boxId);
            readField(content, "award", box.award);
        }
    }
    // From here on a box is addressed by its position, not by its `index`: boxes numbered 3, 1, 2
    // come to lie at positions 2, 0, 1. Equal numbers keep the order of the entry.
    std::ranges::stable_sort(chain.treasure_list, {}, &StrTreasure::index);
}

bool UserDataActivityEndlessTreasure::checkShowIcon() const {
    return secondsLeft(chain.countdown) > 0 &&
           CDataSave::getInstance()->getCurrentMaxUnlockLevel() >= chain.limit_level;
}

bool UserDataActivityEndlessTreasure::checkTipInfo() const {
    // When cur_index reaches the size of the list, getTreasure gives null and the tip ends.
    return getTreasure(chain.cur_index) && kOpenedOnDay.isDueToday();
}

bool UserDataActivityEndlessTreasure::checkPostLayer() const {
    return checkShowIcon() && kOpenedInCycle.isDue(chain.cycling);
}

void UserDataActivityEndlessTreasure::recordPostLayer() {
    kOpenedInCycle.record(chain.cycling);
    kOpenedOnDay.recordToday();
}

// The pointer leads into treasure_list, so it must not be kept across a new parse.
const StrTreasure* UserDataActivityEndlessTreasure::getTreasure(int position) const {
    return position >= 0 && position < std::ssize(chain.treasure_list) ? &chain.treasure_list[position]
                                                                       : nullptr;
}

// Joins the awards of all the box's entries with a plus, "a" and "b" to "a+b"; a position without
// a box gives an empty string.
std::string UserDataActivityEndlessTreasure::getTreasureAward(int position) const {
    std::string award;
    if (const StrTreasure* treasure = getTreasure(position))
        for (const StrAwardBox& box : treasure->award_list)
            award += (award.empty() ? "" : "+") + box.award;
    return award;
}

std::string UserDataActivityEndlessTreasure::getIapInfo() const {
    const StrTreasure* next = getTreasure(chain.cur_index);
    if (!next || next->iap_type == 0 || !checkShowIcon()) return "";
    // Counts the box as opened already: with cur_index 4 the parameter says 5, the same number
    // that a claim of that box sends.
    return "&endless_treasure_cycling=" + std::to_string(chain.cycling) +
           "&endless_treasure_index=" + std::to_string(chain.cur_index + 1);
}

int UserDataActivityEndlessTreasure::tryClaim(int position) {
    const StrTreasure* treasure = getTreasure(position);
    if (!treasure) return NoSuchTreasure;
    if (treasure->iap_type == 0 || s_skipPurchase) {
        // For the box at position 4 the request carries 5. requestNet_ClaimAward accepts only its
        // own cur_index plus one, so the two agree when the box claimed is the next one.
        const bool sent =
            sendEventRequest(RequestNet_EndlessTreasureClaim, {{"request_type", "update_data"},
                                                               {"cycling", chain.cycling},
                                                               {"cur_index", position + 1},
                                                               {"awards", getTreasureAward(position)}});
        return sent ? Sent : NotSent;
    }
    const IapConfigData* product =
        CDataGame::getInstance()->getFixedTypeIDIapData(treasure->iap_type, treasure->iap_id);
    if (!product) return NoSuchTreasure;
    const int type = product->type;
    // getIapInfo describes the box at cur_index, so the note fits the purchase when `position` is
    // that box. It is made before the purchase starts.
    notePurchase(product->identifier, getIapInfo());
    IapManager::getInstance()->purchase(product->identifier);
    return type;
}

void UserDataActivityEndlessTreasure::requestNet_ClaimAward(const RequestProperty*,
                                                            const MessageHttp* message) {
    const ServerReply reply(message);
    if (!reply.saysOrOmits(0)) return claimFaild();

    const std::string awards = reply.text("awards").value_or("");
    // The award is booked before the position is checked, so the failure path below can be reached
    // with goods already given.
    const bool granted = CDataSave::getInstance()->playerGetAward(awards, false, AwardFrom_EndlessTreasure);
    // Taken before readField overwrites cur_index, and in 64 bits so that adding one can't
    // overflow.
    const int64_t expected = int64_t(chain.cur_index) + 1;
    if (readField(reply.root(), "cur_index", chain.cur_index) && chain.cur_index == expected && granted)
        return claimSuccess();
    GoodsDoubt::getInstance()->raise();
    claimFaild();
}

// The goods have come with the reply itself.
void UserDataActivityEndlessTreasure::requestNet_Purchase(const rapidjson::Value& result) {
    // Has to run before cur_index is read, or what it puts back could replace the position from
    // the reply.
    Transaction::restoreIfUndone(chain);
    int status = 0;
    // A null status counts as 0, while one that is there but can't be read ends the method without
    // a message.
    if (!engine::json::member(result, "status").IsNull() && !readField(result, "status", status)) return;
    if (status == 0 && readField(result, "cur_index", chain.cur_index)) claimSuccess();
}

void UserDataActivityEndlessTreasure::claimSuccess() {
    dk::MessageCenter::getInstance()->postMessage(Msg_EndlessTreasure_ClaimSuccess);
}

void UserDataActivityEndlessTreasure::claimFaild() {
    dk::MessageCenter::getInstance()->postMessage(Msg_EndlessTreasure_ClaimFail);
}
