#include "map/scene/MapPopups.h"

#include "core/PopupLayerEnum.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "map/scene/CSceneStage.h"
#include "popups/awards/PopupLayerFullScreenAward.h"
#include "popups/prelevel/PopupLayerStageInfo.h"
#include "ui/notices/PopupLayerException.h"
#include "ui/popup/PopupLayerManager.h"

void showOnMap(PopupLayerEnum type) {
    if (CSceneStage* map = CSceneStage::getInstance())
        PopupLayerManager::getInstance()->show(type, map, CSceneStage::kPopupZ);
}

void addToMap(Node* popup) {
    if (CSceneStage* map = CSceneStage::getInstance(); map && popup) map->add(popup, CSceneStage::kPopupZ);
}

void openLevelOnMap(int level, StageTypeEnum type) {
    addToMap(PopupLayerStageInfo::create(level, type));
}

void openNewestLevelOnMap() {
    if (CSceneStage* map = CSceneStage::getInstance()) map->openStageInfoWithMaxLevel();
}

void showAwardOnMap(const std::string& award, ShareDialogEnum share, bool worthSharing) {
    constexpr int kLastChannelThatShares = 7;
    PopupLayerFullScreenAward* popup = PopupLayerFullScreenAward::create(award);
    addToMap(popup);
    if (worthSharing && currentIapChannel() <= kLastChannelThatShares) popup->showShareEnable(share);
}

bool passEndlessGate() {
    UserDataActivityUnlimitModel& endless = *UserDataActivityUnlimitModel::getInstance();
    if (DataUnlimitModel.needUpdate) {
        DataVersionUpdate.overrideImage = "version_update_common.png";
        showOnMap(PopupLayerEnum_VersionUpdate);
        return false;
    }
    if (endless.transNormalLevel(DataUnlimitModel.stageLevel) < 0) {
        endless.tryUpdateLevel();
        PopupLayerException* error = PopupLayerException::create(ExceptionState_Network);
        error->setNeedNotificationWhenExit(false);
        addToMap(error);
        return false;
    }
    return true;
}

void openEndlessLevelOnMap() {
    if (passEndlessGate()) openLevelOnMap(DataUnlimitModel.stageLevel, StageType_Unlimit);
}

void showPopupsDueOnMap(bool afterNewLevel) {
    PopupLayerManager::getInstance()->tryShowPopupLayerAtStageScene(afterNewLevel);
}
