#pragma once

#include "level/BaseControl.h"

class ItemCharger;
enum MyElement : int;

// Obstacles that charge hit by hit: fires each one when its time has come and lets it recover. What a
// kind does when it fires is its own.
class ChargerControl : public BaseControl {
public:
    void update(float dt) override;
    bool handleComplete() override;

protected:
    ChargerControl(MatchDataPool* pool, MyElement element, int fullLevel, const float& recoverTime)
        : BaseControl(pool)
        , m_element(element)
        , m_fullLevel(fullLevel)
        , m_recoverTime(recoverTime) {}

    virtual void fire(ItemCharger* item) = 0;

private:
    MyElement m_element;
    int m_fullLevel;            // after it has recovered
    const float& m_recoverTime; // a tuning value
};
