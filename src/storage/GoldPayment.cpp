/*
 * Keeps a note per player of a gold payment still without an answer, and works out from the gold
 * counts whether it was charged. followCount adds each change of the count to the note; isCharged
 * then looks for receipts and unconfirmed changes that explain the total.
 */
#include "storage/GoldPayment.h"

#include <algorithm>
#include <set>
#include <sstream>
#include <vector>

#include "base/settings.h"
#include "core/text/Text.h"
#include "gamedata/DataGame.h"
#include "storage/DataSave.h"

namespace {

std::string key() {
    return "UnansweredGoldPayment_" + CDataSave::getInstance()->getPlayerID();
}

int goldOf(const std::string& award) {
    dk::AwardList pieces;
    dk::splitAward(award, pieces, true);
    const auto gold = std::ranges::find(pieces, "Gold", &dk::AwardList::value_type::first);
    return gold == pieces.end() ? 0 : gold->second;
}

} // namespace

std::optional<GoldPayment> GoldPayment::unanswered() {
    std::istringstream text(engine::Settings::getText(key()));
    GoldPayment payment;
    // An empty or incomplete note means no payment. The purpose is read up to the first blank, so
    // it must be a single word.
    if (!(text >> payment.price >> payment.missing >> payment.purpose)) return {};
    return payment;
}

bool GoldPayment::isCharged() const {
    CDataSave& save = *CDataSave::getInstance();
    std::set<int> sums = {0}; // of the receipts that the server may have booked
    for (const IapConfigData& product : CDataGame::getInstance()->getTotalIapData(false)) {
        if (!save.checkIapRecordData(product.identifier)) continue;
        const int gold = goldOf(product.goods + "+" + product.extra);
        // Walking a copy lets each receipt count once at most: receipts of 100 and 60 give 0, 60,
        // 100 and 160.
        for (const int sum : std::vector(sums.begin(), sums.end()))
            sums.insert(sum + gold);
    }
    int rest = missing;
    for (const std::string& change : save.getUnconfirmedGoodsChanges()) {
        // Gained gold makes `missing` negative: at -100 a receipt of 100 explains it and nothing
        // was charged, at -50 it doesn't.
        if (sums.contains(-rest)) return false;
        rest += goldOf(change);
    }
    return !sums.contains(-rest);
}

void GoldPayment::note() const {
    Transaction::settle(key(), std::to_string(price) + " " + std::to_string(missing) + " " + purpose);
}

void GoldPayment::forget() {
    Transaction::settle(key(), {});
}

void GoldPayment::followCount(int before, int after) {
    if (std::optional<GoldPayment> payment = unanswered(); payment && before != after) {
        payment->missing += before - after;
        payment->note();
    }
}
