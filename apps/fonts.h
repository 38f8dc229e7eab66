#pragma once

#include "apps/folders.h"
#include "base/files.h"

// The engine takes its fonts from the pack. Whoever includes this finds them also when he plays without one.
inline const bool packsFontsAreFound = (engine::Files::addSearchPath(inBuild("pack/fonts")), true);
