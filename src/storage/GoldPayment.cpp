#include "storage/GoldPayment.h"

#include <algorithm>
#include <sstream>

#include "base/settings.h"
#include "core/text/Text.h"
#include "gamedata/DataGame.h"
#include "storage/DataSave.h"

namespace {

std::string key() {
    return "UnansweredGoldPayment_" + CDataSave::getInstance()->getPlayerID();
}

int goldOf(const IapConfigData& product) {
    dk::AwardList pieces;
    dk::splitAward(product.goods + "+" + product.extra, pieces, true);
    const auto gold = std::ranges::find(pieces, "Gold", &dk::AwardList::value_type::first);
    return gold == pieces.end() ? 0 : gold->second;
}

} // namespace

std::optional<GoldPayment> GoldPayment::unanswered() {
    std::istringstream text(engine::Settings::getText(key()));
    GoldPayment payment;
    if (!(text >> payment.price >> payment.missing >> payment.purpose)) return {};
    return payment;
}

bool GoldPayment::isCharged() const {
    int rest = missing;
    for (const IapConfigData& product : CDataGame::getInstance()->getTotalIapData(false))
        if (rest < 0 && CDataSave::getInstance()->checkIapRecordData(product.identifier))
            rest += goldOf(product);
    return rest != 0;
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
