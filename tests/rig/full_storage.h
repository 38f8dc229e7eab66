#pragma once

#include "storage/DataSave.h"
#include "ui/notices/FullStorage.h"

namespace rig {

// A phone without a free byte, or one with room again.
inline void fillStorage(bool full) {
    static const auto real = ui::roomLeft;
    ui::roomLeft = full ? [] { return uintmax_t(0); } : real;
    CDataSave::getInstance()->execSQL(full ? "PRAGMA query_only = ON" : "PRAGMA query_only = OFF");
}

} // namespace rig
