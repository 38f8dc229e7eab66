#include "net/ServerDataManager.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "base/http.h"
#include "base/log.h"
#include "base/misfits.h"
#include "base/text_bytes.h"
#include "base/timers.h"
#include "core/Screens.h"
#include "core/Singleton.h"
#include "core/time/Days.h"
#include "net/GoodsDoubt.h"
#include "net/NetDataBase.h"
#include "net/NetDataLogin.h"
#include "net/NetDataOther.h"
#include "net/RequestFacts.h"
#include "net/RequestTable.h"
#include "net/RequestWait.h"
#include "net/ServerReply.h"
#include "platform/PlatformInterface.h"

namespace {

ServerDataManager* s_instance = nullptr;

// Without an event: the goods of all. Without a kind: a purchase, which may belong to any event.
bool concerns(const RequestKind* kind, const StrDataBase* event) {
    if (!kind) return event;
    return kind->has(RequestKind::kGoods) && (!event || kind->event == event);
}

bool isForeign(const RequestKind& kind, const MessageHttp& message) {
    if (!kind.own[0]) return false;
    const ServerReply reply(&message);
    const auto has = [&reply](const char* member) { return member && reply.root().HasMember(member); };
    return reply.readable() && std::ranges::none_of(kind.own, has);
}

} // namespace

DebugManager* DebugManager::getInstance() {
    return Singleton<DebugManager>::getInstance();
}

ServerDataManager* ServerDataManager::getInstance() {
    if (!s_instance) s_instance = new ServerDataManager();
    return s_instance;
}

// Transfers under way hold the old manager until they end; nobody reads its queue any more.
void ServerDataManager::destroyInstance() {
    if (s_instance) {
        engine::Timers::stopAll(s_instance);
        std::exchange(s_instance, nullptr)->release();
    }
    Singleton<NetDataLogin>::destroyInstance();
    Singleton<NetDataOther>::destroyInstance();
    Singleton<GoodsDoubt>::destroyInstance();
    Url_HttpClient.clear();
    PublicKey.clear();
}

void ServerDataManager::start() {
    loadHttpUrl();
    engine::Timers::every(this, "update", 1.0f / 60, [this](float dt) { update(dt); });
}

void ServerDataManager::update(float dt) {
    if (Url_HttpClient.empty()) confirmAddress();
    countSeconds(dt);
    drainReplies();
}

bool ServerDataManager::checkConnectServerEnable() const {
    return !PublicKey.empty() && PlatformInterface::nextWorkEnable();
}

std::string ServerDataManager::getRequestNameWithType(RequestNetEnum kind) {
    const RequestKind* row = findRequestKind(kind);
    return row ? row->name : std::to_string(kind);
}

// --- Out ---

int ServerDataManager::requestNetData(RequestNetEnum kind, Parameters* parameters) {
    if (Url_HttpClient.empty() || !PlatformInterface::nextWorkEnable()) {
        handleNetDisable(kind);
        return NotSent;
    }
    const RequestKind* row = findRequestKind(kind);
    if (PublicKey.empty() && !(row && row->has(RequestKind::kBeforeLogin))) return NotSent;
    if (!row || kind == RequestNet_ConfirmDomain) return NothingToSend;
    // A second try of a dropped request would tell the new account the old one's numbers.
    if (m_droppingAccount && row->has(RequestKind::kAccount)) return NotSent;

    std::unique_ptr<RequestProperty> request = NetDataBase::getRequestProperty(kind, parameters);
    if (!request) return NothingToSend;
    if (!request->allowDuplicate && existFixedTypeRequest(kind)) return Duplicate;
    sendNetData(std::move(request));
    return Sent;
}

void ServerDataManager::uploadProgress(RequestNetEnum kind, Progress current) {
    tell(kind, m_untold[kind] = {std::move(current)});
}

void ServerDataManager::tell(RequestNetEnum kind, Untold& progress) {
    if (requestNetData(kind, progress.current()) != Sent) return;
    progress.request = m_nextRequestId;
    progress.pause.begin();
}

// An answer that says nothing may be an error page, so an event's progress is told for as long as that runs.
// Won levels are a long list, which the next visit tells too: after a while such answers are enough for them.
bool ServerDataManager::Untold::isTold(const RequestKind& kind, const MessageHttp& reply) {
    constexpr int kEnough = 6;
    if (ServerReply(&reply).isVerdict()) return true;
    const bool answered = reply.responseCode >= MessageHttp::kOk && reply.responseCode < 500;
    return !kind.event && answered && ++emptyAnswers >= kEnough;
}

void ServerDataManager::handleNetDisable(RequestNetEnum kind) {
    if (kind == RequestNet_LoginUser || kind == RequestNet_LoginWithSocialID)
        NetDataLogin::getInstance()->handleNetDisable(kind);
}

// A duplicate waits too: the reply to the first request lifts the cover.
void ServerDataManager::coverScreen(int result) {
    screens().showConsumeLayer(result == NotSent ? ConsumeState_StoreUnavailable : ConsumeState_Waiting);
}

void ServerDataManager::sendNetData(std::unique_ptr<RequestProperty> built) {
    RequestProperty& request = increaseRequestProperty(std::move(built));
    compressRequestData(&request);

    engine::HttpRequest post;
    post.method = engine::HttpRequest::Method::Post;
    post.url = request.url;
    post.body = request.requestData;
    post.tag = std::to_string(request.requestId);
    const auto send = request.sendImmediately ? engine::HttpClient::send : engine::HttpClient::sendInOrder;
    send(std::move(post), [manager = engine::Ptr(this)](const engine::HttpResponse& response) {
        manager->onHttpRequestCompleted(response);
    });
}

// --- Under way ---

RequestProperty& ServerDataManager::increaseRequestProperty(std::unique_ptr<RequestProperty> request) {
    request->requestId = ++m_nextRequestId;
    request->sendTimeMs = dk::currentMillisecond();
    Pending& pending = m_pendingRequests[m_nextRequestId];
    pending.request = std::move(request);
    return *pending.request;
}

ServerDataManager::Pending ServerDataManager::getRequestPropertyDelete(uint64_t id) {
    auto entry = m_pendingRequests.extract(id);
    return entry ? std::move(entry.mapped()) : Pending();
}

bool ServerDataManager::existFixedTypeRequest(RequestNetEnum kind) const {
    return std::ranges::any_of(
        m_pendingRequests, [kind](const auto& entry) { return entry.second.request->requestType == kind; });
}

bool ServerDataManager::changesGoods(const StrDataBase* event) const {
    return std::ranges::any_of(m_pendingRequests, [event](const auto& entry) {
        const RequestNetEnum kind = entry.second.request->requestType;
        return kind != RequestNet_UploadGoodsChange && concerns(findRequestKind(kind), event);
    });
}

bool ServerDataManager::mayBeOutdated(const StrDataBase* event) const {
    return m_reading && (changesGoods(event) || std::ranges::any_of(m_goodsChanged, [&](const auto& change) {
                             return concerns(change.first, event) && change.second >= m_reading->requestId;
                         }));
}

StrDataBase* ServerDataManager::eventBeingRead() const {
    return m_reading ? findRequestKind(m_reading->requestType)->event : nullptr;
}

bool ServerDataManager::whenEnded(RequestNetEnum kind, Waiter waiter) {
    for (auto& [id, pending] : m_pendingRequests | std::views::reverse) {
        if (pending.request->requestType != kind) continue;
        pending.waiters.push_back(std::move(waiter));
        return true;
    }
    return false;
}

// The readers hear of it now, while the records that they know are still the old account's.
void ServerDataManager::deleteFixedTagRequest(int tag) {
    std::vector<Pending> dropped;
    for (auto& [id, pending] : m_pendingRequests)
        if (std::cmp_equal(pending.request->tag, tag)) dropped.push_back(std::move(pending));
    std::erase_if(m_pendingRequests, [](const auto& entry) { return !entry.second.request; });
    m_untold.clear();
    m_pauses.clear(); // the new account has not been asked for yet
    m_garbled.clear();

    MessageHttp failure;
    failure.responseCode = MessageHttp::kNoAnswer;
    failure.errorBuffer = "The account has changed";
    m_droppingAccount = true;
    for (const Pending& pending : dropped)
        finish(pending, failure, RequestEnd::Dropped);
    m_droppingAccount = false;
}

// --- Back ---

void ServerDataManager::onHttpRequestCompleted(const engine::HttpResponse& response) {
    MessageHttp reply;
    reply.tag = response.request.tag;
    reply.succeed = response.ok;
    reply.responseCode = response.status;
    if (response.ok)
        reply.responseData = response.body;
    else
        reply.errorBuffer = response.error;
    const std::lock_guard lock(m_replyMutex);
    m_replyQueue.push_back(std::move(reply));
}

void ServerDataManager::drainReplies() {
    std::vector<MessageHttp> replies;
    {
        const std::lock_guard lock(m_replyMutex);
        replies.swap(m_replyQueue);
    }
    for (MessageHttp& reply : replies) {
        const Pending pending = getRequestPropertyDelete(engine::wholeNumber(reply.tag).value_or(0));
        if (!pending.request) continue; // dropped, perhaps by the reader of the reply before
        uncompressResponseData(&reply);
        if (reply.succeed) DebugManager::getInstance()->sendToServer(reply.responseData.c_str());
        const RequestKind& kind = *findRequestKind(pending.request->requestType);
        if (isForeign(kind, reply)) {
            engine::logLine("Somebody else has answered %s", kind.name);
            reply.responseData.clear();
        }
        finish(pending, reply,
               reply.responseCode == MessageHttp::kOk ? RequestEnd::Answered : RequestEnd::Failed);
    }
}

void ServerDataManager::finish(const Pending& pending, const MessageHttp& reply, RequestEnd end) {
    const RequestKind& kind = *findRequestKind(pending.request->requestType);
    const RequestProperty* outer = std::exchange(m_reading, pending.request.get());
    if (end == RequestEnd::Answered) m_unanswered.clear();
    if (end == RequestEnd::Failed) m_unanswered.insert(kind.kind);
    GoodsDoubt& doubt = *GoodsDoubt::getInstance();
    const int refusals = doubt.refusals();
    const engine::json::Misfits misfits;
    const auto untold = m_untold.find(kind.kind);
    if (untold != m_untold.end() && untold->second.request == pending.request->requestId &&
        untold->second.isTold(kind, reply))
        m_untold.erase(untold);
    if (kind.read) kind.read(pending.request.get(), &reply);
    const bool garbled = misfits.any();
    if (garbled) {
        engine::logLine("The answer to %s has fields that can't be read", kind.name);
        if (!kind.has(RequestKind::kRenewed)) m_garbled.insert(kind.kind);
    } else if (m_garbled.contains(kind.kind) && !ServerReply(&reply).root().IsNull()) {
        m_garbled.erase(kind.kind);
    }
    if (kind.has(RequestKind::kGoods)) {
        const bool lost = end != RequestEnd::Dropped && !ServerReply(&reply).isVerdict();
        const bool refused = doubt.refusals() != refusals;
        if ((refused || lost || garbled) && !kind.has(RequestKind::kRepeated)) doubt.raise();
        if (lost && kind.has(RequestKind::kSpends)) doubt.holdSpending();
        m_goodsChanged[&kind] = m_nextRequestId;
    }
    m_reading = outer;
    for (const Waiter& waiter : pending.waiters)
        waiter(end);
}
