/*
 * Builds the nodes of one side button from its table row and keeps them in step with the game. The
 * constructor makes only what the row asks for and leaves the button hidden; each refresh then
 * asks the row's functions what is due. The caller has to lay out the column when refresh returns
 * true.
 */
#include "map/overlay/SideButton.h"

#include "core/time/Time.h"
#include "map/scene/MapPopups.h"
#include "ui/nodes/RefreshLanguageUI.h"

using namespace ui;

namespace {

bool isDue(const SideButtonRow& row) {
    return row.due ? row.due() : row.clock.left && row.clock.left() > 0;
}

} // namespace

Ui<Node> overlay::addTip(Ui<Node> parent) {
    return parent.picture("gamemap_new_icon_exclamation.png").named("tipInfo").z(1);
}

SideButton::SideButton(const SideButtonRow& given, Ui<Node> parent, RefreshLanguageUI& givenLabels)
    : row(given)
    , labels(givenLabels) {
    // Its event may have ended since the last refresh.
    const Call tap = [&row = given] {
        // Captures the row and not `this`, because the SideButton sits in a vector that may move
        // it while growing.
        if (isDue(row)) row.tap ? row.tap() : showOnMap(row.popup);
    };
    button = row.image ? parent.button(row.image, tap) : parent.touchArea({}, tap);
    button.named(row.name).tagged(row.id).shown(false);

    if (row.title.key)
        addLabel(button, row.title.key, row.title.style)
            .at(row.title.at)
            .rotated(row.title.rotation)
            .named(row.title.name);
    // A place of (0, 0) means no label, so a row with `left` needs a place too: refresh writes to
    // this label.
    if (row.clock.at != Vec2{})
        clock = addLabel(button, plain(""), overlay::kClockStyle).at(row.clock.at).named("countdown");
    if (row.tip.at != Vec2{}) tip = overlay::addTip(button).atShare(row.tip.at.x, row.tip.at.y);
    if (row.dress) row.dress(*this);
}

bool SideButton::refresh() {
    // The node's own visibility is the memory. A button hidden from outside while still due
    // therefore counts as appeared at the next refresh.
    const bool due = isDue(row), changed = due != button->visible();
    appeared = due && changed;
    button.shown(due);
    if (due && row.clock.left) showTime(row.clock.left(), row.clock.daysFrom);
    if (row.tip.due) tip.shown(row.tip.due());
    if (row.update) row.update(*this);
    return changed;
}

float SideButton::slotHeight() const {
    constexpr float kUsualHeight = 180;
    if (row.slotMargin == SideButtonRow::kUsualSlot) return kUsualHeight;
    return button->contentSize().height + row.slotMargin;
}

void SideButton::showTime(int seconds, int daysFrom) const {
    const bool inDays = daysFrom > 0 && seconds >= daysFrom;
    clock->setString(Common::Time::NormalizeTimeString(seconds, inDays ? "D" : "H"));
    // showWord fits the same label to a width, so the time has to set its scale anew.
    clock.scale(row.clock.scale);
}

void SideButton::showWord(Name key) const {
    constexpr float kWidest = 160;
    clock->setString(translated(key));
    clock.fit(kWidest, row.clock.scale);
}

Ui<Label> SideButton::addLabel(Ui<Node> parent, const Text& text, const TextStyle& style) const {
    return parent.add(labels.createRefreshLabelWithInfo(text, style));
}
