#include "Line.h"

#include "core/text/Text.h"

using rig::Fault;
using rig::Kind;
using standin::Json;

Line::Line(rig::Phone& phone, const Diary& diary, uint32_t seed)
    : m_phone(phone)
    , m_diary(diary)
    , m_dice(seed) {
    phone.carrier = [this](const std::string& path, const std::string& body) { return carry(path, body); };
}
// --- Going wrong ---

const char* Line::spoil() {
    mend();
    m_spoiled = true;
    if (m_dice.oneIn(2)) {
        m_misdirects = m_spoilsReplies = true;
        return "answering late, or not, as it comes";
    }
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
    m_spoiled = m_spoilsReplies = m_mistypes = m_misdirects = false;
}

bool Line::isSound() const {
    return !m_spoiled && !m_mistyped && m_diary.seconds > m_lastAnswerDue;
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

standin::Reply Line::carry(const std::string& path, const std::string& body) {
    const Json goods = m_phone.account().read("goods");
    standin::Server& server = m_phone.server();
    standin::Reply reply = server.handle(path, body);
    if (m_mistypes) reply.body = mistype(reply.body);
    if (m_misdirects) misdirect(reply);
    if (m_spoiled) m_lastAnswerDue = std::max(m_lastAnswerDue, m_diary.seconds + reply.delay);

    const Kind kind = server.heard().back().kind;
    const bool login = kind == Kind::Login || kind == Kind::SocialLogin;
    // What was left out of a list stays out of the game until its next start, which asks this first.
    const bool list = kind == Kind::FirstList || kind == Kind::SecondList;
    const bool emptied = list && m_spoilsReplies && !m_misdirects && reply.status == 200;
    m_mistyped = m_mistypes || emptied || (m_mistyped && kind != Kind::ForceUpdateCheck);
    if (m_spoilsReplies) {
        if (kind != Kind::UploadGoods) excuseChangesSince(goods); // of those the game knows
        m_allExcused |= login && m_mistypes;
    } else if (login) {
        m_excused.clear();
        m_allExcused = false;
    }
    return reply;
}

// So that a later one may be there first, and another level, account or list of events before both.
void Line::misdirect(standin::Reply& reply) {
    reply.delay = m_dice.oneOf({0, 0, 1, 3, 10, 25, 50});
    if (m_dice.oneIn(3)) reply.status = standin::Reply::kNoConnection;
}

// --- Goods ---

void Line::excuseChangesSince(const Json& goods) {
    for (const auto& [key, count] : m_phone.account().read("goods").members())
        if (count != goods[key]) m_excused.insert(key);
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
