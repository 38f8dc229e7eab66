#pragma once

#include <string>

#include "core/codes/Rijndael.h"

namespace Common {

struct ctx_aes {
    int Nb = 4; // words of a block
    int Nk = 0; // words of the key
    int Nr = 0; // rounds
    CRijndael cipher;
};

// AES-128 of whole texts in ECB, with the filling of PKCS #7.
class InnerAES {
public:
    // 0, or a negative number with its text in `err`. The key has 16, 24 or 32 bytes; the first 16 count.
    int encrypt4aes(const std::string& in, const std::string& key, std::string& out, std::string& err);
    int decrypt4aes(const std::string& in, const std::string& key, std::string& out, std::string& err);

    // `*len` is the length of the input, then that of the output. -1: no input; -2: no whole blocks;
    // -3: wrong filling, with all that was deciphered in `out`.
    int aes_encrypt_with_known_key(const char* in, unsigned int* len, const unsigned char* key,
                                   std::string& out);
    int aes_decrypt_with_known_key(const char* in, unsigned int* len, const unsigned char* key,
                                   std::string& out);

    void aes_init(ctx_aes* ctx, int keylen, const unsigned char* key);
    void aes_cipher(ctx_aes* ctx, const unsigned char* in, unsigned char* out); // one block
    void aes_invcipher(ctx_aes* ctx, const unsigned char* in, unsigned char* out);
};

} // namespace Common
