/*
 * Turns numbered directions into steps between cells, and provides the one id source that all
 * callers share.
 */
#include "board/model/BoardTypes.h"

CoordinateInt stepOfDirection(DirectionTypeEnum direction) {
    switch (direction) {
    case DirectionTypeUp:
        return DirectionUp;
    case DirectionTypeRight:
        return DirectionRight;
    case DirectionTypeDown:
        return DirectionDown;
    case DirectionTypeLeft:
        return DirectionLeft;
    default:
        return {};
    }
}

MatchUUIDCreator* MatchUUIDCreator::getInstance() {
    // Created on the first call and kept until the program ends.
    static MatchUUIDCreator creator;
    return &creator;
}
