#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "net/ServerDataManager.h"

// One parameter of an event's request; numbers travel as decimal text.
struct EventParameter {
    EventParameter(const char* name, std::string text)
        : key(name)
        , value(std::move(text)) {}
    EventParameter(const char* name, int number)
        : EventParameter(name, std::to_string(number)) {}

    const char* key;
    std::string value;
};
using EventParameters = std::vector<EventParameter>;

// A request that somebody waits for. True when it went out; its reply handler will be called then.
bool sendEventRequest(RequestNetEnum kind, const EventParameters& parameters = {});

// Progress that nobody waits for, see ServerDataManager::uploadProgress. Inside a transaction it goes out
// after the commit, or not at all.
void uploadEventData(
    RequestNetEnum kind, std::function<EventParameters()> current = [] { return EventParameters(); });
