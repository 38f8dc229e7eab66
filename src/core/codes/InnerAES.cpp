#include "core/codes/InnerAES.h"

namespace Common {

namespace {

constexpr unsigned kBlock = 16;
constexpr int kKeyLength = 16;

int checkArguments(const std::string& in, const std::string& key, std::string& out, std::string& err) {
    out.clear();
    err.clear();
    if (in.empty() || key.empty()) {
        err = "indata or key is empty!!";
        return -1;
    }
    if (key.size() != 16 && key.size() != 24 && key.size() != 32) {
        err = "aes key invalid!!";
        return -2;
    }
    return 0;
}

const unsigned char* bytesOf(const std::string& text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

} // namespace

int InnerAES::encrypt4aes(const std::string& in, const std::string& key, std::string& out, std::string& err) {
    if (const int fault = checkArguments(in, key, out, err)) return fault;
    unsigned length = static_cast<unsigned>(in.size());
    if (aes_encrypt_with_known_key(in.data(), &length, bytesOf(key), out) == 0) return 0;
    err = "aes_encrypt_with_known_key failed!!";
    return -3;
}

int InnerAES::decrypt4aes(const std::string& in, const std::string& key, std::string& out, std::string& err) {
    if (const int fault = checkArguments(in, key, out, err)) return fault;
    unsigned length = static_cast<unsigned>(in.size());
    if (aes_decrypt_with_known_key(in.data(), &length, bytesOf(key), out) == 0) return 0;
    err = "aes_decrypt_with_known_key failed!!";
    return -3;
}

int InnerAES::aes_encrypt_with_known_key(const char* in, unsigned int* len, const unsigned char* key,
                                         std::string& out) {
    if (!in) return -1;
    const unsigned filling = kBlock - *len % kBlock;
    out.assign(in, *len).append(filling, static_cast<char>(filling));
    ctx_aes ctx;
    aes_init(&ctx, kKeyLength, key);
    ctx.cipher.Encrypt(out.data(), out.data(), out.size());
    *len = static_cast<unsigned>(out.size());
    return 0;
}

int InnerAES::aes_decrypt_with_known_key(const char* in, unsigned int* len, const unsigned char* key,
                                         std::string& out) {
    if (!in) return -1;
    if (*len == 0 || *len % kBlock) return -2;
    out.assign(in, *len);
    ctx_aes ctx;
    aes_init(&ctx, kKeyLength, key);
    ctx.cipher.Decrypt(out.data(), out.data(), out.size());
    const unsigned char filling = static_cast<unsigned char>(out.back());
    const bool valid = filling >= 1 && filling <= kBlock;
    if (valid) out.resize(out.size() - filling);
    *len = static_cast<unsigned>(out.size());
    return valid ? 0 : -3;
}

void InnerAES::aes_init(ctx_aes* ctx, int keylen, const unsigned char* key) {
    ctx->cipher.MakeKey(reinterpret_cast<const char*>(key), CRijndael::sm_chain0, keylen);
    ctx->Nk = keylen / 4;
    ctx->Nr = ctx->Nk + 6;
}

void InnerAES::aes_cipher(ctx_aes* ctx, const unsigned char* in, unsigned char* out) {
    ctx->cipher.EncryptBlock(reinterpret_cast<const char*>(in), reinterpret_cast<char*>(out));
}

void InnerAES::aes_invcipher(ctx_aes* ctx, const unsigned char* in, unsigned char* out) {
    ctx->cipher.DecryptBlock(reinterpret_cast<const char*>(in), reinterpret_cast<char*>(out));
}

} // namespace Common
