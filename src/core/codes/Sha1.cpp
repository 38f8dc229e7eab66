/*
 * Computes SHA-1 digests and keyed digests (HMAC) on top of them. CSHA1 gathers input in a 64-byte
 * buffer, works each full block into five state words and, at the end, pads what is left and
 * writes out the digest. The calls must come as Reset, Update as often as needed, Final, then
 * GetHash or ReportHash. dk::SHA1 keeps its own state and block, but shares the block transform
 * and the padding, and turns a text straight into hexadecimal digits.
 */
#include "core/codes/Sha1.h"

#include <algorithm>
#include <bit>
#include <cstdio>
#include <cstring>

#include "base/files.h"

namespace {

constexpr int kLengthAt = 56; // where the bit length stands in the last block

uint32_t readBigEndian(const unsigned char* bytes) {
    // The first byte is widened to unsigned before the shift, since a byte of 0x80 or more would
    // otherwise reach the sign bit of an int.
    return uint32_t(bytes[0]) << 24 | bytes[1] << 16 | bytes[2] << 8 | bytes[3];
}

void writeBigEndian(uint64_t value, unsigned char* out, int size) {
    // Filled from the last byte back, the lowest eight bits first: 0x01020304 in 4 bytes becomes
    // 01 02 03 04.
    for (int i = size; i-- > 0; value >>= 8)
        out[i] = static_cast<unsigned char>(value);
}

// Ends the message whose last `used` bytes stand in the block.
void pad(uint32_t* state, unsigned char* block, int used, uint64_t bits) {
    block[used++] = 0x80;
    // With 55 bytes used, the marker lands at 55 and the length still fits behind it. With 56, the
    // marker leaves only 7 bytes, so this block is worked in without a length and another one,
    // zeros up to the length, follows.
    if (used > kLengthAt) {
        std::memset(block + used, 0, CSHA1::kBlockSize - used);
        CSHA1::Transform(state, block);
        used = 0;
    }
    std::memset(block + used, 0, kLengthAt - used);
    writeBigEndian(bits, block + kLengthAt, 8);
    CSHA1::Transform(state, block);
}

} // namespace

const uint32_t CSHA1::kInitialState[5] = {0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476, 0xc3d2e1f0};

void CSHA1::Transform(uint32_t* state, const unsigned char* block) {
    uint32_t words[80];
    for (int i = 0; i < 16; ++i)
        words[i] = readBigEndian(block + i * 4);
    for (int i = 16; i < 80; ++i)
        words[i] = std::rotl(words[i - 3] ^ words[i - 8] ^ words[i - 14] ^ words[i - 16], 1);

    uint32_t a = state[0], b = state[1], c = state[2], d = state[3], e = state[4];
    for (int i = 0; i < 80; ++i) {
        uint32_t mixed;
        if (i < 20)
            mixed = ((b & c) | (~b & d)) + 0x5a827999;
        else if (i < 40)
            mixed = (b ^ c ^ d) + 0x6ed9eba1;
        else if (i < 60)
            mixed = ((b & c) | (b & d) | (c & d)) + 0x8f1bbcdc;
        else
            mixed = (b ^ c ^ d) + 0xca62c1d6;
        // It needs the old values of a to e, so it is computed before they move along; the moves
        // run from e back to a so that none is overwritten before it is copied.
        const uint32_t next = std::rotl(a, 5) + mixed + e + words[i];
        e = d;
        d = c;
        c = std::rotl(b, 30);
        b = a;
        a = next;
    }
    // The result is added to the incoming state, not put in its place, which ties each block to
    // those before it.
    const uint32_t result[] = {a, b, c, d, e};
    for (int i = 0; i < 5; ++i)
        state[i] += result[i];
}

void CSHA1::Reset() {
    std::copy_n(kInitialState, 5, m_state);
    m_bits = 0;
}

void CSHA1::Update(const unsigned char* data, unsigned int len) {
    while (len > 0) {
        // The fill of the buffer is derived from the bit count. A full block is worked in at once,
        // so this is 0 to 63 and there is always room for a byte. From an empty buffer, 100 bytes
        // make one block and leave 36 waiting.
        const unsigned used = m_bits / 8 % kBlockSize;
        const unsigned taken = std::min(len, kBlockSize - used);
        std::memcpy(m_buffer + used, data, taken);
        m_bits += taken * 8ull;
        data += taken;
        len -= taken;
        if (used + taken == kBlockSize) Transform(m_state, m_buffer);
    }
}

void CSHA1::Final() {
    pad(m_state, m_buffer, m_bits / 8 % kBlockSize, m_bits);
    for (int i = 0; i < 5; ++i)
        writeBigEndian(m_state[i], m_digest + i * 4, 4);
    // The message may have been a secret.
    std::memset(m_state, 0, sizeof m_state);
    std::memset(m_buffer, 0, sizeof m_buffer);
    m_bits = 0;
    // This leaves state words that are no valid start, so Reset must come before the next message.
    Transform(m_state, m_buffer);
}

void CSHA1::GetHash(unsigned char* out) const {
    std::copy_n(m_digest, kDigestSize, out);
}

void CSHA1::ReportHash(char* out, unsigned char type) const {
    if (!out) return;
    if (type > Decimal) {
        std::strcpy(out, "Error: Unknown report type!");
        return;
    }
    // The text in `out` must end in a zero byte even when empty. Room is needed behind it for up
    // to 59 characters in hexadecimal or 79 in decimal, and the closing zero.
    out += std::strlen(out);
    for (int i = 0; i < kDigestSize; ++i) {
        if (i > 0) *out++ = ' ';
        out += std::sprintf(out, type == Hexadecimal ? "%02X" : "%u", m_digest[i]);
    }
}

bool CSHA1::HashFile(const char* path) {
    if (!path) return false;
    const auto bytes = engine::Files::readBytes(path);
    if (!bytes) return false;
    // The bytes join whatever was added since the last Reset, so a file can be one part of a
    // longer message.
    Update(bytes->data(), static_cast<unsigned>(bytes->size()));
    return true;
}

void CHMAC_SHA1::HMAC_SHA1(const unsigned char* text, int text_len, const unsigned char* key, int key_len,
                           unsigned char* digest) {
    unsigned char block[kBlockSize] = {};
    // A key longer than a block is replaced by its 20-byte digest; one of exactly 64 bytes is used
    // as it is. Either way zeros fill the rest of the block.
    if (key_len > kBlockSize) {
        Reset();
        Update(key, key_len);
        Final();
        GetHash(block);
    } else {
        std::copy_n(key, key_len, block);
    }
    const auto hash = [&](unsigned char padding, const unsigned char* message, int size) {
        unsigned char padded[kBlockSize];
        std::transform(block, block + kBlockSize, padded, [&](unsigned char byte) { return byte ^ padding; });
        Reset();
        Update(padded, kBlockSize);
        Update(message, size);
        Final();
        GetHash(digest);
    };
    // The first pass leaves the inner digest in `digest` for a while; the second pass hashes a
    // copy of it under the other padding and overwrites it with the final result.
    hash(0x36, text, text_len);
    unsigned char inner[kDigestSize];
    GetHash(inner);
    hash(0x5c, inner, kDigestSize);
}

namespace dk {

void SHA1::SHAInit() {
    std::copy_n(CSHA1::kInitialState, 5, m_state);
    m_bits = 0;
    m_used = 0;
}

void SHA1::AddDataLen(int n) {
    m_used = n;
    m_bits += n * 8ull;
}

void SHA1::ProcessMessageBlock() {
    CSHA1::Transform(m_state, m_block);
}

void SHA1::PadMessage() {
    pad(m_state, m_block, m_used, m_bits);
}

int SHA1::SHA_GO(const char* text, char* out) {
    if (!text || !out) return 0;
    SHAInit();
    for (size_t left = std::strlen(text);;) {
        const int taken = static_cast<int>(std::min<size_t>(left, CSHA1::kBlockSize));
        std::memcpy(m_block, text, taken);
        AddDataLen(taken);
        // A short block, even an empty one, ends the loop. A text of 64 characters is worked in
        // whole, then a second pass takes 0 bytes and sets the used count back to 0 for the
        // padding.
        if (taken < CSHA1::kBlockSize) break;
        ProcessMessageBlock();
        text += taken;
        left -= taken;
    }
    PadMessage();
    for (const uint32_t word : m_state)
        out += std::sprintf(out, "%08x", word);
    return 1;
}

} // namespace dk
