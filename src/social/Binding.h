#pragma once

// Which social service the player's account is bound to.

#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"

inline bool isBound(SocialType type) {
    return CDataSave::getInstance()->getConnetedServer(type);
}

// Then Facebook is out of reach.
inline bool isBoundElsewhere() {
    return isBound(SocialType_Apple) || isBound(SocialType_Wechat);
}

inline bool isBoundToAny() {
    return isBound(SocialType_Facebook) || isBoundElsewhere();
}

// The first login brings gold.
inline bool wasNeverBound() {
    return CDataSave::emptyStr(CDataSave::getInstance()->getPlayerInfo().social_id);
}
