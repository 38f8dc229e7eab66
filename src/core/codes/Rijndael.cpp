#include "core/codes/Rijndael.h"

#include <algorithm>
#include <array>
#include <bit>
#include <stdexcept>

namespace {

using Box = std::array<uint8_t, 256>;
using Tables = std::array<std::array<uint32_t, 256>, 4>; // one for each byte of a column

constexpr uint8_t times(uint8_t a, uint8_t b) {
    uint8_t product = 0;
    for (; b; b >>= 1) {
        if (b & 1) product ^= a;
        a = static_cast<uint8_t>(a << 1 ^ (a & 0x80 ? 0x1b : 0));
    }
    return product;
}

constexpr Box kBox = [] {
    Box box{};
    box[0] = 0x63;
    // 3 generates the field and 0xf6 is its inverse, so the two run through all pairs of inverses.
    for (uint8_t value = 3, inverse = 0xf6;; value = times(value, 3), inverse = times(inverse, 0xf6)) {
        box[value] = inverse ^ std::rotl(inverse, 1) ^ std::rotl(inverse, 2) ^ std::rotl(inverse, 3) ^
                     std::rotl(inverse, 4) ^ 0x63;
        if (value == 1) return box;
    }
}();

constexpr Box kInverseBox = [] {
    Box box{};
    for (int i = 0; i < 256; ++i)
        box[kBox[i]] = static_cast<uint8_t>(i);
    return box;
}();

// Replacing a byte and mixing the columns in one look-up.
constexpr Tables mixTables(const Box& box, std::array<uint8_t, 4> factors) {
    Tables tables{};
    for (int i = 0; i < 256; ++i) {
        uint32_t column = 0;
        for (const uint8_t factor : factors)
            column = column << 8 | times(box[i], factor);
        for (int row = 0; row < 4; ++row)
            tables[row][i] = std::rotr(column, 8 * row);
    }
    return tables;
}
constexpr Tables kEncrypt = mixTables(kBox, {2, 1, 1, 3});
constexpr Tables kDecrypt = mixTables(kInverseBox, {14, 9, 13, 11});

constexpr uint8_t byteOf(uint32_t word, int row) {
    return static_cast<uint8_t>(word >> (24 - 8 * row));
}

uint32_t replaceBytes(const Box& box, uint32_t word) {
    uint32_t replaced = 0;
    for (int row = 0; row < 4; ++row)
        replaced = replaced << 8 | box[byteOf(word, row)];
    return replaced;
}

// Decryption works backwards through the same rounds, with rows shifted the other way and the inner
// keys mixed beforehand.
template <int Columns, bool Decrypt>
void cipherBlock(const uint32_t* keys, int rounds, const char* in, char* out) {
    const Tables& tables = Decrypt ? kDecrypt : kEncrypt;
    const Box& box = Decrypt ? kInverseBox : kBox;
    static constexpr int kShifts[] = {0, 1, Columns == 8 ? 3 : 2, Columns == 8 ? 4 : 3};
    const auto source = [](int column, int row) {
        return (column + (Decrypt ? Columns - kShifts[row] : kShifts[row])) % Columns;
    };

    uint32_t state[Columns], next[Columns];
    for (int i = 0; i < Columns; ++i) {
        uint32_t word = 0;
        for (int row = 0; row < 4; ++row)
            word = word << 8 | static_cast<uint8_t>(in[i * 4 + row]);
        state[i] = word ^ *keys++;
    }
    for (int round = 1; round < rounds; ++round) {
        for (int i = 0; i < Columns; ++i) {
            next[i] = *keys++;
            for (int row = 0; row < 4; ++row)
                next[i] ^= tables[row][byteOf(state[source(i, row)], row)];
        }
        std::copy_n(next, Columns, state);
    }
    for (int i = 0; i < Columns; ++i, ++keys)
        for (int row = 0; row < 4; ++row)
            out[i * 4 + row] =
                static_cast<char>(box[byteOf(state[source(i, row)], row)] ^ byteOf(*keys, row));
}

template <bool Decrypt>
void cipherBlock(int blockSize, const uint32_t* keys, int rounds, const char* in, char* out) {
    switch (blockSize) {
    case 16:
        return cipherBlock<4, Decrypt>(keys, rounds, in, out);
    case 24:
        return cipherBlock<6, Decrypt>(keys, rounds, in, out);
    default:
        return cipherBlock<8, Decrypt>(keys, rounds, in, out);
    }
}

bool isSize(int bytes) {
    return bytes == 16 || bytes == 24 || bytes == 32;
}

} // namespace

const char CRijndael::sm_chain0[kMaxBlock] = {};

void CRijndael::MakeKey(const char* key, const char* chain, int keylength, int blockSize) {
    if (!key) throw std::runtime_error("Empty key");
    if (!isSize(keylength)) throw std::runtime_error("Incorrect key length");
    if (!isSize(blockSize)) throw std::runtime_error("Incorrect block length");
    m_blockSize = blockSize;
    m_rounds = std::max(keylength, blockSize) / 4 + 6;
    std::copy_n(chain, blockSize, m_chain);

    const int columns = blockSize / 4, keyWords = keylength / 4, words = columns * (m_rounds + 1);
    for (int i = 0; i < keylength; ++i)
        m_encryptKeys[i / 4] = m_encryptKeys[i / 4] << 8 | static_cast<uint8_t>(key[i]);
    uint8_t constant = 1;
    for (int i = keyWords; i < words; ++i) {
        uint32_t word = m_encryptKeys[i - 1];
        if (i % keyWords == 0) {
            word = replaceBytes(kBox, std::rotl(word, 8)) ^ uint32_t(constant) << 24;
            constant = times(constant, 2);
        } else if (keyWords > 6 && i % keyWords == 4) {
            word = replaceBytes(kBox, word);
        }
        m_encryptKeys[i] = m_encryptKeys[i - keyWords] ^ word;
    }

    for (int i = 0; i < words; ++i) {
        const int round = i / columns;
        uint32_t word = m_encryptKeys[(m_rounds - round) * columns + i % columns];
        if (round > 0 && round < m_rounds) {
            uint32_t mixed = 0;
            for (int row = 0; row < 4; ++row)
                mixed ^= kDecrypt[row][kBox[byteOf(word, row)]];
            word = mixed;
        }
        m_decryptKeys[i] = word;
    }
    m_ready = true;
}

void CRijndael::check(size_t n) const {
    if (!m_ready) throw std::runtime_error(sm_szErrorMsg1);
    if (n == 0 || n % m_blockSize) throw std::runtime_error(sm_szErrorMsg2);
}

void CRijndael::EncryptBlock(const char* in, char* out) {
    if (!m_ready) throw std::runtime_error(sm_szErrorMsg1);
    cipherBlock<false>(m_blockSize, m_encryptKeys, m_rounds, in, out);
}

void CRijndael::DecryptBlock(const char* in, char* out) {
    if (!m_ready) throw std::runtime_error(sm_szErrorMsg1);
    cipherBlock<true>(m_blockSize, m_decryptKeys, m_rounds, in, out);
}

void CRijndael::chainWith(const char* block, char* out) {
    std::transform(block, block + m_blockSize, m_chain, out, [](char a, char b) { return char(a ^ b); });
}

void CRijndael::Encrypt(const char* in, char* out, size_t n, int mode) {
    check(n);
    for (const char* end = in + n; in < end; in += m_blockSize, out += m_blockSize) {
        if (mode == CBC) {
            chainWith(in, m_chain);
            EncryptBlock(m_chain, out);
        } else if (mode == CFB) {
            EncryptBlock(m_chain, m_chain);
            chainWith(in, out);
        } else {
            EncryptBlock(in, out);
        }
        if (mode == CBC || mode == CFB) std::copy_n(out, m_blockSize, m_chain);
    }
}

void CRijndael::Decrypt(const char* in, char* out, size_t n, int mode) {
    check(n);
    for (const char* end = in + n; in < end; in += m_blockSize, out += m_blockSize) {
        char cipher[kMaxBlock];
        std::copy_n(in, m_blockSize, cipher);
        if (mode == CFB) {
            EncryptBlock(m_chain, m_chain);
            chainWith(cipher, out);
        } else {
            DecryptBlock(cipher, out);
            if (mode == CBC) chainWith(out, out);
        }
        if (mode == CBC || mode == CFB) std::copy_n(cipher, m_blockSize, m_chain);
    }
}
