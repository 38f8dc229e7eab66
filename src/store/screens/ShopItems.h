/*
 * Declares a builder that keeps the list and the shop's width and hands back finished nodes
 * already attached to the list, which leaves their placing to the caller. Its methods are const,
 * yet they add to the list.
 */
#pragma once

#include "ui/Kit.h"

struct IapConfigData;

// Builds the entries of the gold shop's list, each with its anchor in the middle and its buy button working.
class ShopItems {
public:
    static constexpr int kBarType = 1, kPanelType = 10; // of the catalogue's products
    static constexpr char kBarLogo[] = "common_shop_jinbi_01.png", kGiftLogo[] = "common_shop_jinbi_04.png",
                          kPanelLogo[] = "common_shop_jinbi_06.png";

    // Measures are designed for a width of 1080, where the scale is 1. The list must outlive this
    // object, which keeps only a handle to it.
    ShopItems(Node* list, float shopWidth)
        : m_list(list)
        , m_width(shopWidth)
        , m_scale(shopWidth / 1080) {}

    Node* makeItemPanle(const IapConfigData& product) const;
    Node* makeItemBar(const IapConfigData& product) const;
    Node* makeItemNoobGift(const IapConfigData& product) const;
    Node* makeItemSorbelPass(ui::Call click) const;
    Node* makeItemMore(ui::Call click) const;

private:
    using Item = ui::Ui<Node>;

    Item makeItem(ui::Name name, float height) const;
    void addBuyButton(Item item, float y, const ui::Text& title, ui::Call click) const;
    void addBuyButton(Item item, float y, const IapConfigData& product) const;
    void addOfferEdge(Item item, float ribbonWidth, const ui::Text& title, float titleWidth) const;
    void addContentBoxes(Item item, const struct AwardGroup& group) const;
    void addPassPictures(Item item) const;
    // The centre of the buy buttons, 800 at a width of 1080. Prices and clocks that belong to a
    // button line up on it.
    float buyColumn() const { return m_width - 80 - 200 * m_scale; }

    ui::Ui<Node> m_list;
    float m_width, m_scale;
};
