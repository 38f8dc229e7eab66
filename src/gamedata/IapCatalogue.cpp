/*
 * Builds the list of products for the current store channel, from the local database or from a
 * list passed in, and answers lookups on it. Both sources end in parseLocalIapConfigData, which
 * writes the price texts and splits the goods. The lookups return pointers into m_vecIap, which
 * become invalid when the list is loaded again or replaced. Shop lists hold only product names,
 * which are resolved against the catalogue when a shop is filled.
 */
#include "gamedata/DataGame.h"

#include <algorithm>
#include <cstdio>
#include <optional>

#include "base/files.h"
#include "base/json.h"
#include "base/log.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "gamedata/PurchaseTable.h"
#include "gamedata/SorbelMatchCommon.h"
#include "platform/PlatformInterface.h"
#include "storage/DataSave.h"
#include "storage/MySQLite.h"
#include "store/IapManager.h"

namespace json = engine::json;

std::string G_IapCurrency;

namespace {

constexpr char kShopInfo[] = "shopinfo.json";
constexpr char kDefaultCurrency[] = "USD";
constexpr char kNoExtra[] = "Gold=0+EnergyTime=0";
constexpr float kSmallestPurchase = 0.99f;

// The currencies of the Aries stores, in the order of their price columns.
struct Currency {
    const char* code;
    const char* format;
};
// loadIapConfigCallback reads one price column for each entry, in this order, so an added or moved
// entry must match the table. A price of 2.5 reads "USD2.5", and 129.6 reads "KES130".
constexpr Currency kCurrencies[] = {
    {"USD", "USD%.1f"}, {"KES", "KES%.0f"}, {"KOBO", "KOBO\n%.0f"}, {"INR", "INR%.0f"}};

bool isAries(int channel) {
    return channel == IapChannel::AriesAha || channel == IapChannel::AriesPs;
}

std::string formatted(const char* format, double price) {
    // snprintf cuts a longer text and still terminates it. The format must hold exactly one
    // floating-point conversion, since one double is passed.
    char text[64];
    std::snprintf(text, sizeof text, format, price);
    return text;
}

void usePricesOfCurrency(IapConfigData& product) {
    // Until updatePrices has set a currency, USD counts. The code has to be one of those in
    // kCurrencies, as prices and texts are filled for those alone.
    const std::string currency = G_IapCurrency.empty() ? kDefaultCurrency : G_IapCurrency;
    product.price = product.currencyPrices[currency];
    product.priceText = product.currencyPriceTexts[currency];
}

void writePrice(IapConfigData& product, int channel) {
    if (isAries(channel)) {
        // The texts of all currencies are made at once, so a later change of currency only has to
        // pick another one.
        for (const Currency& currency : kCurrencies)
            product.currencyPriceTexts[currency.code] =
                formatted(currency.format, product.currencyPrices[currency.code]);
        usePricesOfCurrency(product); // the store is told the price that the player reads
    } else if (channel == IapChannel::TaVik || channel == IapChannel::FLAG_Error) {
        // The cast drops the fraction: 6.5 reads "￥6".
        product.priceText = "￥" + std::to_string(static_cast<int>(product.price));
    } else {
        product.priceText = formatted(channel == IapChannel::ShareIt ? "₹%.2f" : "US$%.2f", product.price);
        const std::string named =
            channel == IapChannel::GooglePlay ? IapManager::knownPrice(product.identifier) : "";
        // The price known to the store replaces the dollar text. On other channels, or while no
        // price is known, the name is empty and the text above stays.
        if (!named.empty()) product.priceText = named;
    }
}

// The server's products have one price and no partner number: what a store needs beyond that stays as it was
// known. Without it a partner purchase would order item 0, and all Aries prices would read 0.
void keepStoreData(IapConfigData& product, const IapConfigData* known, int channel) {
    if (known) {
        product.uuid = known->uuid;
        product.currencyPrices = known->currencyPrices;
    }
    // A product that is new to an Aries store has no prices by currency, so its single price
    // stands in for each of them: 5 becomes 5 in all four.
    if (!isAries(channel) || !product.currencyPrices.empty()) return;
    for (const Currency& currency : kCurrencies)
        product.currencyPrices[currency.code] = product.price;
}

// Null when a list of the shop holds anything but names.
std::optional<std::vector<ShopIapConfigData>> shopLists(const json::Value& lists) {
    if (!lists.IsObject()) return std::nullopt;
    std::vector<ShopIapConfigData> result;
    for (const auto& list : lists.GetObject()) {
        if (!list.value.IsArray()) return std::nullopt;
        ShopIapConfigData& shop = result.emplace_back();
        shop.listName = json::toText(list.name);
        for (const json::Value& name : list.value.GetArray()) {
            // One wrong entry rejects the whole set, so parseShopIapNameList replaces the lists
            // completely or keeps those it had.
            if (!name.IsString()) return std::nullopt;
            shop.productNames.push_back(name.GetString());
        }
    }
    return result;
}

// Takes a pointer to member as the projection, so one search serves identifier, name and uuid.
// With duplicates the first in list order wins, and the result points into the vector passed in.
template <class Field, class Key>
IapConfigData* firstWith(std::vector<IapConfigData>& products, Field field, const Key& key) {
    const auto found = std::ranges::find(products, key, field);
    return found == products.end() ? nullptr : &*found;
}

} // namespace

const char* purchaseTable(int channel) {
    switch (channel) {
    case IapChannel::AppStore:
        return "iosiapdata";
    case IapChannel::GooglePlay:
        return "googleiapdata";
    case IapChannel::Amazon:
        return "amazoniapdata";
    case IapChannel::Catappult:
        return "catappultiapdata";
    case IapChannel::ShareIt:
        return "shareitiapdata";
    case IapChannel::AriesAha:
        return "ariesahaiapdata";
    case IapChannel::AriesPs:
        return "ariespsiapdata";
    case IapChannel::TaVik:
        return "tavikiapdata";
    default:
        // An unknown channel still gets a name, which loadIapConfigData checks for a table before
        // it queries.
        return "Error";
    }
}

int currentIapChannel() {
    const int channel = G_IapChannel;
    if (channel == IapChannel::FLAG_Error) engine::logLine("currentIapChannel is IapChannel::FLAG_Error!");
    return channel;
}

void CDataGame::loadIapConfigData() {
    const std::string table = purchaseTable(currentIapChannel());
    // This check comes before the clear, so without a table the products already loaded stay in
    // place.
    if (!m_sqlite || !m_sqlite->tableIsExist(table)) {
        engine::logLine("警告：%s表格不存在", table.c_str());
        return;
    }
    m_vecIap.clear();
    // The callback only stores the raw rows. The price texts and the split goods come from the
    // next call, which therefore has to follow the query.
    m_sqlite->execSQL("SELECT * FROM " + table, loadIapConfigCallback);
    parseLocalIapConfigData();
}

int CDataGame::loadIapConfigCallback(void*, int columns, char** values, char** names) {
    const Common::Row row(columns, values, names);
    // By SQLite's convention a result other than 0 stops the query.
    if (!row) return -1;
    const int channel = G_IapChannel;

    IapConfigData product;
    // Columns are read by position, not by name, and their number depends on the channel, hence
    // the running index. The tag is column 6 for most stores, 7 for TaVik with its extra uuid, and
    // 9 for Aries with four prices instead of one.
    int column = 0;
    product.type = row.num(column++);
    product.id = row.num(column++);
    if (channel == IapChannel::TaVik) product.uuid = row.num(column++);
    product.identifier = row.text(column++);
    product.goods = row.text(column++);
    product.extra = row.text(column++);
    if (isAries(channel)) {
        for (const Currency& currency : kCurrencies)
            product.currencyPrices[currency.code] = static_cast<float>(row.real(column++));
    } else {
        product.price = static_cast<float>(row.real(column++));
    }
    product.tag = row.num(column++);
    // From here on the index stands on the column last looked at and is raised before the next
    // read. A null leaves the default of consumable or discount as it is, but the index still
    // moves on.
    if (!row.isNull(column)) product.consumable = row.num(column);
    if (!row.isNull(++column)) product.discount = static_cast<float>(row.real(column));
    product.name = row.text(++column);
    product.logo = row.text(++column);
    product.title = row.text(++column);
    product.purchase_limit_cost = static_cast<float>(row.real(++column));
    // The callback is static, as a plain function pointer is needed, so it reaches the list
    // through the singleton.
    getInstance()->m_vecIap.push_back(std::move(product));
    return 0;
}

void CDataGame::parseLocalIapConfigData() {
    const int channel = G_IapChannel;
    for (IapConfigData& product : m_vecIap) {
        writePrice(product, channel);
        // Gives a product without extras both entries at 0, so that the list parsed below isn't
        // empty.
        if (product.extra.empty()) product.extra = kNoExtra;
        // parseConfigData appends, so entries from an earlier pass would otherwise be doubled.
        product.goodsList.clear();
        product.extraList.clear();
        SorbelMatchCommon::parseConfigData(product.goods, product.goodsList, "+", "=");
        SorbelMatchCommon::parseConfigData(product.extra, product.extraList, "+", "=");
    }
}

void CDataGame::loadShopIapList() {
    json::Document document;
    if (json::parse(engine::Files::readText(kShopInfo), document, kShopInfo)) parseShopIapNameList(document);
}

void CDataGame::parseShopIapNameList(const rapidjson::Value& value) {
    if (auto lists = shopLists(json::member(value, "shop_list"))) m_vecShopIap = std::move(*lists);
}

void CDataGame::updateAllIapDataList(std::vector<IapConfigData> list) {
    // This must run before the list is replaced, because the data to keep is looked up in the old
    // m_vecIap. A product that was not in it gets null here.
    for (IapConfigData& product : list)
        keepStoreData(product, getFixedIdentifierIapData(product.identifier), G_IapChannel);
    m_vecIap = std::move(list);
    parseLocalIapConfigData();
    IapManager::getInstance()->requestProducts();
}

void CDataGame::updatePrices(const std::string& channelName, const std::string& currency) {
    // Other channels leave the currency and the prices untouched.
    if (channelName != "aries") return;
    G_IapCurrency = currency;
    // Only picks among the prices and texts that writePrice has prepared; nothing is formatted
    // again. The message goes out afterwards, so its listeners read the new prices.
    for (IapConfigData& product : m_vecIap)
        usePricesOfCurrency(product);
    dk::post(Msg_GetIapConfig);
}

std::vector<IapConfigData>& CDataGame::getTotalIapData(bool onlyEnabled) {
    if (!onlyEnabled) return m_vecIap;
    // The filtered list is a copy in a member and is rebuilt by each such call, which overwrites
    // what an earlier caller still refers to. Without the filter the caller gets the catalogue
    // itself, and changes to it last.
    m_vecIapEnabled = m_vecIap;
    std::erase_if(m_vecIapEnabled, [this](const IapConfigData& p) { return !checkFixedIapDataEnable(&p); });
    return m_vecIapEnabled;
}

std::vector<std::string> CDataGame::getTotalIapIdentifier(bool onlyEnabled) {
    std::vector<std::string> identifiers;
    for (const IapConfigData& product : m_vecIap)
        if (!onlyEnabled || checkFixedIapDataEnable(&product)) identifiers.push_back(product.identifier);
    return identifiers;
}

IapConfigData* CDataGame::getFixedTypeIDIapData(int type, int id) {
    // Type and id identify a product only together, so both have to match.
    const auto found =
        std::ranges::find_if(m_vecIap, [&](const IapConfigData& p) { return p.type == type && p.id == id; });
    return found == m_vecIap.end() ? nullptr : &*found;
}

IapConfigData* CDataGame::getFixedIdentifierIapData(const std::string& identifier) {
    return firstWith(m_vecIap, &IapConfigData::identifier, identifier);
}

IapConfigData* CDataGame::getFixedNameIapData(const std::string& name) {
    return firstWith(m_vecIap, &IapConfigData::name, name);
}

IapConfigData* CDataGame::getFixedUUIDIapData(int uuid) {
    // 0 means that there is no partner number; searching for it could find a product that merely
    // lacks one.
    return uuid == 0 ? nullptr : firstWith(m_vecIap, &IapConfigData::uuid, uuid);
}

bool CDataGame::checkFixedIapDataEnable(const IapConfigData* record) const {
    if (!record) return false;
    const float limit = record->purchase_limit_cost;
    // A limit of 0 or less means no limit. With a limit of 10 the product is on sale at a purchase
    // sum of 9.5 and gone at 10.
    return limit <= 0 || limit > CDataSave::getInstance()->getPurchaseSum();
}

void CDataGame::getFixedTypeIapData(int type, std::vector<IapConfigData>& out, bool onlyEnabled) const {
    for (const IapConfigData& product : m_vecIap)
        if (product.type == type && (!onlyEnabled || checkFixedIapDataEnable(&product)))
            out.push_back(product);
    // The products are appended to what the caller passed in, and the sort covers all of it. Being
    // stable, it keeps the catalogue's order among equal ids.
    std::ranges::stable_sort(out, {}, &IapConfigData::id);
}

void CDataGame::getShopIapData(const std::string& listName, std::vector<IapConfigData>& out,
                               bool onlyEnabled) {
    out.clear();
    const auto list = std::ranges::find(m_vecShopIap, listName, &ShopIapConfigData::listName);
    // The output is cleared first, so an unknown list name gives an empty shop and not the
    // previous one.
    if (list == m_vecShopIap.end()) return;
    for (const std::string& name : list->productNames) {
        const IapConfigData* product = getFixedNameIapData(name);
        // Names without a product in this channel's catalogue are skipped. The rest keep the order
        // of the shop list and are copied, so they outlast a reload.
        if (product && (!onlyEnabled || checkFixedIapDataEnable(product))) out.push_back(*product);
    }
}

void CDataGame::getShopIapData(std::vector<IapConfigData>& out, bool onlyEnabled) {
    // Chooses the shop by what the player has spent so far: a sum of 0 gives "default", 4.99 gives
    // "purchase_more_0.99".
    const bool hasPaid = CDataSave::getInstance()->getPurchaseSum() >= kSmallestPurchase;
    getShopIapData(hasPaid ? "purchase_more_0.99" : "default", out, onlyEnabled);
}
