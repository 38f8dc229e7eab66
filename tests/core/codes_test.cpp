#include <cstring>
#include <fstream>

#include <gtest/gtest.h>

#include "base/base64.h"
#include "core/codes/Base32.h"
#include "core/codes/Md5.h"
#include "core/codes/RequestCode.h"
#include "core/codes/Sha1.h"
#include "core/text/CommonHelper.h"
#include "tests/base/folder.h"

namespace {

const unsigned char* bytesOf(const std::string& text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

TEST(RequestCodeTest, followsTheStandard) {
    constexpr int kCodes[] = {755224, 287082, 359152, 969429, 338314, 254676, 287922, 162583, 399871, 520489};
    const std::string secret = "12345678901234567890";
    char key[64];
    ASSERT_EQ(base32EncodeSecret(bytesOf(secret), 20, key, sizeof key), 32);
    for (int i = 0; i < 10; ++i)
        EXPECT_EQ(generateCode(key, i), kCodes[i]);
    for (const char* typed :
         {"gezdgnbvgy3tqojqgezdgnbvgy3tqojq", "GEZD-GNBV GY3T QOJQ-GEZD GNBV-GY3T QOJQ\n"})
        EXPECT_EQ(generateCode(typed, 3), kCodes[3]);
    EXPECT_EQ(generateCode("O0L1B8", 7), generateCode("OOLLBB", 7));
}

TEST(RequestCodeTest, refusesKeysItCannotUse) {
    EXPECT_EQ(generateCode("", 1), -1);
    EXPECT_GE(generateCode(std::string(160, 'B').c_str(), 1), 0);
    EXPECT_EQ(generateCode(std::string(161, 'B').c_str(), 1), -1);
    EXPECT_EQ(generateCode("MZX*6", 1), -1);
    EXPECT_EQ(generateCode("MY======", 1), generateCode("MY", 1));
    EXPECT_EQ(generateCode("MYAG6", 1), generateCode("MY", 1)); // f, zero, o: cut at the zero byte
    EXPECT_GE(generateCode("   ", 1), 0);
}

TEST(Sha1Test, digestsTexts) {
    const struct {
        std::string text, digest;
    } cases[] = {
        {"", "da39a3ee5e6b4b0d3255bfef95601890afd80709"},
        {"abc", "a9993e364706816aba3e25717850c26c9cd0d89d"},
        {"abcdbcdecdefdefgefghfghighijhijkijkljklmklmnlmnomnopnopq",
         "84983e441c3bd26ebaae4aa1f95129e5e54670f1"},
        {std::string(64, 'a'), "0098ba824b5c16427bd7a1122a5a442a25ec644d"},
    };
    for (const auto& [text, digest] : cases) {
        char lower[41];
        EXPECT_EQ(dk::SHA1().SHA_GO(text.c_str(), lower), 1);
        EXPECT_EQ(lower, digest);

        CSHA1 hash;
        for (const char character : text) // in pieces
            hash.Update(reinterpret_cast<const unsigned char*>(&character), 1);
        hash.Final();
        std::string raw(20, '\0');
        hash.GetHash(reinterpret_cast<unsigned char*>(raw.data()));
        EXPECT_TRUE(Common::CommonHelper::MD5StringVerify(Common::CommonHelper::String2Hex(raw), digest));
    }
    EXPECT_EQ(dk::SHA1().SHA_GO(nullptr, nullptr), 0);
}

TEST(Sha1Test, reportsAFile) {
    const TestFolder folder;
    const std::string path = folder.path + "data";
    std::ofstream(path) << "abc";
    CSHA1 hash;
    EXPECT_FALSE(hash.HashFile((path + "x").c_str()));
    EXPECT_TRUE(hash.HashFile(path.c_str()));
    hash.Final();
    char report[100] = "";
    hash.ReportHash(report, CSHA1::Hexadecimal);
    EXPECT_STREQ(report, "A9 99 3E 36 47 06 81 6A BA 3E 25 71 78 50 C2 6C 9C D0 D8 9D");
    std::strcpy(report, "=");
    hash.ReportHash(report, CSHA1::Decimal);
    EXPECT_EQ(std::string(report).substr(0, 12), "=169 153 62 ");
}

TEST(Sha1Test, authenticates) {
    unsigned char digest[20];
    const std::string key(80, 'k'); // longer than a block
    CHMAC_SHA1().HMAC_SHA1(bytesOf("abc"), 3, bytesOf(key), 80, digest);
    EXPECT_EQ(Common::CommonHelper::String2Hex(std::string(digest, digest + 20)),
              "F5F3BC49E4D8BFDAC7F9414BBF45CF6347C1D38B");
}

TEST(Base32Test, pads) {
    const std::pair<std::string, std::string> cases[] = {
        {"", ""},
        {"f", "MY======"},
        {"fo", "MZXQ===="},
        {"foo", "MZXW6==="},
        {"foob", "MZXW6YQ="},
        {"fooba", "MZXW6YTB"},
        {"foobar", "MZXW6YTBOI======"},
    };
    for (const auto& [plain, text] : cases) {
        char out[32];
        EXPECT_LE(text.size() + 1, base32EncodeGetLength(plain.size()));
        EXPECT_EQ(base32Encode(out, plain.data(), plain.size()), text.size());
        EXPECT_EQ(out, text);
        EXPECT_EQ(cyoBase32Validate(out, text.size()), 0);
        EXPECT_EQ(base32Decode(out, text.data(), text.size()), plain.size());
        EXPECT_EQ(out, plain);
    }
    const struct {
        std::string text;
        int fault;
        size_t decoded;
    } faults[] = {
        {"MY=====", -1, 0},  {"M=======", -2, 0},    {"MY=A====", -2, 1},
        {"MY1=====", -2, 0}, {"MY\xc3=====", -2, 0},
    };
    for (const auto& [text, fault, decoded] : faults) {
        char out[32];
        EXPECT_EQ(cyoBase32Validate(text.data(), text.size()), fault) << text;
        EXPECT_EQ(base32Decode(out, text.data(), text.size()), decoded) << text;
    }
}

TEST(Base32Test, staysWithinTheCapacity) {
    const std::string device(40, 'd');
    char text[66];
    std::memset(text, '#', sizeof text);
    EXPECT_EQ(base32EncodeSecret(bytesOf(device), 40, text, 64), 64);
    EXPECT_EQ(text[64], '#');
    EXPECT_EQ(base32EncodeSecret(bytesOf(device), 40, text, 65), 64);
    EXPECT_EQ(text[64], '\0');
    EXPECT_EQ(base32EncodeSecret(bytesOf(device), -1, text, 65), -1);
    unsigned char bytes[4] = {9, 9, 9, 9};
    EXPECT_EQ(base32DecodeSecret("MZXW6YTB", bytes, 3), 3);
    EXPECT_EQ(bytes[3], 9);
    EXPECT_EQ(base32DecodeSecret("MZ=", bytes, 3), -1);
}

TEST(Md5Test, digestsTexts) {
    using Common::MD5;
    const std::pair<std::string, const char*> cases[] = {
        {"", "D41D8CD98F00B204E9800998ECF8427E"},
        {"message digest", "F96B697D7CB7938D525A2F31AAF161D0"},
        {"ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789",
         "D174AB98D277D9F5A5611C2C9F419D9F"},
        {"12345678901234567890123456789012345678901234567890123456789012345678901234567890",
         "57EDF4A22BE3C955AC49DA2E2107B67A"},
    };
    for (const auto& [text, digest] : cases)
        EXPECT_EQ(MD5::md5(text), digest);
    EXPECT_NE(MD5::md5(std::string("a\0b", 3)), MD5::md5("a"));
}

TEST(Base64Test, encodesAndDecodes) {
    std::string all;
    for (int i = 0; i < 256; ++i)
        all += static_cast<char>(i);
    for (unsigned size : {0u, 1u, 2u, 3u, 255u, 256u}) {
        const std::string text = base64_encode(bytesOf(all), size);
        EXPECT_EQ(text.size(), (size + 2) / 3 * 4);
        EXPECT_EQ(base64_decode(text), all.substr(0, size));
    }
    EXPECT_EQ(base64_encode(bytesOf("fo"), 2), "Zm8=");
    EXPECT_EQ(base64_decode("Zm8"), "fo");
    EXPECT_EQ(base64_decode("Zm9v\nZm9v"), "foo");
    EXPECT_EQ(base64_decode("Zm9vY"), "foo");
    EXPECT_EQ(base64_decode("="), "");
}

} // namespace
