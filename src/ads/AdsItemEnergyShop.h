#pragma once

// The rewarded video of the energy shop. Only the question of the save is answered yet: the pause that
// holds as long as the server has sent no rule.
class AdsItemEnergyShop {
public:
    static AdsItemEnergyShop* getInstance() {
        static AdsItemEnergyShop shop;
        return &shop;
    }

    int getEnergyInterval() const { return 360; } // seconds between two rewards
};
