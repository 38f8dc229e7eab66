#pragma once

inline int Show_BuyItemType = 0; // the booster that the booster shop offers when it opens next
