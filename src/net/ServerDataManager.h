#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "base/ref.h"
#include "core/time/GrowingPause.h"
#include "net/RequestKinds.h"
#include "net/ServerRecords.h"

namespace engine {
struct HttpResponse;
}
enum class RequestEnd;
class StrDataBase;
struct RequestKind;
enum SocialType : int;

// The one door to the game server. It sends what its table allows (RequestTable.cpp), hands every reply to
// the reader of its kind once a frame, and runs the jobs that ask again for whatever is still missing.
// Nothing is sent twice by itself. A screen that waits for a request holds a RequestWait. Game thread only.
// The comments below name the source file of each group.
class ServerDataManager : public engine::Ref {
public:
    enum Result { NotSent, NothingToSend, Duplicate, Sent };

    // --- ServerDataManager.cpp: the road of a request ---
    static ServerDataManager* getInstance();
    static void destroyInstance(); // as at the end of the process: address, login and requests are gone

    void start();
    void update(float dt);

    // NotSent: no address, no network or no login. Duplicate: the kind allows one request at a time.
    int requestNetData(RequestNetEnum kind, Parameters* parameters = nullptr);
    int requestNetData(RequestNetEnum kind, Parameters&& parameters) {
        return requestNetData(kind, &parameters);
    }
    // Tells the server how far the player is. Nobody waits for the reply, but the server has to learn it in
    // the end: a job tells it again, as it is then, until there is an answer or the event is over.
    using Progress = std::function<Parameters()>;
    void uploadProgress(RequestNetEnum kind, Progress current);
    bool existFixedTypeRequest(RequestNetEnum kind) const;
    bool atRest() const { return m_pendingRequests.empty(); }
    // Is a request under way that may? The upload of the log is none: the log knows what may be booked.
    bool changesGoods(const StrDataBase* event = nullptr) const;
    // Ends the requests with this tag at once; to their readers they have failed. Late replies are ignored.
    void deleteFixedTagRequest(int tag);
    bool checkConnectServerEnable() const; // logged in, and the device has a network
    // False while nothing that was asked lately has an answer. Since the jobs go on asking, it ends by
    // itself. One kind alone may have a broken path.
    bool answers() const { return m_unanswered.size() < 2; }
    static std::string getRequestNameWithType(RequestNetEnum kind);

    // For readers. The server may have written the reply that is being read before it booked what the game
    // already knows, or will know in a moment; of all goods, or in one event.
    bool mayBeOutdated(const StrDataBase* event = nullptr) const;
    StrDataBase* eventBeingRead() const; // null when that reply is about none
    // A purchase was confirmed. It may belong to any event, and lists under way may not know of it.
    void noteSale() { m_goodsChanged[nullptr] = m_nextRequestId; }

    // --- ServerBodies.cpp ---
    static void compressRequestData(RequestProperty* request);
    static void uncompressResponseData(MessageHttp* reply); // leaves plain replies and errors as they are

    // --- ServerAddress.cpp: where the server is, and what goes there outside the table ---
    static constexpr char kConfirmedAddressKey[] = "Local-Url_HttpClient";
    void setHttpUrl(const std::string& address);
    void handleConfirmDomain(const RequestProperty* request, const MessageHttp* reply);
    void sendErrorRecord(const std::string& text);
    void sendNextWorkTest();
    bool networkTestPassed() const { return m_networkTestPassed; }

    // --- NetDataLogin.cpp ---
    void logout(SocialType type);

    // --- NetDataInAppPurchase.cpp, IapOffers.cpp ---
    void iapVerification(const std::string& identifier, const std::string& transactionId,
                         const std::string& receipt, const std::string& extras);
    void delayIapVerification(const std::string& transactionId);
    void requestGetIapItemData();
    void requestGetFreeIap(const std::string& type, const std::string& originalId); // covers the screen

    // --- NetDataShop.cpp ---
    // Covers the screen. Should the answer be lost, what was bought is delivered as soon as the server's
    // count shows the gold gone; but when `place` has ended by then, the gold comes back.
    void requestConsumeGold(int gold, const std::string& payfor, const std::shared_ptr<void>& place = {});

    // --- NetDataSpin.cpp ---
    void requestGetTurnTable();
    bool requestSpinTurnTable(); // whether it was sent

    // --- NetDataAdsControl.cpp ---
    void requestGetAdsRevenueData();
    void updateControlCondition(const std::string& event);
    void sendFbAirEcpm(const std::string& userId, const std::string& adUnitName,
                       const std::string& demandPartnerData);

    // --- NetDataUpload.cpp ---
    void uploadLevelData();
    void uploadGoodsChange();
    void uploadEnergyTime();

    // --- NetDataFriends.cpp ---
    void requestFBFriendsMaxLevel();
    void requestFBFriendsLevelScore(int level); // unless the save has them or there are no friends

    // --- NetDataOther.cpp ---
    int requestVersionUpdateCheck() { return requestNetData(RequestNet_VersionUpdateCheck); }
    int requestForceUpdateCheck() { return requestNetData(RequestNet_ForceUpdateCheck); }
    bool requestDeleteAccount(); // whether it was sent
    void sendFeedback(const std::string& name, const std::string& email,
                      const std::string& content); // covers
    void claimDeepLinkAward(const std::string& code, const std::string& channel);

private:
    friend class RequestWait;
    using Waiter = std::function<void(RequestEnd)>;

    struct Pending {
        std::unique_ptr<RequestProperty> request;
        std::vector<Waiter> waiters;
    };
    struct Untold {
        Progress current;
        uint64_t request = 0; // that tells it; 0 when something was in its way
        int emptyAnswers = 0;
        GrowingPause pause; // until it is told again
        bool isTold(const RequestKind& kind, const MessageHttp& reply);
    };
    enum RequestStateEnum { RequestState_New, RequestState_Waiting, RequestState_Failed };
    struct Candidate {
        std::string address;
        RequestStateEnum state = RequestState_New;
    };

    ServerDataManager() = default;

    void handleNetDisable(RequestNetEnum kind);
    static void coverScreen(int result); // until the reply, or with the notice that nothing was sent
    void sendNetData(std::unique_ptr<RequestProperty> request);
    RequestProperty& increaseRequestProperty(std::unique_ptr<RequestProperty> request);
    Pending getRequestPropertyDelete(uint64_t id); // without a request when that id isn't pending
    void onHttpRequestCompleted(const engine::HttpResponse& response); // any thread
    void drainReplies();
    void finish(const Pending& pending, const MessageHttp& reply, RequestEnd end);
    bool whenEnded(RequestNetEnum kind, Waiter waiter); // false when none of the kind is pending
    void tell(RequestNetEnum kind, Untold& progress);

    void loadHttpUrl();
    static void saveHttpUrlToFile(const std::string& address);
    void confirmAddress();
    void onNextWorkTestCallback(const engine::HttpResponse& response);

    static bool friendsKnown(); // bound to Facebook, which has named them

    // --- ServerJobs.cpp ---
    void countSeconds(float dt);
    void handleWithCycle_1S();
    void handleWithCycle_5S();
    void handleWithCycle_10S();
    void handleWithCycle_61S();
    void handleWithCycle_601S();
    bool idle(RequestNetEnum kind) const { return !existFixedTypeRequest(kind); }
    bool asksFor(RequestNetEnum kind, bool missing); // whether the job is to send such a request now
    void checkForceUpdate();
    void changeGoods();
    void tellProgressAgain();
    void verifyNextReceipt();

    uint64_t m_nextRequestId = 0;
    std::map<uint64_t, Pending> m_pendingRequests;
    std::map<RequestNetEnum, Untold> m_untold;
    std::set<RequestNetEnum> m_unanswered; // kinds that have failed since the latest answer
    bool m_droppingAccount = false;
    const RequestProperty* m_reading = nullptr;            // the request whose reply is being read
    std::map<const RequestKind*, uint64_t> m_goodsChanged; // the newest request when one of the kind ended
    std::mutex m_replyMutex;                               // guards the queue alone
    std::vector<MessageHttp> m_replyQueue;

    std::vector<Candidate> m_candidateAddresses;
    GrowingPause m_confirmPause; // until they are tried again
    bool m_networkTestPassed = false;

    float m_secondAccumulator = 0;
    int64_t m_secondCount = 0;
    std::map<RequestNetEnum, GrowingPause> m_pauses; // between the questions of the jobs
    std::set<RequestNetEnum> m_garbled;              // whose last answer had fields that can't be read
    std::map<std::string, GrowingPause> m_verificationPauses; // by order id
    std::map<std::string, int> m_delayedVerifications;        // seconds to wait, by order id
};

// Sees the body of every reply that has arrived: the place for a breakpoint.
class DebugManager {
public:
    static DebugManager* getInstance();
    void sendToServer(const char* /*body*/) {}
};
