#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>

enum RequestNetEnum : int;
struct MessageHttp;
struct RequestProperty;

enum DynamicCodeType : int {
    DynamicCode_None = 0,
    DynamicCode_Login = 1,  // keyed by the login key; empty while nobody is logged in
    DynamicCode_Device = 2, // keyed by the identity of the device
};

// Writes requests to the game server: who asks, the one-time code, what is known of the device, then the
// parameters. Values go in as they are; the server relies on it. Those who write requests of some kinds and
// read their replies derive from it.
class NetDataBase {
public:
    virtual ~NetDataBase() = default;

    // Null when there is nothing to send. The address is left to those who know the kind's path.
    virtual std::unique_ptr<RequestProperty>
    getRequestProperty(RequestNetEnum kind, std::map<std::string, std::string>* parameters);
    virtual void handleData(const RequestProperty*, const MessageHttp*) {}
    virtual void handleNetDisable(RequestNetEnum) {} // a request could not go out

    // Answers the moment that the text carries, in milliseconds since 1970.
    virtual int64_t addCommonData(std::string& text, DynamicCodeType type);
    // `facebookId` "null" stands for the player's own.
    virtual void addOptionData(std::string& text, std::string facebookId, bool withPicture);
    virtual void addAdditionalData(std::string& text, const std::map<std::string, std::string>* parameters);

    virtual std::string getDynamicCode(DynamicCodeType type, int64_t clientTime) const;

    // For texts that no handler of a request writes, such as the statistics log's.
    static int64_t SAddCommonData(std::string& text, DynamicCodeType type);
    static void SAddOptionData(std::string& text, const std::string& facebookId, bool withPicture);

private:
    virtual std::string getDynamicCodeWithUDID(int64_t clientTime) const;
    static NetDataBase* initStaticOject();
};
