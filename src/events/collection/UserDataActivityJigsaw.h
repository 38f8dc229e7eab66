#pragma once

#include <map>
#include <string>

#include <rapidjson/fwd.h>

#include "core/Singleton.h"
#include "gamedata/StrDataBase.h"

struct MessageHttp;
struct RequestProperty;

// Keys of the settings: the cycle that was announced; a head was won and not looked at yet.
inline constexpr char UserDataActivityJigsaw_Key_PostLayer[] = "UserDataActivityJigsaw_Key_PostLayer";
inline constexpr char UserDataActivityJigsaw_TipInfo[] = "UserDataActivityJigsaw_TipInfo";

class StrDataJigsaw : public EventRecord<StrDataJigsaw> {
public:
    struct PieceInfo {
        int star = 0; // needed to light it
        bool lighted = false;
    };
    struct GiftInfo {
        std::string awards;
        bool isBig = false;
        bool claimed = false;
    };

    // Each cycle has picture files of its own: "content", "content_gray", "help" and "post_content".
    std::string picture(const std::string& part) const {
        return "jigsawex_" + std::to_string(cycling) + "_" + part + ".webp";
    }
    std::string head() const { return "head_iconex_" + std::to_string(cycling) + ".png"; }

    int countdownId = 0;
    int cycling = 0;
    int limitLevel = 0;
    int shownStar = 0;               // what the player last saw
    int star = 0;                    // held and not spent
    int pendingStar = 0;             // earned since the map last showed them
    bool finished = false;           // all gifts and the head are claimed
    std::map<int, PieceInfo> pieces; // by id
    std::map<int, GiftInfo> gifts;
};
extern StrDataJigsaw DataJigsaw;

// The jigsaw: the stars of won levels light the pieces of a picture, its lines give gifts, and the whole
// gives a head for the player's avatar. The main screen decides when to ask for which.
class UserDataActivityJigsaw {
public:
    static UserDataActivityJigsaw* getInstance() { return Singleton<UserDataActivityJigsaw>::getInstance(); }

    void parseActivityData(const rapidjson::Value& entry);
    bool checkEnable() const; // this version has the cycle's pictures
    bool checkShowIcon() const;
    bool checkTipInfo() const; // a piece can be lit
    bool checkPostLayer() const;
    void recordShowPostLayer(); // stars count from here on

    void addStar(int count);

    // True when the request went out. The messages of the first two carry the id, an int.
    bool unlockPiece(int pieceId);
    bool claimGift(int giftId);
    bool getHead();
    void requestNet_UnlockPiece(const RequestProperty*, const MessageHttp* message);
    void requestNet_ClaimGift(const RequestProperty*, const MessageHttp* message);
    void requestNet_GetHead(const RequestProperty*, const MessageHttp* message);

private:
    void loadPlayerActivityData();
};
