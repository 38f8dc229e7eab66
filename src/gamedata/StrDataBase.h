#pragma once

// Base of the global records that hold what the game server says about events, offers and services. Each one
// enlists itself in DataBaseList(), its copies don't.
class StrDataBase {
public:
    static constexpr int kAccountTag = 999;

    int tag = 0;   // 999: belongs to the logged-in account, reset when the account changes
    int valid = 0; // 1 once a server list has filled the record; later lists skip it

    StrDataBase();
    StrDataBase(const StrDataBase& other)
        : tag(other.tag)
        , valid(other.valid) {}
    StrDataBase& operator=(const StrDataBase&) = default;
    ~StrDataBase();

    virtual void reset() { valid = 0; }
    virtual bool followsSales() const { return false; } // a purchase changes it, too
};

// A record whose reset() gives every field its first value again.
template <class Record, int Tag = StrDataBase::kAccountTag>
class EventRecord : public StrDataBase {
public:
    EventRecord() { tag = Tag; }
    void reset() override { static_cast<Record&>(*this) = Record(); }
};
