#include "app/PopupTable.h"

#include "core/PopupLayerEnum.h"

// POPUP_MAKER has defined these beside the popups' classes.
#define MAKER(Name, Number) PopupLayerBase* makePopupLayer##Name();
POPUP_LAYERS(MAKER)

std::span<const PopupRow> popupTable() {
#define ROW(Name, Number) {PopupLayerEnum_##Name, makePopupLayer##Name, "PopupLayer" #Name},
    static constexpr PopupRow kRows[] = {POPUP_LAYERS(ROW)};
    return kRows;
}
