/*
 * Opens a link's page by using the enum value as index, so the addresses must keep the enum's
 * order.
 */
#include "store/screens/StoreLinks.h"

#include "platform/PlatformInterface.h"

void openStoreLink(StoreLink link) {
    constexpr const char* kAddresses[] = {POLICY_ADDRESS "privacy.html", POLICY_ADDRESS "terms.html",
                                          SUBSCRIPTION_HELP_ADDRESS, SUBSCRIPTION_ADDRESS};
    PlatformInterface::gotoUrl(kAddresses[static_cast<int>(link)]);
}
