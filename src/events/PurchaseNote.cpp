#include "events/PurchaseNote.h"

#include "base/settings.h"
#include "storage/Transaction.h"

namespace {

std::string keyOf(const std::string& identifier) {
    return "PurchaseNote_" + identifier;
}

} // namespace

void notePurchase(const std::string& identifier, const std::string& info) {
    engine::Settings::setText(keyOf(identifier), info);
}

std::string withPurchaseNote(const std::string& identifier, std::string extraData) {
    const std::string note = engine::Settings::getText(keyOf(identifier));
    if (note.empty()) return extraData;
    Transaction::settle(keyOf(identifier), {});
    const bool known = extraData.find(note.substr(0, note.find('=') + 1)) != std::string::npos;
    return known ? extraData : extraData + note;
}
