#include "storage/ValueString.h"

#include <algorithm>
#include <stdexcept>

#include "core/text/CommonHelper.h"

namespace Common {

ValueString::ValueString(Type valueType, std::string valueText, int align)
    : type(valueType)
    , text(std::move(valueText)) {
    LocalAligin(align);
}

ValueString::ValueString(int value, int align)
    : ValueString(Int, CommonHelper::Int2String(value), align) {}

ValueString::ValueString(float value, int align, int digits)
    : ValueString(Float, CommonHelper::ClipFloatString(CommonHelper::Float2String(value), digits), align) {
    precision = digits;
}

ValueString::ValueString(double value, int align, int digits)
    : ValueString(Double, CommonHelper::ClipFloatString(CommonHelper::Double2String(value), digits), align) {
    precision = digits;
}

ValueString::ValueString(bool value, int align)
    : ValueString(Bool, std::string(8, value ? '1' : '0'), align) {}

ValueString::ValueString(std::string value, int align)
    : ValueString(String, std::move(value), align) {}

std::string ValueString::plain(Type expected, const char* typeName) const {
    if (type != expected) throw std::runtime_error(std::string("storage data is not ") + typeName + " type");
    return UnAlignTo(padCount);
}

int ValueString::GetIntData() const {
    return CommonHelper::String2Int(plain(Int, "int"));
}
float ValueString::GetFloatData() const {
    return CommonHelper::String2Float(plain(Float, "float"));
}
double ValueString::GetDoubleData() const {
    return CommonHelper::String2Double(plain(Double, "double"));
}
bool ValueString::GetBoolData() const {
    return CommonHelper::String2Bool(plain(Bool, "bool"));
}
std::string ValueString::GetStringData() const {
    return plain(String, "string");
}

std::string ValueString::AlignTo(size_t n) const {
    if (n == 0) return "";
    return text + std::string((n - text.size() % n) % n, '0');
}

std::string ValueString::UnAlignTo(size_t k) const {
    return text.substr(0, text.size() - std::min(k, text.size()));
}

void ValueString::LocalAligin(size_t n) {
    const std::string aligned = AlignTo(n);
    if (aligned.size() <= text.size()) return;
    padCount = aligned.size() - text.size();
    text = aligned;
}

void ValueString::LocalUnAligin() {
    text = UnAlignTo(padCount);
    padCount = 0;
}

} // namespace Common
