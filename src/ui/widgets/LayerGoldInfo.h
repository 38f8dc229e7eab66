#pragma once

#include "ui/Kit.h"

// The player's gold, on a bar at the left edge of a popup. It flashes whenever the balance is told anew.
//     const auto bar = self().add(LayerGoldInfo::create(y));
//     movesWithPanel([bar] { bar->intoAnimate(); }, [bar] { bar->outAnimate(); });
class LayerGoldInfo : public engine::Layer {
public:
    struct Currency {
        const char *key, *background, *message;
    };

    static LayerGoldInfo* create(float y);
    bool init(float y, const Currency& currency);

    int getGoldNum() const; // without what a wheel or a box still hides
    void intoAnimate();
    void outAnimate();
    void updateGoldNum();

private:
    using Layer::init;
    Vec2 placeAt(float widthsFromEdge) const;

    Currency m_currency{};
    float m_barHeight = 0;
    ui::Ui<ui::Sprite> m_background;
    ui::Ui<ui::Label> m_count;
};

// The same bar for the coins of the coin events.
class LayerSorbelCoinInfo : public LayerGoldInfo {
public:
    static LayerSorbelCoinInfo* create(float y);
};
