/*
 * Sends the spins of the coin wheel and turns each accepted answer into a payment and an award.
 * parseActivityData has to fill the global DataTurnTableMoment first, since a spin sends its
 * cycling and payAndGrant charges its spinCost. Sending a spin costs nothing yet; coins move when
 * the reply names an award. The last grand prize is refreshed by the entry and by both kinds of
 * reply.
 */
#include "events/coins/UserDataActivityTurnTableMoment.h"

#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "events/EventJson.h"
#include "events/EventRequest.h"
#include "events/coins/SorbelCoins.h"
#include "net/ServerReply.h"
#include "storage/AwardSources.h"
#include "storage/DataSave.h"
#include "storage/Transaction.h"

StrDataTurnTableMoment DataTurnTableMoment;

namespace {

StrDataTurnTableMoment& wheel = DataTurnTableMoment;

void readGrandPrize(const rapidjson::Value& object) {
    readField(object, "last_grandprize_name", wheel.lastGrandPrizeName);
    readField(object, "last_grandprize_award", wheel.lastGrandPrizeAward);
}

// The cost goes first: a prize of coins must not hide in the statistics what was left.
bool payAndGrant(const std::string& award) {
    CDataSave& save = *CDataSave::getInstance();
    // Encloses both the payment and the claim, and its commit decides what the caller reports.
    Transaction whole(save.getSqliteDataSave());
    spendSorbelCoins(wheel.spinCost, "turn_table");
    save.claimOnce(award, false, AwardFrom_TurnTableMoment, wheel, [&] { wheel.spinAward = award; });
    return whole.commit();
}

} // namespace

void UserDataActivityTurnTableMoment::parseActivityData(const rapidjson::Value& entry) {
    readField(entry, "cycling", wheel.cycling);
    readField(entry, "spin_cost", wheel.spinCost);
    readField(entry, "startDate", wheel.startDate);
    readField(entry, "endDate", wheel.endDate);
    readGrandPrize(entry);
    // Cleared first, so an entry without a list leaves no sectors of an older wheel.
    wheel.spinAwardList.clear();
    readField(entry, "spin_award_list", wheel.spinAwardList);
}

bool UserDataActivityTurnTableMoment::spinTurnTable() {
    return sendEventRequest(RequestNet_SpinTurnTableMoment,
                            {{"request_type", "spin"}, {"cycling", wheel.cycling}});
}

void UserDataActivityTurnTableMoment::getGrandPrize() {
    sendEventRequest(RequestNet_GetGrandPrizeTurnTableMoment,
                     {{"request_type", "getGrandPrizeNotification"}});
}

void UserDataActivityTurnTableMoment::requestNet_GetTurnTableData(const RequestProperty*,
                                                                  const MessageHttp* message) {
    const ServerReply reply(message);
    // Stays empty if the spin is refused or the reply names no award. Then payAndGrant isn't
    // called, no coins are taken and the message says false.
    std::string award;
    if (reply.saysOrOmits(0)) {
        // The last award goes before the new one is granted, so that the popup can't show it for
        // this spin.
        wheel.spinAward.clear();
        readField(reply.root(), "award", award);
        readGrandPrize(reply.root());
    }
    reply.post(Msg_UpdateTurnTableMoment, !award.empty() && payAndGrant(award));
}

void UserDataActivityTurnTableMoment::requestNet_GetGrandPrizeData(const RequestProperty*,
                                                                   const MessageHttp* message) {
    const ServerReply reply(message);
    // A failed query keeps the known winner and posts nothing.
    if (!reply.saysOrOmits(0)) return;
    readGrandPrize(reply.root());
    dk::MessageCenter::getInstance()->postMessage(Msg_GrandpizeMoment);
}
