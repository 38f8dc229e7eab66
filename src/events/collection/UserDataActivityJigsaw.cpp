/*
 * Runs a puzzle event in which stars pay for pieces, gifts can be claimed and an avatar can be
 * fetched as well. parseActivityData rebuilds the shared record from the server's entry, then
 * settles requests that were left unanswered and merges the saved star count. Each request method
 * has a handler for its reply, which changes the record and announces the result. Notes in the
 * settings bridge the gap between the two for pieces and gifts, so a lost reply is made good when
 * the next list is read.
 */
#include "events/collection/UserDataActivityJigsaw.h"

#include <algorithm>
#include <cstdlib>
#include <ranges>

#include "base/files.h"
#include "base/log.h"
#include "base/settings.h"
#include "core/Constants.h"
#include "core/Screens.h"
#include "core/messages/MessageCenter.h"
#include "events/EventJson.h"
#include "events/EventRequest.h"
#include "events/EventRow.h"
#include "events/EventTime.h"
#include "net/GoodsDoubt.h"
#include "net/ServerReply.h"
#include "platform/analytics/AnalyticsBridges.h"
#include "storage/AwardKinds.h"
#include "storage/AwardSources.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"
#include "storage/Transaction.h"

StrDataJigsaw DataJigsaw;

namespace {

namespace json = engine::json;

constexpr EventRow kRow("activity_jigsaw");
constexpr OnceMark kAnnouncement(UserDataActivityJigsaw_Key_PostLayer);

StrDataJigsaw& jigsaw = DataJigsaw;

bool has(const rapidjson::Value& object, const char* key) {
    return !json::member(object, key).IsNull();
}

// The piece or gift that an id names, which the server writes as a number or as text; null when none.
template <class Info>
Info* find(std::map<int, Info>& byId, const rapidjson::Value& id) {
    // A null id is turned away before the conversion, which might otherwise make a number of it
    // that names a real entry.
    const auto found = id.IsNull() ? byId.end() : byId.find(json::toInt(id));
    return found == byId.end() ? nullptr : &found->second;
}

void readPieces(const rapidjson::Value& entry) {
    // A price below zero is raised to 0, since lighting such a piece would otherwise add stars and
    // lower the sum of what is still needed.
    for (const rapidjson::Value& piece : elementsOf(entry, "config_pieces"))
        if (has(piece, "id") && has(piece, "star"))
            jigsaw.pieces[json::getInt(piece, "id")] = {.star = std::max(0, json::getInt(piece, "star"))};
    // The configured pieces must be in the map by now: an id that isn't found there is dropped,
    // and its piece would stay dark.
    for (const rapidjson::Value& id : elementsOf(entry, "lighted_pieces"))
        if (auto* piece = find(jigsaw.pieces, id)) piece->lighted = true;
}

void readGifts(const rapidjson::Value& entry) {
    for (const rapidjson::Value& element : elementsOf(entry, "config_awards")) {
        StrDataJigsaw::GiftInfo gift;
        // An incomplete gift can be skipped without harm to those behind it, because gifts are
        // found by id and not by their place.
        if (!has(element, "id") || !has(element, "is_big") || !readField(element, "awards", gift.awards))
            continue;
        readField(element, "is_big", gift.isBig);
        jigsaw.gifts[json::getInt(element, "id")] = gift;
    }
    for (const rapidjson::Value& id : elementsOf(entry, "claimed_awards"))
        if (auto* gift = find(jigsaw.gifts, id)) gift->claimed = true;
}

// The game may have ended between the last gift and the head: that is still to be claimed then.
bool isFinished() {
    // Without gifts the event counts as finished at once; the check below would still ask for the
    // head.
    if (jigsaw.gifts.empty()) return true;
    return std::ranges::all_of(jigsaw.gifts | std::views::values, &StrDataJigsaw::GiftInfo::claimed) &&
           std::ranges::count(CDataSave::getInstance()->getPlayerInfo().puzzleAvatars, jigsaw.head()) > 0;
}

// What was asked for and not answered yet. The server only notes that a gift was claimed or a piece lit, and
// learns of the goods and the stars from the game: it would forget either unless it notes them too.
std::string noteOf(const char* request, int id) {
    // The player and the cycle are part of the key, so a note is not mistaken for one of another
    // account or of a later puzzle with the same ids.
    return std::string("UserDataActivityJigsaw_") + request + "_" + CDataSave::getInstance()->getPlayerID() +
           "_" + std::to_string(jigsaw.cycling) + "_" + std::to_string(id);
}
std::string noteOfGift(int id) {
    return noteOf("Asked", id);
}
std::string noteOfPiece(int id) {
    return noteOf("Lit", id);
}

bool grant(int giftId) {
    // at() throws for an unknown id, so callers pass ids that they have just found in the map.
    StrDataJigsaw::GiftInfo& gift = jigsaw.gifts.at(giftId);
    // The award is handed over as a copy, because a refused claim restores the record and with it
    // the string that gift refers to. For the same reason gift must not be used after this call.
    const bool granted = CDataSave::getInstance()->claimOnce(std::string(gift.awards), true, AwardFrom_Jigsaw,
                                                             jigsaw, [&gift, giftId] {
                                                                 gift.claimed = true;
                                                                 // The note is settled within the claim, together
                                                                 // with the flag, so that it doesn't vanish while the
                                                                 // goods are refused.
                                                                 Transaction::settle(noteOfGift(giftId), {});
                                                             });
    if (granted) DKGameAnalytics::addDesignEventWithEventId("Count_Jigsaw_Gift_" + std::to_string(giftId), 1);
    return granted;
}

void grantWhatWasAskedFor() {
    for (const auto& [id, gift] : std::map(jigsaw.gifts)) { // a copy: a refused grant restores the record
        if (!engine::Settings::has(noteOfGift(id))) continue;
        // A note together with a claimed gift means that the server agreed but its reply was lost,
        // so the goods are handed out now.
        if (gift.claimed)
            grant(id);
        else
            engine::Settings::remove(noteOfGift(id)); // the server never heard of it
    }
}

// The price of the pieces that the server has lit without the game hearing of it.
int settleUnansweredPieces() {
    int price = 0;
    for (const auto& [id, piece] : jigsaw.pieces) {
        if (!engine::Settings::has(noteOfPiece(id))) continue;
        // A noted piece that is still dark was never paid for, so it costs nothing, but its note
        // goes too. With noted pieces of 5 and 3 stars lit and one of 4 dark, the price is 8.
        if (piece.lighted) price += piece.star;
        Transaction::settle(noteOfPiece(id), {});
    }
    return price;
}

void storeRow() {
    kRow.write({{"cycling", jigsaw.cycling}, {"star", jigsaw.star}});
}

void uploadStars() {
    uploadEventData(RequestNet_Jigsaw_UpdateStar, [] {
        return EventParameters{
            {"request_type", "star_update"}, {"cycling", jigsaw.cycling}, {"star", jigsaw.star}};
    });
}

void announceId(const char* name, int id) {
    // The message lives in this call, so a listener that needs the id later has to copy it.
    auto message = dk::MessageBase::owning(name, id);
    dk::MessageCenter::getInstance()->postMessage(name, &message);
}

} // namespace

void UserDataActivityJigsaw::parseActivityData(const rapidjson::Value& entry) {
    // These three are kept because reset clears the record, and they are needed at the end if the
    // entry turns out to be for the same cycle.
    const int cycle = jigsaw.cycling, shown = jigsaw.shownStar, pending = jigsaw.pendingStar;
    jigsaw.reset();
    jigsaw.valid = 1;
    int deadline = 0;
    readField(entry, "deadline", deadline);
    if (deadline < 1) return;
    readField(entry, "cycling", jigsaw.cycling);
    if (!checkEnable()) {
        engine::logLine("The pictures of jigsaw %d are missing", jigsaw.cycling);
        return jigsaw.reset(); // the next list tries again
    }

    startEventCountdown(jigsaw.countdownId, deadline);
    readField(entry, "limit_level", jigsaw.limitLevel);
    readField(entry, "star", jigsaw.star);
    jigsaw.shownStar = jigsaw.star = std::max(0, jigsaw.star);
    // Pieces and gifts have to be read before the steps below, which compare the notes with the
    // lighted and claimed flags.
    readPieces(entry);
    readGifts(entry);
    grantWhatWasAskedFor();
    jigsaw.finished = isFinished();
    loadPlayerActivityData();
    if (jigsaw.cycling != cycle) return;
    // If 10 stars had been shown and the count is now 25, the map goes on from 10. The smaller
    // value is taken so that no more are shown than the player has.
    jigsaw.shownStar = std::min(shown, jigsaw.star); // the entry can come anew before they have been shown
    jigsaw.pendingStar = pending;
}

bool UserDataActivityJigsaw::checkEnable() const {
    // The puzzle can run just when its three pictures and the frame of its head are there.
    for (const char* part : {"help", "content", "post_content"})
        if (!engine::Files::exists(jigsaw.picture(part))) return false;
    return screens().hasFrame(jigsaw.head());
}

void UserDataActivityJigsaw::loadPlayerActivityData() {
    const auto row = kRow.read({"cycling", "star"});
    if (row.failed) return jigsaw.reset();
    // The notes are settled in the same transaction that writes the new star count. If they went
    // alone, the price of their pieces would be forgotten and the old count would come back at the
    // next load.
    Transaction whole(CDataSave::getInstance()->getSqliteDataSave());
    const int paid = settleUnansweredPieces();
    // The row can be ahead of the server by stars whose upload failed, and behind it by pieces
    // whose reply was lost. With 12 on the server, 20 in the row and an unanswered piece of 5, the
    // result is max(12, 20 - 5) = 15. A row of another cycle is ignored.
    if (row.isOfCycle(jigsaw.cycling))
        jigsaw.shownStar = jigsaw.star = std::max(jigsaw.star, row.num(1) - paid);
    storeRow();
    whole.commit();
    // Without an earlier row the count is the one the server has just sent, so there is nothing to
    // tell it.
    if (row.found) uploadStars(); // a full disk keeps nothing from the server
}

bool UserDataActivityJigsaw::checkShowIcon() const {
    return CDataSave::getInstance()->getCurrentMaxUnlockLevel() >= jigsaw.limitLevel &&
           secondsLeft(jigsaw.countdownId) > 0;
}

bool UserDataActivityJigsaw::checkTipInfo() const {
    // The hint is due as soon as one dark piece can be paid for; a price equal to the stars held
    // is enough.
    return checkShowIcon() && std::ranges::any_of(jigsaw.pieces | std::views::values, [](const auto& piece) {
               return !piece.lighted && piece.star <= jigsaw.star;
           });
}

bool UserDataActivityJigsaw::checkPostLayer() const {
    return checkShowIcon() && kAnnouncement.isDue(jigsaw.cycling);
}

void UserDataActivityJigsaw::recordShowPostLayer() {
    kAnnouncement.record(jigsaw.cycling);
}

// The player never holds more than the dark pieces cost; the map shows all that were won.
void UserDataActivityJigsaw::addStar(int count) {
    // Stars don't count until the announcement has been recorded for this cycle through
    // recordShowPostLayer.
    if (kAnnouncement.isDue(jigsaw.cycling)) return;
    // The sum is a double so that many prices can't overflow an int.
    double needed = 0;
    for (const auto& [id, piece] : jigsaw.pieces)
        if (!piece.lighted) needed += piece.star;
    if (jigsaw.star >= needed) return;

    Transaction::restoreIfUndone(jigsaw);
    // The full win is added here while the balance below is capped. With dark pieces of 5 and 8,
    // 10 stars held and 6 won, pendingStar grows by 6 but star stops at 13.
    jigsaw.pendingStar += count;
    jigsaw.star = wholeAmount(std::min(needed, double(jigsaw.star) + count));
    storeRow();
    uploadStars();
}

bool UserDataActivityJigsaw::unlockPiece(int pieceId) {
    const auto piece = jigsaw.pieces.find(pieceId);
    // The server is sent the stars that will be left after the price. The record itself stays
    // unchanged until the reply, so a refused request needs no undoing.
    const bool sent =
        piece != jigsaw.pieces.end() &&
        sendEventRequest(RequestNet_Jigsaw_UnlockPiece, {{"request_type", "light"},
                                                         {"cycling", jigsaw.cycling},
                                                         {"piece_id", pieceId},
                                                         {"star", jigsaw.star - piece->second.star}});
    // The note stays until the reply is handled or the next list shows whether the piece was lit.
    if (sent) engine::Settings::setBool(noteOfPiece(pieceId), true);
    return sent;
}

bool UserDataActivityJigsaw::claimGift(int giftId) {
    const auto gift = jigsaw.gifts.find(giftId);
    const bool isNew =
        gift != jigsaw.gifts.end() && !gift->second.claimed && !engine::Settings::has(noteOfGift(giftId));
    // The note is written before the request goes out, so that the game can't end between the two
    // and leave a claim that nobody remembers.
    if (isNew) engine::Settings::setBool(noteOfGift(giftId), true);
    const bool sent = sendEventRequest(RequestNet_Jigsaw_ClaimGift, {{"request_type", "claim_award"},
                                                                     {"cycling", jigsaw.cycling},
                                                                     {"award_id", giftId},
                                                                     {"star", jigsaw.star}});
    // A note that was there before this call belongs to an earlier request which may have got
    // through, so it stays even if this one couldn't be sent.
    if (isNew && !sent) engine::Settings::remove(noteOfGift(giftId));
    return sent;
}

bool UserDataActivityJigsaw::getHead() {
    return sendEventRequest(RequestNet_Jigsaw_GetHead, {{"request_type", "claim_avatar"},
                                                        {"cycling", jigsaw.cycling},
                                                        {"avatar_id", jigsaw.head()},
                                                        {"star", jigsaw.star}});
}

void UserDataActivityJigsaw::requestNet_UnlockPiece(const RequestProperty* request,
                                                    const MessageHttp* message) {
    const ServerReply reply(message);
    // The id comes from the reply, and find accepts it as a number or as text.
    const rapidjson::Value& id = json::member(reply.root(), "piece_id");
    auto* piece = reply.saysOrOmits(0) ? find(jigsaw.pieces, id) : nullptr;
    if (!piece) {
        GoodsDoubt::getInstance()->readAnew(jigsaw); // a request before may have got through: the list tells
        return reply.post(Msg_Jigsaw_UnlockPiece, false);
    }

    // The server's count wins; if it sends none, the price is taken off here: 20 stars and a piece
    // of 8 leave 12.
    const int left = json::getInt(reply.root(), "star", jigsaw.star - piece->star);
    jigsaw.shownStar = jigsaw.star = std::max(0, left);
    piece->lighted = true;
    // The note and the row must change together. If the note went and the row still held 20
    // against 12 on the server, the next load would take max(12, 20 - 0) and give the 8 stars
    // back; with the note still there it would reach 12.
    Transaction whole(CDataSave::getInstance()->getSqliteDataSave());
    // The note is found by the id that was asked for, which the request carries in extraData1, so
    // it is settled whatever form the id has in the reply.
    Transaction::settle(noteOfPiece(std::atoi(request->extraData1.c_str())), {});
    storeRow();
    whole.commit();
    announceId(Msg_Jigsaw_UnlockPiece, json::toInt(id));
}

void UserDataActivityJigsaw::requestNet_ClaimGift(const RequestProperty*, const MessageHttp* message) {
    const ServerReply reply(message);
    const rapidjson::Value& id = json::member(reply.root(), "award_id");
    const auto* gift = reply.saysOrOmits(0) ? find(jigsaw.gifts, id) : nullptr;
    // A second reply for the same gift stops at the claimed flag. A refused grant ends up below as
    // well, and its note stays because it is settled only within the claim.
    if (gift && !gift->claimed && grant(json::toInt(id)))
        return announceId(Msg_Jigsaw_ClaimGift, json::toInt(id));
    GoodsDoubt::getInstance()->raise(); // a claim before may have got through: the list tells
    reply.post(Msg_Jigsaw_ClaimGift, false);
}

void UserDataActivityJigsaw::requestNet_GetHead(const RequestProperty*, const MessageHttp* message) {
    const ServerReply reply(message);
    std::string head;
    if (!reply.saysOrOmits(0) || !readField(reply.root(), "avatar_id", head))
        return reply.post(Msg_Jigsaw_GetHead, false);

    CDataSave& save = *CDataSave::getInstance();
    Transaction whole(save.getSqliteDataSave());
    save.addPuzzleAvatarData(head);
    Transaction::settle(UserDataActivityJigsaw_TipInfo, true);
    // The event counts as finished just when the head has been saved. If the commit fails, the
    // listeners hear false and the head can be asked for again.
    jigsaw.finished = whole.commit();
    reply.post(Msg_Jigsaw_GetHead, jigsaw.finished);
}
