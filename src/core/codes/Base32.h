#pragma once

#include <cstddef>

// Two base32 codecs with one alphabet, A to Z and 2 to 7.

// For keys that people may have typed: either case, blanks, line breaks and '-' between groups, 0, 1
// and 8 for O, L and B, no padding. Both answer the number of bytes or characters written, at most
// `capacity`, and add a zero byte where it still fits; -1 at a character that is none of these
// (what stands before it is decoded) or a length outside 0 to 2^28.
int base32DecodeSecret(const char* text, unsigned char* out, int capacity);
int base32EncodeSecret(const unsigned char* data, int length, char* out, int capacity);

// RFC 4648 with padding. The lengths are the room that encoding or decoding n characters takes, the
// zero byte included; 0 stands for every fault.
size_t base32EncodeGetLength(size_t n);
size_t base32Encode(char* out, const void* data, size_t n);
size_t base32DecodeGetLength(size_t n);
size_t base32Decode(void* out, const char* text, size_t n);
int cyoBase32Validate(const char* text, size_t n); // 0: valid; -1: no multiple of 8; -2: other faults
