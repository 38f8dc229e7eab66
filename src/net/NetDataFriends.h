#pragma once

#include "net/ServerRecords.h"

// How far the player's Facebook friends have come, and their scores on one level. Facebook knows who they
// are, the game server their progress; the save keeps both together.
class NetDataFriends {
public:
    static void handleDataFriendsMaxLevel(const RequestProperty* request, const MessageHttp* reply);
    static void handleDataFriendsLevelScore(const RequestProperty* request, const MessageHttp* reply);
};
