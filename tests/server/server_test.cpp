// The stand-in server by itself, asked in its wire format.

#include <gmock/gmock.h>

#include "apps/folders.h"
#include "base/clock.h"
#include "standin/Server.h"
#include "tests/base/folder.h"

using namespace standin;
using engine::Clock;

namespace {

class ServerTest : public testing::Test {
protected:
    static constexpr int64_t kNoon = 1'735'732'800; // 1 January 2025

    // A game on one device, as the server sees it.
    struct Device {
        // The user stays "0" and the key empty until login() fills in what the server gave out.
        // The name is sent as openudid and is also the secret that signs a login.
        std::string name, user = "0", key;
    };

    ServerTest() {
        Clock::freeze(kNoon * 1000);
        reopen();
    }
    // Works as a restart: the old server is gone before the next opens the same books, so what a
    // test finds afterwards has come through the folder.
    void reopen() {
        server.reset();
        server.emplace(inProject("resources"), folder.path + "books");
    }

    // Signs, packs and sends one request and returns the unpacked reply. A body without packed
    // data, such as "errorcode 10002" or "[]", comes back as it stands, so tests can compare it as
    // text.
    std::string post(const Device& device, const std::string& script, const std::string& pairs) {
        // A device has no key before its first login, so that script is signed with the name and
        // the others with the decoded key.
        const std::string secret = script == "login" ? device.name : fromBase32(device.key);
        const std::string query = "user_id=" + device.user + "&openudid=" + device.name +
                                  "&client_time=" + std::to_string(Clock::now()) +
                                  "&dynamic_code=" + oneTimeCode(secret, Clock::now()) + "&" + pairs;
        const std::string body = server->handle("/api/" + script + ".php", packRequest(query)).body;
        std::string packed = Json::parse(body)["data"].text();
        // Packed data is Base64 with "/", "=" and "+" written as "(", ")" and "."; this turns them
        // back.
        for (char& sign : packed)
            sign = sign == '(' ? '/' : sign == ')' ? '=' : sign == '.' ? '+' : sign;
        return packed.empty() ? body : unpackText(packed);
    }
    Json ask(const std::string& script, const std::string& pairs = "") {
        return Json::parse(post(phone, script, pairs));
    }

    // Sends the user id that the device already has, then takes over the id and key from the
    // reply. A reply without pkey leaves the device as it was, old id included.
    Json login(Device& device, const std::string& facebook = "0") {
        const Json reply = Json::parse(post(device, "login", "social_type=Facebook&social_id=" + facebook));
        if (reply.has("pkey")) device = {device.name, reply["user_id"].text(), reply["pkey"].text()};
        return reply;
    }

    std::string verify(const Device& device, const std::string& product, const std::string& order) {
        return post(device, "getPurchaseInfo", "identifier=" + product + "&transaction_id=" + order);
    }
    int gold() { return server->account(phone.user).count("Gold"); }

    // Has to stand before the server: members are built in this order and destroyed in reverse, so
    // the folder is there as long as the server is.
    TestFolder folder;
    std::optional<Server> server;
    Device phone{"phone"}, tablet{"tablet"};
};

TEST(WireTest, agreesWithKnownValues) {
    EXPECT_EQ(packRequest("abc"), "iscompress=1&data=eJxLTEoGAAJNASc)");
    EXPECT_EQ(oneTimeCode("12345678901234567890", 1), "287082"); // RFC 4226, appendix D
    EXPECT_EQ(fromBase32("MZXW6YTB"), "fooba");
    for (const char* body : {"", "iscompress=1&data=", "iscompress=1&data=eJxLTEo", "a=1"})
        EXPECT_FALSE(unpackRequest(body)) << body;
}

TEST_F(ServerTest, doesNothingWithoutTheRightCode) {
    login(phone);
    const Device thief{"phone", phone.user, "MZXW6YTB"};
    EXPECT_EQ(post(thief, "goldChange", "gold=10&payfor=GameReborn"), "errorcode 10002");
    EXPECT_EQ(gold(), 300);
    EXPECT_EQ(server->handle("/api/goldChange.php", "rubbish").status, 400);
    EXPECT_EQ(server->handle("/api/nothing.php", "").status, 404);
    EXPECT_EQ(server->complaints().size(), 3u);

    tablet.user = phone.user; // knowing the id is not enough
    // The code is right here, as a login is signed with the tablet's own name. It is this name
    // together with the phone's user that is refused, hence another error.
    EXPECT_EQ(post(tablet, "login", "social_id=0"), "errorcode 11003");
}

TEST_F(ServerTest, anAccountFollowsItsBindingUntilItIsDeleted) {
    // This copy makes the first try. The phone still has user "0" and logs in as if it had heard
    // nothing; it must get the same user, not a second account.
    Device unanswered = phone;
    login(unanswered);
    EXPECT_TRUE(login(phone)["newCreateAccount"].flag()) << "the first reply was lost";
    EXPECT_EQ(phone.user, unanswered.user);
    ask("updatePlayerInfo", R"(data={"level":[[1,900,3],[2,0,0]]})");
    EXPECT_EQ(login(phone, "ann")["user_id"].text(), unanswered.user);

    reopen();
    login(tablet);
    EXPECT_NE(tablet.user, phone.user);
    const Json joined = login(tablet, "ann");
    EXPECT_EQ(tablet.user, phone.user);
    EXPECT_FALSE(joined["newCreateAccount"].flag());
    post(tablet, "updatePlayerInfo", R"(data={"level":[[1,500,1],[2,700,2],[3,0,0]]})");
    // Levels are merged one by one: level 1 keeps 900 over the tablet's 500, level 2 goes from 0
    // to 700, and level 3 is added.
    EXPECT_EQ(login(phone, "ann")["level"].write(), "[[1,900,3],[2,700,2],[3,0,0]]");

    ask("api_account_delete", "request_type=account_delete");
    // The tablet still sends the deleted user's id and gets this status. A phone that has
    // forgotten its id and key starts again under the same binding, with no levels.
    EXPECT_EQ(login(tablet, "ann")["status"].number(), 500000);
    phone = {"phone"};
    EXPECT_EQ(login(phone, "ann")["level"].size(), 0);
}

TEST_F(ServerTest, booksAChangeOnceAndRefusesWhatCannotBePaid) {
    login(phone);
    ask("uploadGoodsChange", R"(goodsChangeRecord={"1735732800000":"Gold=50"})");
    // The first id comes again and must not be booked twice: 300 + 50 - 20 = 330. Both ids are
    // still reported as handled.
    const Json again =
        ask("uploadGoodsChange", R"(goodsChangeRecord={"1735732800000":"Gold=50","7":"Gold=-20"})");
    EXPECT_EQ(again["handleTimeId"].write(), "[1735732800000,7]");
    EXPECT_EQ(gold(), 330);

    for (const std::string price : {"331", "-5", "much"})
        EXPECT_EQ(ask("goldChange", "payfor=Goods_1=3&gold=" + price).write(),
                  R"({"code":10001,"gold":330})");
    EXPECT_EQ(ask("goldChange", "payfor=Goods_1=3&gold=330")["code"].number(), 10000);
    EXPECT_EQ(login(phone)["goods"].write(), R"({"Energy":5,"Gold":0,"Goods_1":3})");
}

TEST_F(ServerTest, paysAReceiptOnce) {
    login(phone);
    login(tablet);
    const std::string answer = verify(phone, "sorbel_gold_1", "a");
    EXPECT_THAT(answer, testing::HasSubstr("Gold=500"));
    EXPECT_EQ(verify(phone, "sorbel_gold_1", "a"), answer);
    EXPECT_EQ(verify(phone, "sorbel_gold_6", "a"), "errorcode 13006");
    EXPECT_EQ(verify(tablet, "sorbel_gold_1", "a"), "errorcode 13005");
    EXPECT_EQ(verify(phone, "air", "b"), "errorcode 13009");
    EXPECT_EQ(login(phone)["goods"]["Gold"].number(), 800);
    // The login in between makes the difference: before it, a repeated receipt got the same answer
    // once more; after it, the receipt is refused even to its owner.
    EXPECT_EQ(verify(phone, "sorbel_gold_1", "a"), "errorcode 13005");

    const std::string order = ask("channel_purchase", "identifier=sorbel_gold_1")["order_id"].text();
    EXPECT_EQ(verify(phone, "sorbel_gold_6", order), "errorcode 13006");
    EXPECT_EQ(ask("reissuePurchase")["order_id"].size(), 1);
    EXPECT_EQ(gold(), 800);
}

TEST_F(ServerTest, aSubscriptionPaysDailyWhoeverHoldsIt) {
    const std::string claim = "type=sorbel_vip_month&original_id=s";
    login(phone);
    EXPECT_EQ(Json::parse(verify(phone, "sorbel_vip_month", "s"))["is_first"].number(), 1);
    EXPECT_EQ(ask("getProductList", claim)["state"].number(), 1);
    // State 1 pays, and state 2 means that today's share is already taken. A day later the claim
    // pays again, and gold has gone from 300 to 360.
    EXPECT_EQ(ask("getProductList", claim)["state"].number(), 2);
    Clock::pass(kDay);
    EXPECT_EQ(ask("getProductList", claim)["state"].number(), 1);
    EXPECT_EQ(gold(), 360);

    login(tablet);
    // Restoring on the tablet moves the subscription: it is no first purchase any more, today's
    // award stays taken, and the phone's claim now yields 0. The -1 tells a real 0 from a missing
    // field.
    const Json restored = Json::parse(verify(tablet, "sorbel_vip_month", "s"));
    EXPECT_EQ(restored["is_first"].number(-1), 0);
    EXPECT_EQ(restored["is_award_get"].number(), 2);
    EXPECT_EQ(ask("getProductList", claim)["state"].number(-1), 0);
    Clock::pass(30 * kDay);
    const Json states =
        Json::parse(post(tablet, "api_activity_subscription",
                         R"(request_type=get_info&original_transaction_ids=["s","unknown"])"));
    ASSERT_EQ(states["sub_info"].size(), 2);
    EXPECT_EQ(states["sub_info"].at(0)["is_award_get"].number(-1), 0);
}

TEST_F(ServerTest, givesEachGiftOnlyAsOftenAsOffered) {
    login(phone);
    server->switchOn("prevent_loss");
    const struct {
        const char *script, *pairs, *awardKey;
        int times;
    } gifts[] = {
        {"spin", "type=spin", "award", 1},
        {"receiveGift", "code=WELCOME", "reward", 1},
        {"receiveGift", "code=GUESS", "reward", 0},
        {"deeplinkAward", "code=SWEETS", "award", 1},
        {"deeplinkAward", "code=LASTYEAR", "award", 0},
        {"awardvideogift_v2", "request_type=3", "award", 5},
        {"api_activity_firebase", "request_type=claim_alway_gift", "award", 1},
    };
    for (const auto& [script, pairs, awardKey, times] : gifts) {
        int paid = 0;
        for (int i = 0; i < 7; ++i) {
            // Whole login replies are compared, so a grant must change the account and a refusal
            // must not. This needs two logins with nothing between them to write the same text.
            const std::string before = login(phone).write();
            const Json award = ask(script, pairs)[awardKey];
            const bool granted = award.size() > 0 || !award.text().empty();
            EXPECT_EQ(login(phone).write() != before, granted) << pairs;
            paid += granted;
        }
        EXPECT_EQ(paid, times) << pairs;
    }
}

TEST_F(ServerTest, ranksThePlayerAmongTheOthers) {
    login(tablet, "bob");
    post(tablet, "updatePlayerInfo", R"(data={"level":[[1,900,3],[2,0,0]]})");
    login(phone, "ann");
    ask("updatePlayerInfo", R"(data={"level":[[1,500,1],[9000,0,0]]})");

    const Json byLevel = ask("api_rank", "request_type=global_rank_level");
    EXPECT_EQ(byLevel["level_rank"].size(), 100);
    EXPECT_EQ(byLevel["self_rank_level"].number(), 1);
    EXPECT_EQ(byLevel["level_rank"].at(0).at(1).number(), 8999);
    EXPECT_GT(ask("api_rank", "request_type=global_rank_star")["self_rank_star"].number(), 100);
    const Json friends = ask("api_rank", R"(request_type=friends_rank_star&friends_id=["bob","ann"])");
    EXPECT_EQ(friends["friends_rank_star"].size(), 2);
    EXPECT_EQ(friends["self_rank_level"].number(), 2);
    EXPECT_EQ(
        ask("getFriendsPoint", R"(level=1&data={"friends":["bob"]})")["friendsPoint"].at(0).at(1).number(),
        900);
}

TEST_F(ServerTest, eventsTakeTurnsUnlessSwitched) {
    const Json plan = {{"days", 3}, {"every_days", 14}, {"first_day", 4}, {"rest_days", 1}};
    // Gives the cycle's number, negative while it is not running. The days add up over the calls:
    // at 3.5 cycle 1 runs, at 6.5 it is over, and at 17.5, fourteen days after the first, cycle 2
    // runs.
    const auto after = [&](double days) {
        Clock::pass(days * kDay);
        const Cycle cycle = server->calendar().cycle("x", plan);
        return cycle.running ? cycle.number : -cycle.number;
    };
    EXPECT_EQ(after(0), 0);
    EXPECT_EQ(after(3.5), 1);
    EXPECT_EQ(after(3), -1);
    EXPECT_EQ(after(11), 2);
    EXPECT_EQ(after(3), -2);
    // Switching on starts cycle 3 early, and the switch outlives the restart. With 3 days on and 1
    // off, it still runs after 2.9 days, is over at 3.1, and at 4.1 cycle 4 has begun.
    server->calendar().switchOn("x", plan);
    reopen();
    EXPECT_EQ(after(2.9), 3);
    EXPECT_EQ(after(0.2), -3);
    EXPECT_EQ(after(1), 4);
    server->calendar().switchOff("x", plan);
    EXPECT_EQ(after(0), -4);
    EXPECT_EQ(after(14), -4);
}

TEST_F(ServerTest, goesWrongAsAsked) {
    login(phone);
    const std::string spend = "gold=100&payfor=GameReborn";
    server->setFault(Kind::SpendGold, Fault::answers("[]").once());
    EXPECT_EQ(post(phone, "goldChange", spend), "[]");
    EXPECT_EQ(gold(), 300);
    // The canned answer booked nothing, but a lost reply comes after the booking: 300 goes to 200
    // unseen, and the repeat takes it to 100.
    server->setFault(Fault::replyLost().once());
    post(phone, "goldChange", spend);
    EXPECT_EQ(ask("goldChange", spend)["gold"].number(), 100);
    EXPECT_EQ(server->heard(Kind::SpendGold).size(), 3u);
}

} // namespace
