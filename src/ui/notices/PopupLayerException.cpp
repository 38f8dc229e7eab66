/*
 * Builds a notice whose sentence and face are chosen by an ExceptionState, and announces by a
 * message that the player has dismissed it.
 */
#include "ui/notices/PopupLayerException.h"

#include "core/Constants.h"

using namespace ui;

namespace {

Text textOf(ExceptionState state) {
    switch (state) {
    case ExceptionState_Network:
        return "exception.tips.network";
    case ExceptionState_Data:
        return "exception.tips.data";
    case ExceptionState_Receive:
        return "exception.tips.receive";
    case ExceptionState_Storage:
        return "exception.tips.storage";
    }
    // Reached only by a value outside the four cases; the notice then opens without a sentence.
    return plain("");
}

} // namespace

bool PopupLayerException::init(ExceptionState state) {
    const bool happy = state == ExceptionState_Receive;
    makeNotice({
        .frame{.name = "PopupLayerException",
               .panel = "single/ice_pink_cream_bg.png",
               .panelName = "panel",
               .panelInLayout = true},
        .picture{happy ? "single/exception_icon_happy.png" : "single/exception_icon_sad.png"},
        .text{.text = textOf(state), .style{.color = 0xFEFFFFFF}, .box{860, 150}, .name = "labelDesc"},
        .button{.title = "currency_ok", .titleAt{242, 90}},
        .layout = "PopupLayerException",
    });
    intoAnimate();
    return true;
}

void PopupLayerException::layerClose() {
    // Posted before the base class starts to close, and not again if a second call comes while the
    // popup is on its way out.
    if (!closing()) dk::MessageCenter::getInstance()->postMessage(Msg_ExceptionConfirm);
    PopupLayerBase::layerClose();
}
