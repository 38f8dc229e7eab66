#include "front/HttpFront.h"

#include <chrono>
#include <stdexcept>
#include <thread>

#include <httplib.h>

#include "standin/Server.h"

namespace standin {

namespace {

constexpr char kLoopback[] = "127.0.0.1";
constexpr size_t kLongestBody = 4 << 20;
constexpr int kUnavailable = 503; // the nearest to "no connection" once there is one

void carry(const Reply& reply, httplib::Response& response) {
    std::this_thread::sleep_for(std::chrono::duration<double>(reply.delay));
    response.status = reply.status == Reply::kNoConnection ? kUnavailable : reply.status;
    response.set_content(reply.body, "application/json");
}

} // namespace

struct HttpFront::Listener {
    httplib::Server http;
    std::thread thread;
};

HttpFront::HttpFront(Server& server, int port)
    : m_listener(std::make_unique<Listener>()) {
    httplib::Server& http = m_listener->http;
    http.set_payload_max_length(kLongestBody);
    http.set_keep_alive_max_count(1);             // a connection that is kept would hold up the end
    http.set_socket_options([](socket_t socket) { // not the default, with which two servers share a port
        const int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
    http.Get(".*", [&server](const httplib::Request& request, httplib::Response& response) {
        carry(server.handle(request.target, ""), response);
    });
    // Read piece by piece: the library refuses long bodies of forms that it reads itself.
    http.Post(".*", [&server](const httplib::Request& request, httplib::Response& response,
                              const httplib::ContentReader& read) {
        std::string body;
        const auto append = [&body](const char* piece, size_t size) {
            body.append(piece, size);
            return true;
        };
        if (!request.is_multipart_form_data() && read(append))
            carry(server.handle(request.target, body), response);
    });

    if (port == 0)
        port = http.bind_to_any_port(kLoopback);
    else if (!http.bind_to_port(kLoopback, port))
        port = -1;
    if (port < 0) throw std::runtime_error("The server's port is taken");
    m_address = "http://" + std::string(kLoopback) + ":" + std::to_string(port);
    server.offer("update")["url"] = m_address + std::string(kUpdateFiles);

    m_listener->thread = std::thread([&http] { http.listen_after_bind(); });
    while (!http.is_running()) // or a stop that comes at once would be missed
        std::this_thread::yield();
}

HttpFront::~HttpFront() {
    m_listener->http.stop();
    m_listener->thread.join();
}

} // namespace standin
