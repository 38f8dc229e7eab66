#pragma once

// What the second list of events asks of the season pass and the cup.
class UserDataActivity2Base {
public:
    virtual bool checkDataUpdateNow() = 0; // the cycle is over and settled: the list must be read again
    virtual void resetData() = 0;
    virtual int secondsToPlay() const = 0; // 0 or less: the cycle is over

protected:
    ~UserDataActivity2Base() = default;
};
