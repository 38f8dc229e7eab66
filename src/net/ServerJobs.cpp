#include <utility>

#include "ads/AdsControler.h"
#include "core/time/TimeRecover.h"
#include "events/savings/UserDataActivityDailyTasks.h"
#include "gamedata/EventRecords.h"
#include "gamedata/ThisDay.h"
#include "net/GoodsDoubt.h"
#include "net/NetDataActivity.h"
#include "net/NetDataActivity2.h"
#include "net/NetDataLogin.h"
#include "net/NetDataOther.h"
#include "net/NewDay.h"
#include "net/RequestFacts.h"
#include "net/ServerDataManager.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"
#include "store/ReportedReceipts.h"
#include "store/SorbelSubscribeManager.h"

namespace {

constexpr int kLongestWaitForLists = 10; // seconds
int s_secondsWithoutLists = 0;           // of events

bool listsKnown() {
    return DataActivity.received && NetDataActivity2::getInstance()->downloaded();
}

} // namespace

// The jobs are how the game tries again: each asks for what has not arrived yet and is not under way.

void ServerDataManager::countSeconds(float dt) {
    static constexpr struct {
        int period;
        void (ServerDataManager::*run)();
    } kLongerJobs[] = {
        {5, &ServerDataManager::handleWithCycle_5S},
        {10, &ServerDataManager::handleWithCycle_10S},
        {61, &ServerDataManager::handleWithCycle_61S},
        {601, &ServerDataManager::handleWithCycle_601S},
    };
    m_secondAccumulator += dt;
    if (m_secondAccumulator <= 1) return;
    m_secondAccumulator -= 1; // a long frame is caught up second by second
    ++m_secondCount;

    handleWithCycle_1S();
    for (const auto& job : kLongerJobs)
        if (m_secondCount % job.period == 0 && checkConnectServerEnable()) (this->*job.run)();
}

void ServerDataManager::handleWithCycle_1S() {
    NewDay::check();
    checkForceUpdate();
    ReportedReceipts::moveIntoSave(); // of a save that had no room for them
    if (NetDataLogin::getInstance()->checkAutoLogin()) requestNetData(RequestNet_LoginUser);
    if (NetDataActivity::checkDayEnd()) DataActivity.received = false;
    if (!checkConnectServerEnable()) return;

    Visit& visit = thisDay.visit;
    if (visit.loginDue) visit.loginDue = !NetDataLogin::getInstance()->repeat();
    const bool counting = GoodsDoubt::getInstance()->recount();
    if (friendsKnown() && !visit.friendsLevelsReceived && idle(RequestNet_FriendsMaxLevel))
        requestFBFriendsMaxLevel();
    if (!visit.wheelKnown && idle(RequestNet_GetTurnTable)) requestGetTurnTable();
    if (!DataIAPItem.received && idle(RequestNet_GetIAPItemData)) requestGetIapItemData();
    if (!DataActivity.received && idle(RequestNet_OnlineActivity)) requestNetData(RequestNet_OnlineActivity);
    NetDataActivity2::getInstance()->checkActivityValid();
    NetDataActivity2::getInstance()->tryDownloadAllActivity();
    if (!counting) changeGoods();
    if (!std::exchange(visit.playerInfoUploaded, true)) requestNetData(RequestNet_UploadPlayerInfo);
    if (!visit.newPlayerGiftKnown && idle(RequestNet_NoobPurchaseGiftData))
        requestNetData(RequestNet_NoobPurchaseGiftData);
    CSorbelSubscribeManager::getInstance()->handleWithCycle_1S();
}

void ServerDataManager::changeGoods() {
    if (idle(RequestNet_IapVerification)) verifyNextReceipt();
    if (idle(RequestNet_UploadGoodsChange)) uploadGoodsChange();
    if (!DataDeepLink.code.empty() && !DataDeepLink.channel.empty() && idle(RequestNet_ClaimDeepLinkAward))
        claimDeepLinkAward(DataDeepLink.code, DataDeepLink.channel);
}

// A version that the server has turned away stays so without a network, until the server takes it back.
void ServerDataManager::checkForceUpdate() {
    if (DataForceUpdate.mode == StrDataForceUpdate::Unknown && NetDataOther::isVersionRefused())
        DataForceUpdate.mode = StrDataForceUpdate::Force;
    if (!thisDay.visit.forceUpdateKnown && idle(RequestNet_ForceUpdateCheck)) requestForceUpdateCheck();
}

// The save hands the receipts out in turn, so one that has to wait holds no other back. A purchase may belong
// to an event, which has to be known first; but a list that doesn't come delays no gold.
void ServerDataManager::verifyNextReceipt() {
    std::erase_if(m_delayedVerifications, [](const auto& wait) { return wait.second <= 1; });
    for (auto& [orderId, seconds] : m_delayedVerifications)
        --seconds;
    s_secondsWithoutLists = listsKnown() ? 0 : s_secondsWithoutLists + 1;
    if (!listsKnown() && s_secondsWithoutLists <= kLongestWaitForLists) return;
    const IapRecordData* receipt = CDataSave::getInstance()->getOneIapRecord();
    if (receipt && !m_delayedVerifications.contains(receipt->orderid))
        iapVerification(receipt->identifier, receipt->orderid, receipt->receipt, receipt->extradata);
}

void ServerDataManager::handleWithCycle_5S() {
    if (!thisDay.visit.versionKnown && idle(RequestNet_VersionUpdateCheck)) requestVersionUpdateCheck();
}

void ServerDataManager::handleWithCycle_10S() {
    if (!AdsControler::getInstance()->checkReceiveStatisticConditionData() && idle(RequestNet_GetAdsRevenue))
        requestGetAdsRevenueData();
    tellProgressAgain();
}

// Not beside a request that may spend what was saved up, nor while a list may tell of such a one, or of a new
// cycle: the old one's numbers would count for it.
void ServerDataManager::tellProgressAgain() {
    if (changesGoods() || GoodsDoubt::getInstance()->isRaised() || !listsKnown()) return;
    for (auto& [kind, progress] : m_untold)
        if (idle(kind)) tell(kind, progress);
}

void ServerDataManager::handleWithCycle_61S() {
    // The server takes the game's times for its own, and may know of more than the game.
    if (!GoodsDoubt::getInstance()->isRaised()) uploadEnergyTime();
    NetDataActivity2::getInstance()->setDownloadFlag(false);
}

void ServerDataManager::handleWithCycle_601S() {
    UserDataActivityDailyTasks::getInstance()->tryUpdateTaskInfos();
    CDataSave::getInstance()->tryUploadPlayerProfile();
}
