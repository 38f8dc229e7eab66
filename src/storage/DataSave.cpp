#include "storage/DataSave.h"

#include <cstdlib>

#include "base/log.h"
#include "base/settings.h"
#include "base/timers.h"
#include "core/Constants.h"
#include "core/messages/MainThreadHandler.h"
#include "core/messages/MessageCenter.h"
#include "gamedata/DataGame.h"
#include "net/GoodsDoubt.h"
#include "net/NetDataLogin.h"
#include "net/ServerDataManager.h"
#include "social/FBRankData.h"
#include "social/FacebookData.h"
#include "storage/PlayerInfo.h"
#include "storage/Transaction.h"
#include "store/ReportedReceipts.h"

namespace {

// A disk that is full or can't be written for now leaves the game without a player, and without levels if it
// couldn't extract its configuration.
void loadOnceItOpens() {
    constexpr float kPause = 5;
    engine::Timers::once(Singleton<MainThreadHandler>::getInstance(), "openSave", kPause, [](float) {
        CDataSave& save = *CDataSave::getInstance();
        if (CDataGame& game = *CDataGame::getInstance(); !game.isOpen()) game.loadData();
        if (save.getPlayerInfo().createtime == 0) {
            save.tryUpgradeDB();
            save.loadDataGameStart();
        }
        save.loadData();
        if (save.getPlayerInfo().createtime == 0) return; // not yet: loadData has set the next try
        for (const char* news : {Msg_SyncLevelGetNewLevel, Msg_UpdateGoldNum, Msg_UpdateSorbelCoinNum,
                                 Msg_UpdateEnergyNum, Msg_UpdateGoodsNum, Msg_UpdateMission})
            dk::MessageCenter::getInstance()->postMessage(news);
        if (NetDataLogin::getInstance()->hasFailed())
            ServerDataManager::getInstance()->requestNetData(RequestNet_LoginUser);
    });
}

} // namespace

CDataSave::CDataSave()
    : m_playerInfo(std::make_unique<SPlayerInfo>())
    , m_gameSwitch(std::make_unique<SGameSwitchData>())
    , m_commonData(std::make_unique<SPlayerCommonData>()) {}

CDataSave::~CDataSave() {
    closeDB();
}

void CDataSave::loadDataGameStart() {
    loadCurrentLoginAccount();
    loadIapRecordData();
    loadPlayerCommonData();
    loadCountWithTypeData();
}

void CDataSave::loadData() {
    if (m_sqlite) m_sqlite->setUndoneHandler([this] { readBack(); });
    loadPlayer();
    if (!m_playerFound || !CDataGame::getInstance()->isOpen()) loadOnceItOpens();
    if (!m_playerFound) return;
    handleConsumeEnergy();
    giveGiftToUnlockLevel();
    ReportedReceipts::moveIntoSave(); // of a process that was killed right after a purchase
}

void CDataSave::loadPlayer() {
    clearData();
    loadPlayerData();
    loadFacebookInfo();
    initStageData();
    loadGoodsChangeRecrodData();
    loadMissionData();
}

// The file has refused a transaction: what it was to hold must not stay in memory, or an award whose mark
// was refused with it could be claimed again and again.
void CDataSave::readBack() {
    if (m_readingBack) return; // a list that was empty tries to fill its table
    m_readingBack = true;
    const bool daily = !m_dailyStages.empty();
    loadDataGameStart();
    loadPlayer();
    if (daily) loadDailyStageData();
    m_readingBack = false;
    GoodsDoubt::getInstance()->noteRefusal();
}

void CDataSave::clearData() {
    m_stages.clear();
    m_missions.clear();
    m_dailyStages.clear();
}

// Players who had passed the levels that unlock a booster before boosters unlocked get some, once
// per installation.
void CDataSave::giveGiftToUnlockLevel() {
    constexpr char kGiven[] = "CDataSave_GiveGiftToUnlockLevel";
    if (engine::Settings::getBool(kGiven) || m_stages.empty()) return; // no levels: they were not read

    const int level = getCurrentMaxUnlockLevel();
    std::string award;
    if (level >= 6 && level <= 12)
        award = "Goods_1=3+Goods_2=3+Goods_3=3";
    else if (level == 13 || level == 14)
        award = "Goods_2=3+Goods_3=3";
    else if (level == 15 || level == 16)
        award = "Goods_3=3";

    Transaction gift(getSqliteDataSave());
    if (!award.empty()) {
        playerGetAward(award, true, "GiveGiftToUnlockLevel");
        engine::logLine("====== GiveGiftToUnlockLevel: %s", award.c_str());
    }
    gift.settle(kGiven, true);
    gift.commit();
}

void CDataSave::setMonthVipStateWithServerData(int state) {
    if (state >= MonthVipState_0 && state <= MonthVipState_2) setMonthVipState(MonthVipState(state));
}

int CDataSave::getDataCount(const std::string& sql, const Common::SqlValues& values) {
    m_dataCount = 0;
    if (m_sqlite) m_sqlite->execSQL(sql, getDataCountCallback, values);
    return m_dataCount;
}

int CDataSave::getDataCountCallback(void*, int columns, char** values, char** names) {
    const Common::Row row(columns, values, names);
    if (!row) return -1;
    if (!row.isNull(0)) getInstance()->m_dataCount = row.num(0);
    return 0;
}

bool CDataSave::execSQL(const std::string& sql, const Common::SqlValues& values) {
    return m_sqlite && m_sqlite->execSQL(sql, nullptr, values);
}

bool CDataSave::updatePlayer(std::initializer_list<std::pair<const char*, Common::SqlValue>> columns) {
    std::string sql = "UPDATE player SET ";
    Common::SqlValues values;
    for (const auto& [column, value] : columns) {
        if (!values.empty()) sql += ", ";
        sql += std::string(column) + " = ?";
        values.push_back(value);
    }
    values.push_back(m_playerID);
    return m_sqlite && m_sqlite->changeRows(sql + " WHERE playerid = ?", values);
}
