/*
 * Holds the player's goods as a map of counts, and as one text like "Gold=100+SorbelCoin=5" in the
 * player's row. Parsing fills the map from the text, and the text is made anew from the map before
 * it is written. A gain or a loss changes the map first and then goes through `store`, which can
 * also leave a record of the change for the server. Counts from the server come in several forms,
 * but all end in goodsDataSync, which lays the unconfirmed changes on top of them.
 */
#include "storage/DataSave.h"

#include "base/json.h"
#include "base/log.h"
#include "base/misfits.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "gamedata/SorbelMatchCommon.h"
#include "net/GoodsDoubt.h"
#include "platform/analytics/AnalyticsBridges.h"
#include "storage/AwardKinds.h"
#include "storage/Boosters.h"
#include "storage/GoldPayment.h"
#include "storage/PlayerInfo.h"
#include "storage/Transaction.h"

namespace {

using Counts = std::vector<std::pair<std::string, int>>;

constexpr char kGold[] = "Gold";

Counts parseCounts(const std::string& text) {
    Counts counts;
    SorbelMatchCommon::parseConfigData(text, counts, "+", "=");
    return counts;
}

// The counts and what the server has to learn of the change.
void store(CDataSave& save, const std::string& change, bool record) {
    // One transaction for both: a count saved without its record would be lost at the next sync,
    // and a record without its count would add goods there that the player never saw.
    Transaction whole(save.getSqliteDataSave());
    save.SaveGoodsDataInDB();
    if (record) save.increaseGoodsChangeRecord(change);
    whole.commit();
}

} // namespace

void CDataSave::parseGoodsData() {
    for (const auto& [key, count] : parseCounts(m_playerInfo->goods)) {
        // Has to come before the map changes, as the gold reported is the distance from what the
        // player holds now.
        if (!m_readingBack) recordGoodsChange(key, count, true);
        m_playerInfo->goodsCounts[key] = count;
    }
}

void CDataSave::wrapGoodsData() {
    const auto& counts = m_playerInfo->goodsCounts;
    m_playerInfo->goods = SorbelMatchCommon::wrapConfigData(Counts(counts.begin(), counts.end()), "+", "=");
}

void CDataSave::SaveGoodsDataInDB() {
    wrapGoodsData();
    updatePlayer({{"goods", m_playerInfo->goods}});
}

int CDataSave::getFixedIdGoodsCount(const std::string& key) const {
    // Looked up with find, so that asking for unknown goods does not add them to the map and thus
    // to the saved text.
    const auto found = m_playerInfo->goodsCounts.find(key);
    return found == m_playerInfo->goodsCounts.end() ? 0 : found->second;
}

int CDataSave::getFixedTypePropCount(int type) const {
    return getFixedIdGoodsCount(goodsKeyOf(type));
}

int CDataSave::increaseFixedIdGoods(std::string key, int n, bool record) {
    if (!isGoodsKey(key)) return 0;
    const auto [entry, created] = m_playerInfo->goodsCounts.try_emplace(key, 0);
    if (created) recordGoodsChange(key, n, true);
    // Added as double, because a count near the largest int plus `n` would overflow as int.
    entry->second = wholeAmount(double(entry->second) + n);
    store(*this, key + "=" + std::to_string(n), record);
    return getFixedIdGoodsCount(key);
}

int CDataSave::decreaseFixedIdGoods(std::string key, int n, bool record) {
    const auto entry = m_playerInfo->goodsCounts.find(key);
    if (entry == m_playerInfo->goodsCounts.end()) return 0;
    // Taking more than there is leaves 0, never a debt: 3 less 5 gives 0.
    entry->second = std::max(0, wholeAmount(double(entry->second) - n));
    // Widened before the sign is turned, as the smallest int has no positive counterpart.
    store(*this, key + "=" + std::to_string(-int64_t(n)), record);
    return getFixedIdGoodsCount(key);
}

// `value` is the new count when `absolute`, else the change. The analytics know gold only.
void CDataSave::recordGoodsChange(const std::string& key, int value, bool absolute) {
    if (key != kGold) return;
    // With 100 gold, an absolute 150 is reported as 50 earned; a change of -30 as 30 spent,
    // whatever the player holds.
    const int64_t change = absolute ? int64_t(value) - getPlayerGold() : value;
    if (change > 0)
        DKFirebase::setEarnVirtualCurrency(kGold, wholeAmount(double(change)));
    else if (change < 0)
        DKFirebase::setSpendVirtualCurrency(kGold, wholeAmount(double(-change)));
}

// The server's count wins, but it does not know the changes yet that it has not confirmed. Should it
// have booked one whose confirmation was lost, that counts twice until the goods are counted anew.
void CDataSave::goodsDataSync(const Counts& serverGoods) {
    if (serverGoods.empty()) return;
    const int goldBefore = getPlayerGold();
    std::vector<const AwardKind*> kinds;
    for (const auto& [key, serverCount] : serverGoods) {
        if (!isGoodsKey(key)) continue;
        const AwardKind* kind = findAwardKind(key);
        // Several goods may share a kind. Each is noted once, so its message goes out once per
        // sync.
        if (kind && kind->effect == AwardKind::Count && std::ranges::find(kinds, kind) == kinds.end())
            kinds.push_back(kind);

        recordGoodsChange(key, serverCount, true);
        // Server count plus pending changes: 100 with "Gold=50" and "Gold=-20" pending gives 130.
        // If the player already had 130, the analytics hear -30, +50 and -20, which cancel out.
        double count = serverCount;
        for (SGoodsChangeRecord& pending : m_goodsChanges) {
            // Parsed on first need and kept, as the same record is looked through for each of the
            // server's goods.
            if (pending.items.empty()) pending.items = parseCounts(pending.record);
            for (const auto& [changedKey, change] : pending.items) {
                if (changedKey != key) continue;
                recordGoodsChange(key, change, false);
                count += change;
                if (pending.mayBeBooked) GoodsDoubt::getInstance()->countAfterUpload();
            }
        }
        // Cut off at 0 only after the last change. From 10, the changes -20 and +15 give 5;
        // cutting off in between would give 15.
        m_playerInfo->goodsCounts[key] = std::max(0, wholeAmount(count));
    }
    Transaction whole(getSqliteDataSave());
    SaveGoodsDataInDB();
    GoldPayment::followCount(goldBefore, getPlayerGold());
    whole.commit();
    // Told only after the map is complete and the transaction has ended.
    for (const AwardKind* kind : kinds)
        dk::MessageCenter::getInstance()->postMessage(kind->message);
}

void CDataSave::goodsDataSyncWithJson(const rapidjson::Value& goods) {
    Counts counts;
    for (const auto& [key, count] : engine::json::members(goods)) {
        if (engine::json::fits(count, count.IsInt()))
            counts.emplace_back(engine::json::toText(key), count.GetInt());
        else // no whole number: the player keeps the own count
            engine::logLine("The server's count of \"%s\" can't be read", key.GetString());
    }
    // If no count was readable the list is empty, and goodsDataSync leaves everything as it is.
    goodsDataSync(counts);
}

void CDataSave::goodsDataSyncWithStrConfig(const std::string& goods) {
    goodsDataSync(parseCounts(goods));
}

void CDataSave::goodsDataSyncWithGold(int gold) {
    // Goods that a list does not name keep their counts, so a list of one touches gold alone.
    goodsDataSync({{kGold, gold}});
}

void CDataSave::goodsDataSyncWithSorbelCoin(int coins) {
    goodsDataSync({{"SorbelCoin", coins}});
}
