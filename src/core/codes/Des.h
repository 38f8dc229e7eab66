#pragma once

namespace Common {

// Single DES in blocks of 8 bytes. No state: each call derives the sub-keys afresh.
class InnerDES {
public:
    // ECB. Encrypting fills the last block up with zero bytes, so `out` holds whole blocks. False for a
    // missing argument, no data, or a cipher text that is no whole number of blocks.
    static bool CDesEnter(const unsigned char* in, unsigned char* out, int len, const unsigned char* key,
                          bool decrypt);
    // CBC-MAC of 8 bytes over two or more whole blocks; false for anything else.
    static bool CDesMac(const unsigned char* in, unsigned char* mac, int len, const unsigned char* key);

    static void endes(const unsigned char* in, const unsigned char* key, unsigned char* out); // one block
    static void undes(const unsigned char* in, const unsigned char* key, unsigned char* out);

    static void GenSubKey(const unsigned char* key, unsigned char subkeys[16][8]); // 48 bits in 6 bytes
    static void SReplace(const unsigned char* in,
                         unsigned char* out); // 48 bits to 32, both from the first byte on
    static void XOR(const unsigned char* a, const unsigned char* b, unsigned char* out);
    // 8 bytes as 64 bytes of one bit each, highest bit first, and back.
    static void ASCII2Bin(const unsigned char* bytes, unsigned char* bits);
    static void Bin2ASCII(const unsigned char* bits, unsigned char* bytes);
};

} // namespace Common
