#include "storage/GoldPayment.h"

#include <sstream>

#include "base/settings.h"
#include "storage/DataSave.h"

namespace {

std::string key() {
    return "UnansweredGoldPayment_" + CDataSave::getInstance()->getPlayerID();
}

} // namespace

std::optional<GoldPayment> GoldPayment::unanswered() {
    std::istringstream text(engine::Settings::getText(key()));
    GoldPayment payment;
    if (!(text >> payment.price >> payment.missing >> payment.purpose)) return {};
    return payment;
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
