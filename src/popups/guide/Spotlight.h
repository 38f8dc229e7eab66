#pragma once

#include "engine/clip.h"
#include "ui/Kit.h"

// A dark veil over the screen with holes in the shapes of pictures.
class Spotlight : public engine::ClipNode {
public:
    static constexpr uint8_t kDarkness = 150;
    static constexpr char kCellHole[] = "single/unitsize.png";
    static std::string boosterHole(); // a frame that fits each button of the booster bar

    bool init() override;

    ui::Ui<Node> veil() const { return m_veil; }
    ui::Ui<Node> holes() const { return stencil(); } // each child is one
    void addHole(Node* picture, Vec2 world);
    void addCellHole(int column, int row);
    bool isInHole(Vec2 point) const; // by a hole's unscaled size about its position

private:
    ui::Ui<Node> m_veil;
};

Vec2 cellCentre(int column, int row); // of the board that is played
