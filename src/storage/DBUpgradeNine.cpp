/*
 * Builds one goods text per player from the old columns and rows, then writes it to the player's
 * row and records what the server has yet to learn. The loaders fill m_goods, keyed by player id,
 * through static callbacks that reach it by getInstance(). Gold and energy have to be loaded
 * before the boosters, which are appended to them.
 */
#include "storage/DBUpgradeNine.h"

#include <algorithm>

#include "core/time/Days.h"
#include "gamedata/SorbelMatchCommon.h"
#include "storage/DataSave.h"

namespace {

constexpr int kEnergyAtStart = 5; // the server counts on it, so it is no change

using Counts = std::vector<std::pair<std::string, int>>;

// What the server has to learn of these goods: neither gold, which it knows, nor the first energy.
std::string changeOf(const std::string& goods) {
    Counts counts;
    SorbelMatchCommon::parseConfigData(goods, counts, "+", "=");
    for (auto& [key, count] : counts) {
        // Energy 7 is recorded as 2 and energy 3 as -2, while 5 becomes 0 and is dropped below. So
        // "Gold=100+Energy=7+Goods_1=2" leaves Energy 2 and Goods_1 2.
        if (key == "Energy") count -= kEnergyAtStart;
    }
    std::erase_if(counts, [](const auto& entry) {
        return entry.first == "Gold" || (entry.first == "Energy" && entry.second == 0);
    });
    return SorbelMatchCommon::wrapConfigData(counts, "+", "=");
}

} // namespace

DBUpgradeNine* DBUpgradeNine::getInstance() {
    static DBUpgradeNine* upgrade = new DBUpgradeNine;
    return upgrade;
}

void DBUpgradeNine::upgrade() {
    // The instance outlives a run, and the item callback appends, so old entries would be doubled.
    m_goods.clear();
    loadEnergyGoldData();
    loadItemData();

    CDataSave& save = *CDataSave::getInstance();
    for (const auto& [player, goods] : m_goods) {
        save.execSQL("UPDATE player SET goods = ? WHERE playerid = ?", {goods, player});
        const std::string change = changeOf(goods);
        // A player with just gold and the starting energy has nothing to report and gets no
        // record.
        if (change.empty()) continue;
        save.execSQL("INSERT INTO goodschangerecord(playerid, timeid, record) VALUES(?, ?, ?)",
                     {player, dk::currentMillisecond(), change});
    }
}

void DBUpgradeNine::loadEnergyGoldData() {
    Common::loadTable(CDataSave::getInstance()->getSqliteDataSave(), "player",
                      "SELECT playerid,gold,energy FROM player", loadEnergyGoldCallfunc);
}

int DBUpgradeNine::loadEnergyGoldCallfunc(void*, int columns, char** values, char** names) {
    const Common::Row row(columns, values, names);
    if (!row) return -1;
    // Assigns where loadItemCallfunc appends: run in the other order, it would wipe the boosters.
    getInstance()->m_goods[row.text(0)] =
        "Gold=" + std::to_string(row.num(1)) + "+Energy=" + std::to_string(row.num(2));
    return 0;
}

void DBUpgradeNine::loadItemData() {
    Common::loadTable(CDataSave::getInstance()->getSqliteDataSave(), "goodspackage",
                      "SELECT playerid,type,number FROM goodspackage", loadItemCallfunc);
}

int DBUpgradeNine::loadItemCallfunc(void*, int columns, char** values, char** names) {
    const Common::Row row(columns, values, names);
    if (!row) return -1;
    getInstance()->m_goods[row.text(0)] +=
        "+Goods_" + std::to_string(row.num(1)) + "=" + std::to_string(row.num(2));
    return 0;
}
