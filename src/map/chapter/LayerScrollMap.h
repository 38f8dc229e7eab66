#pragma once

#include <vector>

#include "engine/widgets/button.h"
#include "engine/widgets/scroll_view.h"
#include "ui/Kit.h"
#include "ui/nodes/ControlResourceLayer.h"
#include "ui/nodes/RefreshLanguageUI.h"

class HeadPicture;

// The map of the numbered levels, one chapter at a time: pages stacked from the bottom up, with a road of
// buttons on them. It lives in CSceneStage. The comments name the source file of each group.
//
// All that is on the pages may be built anew at any moment, so whatever locks the touches runs its last step
// on this layer.
class LayerScrollMap : public ControlResourceLayer,
                       public engine::ScrollViewDelegate,
                       public RefreshLanguageUI {
public:
    // --- LayerScrollMap.cpp: taps, scrolling, other chapters ---
    bool init() override;
    void cleanup() override;
    void scrollViewDidScroll(ScrollView*) override;
    void gotoFixedChapterScrollMap(int chapter);
    void resetMap();
    int getLastLevel() const { return m_lastLevel; }

    Node* getLevelBtnWithLevel(int level) const;   // null for a level of another chapter
    Vec2 getPosWithFixedLevel(int level) const;    // then the origin
    Vec2 getMapPosWithFixedLevel(int level) const; // the offset that shows it in the middle

    // --- ChapterHeads.cpp ---
    void showLevelUnlock();

    // --- ChapterRival.cpp ---
    bool showChaseGirlAtLevel(int level, bool scrollTo); // true: she or her badge shows
    bool moveChaseGirl(int from, int to);
    void removeChaseGirl();

    // --- ChapterEndless.cpp ---
    void tryAddUnlimiteModelLayer();
    void setUnlimitLevelShow(int level, bool animate);
    void gotoUnlimitModelLayer();

private:
    // --- LayerScrollMap.cpp ---
    void hearMessages();
    void selectLevelCallback(engine::Button* button, engine::Button::Event event);
    static bool greetBeforeLevel(); // whether it does
    void showChosenLevel();
    void loadChapter(int chapter);
    Vec2 offsetAt(float scroll) const; // within the map's ends
    float scrollToLevel(int level) const;
    void jumpTo(Vec2 offset);
    void updateSpineVisiable();
    Size mapSize() const { return m_scroll->innerSize(); }

    // --- ChapterPages.cpp: the build ---
    void initUI(bool rebuilt);
    float addPage(float bottom);
    float addLevelPages(float bottom);
    void addLevel(int level, Vec2 place);
    void addBottomEnd(float footTop);
    void addTopEnd();
    ui::Ui<WbxButton> addArrow(ui::Name picture, int step);
    float firstScroll(bool rebuilt);

    // --- ChapterHeads.cpp ---
    void updateSelfPicture();
    void updateFirendsPicture();
    void hideFriendsPicture(int level);
    void showFriendsPicture(int level);
    ui::Ui<HeadPicture> addHead(HeadPicture* head, int level, float aside = 0);
    Vec2 headPlace(int level) const;
    void finishLevelUnlock(int level);

    // --- ChapterGifts.cpp ---
    void addGiftBox(int level);
    void clickGiftCallback(engine::Button* box, engine::Button::Event event);
    void prepareUnlockBox(int level);
    void handleOpenGiftBox();

    // --- ChapterRival.cpp ---
    void addRival(int level);
    bool onLeftHalf(int level) const;
    Vec2 rivalPlace(int level) const;
    bool showChaseGirlAtNextMap();
    void leadBackFromRival();
    void hintChaseGirlAtNextMap();
    Node* addRivalBubble();
    void updateChaseGirl();

    // --- ChapterEndless.cpp ---
    void setEndlessFace(int level);

    // What is built. shownMap has the level that is wished for, which lies elsewhere while its chapter loads.
    int m_chapter = 0, m_firstLevel = 0, m_lastLevel = 0, m_mapID = 0;
    float m_mapScale = 0;  // of pages and places
    float m_iconScale = 0; // of what stands on them, which must not get too small for a finger
    int m_pageCount = 0;

    ui::Ui<ScrollView> m_scroll; // what is added to it goes into its content
    std::vector<Node*> m_scenery, m_levelButtons;
    std::vector<int> m_giftLevels;
    std::vector<HeadPicture*> m_friendHeads;
    HeadPicture* m_head = nullptr;
    ui::Weak<engine::Skeleton> m_unlockBox, m_rival, m_rivalBadge;
    ui::Weak<Node> m_unlockBoxOnMap;
    WbxButton* m_endlessButton = nullptr; // null without the endless area

    bool m_loadingChapter = false;
    bool m_waitingForAward = false;
};
