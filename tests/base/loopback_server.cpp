/*
 * Serves HTTP over plain sockets on 127.0.0.1. start() opens the listener and a thread that
 * accepts; every connection then gets a thread of its own, which reads one request, records it,
 * asks the handler and sends the reply. stop() works the other way round: shutting the listener
 * ends the accept loop, which shuts the open connections and joins their threads before it ends
 * itself.
 */
#include "tests/base/loopback_server.h"

#include <algorithm>
#include <cctype>

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

LoopbackServer::LoopbackServer(Handler handler)
    : m_handler(std::move(handler)) {
    start();
}

// The first time m_port is 0 and the system picks a free port, which getsockname() reads back.
// Later starts ask for that same port, so addresses handed out earlier stay valid.
void LoopbackServer::start() {
    const int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const int on = 1;
    // Lets the port be bound again while old connections still linger in the system after a stop.
    setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(static_cast<uint16_t>(m_port));
    socklen_t size = sizeof address;
    if (bind(listener, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(listener, 64) != 0)
        abort();
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    m_port = ntohs(address.sin_port);
    m_listener = listener;
    m_thread = std::thread([this, listener] { accept(listener); });
}

void LoopbackServer::stop() {
    // Swapping in -1 makes a second stop() return at once, so the destructor may follow an
    // explicit call.
    const int listener = m_listener.exchange(-1);
    if (listener == -1) return;
    // Wakes the thread blocked in accept4(). The descriptor is closed only after the join, since
    // its number could otherwise be given to something else while that thread still uses it.
    shutdown(listener, SHUT_RDWR);
    m_thread.join();
    close(listener);
}

std::string LoopbackServer::url(const std::string& path) const {
    return "http://127.0.0.1:" + std::to_string(m_port) + path;
}

std::vector<LoopbackServer::Received> LoopbackServer::received() const {
    std::lock_guard lock(m_mutex);
    return m_received;
}

void LoopbackServer::accept(int listener) {
    while (true) {
        const int connection = ::accept4(listener, nullptr, nullptr, SOCK_CLOEXEC);
        if (connection == -1) break;
        {
            std::lock_guard lock(m_mutex);
            // Listed before its thread starts, so serve() finds the entry when it comes to erase
            // it.
            m_open.push_back(connection);
        }
        m_connections.emplace_back([this, connection] { serve(connection); });
    }
    {
        // The lock is let go before the joins below, because each serve() needs it to finish.
        std::lock_guard lock(m_mutex);
        for (const int connection : m_open)
            shutdown(connection, SHUT_RDWR);
    }
    for (std::thread& connection : m_connections)
        connection.join();
    m_connections.clear();
}

namespace {

// False when the other side went away.
bool readUntil(int connection, std::string& text, const std::function<bool()>& complete) {
    char buffer[16384];
    while (!complete()) {
        const ssize_t count = recv(connection, buffer, sizeof buffer, 0);
        // Zero means that the other side closed, a negative count an error.
        if (count <= 0) return false;
        text.append(buffer, static_cast<size_t>(count));
    }
    return true;
}

LoopbackServer::Received parseHead(const std::string& head) {
    LoopbackServer::Received request;
    const size_t space = head.find(' ');
    request.method = head.substr(0, space);
    // For "GET /in HTTP/1.1" the spaces are at 3 and 7, so the path starts at 4 and is 7 - 3 - 1 =
    // 3 long.
    request.path = head.substr(space + 1, head.find(' ', space + 1) - space - 1);
    for (size_t line = head.find("\r\n"); line + 2 < head.size();) {
        // The head comes without its closing blank line, so the last header has no line end after
        // it and runs to the end of the text.
        const size_t end = std::min(head.find("\r\n", line + 2), head.size());
        const std::string header = head.substr(line + 2, end - line - 2);
        const size_t colon = header.find(": ");
        std::string name = header.substr(0, colon);
        std::ranges::transform(name, name.begin(), [](unsigned char c) { return std::tolower(c); });
        if (colon != header.npos) request.headers[name] = header.substr(colon + 2);
        line = end;
    }
    return request;
}

void sendAll(int connection, std::string_view text) {
    while (!text.empty()) {
        // send() may take only a part, hence the loop. MSG_NOSIGNAL turns a vanished client into
        // an error instead of a signal that ends the process.
        const ssize_t count = send(connection, text.data(), text.size(), MSG_NOSIGNAL);
        if (count <= 0) return;
        text.remove_prefix(static_cast<size_t>(count));
    }
}

} // namespace

void LoopbackServer::serve(int connection) {
    std::string text;
    size_t headEnd = 0;
    if (readUntil(connection, text, [&] { return (headEnd = text.find("\r\n\r\n")) != text.npos; })) {
        Received request = parseHead(text.substr(0, headEnd));
        // Without the header the lookup adds an empty entry, which reads as 0, and no body is
        // awaited.
        const size_t length = std::strtoul(request.headers["content-length"].c_str(), nullptr, 10);
        text.erase(0, headEnd + 4);
        if (request.headers["expect"] == "100-continue") sendAll(connection, "HTTP/1.1 100 Continue\r\n\r\n");
        readUntil(connection, text, [&] { return text.size() >= length; });
        request.body = text;
        {
            std::lock_guard lock(m_mutex);
            m_received.push_back(request);
        }
        // Called without the lock, so several handlers can run at once and a handler may itself
        // call received().
        const Reply reply = m_handler(request);
        std::string head = "HTTP/1.1 " + std::to_string(reply.status) +
                           " x\r\nConnection: close\r\nContent-Length: " + std::to_string(reply.body.size()) +
                           "\r\n";
        for (const std::string& header : reply.headers)
            head += header + "\r\n";
        sendAll(connection, head + "\r\n");
        sendAll(connection,
                std::string_view(reply.body).substr(0, reply.body.size() / (reply.stall ? 2 : 1)));
        if (reply.stall) readUntil(connection, text, [] { return false; });
    }
    // Erasing and closing under one lock keeps accept() from shutting a descriptor that is already
    // closed.
    std::lock_guard lock(m_mutex);
    std::erase(m_open, connection);
    close(connection);
}
