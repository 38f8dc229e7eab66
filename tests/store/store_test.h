#pragma once

#include "gamedata/DataGame.h"
#include "gamedata/Texts.h"
#include "store/IapLayer.h"
#include "store/IapManager.h"
#include "tests/net/net_test.h"
#include "tests/platform/java_calls.h"

class StoreTest : public NetTest {
protected:
    using Purchases = DesktopJava::Purchases;

    void startOn(const std::string& store) { start({.device = {.store = store}}); }
    static IapManager& iap() { return *IapManager::getInstance(); }
    // From now on Google Play names this price for everything, and has just told so.
    void storeNames(const std::string& price) {
        nameAllPrices(price);
        run(0.2);
    }
    static IAPState overlay() { return IapLayer::getInstance()->getState(); }
};
