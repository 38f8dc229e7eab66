#include "net/NetDataOther.h"

#include "base/settings.h"
#include "core/Constants.h"
#include "gamedata/AppRecords.h"
#include "gamedata/SorbelMatchCommon.h"
#include "gamedata/ThisDay.h"
#include "net/GoodsDoubt.h"
#include "net/RequestFacts.h"
#include "net/ServerDataManager.h"
#include "net/ServerReply.h"
#include "storage/AwardSources.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"

// --- The app's version ---

void NetDataOther::handleVersionUpdateCheck(const RequestProperty*, const MessageHttp* message) {
    constexpr int kNewerVersion = 1;
    const ServerReply reply(message);
    const std::optional<int> status = reply.result(0);
    const std::optional<std::string> picture = reply.text("update_image_id");
    if (!status || (status == kNewerVersion && !picture)) return;
    thisDay.visit.versionKnown = true;
    DataVersionUpdate.status = *status;
    if (status == kNewerVersion) DataVersionUpdate.update_image_id = *picture;
}

void NetDataOther::handleForceUpdateCheck(const RequestProperty*, const MessageHttp* message) {
    const ServerReply reply(message);
    if (!reply.saysOrOmits(0)) return;
    const std::optional<std::string> mode = reply.text("update_mode");
    if (mode == "None")
        DataForceUpdate.mode = StrDataForceUpdate::None;
    else if (mode == "Tips")
        DataForceUpdate.mode = StrDataForceUpdate::Tips;
    else if (mode == "Force")
        DataForceUpdate.mode = StrDataForceUpdate::Force;
    else
        return;
    thisDay.visit.forceUpdateKnown = true;
    const bool wasRefused = isVersionRefused(), isRefused = mode == "Force";
    if (isRefused != wasRefused)
        engine::Settings::setText(DataForceUpdate.versionKey, isRefused ? G_AppVersion : "");
    if (wasRefused && !isRefused) dk::post(Msg_VersionAccepted);
}

bool NetDataOther::isVersionRefused() {
    const std::string refused = engine::Settings::getText(DataForceUpdate.versionKey);
    return !refused.empty() && refused == G_AppVersion;
}

// --- Deleting the account ---

bool ServerDataManager::requestDeleteAccount() {
    const SPlayerInfo& player = CDataSave::getInstance()->getPlayerInfo();
    return requestNetData(RequestNet_DeleteAccount, {{"request_type", "account_delete"},
                                                     {"social_type", player.social_type},
                                                     {"social_id", player.social_id},
                                                     {"openudid", OpendUDID}}) == Sent;
}

void NetDataOther::handleDeleteAccount(const RequestProperty*, const MessageHttp* message) {
    const ServerReply reply(message);
    if (reply.says(0))
        SorbelMatchCommon::deleteAccount();
    else
        reply.post(Msg_DeleteAccount_Faild, false);
}

// --- Feedback ---

void ServerDataManager::sendFeedback(const std::string& name, const std::string& email,
                                     const std::string& content) {
    coverScreen(
        requestNetData(RequestNet_SendFeedback, {{"name", name}, {"email", email}, {"content", content}}));
}

void NetDataOther::handleSendFeedback(const RequestProperty*, const MessageHttp* message) {
    dk::MessageBase taken = dk::MessageBase::owning(Msg_UpdateFeedback, ServerReply(message).says(1));
    dk::MessageCenter::getInstance()->postMessage(Msg_UpdateFeedback, &taken);
}

// --- Deep links ---

void ServerDataManager::claimDeepLinkAward(const std::string& code, const std::string& channel) {
    if (NetDataOther::getInstance()->isLinkDue(code))
        requestNetData(RequestNet_ClaimDeepLinkAward, {{"code", code}, {"channel", channel}});
}

// The director finds the result in the record and opens the popup that shows it.
void NetDataOther::handleClaimDeeplinkAward(const RequestProperty* request, const MessageHttp* message) {
    constexpr int kFailed = -1, kAwarded = 1;
    const std::string& code = request->extraData1;
    const ServerReply reply(message);
    if (!reply.isVerdict()) { // the link stays and is tried again; one popup is enough
        if (std::exchange(m_failedLink, code) != code) DataDeepLink.status = kFailed;
        return m_linkPause.begin();
    }
    m_failedLink.clear();
    m_linkPause = {};
    if (DataDeepLink.code == code) { // else the app was opened by another link meanwhile
        DataDeepLink.code.clear();
        DataDeepLink.channel.clear();
    }
    DataDeepLink.status = reply.result(0).value_or(kFailed);
    if (DataDeepLink.status != kAwarded) return;
    const std::string award = reply.text("award").value_or("");
    if (CDataSave::getInstance()->claimOnce(award, false, AwardFrom_DeepLinkAward, [] {}))
        DataDeepLink.award = award;
    else {
        DataDeepLink.status = kFailed;
        GoodsDoubt::getInstance()->raise(); // the server has booked it
    }
}
