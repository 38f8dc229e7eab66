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
    static IAPState overlay() { return IapLayer::getInstance()->getState(); }
};
