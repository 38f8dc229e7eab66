#pragma once

#include "board/model/BoardTypes.h"

// What level documents and missions call a piece. EleNone for one that has no such name, PiecesColourless for
// an element that is no piece.
MyElement elementOfPieces(PiecesType kind);
PiecesType piecesOfElement(MyElement element);
