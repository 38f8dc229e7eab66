#pragma once

#include <memory>
#include <string>

#include "core/Singleton.h"

namespace Common {

// A cipher for texts. A cipher string begins with ten characters that tell the text's length; then
// follow the enciphered blocks. The key always comes from the caller.
class EncrypAlgorithm {
public:
    virtual ~EncrypAlgorithm() = default;
    virtual void SetKey(std::string key) = 0;
    virtual std::string EncryptionString(const std::string& text) = 0;
    virtual std::string DecryptionString(const std::string& text) = 0; // throws when shorter than the header
};

enum class EncrypAlgorithmType { None = 0, DES = 1, AES = 2 };

// One that keeps its key.
class KeyedAlgorithm : public EncrypAlgorithm {
public:
    void SetKey(std::string key) override { m_key = std::move(key); }
    std::string GetKey() const { return m_key; }

protected:
    std::string m_key;
};

// DES in ECB under the first 8 bytes of the key. "" for a broken cipher string.
class DES : public KeyedAlgorithm {
public:
    std::string EncryptionString(const std::string& text) override;
    std::string DecryptionString(const std::string& text) override;
};

// AES in CBC from a chain of zeros, with a key of 16 or 32 bytes. Throws for other keys and for a
// broken cipher string.
class AES : public KeyedAlgorithm {
public:
    std::string EncryptionString(const std::string& text) override;
    std::string DecryptionString(const std::string& text) override;
};

// The cipher that is in use. Without one, texts turn into empty texts.
class EncrypHandler : public EncrypAlgorithm {
public:
    static EncrypHandler* GetInstance() { return Singleton<EncrypHandler>::getInstance(); }

    void SetAlgorithm(EncrypAlgorithmType type); // starts anew, without a key

    void SetKey(std::string key) override;
    std::string EncryptionString(const std::string& text) override;
    std::string DecryptionString(const std::string& text) override;

private:
    std::unique_ptr<EncrypAlgorithm> m_algorithm;
};

} // namespace Common
