/*
 * Handles the claims and the purchase of a season pass whose state is in the shared record
 * DataSorbelPass. Claiming only sends a request and leaves the record as it is; the handler of the
 * reply passes through grantClaim(), which stores the awards and the new flags together and then
 * posts success or failure. m_claimResult carries the details from the request through the reply
 * to that message. What is left from an earlier cycle sits in the pre* fields, and its claims name
 * that cycle instead of the present one. A purchase is booked in a transaction of its own.
 */
#include "events/pass/UserDataActivitySorbelPass.h"

#include <algorithm>

#include "base/log.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "events/EventJson.h"
#include "events/EventRequest.h"
#include "events/PurchaseNote.h"
#include "events/pass/PassRow.h"
#include "gamedata/DataGame.h"
#include "gamedata/ThisDay.h"
#include "net/NetDataActivity2.h"
#include "net/ServerReply.h"
#include "storage/AwardSources.h"
#include "storage/DataSave.h"
#include "storage/Transaction.h"

namespace {

StrDataSorbelPass& pass = DataSorbelPass;

// Tells only whether the request went out; whether the award is granted is known when the reply
// comes.
UserDataActivitySorbelPass::ClaimStart claim(RequestNetEnum kind, const EventParameters& parameters) {
    return sendEventRequest(kind, parameters) ? UserDataActivitySorbelPass::ClaimSent
                                              : UserDataActivitySorbelPass::ClaimNotSent;
}

} // namespace

void UserDataActivitySorbelPass::saveData() {
    kPassRow.write({{"cycling", pass.cycling},
                    {"level", pass.level},
                    {"score", pass.score},
                    {"gold", pass.gold},
                    {"claim_free_flag", getLevelAwardFlag(true)},
                    {"claim_gold_flag", getLevelAwardFlag(false)}});
    uploadData();
}

void UserDataActivitySorbelPass::uploadData() {
    // The parameters are built inside the function handed over, so they hold the record's values
    // at the time it is called.
    uploadEventData(RequestNet_SorbelPass_UploadData, [this] {
        return EventParameters{{"request_type", "upload_data"},
                               {"cycling", pass.cycling},
                               {"level", pass.level},
                               {"score", pass.score},
                               {"gold", pass.gold},
                               {"claim_gold_box", pass.goldBoxClaimed},
                               {"claim_free_flag", getLevelAwardFlag(true)},
                               {"claim_gold_flag", getLevelAwardFlag(false)}};
    });
}

// A claim names the flags as they will be once it is granted.
auto UserDataActivitySorbelPass::claimLevelAward(int index, bool isFree) -> ClaimStart {
    const StrAwardBox* box = getAwardBox(index, isFree);
    // Without a box no request is sent and m_claimResult stays as it was.
    if (!box) return NothingToClaim;
    // Only the string of the claimed track gets the new mark, the other goes as it stands. Both
    // are copies, so a refused claim leaves nothing to undo in the record.
    const ClaimStart start = claim(
        RequestNet_SorbelPass_LevelAward,
        {{"request_type", "claim_award_level"},
         {"cycling", pass.cycling},
         {"level", index},
         {"is_free", isFree},
         {"awards", box->award},
         {"claim_free_flag", isFree ? getClaimLevelAwardFlag(true, index) : getLevelAwardFlag(true)},
         {"claim_gold_flag", isFree ? getLevelAwardFlag(false) : getClaimLevelAwardFlag(false, index)}});
    // Set only after a successful send, so a claim that never left does not overwrite the details
    // of an earlier one.
    if (start == ClaimSent) { // its reply may garble them
        m_claimResult.level = index;
        m_claimResult.isFree = isFree;
    }
    return start;
}

auto UserDataActivitySorbelPass::claimAllAward() -> ClaimStart {
    const std::string awards = getWaitClaimLeveAward();
    if (awards.empty()) return NothingToClaim;
    // An earlier cycle's awards go first and alone; the present cycle needs another claim after
    // they are granted.
    const bool leftOver = !pass.preAwards.empty();
    const std::string reached = getClaimAllAwardFlag();
    // Awards, cycle and flags must all speak of the same cycle, so each is chosen by leftOver. For
    // the present cycle the gold flags stay empty unless the pass is bought.
    return claim(RequestNet_SorbelPass_AllAward,
                 {{"request_type", "claim_award_all"},
                  {"cycling", leftOver ? pass.preCycling : pass.cycling},
                  {"awards", awards},
                  {"claim_free_flag", leftOver ? pass.preFreeFlags : reached},
                  {"claim_gold_flag", leftOver ? pass.preGoldFlags : (pass.purchased ? reached : "")}});
}

auto UserDataActivitySorbelPass::claimGoldBox() -> ClaimStart {
    return claim(RequestNet_SorbelPass_BoxAward,
                 {{"request_type", "claim_gold_box"},
                  {"cycling", pass.preGold != 0 ? pass.preCycling : pass.cycling},
                  {"gold", getWaitClaimGold()}});
}

std::string UserDataActivitySorbelPass::getClaimLevelAwardFlag(bool isFree, int index) const {
    std::string flags = getLevelAwardFlag(isFree);
    // Counts from 0: index 2 turns "0000" into "0010". An index out of range leaves the flags
    // unchanged.
    if (index >= 0 && index < int(flags.size())) flags[index] = '1';
    return flags;
}

std::string UserDataActivitySorbelPass::getClaimAllAwardFlag() const {
    // Marks every level reached and fills up with zeros: level 3 of 5 with six award entries gives
    // "111000". A level beyond levelCount() counts as the last one.
    std::string flags(std::min(pass.level, pass.levelCount()), '1');
    flags.resize(pass.levelAwards.size(), '0');
    return flags;
}

void UserDataActivitySorbelPass::requestNet_ClaimLevelAward(const RequestProperty*,
                                                            const MessageHttp* message) {
    const ServerReply reply(message);
    grantClaim(reply, Msg_SorbelPass_ClaimSuccess_Level, [&] {
        // The reply's values go over those that claimLevelAward() kept.
        readField(reply.root(), "level", m_claimResult.level);
        readField(reply.root(), "is_free", m_claimResult.isFree);
        const bool isFree = m_claimResult.isFree;
        setLevelAwardClaimFlag(getClaimLevelAwardFlag(isFree, m_claimResult.level), isFree, true);
        return true;
    });
}

void UserDataActivitySorbelPass::requestNet_ClaimAllAward(const RequestProperty*,
                                                          const MessageHttp* message) {
    grantClaim(ServerReply(message), Msg_SorbelPass_ClaimSuccess_All, [this] {
        // grantClaim() has read the cycle from the reply before this runs. Emptying preAwards lets
        // the next claimAllAward() turn to the present cycle, and false skips the save, since
        // nothing in this cycle has changed.
        if (m_claimResult.cycling == pass.preCycling) {
            pass.preAwards = pass.preFreeFlags = pass.preGoldFlags = "";
            return false;
        }
        // Covers the same levels that getClaimAllAwardFlag() marks with '1', so the record ends up
        // matching the flags that were sent.
        for (int i = 0; i < std::min(pass.level, pass.levelCount()); ++i) {
            pass.levelAwards[i].freeClaimed = true;
            pass.levelAwards[i].goldClaimed = pass.purchased;
        }
        return true;
    });
}

void UserDataActivitySorbelPass::requestNet_ClaimGoldBox(const RequestProperty*, const MessageHttp* message) {
    grantClaim(ServerReply(message), Msg_SorbelPass_ClaimSuccess_GoldBox, [this] {
        if (m_claimResult.cycling == pass.preCycling) {
            // With no old gold left, claimGoldBox() names the present cycle again.
            pass.preGold = 0;
            return false;
        }
        pass.goldBoxClaimed = true;
        return true;
    });
}

// Grants what the server sends, not what was asked for. `mark` answers whether it changed this cycle.
void UserDataActivitySorbelPass::grantClaim(const ServerReply& reply, const char* success,
                                            const std::function<bool()>& mark) {
    // Leaves before anything is read or granted, so a refused claim changes neither the awards nor
    // the record.
    if (!reply.saysOrOmits(0)) return claimFaild();
    readField(reply.root(), "cycling", m_claimResult.cycling);
    // Emptied first, so a reply without awards cannot grant those of the claim before.
    m_claimResult.awards.clear();
    readField(reply.root(), "awards", m_claimResult.awards);
    // The marks are set inside claimOnce(), along with the awards, and success is posted only if
    // it reports the claim as stored.
    const bool stored =
        CDataSave::getInstance()->claimOnce(m_claimResult.awards, false, AwardFrom_SorbelPass, pass, [&] {
            // mark() must stay first: it has to clear an earlier cycle's leftovers even when the
            // present pass is no longer valid.
            if (!mark() || !pass.valid) return; // the cycle may have been closed under the request
            checkAward();
            saveData();
        });
    if (stored)
        claimSuccess(success);
    else
        claimFaild();
}

void UserDataActivitySorbelPass::claimSuccess(const char* message) {
    auto result = dk::MessageBase::owning(message, m_claimResult);
    dk::MessageCenter::getInstance()->postMessage(message, &result);
}

void UserDataActivitySorbelPass::claimFaild() {
    dk::MessageCenter::getInstance()->postMessage(Msg_SorbelPass_ClaimFail);
}

const IapConfigData* UserDataActivitySorbelPass::getProduct() const {
    return CDataGame::getInstance()->getFixedTypeIDIapData(pass.iapType, pass.iapId);
}

bool UserDataActivitySorbelPass::checkCanPurchase() const {
    // The product is looked up last and may be null, so a true answer also promises that
    // getProduct() gives one. recordPurchaseStart() relies on that.
    return !pass.purchased && (checkCollecting() || getStatus() == PassStatus_Full) && getProduct();
}

void UserDataActivitySorbelPass::recordPurchaseStart() {
    if (checkCanPurchase()) notePurchase(getProduct()->identifier, getIapInfo());
}

std::string UserDataActivitySorbelPass::getIapInfo() const {
    // For cycle 7 this gives "&sorbelpass_cycling=7"; if no purchase is possible the text is
    // empty.
    return checkCanPurchase() ? "&sorbelpass_cycling=" + std::to_string(pass.cycling) : "";
}

void UserDataActivitySorbelPass::requestNet_Purchase(int cycling) {
    // A payment can arrive for a cycle other than the loaded one. Then no level is marked here;
    // the record is reset and set up for the paid cycle.
    if (!pass.valid || cycling != pass.cycling) {
        engine::logLine("A season pass is paid for cycle %d, not for %d: its list is read again", cycling,
                        pass.cycling);
        return Transaction::afterCommit([this, cycling] {
            // The reset must come first, so that the cycle and the two page marks set below
            // survive it.
            resetData();
            pass.cycling = cycling; // if the list names the same one, its pages are still to be shown
            pass.showPurchaseSuccess = pass.showPurchaseClaim = true;
            NetDataActivity2::getInstance()->setDownloadFlag(false);
        });
    }
    CDataSave& save = *CDataSave::getInstance();
    Transaction whole(save.getSqliteDataSave());
    // Must come before the first change to the record, so that memory returns to the old state
    // together with the database if the transaction is undone.
    Transaction::restoreIfUndone(pass);
    pass.purchased = pass.showPurchaseSuccess = pass.showPurchaseClaim = thisDay.visit.passBought = true;
    // Needs at least one level in the list, as front() is not tested.
    pass.levelAwards.front().goldClaimed = true; // the goods of the product itself
    checkAward();
    saveData();
    // Fills the energy up to its limit: 3 of 5 adds 2. At the limit or above nothing is added, and
    // nothing is taken away.
    const int missing = save.getEnergyMaxLimit() - save.getPlayerEnergy();
    if (missing > 0) save.increaseFixedIdGoods("Energy", missing, true);
    // The saved row and the energy become final together here; leaving earlier through an
    // exception would skip this.
    whole.commit();
}
