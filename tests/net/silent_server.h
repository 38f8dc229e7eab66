#pragma once

#include <algorithm>

#include "base/http.h"
#include "net/RequestFacts.h"
#include "net/RequestTable.h"

// For tests that only care whether a request goes out: the player is logged in at a server that is down.
struct SilentServer {
    SilentServer() {
        Url_HttpClient = "http://server";
        PublicKey = "KEY";
        engine::HttpClient::script({.urlPart = Url_HttpClient, .status = -1});
    }

    static int requests(RequestNetEnum kind) {
        const std::string url = Url_HttpClient + findRequestKind(kind)->path;
        return static_cast<int>(
            std::ranges::count(engine::HttpClient::sent(), url, &engine::HttpRequest::url));
    }
};
