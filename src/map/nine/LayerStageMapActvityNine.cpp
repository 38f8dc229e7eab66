#include "map/nine/LayerStageMapActvityNine.h"

#include <algorithm>
#include <utility>

#include "core/Constants.h"
#include "events/minor/UserDataActivityNine.h"
#include "gamedata/AppRecords.h"
#include "gamedata/PlayedLevel.h"
#include "map/MapShows.h"
#include "map/scene/CSceneStage.h"
#include "map/scene/MapPopups.h"
#include "platform/StatisticManager.h"
#include "ui/Sounds.h"
#include "ui/resources/SpriteFactory.h"

using namespace ui;
using engine::Button;

namespace {

constexpr char kLayerName[] = "LayerStageMapActvityNine";
constexpr char kStarName[] = "starSprite";
constexpr char kSceneryAtlas[] = "spine_branch_map_#0.atlas";
constexpr float kGardenHeight = 2255;
constexpr Size kOverhang{400, 300}; // seen only while a finger pulls beyond the ends
constexpr int kBackgrounds = 3;
constexpr float kStarScale = 0.8f;
constexpr float kCalm = 0.5f; // seconds from the entry's animation to the first touch
constexpr TextStyle kNumber{.font = Font_SYS_ArialBoldMT, .size = 60, .outline{0x455459FF, 5}};

UserDataActivityNine& nine() {
    return *UserDataActivityNine::getInstance();
}

// Unlike std::clamp it bears limits that cross, as they do on a screen wider than the garden.
float within(float value, float low, float high) {
    return std::min(std::max(value, low), high);
}

} // namespace

bool LayerStageMapActvityNine::init() {
    setName(kLayerName);
    nine().recordJoin();
    loadSheet("activity_nine_#0");
    resourceLoad("", "spine_gamemap_girl_#0.webp");
    resourceLoad("", "spine_gamemap_activitynine_#0.webp");
    m_lastEnteredLevel = std::exchange(DataActivityNine.showLevel, 0);
    const int newStars = std::exchange(DataActivityNine.lastStarGain, 0);

    initUI();
    updateLevelBtn(nine().maxUnlockLevel());
    setMovePos();
    setCurrentLevelEffect(nine().maxUnlockLevel());
    playEntry(newStars);

    m_cycle = DataActivityNine.cycle;
    every(1, "eventEnd", [this](float) { leaveAfterEvent(); });
    listen(this, Msg_StoryPlayEnd,
           [this] { play(this, {tryShowStoryChangeBg() ? 1 : 0, [this] { tryClaimAward(); }}); });
    listen(this, Msg_FullScreenAwardClaim, [this] { tryShowStory(); });
    listen(this, Msg_ExceptionConfirm, [this] {
        if (std::exchange(m_retryOnConfirm, false)) tryShowStory();
    });
    return true;
}

// ---- building

void LayerStageMapActvityNine::initUI() {
    const Size view = VisibleRect::getVisibleSize();
    m_scroll = Ui{this}.add(make<ScrollView>(view, ScrollView::Direction::Both));
    m_scroll.anchor(0, 0).at(VisibleRect::leftBottom())->setDelegate(this);
    addGarden();

    for (int level = 1; level <= DataActivityNine.totalLevel; ++level)
        addLevelButton(level);
    m_currentEffect = m_garden.skeleton("spine_branch_button").z(6).named("currentLevel").shown(false);
    m_currentNumber = m_currentEffect.label(plain(""), kNumber);
    follow(m_currentNumber, m_currentEffect, "control_shuzi", {5, 0});

    addDoors();
    setCurrentStory();
    addGiftButtons();
    applyLayout(this, kLayerName);
    addGiftBoxes();
    setCurrentGift();
    m_scroll->setScale(std::max(1.0f, view.height / kGardenHeight));
}

void LayerStageMapActvityNine::addGarden() {
    m_garden = m_scroll.group();
    const auto addLarge = [this](const std::string& picture) { // counted, so that it goes with the garden
        resourceLoad("", Common::SpriteFactory::GenResName(picture));
        return m_garden.picture(picture);
    };
    float width = 0;
    for (int i = 1; i <= kBackgrounds; ++i)
        width += addLarge(filled("single/branch_map_%d.png", i))
                     .anchor(0, 0)
                     .at(width, 0)
                     .z(3)
                     ->contentSize()
                     .width;

    const Size inner{width - kOverhang.width, within(VisibleRect::getVisibleSize().height,
                                                     kGardenHeight - kOverhang.height, kGardenHeight)};
    m_margin = Vec2{width - inner.width, kGardenHeight - inner.height} / 2;
    m_scroll->setInnerSize(inner);
    m_garden.sized({width, kGardenHeight}).at(-m_margin);

    const auto sky = addLarge("single/branch_sky.png").anchor(0, 1).at(0, kGardenHeight).z(1);
    sky.scale(width / sky->contentSize().width);
    perform(m_garden.skeleton("spine_branch_cloud", kSceneryAtlas).centred().z(2), "", "breath");
    perform(m_garden.skeleton("spine_branch_map", kSceneryAtlas).centred().z(kDecorationZ), "", "breath");
}

void LayerStageMapActvityNine::addLevelButton(int level) {
    const auto button = m_garden.add(
        make<Button>(Button::Pictures::fromFrames("level_Unlock.png", {}, "level_Lock.png")), 1000);
    button.title(plain(level), kNumber, {95, 100}).tagged(level).layout(filled("level_btn_%d", level));
    button->setPassOpacity(true);
    button->setSwallows(false);
    button->setHandler([this](Button* sender, Button::Event event) { selectLevelCallback(sender, event); });
    m_levelButtons.push_back(button);
}

Ui<Button> LayerStageMapActvityNine::levelButton(int level) const {
    return level >= 1 && level <= int(m_levelButtons.size()) ? m_levelButtons[level - 1] : nullptr;
}

void LayerStageMapActvityNine::updateLevelBtn(int reached) {
    for (const Ui<Button> button : m_levelButtons) {
        button->setEnabled(button->tag() <= reached);
        if (const int stars = nine().getStarWithLevel(button->tag()); stars >= 1 && stars <= 3)
            button.picture(filled("star%d.png", stars)).at(96, 20).scale(kStarScale).named(kStarName);
    }
}

void LayerStageMapActvityNine::setCurrentLevelEffect(int level) {
    const auto button = levelButton(level);
    const bool toWin = button && nine().getStarWithLevel(level) == 0;
    m_currentEffect->setVisible(toWin);
    if (!toWin) return;
    perform(m_currentEffect.at(button->position() - Vec2{0, 15}).scale(button->scale()), "", "normal");
    m_currentNumber->setString(std::to_string(level));
    button->setOpacity(0);
}

// ---- scrolling and taps

void LayerStageMapActvityNine::setMovePos() {
    m_focusLevel = m_lastEnteredLevel != 0 ? m_lastEnteredLevel : nine().maxUnlockLevel();
    const Node* button = levelButton(m_focusLevel);
    if (!button) return;
    const Vec2 offset = m_scroll->offset();
    const float offCentre = m_garden->toWorld(button->position()).x - VisibleRect::center().x;
    m_scroll->setOffset({within(offset.x - offCentre, m_scroll->lowestOffset().x, 0), offset.y});
}

void LayerStageMapActvityNine::scrollViewDidScroll(ScrollView*) {
    const Vec2 offset = m_scroll->offset();
    m_scroll->setOffset({within(offset.x, m_scroll->lowestOffset().x - m_margin.x, m_margin.x),
                         within(offset.y, -m_margin.y, m_margin.y)});
}

void LayerStageMapActvityNine::selectLevelCallback(Button* button, Button::Event event) {
    if (m_inputLocked) return;
    if (event == Button::Event::Began) playSound(kButtonSound);
    if (event != Button::Event::Released) return;
    StatisticManager::getInstance()->statisticButtonClick(button->name());
    openLevelOnMap(button->tag(), StageType_ActivityNine);
}

void LayerStageMapActvityNine::leaveAfterEvent() const {
    if (DataActivityNine.cycle == m_cycle && nine().isOpen(1)) return;
    CSceneStage& map = *CSceneStage::getInstance();
    if (DataCommon.modalLayers == 0 && map.getTouchEnable()) map.switchEnterNormalStageLayer();
}

// ---- back from a level

void LayerStageMapActvityNine::playEntry(int newStars) {
    const bool newLevel = std::exchange(shownMap.needPlayLevelUnlock, false);
    const float seconds = newLevel ? playUnlockLevelAnimate() : newStars >= 1 ? playNewGetStarAnimate() : 0;
    CSceneStage::getInstance()->closeTouch();
    m_inputLocked = true;
    play(this, {seconds + kCalm, [this] {
                    CSceneStage::getInstance()->openTouch();
                    m_inputLocked = false;
                    if (!tryShowStory()) tryClaimAward();
                }});
}

float LayerStageMapActvityNine::playUnlockLevelAnimate() {
    const int level = nine().maxUnlockLevel();
    const Ui<Button> won = levelButton(level - 1), next = levelButton(level);
    if (!won || !next || !won->child(kStarName) || !m_currentEffect->visible()) return 0;

    next.opacity(255)->setEnabled(false);
    m_currentEffect->setVisible(false);
    const float seconds = playStarUp(won->child(kStarName), nine().getStarWithLevel(level - 1), kStarScale);
    play(this, {seconds, [this, level] { setCurrentLevelEffect(level); }, kCalm,
                [next] { next->setEnabled(true); }});
    return seconds;
}

float LayerStageMapActvityNine::playNewGetStarAnimate() {
    const Node* button = levelButton(m_focusLevel);
    Node* stars = button ? button->child(kStarName) : nullptr;
    return stars ? playStarUp(stars, nine().getStarWithLevel(m_focusLevel), 1) : 0;
}
