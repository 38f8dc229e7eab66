#pragma once

#include "base/walk_list.h"
#include "gamedata/AppRecords.h"
#include "social/FacebookData.h"

// All records that there are. A change of account walks them and resets those of the account.
engine::WalkList<StrDataBase*>& DataBaseList();
