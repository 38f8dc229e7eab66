#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "net/RequestKinds.h"

struct RequestProperty;

enum DynamicCodeType : int {
    DynamicCode_None = 0,
    DynamicCode_Login = 1,  // keyed by the login key; empty while nobody is logged in
    DynamicCode_Device = 2, // keyed by the identity of the device
};

// Writes requests to the game server: who asks, the one-time code, what is known of the device, then the
// parameters. Values go in as they are; the server relies on it. The statistics log begins its records in the
// same way.
class NetDataBase {
public:
    // The request of a kind, as its row of the table says. Null when there is nothing to send.
    static std::unique_ptr<RequestProperty> getRequestProperty(RequestNetEnum kind, Parameters* parameters);

    // Answers the moment that the text carries, in milliseconds since 1970.
    static int64_t addCommonData(std::string& text, DynamicCodeType type);
    // `facebookId` "null" stands for the player's own.
    static void addOptionData(std::string& text, std::string facebookId, bool withPicture);
    static void addAdditionalData(std::string& text, const Parameters* parameters);

    static std::string getDynamicCode(DynamicCodeType type, int64_t clientTime);

private:
    static std::string getDynamicCodeWithUDID(int64_t clientTime);
};
