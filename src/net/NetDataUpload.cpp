/*
 * Sends the player's levels, energy times, goods changes and profile to the server. The levels and
 * times are sent as they stand, and no reply to them is read here. Goods changes and the profile
 * are different: they count as pending until a reply confirms them, so the two handlers compare
 * the reply with what is stored now before they clear anything.
 */
#include "net/NetDataUpload.h"

#include <algorithm>

#include "core/text/Text.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "gamedata/EventRecords.h"
#include "net/GoodsDoubt.h"
#include "net/ServerDataManager.h"
#include "net/ServerReply.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"

namespace {

void addLevelData(rapidjson::Document& document) {
    auto& allocator = document.GetAllocator();
    rapidjson::Value levels(rapidjson::kArrayType);
    for (const auto& [number, stage] : CDataSave::getInstance()->getStageInfoList()) {
        rapidjson::Value row(rapidjson::kArrayType);
        row.Reserve(3, allocator);
        for (const int value : {stage.level, stage.score, stage.star})
            row.PushBack(value, allocator);
        levels.PushBack(row, allocator);
    }
    document.AddMember("level", levels, allocator);
    // stageLevel is the stage being played, so 5 is sent as 4 won. The max makes 0, like 1, give 0
    // and not -1.
    document.AddMember("unlimit_stage_level", std::max(DataUnlimitModel.stageLevel, 1) - 1,
                       allocator); // won
    document.AddMember("unlimit_stage_trophy", DataUnlimitModel.stageTrophy, allocator);
    document.AddMember("unlimit_stage_star", DataUnlimitModel.stageStar, allocator);
}

} // namespace

void ServerDataManager::uploadLevelData() {
    if (CDataSave::getInstance()->getPlayerInfo().playerid == "0") return; // the server knows no such player
    // The JSON is built inside a function, so it holds the progress at the moment uploadProgress
    // calls it.
    uploadProgress(RequestNet_UploadLevelData, [] {
        rapidjson::Document progress(rapidjson::kObjectType);
        addLevelData(progress);
        return Parameters{{"data", engine::json::write(progress)}};
    });
}

// The server takes the game's times for its own, and may know of more than the game.
void ServerDataManager::uploadEnergyTime() {
    // While a request that changes goods is under way, or the goods are in doubt, our times may be
    // behind the server's and would overwrite them there.
    if (changesGoods() || GoodsDoubt::getInstance()->aboutGoods()) return;
    CDataSave& save = *CDataSave::getInstance();
    save.wrapUnlimitGoodsData();
    const SPlayerInfo& player = save.getPlayerInfo();
    requestNetData(RequestNet_UploadEnergyTime,
                   {{"getEnergyStart", std::to_string(player.getenergystart)},
                    {"unlimitEnergy", std::to_string(player.unlimitenergy)},
                    {"unlimitEnergyStart", std::to_string(player.unlimitenergystart)},
                    {"unlimitEnergyEnd", std::to_string(player.unlimitenergyend)},
                    {"unlimit_goods", player.unlimit_goods}});
}

// The whole log, each time: a change stays in it until the server has named it.
void ServerDataManager::uploadGoodsChange() {
    CDataSave& save = *CDataSave::getInstance();
    const std::string log = save.getOneGoodsChangeRecordJson();
    // Marked only once the request is really sent. Marking removes nothing: the reply does that.
    if (!log.empty() && requestNetData(RequestNet_UploadGoodsChange, {{"goodsChangeRecord", log}}) == Sent)
        save.markGoodsChangesSent();
}

void NetDataUpload::handleDataUploadGoodsChange(const RequestProperty*, const MessageHttp* message) {
    const ServerReply reply(message);
    const rapidjson::Value& named = reply["handleTimeId"];
    if (!reply.says(1) || !named.IsArray()) return;
    std::vector<int64_t> stored;
    // An id that isn't a 64-bit integer is passed over, so its change stays in the log and goes
    // out again with the next upload.
    for (const rapidjson::Value& timeId : named.GetArray())
        if (timeId.IsInt64()) stored.push_back(timeId.GetInt64());
    CDataSave::getInstance()->deleteGoodsChangeRecord(stored);
}

// Else a job tries again, if need be after the next start: also when the player has changed it meanwhile.
void NetDataUpload::handleDataPlayerProfile(const RequestProperty* request, const MessageHttp* message) {
    const SPlayerInfo& player = CDataSave::getInstance()->getPlayerInfo();
    // If the player renames from "Ann" to "Bea" while "Ann" is on its way, the reply to "Ann" no
    // longer matches and "Bea" stays to be uploaded. The picture's address is compressed first,
    // because the request carried it in that form.
    const bool latest = request->userId == player.playerid && request->extraData1 == player.pet_name &&
                        request->extraData2 == dk::strZipCompressBase64(player.head_url);
    if (latest && ServerReply(message).isVerdict()) CDataSave::getInstance()->uploadPlayerProfileSuccess();
}
