/*
 * Asks the server for the state of the prize wheel and for a spin, and copies the replies into
 * DataSpin. A configuration reply fills in the state and the sectors and marks the wheel as known;
 * a spin reply also grants the award. Both start the countdown to the next spin through
 * awaitNextSpin once the wheel is used.
 */
#include "net/NetDataSpin.h"

#include "base/misfits.h"
#include "core/Constants.h"
#include "core/time/TimeRecover.h"
#include "gamedata/AppRecords.h"
#include "gamedata/ThisDay.h"
#include "net/ServerDataManager.h"
#include "net/ServerReply.h"
#include "storage/AwardSources.h"
#include "storage/DataSave.h"

namespace json = engine::json;

namespace {

constexpr int kUsed = 0, kGranted = 1; // "state"

// A sector that can't be read keeps its place, empty.
void readSectors(const ServerReply& reply) {
    DataSpin.list.clear();
    for (const json::Value& sector : json::elements(reply["list"]))
        DataSpin.list.push_back(json::toText(json::element(sector, 1)));
}

void awaitNextSpin(const ServerReply& reply) {
    DataSpin.state = kUsed;
    TimeRecover::getInstance()->addRecover(DataSpin.resetCountdown, json::toInt(reply["resetTime"]),
                                           TimeRecover::kAccountTag);
}

} // namespace

void ServerDataManager::requestGetTurnTable() {
    requestNetData(RequestNet_GetTurnTable, {{"type", "config"}});
}

bool ServerDataManager::requestSpinTurnTable() {
    return requestNetData(RequestNet_SpinTurnTable, {{"type", "spin"}}) == Sent;
}

void NetDataSpin::handleDataTurnTableConfig(const RequestProperty*, const MessageHttp* message) {
    const ServerReply reply(message);
    const std::optional<int> state = reply.integer("state");
    // Without a state nothing is touched, so what DataSpin held before stays valid.
    if (!state) return;
    DataSpin.state = *state;
    readSectors(reply);
    if (state == kUsed) awaitNextSpin(reply);
    DataSpin.spinEnable = thisDay.visit.wheelKnown = true;
}

void NetDataSpin::handleDataSpinAward(const RequestProperty*, const MessageHttp* message) {
    const ServerReply reply(message);
    if (const std::optional<int> state = reply.integer("state")) {
        DataSpin.award.clear();
        // An answer with a state means that the spin is used up, even if it grants nothing.
        awaitNextSpin(reply);
        if (state == kGranted) {
            readSectors(reply);
            const json::Value& award = json::element(reply["award"], 0);
            // The award is shown only if it is a text and claimOnce has accepted it. Otherwise it
            // stays empty, as cleared above.
            if (json::fits(award, award.IsString()) &&
                CDataSave::getInstance()->claimOnce(award.GetString(), false, AwardFrom_TurnTable, [] {}))
                DataSpin.award = award.GetString();
        }
    } else if (!reply.isVerdict() || reply.has("state")) { // lost or unreadable: the wheel may have turned
        DataSpin.spinEnable = thisDay.visit.wheelKnown = false;
    }
    dk::MessageCenter::getInstance()->postMessage(Msg_UpdateTurnTable);
}
