#pragma once

#include "engine/names.h"

// The ways into the testers' tools. In a release build none of them does anything.

// The home scene's mark of a test build, which opens the panel. Also applies the stored speed, ad mode and
// server.
void addTestBuildMark(Node* home);
void addDebugButton(Node* popup); // for the settings and the pause
void addMapLayoutTool(Node* map);
