#include "storage/DataSave.h"

#include <algorithm>

#include "ads/AdsItemEnergyShop.h"
#include "base/json.h"
#include "base/settings.h"
#include "core/time/Days.h"
#include "core/time/ServerClock.h"
#include "core/time/StoredSecond.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "storage/AwardKinds.h"
#include "storage/LevelEnergy.h"
#include "storage/PlayerInfo.h"
#include "storage/Transaction.h"

using engine::Settings;
namespace json = engine::json;

int Energy_MaxLimit = 5;
int Energy_RecoverTime = 1800;
int Energy_RecoverRemain = 0;
int Energy_UnLimitRemain = 0;
int Energy_VideoRemain = 0;

namespace {

constexpr char kEnergy[] = "Energy";
constexpr char kPendingSpend[] = "Key_Record_ConsumeEnergy"; // second at which the level started
constexpr char kVideoEnd[] = "videoGetEnergyEnd";
constexpr char kLastShare[] = "lastShareTime"; // second, as a double

void setRefillClock(CDataSave& save, int second) {
    save.getPlayerInfo().getenergystart = second;
    save.updatePlayer({{"getenergystart", second}});
}

// 0 and 0 end it.
void setUnlimited(CDataSave& save, int start, int end) {
    SPlayerInfo& info = save.getPlayerInfo();
    info.unlimitenergystart = start;
    info.unlimitenergyend = end;
    info.unlimitenergy = end != 0;
    save.updatePlayer(
        {{"unlimitenergystart", start}, {"unlimitenergyend", end}, {"unlimitenergy", info.unlimitenergy}});
}

} // namespace

int CDataSave::getEnergyMaxLimit() {
    return std::max(Energy_MaxLimit, UserDataActivitySorbelPass::getInstance()->checkEnergyMaxLimit());
}

int CDataSave::getPlayerEnergy() {
    checkEnergyRecover();
    if (checkEnergyUnLimit()) checkUnLimitConsume();
    return getFixedIdGoodsCount(kEnergy);
}

// The refill clock moves on by whole units, so that no second of waiting is lost; at the cap it starts anew.
void CDataSave::checkEnergyRecover() {
    Energy_RecoverRemain = 0;
    const int missing = wholeAmount(double(getEnergyMaxLimit()) - getFixedIdGoodsCount(kEnergy));
    if (missing <= 0) return;

    const int64_t now = dk::currentSecond();
    if (m_playerInfo->getenergystart > now + Energy_RecoverTime) setRefillClock(*this, int(now));
    const int64_t waited = now - m_playerInfo->getenergystart;
    if (waited < 0) { // the device's clock was set back
        Energy_RecoverRemain = wholeAmount(double(Energy_RecoverTime - waited));
        return;
    }
    const int64_t units = waited / Energy_RecoverTime;
    const int rest = units < missing ? int(waited % Energy_RecoverTime) : 0;
    if (units < missing) Energy_RecoverRemain = Energy_RecoverTime - rest;
    if (units == 0 || now == m_refillRefused) return;

    Transaction refill(getSqliteDataSave());
    increaseFixedIdGoods(kEnergy, int(std::min<int64_t>(units, missing)), true);
    setRefillClock(*this, int(now) - rest);
    if (!refill.commit()) m_refillRefused = now; // the screens ask in every frame
}

// A level costs its energy when it is lost or left by a kill, so its start only notes it.
bool CDataSave::consumeEnergy() {
    const int energy = getPlayerEnergy();
    if (checkEnergyUnLimit()) return true;
    if (energy <= 0) return false;
    Settings::setInt(kPendingSpend, int(dk::currentSecond()));
    return true;
}

bool levelCostsEnergy() {
    return Settings::getInt(kPendingSpend) > 0;
}

void CDataSave::handleConsumeEnergy() {
    const int levelStart = Settings::getInt(kPendingSpend);
    if (levelStart <= 0) return;

    Transaction spend(getSqliteDataSave());
    const bool full = getPlayerEnergy() == getEnergyMaxLimit();
    decreaseFixedIdGoods(kEnergy, 1, true);
    if (full) setRefillClock(*this, levelStart);
    deleteConsumeEnergy();
    spend.commit();
}

void CDataSave::deleteConsumeEnergy() {
    Transaction::settle(kPendingSpend, {});
}

bool CDataSave::checkEnergyUnLimit() const {
    return m_playerInfo->unlimitenergy != 0;
}

// A clock that goes back behind the last look ends it too, unless that corrects it.
void CDataSave::checkUnLimitConsume() {
    Energy_UnLimitRemain = 0;
    if (!checkEnergyUnLimit()) return;
    const int now = int(dk::trueSecond());
    const int64_t back = int64_t(m_playerInfo->unlimitenergystart) - now;
    if (dk::isCorrection(back))
        setUnlimited(*this, now, wholeAmount(double(m_playerInfo->unlimitenergyend) - double(back)));
    if (now >= m_playerInfo->unlimitenergystart && now < m_playerInfo->unlimitenergyend) {
        m_playerInfo->unlimitenergystart = now;
        Energy_UnLimitRemain = m_playerInfo->unlimitenergyend - now;
    } else {
        setUnlimited(*this, 0, 0);
    }
}

void CDataSave::increaseEnergyUnlimitTime(float hours) {
    checkUnLimitConsume();
    const int seconds = secondsOf(hours);
    if (seconds < 1) return;
    const int now = int(dk::trueSecond());
    setUnlimited(*this, now, wholeAmount(double(now) + Energy_UnLimitRemain + seconds));
    Energy_UnLimitRemain = m_playerInfo->unlimitenergyend - now;
}

void CDataSave::syncUnlimitConsumeInDB() {
    checkUnLimitConsume();
    if (m_playerInfo->unlimitenergystart > 0)
        updatePlayer({{"unlimitenergystart", m_playerInfo->unlimitenergystart}});
}

bool CDataSave::checkVideoGetEnergy() {
    constexpr int kLongestPause = dk::one_day_second;
    if (m_videoGetEnergyEnd == -1 || m_videoGetEnergyEnd > dk::trueSecond() + kLongestPause)
        m_videoGetEnergyEnd = int(dk::storedSecond(kVideoEnd, kLongestPause));
    const int64_t left = m_videoGetEnergyEnd < 1 ? 0 : m_videoGetEnergyEnd - dk::trueSecond();
    Energy_VideoRemain = int(std::max<int64_t>(left, 0));
    return left > 0;
}

// The ad's reward arrives on a Java thread, but the message centre hands it to the game thread, where all
// readers of these three are.
void CDataSave::recordVideoGetEnergy() {
    const int pause = AdsItemEnergyShop::getInstance()->getEnergyInterval();
    const int end = wholeAmount(double(dk::trueSecond()) + pause);
    Transaction::settle(kVideoEnd, end);
    Transaction::afterCommit([this, pause, end] {
        Energy_VideoRemain = pause;
        m_videoGetEnergyEnd = end;
    });
}

bool CDataSave::checkShareGetEnergy() {
    return isDayPast(kLastShare);
}

void CDataSave::recordShareGetEnergy() {
    Transaction::settle(kLastShare, static_cast<double>(dk::trueSecond()));
}

// Of the refill clock the player's own wins, of unlimited energy the one that lasts longer.
void CDataSave::energyTimeDataSync(const rapidjson::Value& energyTime) {
    Transaction merge(getSqliteDataSave());
    const int refill = json::getInt(energyTime, "getenergystart");
    if (refill != 0 && m_playerInfo->getenergystart == 0) setRefillClock(*this, refill);
    checkUnLimitConsume(); // it may have run by a wrong clock, and last less long than it seems
    const int start = json::getInt(energyTime, "unlimitenergystart");
    const int end = json::getInt(energyTime, "unlimitenergyend");
    const int64_t now = dk::trueSecond();
    // One that begins later was told by a wrong clock, and would come anew with each login.
    if (start <= now && now < end && m_playerInfo->unlimitenergyend < end) setUnlimited(*this, start, end);
    merge.commit();
}
