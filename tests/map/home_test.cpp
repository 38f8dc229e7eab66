#include <algorithm>
#include <filesystem>

#include "base/java.h"
#include "core/PopupLayerEnum.h"
#include "core/time/Days.h"
#include "gamedata/AppRecords.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/ThisDay.h"
#include "net/RequestFacts.h"
#include "net/ServerDataManager.h"
#include "popups/PopupLayerLicenseNew.h"
#include "tests/map/blank_popups.h"
#include "tests/rig/full_storage.h"
#include "ui/resources/VoiceControl.h"

namespace {

using engine::JavaTable;

class HomeTest : public BlankPopupsTest {
protected:
    static long callsOf(std::string_view method) {
        return std::ranges::count(JavaTable::calls(), method, &JavaTable::Call::method);
    }

    Types popupsAtHome() {
        useBlankPopups();
        toEmptyScene();
        toHome();
        run(1);
        return opened();
    }
};

TEST_F(HomeTest, aNewPlayerConsentsAndFindsHimselfInTheFirstLevel) {
    startAsPlayer();
    run(1);
    ASSERT_TRUE(shows("PopupLayerLicenseNew"));
    EXPECT_EQ(callsOf("loadADRewardVideo") + callsOf("complyWithGDPR"), 0);

    for (const auto& [country, link, page] :
         {std::tuple{"US", "itemLabel_0", "terms.html"}, {"CN", "itemLabel_1", "privacy_cn.html"}}) {
        G_Country = country;
        JavaTable::clearCalls();
        tap(link, 0);
        const auto opensPage = [&page = page](const JavaTable::Call& call) {
            const auto* address =
                call.arguments.empty() ? nullptr : std::get_if<std::string>(&call.arguments[0]);
            return address && address->ends_with(page);
        };
        EXPECT_TRUE(std::ranges::any_of(JavaTable::calls(), opensPage)) << page;
    }

    rig::fillStorage(true);
    tap("acceptButton");
    tap("PopupLayerException/confirmBtn");
    EXPECT_FALSE(PopupLayerLicenseNew::accepted());
    rig::fillStorage(false);

    tap("acceptButton", 0);
    EXPECT_EQ(callsOf("complyWithGDPR"), 1);
    awaitScene("GameScene");
    EXPECT_TRUE(PopupLayerLicenseNew::accepted());
    EXPECT_EQ(Play_LevelID, 1);
    EXPECT_TRUE(runUntil([] { return ServerDataManager::getInstance()->checkConnectServerEnable(); }, 10));
}

TEST_F(HomeTest, nobodyIsTakenForANewPlayerWhileHisSaveIsClosed) {
    earlierRun([this] { start({.level = 20}); });
    const std::string index = home() + "data/sorbelmatch_save.sqlite-shm"; // SQLite opens no save without it
    std::filesystem::remove(index);
    std::filesystem::create_symlink(index, index);
    startAsPlayer();
    closePopups();
    tap("start_game_btn");
    EXPECT_TRUE(shows("PopupLayerException"));

    std::filesystem::remove(index);
    tap("PopupLayerException/confirmBtn", 6);
    tap("start_game_btn", 0);
    awaitScene("StageScene");
    EXPECT_EQ(DefaultShow_LevelID, 20);
}

TEST_F(HomeTest, theConsentComesAgainUntilItIsGivenAndThenTheAdsLoad) {
    startAsPlayer({.level = 20});
    run(1);
    back();
    EXPECT_FALSE(shows("PopupLayerLicenseNew"));
    EXPECT_EQ(popupsAtHome(), Types{});
    VoiceControl::shared()->setMusicEnable(false);
    JavaTable::clearCalls();
    tap("acceptButton");
    EXPECT_EQ(callsOf("loadADRewardVideo"), 1);
    EXPECT_EQ(callsOf("setAudioMuted"), 1) << "the ads' sound follows the music's switch";
    back();
    EXPECT_EQ(opened(), Types{PopupLayerEnum_ExitGame});
    back();
    tap("start_game_btn", 0);
    awaitScene("StageScene");
    EXPECT_EQ(DefaultShow_LevelID, 20);
}

TEST_F(HomeTest, theInvitationComesEveryFourDaysUntilTheAccountIsBound) {
    start();
    EXPECT_EQ(popupsAtHome(), Types{PopupLayerEnum_SocialLogin});
    skip(4 * dk::one_day_second - 600);
    EXPECT_EQ(popupsAtHome(), Types{});
    EXPECT_TRUE(shows("btn_social/awardOnButton"));
    skip(600);
    EXPECT_EQ(popupsAtHome(), Types{PopupLayerEnum_SocialLogin});

    skip(4 * dk::one_day_second);
    save().setConnetedServer(SocialType_Facebook, true); // without a session: the scene unbinds it
    save().setConnetedServer(SocialType_Apple, true);
    EXPECT_EQ(popupsAtHome(), Types{});
    EXPECT_TRUE(shows("btn_apple"));
    EXPECT_FALSE(shows("btn_facebook") || shows("btn_social"));
}

TEST_F(HomeTest, anUpdateComesFirstAndAloneButNotAfterTheStart) {
    start();
    DataForceUpdate.mode = StrDataForceUpdate::Tips;
    EXPECT_EQ(popupsAtHome(), Types{PopupLayerEnum_ForceUpdate});

    server().setFault(rig::Kind::ForceUpdateCheck, rig::Fault::down());
    for (const bool started : {false, true}) {
        DataForceUpdate.mode = StrDataForceUpdate::Unknown;
        popupsAtHome();
        thisDay.hasLeftHome = started;
        DataForceUpdate.mode = StrDataForceUpdate::Force;
        run(1);
        EXPECT_EQ(opened(), started ? Types{} : Types{PopupLayerEnum_ForceUpdate});
    }
}

TEST_F(HomeTest, aForcedUpdateThatWasAMistakeLetsThePlayerInAtTheNextStart) {
    earlierRun([this] {
        server().offer("app")["update_mode"] = "Force";
        startAsPlayer({.level = 20});
        run(3);
        EXPECT_TRUE(shows("PopupLayerForceUpdate"));
    });
    startAsPlayer();
    run(4);
    EXPECT_FALSE(shows("PopupLayerForceUpdate"));
    tap("acceptButton", 2);
    closePopups();
    tap("start_game_btn", 0);
    awaitScene("StageScene");
}

} // namespace
