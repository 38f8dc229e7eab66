/*
 * Turns award strings and groups into flat lists, and lists into widgets laid out in rows. Row
 * lengths are worked out first, then placesIn makes one position for each slot, and awardRows
 * pairs positions with awards by index. The horizontal layer goes its own way: it puts each widget
 * in a cell, and keeps the widgets until they fly off to another node.
 */
#include "ui/awards/AwardRows.h"

#include <cstdlib>

#include "gamedata/SorbelMatchCommon.h"

namespace ui {

namespace {

// A count without a leading number reads as 0, as atof has it.
Awards awardsIn(const UIAwardHorizontal::Entries& entries) {
    Awards awards;
    for (const auto& [key, count] : entries)
        awards.push_back({UiAwardCommon::getTypeWithConfiguration(key), float(std::atof(count.c_str()))});
    return awards;
}

} // namespace

Awards awardsOf(const std::string& award) {
    UIAwardHorizontal::Entries entries;
    SorbelMatchCommon::parseConfigData(award, entries, "+", "=");
    return awardsIn(entries);
}

Awards goodsOf(const AwardGroup& group) {
    Awards awards;
    if (group.energyTime > 0) awards.push_back({AwardType_EnergyTime, group.energyTime});
    for (const auto& [type, hours] : group.unlimitGoods)
        awards.push_back({type, hours});
    for (const auto& [type, count] : group.goods)
        awards.push_back({type, float(count)});
    return awards;
}

// With 7 awards and 3 to a row this gives 3, 3, 1; the row size must not be 0.
RowLengths rowsOf(size_t count, size_t each) {
    RowLengths lengths(count / each, each);
    if (count % each != 0) lengths.push_back(count % each);
    return lengths;
}

// With a threshold of 5, a count of 7 gives 3 and 4, while 4 stays one row.
RowLengths halved(size_t count, size_t from) {
    return count < from ? RowLengths{count} : RowLengths{count / 2, count - count / 2};
}

std::vector<Vec2> placesIn(const Rows& rows) {
    std::vector<Vec2> places;
    float y = rows.first.y;
    for (const size_t length : rows.lengths) {
        for (size_t i = 0; i < length; ++i)
            places.push_back({rowX(i, length, rows.step.x, rows.first.x), y});
        y -= rows.step.y;
    }
    return places;
}

std::vector<Node*> awardRows(const Parent& parent, AwardPageEnum page, const Awards& awards, const Rows& rows,
                             int z) {
    const std::vector<Vec2> places = placesIn(rows);
    std::vector<Node*> widgets;
    // Stops at the shorter list: awards beyond the last place get no widget, and spare places stay
    // empty.
    for (size_t i = 0; i < awards.size() && i < places.size(); ++i) {
        const auto widget = parent.add(UiAwardFactory::create(page, awards[i].type, awards[i].count), z);
        widgets.push_back(widget.named(filled("award%d", i)).at(places[i]));
    }
    return widgets;
}

std::vector<Node*> awardRow(const Parent& parent, AwardPageEnum page, const Awards& awards, Vec2 centre,
                            float step) {
    return awardRows(parent, page, awards, {{awards.size()}, centre, {step, 0}});
}

} // namespace ui

using namespace ui;

UIAwardHorizontal* UIAwardHorizontal::create(const std::string& award) {
    return make<UIAwardHorizontal>(awardsOf(award));
}

UIAwardHorizontal* UIAwardHorizontal::create(const Entries& entries) {
    return make<UIAwardHorizontal>(awardsIn(entries));
}

bool UIAwardHorizontal::init(const Awards& awards) {
    constexpr Size kCell{117, 159};
    setAnchor({0, 0}); // a scale keeps the row centred
    for (size_t i = 0; i < awards.size(); ++i) {
        const auto cell = Ui{this}.slice("common_res_bg_3.png", {29, 79, 59, 2}, kCell);
        cell.at(rowX(i, awards.size(), kCell.width, 0), 0);
        m_awards.push_back(
            cell.add(UiAwardFactory::create(AwardPage_Cell, awards[i].type, awards[i].count)).centred());
    }
    if (!awards.empty()) setContentSize({kCell.width * awards.size(), kCell.height});
    return true;
}

void UIAwardHorizontal::awardAnimate(Node* target, int zOrder, Vec2 destination) {
    // The list is emptied first, so a second call finds nothing to move and no pointer outlives
    // its removed widget.
    for (Node* award : std::exchange(m_awards, {})) {
        // Moved over before the flight starts, since the destination is a point within the target.
        SorbelMatchCommon::switchNodeParent(award, target);
        award->setZ(zOrder);
        play(award, {moveTo(0.4f, destination), removeSelf()});
    }
}
