// The heads of the player and of friends, and the player's step to a new level.

#include <algorithm>

#include "events/pass/UserDataActivitySorbelPass.h"
#include "gamedata/DataGame.h"
#include "map/HeadPicture.h"
#include "map/MapLayouts.h"
#include "map/chapter/LayerScrollMap.h"
#include "map/overlay/StageConstantUI.h"
#include "map/scene/CSceneStage.h"
#include "map/scene/MapPopups.h"
#include "social/FacebookData.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"

using namespace ui;

// Puts the heads of the player and of friends above the level buttons and walks the player's head
// to a newly reached level. The two update methods take the old heads away and build new ones from
// the save, with addHead placing each around headPlace. showLevelUnlock closes touch and moves the
// head that updateSelfPicture has already set on the new level, so that must have run before.
// finishLevelUnlock then either drops the gift box or gives touch back and shows the popups that
// are due.
Vec2 LayerScrollMap::headPlace(int level) const {
    return getPosWithFixedLevel(level) + Vec2{0, 120 * m_iconScale};
}

// The shift aside grows with the icons: 30 at an icon scale of 0.9 moves the head by 27.
Ui<HeadPicture> LayerScrollMap::addHead(HeadPicture* head, int level, float aside) {
    return m_scroll.add(head, getHeadOrderWithMapID(m_mapID))
        .at(headPlace(level) + Vec2{aside * m_iconScale, 0})
        .scale(0.5f * m_iconScale);
}

void LayerScrollMap::updateSelfPicture() {
    if (m_head) m_head->leaveParent();
    CDataSave& save = *CDataSave::getInstance();
    const int level = save.getCurrentMaxUnlockLevel();
    const HeadPicture::Look look{.head = save.getPlayerInfo().head_url,
                                 .self = true,
                                 .privileged = UserDataActivitySorbelPass::getInstance()->checkPrivilege()};
    // The head is made even if the level isn't on this map, and is then hidden; showLevelUnlock
    // uses m_head without a check.
    m_head = addHead(make<HeadPicture>(look), level).named("selfHead").shown(getLevelBtnWithLevel(level));
}

void LayerScrollMap::updateFirendsPicture() {
    constexpr float kApart = 60;
    constexpr size_t kCrowd = 3; // from so many friends on, a level shows two of them
    for (HeadPicture* head : m_friendHeads)
        head->leaveParent();
    // The heads have left the map, and hideFriendsPicture and showFriendsPicture would still go
    // through these pointers.
    m_friendHeads.clear();

    const CDataSave& save = *CDataSave::getInstance();
    const bool passRuns = UserDataActivitySorbelPass::getInstance()->checkInActivityTime();
    for (const auto& [level, friends] : save.getFriendsMaxLevel()) {
        // The player's own head or a gift box already has the place above such a level. The search
        // needs m_giftLevels in rising order.
        const bool taken =
            level == save.getCurrentMaxUnlockLevel() || std::ranges::binary_search(m_giftLevels, level);
        // Friends may be on levels of other chapters, which have no button here.
        if (taken || friends.empty() || !getLevelBtnWithLevel(level)) continue;
        const size_t count = friends.size() < kCrowd ? 1 : 2;
        for (size_t i = 0; i < count; ++i) {
            const HeadPicture::Look look{.head = friends[i].headPicture,
                                         .privileged = passRuns && friends[i].levelFlag};
            // The tag is how heads are found again by level when they are hidden and shown.
            m_friendHeads.push_back(addHead(make<HeadPicture>(look), level, rowX(i, count, kApart, 0))
                                        .tagged(level)
                                        .named("friendHead"));
        }
    }
}

void LayerScrollMap::hideFriendsPicture(int level) {
    for (HeadPicture* head : m_friendHeads)
        if (head->tag() == level) head->setVisible(false);
}

void LayerScrollMap::showFriendsPicture(int level) {
    for (HeadPicture* head : m_friendHeads)
        if (head->tag() == level) head->setVisible(true);
}

void LayerScrollMap::showLevelUnlock() {
    constexpr float kWait = 0.5f, kWalk = 1;
    const int level = CDataSave::getInstance()->getCurrentMaxUnlockLevel();
    CSceneStage::getInstance()->closeTouch();
    StageConstantUI::getInstance()->hideSideButtonDirectly();
    // The player's head sets out from the level before, where friends' heads would be in its way.
    hideFriendsPicture(level - 1);
    if (!CDataGame::getInstance()->getStageAward(level).empty()) prepareUnlockBox(level);

    // The head already stands on the new level, so its place is the goal, read before it is moved
    // back.
    const Vec2 goal = m_head->position();
    const Vec2 belowScreen = m_head->parent()->toLocal(VisibleRect::bottom() - Vec2{0, 100});
    // On the first level of a chapter the level before has no button here, so the head comes in
    // from 100 below the screen.
    m_head->setPosition(getLevelBtnWithLevel(level - 1) ? headPlace(level - 1) : belowScreen);
    play(m_head, {kWait, ease(SineInOut, moveTo(kWalk, goal))});
    // Runs on the layer for 0.5 + 1 seconds, as long as the head's wait and walk together.
    play(this, {kWait + kWalk, [this, level] { finishLevelUnlock(level); }});
}

void LayerScrollMap::finishLevelUnlock(int level) {
    showFriendsPicture(level - 1);
    if (m_unlockBox) {
        m_waitingForAward = true;
        // Touch stays closed and the side buttons hidden on this way out; showLevelAward opens
        // touch once the box is open.
        return handleOpenGiftBox();
    }
    CSceneStage::getInstance()->openTouch();
    StageConstantUI::getInstance()->showSideButtonAnimate();
    showPopupsDueOnMap(true);
}
