#pragma once

#include <rapidjson/fwd.h>

#include "net/RequestKinds.h"
#include "net/ServerRecords.h"

class StrDataBase;

// The first list of events, and the requests of the events that have no class of their own. The request table
// calls all of it. The comments below name the source file of each group.
class NetDataActivity {
public:
    // --- NetDataActivity.cpp: the list, and the parameters that no caller gives ---
    static bool getOnlineActivityRequest(RequestNetEnum kind, Parameters& parameters); // of both lists
    static void handleDataOnlineActivity(const RequestProperty* request, const MessageHttp* reply);
    // The first list is asked for again some ten minutes later when the server had none to give (a status
    // 4xx), or one without events, or without one that runs: it may only have been busy.
    static bool mayLackEvents() { return s_mayLackEvents; }
    // An event that is no longer named ends, unless its time is almost up: by the server's clock it was, and
    // the player may still claim what he has won. The times in a list are late by as long as that was under
    // way.
    static bool endsEarly(double secondsToPlay) { return secondsToPlay > kLongestWay; }

    enum class List { Missing, WithGaps, Whole };
    // Hands each entry of a list to `read`, which answers whose it was. The next list fills the gaps.
    static List readList(const RequestProperty* request, const MessageHttp* reply,
                         StrDataBase* (*read)(const rapidjson::Value& entry));

    static bool getCollectedLineRequest(RequestNetEnum kind, Parameters& parameters);
    static bool getRedeemCLRequest(RequestNetEnum kind, Parameters& parameters);
    static bool uploadOfflineStepUsedRequest(RequestNetEnum kind, Parameters& parameters);
    static bool claimPreventLoss(RequestNetEnum kind, Parameters& parameters);

    // --- ActivityReplies.cpp: each grants what the server has booked before it tells the screens ---
    static void handleDataActCLRank(const RequestProperty* request, const MessageHttp* reply);
    static void handleDataActCLRankAward(const RequestProperty* request, const MessageHttp* reply);
    static void handleDataActRedeemCLAward(const RequestProperty* request, const MessageHttp* reply);
    static void handleDataClaimGiftBoxActNine(const RequestProperty* request, const MessageHttp* reply);
    static void handleDataWorldRank(const RequestProperty* request, const MessageHttp* reply);
    static void handleDataClaimPreventLoss(const RequestProperty* request, const MessageHttp* reply);
    static void handleDataMomentProps(const RequestProperty* request, const MessageHttp* reply);
    static void handleDataSubscribeState(const RequestProperty* request, const MessageHttp* reply);
    static void handleDataPromotionAward(const RequestProperty* request, const MessageHttp* reply);

    // --- ActivityReaders.cpp ---
    static bool checkDayEnd(); // true, once, when the time of an entry is up: the next list has its successor
    static bool isOver(const StrDataBase& event); // pass and cup: when their awards are settled, too
    static void readAnew();                       // the next lists correct what runs
    static void endUnnamed(); // ends events that the last list no longer named. Nothing may show them

private:
    static constexpr int kLongestWay = 60; // of a request and its answer, in seconds
    static inline bool s_mayLackEvents = false;

    static bool turnsDown(const MessageHttp& reply);
    static StrDataBase* readEntry(const rapidjson::Value& entry);
    static List readFirstList(const RequestProperty* request, const MessageHttp* reply);
};
