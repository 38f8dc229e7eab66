#pragma once

#include "engine/label.h"
#include "engine/widgets/button.h"

namespace engine {

// A text that can be tapped; menus of texts are made of these, told apart by their tags. It is as large
// as its text and darker while it is pressed.
class TextButton : public Button {
public:
    bool init() override { return init(nullptr, nullptr); }
    bool init(Label* text, std::function<void(TextButton*)> tapped);
    Label* label() const { return m_label; }
    void refreshSize(); // after the label was changed

protected:
    void report(Event event) override;

private:
    Label* m_label = nullptr;
    std::function<void(TextButton*)> m_tapped;
};

} // namespace engine
