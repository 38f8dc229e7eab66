#include "base/frame.h"
#include "base/http.h"
#include "front/HttpFront.h"
#include "net/BuildAddresses.h"
#include "net/RequestFacts.h"
#include "net/ServerDataManager.h"
#include "tests/base/await.h"
#include "tests/rig/state_test.h"

namespace {

// Answers come over real connections. They take no simulated time, or a busy machine would run out of it.
class OverHttpTest : public StateTest {
protected:
    void launch() override {
        engine::HttpClient::clearScript();
        m_front.emplace(server());
        setServiceAddresses({m_front->address(), m_front->address(), m_front->address()});
        StateTest::launch();
    }

    void frame(float seconds) override {
        StateTest::frame(seconds);
        await([] { return ServerDataManager::getInstance()->atRest(); }, [] { engine::runFrame(); });
    }

    std::optional<standin::HttpFront> m_front;
};

// 3,000 levels make a body that is longer than servers take for a form by default.
TEST_F(OverHttpTest, aPlayerWhoPlayedOfflineComesInStepWithTheBooks) {
    start({.level = 3000, .loggedIn = false, .device = {.network = false}});
    give("Gold=70+Goods_5=2");
    EXPECT_FALSE(logIn());

    DesktopJava::setNetwork(true);
    ServerDataManager& game = *ServerDataManager::getInstance();
    const auto answered = [&game](RequestNetEnum kind) { return !game.existFixedTypeRequest(kind); };
    ASSERT_TRUE(runUntil([] { return !PublicKey.empty(); }, 600));
    ASSERT_TRUE(runUntil([] { return save().getOneGoodsChangeRecordJson().empty(); }, 600));
    game.uploadLevelData();
    ASSERT_TRUE(runUntil([&] { return answered(RequestNet_UploadLevelData); }, 600));

    m_front.reset();
    EXPECT_EQ(account().count("Gold"), 370);
    EXPECT_EQ(goodsDifference(), "");
    EXPECT_EQ(account().level(), 3000);
}

} // namespace
