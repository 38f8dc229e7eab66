/*
 * Translates between piece kinds and elements through one table, read by index one way and
 * searched the other way.
 */
#include "board/model/PiecesElements.h"

#include <algorithm>

namespace {

// Indexed by PiecesType, so the order must follow that enum.
constexpr MyElement elements[PiecesTypeCount] = {
    EleNone,     EleRed,      EleYellow,   EleOrange, EleBlue,    EleGreen,   ElePurple, EleNone,
    EleCollectA, EleCollectB, EleLollipop, EleWalnut, EleBalloon, EleBrittle, EleCoin,
};

} // namespace

MyElement elementOfPieces(PiecesType kind) {
    return kind >= 0 && kind < PiecesTypeCount ? elements[kind] : EleNone;
}

PiecesType piecesOfElement(MyElement element) {
    const auto found = std::ranges::find(elements, element);
    return found == std::end(elements) ? PiecesColourless : PiecesType(found - elements);
}
