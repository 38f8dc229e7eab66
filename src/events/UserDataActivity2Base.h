#pragma once

// What the second list of events asks of the season pass and the cup.
class UserDataActivity2Base {
public:
    virtual bool checkDataUpdateNow() = 0; // the cycle is over and settled: the list must be read again
    virtual void resetData() = 0;
    virtual bool isRunning() const = 0;

protected:
    ~UserDataActivity2Base() = default;
};
