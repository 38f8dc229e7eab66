#include "net/NetDataActivity.h"

#include "base/misfits.h"
#include "core/time/Days.h"
#include "events/minor/SmallEventRecords.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "net/GoodsDoubt.h"
#include "net/NetDataInAppPurchase.h"
#include "net/ServerReply.h"
#include "storage/DataSave.h"

namespace json = engine::json;

// From what is left to play, the server sees whether to send endless levels, and which.
bool NetDataActivity::getOnlineActivityRequest(RequestNetEnum, Parameters& parameters) {
    const int remaining = CDataGame::getInstance()->getTotalLevelCurrentVersion() -
                          CDataSave::getInstance()->getCurrentMaxUnlockLevel();
    parameters = {{"shop_version", Shop_Version},
                  {"normalLevelRemain", std::to_string(remaining)},
                  {"completeUnlimitLevel", std::to_string(DataUnlimitModel.stageLevel - 1)}};
    return true;
}

bool NetDataActivity::turnsDown(const MessageHttp& reply) {
    return reply.responseCode >= 400 && reply.responseCode < 500;
}

void NetDataActivity::handleDataOnlineActivity(const RequestProperty* request, const MessageHttp* reply) {
    if (readFirstList(request, reply) != List::Missing) DataActivity.received = true;
}

// The times in a list count from when it was written. One that comes later than any request may take was on
// its way while the app was away, and they may be over.
NetDataActivity::List NetDataActivity::readList(const RequestProperty* request, const MessageHttp* reply,
                                                StrDataBase* (*read)(const rapidjson::Value&)) {
    if (dk::currentMillisecond() - int64_t(request->sendTimeMs) > kLongestWay * 1000) return List::Missing;
    if (turnsDown(*reply)) return List::Whole;
    const ServerReply list(reply);
    const json::Misfits misfits;
    const size_t size = json::size(list.root());
    if (misfits.any() || list.root().IsNull()) return List::Missing;
    List result = List::Whole;
    for (size_t i = 0; i < size; ++i) {
        const json::Misfits entrysMisfits;
        StrDataBase* event = read(json::element(list.root(), i));
        if (!entrysMisfits.any()) continue;
        result = List::WithGaps;
        if (event) GoodsDoubt::getInstance()->keep(*event);
    }
    return result;
}

// The upload, the ranking and the award.
bool NetDataActivity::getCollectedLineRequest(RequestNetEnum kind, Parameters& parameters) {
    parameters.emplace("period", std::to_string(DataCollectedLine.period));
    if (kind != RequestNet_GetCollectedLineAward)
        parameters["count"] = std::to_string(DataCollectedLine.count);
    return true;
}

bool NetDataActivity::getRedeemCLRequest(RequestNetEnum kind, Parameters& parameters) {
    parameters = {{"target", std::to_string(DataRedeemWithCL.count)},
                  {"period", std::to_string(DataRedeemWithCL.period)},
                  {"type", kind == RequestNet_GetRedeemCLAward ? "getReward" : "upload"}};
    return true;
}

bool NetDataActivity::uploadOfflineStepUsedRequest(RequestNetEnum, Parameters& parameters) {
    parameters = {{"request_type", "uploadStepUsed"},
                  {"countUsed", std::to_string(DataOfflineStep.count_used)}};
    return true;
}

bool NetDataActivity::claimPreventLoss(RequestNetEnum, Parameters& parameters) {
    parameters = {{"request_type", "claim_alway_gift"}};
    return true;
}
