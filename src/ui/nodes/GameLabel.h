#pragma once

#include <string_view>

#include "base/names.h"
#include "engine/label.h"

// A label that follows the language, also in texts that are set later. The screens are laid out for English:
// where another language needs more room than the label's box or the picture below it has, the letters
// shrink.
class GameLabel final : public engine::Label {
public:
    void setString(std::string_view text) override;
    void setScale(float scale) override;
    void setScale(float x, float y) override;
    void draw(engine::Renderer& renderer, const engine::Affine& world) override;

    // As asked for, before anything shrinks. Without a box the text is as large as it is.
    void setLetters(std::string_view font, float size, bool capitals);
    void setField(Size box, float lineHeight);

private:
    void settle();
    void setShare(float share);
    float shareInBox() const;
    float shareOnPlate() const;

    std::string_view m_font; // one of the names that the game's screens share
    float m_size = 0, m_share = 1, m_lineHeight = 0;
    Size m_box;
    Vec2 m_grown{1, 1}; // the scale at which one reads it; running actions don't change that
    bool m_capitals = false, m_settled = false;
};
