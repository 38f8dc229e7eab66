/*
 * Runs a real TLS server on this machine with a certificate that no authority has signed, and
 * checks that the game's payment fails before the server hears of it. A second client that skips
 * the check then gets through, which proves that the server was listening and that the certificate
 * was the obstacle.
 */
#include <atomic>
#include <thread>

#include <httplib.h>

#include "base/http.h"
#include "net/RequestFacts.h"
#include "net/RequestWait.h"
#include "tests/net/net_test.h"

namespace {

// A server with the right name on a certificate that it has signed itself.
class Impostor {
public:
    Impostor() {
        X509* certificate = m_certificate.get();
        // Valid from an hour ago to an hour from now, so the dates can't be the reason for a
        // refusal.
        X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
        X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
        X509_NAME_add_entry_by_txt(X509_get_subject_name(certificate), "CN", MBSTRING_ASC,
                                   reinterpret_cast<const unsigned char*>("127.0.0.1"), -1, -1, 0);
        X509_set_issuer_name(certificate, X509_get_subject_name(certificate));
        X509_set_pubkey(certificate, m_key.get());
        // Signing comes last, because the signature covers all the fields set above.
        X509_sign(certificate, m_key.get(), EVP_sha256());

        m_server.emplace(certificate, m_key.get());
        m_server->Post(".*", [this](const httplib::Request&, httplib::Response&) { ++heard; });
        port = m_server->bind_to_any_port("127.0.0.1");
        m_thread = std::thread([this] { m_server->listen_after_bind(); });
        // The port is bound before the thread starts, but requests need a server that runs.
        while (!m_server->is_running())
            std::this_thread::yield();
    }
    ~Impostor() {
        m_server->stop();
        // A thread that is still joinable when destroyed ends the program.
        m_thread.join();
    }

    int port = 0;
    std::atomic<int> heard = 0;

private:
    std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> m_key{EVP_EC_gen("P-256"), EVP_PKEY_free};
    std::unique_ptr<X509, decltype(&X509_free)> m_certificate{X509_new(), X509_free};
    std::optional<httplib::SSLServer> m_server;
    std::thread m_thread;
};

using Certificates = NetTest;

TEST_F(Certificates, aPeerThatNobodyVouchesForGetsNothing) {
    Impostor impostor;
    start();
    engine::HttpClient::clearScript();
    Url_HttpClient = "https://127.0.0.1:" + std::to_string(impostor.port);
    net().requestConsumeGold(10, "Goods_1=1");
    std::optional<RequestEnd> end;
    RequestWait wait;
    wait.start(RequestNet_ConsumeGold, [&end](RequestEnd how) { end = how; });
    // The server answers in real time from its own thread, so each check sleeps a little to let
    // it.
    runUntil([&end] { return std::this_thread::sleep_for(std::chrono::milliseconds(2)), end.has_value(); },
             1000);
    EXPECT_EQ(end, RequestEnd::Failed);
    EXPECT_EQ(impostor.heard, 0);

    httplib::SSLClient careless("127.0.0.1", impostor.port);
    careless.enable_server_certificate_verification(false);
    careless.Post("/");
    EXPECT_EQ(impostor.heard, 1);
}

} // namespace
