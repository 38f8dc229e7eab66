/*
 * Sends the game replies that are broken, refused or nonsensical and checks that they grant
 * nothing, end the wait for them and reach the screens that listen. ask makes one request with a
 * given reply and checks how its wait ends; possessions puts what the player owns into one text to
 * compare before and after. The last two tests go further into the readers, with a good verdict
 * before bad values and with true replies whose values are replaced. There the game may change
 * things but has to survive.
 */
#include "base/http.h"
#include "base/json.h"
#include "net/NetDataLogin.h"
#include "net/RequestFacts.h"
#include "net/RequestTable.h"
#include "net/RequestWait.h"
#include "storage/PlayerInfo.h"
#include "tests/net/net_test.h"

namespace json = engine::json;

namespace {

// An object that gives one value to every member by which a reply grants or decides something.
std::string everyMemberIs(const std::string& value, const std::string& before = "") {
    // The text in before is put in front as it is, so it has to end with a comma. It may name a
    // member that follows again: with "status":0, in front and [] as the value, status appears
    // twice, and a reader that takes the first one sees the 0.
    std::string body = "{" + before;
    for (const char* key : {"status",       "state",
                            "code",         "identifier",
                            "goods",        "extra",
                            "activity_get", "gold",
                            "payfor",       "price",
                            "award",        "awards",
                            "reward",       "giftPackage",
                            "award_info",   "list",
                            "level",        "order_id",
                            "handleTimeId", "iapdata",
                            "shopinfo",     "spend_sorbelcoin",
                            "resetTime",    "deadline",
                            "cycling",      "cur_index",
                            "data",         "user_data",
                            "sub_info",     "level_rank"})
        body += std::string("\"") + key + "\":" + value + ",";
    // Overwrites the comma behind the last member, which JSON doesn't allow there.
    body.back() = '}';
    return body;
}

// All that a grant would carry, under a verdict that can't be read.
std::string grantWithVerdict(const std::string& verdict) {
    // The verdict goes in unquoted, so one that should be a text has to bring its own quotes.
    return "{\"status\":" + verdict + ",\"state\":" + verdict + ",\"code\":" + verdict +
           R"(,"identifier":"other","requestType":"3","payfor":"Goods_1=9","goods":"Gold=9","award":"Gold=9",)"
           R"("awards":"Gold=9","reward":"Gold=9","award_info":{"goods":"Gold=9"}})";
}

struct BadReply {
    const char* name;
    int status;
    std::string body;

    // GoogleTest prints a parameter with this function. The name is enough, where a body can have
    // 40,000 characters.
    friend void PrintTo(const BadReply& reply, std::ostream* out) { *out << reply.name; }
};

// A status of -1 stands for no connection at all. The names become parts of test names, so they
// have to be unique and made of letters and digits. The 20,000 nested brackets are for a parser
// that calls itself for each level and could run out of stack.
const BadReply kBadReplies[] = {
    {"NoConnection", -1, ""},
    {"Status500", 500, grantWithVerdict("0")},
    {"Status500Accepting", 500, grantWithVerdict("1")},
    {"Empty", 200, ""},
    {"CutOff", 200, R"({"status":0,"state":1,"code":10000,"award":"Gold=9","goods":"Gold=)"},
    {"NoJson", 200, "<html>Please sign in to this network</html>"},
    {"AnArray", 200, R"([0,1,"Gold=9",[],null])"},
    {"ANumber", 200, "0"},
    {"DeepNesting", 200, std::string(20'000, '[') + std::string(20'000, ']')},
    {"VerdictAsText0", 200, grantWithVerdict("\"0\"")},
    {"VerdictAsText1", 200, grantWithVerdict("\"1\"")},
    {"VerdictAsFlag", 200, grantWithVerdict("true")},
    {"VerdictHuge", 200, grantWithVerdict("4294967296")}, // 0 in 32 bits
    {"AllLists", 200, everyMemberIs("[[],[1],{}]")},
    {"AllObjects", 200, everyMemberIs(R"({"a":{}})")},
    {"AllHuge", 200, everyMemberIs("1e308")},
    {"ErrorCode", 200, "errorcode 10001"},
    {"AGateways", 200, R"({"message":"Try again later"})"},
    {"AGatewaysWithItsStatus", 200, R"({"code":503,"data":{},"message":"Try again later"})"},
    {"BrokenPacking", 200, R"({"iscompress":1,"data":"eJxLTEoG"})"},
};

class BadReplies : public NetTest {
protected:
    void startWithEverything() {
        start({.level = 200, .events = {"all"}});
        save().addOneIapRecord("order", "product", "receipt", "");
        // The server has to be down before the award is given, or the change could be uploaded and
        // leave the log. With it waiting there, a bad reply that is taken for a confirmation shows
        // up in possessions.
        server().setFault(Fault::down());
        save().playerGetAward("Goods_1=1", true, "test"); // stays in the log of changes
    }

    // What no bad reply may change.
    std::string possessions() {
        // Joined into one text, so a single comparison covers them all and a failure prints both
        // states. The key and the player's id are in it because a bad reply must not log anybody
        // out either.
        const SPlayerInfo& player = save().getPlayerInfo();
        return player.playerid + " " + PublicKey + " " + player.goods + " " + player.unlimit_goods + " " +
               std::to_string(player.unlimitenergyend) + " " + std::to_string(player.purchase_sum) + " " +
               std::to_string(save().getTotalStar()) + " " + std::to_string(save().getIapRecordSize()) + " " +
               save().getOneGoodsChangeRecordJson() + (save().getSqliteDataSave() ? "" : " no save") +
               eventsDifference();
    }

    // The server knows kinds that share a path by parameters that these requests lack, so it gives every
    // request of this frame the reply.
    void ask(RequestNetEnum kind, const Fault& reply) {
        finish(kind); // one of a job
        NetDataLogin::getInstance()->cleanLoginState();
        server().setFault(reply);
        net().requestNetData(
            kind,
            {{"identifier", "product"}, {"transaction_id", "order"}, {"type", "product"}, {"taskID", "1"}});
        // A request that left at once already has its reply. Whatever comes after it, such as a
        // repeat, meets a server that is down and can't bring a true answer that would hide the
        // effect of the bad one.
        server().setFault(Fault::down());
        std::optional<RequestEnd> end;
        // Declared after end and so destroyed before it, because the callback writes to end.
        RequestWait wait;
        wait.start(kind, [&end](RequestEnd how) { end = how; });
        runUntil([&end] { return end.has_value(); }, 5);
        // Any reply with status 200 counts as answered, even an empty one, as the wait tells only
        // whether something came. A queued request may have left after the server went down, so
        // for it just the end of the wait is certain.
        if (findRequestKind(kind)->has(RequestKind::kQueued))
            EXPECT_TRUE(end); // may have left later, behind another
        else
            EXPECT_EQ(end, reply.status == 200 ? RequestEnd::Answered : RequestEnd::Failed);
    }
};

class EveryKind : public BadReplies, public testing::WithParamInterface<BadReply> {};

TEST_P(EveryKind, grantsNothingAndEndsTheWait) {
    startWithEverything();
    const std::string before = possessions();
    // Walks through the table by number until there is no row, so the numbers have to follow each
    // other without a gap: kinds behind a gap would go untested.
    for (int number = RequestNet_LoginUser; const RequestKind* row = findRequestKind(number); ++number) {
        SCOPED_TRACE(row->name);
        ask(row->kind, Fault::answers(GetParam().body, GetParam().status));
        ASSERT_EQ(possessions(), before);
    }
}

INSTANTIATE_TEST_SUITE_P(BadReplies, EveryKind, testing::ValuesIn(kBadReplies),
                         [](const auto& info) { return info.param.name; });

// Screens that wait for a message, or under a cover, rather than with a RequestWait.
TEST_F(BadReplies, reachThoseWhoListen) {
    const std::pair<RequestNetEnum, const char*> listeners[] = {
        {RequestNet_DeleteAccount, Msg_DeleteAccount_Faild},
        {RequestNet_LoginWithSocialID, Msg_LoginFacebookFailed},
        {RequestNet_SpinTurnTable, Msg_UpdateTurnTable},
        {RequestNet_SendFeedback, Msg_UpdateFeedback},
        {RequestNet_ExchangeCode, Msg_ExchangeCodeResult},
        {RequestNet_GetAwardVideoGiftData, Msg_UpdateVideoAward},
    };
    startWithEverything();
    for (const BadReply& bad : kBadReplies) {
        SCOPED_TRACE(bad.name);
        const Fault reply = Fault::answers(bad.body, bad.status);
        for (const auto& [kind, message] : listeners) {
            messages.clear();
            ask(kind, reply);
            EXPECT_EQ(posted(message), 1) << message;
        }
        for (const RequestNetEnum kind : {RequestNet_ConsumeGold, RequestNet_GetFreeIap}) {
            ask(kind, reply);
            // Exactly one call for each request: a second one would put up the layer twice, none
            // would leave the player waiting.
            EXPECT_THAT(screens().take(), testing::ElementsAre("showConsumeLayer(3)"));
        }
    }
}

// What follows a good verdict is read all the same. It may change things; it may not bring the game down.
TEST_F(BadReplies, withAGoodVerdictAndAnythingBehindIt) {
    startWithEverything();
    // Two verdicts, because the kinds don't agree on whether 0 or 1 is the good one. With five
    // values each kind gets ten replies, and apart from the end of the wait only survival is
    // checked.
    for (const char* verdict : {R"("status":0,"state":1,"code":10000,)", R"("status":1,"state":0,)"}) {
        for (const char* value : {"[[],[1],{}]", R"({"a":{}})", "\"\"", "2147483647", "-2147483648"}) {
            for (int number = RequestNet_LoginWithSocialID; const RequestKind* row = findRequestKind(number);
                 ++number) {
                SCOPED_TRACE(row->name);
                ask(row->kind, Fault::answers(everyMemberIs(value, verdict)));
            }
        }
    }
}

// Replaces every number and text but those that lead to the readers.
void spoil(json::Value& value, const json::Value& with, json::Document::AllocatorType& allocator) {
    // Keeps the nesting and the length of lists, and leaves the four names alone with all that is
    // below them. With "x", {"id":5,"day":{"day":1}} becomes {"id":5,"day":{"day":"x"}}: id is
    // skipped, the outer day is entered and the inner one replaced.
    if (value.IsArray()) {
        for (json::Value& element : value.GetArray())
            spoil(element, with, allocator);
    } else if (value.IsObject()) {
        for (auto& [name, member] : value.GetObject())
            if (name != "id" && name != "event_id" && name != "status" && name != "deadline")
                spoil(member, with, allocator);
    } else {
        // A copy with the target's own allocator, since the same value is put into many places and
        // belongs to another document.
        value.CopyFrom(with, allocator);
    }
}

TEST_F(BadReplies, withTheShapeOfTheTrueOnes) {
    start({.level = 200, .events = {"all"}});
    const RequestNetEnum kinds[] = {RequestNet_OnlineActivity, RequestNet_OnlineActivity2,
                                    RequestNet_GetIAPItemData, RequestNet_GetTurnTable,
                                    RequestNet_NoobPurchaseGiftData};
    std::map<RequestNetEnum, std::string> truth;
    // Collects the true replies by handing the requests that start has sent to the server once
    // more. They are unpacked, because spoil needs the plain JSON.
    for (const engine::HttpRequest& request : engine::HttpClient::sent()) {
        for (const RequestNetEnum kind : kinds) {
            if (!request.url.ends_with(findRequestKind(kind)->path)) continue;
            MessageHttp reply;
            reply.responseCode = 200;
            reply.responseData = server().handle(findRequestKind(kind)->path, request.body).body;
            ServerDataManager::uncompressResponseData(&reply);
            truth[kind] = reply.responseData;
        }
    }
    // Each of the five kinds must have been sent by start, or it would drop out of the test
    // unnoticed.
    ASSERT_EQ(truth.size(), std::size(kinds));

    for (const char* value : {"null", "[]", "\"x\"", "0", "2147483647", "-2147483648", "1e308"}) {
        json::Document with;
        json::parse(value, with, "value");
        for (const auto& [kind, body] : truth) {
            json::Document spoilt;
            ASSERT_TRUE(json::parse(body, spoilt, "reply"));
            spoil(spoilt, with, spoilt.GetAllocator());
            answer(kind, json::write(spoilt));
        }
        save().handleLoginWithChangeAccount(); // all is asked for anew
        // Even spoilt lists have to count as received, or the game would wait for them without
        // end.
        EXPECT_TRUE(runUntil([] { return DataActivity.received; }, 20)) << value;
        settle();
    }
}

} // namespace
