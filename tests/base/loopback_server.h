/*
 * Lets a test play the server side of HTTP within its own process. The constructor starts
 * listening at once; for each request the handler gets a Received and returns a Reply, whose flags
 * choose between a whole answer, one that stops halfway and one without end. Handlers run on
 * connection threads, possibly several at a time, so what they share with the test needs its own
 * protection. The requests stay on record across stop() and start().
 */
#pragma once

#include <algorithm>
#include <atomic>
#include <cctype>
#include <chrono>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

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
        // Whole lines such as "Name: value", without the line end, which is added when they are
        // sent.
        std::vector<std::string> headers;
        bool stall = false;   // sends the head and half of the body, then nothing
        bool trickle = false; // sends the head, and then a byte now and then, for ever
    };
    using Handler = std::function<Reply(const Received&)>;

    // The server already listens when this returns, so url() can be used right away.
    explicit LoopbackServer(Handler handler);
    ~LoopbackServer() { stop(); }

    void start(); // again, after stop()
    // Returns after all connection threads have ended, so no handler runs any more. Calling it
    // from a handler would wait for the handler's own thread.
    void stop();  // connections are refused from now on

    std::string url(const std::string& path = "") const;
    // Hands out a copy made under the lock, as connections may add to the record meanwhile.
    std::vector<Received> received() const;

private:
    void accept(int listener);
    void serve(int connection);

    const Handler m_handler;
    // 0 until the first start, then the same port for the object's whole life.
    int m_port = 0;
    // -1 while stopped.
    std::atomic<int> m_listener = -1;
    std::thread m_thread;
    mutable std::mutex m_mutex;
    std::vector<Received> m_received;
    // Needs no lock, as only that one thread adds, joins and clears them.
    std::vector<std::thread> m_connections; // of the accepting thread
    std::vector<int> m_open;                // guarded
};

inline LoopbackServer::LoopbackServer(Handler handler)
    : m_handler(std::move(handler)) {
    start();
}

inline void LoopbackServer::start() {
    const int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const int on = 1;
    setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(static_cast<uint16_t>(m_port));
    socklen_t size = sizeof address;
    // A test without its server makes no sense, so a port that cannot be had ends the whole
    // process.
    if (bind(listener, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(listener, 64) != 0)
        abort();
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    m_port = ntohs(address.sin_port);
    // stop() empties this member, so the accepting thread gets the descriptor as a value of its
    // own.
    m_listener = listener;
    m_thread = std::thread([this, listener] { accept(listener); });
}

inline void LoopbackServer::stop() {
    const int listener = m_listener.exchange(-1);
    if (listener == -1) return;
    // Closing alone would not reliably wake a thread that is blocked in accept4(); shutting the
    // socket down does.
    shutdown(listener, SHUT_RDWR);
    m_thread.join();
    close(listener);
}

inline std::string LoopbackServer::url(const std::string& path) const {
    return "http://127.0.0.1:" + std::to_string(m_port) + path;
}

inline std::vector<LoopbackServer::Received> LoopbackServer::received() const {
    std::lock_guard lock(m_mutex);
    return m_received;
}

inline void LoopbackServer::accept(int listener) {
    while (true) {
        const int connection = ::accept4(listener, nullptr, nullptr, SOCK_CLOEXEC);
        // Reached when stop() shuts the listener, and on any other error of accept4().
        if (connection == -1) break;
        {
            std::lock_guard lock(m_mutex);
            m_open.push_back(connection);
        }
        m_connections.emplace_back([this, connection] { serve(connection); });
    }
    {
        // Connections blocked in recv() or send() wake up with an end or an error, and serve()
        // then runs to its end. Without this a stalled client would hold up the joins below for
        // ever.
        std::lock_guard lock(m_mutex);
        for (const int connection : m_open)
            shutdown(connection, SHUT_RDWR);
    }
    for (std::thread& connection : m_connections)
        connection.join();
    m_connections.clear();
}

namespace loopback {

// False when the other side went away.
inline bool readUntil(int connection, std::string& text, const std::function<bool()>& complete) {
    char buffer[16384];
    // Asks before it reads, so bytes that are already in text can be enough and no recv() blocks
    // for data that will not come.
    while (!complete()) {
        const ssize_t count = recv(connection, buffer, sizeof buffer, 0);
        if (count <= 0) return false;
        text.append(buffer, static_cast<size_t>(count));
    }
    return true;
}

inline LoopbackServer::Received parseHead(const std::string& head) {
    LoopbackServer::Received request;
    const size_t space = head.find(' ');
    request.method = head.substr(0, space);
    request.path = head.substr(space + 1, head.find(' ', space + 1) - space - 1);
    // line stands on the line end in front of a header, so the header starts two characters
    // further on.
    for (size_t line = head.find("\r\n"); line + 2 < head.size();) {
        const size_t end = std::min(head.find("\r\n", line + 2), head.size());
        const std::string header = head.substr(line + 2, end - line - 2);
        const size_t colon = header.find(": ");
        std::string name = header.substr(0, colon);
        // Header names may come in any case; small letters let "Content-Length" be found as
        // "content-length".
        std::ranges::transform(name, name.begin(), [](unsigned char c) { return std::tolower(c); });
        // A line without ": " is skipped, and a name that comes twice keeps its last value.
        if (colon != header.npos) request.headers[name] = header.substr(colon + 2);
        line = end;
    }
    return request;
}

inline void sendAll(int connection, std::string_view text) {
    while (!text.empty()) {
        const ssize_t count = send(connection, text.data(), text.size(), MSG_NOSIGNAL);
        if (count <= 0) return;
        text.remove_prefix(static_cast<size_t>(count));
    }
}

} // namespace loopback

inline void LoopbackServer::serve(int connection) {
    std::string text;
    size_t headEnd = 0;
    if (loopback::readUntil(connection, text,
                            [&] { return (headEnd = text.find("\r\n\r\n")) != text.npos; })) {
        Received request = loopback::parseHead(text.substr(0, headEnd));
        const size_t length = std::strtoul(request.headers["content-length"].c_str(), nullptr, 10);
        // Reading may have run past the head, and what is left is the beginning of the body.
        text.erase(0, headEnd + 4);
        // A client that sends this header holds its body back until it is told to go on.
        if (request.headers["expect"] == "100-continue")
            loopback::sendAll(connection, "HTTP/1.1 100 Continue\r\n\r\n");
        loopback::readUntil(connection, text, [&] { return text.size() >= length; });
        request.body = text;
        {
            std::lock_guard lock(m_mutex);
            // Recorded before the reply goes out, so a test that has seen the answer also finds
            // the request.
            m_received.push_back(request);
        }
        const Reply reply = m_handler(request);
        std::string head = "HTTP/1.1 " + std::to_string(reply.status) + " x\r\nConnection: close\r\n";
        // Without a length the client can only take the end of the connection for the end of the
        // body, and a trickling reply does not come to that by itself.
        if (!reply.trickle) head += "Content-Length: " + std::to_string(reply.body.size()) + "\r\n";
        for (const std::string& header : reply.headers)
            head += header + "\r\n";
        loopback::sendAll(connection, head + "\r\n");
        // The announced length is that of the full body, so after half of it, 5 of 10 bytes for
        // example, the client goes on waiting.
        loopback::sendAll(connection,
                          std::string_view(reply.body).substr(0, reply.body.size() / (reply.stall ? 2 : 1)));
        // A condition that is never true keeps the connection open until the client leaves or the
        // server stops.
        if (reply.stall) loopback::readUntil(connection, text, [] { return false; });
        // One byte every 5 milliseconds, so the client never sees the line fall silent. It ends
        // when send() fails, after the client or stop() has shut the connection.
        while (reply.trickle && send(connection, "x", 1, MSG_NOSIGNAL) == 1)
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    // The erase and the close belong under one lock: the number may be reused as soon as it is
    // closed, and accept() must not shut a stranger's socket.
    std::lock_guard lock(m_mutex);
    std::erase(m_open, connection);
    close(connection);
}
