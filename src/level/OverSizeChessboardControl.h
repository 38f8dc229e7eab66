#pragma once

#include "level/BaseControl.h"

#include <map>

enum MissionTypeEnum : int;
enum MyElement : int;

// A board larger than the screen, played window by window: when the current window holds nothing more
// that the missions want, the match zone moves on to the next focus point.
class OverSizeChessboardControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void initData() override;
    void readyAfterInitChessBoard() override { setCurrentMissionTarget(); }
    void update(float dt) override;

    bool isWillChangeFocus();
    bool checkMoveChessboardFocus();
    // A level target grew during play.
    void addMissionTargetNum(MissionTypeEnum mission, int count);

private:
    void setFocusData();
    void setCurrentMissionTarget();
    bool isForWholeLevel(MissionTypeEnum mission);
    bool isCurrentMissionComplete();
    bool isCurrentMissionDropCollectComplete();
    int getElementCountInChessboard(MyElement element, bool sumLevels, int level);
    int getCurrentMissionJamCount();
    bool checkIsCreateNew(MyElement element);

    int m_focusIndex = 0;
    bool m_windowComplete = false;
    std::map<int, int> m_windowTargets; // by mission type, summed over the windows visited
};
