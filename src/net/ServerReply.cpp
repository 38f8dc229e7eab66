#include "net/ServerReply.h"

#include "base/misfits.h"

ServerReply::ServerReply(const MessageHttp* message)
    : m_answered(message->responseCode == MessageHttp::kOk)
    , m_refused(m_answered && message->responseData.starts_with("errorcode "))
    , m_document(std::make_shared<rapidjson::Document>()) {
    if (m_answered) engine::json::parse(message->responseData, *m_document, "reply");
}

std::optional<int> ServerReply::result(std::optional<int> omitted, std::string_view key) const {
    if (!readable()) return {};
    const rapidjson::Value name(rapidjson::StringRef(key.data(), key.size()));
    return root().HasMember(name) ? integer(key) : omitted;
}

std::optional<int> ServerReply::integer(std::string_view key) const {
    const rapidjson::Value& value = (*this)[key];
    return engine::json::fits(value, value.IsInt()) ? std::optional(value.GetInt()) : std::nullopt;
}

std::optional<std::string> ServerReply::text(std::string_view key) const {
    const rapidjson::Value& value = (*this)[key];
    if (!engine::json::fits(value, value.IsString())) return {};
    return value.GetString();
}

void ServerReply::post(const char* name, bool withDocument) const {
    dk::MessageBase message(name);
    if (withDocument) {
        message.data = static_cast<rapidjson::Value*>(m_document.get());
        message.owner = m_document; // the message may have to wait for a commit
    }
    dk::MessageCenter::getInstance()->postMessage(name, &message);
}
