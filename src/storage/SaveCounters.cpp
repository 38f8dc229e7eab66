#include "storage/DataSave.h"

#include "storage/LoadList.h"
#include "storage/PlayerInfo.h"

// --- Type counters ---

void CDataSave::loadCountWithTypeData() {
    Common::loadList(m_sqlite.get(), m_typeCounts, "countwithtype", "SELECT * FROM countwithtype",
                     loadCountWithTypeDataCallfunc);
}

int CDataSave::loadCountWithTypeDataCallfunc(void*, int columns, char** values, char** names) {
    const Common::Row row(columns, values, names);
    if (!row) return -1;
    getInstance()->m_typeCounts[row.num(0)] = row.num(1);
    return 0;
}

int CDataSave::getFixedTypeCountTimes(int type) const {
    const auto found = m_typeCounts.find(type);
    return found == m_typeCounts.end() ? 0 : found->second;
}

int CDataSave::addFixedTypeCountTimes(int type, int n) {
    const auto [counter, isNew] = m_typeCounts.try_emplace(type, 0);
    const int times = counter->second += n;
    if (isNew)
        execSQL("INSERT INTO countwithtype(type, times) VALUES(?, ?)", {type, times});
    else
        execSQL("UPDATE countwithtype SET times = ? WHERE type = ?", {times, type});
    return times;
}

// --- Common data ---

void CDataSave::loadPlayerCommonData() {
    Common::loadTable(m_sqlite.get(), "commondata", "SELECT * FROM commondata WHERE id = 1",
                      loadPlayerCommonDataCallfunc);
}

int CDataSave::loadPlayerCommonDataCallfunc(void*, int columns, char** values, char** names) {
    const Common::Row row(columns, values, names);
    if (!row) return -1;
    *getInstance()->m_commonData = {row.num(0), row.text(1)};
    return 0;
}

void CDataSave::setCommonDataVipId(const std::string& transactionId) {
    m_commonData->viptransactionid = transactionId;
    execSQL("UPDATE commondata SET viptransactionid = ?", {transactionId});
}

// --- Christmas records ---

void CDataSave::loadPlayerChristmasData() {
    Common::loadList(m_sqlite.get(), m_christmas, "christmasrecord",
                     "SELECT * FROM christmasrecord ORDER BY level", loadPlayerChristmasCallfunc);
}

int CDataSave::loadPlayerChristmasCallfunc(void*, int columns, char** values, char** names) {
    const Common::Row row(columns, values, names);
    if (!row) return -1;
    getInstance()->m_christmas.push_back({{row.num(0), row.num(1), row.num(2), row.num(3)}});
    return 0;
}
