#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "base/json.h"
#include "net/ServerRecords.h"

// A reply as its handler reads it. Whatever is broken about it, nothing here takes that for a success: a
// reply that failed on its way, or is no JSON object, has no members and says nothing.
//
//     const ServerReply reply(message);
//     const bool granted = reply.saysOrOmits(0) && ...;
//     reply.post(Msg_GetPreventLossAward, granted);
class ServerReply {
public:
    explicit ServerReply(const MessageHttp* message);

    bool readable() const { return m_document->IsObject(); } // answered with a JSON object
    // Tells what became of the request. A "status" that is no number tells nothing.
    bool isVerdict() const { return result(0).has_value() || m_refused; }
    const rapidjson::Value& root() const { return *m_document; } // any JSON; null when there is none

    // The reply's verdict. Nothing when it is unreadable or the member is no integer; `omitted` when the
    // member is missing.
    std::optional<int> result(std::optional<int> omitted = {}, std::string_view key = "status") const;
    bool says(int good, std::string_view key = "status") const { return result({}, key) == good; }
    bool saysOrOmits(int good, std::string_view key = "status") const { return result(good, key) == good; }

    // Members. One that is null counts as missing.
    const rapidjson::Value& operator[](std::string_view key) const {
        return engine::json::member(root(), key);
    }
    bool has(std::string_view key) const { return !(*this)[key].IsNull(); }
    std::optional<int> integer(std::string_view key) const;      // of this very type
    std::optional<std::string> text(std::string_view key) const; // likewise
    bool textOrMissing(std::string_view key) const { return !has(key) || (*this)[key].IsString(); }

    // Tells the screens; the message's data is the document, a `rapidjson::Value`, or null.
    void post(const char* name, bool withDocument) const;

private:
    bool m_answered, m_refused;
    std::shared_ptr<rapidjson::Document> m_document;
};
