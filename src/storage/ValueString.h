#pragma once

#include <string>

namespace Common {

// A value that knows its type and is kept as text, filled up with zeros to whole blocks.
class ValueString {
public:
    enum Type { None, Int, Float, Double, Bool, String };

    ValueString() = default;
    ValueString(int value, int align);
    ValueString(float value, int align, int precision);
    ValueString(double value, int align, int precision);
    ValueString(bool value, int align);
    ValueString(std::string value, int align);
    ValueString(const char* value, int align)
        : ValueString(std::string(value), align) {}

    // Each throws a runtime error for a value of another type.
    int GetIntData() const;
    float GetFloatData() const;
    double GetDoubleData() const;
    bool GetBoolData() const;
    std::string GetStringData() const;

    std::string AlignTo(size_t n) const;   // with zeros up to a multiple of n; "" when n is 0
    std::string UnAlignTo(size_t k) const; // without its last k characters
    void LocalAligin(size_t n);
    void LocalUnAligin();

    Type type = None;
    std::string text;
    int precision = 5;   // digits after the point
    size_t padCount = 0; // zeros that the last alignment added

private:
    ValueString(Type valueType, std::string valueText, int align);
    std::string plain(Type expected, const char* typeName) const;
};

} // namespace Common
