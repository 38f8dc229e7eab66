#pragma once

#include "engine/stage.h"

// The app's one door for the screens: the way to another scene. Each function tells the resource loader what
// that scene needs and answers the transfer scene that leads there, which the caller shows at once:
//
//     changeScene(GoToMapScene());

engine::Scene* GoToHomeScene();
engine::Scene* GoToMapScene();  // the chapter of DefaultShow_LevelID
engine::Scene* GoToGameScene(); // the level that Play_StageType and Play_LevelID name

// Once the scene that is left has gone, the textures that only it has used go too.
void changeScene(engine::Scene* transfer);
