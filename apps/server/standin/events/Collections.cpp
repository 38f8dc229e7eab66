/*
 * Runs three events: a jigsaw lit piece by piece, a collection with gifts at certain counts, and a
 * cup against rivals. Each keeps its progress on a page for the cycle and checks the cycle named
 * in a request before it writes there. The jigsaw's handlers all pass through answer(), which
 * makes the shared checks and saves the stars. The cup also looks back at earlier cycles, since
 * its award is due only some time after the end.
 */
#include <algorithm>

#include "standin/Rivals.h"
#include "standin/Server.h"
#include "standin/Sides.h"

namespace standin {

namespace {

constexpr int kRefused = 1;

// The jigsaw. The game finds a cycle's pictures by its number, so the numbers that it hears go round among
// the "pictures" that the pack has. It logs the goods of a gift itself: here the claim is only noted, and may
// be repeated when its reply was lost.
class Jigsaw : public Event {
public:
    explicit Jigsaw(Server& server)
        : Event(server, "jigsaw") {
        // Nothing is left to do here: answer() saves the stars whenever the status is 0.
        answer(Kind::JigsawUpload, [](Call&, Json&) { return status(0); });
        answer(Kind::JigsawLight, [this](Call& call, Json& page) { return light(call, page); });
        answer(Kind::JigsawGift, [this](Call& call, Json& page) { return claimGift(call, page); });
        answer(Kind::JigsawHead, [this](Call& call, Json& page) { return claimHead(call, page); });
    }

    void greet(Call& call, Json& reply) override {
        // The heads are stored outside the cycles, so a player keeps those of earlier jigsaws.
        reply["puzzle_avatar"] = call.account.read(kHeads).orList();
    }

private:
    static constexpr char kHeads[] = "jigsaw_heads";
    static constexpr int kSide = 4; // pieces in a line

    // With 12 pictures, cycle 12 shows picture 12 and cycle 13 picture 1 again. The max() prevents
    // a division by zero when the offer names no pictures.
    int picture() const { return (cycle().number - 1) % std::max(1, offer()["pictures"].number()) + 1; }

    // Every request names the stars that are left.
    void answer(Kind kind, std::function<Json(Call&, Json& page)> handle) {
        on(kind, [this, handle](Call& call) {
            // The game sends the picture's number as its cycle, so it is compared with picture()
            // and not with the cycle's own number.
            if (!cycle().running || call.number("cycling") != picture() || call.number("star") < 0)
                return status(kRefused);
            Json& page = book(call.account);
            const Json reply = handle(call, page);
            // Saved only after success, so a refused request leaves the known stars as they were.
            if (reply["status"].number() == 0) page["star"] = call.number("star");
            return reply;
        });
    }

    void describe(Call& call, Json& entry) override {
        const Json& page = read(call.account, cycle().number);
        entry.merge({{"cycling", picture()},
                     {"star", page["star"].number()},
                     {"lighted_pieces", page["lit"].orList()},
                     {"claimed_awards", page["claimed"].orList()}});
    }

    // Keeps a list free of doubles. Repeated requests thus succeed without a trace, and
    // claimHead() can rely on the size of the list.
    static void note(Json& list, const Json& item) {
        if (!list.contains(item)) list.push(item);
    }

    // Gifts 1 to 4 stand under the columns, 5 to 8 beside the rows from the bottom up.
    static bool isLineLit(const Json& page, int gift) {
        for (int step = 0; step < kSide; ++step) {
            // Pieces are numbered from 1, row by row from the top. Gift 2 needs 2, 6, 10 and 14;
            // gift 5 needs the bottom row, 13 to 16; gift 8 needs the top row, 1 to 4.
            const int piece = gift <= kSide ? gift + step * kSide : (2 * kSide - gift) * kSide + step + 1;
            if (!page["lit"].contains(piece)) return false;
        }
        return true;
    }

    Json light(Call& call, Json& page) const {
        const int id = call.number("piece_id");
        if (offer()["entry"]["config_pieces"].find("id", id).isNull()) return status(kRefused);
        note(page["lit"], id);
        return {{"status", 0}, {"piece_id", id}, {"star", call.number("star")}};
    }

    Json claimGift(Call& call, Json& page) const {
        const int id = call.number("award_id");
        // The lookup in the offer comes first, as isLineLit() makes sense only for gifts that
        // exist.
        if (offer()["entry"]["config_awards"].find("id", id).isNull() || !isLineLit(page, id))
            return status(kRefused);
        note(page["claimed"], id);
        return {{"status", 0}, {"award_id", id}};
    }

    Json claimHead(Call& call, Json& page) const {
        // The head is for the whole picture, so as many gifts must be claimed as the offer has.
        // Since note() keeps doubles out, the sizes can be compared.
        if (page["claimed"].size() < offer()["entry"]["config_awards"].size()) return status(kRefused);
        const std::string head = "head_iconex_" + std::to_string(picture()) + ".png";
        note(call.account.change(kHeads), head);
        return {{"status", 0}, {"avatar_id", head}};
    }
};

// The collection of line pieces.
class Pieces : public Event {
public:
    explicit Pieces(Server& server)
        : Event(server, "pieces") {
        on(Kind::PiecesUpload, &Pieces::upload);
        on(Kind::PiecesClaim, &Pieces::claimGift);
    }

private:
    void describe(Call& call, Json& entry) override {
        const Json& page = read(call.account, cycle().number);
        entry.merge({{"collect_count", page["count"].number()}, {"had_claim", page["claimed"].orList()}});
    }

    Json upload(Call& call) {
        if (!current(call)) return status(kRefused);
        Json& count = book(call.account)["count"];
        count = std::max(count.number(), call.number("collectCount"));
        return status(0);
    }

    Json claimGift(Call& call) {
        if (!current(call)) return status(kRefused);
        // The claim carries the count too, so a gift can be had even if the last upload got lost.
        upload(call);
        Json& page = book(call.account);
        const Json& gifts = offer()["entry"]["award_info"];
        for (int index = 0; index < gifts.size(); ++index) {
            const int target = gifts.at(index)["count"].number();
            const std::string award = gifts.at(index)["award"].text();
            // claim() stands last because it changes the account; the target must match and be
            // reached before that. Claims are noted by the gift's position, so two gifts with the
            // same target stay apart, and the order in the offer must not change during a cycle.
            if (target == call.number("claimTarget") && target <= page["count"].number() &&
                claim(call.account, page["claimed"], index, award))
                return {{"status", 0}, {"award", award}};
        }
        return status(kRefused);
    }
};

// The cup, against made-up rivals. A cycle that is over is listed only to those who have a result in it.
class Cup : public Event {
public:
    explicit Cup(Server& server)
        : Event(server, "cup") {
        on(Kind::CupUpload, &Cup::upload);
        on(Kind::CupRank, &Cup::rank);
        on(Kind::CupAward, &Cup::claimAward);
        on(Kind::CupAwardWithRank, &Cup::claimAward);
    }

private:
    // Sent as numbers from 0 to 4, so the order must stay; kNotSettledYet continues with 5.
    enum Status { Good, OtherCycle, TooLate, ScoreRefused, PlayerRefused };
    static constexpr int kNotSettledYet = 5; // a claim that may be repeated

    int setting(const char* key) const { return offer()["entry"][key].number(); }
    int score(const Call& call, int number) const { return read(call.account, number)["score"].number(); }
    // An award is due while there is a score and nothing has been noted as claimed.
    bool owes(const Call& call, int number) const {
        return score(call, number) > 0 && read(call.account, number)["claimed"].size() == 0;
    }
    int secondsToResult(const Call& call, int number) const {
        // cycle() knows the end of the present cycle only. For an earlier one the end comes from
        // the player's page, where upload() has put it.
        const int64_t end =
            number == cycle().number ? cycle().end : read(call.account, number)["end"].number64();
        // Results come some time after the end: with the end at 1000, a wait of 60 and the clock
        // at 1030, 30 seconds remain. Later the number turns negative.
        return Json(end + setting("time_for_resulting") - call.now).number();
    }

    Ranking ranking(const Call& call, int number) const {
        const Cycle run = number == cycle().number ? cycle() : Cycle{.number = number}; // else: long over
        return contest(name(), run, offer()["rivals"].number(), offer()["best_score"].number(), call.account,
                       score(call, number));
    }

    Json withRanking(Json reply, const Call& call, int number) const {
        const Ranking ranked = ranking(call, number);
        for (const Rival& row : ranked.rows)
            reply["rank_info"].push(Json::list({row.score, row.name, row.head, row.vip ? 1 : 0}));
        reply["self_rank"] = ranked.rank;
        return reply;
    }

    bool listed(Call& call) override { return cycle().running || owes(call, cycle().number); }

    void describe(Call& call, Json& entry) override {
        const int number = cycle().number;
        entry["score"] = score(call, number);
        // Rank 0 stands for a player without a score, for whom no ranking is made.
        entry["self_rank"] = score(call, number) > 0 ? ranking(call, number).rank : 0;
        // Only the cycle just before is offered here, and only until its award is claimed.
        if (owes(call, number - 1))
            entry["pre_user_data"] = {{"cycling", number - 1},
                                      {"resulting_left_time", std::max(0, secondsToResult(call, number - 1))},
                                      {"self_rank", ranking(call, number - 1).rank}};
    }

    Json upload(Call& call) {
        const Cycle now = cycle();
        const int known = score(call, now.number);
        if (call.number("client_cycling") != now.number) return status(OtherCycle);
        // Close to the end newcomers are turned away, while a player who already has a score may
        // still improve it.
        if (known == 0 && now.left <= setting("limit_time_before_end")) return status(PlayerRefused);
        if (!now.running) return {{"status", int(TooLate)}, {"score", known}};
        // An equal score passes, so an upload that is repeated after a lost reply gets its rank
        // again.
        if (call.number("score") < known) return {{"status", int(ScoreRefused)}, {"score", known}};
        // The end is stored with the score because secondsToResult() needs it once the next cycle
        // has begun.
        book(call.account).merge({{"score", call.number("score")}, {"end", now.end}});
        return {{"status", 0}, {"self_rank", ranking(call, now.number).rank}};
    }

    Json rank(Call& call) {
        const int number = call.number("client_cycling");
        // Only a better score is uploaded. Whatever the upload answers, the ranking below uses the
        // score that stands.
        if (current(call, "client_cycling") && call.number("score") > score(call, number)) upload(call);
        // An earlier cycle can be looked at while its award is due. After the claim it is refused,
        // so the claim with rank has to bring the table in its own reply.
        if (number != cycle().number && !owes(call, number)) return status(OtherCycle);
        return withRanking(status(0), call, number);
    }

    Json claimAward(Call& call) {
        constexpr int kClocksDiffer = 5; // seconds
        const int number = call.number("client_cycling");
        if (!owes(call, number)) return status(kRefused);
        if (secondsToResult(call, number) > kClocksDiffer) return status(kNotSettledYet);
        // Ranks begin at 1 and the list of awards at 0, so rank 1 takes the first entry.
        const int place = ranking(call, number).rank - 1;
        const std::string award = offer()["entry"]["rank_awards"].at(place)["awards"].text();
        // The result need not be checked, as owes() has just found the list empty. The entry made
        // here is what ends the debt.
        claim(call.account, book(call.account, number)["claimed"], "rank", award);
        const Json reply = {{"status", 0}, {"award_content", award}};
        return call.kind == Kind::CupAwardWithRank ? withRanking(reply, call, number) : reply;
    }
};

} // namespace

void addCollections(Server& server) {
    server.add<Jigsaw>();
    server.add<Pieces>();
    server.add<Cup>();
}

} // namespace standin
