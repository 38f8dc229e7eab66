/*
 * Keeps the player's name and id number in the settings store, each enciphered with AES and then
 * written as base64 text. Reading undoes the two steps in reverse. Both values share one key, the
 * MD5 of SavePassPhrase and a random salt that lies in the same store.
 */
#include "social/AntiAddictionManager.h"

#include "base/base64.h"
#include "base/settings.h"
#include "core/codes/EncrypHandler.h"
#include "core/codes/Md5.h"
#include "core/text/Text.h"
#include "storage/BuildKeys.h"

using engine::Settings;

namespace {

constexpr char kName[] = "AntiAddictionManager_Key_UserName";
constexpr char kIdNumber[] = "AntiAddictionManager_Key_IdNumber";
constexpr char kSalt[] = "AntiAddictionManager_Key_Salt";

// The key is this installation's own, and can't be had from the settings store alone.
Common::AES cipher() {
    // Made once, on first use. A new salt would leave both stored values undecipherable.
    if (!Settings::has(kSalt)) Settings::setText(kSalt, dk::randStr(32));
    Common::AES aes;
    aes.SetKey(Common::MD5::md5(SavePassPhrase + Settings::getText(kSalt)));
    return aes;
}

void write(const char* key, const std::string& text) {
    const std::string sealed = text.empty() ? "" : cipher().EncryptionString(text);
    Settings::setText(key, base64_encode(reinterpret_cast<const unsigned char*>(sealed.data()),
                                         static_cast<unsigned>(sealed.size())));
}

// What can't be deciphered reads as empty, and the player registers again.
std::string read(const char* key) {
    const std::string sealed = base64_decode(Settings::getText(key));
    // The salt is tested before cipher() is called, which would otherwise store a new one just to
    // fail with it.
    if (sealed.empty() || !Settings::has(kSalt)) return "";
    try {
        return cipher().DecryptionString(sealed);
    } catch (...) {
        return "";
    }
}

} // namespace

void AntiAddictionManager::saveUserInfo(const std::string& name, const std::string& idNumber) {
    write(kName, name);
    write(kIdNumber, idNumber);
}

void AntiAddictionManager::getUserInfo(std::string& name, std::string& idNumber) {
    name = read(kName);
    idNumber = read(kIdNumber);
}
