/*
 * Reads award strings into kinds and amounts, and builds the widget that shows one award. One
 * table ties each kind to its key and pictures, and is searched by key or indexed by kind. The
 * widget is built in steps: the data first, then the icon, then the label and the ribbon as
 * children of the icon. Later changes check that these parts exist, since an unknown kind has
 * none.
 */
#include "ui/awards/UiAwardCommon.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "gamedata/SorbelMatchCommon.h"

using namespace ui;

namespace {

struct Kind {
    std::string_view key, icon, floatingIcon;
};
// Rows stand in the order of AwardTypeEnum, because a row's index is its enum value in both
// directions; a new kind needs its row at the same place.
constexpr Kind kKinds[] = {
    {}, // by AwardTypeEnum
    {"Gold", "common_jb.png", "common_floating_icon_gold_1.png"},
    {"SorbelCoin", "common_coin_sorbelcoin_3.png", "common_floating_icon_gold_1.png"},
    {"Energy", "common_coin_energy_1.png", "common_floating_icon_energy.png"},
    {"Goods_1", "common_coin_item_color.png", "common_floating_icon_color.png"},
    {"Goods_3", "common_coin_item_boomandrow.png", "common_floating_icon_boomandrow.png"},
    {"Goods_2", "common_coin_item_addstep_5.png", "common_floating_icon_addstep_5.png"},
    {"Goods_4", "common_coin_item_change.png", "common_floating_icon_change.png"},
    {"Goods_5", "common_coin_item_hammer.png", "common_floating_icon_hammer.png"},
    {"Goods_6", "common_coin_item_refresh.png", "common_floating_icon_refresh.png"},
    {"Goods_7", "common_coin_item_cross.png", "common_floating_icon_cross.png"},
    {"EnergyTime", "common_coin_unlimit_energy.png", "common_floating_icon_unlimit_energy.png"},
    {"Unlimit_Goods_1", "common_coin_item_color.png", "common_floating_icon_color.png"},
    {"Unlimit_Goods_3", "common_coin_item_boomandrow.png", "common_floating_icon_boomandrow.png"},
    {"Unlimit_Goods_2", "common_coin_item_addstep_5.png", "common_floating_icon_addstep_5.png"},
};

const Kind& kindOf(AwardTypeEnum type) {
    // The cast turns a negative value into a huge one, so a single comparison sends both ends to
    // the empty row.
    return kKinds[size_t(type) < std::size(kKinds) ? type : AwardType_None];
}

// Counts come from the server: no text may become a number that an int can't hold.
int whole(double count) {
    constexpr double kMost = 999'999'999;
    // NaN is the one value unequal to itself; it becomes 0, as clamp couldn't bound it.
    return count == count ? int(std::clamp(count, -kMost, kMost)) : 0;
}

// Adds an unseen kind at the end with 0, which keeps the order of first sight. The reference holds
// only until the list grows again.
template <class Number>
Number& entryOf(std::vector<std::pair<AwardTypeEnum, Number>>& list, AwardTypeEnum type) {
    for (auto& [kind, count] : list)
        if (kind == type) return count;
    return list.emplace_back(type, 0).second;
}

constexpr TextStyle kTimeColours = TextStyle{.color = 0xF3E8ABFF}.edged(0x1E580AFF, 5, -10);

} // namespace

// ---- reading

AwardTypeEnum UiAwardCommon::getTypeWithConfiguration(std::string_view key) {
    const Kind* found = std::ranges::find(kKinds, key, &Kind::key);
    return found == std::end(kKinds) ? AwardType_None : AwardTypeEnum(found - kKinds);
}

// Gold, coins and hours of energy take the last entry's value, while other kinds add up:
// "Goods_5=1+Goods_5=2" gives 3.
AwardGroup UiAwardCommon::makeGoodsGroup(const std::string& award) {
    std::vector<std::pair<std::string, std::string>> pairs;
    SorbelMatchCommon::parseConfigData(award, pairs, "+", "=");
    AwardGroup group;
    for (const auto& [key, text] : pairs) {
        // An empty count ends the reading, so entries behind it are dropped too.
        if (text.empty()) break;
        const AwardTypeEnum type = getTypeWithConfiguration(key);
        const double count = std::atof(text.c_str());
        if (type == AwardType_Gold) {
            group.gold = whole(count);
        } else if (type == AwardType_SorbelCoin) {
            group.sorbelCoins = whole(count);
        } else if (type == AwardType_EnergyTime) {
            group.energyTime = float(count);
        } else if (type > AwardType_EnergyTime) {
            entryOf(group.unlimitGoods, type) += float(count);
        } else if (type != AwardType_None) {
            int& sum = entryOf(group.goods, type);
            // Added as doubles and bounded again, so two counts at the limit can't overflow the
            // int.
            sum = whole(sum + count);
        }
    }
    return group;
}

std::string UiAwardCommon::getInfiniteTime(float hours) {
    // Minutes are cut, not rounded: 0.99 hours reads 59M. From 1 on, %g drops idle zeros, so 2
    // reads 2H and 1.5 reads 1.5H.
    if (hours < 1) return filled("%dM", whole(hours * 60));
    char text[32];
    std::snprintf(text, sizeof text, "%gH", hours);
    return text;
}

// ---- building

bool UiAwardCommon::init(AwardTypeEnum type, float count, float iconScale) {
    initData(type, count, iconScale);
    initIcon();
    if (!m_icon) return true;
    initLabel();
    initOther();
    return true;
}

void UiAwardCommon::initData(AwardTypeEnum type, float count, float iconScale) {
    m_type = type;
    m_count = count;
    m_iconScale = iconScale;
    m_fontSize = infinite() ? 70 : 86;
}

std::string UiAwardCommon::getFileWithType(AwardTypeEnum type) const {
    return std::string(kindOf(type).icon);
}

std::string UiAwardCommon::floatingFile(AwardTypeEnum type) {
    return std::string(kindOf(type).floatingIcon);
}

// Works on a second call as well: an icon that exists is hidden, or shown with the new picture,
// instead of being made twice.
void UiAwardCommon::initIcon() {
    const std::string file = getFileWithType(m_type);
    if (m_icon) m_icon.shown(!file.empty());
    if (file.empty()) return;
    if (m_icon) return changeImage(file);
    m_icon = Ui{this}.picture(file).scale(m_iconScale);
}

Text UiAwardCommon::countText() const {
    return infinite() ? plain(getInfiniteTime(m_count)) : plain(isMoney() ? "%d" : "x%d", whole(m_count));
}

void UiAwardCommon::initLabel() {
    const TextStyle& colours = infinite() ? kTimeColours : kCountColours;
    m_label = m_icon.label(countText(), colours.sized(m_fontSize)).at(150, 55).z(2);
}

// Hours stand on a ribbon; those of a booster share it with the sign of infinity.
void UiAwardCommon::initOther() {
    constexpr float kSignScale = 1 / 0.7f, kWidestTime = 140, kGap = 2;
    if (!infinite()) return;
    const auto ribbon = m_icon.picture("common_prop_choudai.png").at(150, 66).z(1);
    if (!infiniteBooster()) return;
    const auto sign = ribbon.picture("common_prop_wuxian1.png").scale(kSignScale).anchor(0, 0.5f);
    // Fitted before measuring, since its width goes into the margin. On a ribbon of 200 with a
    // sign of 60 and a label of 98, the margin is 20: the sign runs from 20 to 80, the label from
    // 82 to 180.
    m_label.fit(kWidestTime);
    const float width = ribbon->contentSize().width;
    const float margin = (width - (sign->box().size.width + m_label->box().size.width + kGap)) / 2;
    sign.at(margin, 44);
    m_label.anchor(1, 0.5f).at(width - margin, m_label->position().y);
}

// ---- changing

void UiAwardCommon::changeImage(Name frameName) {
    if (m_icon) setPicture(m_icon, frameName);
}

void UiAwardCommon::setNormalAwardTextPos(Vec2 position, Vec2 anchor) {
    if (m_label && !infinite()) m_label.anchor(anchor.x, anchor.y).at(position);
}

void UiAwardCommon::setNormalAwardTextScale(float scale) {
    if (m_label && !infinite()) m_label.scale(scale);
}

void UiAwardCommon::setNormalAwardTextColor(const TextStyle& colours) {
    if (!infinite()) recolour(colours);
}

void UiAwardCommon::setInfiniteAwardTextColor(const TextStyle& colours) {
    if (infinite()) recolour(colours);
}

// The text is read back from the label and stays; the font and m_fontSize are set again over
// whatever the passed style holds.
void UiAwardCommon::recolour(const TextStyle& colours) {
    if (m_label)
        UiUtils::updateLabel(m_label, plain(m_label->string()),
                             colours.in(Font_TTF_INSANIBU).sized(m_fontSize));
}

// Rebuilt from m_count, not from the shown text, so the sign can be switched back and forth.
void UiAwardCommon::setCoinMultipleSign(bool multiplied) {
    if (m_label && isMoney()) m_label->setString(filled(multiplied ? "x%d" : "%d", whole(m_count)));
}
