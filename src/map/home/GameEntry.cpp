#include "map/home/GameEntry.h"

#include "app/Navigation.h"
#include "gamedata/PlayedLevel.h"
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
    playedLevel = {.arriveNextLevel = true};
    shownMap = {.levelID = 1};
    changeScene(GoToGameScene());
}
