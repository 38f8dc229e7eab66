#pragma once

#include <map>
#include <string>

#include <rapidjson/fwd.h>

#include "core/Singleton.h"
#include "events/minor/DataStoryChase.h"
#include "gamedata/StrDataBase.h"

enum StageTypeEnum : int;

// What the save and the server keep of a player's race.
struct ChaseProgress {
    int cur_stage = 0;   // 0 before the start; beyond the last one when all are won
    int dest_level = 0;  // where the fairy stands
    int loss_count = 0;  // her moves in this stage that no win has undone
    int total_level = 0; // wins that pushed her back
    bool flag_start = false;
    bool flag_finish = false; // the last story was shown
};

class StrDataChase : public EventRecord<StrDataChase>, public ChaseProgress {
public:
    struct ChaseInfo {
        int init_distance = 0; // how far ahead she may get, and jumps when the stage begins
        int max_move_count = 0;
        std::string awards;
    };

    int countdown = 0;
    int cycling = 0;
    int limit_level = 0;
    int max_minus_lv = 99999; // a race starts only with more levels than these ahead of the player
    int keep_ui = 0;          // seconds before the end at which the race closes
    std::map<int, ChaseInfo> chase_index; // the stages, 1 to their number
    bool enabled = false;                 // for this player in this cycle
    int shown_level = 0;                  // follows dest_level when the map shows the move
    bool in_race_level = false;           // the level that is played counts
    bool caught = false;                  // the award of this stage waits for the map
};

extern StrDataChase DataChase;

// The tags of the stories, by which their openers know them at their end.
inline constexpr char ChaseStory_GuidanceAtStage[] = "CSceneStage_GuidanceAtStage";
inline constexpr char ChaseStory_GuidanceAtDialogues[] = "CSceneStage_GuidanceAtDialogues";
inline constexpr char ChaseStory_GirlMove[] = "CSceneStage_GirlMove";
inline constexpr char ChaseStory_GetGiftBefor[] = "CSceneStage_GetGiftBefor";
inline constexpr char ChaseStory_GetGiftAfter[] = "CSceneStage_GetGiftAfter";
inline constexpr char ChaseStory_Finish[] = "CSceneStage_Finish";
inline constexpr char ChaseStory_FinishZero[] = "CSceneStage_FinishZero";

// The chase: a fairy stands ahead of the player on the map. She runs on at each start of the newest level and
// a win takes that back; whoever reaches her level has caught her, and gets the stage's award.
class UserDataActivityChase {
public:
    // What giving up the level would cost.
    enum FailWarning : int { NoWarning, SheKeepsHerRun, CatchMissed, SheIsOutOfReach };

    static UserDataActivityChase* getInstance() { return Singleton<UserDataActivityChase>::getInstance(); }

    // --- UserDataActivityChase.cpp: the rules ---
    bool checkShowIcon() const;
    bool checkTipInfo() const { return false; }

    bool checkStartLayer() const; // the first story is due
    void recordShowStartLayer();  // it has ended, and the race begins
    bool checkFinishLayer() const;
    void recordShowFinishLayer();
    bool checkMove() const; // the map has yet to show a run
    int tryMove();          // it does; answers her level

    bool tryChallenge(StageTypeEnum kind, int level); // true: the level counts
    void challengeSuccess();
    FailWarning checkShowFailLayer() const;
    void challengeFaild();

    bool checkGetGift() const;   // she was just caught
    std::string tryClaimAward(); // grants the stage's award and answers it; empty when none was due

    // Their bodies lie with the story popup and the chase popup.
    void showStoryLayer(DataStoryChase::SceneType kind, int index, const std::string& key);
    bool tryShowFinishStory(); // false: it isn't due

    bool dialogue_guide_pending = false; // the chase popup has yet to explain itself

    // --- ChaseData.cpp: the server's entry and the player's row ---
    void parseActivityData(const rapidjson::Value& entry);
    void updateData(); // stores and uploads the progress

    static std::string wrapPlayerData(const ChaseProgress& progress);
    static bool parsePlayerData(ChaseProgress& progress, const rapidjson::Value& value); // up to a bad member

private:
    void loadPlayerActivityData();
    bool checkEnable();
};
