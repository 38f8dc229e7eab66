#pragma once

#include "base/log.h"
#include "engine/names.h"

// The popups by number, as far as they are called.
enum PopupLayerEnum : int {
    PopupLayerEnum_DeepLinkAward = 32,
};

// Shows popups one above the other. There are none yet, so nothing is shown.
class PopupLayerManager {
public:
    static PopupLayerManager* getInstance() {
        static PopupLayerManager manager;
        return &manager;
    }

    bool show(PopupLayerEnum type, Node*, int) {
        engine::logLine("Popup %d is not shown: there is none yet", type);
        return false;
    }
};
