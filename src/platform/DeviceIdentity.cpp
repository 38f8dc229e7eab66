#include "platform/DeviceIdentity.h"

#include <mutex>

#include "base/random.h"
#include "base/settings.h"
#include "platform/JavaSide.h"

namespace {

constexpr char kKey[] = "Auto_OpenUDID";

// From the system's random source: Java may ask before anybody has seeded the general generator, and
// devices that started in the same second would then share one account.
std::string makeIdentity() {
    std::string identity(32, 'A');
    for (char& letter : identity) {
        uint32_t random = 0;
        engine::Random::entropy(&random, sizeof random);
        letter = static_cast<char>('A' + random % 26);
    }
    return identity;
}

} // namespace

std::string DKCountly::getOpenUDID() {
    static std::mutex mutex; // the game thread and Java must not make two identities
    const std::lock_guard lock(mutex);
    std::string identity = engine::Settings::getText(kKey);
    if (!identity.empty()) return identity;
    identity = JavaMethod{AppActivity, "getOpenUDID", "()Ljava/lang/String;", "getOpenUDID error"}.text();
    if (!identity.empty()) return identity;
    identity = makeIdentity();
    engine::Settings::setText(kKey, identity);
    return identity;
}
