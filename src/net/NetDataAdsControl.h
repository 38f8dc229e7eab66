#pragma once

#include <string>

#include "net/ServerRecords.h"

// What Msg_UpdateVideoAward carries. All is empty when the reply was of no use.
struct VideoGiftResult {
    std::string requestType; // what the video was for: "2" energy, "3" gold
    std::string award;       // granted already, like the package
    std::string giftPackage; // of the package that this video has completed, if any
};

// The server's share in the ads: the revenue at which milestones are reported, and the gifts for the videos
// of the free-reward offer, which are granted here.
class NetDataAdsControl {
public:
    static void handleDataStatisticCondition(const RequestProperty* request, const MessageHttp* reply);
    static void handleDataAwardVideoGift(const RequestProperty* request, const MessageHttp* reply);
};
