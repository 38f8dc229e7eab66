#pragma once

// Several awards at once, in centred rows:
//     const Awards awards = awardsOf("Gold=100+Goods_5=2");
//     awardRows(panel, AwardPage_DeepLink, awards, {rowsOf(awards.size(), 4), {530, 800}, {236, 260}});

#include "ui/awards/UiAwardFactory.h"

namespace ui {

struct Award {
    AwardTypeEnum type;
    float count;
};
using Awards = std::vector<Award>;

Awards awardsOf(const std::string& award); // in the string's order, with its repeats
Awards goodsOf(const AwardGroup& group); // all but gold and coins: hours of energy, of boosters, then counts

using RowLengths = std::vector<size_t>;       // the top row first
RowLengths rowsOf(size_t count, size_t each); // full rows, and then the rest
RowLengths halved(size_t count, size_t from); // one row; from so many on two, the shorter one above

struct Rows {
    RowLengths lengths;
    Vec2 first; // the middle of the top row
    Vec2 step;  // to the next in a row, and down to the next row
};
std::vector<Vec2> placesIn(const Rows& rows);

std::vector<Node*> awardRows(const Parent& parent, AwardPageEnum page, const Awards& awards, const Rows& rows,
                             int z = 0);
std::vector<Node*> awardRow(const Parent& parent, AwardPageEnum page, const Awards& awards, Vec2 centre,
                            float step);

} // namespace ui

// The awards side by side about its position, each in a cell of its own.
class UIAwardHorizontal : public engine::Layer {
public:
    using Entries = std::vector<std::pair<std::string, std::string>>; // key and count

    static UIAwardHorizontal* create(const std::string& award);
    static UIAwardHorizontal* create(const Entries& entries);
    bool init(const ui::Awards& awards);

    void awardAnimate(Node* target, int zOrder, Vec2 destination); // they fly there within `target`, and go

private:
    using Layer::init;
    std::vector<Node*> m_awards;
};
