#include "store/ReportedReceipts.h"

#include <mutex>

#include "base/json.h"
#include "base/settings.h"
#include "events/PurchaseNote.h"
#include "storage/DataSave.h"
#include "storage/Transaction.h"

using engine::Settings;
namespace json = engine::json;

namespace {

constexpr char kKey[] = "IapManager_ReportedReceipts"; // [[order, identifier, receipt, extra], ...]

std::mutex mutex; // for the key

void readWaiting(json::Document& list) {
    const std::string text = Settings::getText(kKey);
    if (text.empty() || !json::parse(text, list, kKey) || !list.IsArray()) list.SetArray();
}

void add(json::Document& list, const ReportedReceipt& receipt) {
    json::Value row(rapidjson::kArrayType);
    for (const std::string* text :
         {&receipt.orderId, &receipt.identifier, &receipt.receipt, &receipt.extra}) {
        json::Value value(text->data(), static_cast<rapidjson::SizeType>(text->size()), list.GetAllocator());
        row.PushBack(value, list.GetAllocator());
    }
    list.PushBack(row, list.GetAllocator());
}

} // namespace

bool ReportedReceipts::add(const ReportedReceipt& receipt) {
    const std::lock_guard lock(mutex);
    json::Document list;
    readWaiting(list);
    ::add(list, receipt);
    Settings::setText(kKey, json::write(list));
    return Settings::flush(); // paid money must outlive a power failure too
}

void ReportedReceipts::moveIntoSave() {
    CDataSave* save = CDataSave::getInstance();
    if (!save->getSqliteDataSave() || !Settings::has(kKey)) return;
    const std::lock_guard lock(mutex);
    json::Document list;
    readWaiting(list);
    Transaction whole(save->getSqliteDataSave());
    const std::string newest = "&max_level=" + std::to_string(save->getCurrentMaxUnlockLevel());
    for (const json::Value& row : list.GetArray()) {
        const auto text = [&](size_t column) { return json::toText(json::element(row, column)); };
        save->addOneIapRecord(text(0), text(1), text(2), newest + levelOfPurchase(text(1)) + text(3));
    }
    // Killed in between, the next start brings them again, and the save knows their order numbers.
    if (!whole.commit()) return;
    Settings::remove(kKey);
    Settings::flush(); // or a power failure could bring them back after they were verified
}
