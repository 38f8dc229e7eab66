/*
 * Keeps the goods changes that the server has yet to confirm, both in m_goodsChanges and as rows
 * of goodschangerecord. A time in milliseconds identifies each change in memory, in the table and
 * in the JSON text that is sent. Changes are added to both places, sent together, marked as sent,
 * and removed from both by their times. The functions that send and list them read memory only, so
 * the table has to be loaded first.
 */
#include "storage/DataSave.h"

#include <algorithm>

#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include "core/time/Days.h"
#include "storage/PlayerInfo.h"
#include "storage/Transaction.h"

namespace {

constexpr size_t kLongestSegment = 20; // records that one statement deletes

} // namespace

void CDataSave::increaseGoodsChangeRecord(const std::string& record) {
    int64_t timeid = dk::currentMillisecond();
    // Two changes in one millisecond would share a key, and deleting one would delete both. With
    // 1000 and 1001 taken, the next gets 1002.
    while (std::ranges::find(m_goodsChanges, timeid, &SGoodsChangeRecord::timeid) != m_goodsChanges.end())
        ++timeid;
    m_goodsChanges.push_back({timeid, record, {}});
    execSQL("INSERT INTO goodschangerecord (playerid, timeid, record) VALUES (?, ?, ?)",
            {m_playerID, timeid, record});
}

void CDataSave::increaseGoodsChangeRecord(const std::vector<std::string>& records) {
    if (records.empty()) return;
    Transaction whole(getSqliteDataSave());
    for (const std::string& record : records)
        increaseGoodsChangeRecord(record);
    whole.commit();
}

void CDataSave::loadGoodsChangeRecrodData() {
    // The callback only appends, so without this the changes of the player before would stay.
    m_goodsChanges.clear();
    Common::loadTable(m_sqlite.get(), "goodschangerecord",
                      "SELECT timeid, record FROM goodschangerecord WHERE playerid = ?",
                      loadGoodsChangeRecrodCallfunc, {m_playerID});
}

int CDataSave::loadGoodsChangeRecrodCallfunc(void*, int columns, char** values, char** names) {
    const Common::Row row(columns, values, names);
    // In an SQLite callback any result but 0 ends the query.
    if (!row) return -1;
    // The row does not tell whether it was sent before the game last closed, so it has to count as
    // possibly booked.
    getInstance()->m_goodsChanges.push_back(
        {.timeid = row.num64(0), .record = row.text(1), .mayBeBooked = true});
    return 0;
}

// {"1735689600000":"Gold=100", ...}, oldest first; "" when the server knows everything.
std::string CDataSave::getOneGoodsChangeRecordJson() {
    if (m_goodsChanges.empty()) return "";
    // Rows are read without an ORDER BY, and a clock that was set back gives a later change a
    // smaller time. The sorting is done in place, and getUnconfirmedGoodsChanges relies on it.
    std::ranges::stable_sort(m_goodsChanges, {}, &SGoodsChangeRecord::timeid);

    rapidjson::StringBuffer text;
    rapidjson::Writer<rapidjson::StringBuffer> writer(text);
    writer.StartObject();
    for (const SGoodsChangeRecord& change : m_goodsChanges) {
        writer.Key(std::to_string(change.timeid).c_str());
        writer.String(change.record.c_str());
    }
    writer.EndObject();
    return text.GetString();
}

void CDataSave::markGoodsChangesSent() {
    // Marks all that is in memory, so call it for the same state that the JSON was made from.
    for (SGoodsChangeRecord& change : m_goodsChanges)
        change.mayBeBooked = true;
}

std::vector<std::string> CDataSave::getUnconfirmedGoodsChanges() const {
    std::vector<std::string> changes;
    for (const SGoodsChangeRecord& change : m_goodsChanges) // which has been sorted to be sent
        if (change.mayBeBooked) changes.push_back(change.record);
    return changes;
}

void CDataSave::deleteGoodsChangeRecord(int64_t timeid) {
    std::erase_if(m_goodsChanges, [&](const SGoodsChangeRecord& change) { return change.timeid == timeid; });
    execSQL("DELETE FROM goodschangerecord WHERE playerid = ? AND timeid = ?", {m_playerID, timeid});
}

void CDataSave::deleteGoodsChangeRecord(const std::vector<int64_t>& timeids) {
    // 45 times are deleted as 20, 20 and 5.
    for (size_t begin = 0; begin < timeids.size(); begin += kLongestSegment) {
        const size_t end = std::min(begin + kLongestSegment, timeids.size());
        std::vector<int64_t> segment(timeids.begin() + begin, timeids.begin() + end);
        deleteGoodsChangeRecordSegment(segment);
    }
}

// Leaves the rows of times that are not in memory alone.
void CDataSave::deleteGoodsChangeRecordSegment(std::vector<int64_t>& timeids) {
    std::string places;
    // The player's id comes first and the times follow, in the order of the question marks in the
    // statement.
    Common::SqlValues values = {m_playerID};
    for (const int64_t timeid : timeids) {
        const size_t erased = std::erase_if(
            m_goodsChanges, [&](const SGoodsChangeRecord& change) { return change.timeid == timeid; });
        // Also skips a time that is listed twice, since the first pass has already erased it.
        if (erased == 0) continue;
        // Three times found give "?, ?, ?".
        places += places.empty() ? "?" : ", ?";
        values.push_back(timeid);
    }
    if (places.empty()) return;
    execSQL("DELETE FROM goodschangerecord WHERE playerid = ? AND timeid IN (" + places + ")", values);
}
