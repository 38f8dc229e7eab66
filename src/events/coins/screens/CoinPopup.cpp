/*
 * Builds the pieces that the coin popups share. makeWideFrame comes before addYesAndNo, which
 * hangs its buttons on the panel.
 */
#include "events/coins/screens/CoinPopup.h"

#include "storage/DataSave.h"
#include "ui/nodes/SwallowTouchLayer.h"
#include "ui/widgets/LayerGoldInfo.h"

using namespace ui;

Ui<Node> CoinPopup::makeWideFrame(Name name, const Text& title, Name sheet) {
    constexpr int kOverListsZ = 101;
    makeFrame({.name = name,
               .sheet = sheet,
               .panel = "single/ice_cream_bg.png",
               .panelName = "bgpanel",
               .title = title,
               .titleAt{535, 1655}});
    // Lies above the covers that guardList adds, as long as those use a lower z, so it can still
    // be touched.
    m_closeButton = makeCloseButton().at(975, 1625).z(kOverListsZ);
    return m_panel;
}

// The yes button runs just the given call, which has to close the popup itself if it should.
void CoinPopup::addYesAndNo(Call yes) {
    m_panel.button("common_btn_green_7.png", std::move(yes))
        .title("moment_Button_yes", kButtonText, {210, 80})
        .named("yesBtn")
        .at(760, 200);
    m_panel.button("common_btn_red_4.png", [this] { layerClose(); })
        .title("moment_Button_no", kButtonText, {210, 80})
        .named("noBtn")
        .at(300, 200);
}

void CoinPopup::addCoinBar(Name name, float belowTop) {
    const auto bar = self().add(LayerSorbelCoinInfo::create(VisibleRect::top().y - belowTop)).named(name);
    movesWithPanel([bar] { bar->intoAnimate(); }, [bar] { bar->outAnimate(); });
}

Ui<NineSlice> CoinPopup::plaque(const Parent& parent, Size size) {
    return parent.slice("common_res_bg_15.png", {60, 60, 10, 9}, size);
}

Ui<Node> CoinPopup::goodsPicture(const Parent& parent, const std::string& icon) {
    // An empty group stands in for the picture, so the caller can place the result either way.
    if (icon.empty()) return parent.group();
    return parent.picture(icon);
}

// Added to the list's parent so that it doesn't scroll along. The box is read once, so size and
// place the list first.
Ui<Node> CoinPopup::guardList(engine::ScrollView* list, int z) {
    const Rect area = list->box();
    return Ui{list->parent()}.add(SwallowTouchLayer::create(area.size), z).anchor(0, 0).at(area.origin);
}

int CoinPopup::coins() {
    return CDataSave::getInstance()->getPlayerSorbelCoin();
}
