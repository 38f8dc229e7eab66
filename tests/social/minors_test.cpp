/*
 * Plays the service behind AntiAddictionManager: the tests set its answers, call the callbacks by
 * hand and let time pass through update(). After each event they compare the state, the messages
 * and popups that came, and the stored name and number. Further tests look at how these two are
 * kept in the settings file and how prices and times are read and worded.
 */
#include "base/files.h"
#include "base/settings.h"
#include "gamedata/DataGame.h"
#include "gamedata/Texts.h"
#include "social/AntiAddictionManager.h"
#include "tests/net/net_test.h"

using engine::Settings;
using M = AntiAddictionManager;

namespace {

class Minors : public NetTest {
protected:
    Minors() { start({.loggedIn = false}); }
    static M& minors() { return *M::getInstance(); }

    static std::string stored() {
        std::string name, number;
        M::getUserInfo(name, number);
        return name + number;
    }
    // The messages, without their common beginning, and the popups since the last look.
    std::string told() {
        // Looking empties both records, so it can be done once per step. Popups are put after the
        // messages, whatever order they came in.
        std::string all;
        for (const std::string& name : std::exchange(messages, {}))
            all += name.substr(name.rfind('_') + 1) + " ";
        for (const std::string& call : screens().take())
            all += call;
        return all;
    }
};

TEST_F(Minors, eachEventLeadsOnAsItsRowSays) {
    const auto answers = [](int type, int left) {
        minors().setAnswers({.userType = type, .leftTime = left});
    };
    const auto logIn = [&](int type, int left) {
        answers(type, left);
        minors().login();
        minors().Callback_login(true);
    };
    const auto ticks = [](int count) {
        for (int i = 0; i < count; ++i)
            minors().update(0.5f);
    };
    // One after the other.
    const struct {
        // Each row starts from the state that the row before left, so their order matters. A tick
        // is half a second: with no time left, six ticks after a login the manager still waits,
        // and the seventh brings Limited if 5 seconds have come in, or TimeOver if it is still 0.
        // User type 4 is unlimited even with 0.
        std::function<void()> event;
        M::State state;
        const char* told;
        const char* stored;
    } rows[] = {
        {[] { minors().Callback_login(true); }, M::Created, "", ""},
        {[] { minors().Callback_completion(false); }, M::Unlimited, "", ""},
        {[] { minors().tryCompletion(); }, M::Unlimited, "", ""},
        {[] { minors().completion(); }, M::Created, "", ""},
        {[] { minors().Callback_completion(true); }, M::ServiceReady, "", ""},
        {[&] { minors().regist("Li", "42"), ticks(9); }, M::Registering, "", ""},
        {[] { minors().Callback_regist(false); }, M::Registering, "Regist ", ""},
        {[] { minors().Callback_regist(true); }, M::Registering, "Regist ", "Li42"},
        {[] { minors().setReRegist(), minors().Callback_regist(true); }, M::LoggingIn, "Waiting ", "Li42"},
        {[] { minors().Callback_regist(false); }, M::LoggingIn, "showPopup(80)", ""},
        {[] { minors().Callback_regist(true); }, M::LoggingIn, "Regist ", "Li42"},
        {[] { minors().Callback_login(false); }, M::LoginFailed, "Login ", ""},
        {[&] { logIn(4, 0); }, M::Unlimited, "Waiting Login RegistLayerClose ", ""},
        {[&] { logIn(1, 60); }, M::Limited, "Waiting Login showPopup(81)", ""},
        {[&] { run(1.2); }, M::Limited, "Hart Hart ", ""},
        {[&] { answers(1, 0), ticks(2); }, M::TimeOver, "Over showPopup(82)", ""},
        {[] { minors().Callback_timeReachLimit(); }, M::TimeOver, "", ""},
        {[&] { logIn(3, 0), ticks(6); }, M::WaitingForTime, "Waiting Login Waiting ", ""},
        {[&] { answers(3, 5), ticks(1); }, M::Limited, "Login showPopup(81)", ""},
        {[] { minors().Callback_timeReachLimit(); }, M::TimeOver, "Over showPopup(82)", ""},
        {[&] { logIn(2, 0), ticks(6); }, M::WaitingForTime, "Waiting Login Waiting ", ""},
        {[&] { ticks(1); }, M::TimeOver, "Over showPopup(82)", ""},
    };
    // Drops what starting up has reported, so that the first row is judged by its own messages.
    told();
    for (const auto& row : rows) {
        SCOPED_TRACE(&row - rows);
        row.event();
        EXPECT_EQ(minors().getState(), row.state);
        EXPECT_EQ(told(), row.told);
        EXPECT_EQ(stored(), row.stored);
    }
}

TEST_F(Minors, nameAndNumberAreNotStoredInTheClear) {
    M::saveUserInfo("李明 Ming", "110101200801011234");
    Settings::flush();
    const std::string file = engine::Files::readText(Settings::path());
    // Shows that the entry did reach the file; without this, the next check would pass on an empty
    // file too.
    EXPECT_THAT(file, testing::HasSubstr("AntiAddictionManager_Key_IdNumber"));
    EXPECT_THAT(file,
                testing::Not(testing::AnyOf(testing::HasSubstr("Ming"), testing::HasSubstr("2008010"))));
    Settings::reload();
    EXPECT_EQ(stored(), "李明 Ming110101200801011234");

    // A name that cannot be decoded reads as empty and does not take the number with it.
    Settings::setText("AntiAddictionManager_Key_UserName", "damaged");
    EXPECT_EQ(stored(), "110101200801011234");
}

TEST_F(Minors, pricesAndTimesAsTheNoticesSayThem) {
    IapConfigData& product = *CDataGame::getInstance()->getFixedIdentifierIapData("sorbel_gold_3"); // 4.99
    // Results are in hundredths of a yuan: ¥12.5 makes 1250. Reading ends at a comma, so ¥1,280
    // counts as 1 yuan. With a dollar sign or the full-width yuan sign the digits do not matter,
    // and this product gives 3000.
    for (const auto& [text, price] :
         {std::pair{"¥12.5", 1250}, {"¥0.29", 28}, {"¥1,280", 100}, {"$4.99", 3000}, {"￥6", 3000}}) {
        product.priceText = text;
        EXPECT_EQ(M::getPrice(product.identifier), price) << text;
    }

    DataMultiLanguage["realname_playtime_time_1"].text = "%s h %s min";
    DataMultiLanguage["realname_playtime_time_2"].text = "%s min %s s %s%n";
    // 3725 seconds are 1 h 2 min 5 s, told without the seconds. Spent are 7324 - 3725 = 3599
    // seconds, less than an hour, so the second text is used; its surplus %s%n has no values and
    // stays as it is.
    minors().setAnswers({.maxTime = 7324, .leftTime = 3725});
    EXPECT_EQ(minors().getLeftTimeStr(), "1 h 2 min");
    EXPECT_EQ(minors().getSpendTimeStr(), "59 min 59 s %s%n");
}

} // namespace
