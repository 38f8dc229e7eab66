#pragma once

#include <string>
#include <vector>

#include <rapidjson/fwd.h>

#include "core/Singleton.h"
#include "gamedata/StrDataBase.h"

enum StageTypeEnum : int;

class StrDataActivityLuckyBalloon : public EventRecord<StrDataActivityLuckyBalloon> {
public:
    int countdown = 0;
    int limit_level = 0;
    int cycle = 0;
    int joined = 0; // 1: the player has opened the popup in this cycle
    bool opened_from_map = false;
    int grade = 0;      // 0: no balloon
    int progress = 0;   // wins toward the next grade
    int base_grade = 0; // the two before the last change
    int base_progress = 0;
    int challenge_level = 0;               // whose start has lowered the grade; 0: none
    std::vector<int> win_to_upgrade;       // for each grade
    std::vector<std::string> grade_awards; // what each brings into a level: "Goods_2=1,Goods_9=1"
};

extern StrDataActivityLuckyBalloon DataActivityLuckyBalloon;

// Wins pump up the lucky balloon's grade, which brings goods into the next level. It is lowered when
// a level starts and restored by the win, so that no way of leaving a level avoids the loss. Only the save
// keeps it.
class UserDataActivityLuckyBalloon {
public:
    static UserDataActivityLuckyBalloon* getInstance() {
        return Singleton<UserDataActivityLuckyBalloon>::getInstance();
    }

    void parseActivityData(const rapidjson::Value& entry);

    bool checkShowIcon() const;
    bool checkPost() const; // it opens by itself: to join, and for a new grade in the endless mode
    void recordJoin();

    bool checkEnable(int level, StageTypeEnum type) const; // the level counts
    int checkBalloonGrade(int level,
                          StageTypeEnum type) const; // that applies to it; -1 when it doesn't count

    void startChallenge(int level);
    void challengeSuccess();
    void challengeFaild();

private:
    void loadPlayerActivityData();
    void recordData();
    void tryLevelUp();
    void tryLevelDown();
};
