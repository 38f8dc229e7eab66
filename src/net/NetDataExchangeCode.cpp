#include "net/NetDataExchangeCode.h"

#include "core/Constants.h"
#include "gamedata/AppRecords.h"
#include "net/ServerReply.h"
#include "storage/AwardSources.h"
#include "storage/DataSave.h"

namespace {

constexpr int kRedeemed = 1, kRefused = 2; // "status"

// False when the save refuses the award.
bool redeem(const ServerReply& reply) {
    const std::optional<std::string> reward = reply.text("reward");
    if (!reward) return true;
    CDataSave& save = *CDataSave::getInstance();
    if (!save.claimOnce(*reward, false, AwardFrom_ExchangeAward, [] {})) return false;

    StrDataExchangeCode& record = DataExchangeCode;
    record.reward = *reward;
    record.identifier = reply.text("identifier").value_or("");
    if (!record.identifier.empty()) save.increaseIapTimes(record.identifier, 1); // it stands for a purchase
    return true;
}

} // namespace

void NetDataExchangeCode::handleDataExchange(const RequestProperty*, const MessageHttp* message) {
    using enum StrDataExchangeCode::State;
    const ServerReply reply(message);
    if (reply.says(kRedeemed))
        DataExchangeCode.state = redeem(reply) ? Redeemed : Failed;
    else if (reply.says(kRefused))
        DataExchangeCode.state = RefusedByServer;
    else if (!reply.readable() || reply.has("status"))
        DataExchangeCode.state = Failed;
    dk::MessageCenter::getInstance()->postMessage(Msg_ExchangeCodeResult);
}
