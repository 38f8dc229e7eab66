#include "storage/DataSave.h"

#include "base/settings.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "core/text/Text.h"
#include "gamedata/SorbelMatchCommon.h"
#include "platform/StatisticManager.h"
#include "storage/AwardKinds.h"
#include "storage/AwardSources.h"
#include "storage/Boosters.h"
#include "storage/Transaction.h"

namespace {

constexpr AwardKind kKinds[] = {
    {"Goods", true, AwardKind::Count, Msg_UpdateGoodsNum},
    {"Gold", false, AwardKind::Count, Msg_UpdateGoldNum, &StatisticManager::statisticGetGold},
    {"SorbelCoin", false, AwardKind::Count, Msg_UpdateSorbelCoinNum,
     &StatisticManager::statisticGeSorbelCoin},
    {"Energy", false, AwardKind::Count, Msg_UpdateEnergyNum},
    {"EnergyTime", false, AwardKind::EnergyHours, Msg_UpdateEnergyNum},
    {"Unlimit_Goods", true, AwardKind::PropHours, Msg_UpdateUnlimitGoods},
};

constexpr int kHoldSlots = 5;

std::string holdKey(int slot) {
    return "AwardHold_" + std::to_string(slot);
}

// False when the key's booster can't be had for a time.
bool grant(CDataSave& save, const AwardKind& kind, const std::string& key, float value, bool record) {
    switch (kind.effect) {
    case AwardKind::Count: {
        const int count = save.increaseFixedIdGoods(key, wholeAmount(value), record);
        if (key == "Energy" && count >= save.getEnergyMaxLimit()) Energy_RecoverRemain = 0;
        return true;
    }
    case AwardKind::EnergyHours:
        save.increaseEnergyUnlimitTime(value);
        return true;
    case AwardKind::PropHours:
        if (!isPropBeforeLevel(SorbelMatchCommon::getItemTypeWithGoodsStr(key))) return false;
        save.increaseUnlimitGoodsTime(key, value);
        return true;
    }
    return false;
}

// What the player has of it now: a count, or seconds.
int remainOf(CDataSave& save, const AwardKind& kind, const std::string& key) {
    switch (kind.effect) {
    case AwardKind::Count:
        return save.getFixedIdGoodsCount(key);
    case AwardKind::EnergyHours:
        return Energy_UnLimitRemain;
    case AwardKind::PropHours:
        return save.checkUnlimitGoodsRemaining(dk::replace_all_distinct(key, "Unlimit_Goods", "Goods"));
    }
    return 0;
}

void recordStatistic(CDataSave& save, const AwardKind& kind, const std::string& key, float value,
                     const std::string& source) {
    const int amount = kind.effect == AwardKind::Count ? wholeAmount(value) : secondsOf(value);
    const int remain = remainOf(save, kind, key);
    StatisticManager& statistics = *StatisticManager::getInstance();
    if (kind.statistic)
        (statistics.*kind.statistic)(source, amount, remain);
    else
        statistics.statisticGetItem(source, key, amount, remain);
}

} // namespace

const AwardKind* findAwardKind(std::string_view key) {
    const auto kind = std::ranges::find_if(kKinds, [key](const AwardKind& candidate) {
        return candidate.family ? key.starts_with(candidate.key) : key == candidate.key;
    });
    return kind == std::end(kKinds) ? nullptr : kind;
}

bool CDataSave::playerGetAward(const std::string& award, bool record, const std::string& source) {
    dk::AwardList pieces;
    dk::splitAward(award, pieces, false);
    if (pieces.empty()) return true;

    Transaction whole(getSqliteDataSave());
    for (const auto& [key, value] : pieces) {
        const AwardKind* kind = findAwardKind(key);
        if (!kind || !isGoodsKey(key) || value < 0) continue; // an award takes nothing away
        if (grant(*this, *kind, key, value, record))
            dk::MessageCenter::getInstance()->postMessage(kind->message);
        recordStatistic(*this, *kind, key, value, source);
    }
    return whole.commit();
}

bool CDataSave::claimOnce(const std::string& award, bool record, const std::string& source,
                          const std::function<void()>& mark) {
    Transaction claim(getSqliteDataSave());
    playerGetAward(award, record, source);
    mark();
    return claim.commit();
}

// The slots outlive the process, the place of the next one does not: an award that still waits there is
// passed over as long as another slot is free.
std::string CDataSave::awardHold(const std::string& award) {
    int slot = m_holdSlot;
    for (int i = 0; i < kHoldSlots && !queryHoldAward(holdKey(slot)).empty(); ++i)
        slot = (slot + 1) % kHoldSlots;
    m_holdSlot = (slot + 1) % kHoldSlots;
    Transaction hold(getSqliteDataSave());
    Transaction::settle(holdKey(slot), award);
    return hold.commit() ? holdKey(slot) : "";
}

std::string CDataSave::queryHoldAward(const std::string& key) const {
    return engine::Settings::getText(key);
}

void CDataSave::deleteHoldAward(const std::string& key) {
    Transaction::settle(key, {});
}

void CDataSave::handleGetHoldAward() {
    for (int slot = 0; slot < kHoldSlots; ++slot) {
        const std::string key = holdKey(slot);
        const std::string award = queryHoldAward(key);
        if (!award.empty()) claimOnce(award, true, AwardFrom_HoldAward, [&] { deleteHoldAward(key); });
    }
}
