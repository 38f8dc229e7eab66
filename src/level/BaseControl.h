#pragma once

#include <string>

class MatchDataPool;

// One rule of a level that wants a say in every board run: matching, refill, an element kind, a
// count. The level driver keeps its controls in one ordered list and asks them in that order; a
// control overrides only what it needs.
class BaseControl {
public:
    explicit BaseControl(MatchDataPool* pool)
        : m_pool(pool) {}
    virtual ~BaseControl() = default;
    BaseControl(const BaseControl&) = delete;
    BaseControl& operator=(const BaseControl&) = delete;

    // The last step of loading a level: its text is parsed, and all other controls are there.
    virtual void initData() {}
    virtual void deleteData() {}
    // A move was spent.
    virtual void happenConsumeStep() {}
    // Every frame of the running board.
    virtual void update(float /*dt*/) {}
    // A single busy control keeps the board running.
    virtual bool handleComplete() { return true; }
    // Each control's chance to start something when nothing is busy. True if it did: the board runs on.
    virtual bool afterHandleComplete() { return false; }
    virtual void readyAfterInitChessBoard() {}
    virtual void readyBeforeInitChessBoard() {}

    void setName(const std::string& text) { m_name = text; }
    std::string getName() const { return m_name; }

protected:
    MatchDataPool* m_pool; // the driver's, which outlives the control's last call

private:
    std::string m_name;
};
