#include "core/codes/Md5.h"

#include <algorithm>
#include <bit>
#include <cstring>

#include "core/text/CommonHelper.h"

namespace Common {

namespace {

constexpr int kRotations[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};

// The whole part of 2^32 |sin(i + 1)|.
constexpr uint32_t kSines[64] = {
    0xd76aa478, 0xe8c7b756, 0x242070db, 0xc1bdceee, 0xf57c0faf, 0x4787c62a, 0xa8304613, 0xfd469501,
    0x698098d8, 0x8b44f7af, 0xffff5bb1, 0x895cd7be, 0x6b901122, 0xfd987193, 0xa679438e, 0x49b40821,
    0xf61e2562, 0xc040b340, 0x265e5a51, 0xe9b6c7aa, 0xd62f105d, 0x02441453, 0xd8a1e681, 0xe7d3fbc8,
    0x21e1cde6, 0xc33707d6, 0xf4d50d87, 0x455a14ed, 0xa9e3e905, 0xfcefa3f8, 0x676f02d9, 0x8d2a4c8a,
    0xfffa3942, 0x8771f681, 0x6d9d6122, 0xfde5380c, 0xa4beea44, 0x4bdecfa9, 0xf6bb4b60, 0xbebfbc70,
    0x289b7ec6, 0xeaa127fa, 0xd4ef3085, 0x04881d05, 0xd9d4d039, 0xe6db99e5, 0x1fa27cf8, 0xc4ac5665,
    0xf4292244, 0x432aff97, 0xab9423a7, 0xfc93a039, 0x655b59c3, 0x8f0ccc92, 0xffeff47d, 0x85845dd1,
    0x6fa87e4f, 0xfe2ce6e0, 0xa3014314, 0x4e0811a1, 0xf7537e82, 0xbd3af235, 0x2ad7d2bb, 0xeb86d391,
};

} // namespace

void MD5::md5_initialize(_tag_ctx_md5* ctx) {
    *ctx = {.state = {0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476}, .count = {}, .buffer = {}};
}

void MD5::md5_update(_tag_ctx_md5* ctx, const unsigned char* data, unsigned int len) {
    constexpr unsigned kBlock = sizeof ctx->buffer;
    unsigned used = ctx->count[0] / 8 % kBlock;
    const uint64_t bits = (uint64_t(ctx->count[1]) << 32 | ctx->count[0]) + len * 8ull;
    ctx->count[0] = static_cast<uint32_t>(bits);
    ctx->count[1] = static_cast<uint32_t>(bits >> 32);
    while (len > 0) {
        const unsigned taken = std::min(len, kBlock - used);
        std::memcpy(ctx->buffer + used, data, taken);
        data += taken;
        len -= taken;
        used = (used + taken) % kBlock;
        if (used == 0) md5_handle(ctx->state, ctx->buffer);
    }
}

void MD5::md5_finish(_tag_ctx_md5* ctx, unsigned char* digest) {
    constexpr unsigned char kPadding[64] = {0x80};
    unsigned char length[8];
    md5_encode(length, ctx->count, sizeof length);
    const unsigned used = ctx->count[0] / 8 % 64;
    md5_update(ctx, kPadding, used < 56 ? 56 - used : 120 - used);
    md5_update(ctx, length, sizeof length);
    md5_encode(digest, ctx->state, sizeof ctx->state);
    md5_initialize(ctx);
}

void MD5::md5_handle(uint32_t* state, const unsigned char* block) {
    uint32_t words[16];
    md5_decode(words, block, sizeof words);
    uint32_t a = state[0], b = state[1], c = state[2], d = state[3];
    for (int i = 0; i < 64; ++i) {
        uint32_t mixed;
        int word;
        switch (i / 16) {
        case 0:
            mixed = (b & c) | (~b & d), word = i;
            break;
        case 1:
            mixed = (b & d) | (c & ~d), word = 5 * i + 1;
            break;
        case 2:
            mixed = b ^ c ^ d, word = 3 * i + 5;
            break;
        default:
            mixed = c ^ (b | ~d), word = 7 * i;
            break;
        }
        const uint32_t sum = a + mixed + words[word % 16] + kSines[i];
        a = d;
        d = c;
        c = b;
        b += std::rotl(sum, kRotations[i / 16][i % 4]);
    }
    state[0] += a;
    state[1] += b;
    state[2] += c;
    state[3] += d;
}

void MD5::md5_encode(unsigned char* out, const uint32_t* in, unsigned int len) {
    for (unsigned i = 0; i < len; ++i)
        out[i] = static_cast<unsigned char>(in[i / 4] >> i % 4 * 8);
}

void MD5::md5_decode(uint32_t* out, const unsigned char* in, unsigned int len) {
    for (unsigned i = 0; i < len; i += 4)
        out[i / 4] = uint32_t(in[i]) | in[i + 1] << 8 | in[i + 2] << 16 | uint32_t(in[i + 3]) << 24;
}

int MD5::md5(const char* data, int len, char* out) {
    _tag_ctx_md5 ctx;
    md5_initialize(&ctx);
    md5_update(&ctx, reinterpret_cast<const unsigned char*>(data), len);
    md5_finish(&ctx, reinterpret_cast<unsigned char*>(out));
    return 0;
}

std::string MD5::md5(const std::string& text) {
    std::string digest(16, '\0');
    md5(text.data(), static_cast<int>(text.size()), digest.data());
    return CommonHelper::String2Hex(digest);
}

} // namespace Common
