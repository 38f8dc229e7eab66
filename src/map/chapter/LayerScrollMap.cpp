#include "map/chapter/LayerScrollMap.h"

#include <utility>

#include "core/Constants.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/SorbelMatchCommon.h"
#include "map/HeadPicture.h"
#include "map/MapLayouts.h"
#include "map/MapShows.h"
#include "map/overlay/StageConstantUI.h"
#include "map/scene/CSceneStage.h"
#include "map/scene/MapPopups.h"
#include "platform/StatisticManager.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "storage/DataSave.h"
#include "ui/Sounds.h"
#include "ui/resources/AutoResourceLoader.h"

using namespace ui;
using Common::AutoResourceLoader;
using engine::Button;

bool LayerScrollMap::init() {
    setName("LayerScrollMap");
    hearMessages();
    initUI(false);
    return true;
}

void LayerScrollMap::cleanup() {
    clearLanguageLabels();
    ControlResourceLayer::cleanup();
}

void LayerScrollMap::hearMessages() {
    listen(this, Msg_SyncLevelGetNewLevel, [this] { resetMap(); });
    listen(this, Msg_UpdateFriendsMaxLevel, [this] { updateFirendsPicture(); });
    listen(this, Msg_UpdateSelfDetail, [this] { updateSelfPicture(); });
    listen(this, Msg_UpdateHead, [this] { updateSelfPicture(); });
    listen(this, Msg_RefreshLanguageUI, [this] { refreshLanguageLabels(); });
    listen(this, Msg_SorbelPass_Purchased, [this] { m_head->setPrivileged(true); });
    listen(this, Msg_SorbelPass_ResetData, [this] {
        m_head->setPrivileged(false);
        for (HeadPicture* head : m_friendHeads)
            head->setPrivileged(false);
    });
    listen(this, Msg_FullScreenAwardClaim, [this] {
        if (std::exchange(m_waitingForAward, false)) showPopupsDueOnMap(true);
    });
}

void LayerScrollMap::resetMap() {
    removeChildren();
    clearLanguageLabels();
    m_pageCount = 0;
    m_scenery.clear();
    m_levelButtons.clear();
    m_giftLevels.clear();
    m_friendHeads.clear();
    m_head = nullptr;
    m_endlessButton = nullptr;
    m_rival = m_rivalBadge = nullptr;
    initUI(true);
}

// ---- taps

void LayerScrollMap::selectLevelCallback(Button* button, Button::Event event) {
    if (event == Button::Event::Began) playSound(kButtonSound);
    if (event != Button::Event::Released) return;
    const int level = button->tag();
    if (level > CDataSave::getInstance()->getCurrentMaxUnlockLevel()) return;
    StatisticManager::getInstance()->statisticButtonClick(button->name());
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_Level, {level});
    openLevelOnMap(level, StageType_Normal);
}

void LayerScrollMap::gotoFixedChapterScrollMap(int chapter) {
    const CDataGame& game = *CDataGame::getInstance();
    if (chapter == m_chapter || m_loadingChapter || chapter < 1 || chapter > game.getTotalChapterNum())
        return;
    m_loadingChapter = true;
    DataCommon.mapChapter = chapter;
    game.getStartEndLevelWithChapter(chapter, DataCommon.chapterFirstLevel, DataCommon.chapterLastLevel);
    DefaultShow_LevelID = chapter > m_chapter ? DataCommon.chapterFirstLevel : DataCommon.chapterLastLevel;

    CSceneStage::getInstance()->showLoadingLayer();
    StageConstantUI::getInstance()->hideSideButtonAnimate();
    const auto loaded = [map = Weak(this), left = m_chapter] {
        if (!map) return;
        map->m_loadingChapter = false;
        AutoResourceLoader::GetInstance()->unloadCustionRes(SorbelMatchCommon::getResourceWithChapter(left));
        CSceneStage::getInstance()->removeLoadingLayer(true);
        StageConstantUI::getInstance()->showSideButtonAnimate();
        map->resetMap();
    };
    AutoResourceLoader::GetInstance()->loadCustomRes(SorbelMatchCommon::getResourceWithChapter(chapter),
                                                     "StageScene", loaded);
}

// ---- places and scrolling

Node* LayerScrollMap::getLevelBtnWithLevel(int level) const {
    const int index = level - m_firstLevel;
    return index >= 0 && index < int(m_levelButtons.size()) ? m_levelButtons[index] : nullptr;
}

Vec2 LayerScrollMap::getPosWithFixedLevel(int level) const {
    const Node* button = getLevelBtnWithLevel(level);
    return button ? button->position() : Vec2{};
}

Vec2 LayerScrollMap::getMapPosWithFixedLevel(int level) const {
    const float view = VisibleRect::getVisibleSize().height;
    const float highest = mapSize().height - (m_endlessButton ? 2 : 1) * view; // short of the endless area
    return {0, -std::max(0.0f, std::min(getPosWithFixedLevel(level).y - view / 2, highest))};
}

void LayerScrollMap::jumpTo(Vec2 offset) {
    m_scroll->setOffset(offset);
    updateSpineVisiable();
}

void LayerScrollMap::scrollViewDidScroll(ScrollView*) {
    updateSpineVisiable();
}

void LayerScrollMap::updateSpineVisiable() {
    const float page = kMapPage.height * m_mapScale, contentY = m_scroll->content()->toWorld({}).y;
    const float bottom = VisibleRect::bottom().y, top = VisibleRect::top().y;
    for (Node* scenery : m_scenery) {
        const float y = contentY + scenery->position().y;
        const bool inView = y + 0.9f * page >= bottom && y - 0.5f * page <= top;
        if (inView == scenery->visible()) continue;
        scenery->setVisible(inView);
        inView ? scenery->resume() : scenery->pause();
    }
}
