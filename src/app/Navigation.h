#pragma once

#include "engine/stage.h"

// The app's one door for the screens: the way to another scene. Each function tells the resource loader what
// that scene needs and answers the transfer scene that leads there, which the caller shows at once:
//
//     changeScene(GoToMapScene());

engine::Scene* GoToHomeScene();
engine::Scene* GoToMapScene();  // as gamedata/PlayedLevel.h says in shownMap
engine::Scene* GoToGameScene(); // the level of playedLevel

void reloadLevels(); // with their boosters and lessons, after a change of the player's group

// Once the scene that is left has gone, the textures that only it has used go too.
void changeScene(engine::Scene* transfer);
