#pragma once

#include <cstdint>
#include <string>

namespace Common {

// A digest under way; the caller holds it.
struct _tag_ctx_md5 {
    uint32_t state[4];
    uint32_t count[2]; // length in bits, low word first
    unsigned char buffer[64];
};

class MD5 {
public:
    static void md5_initialize(_tag_ctx_md5* ctx);
    static void md5_update(_tag_ctx_md5* ctx, const unsigned char* data, unsigned int len);
    static void md5_finish(_tag_ctx_md5* ctx, unsigned char* digest); // 16 bytes; the context starts anew

    static void md5_handle(uint32_t* state, const unsigned char* block);              // one block of 64 bytes
    static void md5_encode(unsigned char* out, const uint32_t* in, unsigned int len); // words to bytes
    static void md5_decode(uint32_t* out, const unsigned char* in, unsigned int len); // `len` counts bytes

    static int md5(const char* data, int len, char* out); // 16 raw bytes; always 0
    static std::string md5(const std::string& text);      // 32 upper-case digits
};

} // namespace Common
