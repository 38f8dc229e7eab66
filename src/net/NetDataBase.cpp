#include "net/NetDataBase.h"

#include <cstdio>

#include "base/base64.h"
#include "core/Constants.h"
#include "core/codes/Base32.h"
#include "core/codes/RequestCode.h"
#include "core/time/Days.h"
#include "gamedata/EventRecords.h"
#include "net/RequestFacts.h"
#include "net/RequestTable.h"
#include "net/ServerRecords.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"

std::string OpendUDID;
std::string G_Platform;
std::string G_PackageName;
std::string G_AppVersion;
std::string G_SystemVersion;
std::string G_DeviceModle;
std::string G_DeviceEmail;
std::string G_Country;
int G_TimeZone = 0;
int G_DataVersion = 0;
std::string Url_HttpClient;
std::string PublicKey;

namespace {

void addPair(std::string& text, const char* key, const std::string& value) {
    text.append("&").append(key).append("=").append(value);
}

void addKnownPair(std::string& text, const char* key, const std::string& value) {
    if (!value.empty()) addPair(text, key, value);
}

std::string sixDigits(int code) {
    char digits[16];
    std::snprintf(digits, sizeof digits, "%06d", code);
    return digits;
}

std::string valueOf(const Parameters& parameters, const char* key) {
    const auto found = key ? parameters.find(key) : parameters.end();
    return found == parameters.end() ? "" : found->second;
}

} // namespace

std::unique_ptr<RequestProperty> NetDataBase::getRequestProperty(RequestNetEnum kind,
                                                                 Parameters* parameters) {
    const RequestKind* row = findRequestKind(kind);
    Parameters none;
    Parameters& given = parameters ? *parameters : none;
    if (!row || (row->prepare && !row->prepare(kind, given))) return nullptr;

    auto request = std::make_unique<RequestProperty>();
    request->tag = row->has(RequestKind::kAccount) ? StrDataBase::kAccountTag : 0;
    request->requestType = kind;
    request->userId = CDataSave::getInstance()->getPlayerID();
    request->url = Url_HttpClient + row->path;
    request->allowDuplicate = !row->has(RequestKind::kSingle);
    request->sendImmediately = !row->has(RequestKind::kQueued);
    request->extraData1 = valueOf(given, row->kept[0]);
    request->extraData2 = valueOf(given, row->kept[1]);

    std::string& query = request->requestData;
    addCommonData(query, row->has(RequestKind::kDeviceCode) ? DynamicCode_Device : DynamicCode_Login);
    addOptionData(query, "null", row->has(RequestKind::kWithPicture));
    addAdditionalData(query, &given);
    return request;
}

int64_t NetDataBase::addCommonData(std::string& text, DynamicCodeType type) {
    const int64_t now = dk::currentMillisecond();
    const int64_t clientTime = now / 1000;
    const std::pair<const char*, std::string> pairs[] = {
        {"openudid", OpendUDID},
        {"appname", AppName},
        {"client_time", std::to_string(clientTime)},
        {"appversion", G_AppVersion},
        {"platform", G_Platform},
        {"packagename", G_PackageName},
        {"dataversion", std::to_string(G_DataVersion)},
        {"adjust_adid", DataFromSDK.adjust_adid},
        {"adjust_gpsadid", DataFromSDK.adjust_gpsadid},
        {"adjust_idfa", DataFromSDK.adjust_idfa},
        {"onesignal_playerid", DataFromSDK.onesignal_playerid},
        {"fbase_forecast_pay", std::to_string(DataFromSDK.fbase_forecast_pay)},
        {"fbase_forecast_away", std::to_string(DataFromSDK.fbase_forecast_away)},
        {"timezone_offset", std::to_string(G_TimeZone)},
    };
    if (!text.empty()) text += "&";
    text += "user_id=" + CDataSave::getInstance()->getPlayerID();
    for (const auto& [key, value] : pairs)
        addPair(text, key, value);
    if (type != DynamicCode_None) addPair(text, "dynamic_code", getDynamicCode(type, clientTime));
    return now;
}

std::string NetDataBase::getDynamicCode(DynamicCodeType type, int64_t clientTime) {
    if (type == DynamicCode_Device) return getDynamicCodeWithUDID(clientTime);
    if (type != DynamicCode_Login || PublicKey.empty()) return "";
    return sixDigits(generateCode(PublicKey.c_str(), static_cast<unsigned long>(clientTime)));
}

std::string NetDataBase::getDynamicCodeWithUDID(int64_t clientTime) {
    char key[200] = "";
    base32EncodeSecret(reinterpret_cast<const unsigned char*>(OpendUDID.data()),
                       static_cast<int>(OpendUDID.size()), key, sizeof key - 1);
    return sixDigits(generateCode(key, static_cast<unsigned long>(clientTime)));
}

void NetDataBase::addOptionData(std::string& text, std::string facebookId, bool withPicture) {
    std::string options;
    addKnownPair(options, "country", G_Country);
    addKnownPair(options, "systemversion", G_SystemVersion);
    addKnownPair(options, "devicemodle", G_DeviceModle);
    addKnownPair(options, "deviceemail", G_DeviceEmail);
    if (facebookId != "null") {
        addPair(options, "facebook_id", facebookId);
    } else {
        facebookId = CDataSave::getInstance()->getPlayerInfo().social_id;
        if (facebookId != "0") addKnownPair(options, "facebook_id", facebookId);
    }
    const StrDataFacebook& user = DataFacebook;
    if (facebookId == user.facebookid) {
        addKnownPair(options, "name", user.name);
        addKnownPair(options, "gender", user.gender);
        if (user.age != 0) addPair(options, "age", std::to_string(user.age));
        addKnownPair(options, "facebookemail", user.email);
        if (withPicture && !user.picture.empty()) {
            const auto* picture = reinterpret_cast<const unsigned char*>(user.picture.data());
            addPair(options, "picture_url",
                    base64_encode(picture, static_cast<unsigned>(user.picture.size())));
        }
    }
    if (text.empty() && !options.empty()) options.erase(0, 1);
    text += options;
}

void NetDataBase::addAdditionalData(std::string& text, const Parameters* parameters) {
    if (!parameters) return;
    for (const auto& [key, value] : *parameters)
        addPair(text, key.c_str(), value);
}
