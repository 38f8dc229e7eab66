/*
 * Fetches the player's Facebook profile and friends through the Java side and keeps what comes
 * back. update() sends whichever request is due and marks it Sent; the replies arrive as JSON text
 * in getSelfDetailInfo() and getFriendsList(), which set Done or Failed. The two requests have
 * separate states but share one pause, so a failed one is sent again only after that pause.
 */
#include "social/SorbelFacebookManager.h"

#include <algorithm>
#include <optional>

#include "base/json.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "core/text/Text.h"
#include "net/JsonList.h"
#include "platform/PlatformInterface.h"
#include "social/FacebookBridge.h"
#include "storage/DataSave.h"

namespace json = engine::json;

namespace {

constexpr char kUserAndFields[] = "(Ljava/lang/String;Ljava/lang/Object;)V";

// The address lies at picture.data.url; the fallback lets a caller keep the value it already has.
std::string pictureOf(const json::Value& person, std::string_view otherwise = "") {
    return json::getText(json::member(json::member(person, "picture"), "data"), "url", otherwise);
}

// An unreadable reply or one without a data array gives no value, while an empty array gives an
// empty list. Callers rely on the difference to keep their old friends after a failure.
std::optional<std::vector<FBUserData>> readFriends(const std::string& text) {
    json::Document reply;
    if (!json::parse(text, reply, "Facebook's friends") || !json::member(reply, "data").IsArray()) return {};
    std::vector<FBUserData> friends;
    for (const json::Value& person : json::member(reply, "data").GetArray()) {
        FBUserData& one = friends.emplace_back();
        one.id = json::getText(person, "id");
        one.name = json::getText(person, "name");
        one.pictureUrl = pictureOf(person);
    }
    return friends;
}

std::vector<std::string> idsOf(const std::vector<FBUserData>& friends) {
    std::vector<std::string> ids;
    for (const FBUserData& one : friends)
        ids.push_back(one.id);
    return ids;
}

} // namespace

// Sends nothing for a request that is Sent or Done. A due one also needs a bound Facebook account,
// a go-ahead from the platform and a finished pause. When both are Done the pause is cleared, so
// the next round starts without waiting.
void SorbelFacebookManager::update(float) {
    const auto due = [](FacebookRequestState state) { return state == Idle || state == Failed; };
    if (selfDetailState == Done && friendsListState == Done) m_pause = {};
    if (!due(selfDetailState) && !due(friendsListState)) return;
    if (!CDataSave::getInstance()->getConnetedServer(SocialType_Facebook) ||
        !PlatformInterface::nextWorkEnable() || !m_pause.isOver())
        return;
    m_pause.begin();
    if (due(selfDetailState)) requestSelfDetailInfo();
    if (due(friendsListState)) requestFirendsList();
}

// Empties all that belongs to the previous account before asking again, so its friends can't show
// up under the new one.
void SorbelFacebookManager::handleLoginWithChangeAccount() {
    DataFacebook.reset();
    friendsList.clear();
    invitableFriendsList.clear();
    askAnew();
}

void SorbelFacebookManager::askAnew() {
    selfDetailState = friendsListState = Idle;
    m_pause = {};
}

// --- The profile ---

void SorbelFacebookManager::requestSelfDetailInfo() {
    const engine::JavaMap fields{{"fields", "name,email,age_range,gender,picture.type(large)"}};
    FACEBOOK_METHOD("getSelfDetailInfo", kUserAndFields).call({getUserID(), fields});
    selfDetailState = Sent;
}

// Only a profile that was read is written to the database and announced; after a failure update()
// tries again.
void SorbelFacebookManager::getSelfDetailInfo(const std::string& json) {
    selfDetailState = parseSelfDetailInfo(json) ? Done : Failed;
    if (selfDetailState != Done) return;
    CDataSave::getInstance()->updateFacebookInfoToDB();
    dk::MessageCenter::getInstance()->postMessage(Msg_UpdateSelfDetail);
}

// A reply without an id is refused before anything is changed. After that each field falls back to
// its present value, so a missing email leaves the old one in place.
bool SorbelFacebookManager::parseSelfDetailInfo(const std::string& text) {
    json::Document reply;
    if (!json::parse(text, reply, "Facebook's profile") || json::member(reply, "id").IsNull()) return false;
    StrDataFacebook& profile = DataFacebook;
    profile.facebookid = json::getText(reply, "id", profile.facebookid);
    profile.age = json::getInt(json::member(reply, "age_range"), "min", profile.age);
    // The ampersand is replaced by its full-width form, so "Tom & Ann" is kept as "Tom ＆ Ann".
    profile.name = dk::replace_all_distinct(json::getText(reply, "name", profile.name), "&", "＆");
    profile.email = json::getText(reply, "email", profile.email);
    profile.gender = json::getText(reply, "gender", profile.gender);
    profile.picture = pictureOf(reply, profile.picture);
    return true;
}

// --- Friends ---

void SorbelFacebookManager::requestFirendsList() {
    const engine::JavaMap fields{{"fields", "name,picture.type(large)"}, {"limit", "1000"}};
    FACEBOOK_METHOD("requestFirendsList", kUserAndFields).call({getUserID(), fields});
    friendsListState = Sent;
}

void SorbelFacebookManager::getFriendsList(const std::string& json) {
    friendsListState = parseSaveFriendsList(json) ? Done : Failed;
}

bool SorbelFacebookManager::parseSaveFriendsList(const std::string& json) {
    auto friends = readFriends(json);
    // The new list replaces the old one whole, and a failed reply leaves the old one as it was.
    if (friends) friendsList = std::move(*friends);
    return friends.has_value();
}

bool SorbelFacebookManager::parseSaveInvitableFriends(const std::string& json) {
    const auto friends = readFriends(json);
    // Appends, unlike the friends list above, so several replies add up; repeated entries aren't
    // filtered out. The list is emptied on a change of account.
    if (friends) invitableFriendsList.insert(invitableFriendsList.end(), friends->begin(), friends->end());
    return friends.has_value();
}

// Returns a copy. For an unknown id it is a blank record, so callers can tell by its empty id.
FBUserData SorbelFacebookManager::getFriendDataByID(const std::string& id) const {
    const auto found = std::ranges::find(friendsList, id, &FBUserData::id);
    return found == friendsList.end() ? FBUserData() : *found;
}

std::string SorbelFacebookManager::getFriendIDs() const {
    return jsonList(idsOf(friendsList));
}

void SorbelFacebookManager::requestFriendsEnergy() const {
    if (!friendsList.empty()) FBRequest::SendRequestWithFriendsIDs(idsOf(friendsList));
}
