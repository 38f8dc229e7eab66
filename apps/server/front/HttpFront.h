#pragma once

#include <memory>
#include <string>

namespace standin {

class Server;

// Puts a server behind real HTTP on the loopback address, in threads of its own, for as long as it lives.
class HttpFront {
public:
    explicit HttpFront(Server& server, int port = 0); // 0: a free one. Throws when the port can't be had
    ~HttpFront();

    const std::string& address() const { return m_address; } // "http://127.0.0.1:PORT"

private:
    struct Listener;
    std::unique_ptr<Listener> m_listener;
    std::string m_address;
};

} // namespace standin
