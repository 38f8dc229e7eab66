#pragma once

#include <vector>

#include "gamedata/AppRecords.h"
#include "social/FacebookData.h"

// All records that a change of account walks; those of the account are reset.
extern const std::vector<StrDataBase*> DataBaseList;
