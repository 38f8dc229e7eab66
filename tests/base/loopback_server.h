#pragma once

#include <atomic>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

// A small HTTP server on the loopback address. It answers what the test tells it to, can stall, and
// can go away and come back on the same port.
class LoopbackServer {
public:
    struct Received {
        std::string method, path, body;
        std::map<std::string, std::string> headers; // names in small letters
    };
    struct Reply {
        int status = 200;
        std::string body;
        std::vector<std::string> headers;
        bool stall = false; // sends the head and half of the body, then nothing
    };
    using Handler = std::function<Reply(const Received&)>;

    explicit LoopbackServer(Handler handler);
    ~LoopbackServer() { stop(); }

    void start(); // again, after stop()
    void stop();  // connections are refused from now on

    std::string url(const std::string& path = "") const;
    std::vector<Received> received() const;

private:
    void accept(int listener);
    void serve(int connection);

    const Handler m_handler;
    int m_port = 0;
    std::atomic<int> m_listener = -1;
    std::thread m_thread;
    mutable std::mutex m_mutex;
    std::vector<Received> m_received;
    std::vector<std::thread> m_connections; // of the accepting thread
    std::vector<int> m_open;                // guarded
};
