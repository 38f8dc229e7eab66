#pragma once

#include <string>
#include <vector>

#include "core/JavaSide.h"

// A static method of the Java class that wraps Facebook's kit.
#define FACEBOOK_METHOD(name, signature)                                                                     \
    JavaMethod{APP_PACKAGE "EasyPluginFacebook", name, signature, "EasyPluginFacebook-" name " error"}

// Requests from the player to friends. The Java side has no method for them, so none goes out.
struct FBRequest {
    static void SendRequestWithFriendsIDs(const std::vector<std::string>&) {}
};
