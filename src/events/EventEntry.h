#pragma once

#include "base/log.h"
#include "events/EventJson.h"
#include "events/EventTime.h"

// The first step in reading an entry of the list of events: the record starts afresh and counts as read.
// True when the event runs; its countdown has begun then.
template <class Record>
bool beginEvent(Record& record, const rapidjson::Value& entry) {
    record.reset();
    record.valid = 1;
    int deadline = 0;
    readField(entry, "deadline", deadline);
    if (deadline > 0) startEventCountdown(record.countdown, deadline);
    return deadline > 0;
}

// An entry that can't be played with switches its event off for this run.
template <class Record>
void refuseEvent(Record& record, const char* name) {
    engine::logLine("The entry of the %s event can't be played with", name);
    TimeRecover::getInstance()->removeRecover(record.countdown);
    record.reset();
    record.valid = 1;
}
