#pragma once

#include <vector>

#include "base/ref.h"
#include "core/Singleton.h"
#include "core/time/GrowingPause.h"
#include "platform/RecentAnswer.h"
#include "social/FacebookData.h"
#include "social/SocialProvider.h"

// What a share is about. Each has its own link.
enum ShareDialogEnum : int {
    ShareDialog_Energy = 1, // the only one that earns something
    ShareDialog_LevelWin,
    ShareDialog_TurnTable,
    ShareDialog_Mission,
    ShareDialog_Other,
    ShareDialog_LevelGift,
    ShareDialog_DailyGift,
    ShareDialog_CollectedLine,
};

// The game's door to Facebook, whose kit lies on the Java side: the session, shares and their reward, and,
// while the account is bound, the player's profile and friends. Game thread only.
class SorbelFacebookManager final : public SocialProvider,
                                    public engine::Ref,
                                    public Singleton<SorbelFacebookManager> {
public:
    SorbelFacebookManager();
    ~SorbelFacebookManager() override;

    // --- SorbelFacebookManager.cpp: the session, which only Java knows ---
    static bool isOffered(); // by this store channel
    bool isLoggedIn() override;
    bool isLoggedInLately(); // for those who ask in every frame: may be half a second old
    std::string getUserID() override;
    void login() override;
    void logout() override;
    void loginSuccess(const std::string& userId);
    void loginFailed(const std::string&) { tellLoginFailed(); }
    void loginDidCancel() { tellLoginFailed(); }
    void onLogin(bool success, const std::string& message);

    // --- SorbelFacebookManager.cpp: sharing ---
    void showShareDialog(ShareDialogEnum type);
    void shareDidSuccess();
    void shareDidFailed(const std::string& message);
    void shareDidCancel();
    void showInviteDialog() {} // the Java side has none

    // --- FacebookFriends.cpp: asked for until an answer could be used ---
    void update(float dt);
    void requestSelfDetailInfo();
    void requestFirendsList();
    void getSelfDetailInfo(const std::string& json);
    void getFriendsList(const std::string& json);
    bool parseSaveInvitableFriends(const std::string& json);
    bool isFriendsRequestSuccess() const { return friendsListState == Done; }
    FBUserData getFriendDataByID(const std::string& id) const; // an empty record for a stranger
    std::string getFriendIDs() const;                          // as a JSON list
    void requestFriendsEnergy() const;
    void handleLoginWithChangeAccount();
    void askAnew();

    std::vector<FBUserData> friendsList; // in the order of the reply
    std::vector<FBUserData> invitableFriendsList;

private:
    enum FacebookRequestState { Idle, Sent, Failed, Done };

    static void rewardShare();
    static bool parseSelfDetailInfo(const std::string& json);
    bool parseSaveFriendsList(const std::string& json);

    int shareType = 0; // of the last dialog
    FacebookRequestState selfDetailState = Idle;
    FacebookRequestState friendsListState = Idle;
    GrowingPause m_pause; // Facebook limits the requests of all players together
    RecentAnswer m_loggedIn;
};
