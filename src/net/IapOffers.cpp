#include <cmath>
#include <cstdlib>

#include "base/log.h"
#include "core/Constants.h"
#include "core/Screens.h"
#include "events/EventJson.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "net/NetDataInAppPurchase.h"
#include "net/ServerDataManager.h"
#include "net/ServerReply.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "storage/AwardSources.h"
#include "storage/DataSave.h"
#include "store/SorbelSubscribeManager.h"

namespace json = engine::json;

// --- The catalogue ---

namespace {

IapConfigData readProduct(const json::Value& entry) {
    IapConfigData product{.consumable = 0};
    readField(entry, "type", product.type);
    readField(entry, "id", product.id);
    readField(entry, "identifier", product.identifier);
    readField(entry, "goods", product.goods);
    readField(entry, "extra", product.extra);
    readField(entry, "tag", product.tag);
    readField(entry, "consumable", product.consumable);
    readField(entry, "name", product.name);
    readField(entry, "logo", product.logo);
    readField(entry, "title", product.title);
    const auto decimal = [&entry](const char* key) { // the server writes these as texts
        std::string text;
        readField(entry, key, text);
        const float number = std::strtof(text.c_str(), nullptr);
        return std::isfinite(number) ? number : 0;
    };
    product.price = decimal("price");
    product.discount = decimal("discount");
    product.purchase_limit_cost = decimal("purchase_limit_cost");
    return product;
}

} // namespace

void ServerDataManager::requestGetIapItemData() {
    requestNetData(RequestNet_GetIAPItemData,
                   {{"request_type", "getIAPItemData"}, {"shop_version", Shop_Version}});
}

void NetDataInAppPurchase::handleDataGetIAPItem(const RequestProperty*, const MessageHttp* message) {
    const ServerReply reply(message);
    const json::Value& entries = reply["iapdata"];
    if (!reply.saysOrOmits(0) || !(entries.IsArray() || entries.IsNull())) return;

    DataIAPItem.received = true;
    if (entries.IsArray()) {
        std::vector<IapConfigData> products;
        for (const json::Value& entry : entries.GetArray())
            if (IapConfigData product = readProduct(entry); !product.identifier.empty())
                products.push_back(std::move(product));
            else
                engine::logLine("A product without an identifier is left out: no store could sell it");
        CDataGame::getInstance()->updateAllIapDataList(std::move(products));
        checkIapsWithPurchaseSum();
    }
    if (reply.has("shopinfo")) CDataGame::getInstance()->parseShopIapNameList(reply["shopinfo"]);
    dk::MessageCenter::getInstance()->postMessage(Msg_GetIapConfig);
}

// --- A subscription's free reward ---

namespace {

constexpr int kGranted = 1, kTakenBefore = 2; // "state"

bool grantFreeReward(const json::Value& awardInfo) {
    CDataSave& save = *CDataSave::getInstance();
    return save.claimOnce(json::getText(awardInfo, "goods"), false, AwardFrom_PurchaseFree, [&] {
        save.playerGetAward(json::getText(awardInfo, "extra"), false, AwardFrom_PurchaseFree);
    });
}

} // namespace

void ServerDataManager::requestGetFreeIap(const std::string& type, const std::string& originalId) {
    coverScreen(requestNetData(
        RequestNet_GetFreeIap,
        {{"shop_version", Shop_Version}, {"type", type}, {"original_id", originalId}, {"sandbox", "0"}}));
}

void NetDataInAppPurchase::handleDataGetFreeIap(const RequestProperty* request, const MessageHttp* message) {
    const std::string& identifier = request->extraData1;
    const ServerReply reply(message);
    const bool granted = reply.says(kGranted, "state") && grantFreeReward(reply["award_info"]);
    if (!granted && !reply.says(kTakenBefore, "state"))
        return screens().showConsumeLayer(ConsumeState_StoreUnavailable);

    if (granted) CDataSave::getInstance()->resetZeroIapTimes(identifier);
    if (const IapConfigData* product = CDataGame::getInstance()->getFixedIdentifierIapData(identifier)) {
        if (product->type == kSubscriptionType)
            CSorbelSubscribeManager::getInstance()->setStateWithId(ESubscribeId(product->id),
                                                                   SubscribeState_Claimed);
        if (granted)
            GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ClaimIAPFree, {product->type, product->id});
    }
    dk::MessageCenter::getInstance()->postMessage(Msg_GetFreeIapSuccess);
    screens().showConsumeLayer(ConsumeState_Done);
}
