#include "core/codes/Des.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstring>

namespace Common {

namespace {

constexpr int kBlock = 8, kBits = 64, kHalf = 32, kRounds = 16;

// Which bit, counted from 1, comes to each place.
template <size_t N>
using Permutation = std::array<uint8_t, N>;

constexpr Permutation<64> kInitial = [] {
    Permutation<64> table{};
    constexpr int kRowStarts[] = {58, 60, 62, 64, 57, 59, 61, 63};
    for (int i = 0; i < 64; ++i)
        table[i] = static_cast<uint8_t>(kRowStarts[i / 8] - i % 8 * 8);
    return table;
}();

constexpr Permutation<64> kFinal = [] {
    Permutation<64> table{};
    for (int i = 0; i < 64; ++i)
        table[kInitial[i] - 1] = static_cast<uint8_t>(i + 1);
    return table;
}();

constexpr Permutation<48> kExpansion = [] {
    Permutation<48> table{};
    for (int i = 0; i < 48; ++i)
        table[i] = static_cast<uint8_t>((i / 6 * 4 + i % 6 + 31) % 32 + 1);
    return table;
}();

constexpr Permutation<32> kAfterBoxes = {16, 7, 20, 21, 29, 12, 28, 17, 1,  15, 23, 26, 5,  18, 31, 10,
                                         2,  8, 24, 14, 32, 27, 3,  9,  19, 13, 30, 6,  22, 11, 4,  25};

constexpr Permutation<56> kKeyChoice = {57, 49, 41, 33, 25, 17, 9,  1,  58, 50, 42, 34, 26, 18,
                                        10, 2,  59, 51, 43, 35, 27, 19, 11, 3,  60, 52, 44, 36,
                                        63, 55, 47, 39, 31, 23, 15, 7,  62, 54, 46, 38, 30, 22,
                                        14, 6,  61, 53, 45, 37, 29, 21, 13, 5,  28, 20, 12, 4};

constexpr Permutation<48> kRoundChoice = {14, 17, 11, 24, 1,  5,  3,  28, 15, 6,  21, 10, 23, 19, 12, 4,
                                          26, 8,  16, 7,  27, 20, 13, 2,  41, 52, 31, 37, 47, 55, 30, 40,
                                          51, 45, 33, 48, 44, 49, 39, 56, 34, 53, 46, 42, 50, 36, 29, 32};

constexpr int kKeyShifts[kRounds] = {1, 1, 2, 2, 2, 2, 2, 2, 1, 2, 2, 2, 2, 2, 2, 1};

// Four rows of 16 for each group of six bits: the outer two choose the row, the inner four the place.
constexpr uint8_t kBoxes[8][64] = {
    {14, 4,  13, 1, 2,  15, 11, 8, 3, 10, 6, 12, 5,  9,  0,  7,  0,  15, 7,  4,  14, 2,
     13, 1,  10, 6, 12, 11, 9,  5, 3, 8,  4, 1,  14, 8,  13, 6,  2,  11, 15, 12, 9,  7,
     3,  10, 5,  0, 15, 12, 8,  2, 4, 9,  1, 7,  5,  11, 3,  14, 10, 0,  6,  13},
    {15, 1,  8,  14, 6,  11, 3,  4, 9,  7,  2, 13, 12, 0,  5,  10, 3,  13, 4,  7, 15, 2,
     8,  14, 12, 0,  1,  10, 6,  9, 11, 5,  0, 14, 7,  11, 10, 4,  13, 1,  5,  8, 12, 6,
     9,  3,  2,  15, 13, 8,  10, 1, 3,  15, 4, 2,  11, 6,  7,  12, 0,  5,  14, 9},
    {10, 0,  9,  14, 6, 3,  15, 5,  1,  13, 12, 7, 11, 4,  2,  8,  13, 7, 0,  9, 3, 4,
     6,  10, 2,  8,  5, 14, 12, 11, 15, 1,  13, 6, 4,  9,  8,  15, 3,  0, 11, 1, 2, 12,
     5,  10, 14, 7,  1, 10, 13, 0,  6,  9,  8,  7, 4,  15, 14, 3,  11, 5, 2,  12},
    {7, 13, 14, 3, 0, 6,  9, 10, 1,  2, 8,  5, 11, 12, 4,  15, 13, 8,  11, 5, 6, 15,
     0, 3,  4,  7, 2, 12, 1, 10, 14, 9, 10, 6, 9,  0,  12, 11, 7,  13, 15, 1, 3, 14,
     5, 2,  8,  4, 3, 15, 0, 6,  10, 1, 13, 8, 9,  4,  5,  11, 12, 7,  2,  14},
    {2,  12, 4, 1,  7,  10, 11, 6, 8, 5,  3, 15, 13, 0,  14, 9,  14, 11, 2,  12, 4,  7,
     13, 1,  5, 0,  15, 10, 3,  9, 8, 6,  4, 2,  1,  11, 10, 13, 7,  8,  15, 9,  12, 5,
     6,  3,  0, 14, 11, 8,  12, 7, 1, 14, 2, 13, 6,  15, 0,  9,  10, 4,  5,  3},
    {12, 1,  10, 15, 9,  2,  6, 8,  0, 13, 3,  4,  14, 7,  5, 11, 10, 15, 4, 2, 7, 12,
     9,  5,  6,  1,  13, 14, 0, 11, 3, 8,  9,  14, 15, 5,  2, 8,  12, 3,  7, 0, 4, 10,
     1,  13, 11, 6,  4,  3,  2, 12, 9, 5,  15, 10, 11, 14, 1, 7,  6,  0,  8, 13},
    {4, 11, 2,  14, 15, 0,  8,  13, 3, 12, 9,  7, 5,  10, 6,  1,  13, 0,  11, 7,  4, 9,
     1, 10, 14, 3,  5,  12, 2,  15, 8, 6,  1,  4, 11, 13, 12, 3,  7,  14, 10, 15, 6, 8,
     0, 5,  9,  2,  6,  11, 13, 8,  1, 4,  10, 7, 9,  5,  0,  15, 14, 2,  3,  12},
    {13, 2, 8,  4, 6, 15, 11, 1,  10, 9,  3, 14, 5,  0,  12, 7,  1,  15, 13, 8, 10, 3,
     7,  4, 12, 5, 6, 11, 0,  14, 9,  2,  7, 11, 4,  1,  9,  12, 14, 2,  0,  6, 10, 13,
     15, 3, 5,  8, 2, 1,  14, 7,  4,  10, 8, 13, 15, 12, 9,  0,  3,  5,  6,  11},
};

template <size_t N>
void permute(const unsigned char* bits, const Permutation<N>& table, unsigned char* out) {
    std::transform(table.begin(), table.end(), out, [&](uint8_t place) { return bits[place - 1]; });
}

// The half that a round adds to the other one.
void roundFunction(const unsigned char* half, const unsigned char* subkey, unsigned char* out) {
    unsigned char bits[kBits] = {}, bytes[kBlock];
    permute(half, kExpansion, bits);
    InnerDES::Bin2ASCII(bits, bytes);
    InnerDES::XOR(bytes, subkey, bytes);
    unsigned char replaced[kBlock] = {};
    InnerDES::SReplace(bytes, replaced);
    InnerDES::ASCII2Bin(replaced, bits);
    std::copy_n(bits, kHalf, out);
}

void cipherBlock(const unsigned char* in, const unsigned char* key, unsigned char* out, bool decrypt) {
    unsigned char subkeys[kRounds][8], bits[kBits], block[kBits];
    InnerDES::GenSubKey(key, subkeys);
    InnerDES::ASCII2Bin(in, bits);
    permute(bits, kInitial, block);
    unsigned char *left = block, *right = block + kHalf;
    for (int round = 0; round < kRounds; ++round) {
        unsigned char added[kHalf];
        roundFunction(right, subkeys[decrypt ? kRounds - 1 - round : round], added);
        for (int i = 0; i < kHalf; ++i)
            left[i] ^= added[i];
        std::swap(left, right);
    }
    // After an even number of swaps the halves stand as they began; the last swap doesn't count.
    std::swap_ranges(block, block + kHalf, block + kHalf);
    permute(block, kFinal, bits);
    InnerDES::Bin2ASCII(bits, out);
}

} // namespace

bool InnerDES::CDesEnter(const unsigned char* in, unsigned char* out, int len, const unsigned char* key,
                         bool decrypt) {
    if (!in || !out || !key || len <= 0 || (decrypt && len % kBlock)) return false;
    for (int at = 0; at < len; at += kBlock) {
        unsigned char block[kBlock] = {};
        std::copy_n(in + at, std::min(kBlock, len - at), block);
        cipherBlock(block, key, out + at, decrypt);
    }
    return true;
}

bool InnerDES::CDesMac(const unsigned char* in, unsigned char* mac, int len, const unsigned char* key) {
    if (!in || !mac || !key || len < 2 * kBlock || len % kBlock) return false;
    std::memset(mac, 0, kBlock);
    for (int at = 0; at < len; at += kBlock) {
        XOR(mac, in + at, mac);
        endes(mac, key, mac);
    }
    return true;
}

void InnerDES::endes(const unsigned char* in, const unsigned char* key, unsigned char* out) {
    cipherBlock(in, key, out, false);
}

void InnerDES::undes(const unsigned char* in, const unsigned char* key, unsigned char* out) {
    cipherBlock(in, key, out, true);
}

void InnerDES::GenSubKey(const unsigned char* key, unsigned char subkeys[16][8]) {
    constexpr int kKeyHalf = 28;
    unsigned char bits[kBits], chosen[2 * kKeyHalf];
    ASCII2Bin(key, bits);
    permute(bits, kKeyChoice, chosen);
    for (int round = 0; round < kRounds; ++round) {
        for (unsigned char* half : {chosen, chosen + kKeyHalf})
            std::rotate(half, half + kKeyShifts[round], half + kKeyHalf);
        unsigned char subkey[kBits] = {};
        permute(chosen, kRoundChoice, subkey);
        Bin2ASCII(subkey, subkeys[round]);
    }
}

void InnerDES::SReplace(const unsigned char* in, unsigned char* out) {
    unsigned char bits[kBits], replaced[kBits] = {}, permuted[kBits] = {};
    ASCII2Bin(in, bits);
    for (int box = 0; box < 8; ++box) {
        const unsigned char* group = bits + box * 6;
        const int row = group[0] * 2 + group[5];
        const int column = group[1] * 8 + group[2] * 4 + group[3] * 2 + group[4];
        for (int bit = 0; bit < 4; ++bit)
            replaced[box * 4 + bit] = kBoxes[box][row * 16 + column] >> (3 - bit) & 1;
    }
    permute(replaced, kAfterBoxes, permuted);
    unsigned char bytes[kBlock];
    Bin2ASCII(permuted, bytes);
    std::copy_n(bytes, kHalf / 8, out);
}

void InnerDES::XOR(const unsigned char* a, const unsigned char* b, unsigned char* out) {
    for (int i = 0; i < kBlock; ++i)
        out[i] = a[i] ^ b[i];
}

void InnerDES::ASCII2Bin(const unsigned char* bytes, unsigned char* bits) {
    for (int i = 0; i < kBits; ++i)
        bits[i] = bytes[i / 8] >> (7 - i % 8) & 1;
}

void InnerDES::Bin2ASCII(const unsigned char* bits, unsigned char* bytes) {
    std::memset(bytes, 0, kBlock);
    for (int i = 0; i < kBits; ++i)
        bytes[i / 8] |= static_cast<unsigned char>(bits[i] << (7 - i % 8));
}

} // namespace Common
