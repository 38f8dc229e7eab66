#include "core/codes/EncrypHandler.h"

#include <algorithm>
#include <iostream>
#include <stdexcept>

#include "core/codes/Des.h"
#include "core/codes/Rijndael.h"
#include "core/text/CommonHelper.h"

namespace Common {

namespace {

constexpr int kHeader = 10;
constexpr size_t kUnit = 16;

// `cipher` turns the padded text into cipher blocks, in place.
template <class Cipher>
std::string encipher(const std::string& text, Cipher cipher) {
    std::string blocks = text;
    blocks.resize(CommonHelper::GenBufferSize(text.size(), kUnit));
    cipher(blocks);
    std::cout << "encode str = " << blocks << "\nencode length = " << blocks.size() << std::endl;
    const std::string length = CommonHelper::Int2String(static_cast<int>(text.size()));
    return CommonHelper::ClipIntString(length, kHeader) + blocks;
}

// `decipher` says whether the blocks could be read.
template <class Decipher>
std::string decipher(const std::string& text, Decipher decipher) {
    std::string blocks = text.substr(kHeader);
    if (!decipher(blocks)) return "";
    const int length = CommonHelper::String2Int(text.substr(0, kHeader));
    blocks.resize(std::clamp<long>(length, 0, static_cast<long>(blocks.size())));
    std::cout << "decode length = " << blocks.size() << std::endl;
    return blocks;
}

bool des(std::string& blocks, std::string key, bool decrypt) {
    key.resize(std::max<size_t>(key.size(), 8)); // a short key ends in zeros
    auto* bytes = reinterpret_cast<unsigned char*>(blocks.data());
    return InnerDES::CDesEnter(bytes, bytes, static_cast<int>(blocks.size()),
                               reinterpret_cast<const unsigned char*>(key.data()), decrypt);
}

CRijndael aes(const std::string& key) {
    if (key.size() % kUnit) throw std::runtime_error("Key length error!");
    CRijndael cipher;
    cipher.MakeKey(key.data(), CRijndael::sm_chain0, static_cast<int>(key.size()));
    return cipher;
}

} // namespace

std::string DES::EncryptionString(const std::string& text) {
    return encipher(text, [&](std::string& blocks) { des(blocks, m_key, false); });
}

std::string DES::DecryptionString(const std::string& text) {
    return decipher(text, [&](std::string& blocks) { return des(blocks, m_key, true); });
}

std::string AES::EncryptionString(const std::string& text) {
    CRijndael cipher = aes(m_key);
    return encipher(text, [&](std::string& blocks) {
        cipher.Encrypt(blocks.data(), blocks.data(), blocks.size(), CRijndael::CBC);
    });
}

std::string AES::DecryptionString(const std::string& text) {
    CRijndael cipher = aes(m_key);
    return decipher(text, [&](std::string& blocks) {
        cipher.Decrypt(blocks.data(), blocks.data(), blocks.size(), CRijndael::CBC);
        return true;
    });
}

void EncrypHandler::SetAlgorithm(EncrypAlgorithmType type) {
    m_algorithm.reset();
    if (type == EncrypAlgorithmType::DES)
        m_algorithm = std::make_unique<DES>();
    else if (type == EncrypAlgorithmType::AES)
        m_algorithm = std::make_unique<AES>();
}

void EncrypHandler::SetKey(std::string key) {
    if (m_algorithm) m_algorithm->SetKey(std::move(key));
}

std::string EncrypHandler::EncryptionString(const std::string& text) {
    return m_algorithm ? m_algorithm->EncryptionString(text) : "";
}

std::string EncrypHandler::DecryptionString(const std::string& text) {
    return m_algorithm ? m_algorithm->DecryptionString(text) : "";
}

} // namespace Common
