#pragma once

// What the game does once, behind its first loading screen.
namespace StartUp {

void loadDataMultiThreadAsync(); // the sounds, beside the game thread
void loadDataSync();             // one task in a tenth of a second, so that the screen keeps drawing

} // namespace StartUp

// Both are done. Until then nothing may be saved.
inline bool G_DataLoadComplete = false;
