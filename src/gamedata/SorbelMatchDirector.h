#pragma once

#include <cstdint>
#include <string>

#include "base/ref.h"
#include "core/messages/MessageCenter.h"
#include "gamedata/ThisDay.h"

// What runs beside all scenes, once a second, from the first loading screen to the end: shows the reward of
// a deep link, counts the time of play, tells the server what the attribution services have found out,
// rewards a visit to the store's rating page, and can block all touches.
class SorbelMatchDirector : public engine::Ref, public dk::MessageObserver {
public:
    static SorbelMatchDirector* getInstance();
    ~SorbelMatchDirector() override;

    void update(float dt);
    void handleWithCycle_15S();

    void gotoRate();      // opens the rating page
    void handleRateApp(); // the app is back in the foreground

    void setGameTouchEnable(bool enable); // on the running scene; blocks don't add up
    float getGameRuningTime() const { return thisDay.visit.seconds; } // of this visit

    void handleMessage(std::string name, dk::MessageBase* msg) override;

private:
    template <class T>
    friend class Singleton;
    SorbelMatchDirector();

    void showDeepLinkAward();
    void countSecond(float dt);
    void rewardFirstRating();

    int64_t m_rateTime = 0; // when the rating page was opened, seconds since 1970
    bool m_ratePending = false;
    float m_secondRemainder = 0;
    int m_wholeSeconds = 0;
};
