/*
 * Keeps granted goods out of the displayed counts until their owner node reveals them or leaves.
 * Each hidden award is an attachment that also stands in a shared list, and shownCount subtracts
 * the sum over that list from the saved stock. Hiding an award and letting it go both post the
 * balance messages for gold and coins.
 */
#include "ui/awards/HiddenAwards.h"

#include <algorithm>

#include "core/Constants.h"
#include "core/messages/MessageCenter.h"
#include "gamedata/SorbelMatchCommon.h"
#include "storage/DataSave.h"

namespace ui {

namespace {

class HiddenAward final : public engine::Attachment {
public:
    static inline std::vector<HiddenAward*> all;

    ~HiddenAward() override { std::erase(all, this); }

    bool init(const std::string& award) {
        SorbelMatchCommon::parseConfigData(award, m_goods, "+", "=");
        all.push_back(this);
        return true;
    }

    int countOf(const std::string& wanted) const {
        int sum = 0;
        // Repeats add up: "Gold=100+Gold=50" hides 150.
        for (const auto& [key, count] : m_goods)
            if (key == wanted) sum += count;
        return sum;
    }

    void nodeLeft() override {
        // Erased before telling, so listeners that ask for shownCount no longer find it
        // subtracted; the check keeps a second call silent.
        if (std::erase(all, this) != 0) tellBalances();
    }

    void tellBalances() const {
        if (countOf("Gold") != 0) dk::MessageCenter::getInstance()->postMessage(Msg_UpdateGoldNum);
        if (countOf("SorbelCoin") != 0)
            dk::MessageCenter::getInstance()->postMessage(Msg_UpdateSorbelCoinNum);
    }

private:
    std::vector<std::pair<std::string, int>> m_goods;
};

} // namespace

void hideAward(engine::Node* owner, const std::string& award) {
    auto* hidden = engine::make<HiddenAward>(award);
    owner->attach(hidden);
    hidden->tellBalances(); // the grant has just told them with the award
}

void revealAwards(engine::Node* owner) {
    // Walks a copy, because detaching changes the owner's own list.
    for (const auto& attachment : std::vector(owner->attachments()))
        if (dynamic_cast<HiddenAward*>(attachment.get())) owner->detach(attachment.get());
}

int hiddenCount(const std::string& key) {
    int sum = 0;
    for (const HiddenAward* hidden : HiddenAward::all)
        sum += hidden->countOf(key);
    return sum;
}

int shownCount(const std::string& key) {
    // Not below zero: 3 in stock with 5 hidden shows 0.
    return std::max(CDataSave::getInstance()->getFixedIdGoodsCount(key) - hiddenCount(key), 0);
}

} // namespace ui
