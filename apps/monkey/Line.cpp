#include "Line.h"

#include "tests/rig/mistype.h"

using rig::Fault;
using rig::Kind;

namespace {

// What can fail while all the rest goes on.
struct SidePath {
    const char* name;
    Kind kind;
};
constexpr SidePath kSidePaths[] = {
    {"the log of goods", Kind::UploadGoods},
    {"the first list", Kind::FirstList},
    {"the second list", Kind::SecondList},
    {"the levels' upload", Kind::UploadLevels},
    {"the energy's upload", Kind::UploadEnergy},
    {"the receipts", Kind::VerifyReceipt},
    {"the payments", Kind::SpendGold},
    {"the catalogue", Kind::Catalogue},
    {"the login", Kind::Login},
};

} // namespace

Line::Line(rig::Phone& phone, const Diary& diary, uint32_t seed)
    : m_phone(phone)
    , m_diary(diary)
    , m_dice(seed) {
    // The lambda keeps a bare pointer to this Line, which must therefore stay where it is for as
    // long as the phone may send.
    phone.carrier = [this](const std::string& path, const std::string& body) { return carry(path, body); };
}

// --- Going wrong ---

std::string Line::spoil() {
    mend();
    m_spoiled = true;
    if (m_dice.oneIn(3)) {
        m_misdirects = true;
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
        {"answering an error page", Fault::answers("<html>\x01\xff")},
        {"answering an array", Fault::answers("[[], 1]")},
        {"answering like a gateway", Fault::answers(R"({"message": "Try again later"})")},
        {"answering wrong types",
         Fault::answers(R"({"status": "0", "state": [], "code": {}, "gold": "x", "award": 5, "list": 7})")},
        {"answering some wrong types", Fault::slow(0), true},
    });
    if (fault.body) fault.booked = m_dice.oneIn(2);
    m_mistypes = mistypes;
    // Kind::Unknown stands for all kinds here, as it does in carry().
    const SidePath all{"everything", Kind::Unknown};
    const SidePath path = m_dice.oneIn(2) ? kSidePaths[m_dice.below(std::size(kSidePaths))] : all;
    m_spoiledKind = path.kind;
    m_phone.server().setFault(path.kind, fault);
    return std::string(name) + " for " + path.name;
}

void Line::mend() {
    m_phone.server().clearFaults();
    m_spoiled = m_mistypes = m_misdirects = false;
    m_spoiledKind = Kind::Unknown;
}

// mend() leaves m_lastAnswerDue alone: an answer given at second 100 with a delay of 50 keeps the
// line unsound through second 150, even if it was mended at 110.
bool Line::isSound() const {
    return !m_spoiled && m_diary.seconds > m_lastAnswerDue;
}

// --- Carrying ---

standin::Reply Line::carry(const std::string& path, const std::string& body) {
    standin::Server& server = m_phone.server();
    standin::Reply reply = server.handle(path, body);
    // Only handle() makes this request the last one heard, so the kind can't be asked for earlier.
    const Kind kind = server.heard().back().kind;
    if (m_mistypes && (m_spoiledKind == Kind::Unknown || m_spoiledKind == kind))
        reply.body = rig::mistype(reply.body, m_dice.seed());
    if (m_misdirects) misdirect(reply);
    if (m_spoiled) m_lastAnswerDue = std::max(m_lastAnswerDue, m_diary.seconds + reply.delay);
    return reply;
}

// So that a later one may be there first, and another level, account or list of events before both.
void Line::misdirect(standin::Reply& reply) {
    reply.delay = m_dice.oneOf({0, 0, 1, 3, 10, 25, 50});
    // The server has handled the request by now, so the game misses the answer to something that
    // was done.
    if (m_dice.oneIn(3)) reply.status = standin::Reply::kNoConnection;
}
