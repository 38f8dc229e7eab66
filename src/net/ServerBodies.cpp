#include "base/json.h"
#include "core/text/Text.h"
#include "net/ServerDataManager.h"
#include "net/ServerRecords.h"

// How queries and replies travel: packed, as Base64 whose signs need no escaping in a form.

namespace json = engine::json;

void ServerDataManager::compressRequestData(RequestProperty* request) {
    request->requestData =
        "iscompress=1&data=" + dk::url_custom_encode(dk::strZipCompressBase64(request->requestData));
}

void ServerDataManager::uncompressResponseData(MessageHttp* reply) {
    const bool plain = reply->responseData.find("iscompress") == std::string::npos; // spares a parse
    if (reply->responseCode != MessageHttp::kOk || plain) return;
    json::Document body;
    if (!json::parse(reply->responseData, body, "reply")) return;
    const json::Value& packed = json::member(body, "iscompress");
    const json::Value& data = json::member(body, "data");
    if (!packed.IsInt() || packed.GetInt() != 1 || !data.IsString()) return;
    reply->responseData = dk::strZipUnCompressBase64(dk::url_custom_decode(data.GetString()));
}
