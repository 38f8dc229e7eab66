#include "net/BuildAddresses.h"

#include <utility>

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
}
