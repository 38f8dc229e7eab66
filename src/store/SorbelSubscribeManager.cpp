#include "store/SorbelSubscribeManager.h"

#include <utility>

#include "base/json.h"
#include "base/settings.h"
#include "core/JavaSide.h"
#include "core/time/Days.h"
#include "gamedata/DataGame.h"
#include "net/JsonList.h"
#include "net/ServerDataManager.h"
#include "platform/PlatformInterface.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"
#include "storage/Transaction.h"
#include "store/IapManager.h"

namespace json = engine::json;

namespace {

constexpr auto kNoId = ESubscribeId{0};
constexpr int kMovesEach = 3;
constexpr int kFirstLevelWithIcon = 11;

// In seconds of the cycle: the stores answer later, through entries of their own.
constexpr int kUserIdEvery = 20;
constexpr int kTokensEvery = 60;
constexpr int kAskTokensAt = 20;
constexpr int kTakeTokensAt = 30;

CSorbelSubscribeManager* s_made = nullptr;
std::vector<CSorbelSubscribeManager::Report> s_waiting;

bool onGooglePlay() {
    return currentIapChannel() == IapChannel::GooglePlay;
}

bool onAmazon() {
    return currentIapChannel() == IapChannel::Amazon;
}

// The player who has it. On another account it doesn't count as held until the server says so.
std::string holderKey(ESubscribeId id) {
    return "SubscriptionHolder_" + std::to_string(id);
}

constexpr char kNobodyYet[] = "0"; // bought or restored before the first login

std::string holderOf(ESubscribeId id) {
    return engine::Settings::getText(holderKey(id), kNobodyYet);
}

bool isPlayers(ESubscribeId id) {
    const std::string holder = holderOf(id);
    return holder == CDataSave::getInstance()->getPlayerID() || holder == kNobodyYet;
}

// Empty when this channel does not sell it.
std::string productOf(ESubscribeId id) {
    const IapConfigData* product = CDataGame::getInstance()->getFixedTypeIDIapData(kSubscriptionType, id);
    return product ? product->identifier : "";
}

} // namespace

CSorbelSubscribeManager::CSorbelSubscribeManager() {
    s_made = this;
    loadData();
}

CSorbelSubscribeManager::~CSorbelSubscribeManager() {
    s_made = nullptr;
}

void CSorbelSubscribeManager::loadData() {
    Common::MySQLite* save = CDataSave::getInstance()->getSqliteDataSave();
    if (!save) return;
    if (!loaded) readTable(*save);
    for (const Report& report : std::exchange(s_waiting, {}))
        report(*this);
}

void CSorbelSubscribeManager::readTable(Common::MySQLite& save) {
    if (!save.tableIsExist("subscribedata"))
        return engine::logOnce("subscribedata", "警告警告：subscribedata表格不存在");
    const auto before = subscribeInfos;
    loaded = Common::loadTable(
        &save, "subscribedata", "SELECT id, transactionid, tokenid, accountstate FROM subscribedata", {},
        [this](const Common::Row& row) {
            const auto found = subscribeInfos.find(static_cast<ESubscribeId>(row.num(0)));
            if (found == subscribeInfos.end()) return;
            SubscribeInfo& info = found->second = {row.text(1), row.text(2), row.num(3)};
            info.needCheck = canBeChecked(info);
        });
    for (const auto& [id, info] : before) { // one that was bought while the table couldn't be read
        if (info.transactionId.empty()) continue;
        subscribeInfos[id] = info;
        store(id);
    }
    nameHolders();
}

// One without a holder belongs to the account that is there: older versions noted none.
void CSorbelSubscribeManager::nameHolders() const {
    const std::string player = CDataSave::getInstance()->getPlayerID();
    for (const auto& [id, info] : subscribeInfos)
        if (!info.transactionId.empty() && holderOf(id) == kNobodyYet && player != kNobodyYet)
            Transaction::settle(holderKey(id), player);
}

bool CSorbelSubscribeManager::canBeChecked(const SubscribeInfo& info) {
    return !info.transactionId.empty() && !(onGooglePlay() && info.tokenId.empty());
}

void CSorbelSubscribeManager::store(ESubscribeId id) const {
    if (!loaded) return; // a failing statement would undo the purchase that it is part of
    const SubscribeInfo& info = subscribeInfos.at(id);
    CDataSave& save = *CDataSave::getInstance();
    Transaction whole(save.getSqliteDataSave());
    save.execSQL("DELETE FROM subscribedata WHERE id = ?", {int{id}});
    save.execSQL("INSERT INTO subscribedata (id, transactionid, tokenid, accountstate) VALUES (?, ?, ?, ?)",
                 {int{id}, info.transactionId, info.tokenId, info.accountState});
    whole.commit();
}

ESubscribeId CSorbelSubscribeManager::idOfProduct(const std::string& identifier) const {
    for (const auto& [id, info] : subscribeInfos)
        if (!identifier.empty() && productOf(id) == identifier) return id;
    return kNoId;
}

ESubscribeId CSorbelSubscribeManager::idOfTransaction(const std::string& transactionId) const {
    for (const auto& [id, info] : subscribeInfos)
        if (!transactionId.empty() && info.transactionId == transactionId) return id;
    return kNoId;
}

// --- For the screens ---

ESubscribeState CSorbelSubscribeManager::getState(ESubscribeId id) const {
    return subscribeInfos.contains(id) ? subscribeInfos.at(id).state : SubscribeState_None;
}

int CSorbelSubscribeManager::getAddSteps() const {
    int moves = 0;
    for (const auto& [id, info] : subscribeInfos)
        if (info.state != SubscribeState_None) moves += kMovesEach;
    return moves;
}

bool CSorbelSubscribeManager::checkShowIcon() const {
    CDataSave& save = *CDataSave::getInstance();
    return save.getCurrentMaxUnlockLevel() >= kFirstLevelWithIcon && !productOf(SubscribeId_1).empty() &&
           save.getGameSwitchData().iap_vip;
}

void CSorbelSubscribeManager::recordPostLayer() {
    engine::Settings::setInt("VipLastShow", dk::getDayNowIndex());
}

void CSorbelSubscribeManager::purchase(ESubscribeId id) {
    if (const std::string product = productOf(id); !product.empty())
        IapManager::getInstance()->purchase(product);
}

void CSorbelSubscribeManager::ClaimAward(ESubscribeId id) {
    if (const std::string product = productOf(id); !product.empty())
        ServerDataManager::getInstance()->requestGetFreeIap(product, getTransactionId(id));
}

std::vector<ESubscribeId> CSorbelSubscribeManager::untold(int accountState) const {
    std::vector<ESubscribeId> ids;
    for (const auto& [id, info] : subscribeInfos)
        if (info.subAccState == accountState && info.accountState != accountState) ids.push_back(id);
    return ids;
}

void CSorbelSubscribeManager::recordTold(int accountState) {
    for (const ESubscribeId id : untold(accountState)) {
        subscribeInfos.at(id).accountState = accountState;
        store(id);
    }
}

// --- From the game server ---

void CSorbelSubscribeManager::setStateWithId(ESubscribeId id, ESubscribeState state) {
    if (subscribeInfos.contains(id)) subscribeInfos.at(id).state = state;
}

void CSorbelSubscribeManager::setStateWithIdentifier(const std::string& identifier, ESubscribeState state) {
    setStateWithId(idOfProduct(identifier), state);
}

void CSorbelSubscribeManager::setStateWithTransactionId(const std::string& transactionId,
                                                        ESubscribeState state) {
    const ESubscribeId id = idOfTransaction(transactionId);
    if (id == kNoId) return;
    subscribeInfos.at(id).state = state;
    subscribeInfos.at(id).needCheck = false;
}

void CSorbelSubscribeManager::setSubAccStateWithTransactionId(const std::string& transactionId,
                                                              int accountState) {
    if (const ESubscribeId id = idOfTransaction(transactionId); id != kNoId)
        subscribeInfos.at(id).subAccState = accountState;
}

std::string CSorbelSubscribeManager::getTransactionId(ESubscribeId id) const {
    return subscribeInfos.contains(id) ? subscribeInfos.at(id).transactionId : "";
}

void CSorbelSubscribeManager::setTransactionId(ESubscribeId id, const std::string& transactionId,
                                               const std::string& holder) {
    if (!subscribeInfos.contains(id)) return;
    Transaction::settle(holderKey(id), holder.empty() ? CDataSave::getInstance()->getPlayerID() : holder);
    if (transactionId == getTransactionId(id)) return;
    SubscribeInfo& info = subscribeInfos.at(id);
    Transaction::restoreIfUndone(info); // or the next verification would take it for stored
    info.transactionId = transactionId;
    info.tokenId = onGooglePlay() ? getSubToken(productOf(id)) : "";
    store(id);
}

void CSorbelSubscribeManager::handleSubscribeState(const rapidjson::Value& reply) {
    for (const json::Value& entry : json::elements(json::member(reply, "sub_info"))) {
        const std::string transactionId = json::getText(entry, "original_transaction_id");
        const ESubscribeId id = idOfTransaction(transactionId);
        // While a receipt waits, its verification has the word.
        if (id == kNoId || CDataSave::getInstance()->checkIapRecordData(kSubscriptionType, id)) continue;
        setStateWithTransactionId(transactionId,
                                  static_cast<ESubscribeState>(json::getInt(entry, "is_award_get")));
        const json::Value& account = json::member(entry, "sub_account_type");
        if (onGooglePlay() && account.IsInt())
            setSubAccStateWithTransactionId(transactionId, account.GetInt());
    }
    for (auto& [id, info] : subscribeInfos)
        if (!isPlayers(id)) info.needCheck = false; // the server has had its chance to name it
}

void CSorbelSubscribeManager::refuseReceipt(const std::string& identifier, const std::string& orderId) {
    const ESubscribeId id = idOfProduct(identifier);
    if (id == kNoId) return;
    if (getTransactionId(id) == orderId) setTransactionId(id, "");
    SubscribeInfo& info = subscribeInfos.at(id);
    info.state = SubscribeState_None;
    info.needCheck = canBeChecked(info); // an older one may still run
}

void CSorbelSubscribeManager::changeAccount() {
    m_checkPause = {};
    for (auto& [id, info] : subscribeInfos) {
        info.state = SubscribeState_None;
        info.subAccState = 0;
        info.needCheck = canBeChecked(info);
    }
}

// --- From the store ---

void CSorbelSubscribeManager::whenLoaded(Report report) {
    s_waiting.push_back(std::move(report));
    if (s_made) s_made->loadData();
}

void CSorbelSubscribeManager::restoreTransactionId(const std::string& identifier,
                                                   const std::string& transactionId) {
    const ESubscribeId id = idOfProduct(identifier);
    if (id == kNoId || transactionId.empty()) return; // no reply could ever name an empty one
    setTransactionId(id, transactionId);
    subscribeInfos.at(id).needCheck = true;
    m_checkPause = {};
}

std::string CSorbelSubscribeManager::getSubToken(const std::string& identifier) const {
    const auto found = tokens.find(identifier);
    return found == tokens.end() ? "" : found->second;
}

// --- Keeping up to date ---

void CSorbelSubscribeManager::handleWithCycle_1S() {
    loadData();
    nameHolders();
    ++cycleCount;
    if (onAmazon() && userId.empty() && cycleCount % kUserIdEvery == 0)
        JavaMethod{"org/IapAmazon", "GetUserId", "()V", "GetUserId 未找到"}.call();
    if (onGooglePlay()) fetchTokens();
    tryCheckVipState();
}

void CSorbelSubscribeManager::fetchTokens() {
    const int second = cycleCount % kTokensEvery;
    for (auto& [id, info] : subscribeInfos) {
        if (info.transactionId.empty() || !info.tokenId.empty()) continue;
        if (second == kAskTokensAt) checkSubToken(productOf(id));
        if (second != kTakeTokensAt) continue;
        info.tokenId = getSubToken(productOf(id));
        if (info.tokenId.empty()) continue;
        info.needCheck = true;
        store(id);
    }
}

void CSorbelSubscribeManager::checkSubToken(const std::string& identifier) {
    if (!onGooglePlay()) return;
    JavaMethod{"org/IapGooglePlay", "CheckToken", "(Ljava/lang/String;)V", "CheckToken 未找到"}.call(
        {identifier});
}

void CSorbelSubscribeManager::tryCheckVipState() {
    ServerDataManager& server = *ServerDataManager::getInstance();
    if (server.existFixedTypeRequest(RequestNet_GetSubscribeState) || (onAmazon() && userId.empty())) return;
    std::vector<std::string> transactions, tokenList;
    for (auto& [id, info] : subscribeInfos) {
        if (!info.needCheck) continue;
        if (isPlayers(id)) info.state = SubscribeState_Checking;
        transactions.push_back(info.transactionId);
        tokenList.push_back(info.tokenId);
    }
    if (transactions.empty()) m_checkPause = {};
    if (transactions.empty() || !m_checkPause.isOver()) return;
    m_checkPause.begin();
    Parameters parameters{{"request_type", "get_info"},
                          {"sandbox", "0"},
                          {"original_transaction_ids", jsonList(transactions)},
                          {"amazonId", userId}};
    if (onGooglePlay()) parameters["tokens"] = jsonList(tokenList);
    server.requestNetData(RequestNet_GetSubscribeState, &parameters);
}

void CSorbelSubscribeManager::checkAllAccountState() {
    for (auto& [id, info] : subscribeInfos)
        if (canBeChecked(info)) info.needCheck = true;
    m_checkPause = {};
    tryCheckVipState();
}

void CSorbelSubscribeManager::tryCheckAllAccountState() {
    if (s_made && s_made->loaded) s_made->checkAllAccountState();
}
