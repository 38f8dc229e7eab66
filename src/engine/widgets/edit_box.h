#pragma once

#include <string>
#include <string_view>

#include "engine/clip.h"
#include "engine/label.h"
#include "engine/widgets/button.h"

namespace engine {

class EditBox;

// Told of what the player does; text that code sets is no news. The end comes before the return.
struct EditBoxDelegate {
    virtual ~EditBoxDelegate() = default;
    virtual void editBoxEditingDidBegin(EditBox*) {}
    virtual void editBoxTextChanged(EditBox*, const std::string& /*text*/) {}
    virtual void editBoxEditingDidEnd(EditBox*) {}
    virtual void editBoxReturn(EditBox*) {}
};

// A field to type in. A tap on it opens the keyboard; a tap elsewhere, or the return key where there is
// only one line, closes it.
class EditBox : public Button, private Typist {
public:
    // Lines: wraps, from the upper left corner. Name: once it is typed, the field shows what others will see.
    enum class Mode { Line, Email, Lines, Name };

    ~EditBox() override;
    bool init() override { return init(Size{}); }
    bool init(Size size, const Pictures& ground = {});
    void setContentSize(Size size) override;

    virtual void setString(std::string_view text);
    const std::string& string() const { return m_text; }
    void setPlaceholder(std::string_view text);
    void setFont(std::string_view font, float size);
    void setPlaceholderFont(std::string_view font, float size);
    void setTextColor(Color4B color) { m_label->setTextColor(color); }
    void setPlaceholderColor(Color4B color) { m_placeholder->setTextColor(color); }
    void setMaxLength(int characters) { m_maxLength = characters; } // 0: none
    void setMode(Mode mode);
    void setDelegate(EditBoxDelegate* delegate) { m_delegate = delegate; }

    void openKeyboard();
    void closeKeyboard();
    bool editing() const { return Input::typist() == this; }

    void onExit() override;

protected:
    void report(Event event) override;

private:
    void typed(std::string_view utf8) override;
    void erased() override;
    void entered() override;
    void changed();
    void refresh();
    void blink();

    std::string m_text;
    ClipRectangle* m_window = nullptr; // cuts off what is too long
    Label* m_label = nullptr;
    Label* m_placeholder = nullptr;
    Node* m_cursor = nullptr;
    EditBoxDelegate* m_delegate = nullptr;
    Mode m_mode = Mode::Line;
    int m_maxLength = 0;
};

} // namespace engine
