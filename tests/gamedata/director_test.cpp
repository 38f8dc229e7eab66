#include "gamedata/SorbelMatchDirector.h"

#include <algorithm>

#include "base/frame.h"
#include "core/Constants.h"
#include "core/Screens.h"
#include "gamedata/AppRecords.h"
#include "gamedata/SceneFlags.h"
#include "platform/DesktopJava.h"
#include "platform/PlatformInterface.h"
#include "platform/analytics/RemoteConfigManager.h"
#include "tests/net/silent_server.h"
#include "tests/storage/save_test.h"

using namespace engine;

namespace {

class DirectorTest : public SaveTest, public dk::MessageObserver {
protected:
    DirectorTest() {
        DesktopJava::install({});
        game().loadData();
        start();
        dk::MessageCenter::getInstance()->addObserver(this, "");
    }
    ~DirectorTest() override { dk::MessageCenter::getInstance()->removeObserver(this); }

    static SorbelMatchDirector& director() { return *SorbelMatchDirector::getInstance(); }
    void handleMessage(std::string name, dk::MessageBase*) override { rewards += name == Msg_RateSuccess; }

    // To the rating page and back.
    static void visitStore(double seconds) {
        director().gotoRate();
        Clock::pass(seconds);
        dk::MessageCenter::getInstance()->postMessage(Msg_AppWillEnterForeground);
    }

    int rewards = 0;
};

TEST_F(DirectorTest, tellsTheServerOnceWhatIsNewlyKnown) {
    const auto seconds = [](int count) {
        for (int i = 0; i < count; ++i)
            director().update(1);
    };
    const SilentServer server;
    save().changeLocalPlayerID("77", "", "", false);
    RemoteConfigManager::getInstance()->setRemoteConfigInfo("churn", "false");
    seconds(16);
    EXPECT_EQ(server.requests(RequestNet_UploadLevelData), 0); // the start-up has not read the ids yet
    DataFromSDK.loaded = true;
    seconds(14);
    EXPECT_EQ(server.requests(RequestNet_UploadLevelData), 0);
    seconds(1);
    EXPECT_EQ(server.requests(RequestNet_UploadLevelData), 1);
    EXPECT_EQ(DataFromSDK.fbase_forecast_away, 2);
    seconds(30);
    EXPECT_EQ(server.requests(RequestNet_UploadLevelData), 1);
    EXPECT_EQ(director().getGameRuningTime(), 61);
    RemoteConfigManager::getInstance()->setRemoteConfigInfo("churn", "true"); // it has changed its mind
    seconds(15);
    EXPECT_EQ(DataFromSDK.fbase_forecast_away, 1);
    for (int frame = 0; frame < 126; ++frame)
        runFrame(1 / 60.f);
    EXPECT_EQ(director().getGameRuningTime(), 78);
}

TEST_F(DirectorTest, showsADeepLinksRewardOnTheMap) {
    struct Popups : Screens {
        void showPopup(PopupLayerEnum type, int) override { shown.push_back(type); }
        std::vector<int> shown;
    } popups;
    DataDeepLink.status = 0;
    DataDeepLink.award = "Gold=5";
    director().update(1);
    EXPECT_EQ(DataDeepLink.award, "Gold=5");
    G_SceneInStage = true;
    director().update(1);
    director().update(1);
    G_SceneInStage = false;
    EXPECT_EQ(popups.shown, std::vector{32});
    EXPECT_EQ(DataDeepLink.award, "");
}

TEST_F(DirectorTest, rewardsTheFirstRatingAtThePartnersStore) {
    const int before = save().getFixedIdGoodsCount("Goods_2");
    G_IapChannel = IapChannel::TaVik;
    visitStore(5);
    EXPECT_FALSE(Settings::getBool("HadRate"));
    dk::MessageCenter::getInstance()->postMessage(Msg_AppWillEnterForeground); // without a visit
    EXPECT_EQ(save().getFixedIdGoodsCount("Goods_2"), before);
    visitStore(6);
    EXPECT_TRUE(Settings::getBool("HadRate"));
    EXPECT_EQ(rewards, 1);
    EXPECT_EQ(save().getFixedIdGoodsCount("Goods_2"), before + 2);
    visitStore(60);
    EXPECT_EQ(save().getFixedIdGoodsCount("Goods_2"), before + 2);
    EXPECT_EQ(rewards, 1);
}

TEST_F(DirectorTest, countsRewardedVideos) {
    director();
    const int before = save().getWatchAwardVideoCountToday();
    dk::MessageCenter::getInstance()->postMessage(Msg_AwardVideoRewardSuccess);
    EXPECT_EQ(save().getWatchAwardVideoCountToday(), before + 1);
}

} // namespace
