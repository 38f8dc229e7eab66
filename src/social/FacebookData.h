#pragma once

#include <string>

#include "gamedata/StrDataBase.h"

// One Facebook friend; the last three fields come from the game server's friends replies.
struct FBUserData {
    std::string id;
    std::string name;
    std::string pictureUrl;
    std::string extraText;
    std::string headPicture;
    bool levelFlag = false; // the friend holds the season-pass privilege
};

// The player's own Facebook profile.
class StrDataFacebook : public EventRecord<StrDataFacebook, 0> {
public:
    std::string facebookid;
    std::string name;
    std::string gender;
    int age = 0;
    std::string email;
    std::string picture;
};
extern StrDataFacebook DataFacebook;
