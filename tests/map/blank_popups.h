#pragma once

#include <utility>
#include <vector>

#include "core/PopupLayerEnum.h"
#include "tests/rig/screens/screen_test.h"
#include "ui/popup/PopupLayerBase.h"
#include "ui/popup/PopupLayerManager.h"

PopupLayerBase* makePopupLayerLicenseNew();

// For tests of which popup opens when: every number but the consent's opens a blank one, and is written down.
class BlankPopupsTest : public ScreenTest {
protected:
    using Types = std::vector<int>;

    static void useBlankPopups() {
        static const auto rows =
            rowsOf(std::make_integer_sequence<int, PopupLayerEnum_ActSorbelCupPost + 1>());
        PopupLayerManager::getInstance()->setTable(rows);
    }
    static Types opened() { return std::exchange(s_opened, {}); } // since the last time

private:
    static PopupLayerBase* blank(int type) {
        if (type == PopupLayerEnum_LicenseNew) return makePopupLayerLicenseNew();
        s_opened.push_back(type);
        return engine::make<PopupLayerBase>();
    }

    template <int... Type>
    static std::vector<PopupRow> rowsOf(std::integer_sequence<int, Type...>) {
        return {{PopupLayerEnum(Type), [] { return blank(Type); }}...};
    }

    static inline Types s_opened;
};
