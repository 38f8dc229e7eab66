#include "events/collection/screens/CollectionPopup.h"

#include "ui/widgets/UiClock.h"

using namespace ui;

void CollectionPopup::addCountdown(const int& countdownId, Name labelName) {
    const auto plate = countdownPanel(m_panel).layout("cutdownPanel");
    const auto label = plate.label(plain(""), kCountdownText).scale(kCountdownScale).layout(labelName);
    countdown(label, {.left = timeLeftOf(countdownId)});
}

void CollectionPopup::closeWhenOver(const int& countdownId) {
    every(1, "closeWhenOver", [this, left = timeLeftOf(countdownId)](float) {
        if (left() < 1) layerClose();
    });
}

Ui<WbxButton> CollectionPopup::addGreenButton(const Text& title, Call click) {
    return m_panel.button("common_btn_green_1.png", std::move(click)).title(title, kButtonText, {242, 90});
}
