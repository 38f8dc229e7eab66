#pragma once

#include <cstddef>
#include <cstdint>

// Rijndael with blocks and keys of 16, 24 or 32 bytes; AES is the one with blocks of 16. Misuse throws
// a runtime error.
class CRijndael {
public:
    enum Mode { ECB = 0, CBC = 1, CFB = 2 };
    static constexpr int kMaxBlock = 32;
    static const char sm_chain0[kMaxBlock]; // all zero
    static constexpr char sm_szErrorMsg1[] = "Object not Initialized";
    static constexpr char sm_szErrorMsg2[] = "Data not multiple of Block Size";

    virtual ~CRijndael() = default;

    void MakeKey(const char* key, const char* chain = sm_chain0, int keylength = 16, int blockSize = 16);

    void EncryptBlock(const char* in, char* out);
    void DecryptBlock(const char* in, char* out);

    // Whole blocks; `out` may be `in`. CBC and CFB go on from where the last call ended, until the next
    // MakeKey.
    void Encrypt(const char* in, char* out, size_t n, int mode = ECB);
    void Decrypt(const char* in, char* out, size_t n, int mode = ECB);

private:
    static constexpr int kMaxKeyWords = 8 * 15;

    void check(size_t n) const;
    void chainWith(const char* block, char* out);

    bool m_ready = false;
    int m_blockSize = 0, m_rounds = 0;
    uint32_t m_encryptKeys[kMaxKeyWords] = {}, m_decryptKeys[kMaxKeyWords] = {};
    char m_chain[kMaxBlock];
};
