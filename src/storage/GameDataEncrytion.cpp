/*
 * Keeps named values in the settings store as Base64 text, each beside a SHA-1 digest, and checks
 * that digest when a value is read back. The typed savers turn their value into text and end in
 * SaveData, which writes both entries, flushes and renews the MD5 file over the whole store. The
 * typed getters come back through GetStringData and GetData. The state lies in the settings store
 * and the MD5 file, not in the object.
 */
#include "storage/GameDataEncrytion.h"

#include <algorithm>

#include "base/base64.h"
#include "base/files.h"
#include "base/settings.h"
#include "core/Logger.h"
#include "core/Singleton.h"
#include "core/codes/Md5.h"
#include "core/codes/Sha1.h"
#include "core/text/CommonHelper.h"

namespace Common {

using engine::Bytes;
using engine::Files;
using engine::Settings;

namespace {

const unsigned char* bytesOf(const std::string& text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

std::string encode(const std::string& text) {
    return base64_encode(bytesOf(text), static_cast<unsigned>(text.size()));
}

// `key` is the name already encoded, so this encodes it a second time: the name "a" becomes
// "YQ==", and its digest lies under the encoded form of "YQ==.Verify".
std::string digestKey(const std::string& key) {
    return encode(key + ".Verify");
}

std::string storeDigest() {
    return MD5::md5(Files::readText(Settings::path()));
}

std::string digestFile() {
    return Files::writablePath() + "MD5";
}

} // namespace

GameDataEncrytion* GameDataEncrytion::GetInstance() {
    return Singleton<GameDataEncrytion>::getInstance();
}

void GameDataEncrytion::SaveData(const std::string& name, const std::string& value) {
    const std::string key = encode(name), text = encode(value);
    // The digest covers the encoded key and the plain value: SaveData("a", "5") hashes "YQ==5",
    // while the stored text is "NQ==". GetData has to join the same two parts, or nothing saved
    // would verify.
    const Digest digest = GetSHA1Digest(key, value);
    Settings::setBytes(key, Bytes(text.begin(), text.end()));
    Settings::setBytes(digestKey(key), Bytes(digest.begin(), digest.end()));
    // The flush must come before SaveMD5, because storeDigest reads the settings file itself and
    // could otherwise sum up older contents.
    Settings::flush();
    SaveMD5();
}

void GameDataEncrytion::SaveIntData(const std::string& name, int value) {
    SaveData(name, CommonHelper::Int2String(value));
}
void GameDataEncrytion::SaveLongData(const std::string& name, long value) {
    SaveData(name, CommonHelper::Long2String(value));
}
void GameDataEncrytion::SaveFloatData(const std::string& name, float value) {
    SaveData(name, CommonHelper::Float2String(value));
}
void GameDataEncrytion::SaveBoolData(const std::string& name, bool value) {
    SaveIntData(name, value);
}
void GameDataEncrytion::SaveStringData(const std::string& name, const std::string& value) {
    SaveData(name, value);
}

bool GameDataEncrytion::GetData(const std::string& name, std::string& value) {
    const std::string key = encode(name);
    const Bytes stored = Settings::getBytes(key);
    if (stored.empty()) {
        Logger::log_warn("GetData can not find data! Name = %s", key.c_str());
        return false;
    }
    value = base64_decode(std::string(stored.begin(), stored.end()));
    if (value.empty()) return false;
    const Digest digest = GetSHA1Digest(key, value);
    if (VerifyUserData(Settings::getBytes(digestKey(key)), Bytes(digest.begin(), digest.end()))) {
        Logger::log_info("Data verify right! Name = %s", key.c_str());
        return true;
    }
    Logger::log_warn("Data verify wrong! Name = %s", key.c_str());
    // The decoded text is dropped, so that a caller who ignores the result doesn't go on with a
    // value that failed the check.
    value.clear();
    return false;
}

GameDataEncrytion::Found<int> GameDataEncrytion::GetIntData(const std::string& name) {
    const auto [text, found] = GetStringData(name);
    return {CommonHelper::String2Int(text), found};
}
GameDataEncrytion::Found<long> GameDataEncrytion::GetLongData(const std::string& name) {
    const auto [text, found] = GetStringData(name);
    return {CommonHelper::String2Long(text), found};
}
GameDataEncrytion::Found<float> GameDataEncrytion::GetFloatData(const std::string& name) {
    const auto [text, found] = GetStringData(name);
    return {CommonHelper::String2Float(text), found};
}
GameDataEncrytion::Found<bool> GameDataEncrytion::GetBoolData(const std::string& name) {
    const auto [number, found] = GetIntData(name);
    return {number != 0, found};
}
GameDataEncrytion::Found<std::string> GameDataEncrytion::GetStringData(const std::string& name) {
    std::string value;
    const bool found = GetData(name, value);
    return {value, found};
}

GameDataEncrytion::Digest GameDataEncrytion::GetSHA1Digest(const std::string& key, const std::string& value) {
    CSHA1 hash;
    // Hashing the key along with the value ties the two together: a value and digest copied under
    // another key no longer match.
    for (const std::string* part : {&key, &value})
        hash.Update(bytesOf(*part), static_cast<unsigned>(part->size()));
    hash.Final();
    Digest digest;
    hash.GetHash(digest.data());
    return digest;
}

bool GameDataEncrytion::VerifyUserData(const Bytes& a, const Bytes& b) {
    return DataCMP(a, b, Digest().size());
}

bool GameDataEncrytion::DataCMP(const Bytes& a, const Bytes& b, size_t n) {
    // Both lengths are tested first, since std::equal would read past the end of a shorter range.
    // Bytes after the first n are ignored.
    return a.size() >= n && b.size() >= n && std::equal(a.begin(), a.begin() + n, b.begin());
}

bool GameDataEncrytion::SaveMD5() {
    if (Files::write(digestFile(), storeDigest())) return true;
    Logger::log_error("Can not write MD5 data to file!");
    return false;
}

bool GameDataEncrytion::VerifyMD5() {
    const auto stored = Files::readBytes(digestFile());
    if (!stored) {
        Logger::log_error("Can not open MD5 data file!");
        return false;
    }
    // Only the first line is compared, so a newline at the end of the file does no harm.
    const std::string line(stored->begin(), std::find(stored->begin(), stored->end(), '\n'));
    return line == storeDigest();
}

} // namespace Common
