#pragma once

#include "ui/Kit.h"

enum AwardTypeEnum : int {
    AwardType_None,
    AwardType_Gold,
    AwardType_SorbelCoin,
    AwardType_Energy,
    AwardType_Color,      // "Goods_1"
    AwardType_BoomAndRow, // "Goods_3"
    AwardType_AddStep,    // "Goods_2"
    AwardType_Change,
    AwardType_Hammer,
    AwardType_Refresh,
    AwardType_Cross,
    AwardType_EnergyTime, // from here on the count is hours of free use
    AwardType_UnlimitColor,
    AwardType_UnlimitBoomAndRow,
    AwardType_UnlimitAddStep,
};

// An award string, sorted by what screens show apart.
struct AwardGroup {
    int gold = 0, sorbelCoins = 0;
    float energyTime = 0;                                      // hours
    std::vector<std::pair<AwardTypeEnum, int>> goods;          // each kind once, in the string's order
    std::vector<std::pair<AwardTypeEnum, float>> unlimitGoods; // likewise; hours
};

// One award as every screen shows it: its icon with the count, or with the hours on a ribbon. It has no
// size, and is made by UiAwardFactory. An unknown kind shows nothing.
class UiAwardCommon : public Node {
public:
    static UiAwardCommon* create(AwardTypeEnum type, float count, float iconScale) {
        return ui::make<UiAwardCommon>(type, count, iconScale);
    }
    bool init(AwardTypeEnum type, float count, float iconScale);

    static AwardTypeEnum getTypeWithConfiguration(std::string_view key);
    static AwardGroup makeGoodsGroup(const std::string& award);
    static std::string getInfiniteTime(float hours); // "1.5H", "30M"

    AwardTypeEnum getAwardTypeEnum() const { return m_type; }
    float getCount() const { return m_count; }
    void changeImage(ui::Name frameName);

    // "Normal" is the label of a count, "infinite" that of hours; each leaves the other alone.
    void setNormalAwardTextPos(Vec2 position, Vec2 anchor); // within the icon
    void setNormalAwardTextScale(float scale);
    void setNormalAwardTextColor(const ui::TextStyle& colours); // font and size stay
    void setInfiniteAwardTextColor(const ui::TextStyle& colours);
    void setCoinMultipleSign(bool multiplied); // "x100" for gold and coins

protected:
    static constexpr ui::TextStyle kCountColours =
        ui::TextStyle{.color = 0xFEFCC1FF}.edged(0x672C2AFF, 5, -10);

    // The steps of init, in their order.
    virtual void initData(AwardTypeEnum type, float count, float iconScale);
    void initIcon();
    virtual void initLabel();
    virtual void initOther();
    virtual std::string getFileWithType(AwardTypeEnum type) const;

    static std::string floatingFile(AwardTypeEnum type);
    bool infinite() const { return m_type >= AwardType_EnergyTime; }
    bool infiniteBooster() const { return m_type > AwardType_EnergyTime; }
    ui::Text countText() const;

    AwardTypeEnum m_type = AwardType_None;
    float m_count = 0, m_iconScale = 1;
    int m_fontSize = 0;
    ui::Ui<ui::Sprite> m_icon;
    ui::Ui<ui::Label> m_label;

private:
    using Node::init;
    bool isMoney() const { return m_type == AwardType_Gold || m_type == AwardType_SorbelCoin; }
    void recolour(const ui::TextStyle& colours);
};
