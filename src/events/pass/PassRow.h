#pragma once

#include "events/EventRow.h"

inline constexpr EventRow kPassRow("activity_sorbelpass");
