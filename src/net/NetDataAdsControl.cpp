#include "net/NetDataAdsControl.h"

#include "ads/AdsControler.h"
#include "ads/AdsItemFreeGift.h"
#include "core/Constants.h"
#include "net/ServerDataManager.h"
#include "net/ServerReply.h"
#include "storage/AwardSources.h"
#include "storage/DataSave.h"

namespace {

constexpr int kClaimAccepted = 1;

VideoGiftResult takeVideoGift(const ServerReply& reply) {
    const std::optional<int> status = reply.result(kClaimAccepted);
    if (!status) return {};
    AdsItemFreeGift::getInstance()->parseClaimData(reply.root());
    const std::string type = reply.text("requestType").value_or("");
    if (status != kClaimAccepted || (type != "2" && type != "3")) return {type, "", ""};

    const VideoGiftResult gift{type, reply.text("award").value_or(""),
                               reply.text("giftPackage").value_or("")};
    CDataSave& save = *CDataSave::getInstance();
    const auto withPackage = [&] { save.playerGetAward(gift.giftPackage, false, AwardFrom_FreeAdGift); };
    return save.claimOnce(gift.award, false, AwardFrom_FreeAdGift, withPackage) ? gift : VideoGiftResult();
}

} // namespace

void ServerDataManager::requestGetAdsRevenueData() {
    requestNetData(RequestNet_GetAdsRevenue, {{"request_type", "get_config"}});
}

void ServerDataManager::updateControlCondition(const std::string& event) {
    requestNetData(RequestNet_UploadControl, {{"event", event}});
}

void ServerDataManager::sendFbAirEcpm(const std::string& userId, const std::string& adUnitName,
                                      const std::string& demandPartnerData) {
    requestNetData(
        RequestNet_FbAirEcpm,
        {{"user_id", userId}, {"ad_unit_name", adUnitName}, {"demand_parterner_data", demandPartnerData}});
}

void NetDataAdsControl::handleDataStatisticCondition(const RequestProperty*, const MessageHttp* message) {
    const ServerReply reply(message);
    if (reply.says(0)) AdsControler::getInstance()->parseStatisticConditionData(reply.root());
}

void NetDataAdsControl::handleDataAwardVideoGift(const RequestProperty*, const MessageHttp* message) {
    dk::MessageBase result =
        dk::MessageBase::owning(Msg_UpdateVideoAward, takeVideoGift(ServerReply(message)));
    dk::MessageCenter::getInstance()->postMessage(Msg_UpdateVideoAward, &result);
}
