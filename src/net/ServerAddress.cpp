#include <algorithm>

#include "base/base64.h"
#include "base/http.h"
#include "base/settings.h"
#include "gamedata/DebugSwitches.h"
#include "net/BuildAddresses.h"
#include "net/RequestFacts.h"
#include "net/ServerDataManager.h"
#include "platform/PlatformInterface.h"

// The first start asks the candidates for an answer; the first that gives one is the server from then on, as
// long as the app names it.

using engine::HttpClient;
using engine::HttpRequest;

namespace {

constexpr char kErrorPath[] = "/api/updateErrorMessage.php";

} // namespace

void ServerDataManager::loadHttpUrl() {
    if (Switch_Game_Test && Url_HttpClient.empty())
        Url_HttpClient = Debug::getUrl(serviceAddresses().gameServer);
    m_candidateAddresses.assign(2, {serviceAddresses().gameServer}); // the second is the place for a spare
    const std::string confirmed = engine::Settings::getText(kConfirmedAddressKey);
    const bool named = std::ranges::count(m_candidateAddresses, confirmed, &Candidate::address) > 0;
    if (Url_HttpClient.empty() && named) Url_HttpClient = confirmed;
}

void ServerDataManager::setHttpUrl(const std::string& address) {
    if (address == Url_HttpClient) return;
    Url_HttpClient = address;
    saveHttpUrlToFile(address);
}

void ServerDataManager::saveHttpUrlToFile(const std::string& address) {
    engine::Settings::setText(kConfirmedAddressKey, address);
}

void ServerDataManager::confirmAddress() {
    if (!m_confirmPause.isOver() || !PlatformInterface::nextWorkEnable()) return;
    m_confirmPause.begin();

    for (Candidate& candidate : m_candidateAddresses) {
        if (candidate.state == RequestState_Waiting) continue;
        auto request = std::make_unique<RequestProperty>();
        request->requestType = RequestNet_ConfirmDomain;
        request->requestData = request->url = request->extraData1 = candidate.address;
        sendNetData(std::move(request));
        candidate.state = RequestState_Waiting;
    }
}

void ServerDataManager::handleConfirmDomain(const RequestProperty* request, const MessageHttp* reply) {
    if (reply->responseCode == MessageHttp::kOk) {
        if (Url_HttpClient.empty()) setHttpUrl(request->extraData1);
        return;
    }
    const auto failed = std::ranges::find(m_candidateAddresses, request->extraData1, &Candidate::address);
    if (failed != m_candidateAddresses.end()) failed->state = RequestState_Failed;
}

void ServerDataManager::sendErrorRecord(const std::string& text) {
    const std::string_view report = text.c_str();
    HttpRequest post;
    post.method = HttpRequest::Method::Post;
    post.url = Url_HttpClient + kErrorPath;
    post.body = "error_message=" + base64_encode(reinterpret_cast<const unsigned char*>(report.data()),
                                                 static_cast<unsigned>(report.size()));
    HttpClient::sendInOrder(std::move(post));
}

// Whether the device gets out at all: it asks somebody else than the game server.
void ServerDataManager::sendNextWorkTest() {
    HttpRequest probe;
    probe.url = serviceAddresses().countryService;
    HttpClient::send(std::move(probe), [manager = engine::Ptr(this)](const engine::HttpResponse& response) {
        manager->onNextWorkTestCallback(response);
    });
    m_networkTestPassed = false;
}

void ServerDataManager::onNextWorkTestCallback(const engine::HttpResponse& response) {
    if (response.ok && response.status == MessageHttp::kOk) m_networkTestPassed = true;
}
