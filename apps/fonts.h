#pragma once

#include "apps/folders.h"
#include "base/files.h"

// The engine takes its fonts from the pack. With this it finds them also where it plays without one.
inline void usePacksFonts() {
    engine::Files::addSearchPath(inBuild("pack/fonts"));
}
