/*
 * Checks the ciphers from the single block up to whole texts. Rijndael and DES are compared with
 * fixed results, given as hex and turned into bytes by the helpers, and then decrypted back to the
 * start. The later tests cover what is built around the blocks: chaining, the authentication code,
 * the length head and the filling of the last block. EncrypHandler is one shared instance that
 * keeps its algorithm and key between calls, so the order of the steps in its test matters.
 */
#include <stdexcept>

#include <gtest/gtest.h>

#include "core/codes/Des.h"
#include "core/codes/EncrypHandler.h"
#include "core/codes/InnerAES.h"
#include "core/codes/Rijndael.h"
#include "core/text/CommonHelper.h"

using namespace Common;

namespace {

// The expected texts use capital digits, so String2Hex has to give capitals too.
std::string hex(const std::string& bytes) {
    return CommonHelper::String2Hex(bytes);
}

// Takes two digits for each byte: 69C4 becomes the bytes 0x69 and 0xC4. An odd length would turn
// the last digit alone into a byte.
std::string fromHex(const std::string& text) {
    std::string bytes;
    for (size_t i = 0; i < text.size(); i += 2)
        bytes += static_cast<char>(std::stoi(text.substr(i, 2), nullptr, 16));
    return bytes;
}

// The pointer leads into the string's own buffer. For a temporary such as fromHex(key) it holds
// until the end of the full expression, so it may be passed to a call but not kept.
const unsigned char* bytesOf(const std::string& text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

TEST(RijndaelTest, matchesPublishedBlocks) {
    const std::string pi = "3243F6A8885A308D313198A2E03707344A4093822299F31D0082EFA98EC4E6C8";
    const std::string count = "000102030405060708090A0B0C0D0E0F101112131415161718191A1B1C1D1E1F";
    const struct {
        std::string key, plain, cipher;
    } cases[] = {
        {count.substr(0, 32), "00112233445566778899AABBCCDDEEFF", "69C4E0D86A7B0430D8CDB78070B4C55A"},
        {count.substr(0, 48), "00112233445566778899AABBCCDDEEFF", "DDA97CA4864CDFE06EAF70A0EC0D7191"},
        {count, "00112233445566778899AABBCCDDEEFF", "8EA2B7CA516745BFEAFC49904B496089"},
        {"2B7E151628AED2A6ABF7158809CF4F3C762E7160F38B4DA5", pi.substr(0, 48),
         "725AE43B5F3161DE806A7C93E0BCA93C967EC1AE1B71E1CF"},
        {"2B7E151628AED2A6ABF7158809CF4F3C", pi,
         "7D15479076B69A46FFB3B3BEAE97AD8313F622F67FEDB487DE9F06B9ED9C8F19"},
    };
    for (const auto& [key, plain, cipher] : cases) {
        CRijndael rijndael;
        // Both sizes come from the hex texts, two digits to a byte: 48 digits of key are 24 bytes,
        // and 64 digits of text are a block of 32 bytes. Rijndael allows such blocks, while AES
        // knows only 16.
        rijndael.MakeKey(fromHex(key).data(), CRijndael::sm_chain0, static_cast<int>(key.size() / 2),
                         static_cast<int>(plain.size() / 2));
        std::string block = fromHex(plain);
        // Input and output are the same buffer, so this also checks that a block may be changed in
        // place.
        rijndael.EncryptBlock(block.data(), block.data());
        EXPECT_EQ(hex(block), cipher);
        rijndael.DecryptBlock(block.data(), block.data());
        EXPECT_EQ(hex(block), plain);
    }
}

TEST(RijndaelTest, chainsFromCallToCall) {
    const std::string key = fromHex("000102030405060708090A0B0C0D0E0F"),
                      plain = "The quick brown fox jumps over t";
    const std::pair<int, const char*> cases[] = {
        {CRijndael::CBC, "F7021C01DE43C8147CD2477A7EBA55B3511A06C6FAEAA028D2BDA69A7A80C1D1"},
        {CRijndael::CFB, "92C95E17F6FA32E1046FE310CEBFB6590C2FFA76C3C46734AEDB0C5C13E77C34"},
    };
    for (const auto& [mode, cipher] : cases) {
        std::string text = plain;
        CRijndael rijndael;
        // No key has been made yet, so the call has to throw.
        EXPECT_THROW(rijndael.Encrypt(text.data(), text.data(), 16, mode), std::runtime_error);
        rijndael.MakeKey(key.data());
        rijndael.Encrypt(text.data(), text.data(), 16, mode);
        // Goes on with the chain the first call left; starting anew would give another second
        // half.
        rijndael.Encrypt(text.data() + 16, text.data() + 16, 16, mode);
        EXPECT_EQ(hex(text), cipher);
        // Making the key again sets the chain back to its start. The 32 bytes encrypted in two
        // calls can then be decrypted in one.
        rijndael.MakeKey(key.data());
        rijndael.Decrypt(text.data(), text.data(), 32, mode);
        EXPECT_EQ(text, plain);
        // 20 bytes are not a whole number of 16-byte blocks.
        EXPECT_THROW(rijndael.Decrypt(text.data(), text.data(), 20, mode), std::runtime_error);
    }
}

TEST(DesTest, matchesPublishedBlocks) {
    const std::pair<const char*, std::pair<const char*, const char*>> cases[] = {
        {"133457799BBCDFF1", {"0123456789ABCDEF", "85E813540F0AB405"}},
        {"133457799BBCDFF1", {"3132333435363738", "8B96B79529CCA218"}},
        {"A1B2C3D4E5F60718",
         {"0B30557A9FC4E90E33587DA2C7EC11365B80A5CAEF14395E83A8CDF2173C6186ABD0F51A3F6489AED3F81D42678CB1D6",
          "4CE0E3AC4D4A0C49FC24919C48A7364C32071118E60FC86DCFD5E64E20186410E058DD29B39A9DF1F3216348530F307"
          "C"}},
    };
    for (const auto& [key, texts] : cases) {
        std::string out(fromHex(texts.first).size(), '\0');
        auto* bytes = reinterpret_cast<unsigned char*>(out.data());
        const int size = static_cast<int>(out.size());
        // The last argument chooses the direction: false encrypts, true decrypts.
        EXPECT_TRUE(
            InnerDES::CDesEnter(bytesOf(fromHex(texts.first)), bytes, size, bytesOf(fromHex(key)), false));
        EXPECT_EQ(hex(out), texts.second);
        EXPECT_TRUE(InnerDES::CDesEnter(bytes, bytes, size, bytesOf(fromHex(key)), true));
        EXPECT_EQ(hex(out), texts.first);
        // One byte less is no multiple of the 8-byte block, and the call reports that by returning
        // false.
        EXPECT_FALSE(InnerDES::CDesEnter(bytes, bytes, size - 1, bytesOf(fromHex(key)), true));
    }
}

TEST(DesTest, authenticates) {
    const std::string key = "k3y+k3y!", data = "two whole blocks";
    unsigned char mac[8], expected[8];
    // Works out the code by hand: encrypt the first 8 bytes, combine them with the next 8 by XOR
    // and encrypt the result again.
    InnerDES::endes(bytesOf(data), bytesOf(key), expected);
    InnerDES::XOR(expected, bytesOf(data) + 8, expected);
    InnerDES::endes(expected, bytesOf(key), expected);
    EXPECT_FALSE(InnerDES::CDesMac(bytesOf(data), mac, 8, bytesOf(key)));
    // An ASSERT, because mac has no initial value and may only be compared after a success.
    ASSERT_TRUE(InnerDES::CDesMac(bytesOf(data), mac, 16, bytesOf(key)));
    EXPECT_EQ(std::string(mac, mac + 8), std::string(expected, expected + 8));
}

TEST(EncrypHandlerTest, keepsTexts) {
    EncrypHandler& handler = *EncrypHandler::GetInstance();
    // No algorithm is chosen yet, which gives an empty text and no exception. As the instance is
    // shared, this has to come before the first SetAlgorithm.
    EXPECT_EQ(handler.EncryptionString("text"), "");
    for (const auto type : {EncrypAlgorithmType::DES, EncrypAlgorithmType::AES}) {
        handler.SetAlgorithm(type);
        handler.SetKey("0123456789abcdef");
        for (const size_t size : {0, 5, 16, 17, 1000}) {
            const std::string text(size, 't');
            const std::string cipher = handler.EncryptionString(text);
            // The result is a head of 10 characters that holds the length of the text, followed by
            // the encrypted blocks. The head is what lets decryption drop the filling again.
            EXPECT_EQ(cipher.size(), 10 + CommonHelper::GenBufferSize(size, 16));
            EXPECT_EQ(cipher.substr(0, 10), CommonHelper::ClipIntString(std::to_string(size), 10));
            EXPECT_EQ(handler.DecryptionString(cipher), text);
        }
        // Nine characters, one short of a head.
        EXPECT_THROW(handler.DecryptionString("9.0000000"), std::out_of_range);
        // The length says more than there is.
        const std::string cipher = handler.EncryptionString("abc");
        // The false head is again 10 characters long. Only the first three characters are
        // compared, since what follows them is filling.
        EXPECT_EQ(handler.DecryptionString("9999999.00" + cipher.substr(10)).substr(0, 3), "abc");
    }
    // The loop has left the handler on AES. Three bytes after the head are no whole block, which
    // throws here, whereas DES used directly below returns an empty text.
    EXPECT_THROW(handler.DecryptionString("5.00000000odd"), std::runtime_error);
    for (const size_t length : {0, 24, 48}) {
        handler.SetKey(std::string(length, 'k'));
        EXPECT_THROW(handler.EncryptionString("text"), std::runtime_error);
    }

    DES des;
    // Only the first 8 characters of the key count, so the key without tail decrypts the text as
    // well.
    des.SetKey("12345678tail");
    const std::string cipher = des.EncryptionString("text");
    des.SetKey("12345678");
    EXPECT_EQ(des.DecryptionString(cipher), "text");
    EXPECT_EQ(des.DecryptionString("5.00000000odd"), "");
}

TEST(InnerAESTest, fillsTheLastBlock) {
    InnerAES aes;
    const std::string key = "0123456789abcdef";
    std::string cipher, plain, error;
    for (const size_t size : {1, 15, 16, 31}) {
        const std::string text(size, 't');
        EXPECT_EQ(aes.encrypt4aes(text, key, cipher, error), 0);
        // A text that ends on a block boundary gets a whole block of filling: 15 gives 16, but 16
        // gives 32.
        EXPECT_EQ(cipher.size(), size / 16 * 16 + 16);
        EXPECT_EQ(aes.decrypt4aes(cipher, key + key, plain, error), 0); // only 16 bytes of a key count
        EXPECT_EQ(plain, text);
    }
    EXPECT_EQ(aes.encrypt4aes("", key, cipher, error), -1);
    EXPECT_EQ(error, "indata or key is empty!!");
    EXPECT_EQ(aes.encrypt4aes("text", "twenty bytes, no key", cipher, error), -2);
    EXPECT_EQ(error, "aes key invalid!!");
    // 15 bytes are no whole block, so there is nothing to decrypt.
    EXPECT_EQ(aes.decrypt4aes("fifteen letters", key, plain, error), -3);

    ctx_aes context;
    aes.aes_init(&context, 16, bytesOf(key));
    // Encrypted directly, without filling, the block has a valid length, but its last byte, 0x11,
    // claims 17 bytes of filling in a block of 16. Decryption has to refuse that, though plain
    // still receives the 16 bytes.
    std::string block = fromHex("00000000000000000000000000000011"); // 17 is no filling
    auto* bytes = reinterpret_cast<unsigned char*>(block.data());
    aes.aes_cipher(&context, bytes, bytes);
    EXPECT_EQ(aes.decrypt4aes(block, key, plain, error), -3);
    EXPECT_EQ(plain.size(), 16u);
}

} // namespace
