#pragma once

#include "ui/popup/PopupLayerBase.h"

// Tells the player that an exchange with the server has come to nothing. Its button posts
// Msg_ExceptionConfirm; the back key doesn't. Most screens open it with ui::showError.
class PopupLayerException : public PopupLayerBase {
public:
    static PopupLayerException* create(ExceptionState state) { return ui::make<PopupLayerException>(state); }
    bool init(ExceptionState state);

private:
    using PopupLayerBase::init;
    void onClickBtnConfirm();
};

namespace ui {

// As showError, but a data error bears this name, by which a screen can tell that it is still there.
inline constexpr char kExceptionLayer[] = "exceptionLayer";
void showExceptionLayer(Node* screen, ExceptionState state);

} // namespace ui
