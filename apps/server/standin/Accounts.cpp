#include "standin/Server.h"
#include "standin/Sides.h"

namespace standin {

namespace {

constexpr int kUnknownPlayer = 11003; // the game then logs in as a new one
constexpr int kAccountGone = 500000;  // the game then deletes its save
constexpr int kFirstId = 100001;
constexpr int kBindingGold = 25; // as the badge on the login buttons promises

// Who is who: logins, the binding of social accounts, names, the end of an account, and what every player is
// told about the app.
class Accounts final : public Side {
public:
    explicit Accounts(Server& server)
        : Side(server) {
        on(Kind::Login, &Accounts::login);
        on(Kind::SocialLogin, &Accounts::login);
        on(Kind::DeleteAccount, &Accounts::remove);
        on(Kind::UploadProfile, &Accounts::takeProfile);
        on(Kind::UploadPlayer, &Accounts::takePlayer);
        on(Kind::Feedback, &Accounts::takeFeedback);
        on(Kind::VersionCheck, [this](Call&) { return app()["version_check"]; });
        on(Kind::ForceUpdateCheck,
           [this](Call&) { return Json({{"status", 0}, {"update_mode", app()["update_mode"]}}); });
        on(Kind::FirstList, &Accounts::listEvents);
        on(Kind::SecondList, &Accounts::listEvents);
    }

private:
    const Json& app() { return m_server.offer("app"); }
    Json& house() { return m_server.books().change(Books::kHouse, "accounts"); }

    Json login(Call& call) {
        const bool named = call.account.id() != "0";
        if (named && house()["deleted"].contains(call.account.id())) return status(kAccountGone);
        const bool known = call.account.read("account")["devices"].contains(call.text("openudid"));
        if (named && !known && call.kind == Kind::Login) return errorCode(kUnknownPlayer);

        if (!known) call.account = guestOf(call.text("openudid"));
        const bool newlyBound = call.kind == Kind::SocialLogin && followSocialAccount(call);
        if (newlyBound) call.account.give("Gold=" + std::to_string(kBindingGold));
        if (!call.account.exists()) call.account = open(call.now);

        Json& page = call.account.change("account");
        if (!page["devices"].contains(call.text("openudid"))) page["devices"].push(call.text("openudid"));
        page["logins"] = page["logins"].number() + 1;
        Json reply = welcome(call);
        if (newlyBound) reply["fb_award"] = kBindingGold;
        return reply;
    }

    // The account without a binding that this device has played with; it outlives a new installation.
    Account guestOf(const std::string& device) {
        return find(
            [&](const Json& page) { return !page.has("social_id") && page["devices"].contains(device); });
    }

    Account find(const std::function<bool(const Json&)>& fits) {
        for (const std::string& id : m_server.books().owners())
            if (fits(m_server.account(id).read("account"))) return m_server.account(id);
        return m_server.account("0");
    }

    // A social account that is bound leads to its player. A free one is bound to the player who asks, or to a
    // new one if he has another already; only then the answer is true.
    bool followSocialAccount(Call& call) {
        const Json type = call.text("social_type"), id = call.text("social_id");
        const Account bound =
            find([&](const Json& page) { return page["social_type"] == type && page["social_id"] == id; });
        if (bound.exists()) {
            call.account = bound;
            return false;
        }
        if (!call.account.exists() || call.account.read("account").has("social_id"))
            call.account = open(call.now);
        call.account.change("account").merge({{"social_type", type}, {"social_id", id}});
        return true;
    }

    Account open(int64_t now) {
        const int id = house()["next"].number(kFirstId);
        house()["next"] = id + 1;
        Account account = m_server.account(std::to_string(id));
        account.change("account") = {{"key", newLoginKey()}, {"created", now}};
        account.give(app()["first_goods"].text());
        return account;
    }

    // An account is new until the game has used its key: the first reply may have been lost, and a game that
    // hears of an old account gives up what the player has earned so far.
    Json welcome(Call& call) {
        const Json& page = call.account.read("account");
        const Json& profile = call.account.read("profile");
        const bool news = !page["used"].flag() && call.text("user_id") != call.account.id();
        Json reply = {{"status", 0},
                      {"user_id", call.account.id()},
                      {"pkey", page["key"]},
                      {"social_type", page["social_type"].text()},
                      {"social_id", page["social_id"].text("0")},
                      {"newCreateAccount", news ? 1 : 0},
                      {"create_time", page["created"]},
                      {"cur_time", call.now},
                      {"user_name", profile["user_name"]},
                      {"avatar", profile["avatar"]}};
        reply.merge(app()["login"]);
        for (const auto& side : m_server.sides())
            side->greet(call, reply);
        return reply;
    }

    Json remove(Call& call) {
        house()["deleted"].push(call.account.id());
        m_server.books().forget(call.account.id());
        return status(0);
    }

    Json takeProfile(Call& call) {
        call.account.change("profile").merge(
            {{"user_name", call.text("user_name")}, {"avatar", call.text("avatar")}});
        return status(0);
    }

    Json takePlayer(Call& call) {
        if (call.has("name")) call.account.change("profile")["social_name"] = call.text("name");
        return status(0);
    }

    Json takeFeedback(Call& call) {
        call.account.change("feedback")
            .push({{"name", call.text("name")},
                   {"email", call.text("email")},
                   {"content", call.text("content")}});
        return status(1);
    }

    Json listEvents(Call& call) {
        Json entries = Json::list();
        for (const auto& side : m_server.sides())
            side->list(call, entries);
        return entries;
    }
};

} // namespace

void addAccounts(Server& server) {
    server.add<Accounts>();
}

} // namespace standin
