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

    // Once per level load, after the level text is read and every element control exists.
    virtual void initData() {}
    virtual void deleteData() {}
    // A move was spent.
    virtual void happenConsumeStep() {}
    // Every frame of the running board.
    virtual void update(float /*dt*/) {}
    // Is the control idle? The board run ends only when all are.
    virtual bool handleComplete() { return true; }
    // Asked of every control once all are idle; true: new work was started, the board runs on.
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
