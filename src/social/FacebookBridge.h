#pragma once

#include "core/JavaSide.h"

// A static method of the Java class that wraps Facebook's kit.
#define FACEBOOK_METHOD(name, signature)                                                                     \
    JavaMethod {                                                                                             \
        APP_PACKAGE "EasyPluginFacebook", name, signature, "EasyPluginFacebook-" name " error"               \
    }
