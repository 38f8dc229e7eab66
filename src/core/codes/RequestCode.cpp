#include "core/codes/RequestCode.h"

#include <cstdint>
#include <cstring>
#include <string>

#include "core/codes/Base32.h"
#include "core/codes/Sha1.h"

int generateCode(const char* key, unsigned long counter) {
    constexpr size_t kLongestKey = 160;
    constexpr int kCodes = 1000000; // six digits

    std::string text = key;
    if (text.empty() || text.size() > kLongestKey) return -1;
    text.erase(text.find_last_not_of('=') + 1); // padding says nothing
    unsigned char secret[kLongestKey + 1] = {};
    if (base32DecodeSecret(text.c_str(), secret, kLongestKey) < 0) return -1;
    // The server, too, reads the key up to its first zero byte.
    const int secretSize = static_cast<int>(std::strlen(reinterpret_cast<const char*>(secret)));

    unsigned char challenge[8];
    for (int i = 0; i < 8; ++i)
        challenge[i] = static_cast<unsigned char>(static_cast<uint64_t>(counter) >> (56 - 8 * i));
    unsigned char digest[CSHA1::kDigestSize];
    CHMAC_SHA1().HMAC_SHA1(challenge, sizeof challenge, secret, secretSize, digest);

    const unsigned char* chosen = digest + (digest[CSHA1::kDigestSize - 1] & 15);
    const uint32_t number = (chosen[0] & 0x7fu) << 24 | chosen[1] << 16 | chosen[2] << 8 | chosen[3];
    return static_cast<int>(number % kCodes);
}
