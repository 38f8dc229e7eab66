#pragma once

#include <cstdint>
#include <string>

// SHA-1 in the cycle of reset, update, final.
class CSHA1 {
public:
    static constexpr int kDigestSize = 20, kBlockSize = 64;

    enum ReportType : unsigned char { Hexadecimal, Decimal };

    CSHA1() { Reset(); }

    void Reset();
    void Update(const unsigned char* data, unsigned int len);
    void Final(); // the state is wiped; the digest stays until the next one
    void GetHash(unsigned char* out) const;
    // Appends the digest to the text in `out`, bytes parted by blanks.
    void ReportHash(char* out, unsigned char type) const;
    bool HashFile(const char* path); // false when it can't be read; Final is the caller's

    // Works one block of 64 bytes into five state words; a new digest starts from kInitialState.
    static void Transform(uint32_t* state, const unsigned char* block);
    static const uint32_t kInitialState[5];

private:
    uint32_t m_state[5];
    uint64_t m_bits;
    unsigned char m_buffer[kBlockSize];
    unsigned char m_digest[kDigestSize] = {};
};

// HMAC over it.
class CHMAC_SHA1 : public CSHA1 {
public:
    void HMAC_SHA1(const unsigned char* text, int text_len, const unsigned char* key, int key_len,
                   unsigned char* digest);
};

namespace dk {

// Digest of a text as hexadecimal digits. The caller fills the block, says how much and has it worked
// in; SHA_GO does all of that.
class SHA1 {
public:
    SHA1() { SHAInit(); }
    virtual ~SHA1() = default;

    void SHAInit();
    void AddDataLen(int n); // bytes that now stand in the block
    void ProcessMessageBlock();
    void PadMessage();
    // 40 lower-case digits and a zero byte into `out`; 0 when an argument is null, else 1.
    int SHA_GO(const char* text, char* out);

private:
    uint32_t m_state[5];
    uint64_t m_bits;
    unsigned char m_block[CSHA1::kBlockSize];
    int m_used;
};

} // namespace dk
