#pragma once

#include "social/FacebookData.h"

// The game's door to Facebook. Only the call of the account switch is there yet.
class SorbelFacebookManager {
public:
    static SorbelFacebookManager* getInstance() {
        static SorbelFacebookManager manager;
        return &manager;
    }

    void handleLoginWithChangeAccount() { DataFacebook.reset(); }
};
