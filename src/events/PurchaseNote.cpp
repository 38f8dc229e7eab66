/*
 * Keeps two settings entries for each product, one with an event's note and one with the level
 * played. They are written when a purchase starts, and read and settled when its receipt is
 * handled.
 */
#include "events/PurchaseNote.h"

#include "base/settings.h"
#include "gamedata/PlayedLevel.h"
#include "storage/Transaction.h"

namespace {

std::string keyOf(const std::string& identifier) {
    return "PurchaseNote_" + identifier;
}

std::string levelKeyOf(const std::string& identifier) {
    return "PurchaseLevel_" + identifier;
}

std::string playedNow() {
    return "&play_stage_type=" + std::to_string(Play_StageType) +
           "&play_level=" + std::to_string(Play_LevelID);
}

} // namespace

void notePurchase(const std::string& identifier, const std::string& info) {
    engine::Settings::setText(keyOf(identifier), info);
}

std::string withPurchaseNote(const std::string& identifier, std::string extraData) {
    const std::string note = engine::Settings::getText(keyOf(identifier));
    if (note.empty()) return extraData;
    Transaction::settle(keyOf(identifier), {});
    // Looks for the key together with its "=": for "&box=3" that is "&box=", so a box already in
    // the data stays, whatever its value. A note without "=" leaves an empty search text, counts
    // as known and isn't added.
    const bool known = extraData.find(note.substr(0, note.find('=') + 1)) != std::string::npos;
    return known ? extraData : extraData + note;
}

void notePlayedLevel(const std::string& identifier) {
    engine::Settings::setText(levelKeyOf(identifier), playedNow());
}

std::string levelOfPurchase(const std::string& identifier) {
    const std::string noted = engine::Settings::getText(levelKeyOf(identifier), playedNow());
    Transaction::settle(levelKeyOf(identifier), {});
    return noted;
}
