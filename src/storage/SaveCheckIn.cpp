#include "storage/DataSave.h"

#include <algorithm>

#include "base/clock.h"
#include "base/log.h"
#include "base/settings.h"
#include "core/time/Days.h"
#include "core/time/ServerClock.h"
#include "core/time/StoredSecond.h"
#include "gamedata/DataGame.h"
#include "storage/AwardSources.h"
#include "storage/PlayerInfo.h"

using engine::Settings;

int Days_PlayGame = 0;

namespace {

constexpr int kWeek = 7;
constexpr char kVideoDate[] = "Record_AwardVideo_Day_Date";
constexpr char kVideoCount[] = "Record_AwardVideo_Day_Count";

// The reset hour of so many days ago, local time. A day may have 23 or 25 hours.
int64_t resetSecond(int daysAgo) {
    tm reset = engine::Clock::localDate(dk::trueSecond());
    reset.tm_mday -= daysAgo;
    reset.tm_hour = CDataGame::getInstance()->getCommonConfigData()->resetHour;
    reset.tm_min = reset.tm_sec = 0;
    reset.tm_isdst = -1;
    return mktime(&reset);
}

} // namespace

// --- Check-in ---

void CDataSave::getCheckInData(bool& enable, int& day, int& type) {
    int& last = m_playerInfo->lastcheckintime;
    // The clock was wrong then. Or it is now: only the server knows, and until it tells the day counts as
    // done.
    if (dk::serverSecond() && last > dk::trueSecond() + dk::one_day_second) {
        last = int(dk::trueSecond());
        updatePlayer({{"lastcheckintime", last}});
    }
    if (last == 0) {
        enable = true;
        day = 0;
        type = 1;
        return;
    }
    const int begun = dk::trueSecond() < resetSecond(0) ? 1 : 0; // days ago
    enable = last < resetSecond(begun);
    day = enable && last <= resetSecond(begun + 1) ? 0 : m_playerInfo->checkindays;
    type = m_playerInfo->checkintype;

    const bool weekComplete = enable && day != 0 && day % kWeek == 0;
    day = weekComplete ? 0 : (day - 1) % kWeek + 1;
    if (weekComplete) ++type;
    if (type > CDataGame::getInstance()->getCommonConfigData()->maxCheckInType) type = 1;
}

bool CDataSave::getCheckInEnable() {
    bool enable;
    int day, type;
    getCheckInData(enable, day, type);
    return enable;
}

int CDataSave::playerCheckIn() {
    bool enable;
    int day, type;
    getCheckInData(enable, day, type);
    if (!enable) return -1;

    ++day;
    const CheckInData* today = CDataGame::getInstance()->getFixedTypeDayCheckInData(type, day);
    if (!today) { // a broken configuration: the day stays open until there is one again
        engine::logLine("There is no check-in award for day %d of set %d", day, type);
        return -1;
    }
    const bool done = claimOnce(today->award, true, AwardFrom_CheckIn, [&] {
        m_playerInfo->lastcheckintime = int(dk::trueSecond());
        m_playerInfo->checkindays = day;
        m_playerInfo->checkintype = type;
        updatePlayer({{"lastcheckintime", m_playerInfo->lastcheckintime},
                      {"checkindays", day},
                      {"checkintype", type}});
    });
    return done ? day : -1;
}

// --- Day counters ---

bool CDataSave::isDayPast(const char* key) {
    const int64_t last = dk::storedSecond(key);
    return last == 0 || dk::trueSecond() - last >= dk::one_day_second;
}

int CDataSave::getWatchAwardVideoCountToday() {
    const std::string today = dk::getDateNow();
    if (Settings::getText(kVideoDate) == today) return Settings::getInt(kVideoCount);
    Settings::setText(kVideoDate, today);
    Settings::setInt(kVideoCount, 0);
    return 0;
}

void CDataSave::increaseWatchAwardVideoCountToday(int n) {
    Settings::setInt(kVideoCount, Settings::getInt(kVideoCount) + n);
}

void CDataSave::checkGameStartDays() {
    const tm created = engine::Clock::localDate(m_playerInfo->createtime);
    const tm today = engine::Clock::localDate();
    Days_PlayGame = std::max(dk::daysBetweenTwoDate(&created, &today), 0) + 1;
}
