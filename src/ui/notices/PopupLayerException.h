#pragma once

#include "ui/popup/PopupLayerBase.h"

// Tells the player why something has come to nothing. Posts Msg_ExceptionConfirm as it closes. Most screens
// open it with ui::showError.
class PopupLayerException : public PopupLayerBase {
public:
    static PopupLayerException* create(ExceptionState state) { return ui::make<PopupLayerException>(state); }
    bool init(ExceptionState state);
    void layerClose() override;

private:
    using PopupLayerBase::init;
};

namespace ui {

// As showError, but a data error bears this name, by which a screen can tell that it is still there.
inline constexpr char kExceptionLayer[] = "exceptionLayer";
void showExceptionLayer(Node* screen, ExceptionState state);

} // namespace ui
