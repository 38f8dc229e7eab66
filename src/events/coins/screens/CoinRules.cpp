// The rules of the coins, in two popups: one to read, and one to agree to.

#include "core/PopupLayerEnum.h"
#include "events/coins/UserDataActivityMoment.h"
#include "events/coins/screens/CoinPopup.h"
#include "map/scene/MapPopups.h"
#include "ui/widgets/TextWell.h"

using namespace ui;

namespace {

constexpr int kRuleCount = 8;

// Rules that fit stand still at the top of their board.
void addRules(const Parent& panel, Size size, Vec2 place, int fontSize) {
    const auto board = textFrame(panel, size).at(place);
    const Size view{size.width - 40, size.height - 80};
    const auto list = board.add(make<engine::ScrollView>(view)).named("rules").at(30, 50);
    const TextStyle style{.font = Font_SYS_ArialBoldMT, .size = fontSize, .color = 0xFEE967FF};
    float height = 0;
    for (int rule = kRuleCount; rule > 0; --rule) {
        const auto line =
            list.field(filled("moment_notice_explain%d", rule), style, {view.width - 40, 0}, 0, Align::Start);
        height += line.anchor(0.5f, 0).at(view.width / 2, height)->contentSize().height + 10;
    }
    if (height < size.height - 100) {
        list.sized({view.width, height}).at(30, size.height - height - 50)->setTouchEnabled(false);
    }
    list->setInnerSize({view.width, height});
    list->setOffset(list->lowestOffset());
}

} // namespace

// Most stores want the player's consent before any coin feature shows.
class PopupLayerActMomentAgreement : public CoinPopup {
public:
    bool init() override {
        const auto panel = makeWideFrame("PopupLayerActMomentAgreement", "moment_notice_title", kSheet);
        addYesAndNo([this] { closeThen([this] { accept(); }); });
        plaque(panel, {920, 190}).at(530, 1375);
        panel.field("moment_notice_text", {.font = Font_TTF_FZCY, .size = 55}, {900, 300}).at(530, 1370);
        addRules(panel, {920, 960}, {530, 790}, 36);
        intoAnimate();
        UserDataActivityMoment::getInstance()->recordPostAgreementLayer();
        return true;
    }

private:
    void accept() {
        leaveParent(); // first, so that the coin screen lies over a popup that has waited for this one
        UserDataActivityMoment::getInstance()->recordOnsentAgreement();
        showOnMap(PopupLayerEnum_ActMoment);
    }
};
POPUP_MAKER(PopupLayerActMomentAgreement)

// The rules behind the coin screen's "i".
class PopupLayerActMomentSpecification : public CoinPopup {
public:
    bool init() override {
        addRules(makeWideFrame("PopupLayerActMomentSpecification", "moment_info_title"), {920, 1260},
                 {530, 800}, 48);
        intoAnimate();
        return true;
    }
};
POPUP_MAKER(PopupLayerActMomentSpecification)
