#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

struct HttpRequest {
    enum class Method { Get, Post };

    Method method = Method::Get;
    std::string url;
    std::vector<std::string> headers; // "Name: value"
    std::string body;
    std::string tag; // comes back with the reply
};

struct HttpResponse {
    bool ok = false; // an HTTP answer came, whatever its status
    int status = -1; // -1 without an answer
    std::string body;
    std::string error; // why there is no answer
    HttpRequest request;
};

// Requests to servers, from any thread. Each completion runs exactly once, on the game thread, in a
// later frame, never inside the sending call. Certificates are checked. 30 s to connect, 60 s without
// data, 90 s in all and a body above 32 MB end a request without an answer.
class HttpClient {
public:
    using Completion = std::function<void(const HttpResponse&)>;

    static void send(HttpRequest request, Completion completion = {});        // beside all others
    static void sendInOrder(HttpRequest request, Completion completion = {}); // one after the other

    // What a test answers in place of the network. The first rule whose `urlPart` occurs in the
    // address counts; with any rule set, an address without one finds no connection. Downloads are
    // answered in the same way.
    struct Script {
        std::string urlPart;
        int status = 200; // -1: no connection
        std::string body;
        int delayFrames = 0;                                   // kNever: it hangs
        std::function<std::string(const HttpRequest&)> answer; // makes the body, if set
        std::function<Script(const HttpRequest&)> choose; // if set, makes the rule when the request is sent
    };
    static constexpr int kNever = -1;
    static void script(Script rule);
    static void clearScript();
    static std::vector<HttpRequest> sent(); // while scripted
};

// Addresses and form bodies: everything but letters, digits and "-_.~" as %XX.
std::string urlEncode(std::string_view text);

} // namespace engine
