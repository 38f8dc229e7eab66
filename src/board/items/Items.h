#pragma once

// Every kind of item, for the factory and the tests. Others include the subject that they work with.
#include "board/items/Covers.h"
#include "board/items/Furniture.h"
#include "board/items/LayeredBlockers.h"
#include "board/items/MultiCellItems.h"
#include "board/items/PiecesCreate.h"
#include "board/items/TimedItems.h"
