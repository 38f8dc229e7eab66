/*
 * Takes each request through one path under a lock: `handle` parses it, finds its kind, notes it,
 * applies a planned fault, lets `answer` do the work and commits the books before the reply
 * leaves. Requests of the game itself go on to `answerGame`, which checks the one-time code and
 * calls the function that a side registered for the kind. Sides come from `addSides`; offer files
 * of events that no side has claimed become plain `Event` objects. Offers are read once and then
 * shared by reference, so a change to one reaches everybody who reads it later.
 */
#include "standin/Server.h"

#include <algorithm>
#include <stdexcept>

#include <zlib.h>

#include "base/clock.h"
#include "base/files.h"
#include "base/log.h"
#include "standin/Sides.h"

using engine::Files;

namespace standin {

namespace {

// In bytes: a body of exactly 1024 still goes out plain, one of 1025 is packed.
constexpr size_t kLongestPlainReply = 1024;
// Bounds the complaints as well as the requests heard.
constexpr size_t kMostHeard = 8000;
// Travels inside a reply of status 200, for a wrong code and for a deleted account alike.
constexpr int kWrongCode = 10002;
// Reserved: an event of this name could not be switched on its own.
constexpr char kAll[] = "all";

// The store sells what the game's own configuration lists, so the two can't drift apart.
constexpr char kProductScript[] = "/data/config/4_products.sql";
// Ends in "FROM " because `productsIn` appends the table's name, unquoted, so that name has to
// come from the constants here.
constexpr char kProducts[] = // and the table of a store
    "SELECT type, id, identifier, goods, extra, CAST(price AS TEXT) AS price, tag, consumable, "
    "CAST(discount AS TEXT) AS discount, name, logo, title, "
    "CAST(purchase_limit_cost AS TEXT) AS purchase_limit_cost FROM ";
constexpr char kUsualStore[] = "googleiapdata";

// The stores with one price in a currency of their own. A copy of the game tells its store by its package.
constexpr std::pair<std::string_view, const char*> kPartners[] = {{".tavik", "tavikiapdata"},
                                                                  {".shareit", "shareitiapdata"}};

// Reads the script afresh at each call; the constructor therefore keeps the usual store's rows in
// `m_products`.
Json productsIn(const std::string& resources, const std::string& table) {
    return rowsOfScript(Files::readText(resources + kProductScript), (kProducts + table).c_str());
}

// The code is computed from the time the client sent, so the clocks of client and server need not
// agree.
bool provesKey(const Query& query, std::string_view key) {
    return query.text("dynamic_code") == oneTimeCode(key, Json(query.text("client_time")).number64());
}

} // namespace

// Members are initialised in the order of their declaration, which matters here: the calendar
// needs the books, and the products are read through `m_resources`, since `resources` has been
// moved from by then.
Server::Server(std::string resources, const std::string& booksFile)
    : m_resources(std::move(resources))
    , m_books(booksFile)
    , m_calendar(m_books)
    , m_products(productsIn(m_resources, kUsualStore)) {
    if (m_products.size() == 0) throw std::runtime_error("No products in " + m_resources + kProductScript);
    // The sides with classes of their own come first, because `addPlainEvents` skips the event
    // names it finds taken. The commit then saves whatever the constructors put in the books.
    addSides(*this);
    addPlainEvents();
    m_books.commit();
}

Json Server::catalogueFor(const std::string& package) const {
    // The first matching ending wins; a package that matches none gets the usual prices.
    for (const auto& [ending, table] : kPartners)
        if (package.ends_with(ending)) return productsIn(m_resources, table);
    return m_products;
}

// --- Requests ---

Reply Server::handle(std::string_view target, std::string_view body) {
    // Held until the commit is done, so two requests never mix in one commit. A fault's delay is
    // not waited for here but handed on in the reply.
    const std::lock_guard lock(m_mutex);
    const std::string_view path = target.substr(0, target.find('?'));
    // For "/a?b=1" the path is "/a" and the query "b=1", and the body is ignored. Without a "?"
    // the body is unpacked, and one that can't be read becomes an empty query.
    const Query query = path.size() < target.size() ? Query(target.substr(path.size() + 1))
                                                    : unpackRequest(body).value_or(Query());
    const Kind kind = kindOf(path, query);
    // Drops the older 4000 in one go, so the costly shift happens once in 4000 requests and not at
    // each one.
    if (m_heard.size() == kMostHeard) m_heard.erase(m_heard.begin(), m_heard.begin() + kMostHeard / 2);
    m_heard.push_back({kind, query, engine::Clock::now()});

    const std::optional<Fault> fault = takeFault(kind);
    // A fault that isn't booked skips the work entirely, so the books stay as they were. A booked
    // one does the work and spoils only what the client sees.
    Reply reply = !fault || fault->booked ? answer(kind, path, query) : Reply();
    // Comes before the fault's reply too: no client is told of success for work that could not be
    // saved.
    if (!m_books.commit()) return {500};
    return fault ? Reply{fault->status, fault->body.value_or(reply.body), fault->delay} : reply;
}

std::optional<Fault> Server::takeFault(Kind kind) {
    auto found = m_faults.find(kind);
    // A fault set for Unknown serves every kind that has none of its own.
    if (found == m_faults.end()) found = m_faults.find(Kind::Unknown);
    if (found == m_faults.end()) return std::nullopt;
    // A copy, because the entry may be erased below: with `times` at 1 the count falls to 0, the
    // entry goes, and this last fault is still returned.
    const Fault fault = found->second;
    if (fault.times != Fault::kAlways && --found->second.times <= 0) m_faults.erase(found);
    return fault;
}

Reply Server::answer(Kind kind, std::string_view path, const Query& query) {
    switch (kind) {
    case Kind::Unknown:
        return complain(404, path, "is unknown, or its body can't be read");
    case Kind::ConfirmDomain:
    case Kind::ErrorReport:
    case Kind::Statistics:
        return {200, status(1).write()};
    case Kind::Country:
        return {200, Json({{"data", {{"country", offer("app")["country"]}}}}).write()};
    case Kind::Manifest:
    case Kind::UpdateFile:
        return answerUpdate(kind, path);
    default:
        return answerGame(kind, path, query);
    }
}

Reply Server::answerGame(Kind kind, std::string_view path, const Query& query) {
    const auto side = m_answers.find(kind);
    if (side == m_answers.end()) return complain(404, path, "has nobody to answer it");
    // `handle` turns an unreadable body into an empty query, which shows here as a missing time.
    if (!query.has("client_time")) return complain(400, path, "has a body that can't be read");

    Call call{query, kind, account(query.text("user_id")), engine::Clock::now()};
    // A login proves itself with the device id it sends along, as the client may not have an
    // account's key yet; later requests must use the key kept in the account.
    if (kind == Kind::Login || kind == Kind::SocialLogin) {
        if (!provesKey(query, query.text("openudid"))) return complain(200, path, "has a wrong code");
    } else if (kind != Kind::ForceUpdateCheck) { // which is asked before the login too
        if (!call.account.exists()) return {200, errorCode(kWrongCode).text()}; // deleted meanwhile
        const Json& page = call.account.read("account");
        if (!provesKey(query, fromBase32(page["key"].text()))) return complain(200, path, "has a wrong code");
        // Set by the first request proven with the account's own key; later ones find it set and
        // change nothing.
        if (!page["used"].flag()) call.account.change("account")["used"] = true;
    }

    const Json answer = side->second(call);
    const std::string body = answer.isText() ? answer.text() : answer.write();
    return {200, body.size() > kLongestPlainReply ? packReply(body) : body};
}

// The manifest is the offer "update"; its "url" must lead to kUpdateFiles of this server.
Reply Server::answerUpdate(Kind kind, std::string_view path) {
    if (kind == Kind::Manifest) return {200, offer("update").write()};
    // Relies on `kindOf` giving this kind only to paths that start with kUpdateFiles; the rest of
    // the path is the name given to `publish`.
    const auto file = m_updateFiles.find(std::string(path.substr(kUpdateFiles.size())));
    return file == m_updateFiles.end() ? Reply{404} : Reply{200, file->second};
}

Reply Server::complain(int status, std::string_view path, const char* why) {
    const std::string complaint = "The request to " + std::string(path) + " " + why;
    // The same complaint is kept and logged once, so a client that repeats a request doesn't flood
    // the log. Once the list is full, new ones are not logged either.
    if (std::ranges::find(m_complaints, complaint) == m_complaints.end() &&
        m_complaints.size() < kMostHeard) {
        m_complaints.push_back(complaint);
        engine::logLine("Stand-in server: %s", complaint.c_str());
    }
    return {status, status == 200 ? errorCode(kWrongCode).text() : ""};
}

std::vector<Query> Server::heardOf(Kind kind) const {
    std::vector<Query> queries;
    for (const Heard& request : m_heard)
        if (request.kind == kind) queries.push_back(request.query);
    return queries;
}

// --- Offers ---

Json& Server::offer(const std::string& name) {
    // References into a std::map outlast later insertions, which lets each `Event` hold on to its
    // offer.
    if (const auto known = m_offers.find(name); known != m_offers.end()) return known->second;
    const std::string file = m_resources + "/server/" + name + ".json";
    Json offer = Json::parse(Files::readText(file));
    if (offer.isNull()) throw std::runtime_error(file + " is missing or no JSON");
    return m_offers[name] = std::move(offer);
}

const Json& Server::product(int type, int id) const {
    const auto found = std::find_if(m_products.begin(), m_products.end(), [&](const Json& product) {
        return product["type"].number() == type && product["id"].number() == id;
    });
    // Without a match the index equals the size, and `at` has to answer that with null.
    return m_products.at(found - m_products.begin());
}

void Server::publish(int dataVersion, std::map<std::string, std::string> files) {
    // Changes the offer in memory, not its file. Assets and files are both replaced whole, so
    // nothing of an earlier update is served any more.
    Json& manifest = offer("update");
    manifest["dataversion"] = dataVersion;
    manifest["assets"] = Json::object();
    for (const auto& [name, contents] : files) {
        // The game only compares it with that of its own manifest, so any checksum will do.
        const uLong sum = crc32_z(0, reinterpret_cast<const Bytef*>(contents.data()), contents.size());
        manifest["assets"][name] = {{"md5", std::to_string(sum)}, {"compressed", name.ends_with(".zip")}};
    }
    m_updateFiles = std::move(files);
}

// --- Events ---

void Server::addPlainEvents() {
    constexpr std::string_view ending = ".json";
    const std::vector<std::string> known = eventNames();
    for (const std::string& file : Files::list(m_resources + "/server/events")) {
        // For a name shorter than the ending the length wraps round and `substr` takes the whole
        // name; the test below then rejects it.
        const std::string name = file.substr(0, file.size() - ending.size());
        if (file.ends_with(ending) && std::ranges::find(known, name) == known.end())
            m_sides.push_back(std::make_unique<Event>(*this, name));
    }
}

std::vector<Event*> Server::events() const {
    std::vector<Event*> events;
    for (const auto& side : m_sides)
        if (auto* event = dynamic_cast<Event*>(side.get())) events.push_back(event);
    return events;
}

std::vector<std::string> Server::eventNames() const {
    std::vector<std::string> names;
    for (const Event* event : events())
        names.push_back(event->name());
    return names;
}

Event& Server::event(const std::string& name) {
    for (Event* event : events())
        if (event->name() == name) return *event;
    throw std::runtime_error("The server has no event \"" + name + "\"");
}

void Server::switchOn(const std::string& name) {
    // An unknown name throws in `event` before anything is switched. The commit is needed because
    // no `handle` surrounds this call.
    for (const Event* chosen : name == kAll ? events() : std::vector{&event(name)})
        m_calendar.switchOn(chosen->name(), chosen->offer()["calendar"]);
    m_books.commit();
}

void Server::runEvents(const std::vector<std::string>& names) {
    const auto named = [&names](const std::string& name) {
        return std::ranges::find(names, name) != names.end();
    };
    // With "all" among the names, no event is sent back to its plan.
    for (const std::string& name : eventNames())
        if (!named(name) && !named(kAll)) m_calendar.followPlan(name);
    for (const std::string& name : names)
        switchOn(name);
}

void Server::switchOff(const std::string& name) {
    for (const Event* chosen : name == kAll ? events() : std::vector{&event(name)})
        m_calendar.switchOff(chosen->name(), chosen->offer()["calendar"]);
    m_books.commit();
}

} // namespace standin
