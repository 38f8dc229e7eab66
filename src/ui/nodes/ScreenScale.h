#pragma once

inline constexpr float AUTORES_SCALE = 0.75f; // pixels of a picture for each unit of the design

// Set at the launch.
inline float G_LongScreeScale = 1; // the design's height over 1920: above 1 on tall phones
inline float TileScaleNumber = 1;  // of the board's tiles
