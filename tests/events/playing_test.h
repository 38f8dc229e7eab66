#pragma once

#include <map>

#include "base/json.h"
#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "events/Moments.h"
#include "events/coins/UserDataActivitySorbelCoinTask.h"
#include "events/collection/UserDataActivityCollectPiece.h"
#include "events/collection/UserDataActivityJigsaw.h"
#include "events/collection/UserDataActivitySorbelCup.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "gamedata/ConfigRecords.h"
#include "gamedata/PlayedLevel.h"
#include "storage/Transaction.h"
#include "tests/rig/state_test.h"

// A player who wins levels while the pass, the coin events or the collections run, and hears what their
// screens would hear.
class PlayingTest : public StateTest, public dk::MessageObserver {
protected:
    enum Heard { Nothing, WithoutData, WithData };
    static constexpr int kDay = standin::kDay;

    void SetUp() override { dk::MessageCenter::getInstance()->addObserver(this, ""); }
    ~PlayingTest() override { dk::MessageCenter::getInstance()->removeObserver(this); }

    void handleMessage(std::string name, dk::MessageBase* message) override {
        m_heard[name] = message && message->data ? WithData : WithoutData;
    }
    Heard hear(const char* name) { // once the replies are in; since the last time
        settle();
        return std::exchange(m_heard[name], Nothing);
    }

    // What the newest level tells these events from its start to its win. `stored`: the save takes the win.
    void win(int linePieces = 0, bool stored = true) {
        constexpr int kStars = 3;
        playedLevel.stageType = StageType_Normal;
        playedLevel.levelID = save().getCurrentMaxUnlockLevel();
        Moments::boardBuilt();
        Moments::targetsShown();
        pieces.addCollect(linePieces);
        {
            Transaction whole(save().getSqliteDataSave());
            int losses = 0;
            Moments::mapLevelWon(kStars, save().completeStage(Play_LevelID, 5000, kStars, losses));
            Moments::anyLevelWon();
            if (stored) whole.commit();
        }
        settle();
    }

    standin::Json& entryOf(const std::string& event) { return server().offer("events/" + event)["entry"]; }
    void skipToTheEndOf(const std::string& event) { skip(server().event(event).cycle().left + 1); }

    static engine::json::Document json(const std::string& text) {
        engine::json::Document document;
        EXPECT_TRUE(engine::json::parse(text, document, "test"));
        return document;
    }

    // Ways in which a request fails without the server booking anything.
    static std::vector<Fault> failures() {
        return {
            Fault::down(),
            Fault::answers("{}", 500),
            Fault::answers("errorcode 5"),
            Fault::answers("[]"),
            Fault::answers(R"({"message":"Try again later"})"), // a gateway's
            Fault::answers(R"({"status":"0","award":"Gold=1","awards":"Gold=1","award_content":"Gold=1"})"),
            Fault::answers(R"({"status":77,"award":"Gold=1","awards":"Gold=1","award_content":"Gold=1"})")};
    }

    UserDataActivitySorbelPass& pass = *UserDataActivitySorbelPass::getInstance();
    UserDataActivitySorbelCoinTask& tasks = *UserDataActivitySorbelCoinTask::getInstance();
    UserDataActivitySorbelCup& cup = *UserDataActivitySorbelCup::getInstance();
    UserDataActivityCollectPiece& pieces = *UserDataActivityCollectPiece::getInstance();
    UserDataActivityJigsaw& jigsaw = *UserDataActivityJigsaw::getInstance();

private:
    std::map<std::string, Heard> m_heard;
};
