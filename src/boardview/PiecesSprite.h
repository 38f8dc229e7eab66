#pragma once

#include <string>

#include "engine/sprite.h"

class Pieces;

// The picture of one piece, with a light on it while it carries a line, bomb or colour effect. The setters
// only store: the picture changes with updateDisplay.
class PiecesSprite : public engine::Sprite {
public:
    static constexpr float kScale = 2.0f / 3; // at rest
    static constexpr int kZ = 8;              // at rest, in the piece layer

    static PiecesSprite* create(int piecesType, int effectType, int level);
    bool init(int piecesType, int effectType, int level);

    int getPiecesType() const { return m_piecesType; }
    void setPiecesType(int type) { m_piecesType = type; }
    int getEffectType() const { return m_effectType; }
    void setEffectType(int type) { m_effectType = type; }
    int getLevel() const { return m_level; }
    void setLevel(int level) { m_level = level; }
    void setLook(const Pieces& piece); // all three

    std::string getPiecesPictureName() const; // "" for a kind that has none; such a piece can't be seen
    void updateDisplay();
    void updateDisplay(int piecesType, int effectType, int level);
    void reset(); // for the next piece

private:
    int m_piecesType = 0, m_effectType = 0, m_level = 0;
};
