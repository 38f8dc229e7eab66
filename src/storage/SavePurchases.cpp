/*
 * Keeps the orders that still wait to be settled, in m_iapRecords and in the table iaprecord, and
 * beside them the purchase counts by product and the sum spent. addOneIapRecord takes an order in,
 * getOneIapRecord hands one out per call, and deleteFixedIapRecord removes it. s_unwritten tells
 * which orders live in memory alone; it and the list follow the table only after a commit.
 */
#include "storage/DataSave.h"

#include <algorithm>
#include <cstdio>
#include <set>

#include "base/json.h"
#include "base/settings.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "core/time/ServerClock.h"
#include "events/PurchaseNote.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "events/race/UserDataActivityEndlessTreasure.h"
#include "gamedata/DataGame.h"
#include "storage/AwardKinds.h"
#include "storage/LoadList.h"
#include "storage/PlayerInfo.h"
#include "storage/Transaction.h"

using engine::Settings;
namespace json = engine::json;

namespace {

constexpr char kAdsOfferShown[] = "lastIapRemoveAD"; // second, as a double
constexpr int kGoldProducts = 1;                     // type in the catalogue
constexpr int kManyPurchases = 4;

std::set<std::string> s_unwritten; // orders that the file has refused so far

} // namespace

// May be called again for the same order: one that is already in the file is left alone, one that
// isn't gets the new data and another try at the insert, and keeps its count of tries.
void CDataSave::addOneIapRecord(const std::string& orderid, const std::string& identifier,
                                const std::string& receipt, std::string extradata) {
    auto record = std::ranges::find(m_iapRecords, orderid, &IapRecordData::orderid);
    if (record == m_iapRecords.end()) {
        // Lets the older orders compete with the new one on equal terms. Otherwise one with 7
        // tries would wait until the fresh one had been handed out 7 times.
        for (IapRecordData& other : m_iapRecords)
            other.tries = 0;
        record = m_iapRecords.insert(record, {.orderid = orderid});
        // Counts as refused until the row is committed, so a failed insert leaves it marked for
        // the next call.
        s_unwritten.insert(orderid);
    }
    if (!s_unwritten.contains(orderid)) return;
    // They tell the server for which event the purchase counts.
    extradata += UserDataActivityEndlessTreasure::getInstance()->getIapInfo();
    extradata += UserDataActivitySorbelPass::getInstance()->getIapInfo();
    extradata = withPurchaseNote(identifier, extradata);
    *record = {orderid, identifier, receipt, extradata, record->tries};
    // The callback holds its own copy of orderid, as it may run after this method has returned.
    if (execSQL("INSERT INTO iaprecord (orderid, identifier, receipt, extradata) VALUES (?, ?, ?, ?)",
                {orderid, identifier, receipt, extradata}))
        Transaction::afterCommit([orderid] { s_unwritten.erase(orderid); });
}

// What the file has refused is paid all the same, and is verified from memory.
void CDataSave::loadIapRecordData() {
    // Set aside before the load, because the table can't give these back. Afterwards those that
    // the list lacks are appended, so that no order stands in it twice.
    std::vector<IapRecordData> refused = m_iapRecords;
    std::erase_if(refused, [](const auto& record) { return !s_unwritten.contains(record.orderid); });
    Common::loadList(m_sqlite.get(), m_iapRecords, "iaprecord", "SELECT * FROM iaprecord",
                     loadIapRecordDataCallfunc);
    for (const IapRecordData& record : refused)
        if (std::ranges::find(m_iapRecords, record.orderid, &IapRecordData::orderid) == m_iapRecords.end())
            m_iapRecords.push_back(record);
}

int CDataSave::loadIapRecordDataCallfunc(void*, int columns, char** values, char** names) {
    const Common::Row row(columns, values, names);
    if (!row) return -1;
    // The query names no columns, so the table's first four must stay in the order orderid,
    // identifier, receipt, extradata.
    getInstance()->m_iapRecords.push_back({row.text(0), row.text(1), row.text(2), row.text(3)});
    return 0;
}

// Unwritten orders come first, since false sorts before true; then the fewest tries decide, and
// the earlier place on a tie. An unwritten order with 5 tries thus precedes a written one with 0.
// Counting the try here makes the orders take turns. The pointer leads into the vector and is good
// only until the list changes; with no orders it is null.
IapRecordData* CDataSave::getOneIapRecord() {
    const auto next = std::ranges::min_element(m_iapRecords, {}, [](const IapRecordData& record) {
        return std::pair(!s_unwritten.contains(record.orderid), record.tries); // a kill would take these
    });
    if (next == m_iapRecords.end()) return nullptr;
    ++next->tries;
    return &*next;
}

void CDataSave::deleteFixedIapRecord(const std::string& orderid) {
    if (std::ranges::find(m_iapRecords, orderid, &IapRecordData::orderid) == m_iapRecords.end()) return;
    execSQL("DELETE FROM iaprecord WHERE orderid = ?", {orderid});
    // The order stays in the list until the deletion is committed. It is searched again then,
    // because the list may have changed and an iterator from before would be stale.
    Transaction::afterCommit([this, orderid] {
        const auto found = std::ranges::find(m_iapRecords, orderid, &IapRecordData::orderid);
        if (found != m_iapRecords.end()) m_iapRecords.erase(found);
    });
}

bool CDataSave::checkIapRecordData(const std::string& identifier) {
    return std::ranges::find(m_iapRecords, identifier, &IapRecordData::identifier) != m_iapRecords.end();
}

bool CDataSave::checkIapRecordData(int type, int id) {
    const IapConfigData* product = CDataGame::getInstance()->getFixedTypeIDIapData(type, id);
    return product && checkIapRecordData(product->identifier);
}

int CDataSave::getIapRecordSize() {
    return static_cast<int>(m_iapRecords.size());
}

int CDataSave::getIapTimes(const std::string& identifier) const {
    const auto found = m_iapTimes.find(identifier);
    return found == m_iapTimes.end() ? 0 : found->second;
}

void CDataSave::increaseIapTimes(const std::string& identifier, int n) {
    // Added as doubles, since a sum of two ints could overflow.
    m_iapTimes[identifier] = wholeAmount(double(getIapTimes(identifier)) + n);
    dk::MessageCenter::getInstance()->postMessage(Msg_UpdateGoldNum);
}

void CDataSave::resetZeroIapTimes(const std::string& identifier) {
    const auto found = m_iapTimes.find(identifier);
    if (found != m_iapTimes.end()) found->second = 0;
}

void CDataSave::parseSetPersonalIapData(const rapidjson::Value& purchaseInfo,
                                        const rapidjson::Value* subAwardInfo) {
    // Null leaves the counts as they are. Any other value replaces them, so a product that the
    // server doesn't name falls back to 0.
    if (!purchaseInfo.IsNull()) m_iapTimes.clear();
    for (const auto& [identifier, times] : json::members(purchaseInfo))
        m_iapTimes[json::toText(identifier)] = json::toInt(times);
    if (subAwardInfo) {
        const json::Value& state = json::member(*subAwardInfo, "is_award_get");
        if (!state.IsNull()) setMonthVipStateWithServerData(json::toInt(state));
    }
    setPlayerIapDataEnable(true);
}

bool CDataSave::checkGoldExistReceive() {
    std::vector<IapConfigData> products;
    CDataGame::getInstance()->getFixedTypeIapData(kGoldProducts, products, false);
    return std::ranges::any_of(products, [this](const IapConfigData& product) {
        // Strictly more than kManyPurchases: 4 purchases of one product aren't enough, the fifth
        // is.
        return getIapTimes(product.identifier) > kManyPurchases;
    });
}

float CDataSave::getPurchaseSum() const {
    return m_playerInfo->purchase_sum;
}

// Memory keeps the sum as given, the row gets two decimals: 4.987 is stored as "4.99". The buffer
// holds even the largest float, which has 39 digits before the point.
void CDataSave::setPurchaseSum(float sum) {
    m_playerInfo->purchase_sum = sum;
    char text[64];
    std::snprintf(text, sizeof text, "%.2f", sum);
    updatePlayer({{"purchase_sum", text}});
}

void CDataSave::addPurchaseSum(float amount) {
    setPurchaseSum(m_playerInfo->purchase_sum + amount);
}

void CDataSave::setHadRecharge() {
    if (m_playerInfo->hadrecharge != 0) return;
    m_playerInfo->hadrecharge = 1;
    updatePlayer({{"hadrecharge", 1}});
}

bool CDataSave::checkIapRemoveAD() {
    return isDayPast(kAdsOfferShown);
}

void CDataSave::recordIapRemoveAD() {
    // A double holds whole seconds exactly.
    Settings::setDouble(kAdsOfferShown, static_cast<double>(dk::trueSecond()));
}
