#pragma once

#include "net/RequestKinds.h"

struct MessageHttp;
struct RequestProperty;
class StrDataBase;

// How the requests of one kind are written and sent, and who reads their replies.
struct RequestKind {
    enum Flag : unsigned {
        kAccount = 1 << 0,     // dropped when the account changes
        kSingle = 1 << 1,      // not sent while another one of the kind waits for its reply
        kQueued = 1 << 2,      // goes out when the queued ones before it are done
        kBeforeLogin = 1 << 3, // needs no login
        kDeviceCode = 1 << 4,  // its one-time code comes from the device's identity, not from the login key
        kWithPicture = 1 << 5, // tells the address of the player's picture
        // Changes what the player owns on the server. Without a usable answer that is in doubt, see
        // GoodsDoubt.
        kGoods = 1 << 6,
        kRepeated = 1 << 7, // a job asks again until it is answered, so that no doubt stays
        kSpends = 1 << 8,   // coins; not sent while it is unknown what became of the ones before
        kRenewed = 1 << 9,  // comes anew each minute anyway, so that a garbled one isn't asked for again
    };

    RequestNetEnum kind;
    const char* name;
    const char* path;
    unsigned flags = 0;
    // Adds the parameters that no caller gives. False: there is nothing to send.
    bool (*prepare)(RequestNetEnum kind, Parameters& parameters) = nullptr;
    // Called once for each request that went out, whatever became of it. Null: nobody reads the reply.
    void (*read)(const RequestProperty* request, const MessageHttp* reply) = nullptr;
    // A JSON object answers the request by one of these members. Without any it comes from somebody else,
    // such as a gateway ("Try again later"), and counts as lost. None: no object can do harm to the reader.
    const char* own[9] = {"status", "award", "awards", "reward"};
    // The parameters that the reader finds again in `extraData1` and `extraData2`.
    const char* kept[2] = {};
    StrDataBase* event = nullptr; // whose record changes with it, or whose progress it tells

    bool has(Flag flag) const { return (flags & flag) != 0; }
};

const RequestKind* findRequestKind(int kind); // null for a number that is no kind
