/*
 * Keeps one chapter's map on show, answers the taps on its levels and swaps the chapter for
 * another. A change writes the wished level into shownMap and goes through showChosenLevel, which
 * rebuilds the map in place or has loadChapter fetch the other chapter's resources first and then
 * ask again. m_loadingChapter holds off further changes meanwhile. The geometry methods turn a
 * level into a scroll offset, zero at the foot of the map and negative further up, and depend on
 * the buttons in m_levelButtons. Scrolling in turn hides and pauses the scenery outside the
 * screen.
 */
#include "map/chapter/LayerScrollMap.h"

#include <utility>

#include "core/Constants.h"
#include "events/Announcements.h"
#include "gamedata/DataGame.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/SorbelMatchCommon.h"
#include "gamedata/ThisDay.h"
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
    m_chapter = shownMap.chapter;
    initUI(false);
    return true;
}

void LayerScrollMap::cleanup() {
    clearLanguageLabels();
    ControlResourceLayer::cleanup();
}

void LayerScrollMap::hearMessages() {
    listen(this, Msg_SyncLevelGetNewLevel, [this] { showChosenLevel(); });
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
    // The lists and m_head hold plain pointers to the children just removed, so they are emptied
    // before initUI builds anew. Old buttons left in m_levelButtons would also shift the index of
    // each level.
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
    // A greeting takes the place of the level; the player has to tap again to open it.
    if (!greetBeforeLevel()) openLevelOnMap(level, StageType_Normal);
}

// Whoever is off to a level may not see the map again today, so a check-in that is due comes now.
bool LayerScrollMap::greetBeforeLevel() {
    // The order counts: greeted is set only when a check-in is due. The first such tap answers
    // true, the next finds it set and goes on to the level.
    if (!CheckIn::checkPostLayer() || std::exchange(thisDay.visit.greeted, true)) return false;
    CSceneStage::getInstance()->greet();
    return true;
}

void LayerScrollMap::gotoFixedChapterScrollMap(int chapter) {
    const CDataGame& game = *CDataGame::getInstance();
    if (chapter == m_chapter || m_loadingChapter || chapter < 1 || chapter > game.getTotalChapterNum())
        return;
    int first = 0, last = 0;
    game.getStartEndLevelWithChapter(chapter, first, last);
    // Going up shows the new chapter's first level, going down its last: a chapter with levels 41
    // to 60 opens at 41 from the one before and at 60 from the one after.
    shownMap = {.levelID = chapter > m_chapter ? first : last};
    showChosenLevel();
}

// Builds the map anew, around the level that shownMap names.
void LayerScrollMap::showChosenLevel() {
    if (m_loadingChapter) return; // it looks again when it is through
    const int chapter = CDataGame::getInstance()->getChapterIDWithLevel(DefaultShow_LevelID);
    chapter == m_chapter ? resetMap() : loadChapter(chapter);
}

void LayerScrollMap::loadChapter(int chapter) {
    m_loadingChapter = true;
    CSceneStage::getInstance()->showLoadingLayer();
    StageConstantUI::getInstance()->hideSideButtonAnimate();
    const auto loaded = [map = Weak(this), chapter] {
        if (!map) return;
        // Must come before m_chapter changes, as it still names the chapter to unload.
        AutoResourceLoader::GetInstance()->unloadCustionRes(
            SorbelMatchCommon::getResourceWithChapter(map->m_chapter));
        map->m_chapter = chapter;
        // Lowered first, or showChosenLevel would return at once. If chapter 7 was chosen while 5
        // was loading, that call raises it again, and the loading layer stays up for the second
        // load.
        map->m_loadingChapter = false;
        map->showChosenLevel();
        if (map->m_loadingChapter) return; // a login has chosen another one meanwhile
        CSceneStage::getInstance()->removeLoadingLayer(true);
        StageConstantUI::getInstance()->showSideButtonAnimate();
    };
    AutoResourceLoader::GetInstance()->loadCustomRes(SorbelMatchCommon::getResourceWithChapter(chapter),
                                                     "StageScene", loaded);
}

// ---- places and scrolling

Node* LayerScrollMap::getLevelBtnWithLevel(int level) const {
    if (level < m_firstLevel) return nullptr;
    // The buttons must lie in the order of their levels: with a first level of 41, level 45 is
    // index 4.
    const size_t index = level - m_firstLevel;
    return index < m_levelButtons.size() ? m_levelButtons[index] : nullptr;
}

Vec2 LayerScrollMap::getPosWithFixedLevel(int level) const {
    const Node* button = getLevelBtnWithLevel(level);
    return button ? button->position() : Vec2{};
}

// On a map 5000 high with a view of 1000, a level at y 2600 gives -2100. The scroll ends at 4000,
// or at 3000 with the endless area, and a level of another chapter gives 0, the foot of the map.
Vec2 LayerScrollMap::getMapPosWithFixedLevel(int level) const {
    const float view = VisibleRect::getVisibleSize().height;
    const float highest = mapSize().height - (m_endlessButton ? 2 : 1) * view; // short of the endless area
    return {0, -std::max(0.0f, std::min(getPosWithFixedLevel(level).y - view / 2, highest))};
}

Vec2 LayerScrollMap::offsetAt(float scroll) const {
    return {0, -std::max(0.0f, std::min(scroll, mapSize().height - VisibleRect::getVisibleSize().height))};
}

// The level stands in the middle of the screen, or below the side buttons that would cover it there.
float LayerScrollMap::scrollToLevel(int level) const {
    constexpr float kHeadRoom = 170, kLowest = 110;
    const Vec2 place = getPosWithFixedLevel(level);
    const float middle = VisibleRect::getVisibleSize().height / 2;
    // The room under the side buttons, less 170. With half the screen at 1000, buttons that end
    // 900 above the bottom leave 730, and the level shows at that height; an end at 250 leaves 80,
    // which is too little, so it goes to the middle.
    const float free =
        StageConstantUI::getInstance()->endOfColumnOver(place.x) - VisibleRect::bottom().y - kHeadRoom;
    return place.y - (free < kLowest ? middle : std::min(free, middle));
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
        // With a page 2000 high and a screen from 0 to 1800, scenery counts as in view while its y
        // is between -1800 and 2800.
        const bool inView = y + 0.9f * page >= bottom && y - 0.5f * page <= top;
        if (inView == scenery->visible()) continue;
        scenery->setVisible(inView);
        inView ? scenery->resume() : scenery->pause();
    }
}
