#pragma once

#include <array>
#include <string>
#include <utility>

#include "base/bytes.h"

namespace Common {

// Values in the settings store that are not plain to read and show when somebody else changed them:
// each lies encoded beside a digest, and the file "MD5" holds a digest of the whole store.
class GameDataEncrytion {
public:
    using Digest = std::array<unsigned char, 20>;
    template <class T>
    using Found = std::pair<T, bool>; // the value, and whether it was found intact; else 0, false or ""

    static GameDataEncrytion* GetInstance();

    void SaveData(const std::string& name, const std::string& value);
    void SaveIntData(const std::string& name, int value);
    void SaveLongData(const std::string& name, long value);
    void SaveFloatData(const std::string& name, float value);
    void SaveBoolData(const std::string& name, bool value);
    void SaveStringData(const std::string& name, const std::string& value);

    bool GetData(const std::string& name, std::string& value); // leaves `value` alone when there is none
    Found<int> GetIntData(const std::string& name);
    Found<long> GetLongData(const std::string& name);
    Found<float> GetFloatData(const std::string& name);
    Found<bool> GetBoolData(const std::string& name);
    Found<std::string> GetStringData(const std::string& name);

    static Digest GetSHA1Digest(const std::string& key, const std::string& value);
    static bool VerifyUserData(const engine::Bytes& a, const engine::Bytes& b); // their first 20 bytes
    static bool DataCMP(const engine::Bytes& a, const engine::Bytes& b, size_t n);

    bool SaveMD5();
    bool VerifyMD5();
    bool IsDataFileValid() { return VerifyMD5(); }
};

} // namespace Common
