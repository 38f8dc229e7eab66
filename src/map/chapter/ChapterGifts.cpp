// The boxes on levels that carry an award. They only show it: the save has granted it with the win.

#include "core/text/Text.h"
#include "gamedata/DataGame.h"
#include "map/MapLayouts.h"
#include "map/MapShows.h"
#include "map/chapter/LayerScrollMap.h"
#include "map/scene/CSceneStage.h"
#include "map/scene/MapPopups.h"
#include "platform/StatisticManager.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "popups/awards/PopupLayerAward.h"
#include "social/SorbelFacebookManager.h"
#include "storage/DataSave.h"
#include "ui/Sounds.h"

using namespace ui;
using engine::Button;

namespace {

// Shows award boxes on levels, and drops one when the player reaches its level. A box from
// addGiftBox can be tapped and opens a popup that tells what is inside. For a level just reached,
// prepareUnlockBox hides a box on the scene and may put a picture of it on the map;
// handleOpenGiftBox then takes the picture away, drops the box and ends in showLevelAward, which
// opens touch. prepareUnlockBox has to come first, as the award is read from its box.
constexpr float kAboveButton = 50;
constexpr int kSharedAbove = 20; // earlier gifts are no news
constexpr int kUnlockBoxZ = 6;   // on the scene

// Any quality other than 2 gets box 1. The number picks both the picture on the map and the
// skeleton's look, so the two match.
int boxNumber(int level) {
    return CDataGame::getInstance()->getStageAwardQuality(level) == 2 ? 2 : 1;
}

std::string boxPicture(int level) {
    return filled("gamemap_new_icon_box_%d.png", boxNumber(level));
}

void breathe(Node* box) {
    constexpr float kQuick = 0.25f, kSlow = 1.0f / 3;
    // Width and height add up to 2 in each step, as in 0.92 and 1.08, so the box gives one way
    // what it takes the other. The round ends at 1 after about 1.4 seconds and joins its own
    // start.
    box->run(
        forever(steps({scaleTo(kQuick, 0.92f, 1.08f), scaleTo(kQuick, 1.07f, 0.93f),
                       scaleTo(kQuick, 0.95f, 1.05f), scaleTo(kSlow, 1.04f, 0.96f), scaleTo(kSlow, 1)})));
}

void showLevelAward(const std::string& award) {
    const int level = CDataSave::getInstance()->getCurrentMaxUnlockLevel();
    CSceneStage::getInstance()->openTouch();
    // The last argument is false up to level 20 and true from 21 on.
    showAwardOnMap(award, ShareDialog_LevelGift, level > kSharedAbove);
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_GiftLevel, {level});
}

} // namespace

void LayerScrollMap::addGiftBox(int level) {
    const auto box =
        m_scroll.add(make<Button>(Button::Pictures::fromFrames(boxPicture(level))), MapZ::GiftBox);
    box.at(getPosWithFixedLevel(level) + Vec2{0, kAboveButton * m_mapScale}).scale(m_iconScale);
    // clickGiftCallback reads the level back from the tag and reports the name to the statistics.
    box.tagged(level).named(filled("giftBox_%d", level));
    // The touch goes on to the map as well, so a drag may begin on a box.
    box->setSwallows(false);
    box->setHandler([this](Button* sender, Button::Event event) { clickGiftCallback(sender, event); });
    breathe(box);
    // Must stay in rising order, because updateFirendsPicture does a binary search in it.
    // addLevelPages adds levels from the lowest up.
    m_giftLevels.push_back(level);
}

void LayerScrollMap::clickGiftCallback(Button* box, Button::Event event) {
    // The sound comes with the press, but a press that doesn't end in a release opens nothing.
    if (event == Button::Event::Began) playSound(kButtonSound);
    if (event != Button::Event::Released) return;
    StatisticManager::getInstance()->statisticButtonClick(box->name());
    const int level = box->tag();
    const std::string tip =
        dk::replace_all_distinct(translated("map.gift.tips"), "[I]", std::to_string(level));
    addToMap(PopupLayerAward::create(CDataGame::getInstance()->getStageAward(level), 2, tip));
}

void LayerScrollMap::prepareUnlockBox(int level) {
    resourceLoad("", "map_box#0.webp");
    const auto box = Ui{CSceneStage::getInstance()}.skeleton("map_box", "map_box#0.atlas",
                                                             filled("box%d", boxNumber(level)));
    // The name carries the award to handleOpenGiftBox.
    box.z(kUnlockBoxZ).tagged(level).named(CDataGame::getInstance()->getStageAward(level)).shown(false);
    perform(box, "", "breath");
    m_unlockBox = box.get();

    // Without a button for this level on the map, there is no place for the picture, and the
    // scene's box does alone.
    if (!getLevelBtnWithLevel(level)) return;
    m_unlockBoxOnMap = m_scroll.picture(boxPicture(level))
                           .at(getPosWithFixedLevel(level) + Vec2{0, kAboveButton})
                           .z(MapZ::GiftBox)
                           .get();
    breathe(m_unlockBoxOnMap);
}

void LayerScrollMap::handleOpenGiftBox() {
    if (m_unlockBoxOnMap) m_unlockBoxOnMap->leaveParent();
    // The award is taken from the name before the drop begins, so the callback captures neither
    // the box nor this layer.
    dropGift({.box = m_unlockBox,
              .shade = Ui{CSceneStage::getInstance()}.shade(kGiftShade).z(CSceneStage::kPopupZ),
              .fallSeconds = 0.5f,
              .opening = "open",
              .opened = "",
              .openSeconds = 1.3f,
              .then = [award = m_unlockBox->name()] { showLevelAward(award); }});
}
