#pragma once

#include "ui/awards/UiAwardCommon.h"

class UiClock;

// The looks of an award, each named for the screen that has it.
enum AwardPageEnum : int {
    AwardPage_GoldShop,
    AwardPage_ShopGift,
    AwardPage_PurchaseSuccess,
    AwardPage_AwardCommon,
    AwardPage_Preview,
    AwardPage_Floating, // 5
    AwardPage_CheckIn,
    AwardPage_TurnTable,
    AwardPage_Small,
    AwardPage_ChaseMain,
    AwardPage_ChaseFail, // 10
    AwardPage_EndlessTreasure,
    AwardPage_SorbelPass,
    AwardPage_PassPurchaseClaim,
    AwardPage_AwardClaim,
    AwardPage_FullScreen, // 15
    AwardPage_BoxAward,
    AwardPage_TreasureBox,
    AwardPage_NoobGift,
    AwardPage_Discount,
    AwardPage_Festival, // 20
    AwardPage_DeepLink,
    AwardPage_Cell,
};

// Makes the widget of one award in one of the looks; null for a look that there isn't. For a whole award
// string see AwardRows.h.
class UiAwardFactory {
public:
    static UiAwardCommon* create(AwardPageEnum page, AwardTypeEnum type, float count);
    static UiAwardCommon* create(AwardPageEnum page, std::string_view key, float count) {
        return create(page, UiAwardCommon::getTypeWithConfiguration(key), count);
    }
};

// The season pass's look. Its rows are used again, so it can turn into another award.
class UiAwardPageSorbelPass : public UiAwardCommon {
public:
    static UiAwardPageSorbelPass* create(AwardTypeEnum type, float count) {
        return static_cast<UiAwardPageSorbelPass*>(UiAwardFactory::create(AwardPage_SorbelPass, type, count));
    }
    void refresh(AwardTypeEnum type, float count) { init(type, count, m_iconScale); }
    void refresh(std::string_view key, float count) { refresh(getTypeWithConfiguration(key), count); }

private:
    void initData(AwardTypeEnum type, float count, float iconScale) override;
    void initLabel() override;
    void initOther() override;

    UiClock* m_clock = nullptr;
    ui::Ui<ui::Sprite> m_infinity;
};
