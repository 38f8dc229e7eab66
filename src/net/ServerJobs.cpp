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
#include "net/RequestTable.h"
#include "net/ServerDataManager.h"
#include "platform/PlatformInterface.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"
#include "store/ReportedReceipts.h"
#include "store/SorbelSubscribeManager.h"

namespace {

int s_secondsWithoutLists = 0; // of events

// Whoever needs to know the events waits ten seconds at most.
bool waitsForLists() {
    return s_secondsWithoutLists > 0 && s_secondsWithoutLists <= 10;
}

} // namespace

// The jobs are how the game tries again: each asks for what has not arrived yet, or not whole, and is not
// under way, at a growing pause. A server that fails, or whose answers are of no use, has all other phones to
// serve too.
bool ServerDataManager::asksFor(RequestNetEnum kind, bool missing) {
    missing |= m_garbled.contains(kind);
    GrowingPause& pause = m_pauses[kind];
    if (!missing) pause = {};
    const bool canAsk = !Url_HttpClient.empty() && PlatformInterface::nextWorkEnable();
    if (!missing || !pause.isOver() || existFixedTypeRequest(kind) || !canAsk) return false;
    pause.begin();
    return true;
}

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
    NetDataActivity2& secondList = *NetDataActivity2::getInstance();
    secondList.checkActivityValid();
    if (friendsKnown() && asksFor(RequestNet_FriendsMaxLevel, !visit.friendsLevelsReceived))
        requestFBFriendsMaxLevel();
    if (asksFor(RequestNet_GetTurnTable, !visit.wheelKnown)) requestGetTurnTable();
    if (asksFor(RequestNet_GetIAPItemData, !DataIAPItem.received)) requestGetIapItemData();
    if (asksFor(RequestNet_OnlineActivity, !DataActivity.received)) requestNetData(RequestNet_OnlineActivity);
    if (asksFor(RequestNet_OnlineActivity2, !secondList.downloaded())) secondList.tryDownloadAllActivity();
    s_secondsWithoutLists = DataActivity.received && secondList.downloaded() ? 0 : s_secondsWithoutLists + 1;
    // After the lists: its doubt may ask for one anew that has just come, and whose pause is over with that.
    if (!GoodsDoubt::getInstance()->recount()) changeGoods();
    tellProgressAgain();
    if (!std::exchange(visit.playerInfoUploaded, true)) requestNetData(RequestNet_UploadPlayerInfo);
    if (asksFor(RequestNet_NoobPurchaseGiftData, !visit.newPlayerGiftKnown))
        requestNetData(RequestNet_NoobPurchaseGiftData);
    CSorbelSubscribeManager::getInstance()->handleWithCycle_1S();
}

void ServerDataManager::changeGoods() {
    if (idle(RequestNet_IapVerification)) verifyNextReceipt();
    CDataSave& save = *CDataSave::getInstance();
    if (save.getUnconfirmedGoodsChanges().empty()) m_pauses.erase(RequestNet_UploadGoodsChange);
    if (asksFor(RequestNet_UploadGoodsChange, !save.getOneGoodsChangeRecordJson().empty()))
        uploadGoodsChange();
    if (idle(RequestNet_ClaimDeepLinkAward) && !DataDeepLink.code.empty() && !DataDeepLink.channel.empty())
        claimDeepLinkAward(DataDeepLink.code, DataDeepLink.channel);
}

// A version that the server has turned away stays so without a network, until the server takes it back.
void ServerDataManager::checkForceUpdate() {
    if (DataForceUpdate.mode == StrDataForceUpdate::Unknown && NetDataOther::isVersionRefused())
        DataForceUpdate.mode = StrDataForceUpdate::Force;
    if (asksFor(RequestNet_ForceUpdateCheck, !thisDay.visit.forceUpdateKnown)) requestForceUpdateCheck();
}

// The save hands the receipts out in turn, so one that has to wait holds no other back. A purchase may belong
// to an event, which has to be known first; but a list that doesn't come delays no gold. One that the server
// leaves unanswered, or whose goods the save refuses, is tried again at a growing pause.
void ServerDataManager::verifyNextReceipt() {
    std::erase_if(m_delayedVerifications, [](const auto& wait) { return wait.second <= 1; });
    for (auto& [orderId, seconds] : m_delayedVerifications)
        --seconds;
    if (waitsForLists()) return;
    const IapRecordData* receipt = CDataSave::getInstance()->getOneIapRecord();
    if (!receipt) return m_verificationPauses.clear();
    if (m_delayedVerifications.contains(receipt->orderid)) return;
    GrowingPause& pause = m_verificationPauses[receipt->orderid];
    if (!pause.isOver()) return;
    pause.begin();
    iapVerification(receipt->identifier, receipt->orderid, receipt->receipt, receipt->extradata);
}

void ServerDataManager::handleWithCycle_5S() {
    if (asksFor(RequestNet_VersionUpdateCheck, !thisDay.visit.versionKnown)) requestVersionUpdateCheck();
}

void ServerDataManager::handleWithCycle_10S() {
    if (asksFor(RequestNet_GetAdsRevenue, !AdsControler::getInstance()->checkReceiveStatisticConditionData()))
        requestGetAdsRevenueData();
}

// That of an event not beside a request that may spend what was saved up, nor while a list may tell of such a
// one, or of a new cycle: the old one's numbers would count for it. Won levels wait for nothing.
void ServerDataManager::tellProgressAgain() {
    const auto eventOf = [](RequestNetEnum kind) { return findRequestKind(kind)->event; };
    std::erase_if(m_untold, [eventOf](const auto& entry) {
        const StrDataBase* event = eventOf(entry.first);
        return event && NetDataActivity::isOver(*event);
    });
    const bool eventsKnown = !changesGoods() && !GoodsDoubt::getInstance()->aboutEvents() &&
                             DataActivity.received && !waitsForLists();
    for (auto& [kind, progress] : m_untold)
        if (idle(kind) && progress.pause.isOver() && (eventsKnown || !eventOf(kind))) tell(kind, progress);
}

void ServerDataManager::handleWithCycle_61S() {
    uploadEnergyTime();
    NetDataActivity2::getInstance()->setDownloadFlag(false);
}

void ServerDataManager::handleWithCycle_601S() {
    if (NetDataActivity::mayLackEvents()) DataActivity.received = false;
    UserDataActivityDailyTasks::getInstance()->tryUpdateTaskInfos();
    CDataSave::getInstance()->tryUploadPlayerProfile();
}
