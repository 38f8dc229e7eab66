#include "Line.h"

#include <cmath>

#include "base/clock.h"
#include "core/text/Text.h"

using engine::Clock;
using engine::HttpClient;
using rig::Fault;
using rig::Kind;
using standin::Json;

namespace {

constexpr int kFramesPerSecond = 60;

std::string_view pathOf(std::string_view url) {
    const size_t path = url.find('/', url.find("://") + 3);
    return path == url.npos ? "/" : url.substr(path);
}

} // namespace

Line::Line(rig::Phone& phone, uint32_t seed)
    : m_phone(phone)
    , m_dice(seed) {}

void Line::connect() {
    HttpClient::clearScript();
    HttpClient::script({.choose = [this](const engine::HttpRequest& request) { return carry(request); }});
}

// --- Going wrong ---

const char* Line::spoil() {
    struct Trouble {
        const char* name;
        Fault fault;
        bool mistypes = false;
    };
    auto [name, fault, mistypes] = m_dice.oneOf<Trouble>({
        {"slow", Fault::slow(8)},
        {"down", Fault::down()},
        {"silent", Fault::silent()},
        {"losing its replies", Fault::replyLost()},
        {"answering 500", Fault::answers("", 500)},
        {"answering garbage", Fault::answers("<html>\x01\xff")},
        {"answering an array", Fault::answers("[[], 1]")},
        {"answering wrong types",
         Fault::answers(R"({"status": "0", "state": [], "code": {}, "gold": "x", "award": 5, "list": 7})")},
        {"answering some wrong types", Fault::slow(0), true},
    });
    if (fault.body) fault.booked = m_dice.oneIn(2);
    m_phone.server().setFault(fault);
    m_mistypes = mistypes;
    m_spoilsReplies = mistypes || fault.body || fault.status != 200;
    return name;
}

void Line::mend() {
    m_phone.server().clearFaults();
    m_spoilsReplies = m_mistypes = false;
}

std::string Line::mistype(const std::string& body) {
    Json reply = Json::parse(standin::unpackReply(body));
    if (reply.isNull()) return body;
    mistype(reply);
    return reply.write();
}

void Line::mistype(Json& value) {
    const auto visit = [this](Json& inner) {
        if (!m_dice.oneIn(12)) return mistype(inner);
        const Json wrong = inner.isText() ? Json(7) : Json("seven");
        inner = m_dice.oneOf({wrong, wrong, Json::list({Json::list()}), Json::object()});
    };
    for (const auto& [key, inner] : value.members())
        visit(value[key]);
    if (value.size() == 0) return;
    for (Json& item : value.items())
        visit(item);
}

// --- Carrying ---

HttpClient::Script Line::carry(const engine::HttpRequest& request) {
    const Json goods = m_phone.account().read("goods"), booked = m_phone.account().read("changes");
    standin::Server& server = m_phone.server();
    standin::Reply reply = server.handle(pathOf(request.url), request.body);
    if (m_mistypes) reply.body = mistype(reply.body);

    const Kind kind = server.heard().back().kind;
    const bool login = kind == Kind::Login || kind == Kind::SocialLogin;
    if (m_spoilsReplies) {
        excuseChangesSince(goods);
        m_allExcused |= login && m_mistypes;
    } else if (login) {
        m_excused.clear();
        m_allExcused = false;
    }
    if (kind == Kind::UploadGoods) excuseRepeatedUploads(booked);

    if (reply.status != standin::Reply::kNoConnection) ++m_underWay;
    return {.status = reply.status,
            .delayFrames = static_cast<int>(std::lround(reply.delay * kFramesPerSecond)),
            .answer = [this, body = reply.body](const engine::HttpRequest&) {
                --m_underWay;
                m_lastArrival = Clock::runTime();
                return body;
            }};
}

bool Line::isQuiet() const {
    return m_underWay == 0 && Clock::runTime() > m_lastArrival + 0.1;
}

// --- Goods ---

void Line::excuseChangesSince(const Json& goods) {
    for (const auto& [key, count] : m_phone.account().read("goods").members())
        if (count != goods[key]) m_excused.insert(key);
}

// The game has missed the answer to these. A login in between has not told it that its numbers hold them.
void Line::excuseRepeatedUploads(const Json& booked) {
    const Json changes = m_phone.server().heard().back().query.json("goodsChangeRecord");
    for (const auto& [id, change] : changes.members())
        if (booked.contains(Json(id).number64()))
            for (const auto& [key, amount] : standin::splitAward(change.text()))
                m_excused.insert(key);
}

std::string Line::goodsDifference() const {
    if (m_allExcused) return "";
    std::vector<std::string> differences;
    dk::split(m_phone.goodsDifference(), differences, "; ");
    std::string unexcused;
    for (const std::string& one : differences)
        if (!one.empty() && !m_excused.contains(one.substr(0, one.find(':')))) unexcused += one + "; ";
    return unexcused;
}
