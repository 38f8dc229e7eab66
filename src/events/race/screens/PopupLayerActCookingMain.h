#pragma once

#include <array>

#include "events/race/screens/KitchenParts.h"
#include "ui/popup/PopupLayerBase.h"

namespace engine {
class ProgressSprite;
}

// The kitchen of the cooking event: the player chooses an order and makes it from the materials in stock, and
// its coins fill the bar of the level. It has no panel, so it comes and goes at once.
class PopupLayerActCookingMain : public PopupLayerBase {
public:
    bool init() override;
    void update(float dt) override;
    void handleBackPress() override {}

private:
    enum class Guide { None, First, Second }; // the one that the next refresh ends with

    static constexpr int kCards = 3;
    static constexpr float kButtonSeconds = 0.2f;
    static UserDataActivityCooking& cooking() { return *UserDataActivityCooking::getInstance(); }

    // --- PopupLayerActCookingMain.cpp: the room, the clock and the bar ---
    void initUI();
    void initRoof();
    void initCounter(Vec2 place);
    void initBar(ui::Ui<Node> counter);
    void initCoins(int count);
    void reset();
    void showLevel();
    bool updateTimeUI(); // false: the event is over
    void updateProgressBar(float dt);
    void onClickBtnGift();
    void onClickBtnHelp();

    // Busy, nothing can be touched or made and no order's time starts or ends.
    void beginBusy();
    void endBusy();

    // --- CookingOrders.cpp: the cards, the choice and the guides ---
    void initCartes();
    Vec2 cardPlace(int position) const; // from kCards on, where they wait beside the screen
    void refreshOrders(bool returnMaterials);
    void dealCards();
    void settle();
    void updateOrderTimers();
    void selectCartes(CartesInfo& chosen);
    bool selectMaterials(const StrDataCooking::Materials& needs);
    void showGuide_1();
    void showGuide_2();

    // --- CookingMaking.cpp: from the button to the level's award ---
    void onClickBtnMaking();
    void makeFood();
    void dropMaterials(const StrDataCooking::Materials& needs);
    void showFood(const CartesInfo& card);
    void serveFood(const CartesInfo& card);
    void updateFood();
    float getCoins(const CartesInfo& card); // the seconds until the last has landed
    void finishOrder(CartesInfo& card);
    void showLevelAward(const std::string& award);

    ui::Ui<Node> m_root, m_line, m_table, m_makeHolder, m_barCoin, m_giftButton, m_completeText;
    ui::Ui<ui::Label> m_timeLabel, m_barLabel;
    ui::Ui<ui::Sprite> m_food;
    ui::Ui<ui::Skeleton> m_cook, m_smoke;
    ui::Ui<WbxButton> m_makeButton;
    ui::Ui<engine::ProgressSprite> m_bar;
    const engine::Bone* m_smokeBone = nullptr;
    std::vector<ui::Ui<Node>> m_coins;

    std::array<MaterialsInfo, StrDataCooking::kMaterials> m_materials;
    std::array<CartesInfo, kCards> m_cards;
    std::vector<CartesInfo*> m_shown; // from the left
    CartesInfo* m_selected = nullptr;
    bool m_canMake = false, m_busy = false, m_foodOnSmoke = false;

    int m_levelTarget = 0, m_barTarget = 0;
    float m_barShown = 0, m_barSpeed = 0; // coins, and coins a second

    Guide m_pendingGuide = Guide::None;
    Rect m_cardRow, m_materialRow; // for the guide: the origin is the middle of the upper, and lower, edge
};
