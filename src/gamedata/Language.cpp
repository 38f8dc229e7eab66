#include "gamedata/DataGame.h"

void CDataGame::loadMultiLanguageConfig() {}
