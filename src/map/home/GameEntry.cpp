#include "map/home/GameEntry.h"

#include "app/Navigation.h"
#include "gamedata/ConfigRecords.h"
#include "gamedata/PlayedLevel.h"
#include "level/screens/scene/CSceneGame.h"
#include "net/ServerDataManager.h"
#include "platform/analytics/AnalyticsBridges.h"
#include "storage/DataSave.h"

void logInDevice() {
    DKFirebase::setLogin();
    ServerDataManager::getInstance()->requestNetData(RequestNet_LoginUser);
}

bool isNewPlayer() {
    return CDataSave::getInstance()->getCurrentMaxUnlockLevel() == 1;
}

void goToFirstLevel() {
    Play_LevelID = DefaultShow_LevelID = 1;
    Play_StageType = DefaultShow_StageType = StageType_Normal;
    CSceneGame::arriveNextLevel = true;
    changeScene(GoToGameScene());
}
