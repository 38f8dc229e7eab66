// How a chapter is built: pages, levels, and the ways out at both ends.

#include "base/random.h"
#include "events/minor/UserDataActivityUnlimitModel.h"
#include "events/race/UserDataActivityChase.h"
#include "gamedata/DataGame.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/SorbelMatchCommon.h"
#include "map/MapLayouts.h"
#include "map/chapter/LayerScrollMap.h"
#include "storage/DataSave.h"
#include "ui/nodes/ElasticSprite.h"
#include "ui/resources/SpriteFactory.h"

using namespace ui;
using engine::Button;

namespace {

// Builds a chapter from the bottom up: a foot page without levels, the pages of levels, one more
// page if room is lacking, and then the ways out. initUI leads, and its order matters, as scales
// come before pages and level buttons before whatever asks for a level's position. addPage and
// addLevelPages each answer the top of what they laid, which is the bottom of the next page. The
// first scroll comes after the endless area, because that changes the map's height, and friends'
// heads come after the gift boxes, whose levels they leave out.
constexpr float kSmallestIconScale = 0.9f;
constexpr float kFirstFootTop = 220, kFootTop = 400;    // how much shows below the pages of levels
constexpr float kRoomAbove = 630, kRoomAboveLast = 800; // from the last level to the top
constexpr float kCloudFromArrow = 430;
// Looks of a page's scenery. The usual one is the land's landmark, which comes on the first page of levels
// and then on every third; between them lie smaller sights.
constexpr Name kSights[] = {"second", "third", ""};

constexpr TextStyle kLevelNumber{.font = Font_TTF_FZCY, .size = 72};
constexpr uint32_t kLockedEdge = 0x005AA2DF, kHardEdge = 0x7D0E72FF, kOpenEdge = 0x1D6C08FF;
constexpr TextStyle kChapterName{.size = 34, .color = 0xFDF0E3FF, .outline{0x834628FF, 2}};

Ui<ElasticSprite> addCloud(Ui<ScrollView> map) {
    return map.add(
        ElasticSprite::create(Common::SpriteFactory::GenResName("single/gamemap_new_icon_cloud.png")),
        MapZ::Cloud);
}

Ui<ElasticSprite> addCloudOfArrow(Ui<ScrollView> map) {
    const auto cloud = addCloud(map);
    cloud->setBounceFrequency(3);
    cloud->setBounceAmplitude(0.01f);
    return cloud;
}

} // namespace

void LayerScrollMap::initUI(bool rebuilt) {
    const Size view = VisibleRect::getVisibleSize();
    // Fills m_firstLevel and m_lastLevel, which the pages and both ends go by.
    CDataGame::getInstance()->getStartEndLevelWithChapter(m_chapter, m_firstLevel, m_lastLevel);
    m_mapID = getMapIDWithChapter(m_chapter);
    m_mapScale = view.width / kMapPage.width;
    // Pages shrink with a narrow screen, but icons stop at 0.9: at a map scale of 0.75 they keep
    // 0.9, and at 1.2 both are 1.2.
    m_iconScale = std::max(m_mapScale, kSmallestIconScale);

    m_scroll = Ui{this}.add(make<ScrollView>(view)).anchor(0, 0).at(VisibleRect::leftBottom());
    m_scroll->setBounce(false);
    m_scroll->setDelegate(this);

    const float footTop = m_chapter == 1 ? kFirstFootTop : kFootTop;
    // The foot page is pushed down until only footTop of it shows. Scaled to a height of 1500 with
    // a footTop of 400, it starts at -1100.
    const float pagesTop = addLevelPages(addPage(footTop - kMapPage.height * m_mapScale));
    const bool lastChapter = m_chapter == CDataGame::getInstance()->getTotalChapterNum();
    const float top = getPosWithFixedLevel(m_lastLevel).y + (lastChapter ? kRoomAboveLast : kRoomAbove);
    // With the last level at 3000 and 630 of room, the map ends at 3630. Pages that reach 3400
    // need one more; pages that reach 3700 don't, and the inner size cuts off the rest.
    if (pagesTop < top) addPage(pagesTop);
    m_scroll->setInnerSize({view.width, top});

    if (m_chapter > 1) addBottomEnd(footTop);
    if (lastChapter) {
        const auto cloud = addCloud(m_scroll).z(MapZ::TopCloud);
        cloud.at(view.width / 2, top - 0.4f * cloud->contentSize().height);
        // Needs the inner size set above, since it stacks its picture on the map's height and then
        // makes the map higher.
        tryAddUnlimiteModelLayer();
    } else {
        addTopEnd();
    }

    jumpTo(offsetAt(firstScroll(rebuilt)));
    updateSelfPicture();
    updateFirendsPicture();

    const UserDataActivityChase& chase = *UserDataActivityChase::getInstance();
    if (chase.checkShowIcon() || chase.checkGetGift())
        play(m_scroll, {0.1, [this] { showChaseGirlAtLevel(DataChase.shown_level, false); }});
}

// Answers the page's top.
float LayerScrollMap::addPage(float bottom) {
    const auto page = m_scroll.picture(SorbelMatchCommon::getMapBgWithID(m_mapID));
    // Each page lies behind the one below it, as z falls with the count. The count goes up here,
    // before the scenery is chosen from it.
    page.anchor(0, 0).at(0, bottom).scale(m_mapScale).z(MapZ::FootPage - m_pageCount++).tagged(m_mapID);

    std::string json, atlas;
    SorbelMatchCommon::getMapSpineWithID(m_mapID, json, atlas);
    // An empty name means that this land has no scenery.
    if (!json.empty()) {
        // The count is 1 on the foot page, which gives "third"; the first page of levels has 2 and
        // gets the empty name, the next has 3 and gets "second", and then it starts over.
        const Name sight = kSights[m_pageCount % std::size(kSights)];
        const auto scenery = m_scroll.skeleton(json, atlas, sight).scale(m_mapScale);
        // The scenery is placed by the page's middle, half a scaled page from its corner.
        scenery.at(Vec2{0, bottom} + UiUtils::sizeToVec2(kMapPage) * (m_mapScale / 2));
        scenery.z(getSpineOrderWithMapID(m_mapID) - int(m_scenery.size()));
        perform(scenery, "", "breath");
        m_scenery.push_back(scenery);
    }
    return bottom + page->contentSize().height * m_mapScale;
}

// Answers the top of the last one.
float LayerScrollMap::addLevelPages(float bottom) {
    const std::vector<Vec2> spots = getLevelBtnPosWithID(m_mapID);
    // Without spots no level would ever be placed and the loop wouldn't end, so it isn't entered.
    // With 8 spots, 20 levels take three pages, the last of which holds 4.
    for (int level = m_firstLevel; level <= m_lastLevel && !spots.empty();) {
        // Kept before bottom moves on to the page's top, because the spots count from the page's
        // lower corner.
        const Vec2 corner{0, bottom};
        bottom = addPage(bottom);
        for (size_t i = 0; i < spots.size() && level <= m_lastLevel; ++i)
            addLevel(level++, corner + spots[i] * m_mapScale);
    }
    return bottom;
}

void LayerScrollMap::addLevel(int level, Vec2 place) {
    const CDataGame& game = *CDataGame::getInstance();
    const CDataSave& save = *CDataSave::getInstance();
    const bool hard = game.isDiffcultLevel(level), open = level <= save.getCurrentMaxUnlockLevel();

    const auto pictures = Button::Pictures::fromFrames(
        hard ? "gamemap_new_icon_hard.png" : "gamemap_new_icon_pass.png",
        hard ? "gamemap_new_icon_hard1.png" : "gamemap_new_icon_pass1.png", "gamemap_new_icon_notpass.png");
    const auto button = m_scroll.add(make<Button>(pictures), MapZ::LevelButton);
    // The tag is the level.
    button.at(place).scale(m_iconScale).tagged(level).named(filled("levelBtn_%d", level));
    // As with the gift boxes, a drag of the map may begin on a button.
    button->setSwallows(false);
    button->setEnabled(open);
    button->setHandler([this](Button* sender, Button::Event event) { selectLevelCallback(sender, event); });
    m_levelButtons.push_back(button);

    if (hard) button.picture("gamemap_new_icon_hardlabel.png").centred();
    // Any other count, such as 0, leaves the button without stars.
    if (const int stars = save.getStageStar(level); stars >= 1 && stars <= 3)
        button.picture(filled("gamemap_new_icon_star%d.png", stars)).centred();

    const uint32_t edge = !open ? kLockedEdge : hard ? kHardEdge : kOpenEdge;
    // The number is added to the map and not to the button, so it takes its own place and scale.
    // From 1000 on it shrinks to 0.8 of the icon scale, which makes 0.72 of 0.9.
    m_scroll.label(plain(level), kLevelNumber.edged(edge, 3, -10))
        .at(place + Vec2{0, 0.17f * button->contentSize().height * m_mapScale})
        .scale(m_iconScale * (level > 999 ? 0.8f : 1))
        .z(MapZ::LevelNumber);

    // Levels already open get no box here; the one just reached gets its own from
    // prepareUnlockBox.
    if (!open && !game.getStageAward(level).empty()) addGiftBox(level);
}

void LayerScrollMap::addBottomEnd(float footTop) {
    constexpr int kCloudDrift = 262;
    const Vec2 place{mapSize().width / 2, footTop - 120};
    addArrow("gamemap_send_2.png", -1).at(place).named(filled("lastChapterBtn_%d", m_chapter));
    // With below(524) answering 0 to 523, the cloud stands between 262 right and 261 left of the
    // arrow. Its height is 280 - 430 = -150, under the map's lower edge.
    addCloudOfArrow(m_scroll).at(
        place + Vec2{float(kCloudDrift - engine::Random::below(2 * kCloudDrift)), -kCloudFromArrow});
}

void LayerScrollMap::addTopEnd() {
    // The last level must be won, not just reached: in a chapter that ends at 20, the way opens
    // once 21 is unlocked.
    const bool open = CDataSave::getInstance()->getCurrentMaxUnlockLevel() > m_lastLevel;
    const Vec2 place{mapSize().width / 2,
                     getPosWithFixedLevel(m_lastLevel).y + 300 - UiUtils::getNotchTopWithFactor() / 2};
    const auto arrow = addArrow(open ? "gamemap_send_1.png" : "gamemap_send_3_lock.png", 1);
    arrow.at(place).named(filled("nextChapterBtn_%d", m_chapter))->m_bEnable = open;
    // Without a notch, the cloud's place is 300 + 430 = 730 above the last level, which is 100
    // beyond the map's top at 630. It is turned round to face down.
    addCloudOfArrow(m_scroll).at(place + Vec2{0, kCloudFromArrow}).rotated(180);
}

// The step is -1 or 1 and leads to both the chapter and its name. That chapter has to exist, so
// initUI adds no bottom end to the first chapter and no top end to the last.
Ui<WbxButton> LayerScrollMap::addArrow(Name picture, int step) {
    const auto arrow =
        m_scroll.button(picture, [this, step] { gotoFixedChapterScrollMap(m_chapter + step); });
    arrow.inList().z(MapZ::Arrow);
    const std::string name = getMapNameWithMapID(getMapIDWithChapter(m_chapter + step));
    arrow.add(createRefreshLabelWithInfo(name, kChapterName)).atShare(0.5f, 0.6f);
    return arrow;
}

// How far up the map opens, before its ends are minded.
float LayerScrollMap::firstScroll(bool rebuilt) {
    const float view = VisibleRect::getVisibleSize().height, top = mapSize().height - view;
    const float atLevel = scrollToLevel(DefaultShow_LevelID);
    // Without the endless area there is nothing above to open at.
    if (!m_endlessButton) return atLevel;

    UserDataActivityUnlimitModel& endless = *UserDataActivityUnlimitModel::getInstance();
    const bool fromEndless = DefaultShow_StageType == StageType_Unlimit;
    // No ride is due. The map opens at the top for a player who comes from the endless mode or
    // from the very last level, and otherwise at the level.
    if (!endless.checkToUnlimitLevelLayer()) {
        const bool fromLastLevel =
            DefaultShow_StageType == StageType_Normal &&
            DefaultShow_LevelID == CDataGame::getInstance()->getTotalLevelCurrentVersion();
        return fromEndless || fromLastLevel ? top : atLevel;
    }
    if (fromEndless) {
        // Coming from the endless mode counts as the visit, so it is recorded without the ride and
        // the greeting.
        endless.recordToUnlimitLevelLayer();
        return top;
    }
    if (rebuilt) gotoUnlimitModelLayer();
    // One screen below the top, the place from which gotoUnlimitModelLayer starts its rise, so the
    // jump in initUI doesn't disturb it.
    return top - view;
}
