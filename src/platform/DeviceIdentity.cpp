/*
 * Takes the device's identity from the settings, else from Java, else makes a random one, all
 * under one lock.
 */
#include "platform/DeviceIdentity.h"

#include <mutex>

#include "base/settings.h"
#include "core/JavaSide.h"
#include "core/text/Text.h"

namespace {

constexpr char kKey[] = "Auto_OpenUDID";

} // namespace

std::string DKCountly::getOpenUDID() {
    static std::mutex mutex; // the game thread and Java must not make two identities
    const std::lock_guard lock(mutex);
    std::string identity = engine::Settings::getText(kKey);
    if (!identity.empty()) return identity;
    identity = JavaMethod{AppActivity, "getOpenUDID", "()Ljava/lang/String;", "getOpenUDID error"}.text();
    if (!identity.empty()) return identity;
    identity = dk::randStr(32);
    // Saved so that the next call finds it in the settings and makes no second one.
    engine::Settings::setText(kKey, identity);
    return identity;
}
