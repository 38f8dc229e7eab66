#include "net/BuildAddresses.h"

#include "base/settings.h"
#include "net/ServerDataManager.h"

namespace {

ServiceAddresses& current() {
    static ServiceAddresses addresses{GAME_SERVER_URL, COUNTRY_SERVICE_URL, UPDATE_SERVICE_URL};
    return addresses;
}

} // namespace

const ServiceAddresses& serviceAddresses() {
    return current();
}

void setServiceAddresses(ServiceAddresses addresses) {
    current() = std::move(addresses);
    constexpr const char* kKey = ServerDataManager::kConfirmedAddressKey;
    if (engine::Settings::has(kKey) && engine::Settings::getText(kKey) != current().gameServer)
        engine::Settings::remove(kKey);
}
