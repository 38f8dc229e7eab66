#pragma once

#include "engine/widgets/button.h"

namespace engine {

// A button that is on or off: a box, and a mark that shows while it is on.
class CheckBox : public Button {
public:
    bool init() override { return Button::init(); }
    bool init(const Pictures& box, SpriteFrame* mark);
    void setMark(SpriteFrame* mark, SpriteFrame* disabledMark = nullptr);

    bool checked() const { return m_checked; }
    void setChecked(bool on); // does not call the handler
    void setChangeHandler(std::function<void(CheckBox*, bool checked)> handler);

protected:
    void report(Event event) override;
    void refreshLook() override;

private:
    Sprite* m_mark = nullptr;
    Ptr<SpriteFrame> m_normalMark, m_disabledMark;
    std::function<void(CheckBox*, bool)> m_changed;
    bool m_checked = false;
};

} // namespace engine
