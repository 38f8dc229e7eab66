/*
 * Builds and runs the level's HUD: score and stars, moves or time, event counters, pause and skip.
 * init reads the star scores, builds the parts and adds the target banner. From then on
 * updateUIEachFrame compares the driver's moves or time with what was last shown and rewrites a
 * label only on a change. Between onEnter and onExit, messages drive the pause button and the
 * scene. Other code finds the HUD through s_instance, so that is set before the parts are built.
 */
#include "level/screens/scene/UIGameLayer.h"

#include <cmath>

#include "ads/AdsControler.h"
#include "base/log.h"
#include "board/config/MissionTypes.h"
#include "core/Constants.h"
#include "core/time/Time.h"
#include "engine/widgets/button.h"
#include "events/collection/UserDataActivityCollectPiece.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/Switches.h"
#include "level/GameDirector.h"
#include "level/screens/scene/Boosters.h"
#include "level/screens/scene/ShowTargetLayer.h"
#include "popups/guide/NoviceGuideManager.h"
#include "ui/resources/VoiceControl.h"

using namespace ui;

namespace {

constexpr TextStyle kTag{.font = Font_TTF_FZCY, .size = 30, .color = 0x58130AFF};
constexpr uint32_t kScoreColor = 0xFFE69FFF;
constexpr float kScoreScale = 0.4f;
constexpr int kFirstStarSound = 3;
constexpr int kFewMoves = 6; // the hints begin when the counter leaves this number

bool collectsPieces() {
    return UserDataActivityCollectPiece::getInstance()->checkCollectEnabel(false);
}

// Items that arrive during a pulse start no second one.
void countUp(Node* counter, int n) {
    auto* label = static_cast<Label*>(counter->child("labelNumber"));
    // The tag holds the number itself and the text only shows it. The counter's name serves as the
    // flag for a running pulse, and the number is raised before that flag is checked, so items
    // arriving during a pulse still count.
    label->setTag(label->tag() + n);
    label->setString(std::to_string(label->tag()));
    if (counter->name() == "action") return;
    counter->setName("action");
    play(counter, {scaleTo(0.1f, 1.05f), scaleTo(0.1f, 1), [counter] { counter->setName("stop"); }});
}

} // namespace

UIGameLayer::~UIGameLayer() {
    // Another HUD may have registered itself by now; its pointer must stay.
    if (s_instance == this) s_instance = nullptr;
}

// ---- building

bool UIGameLayer::init() {
    setName("UIGameLayer");
    s_instance = this;
    Play_GuideType = -1;
    // Has to come before initUI, because initScoreBar places the star marks by these scores.
    readStarScores();
    initUI();
    handleMissionLimitUpdate();
    add(make<ShowTargetLayer>());
    girlPlaySmile();
    m_GirlSprite->advance(0);
    return true;
}

// The names are bound to m_StarScores by reference, so the defaults land in the array. Without a
// level record and with all scores 0 they become 2000, 4000 and 10000, and the bar's maximum
// 10800. The extra 8% keeps the third star's mark short of the bar's end.
void UIGameLayer::readStarScores() {
    auto& [one, two, three] = m_StarScores;
    if (const auto* level = CDataGame::getInstance()->getPlayedStage())
        m_StarScores = {level->star1, level->star2, level->star3};
    if (one == 0) one = 2000;
    if (two == 0) two = 2 * one;
    if (three == 0) three = 5 * one;
    m_ScoreBarMax = int(three * 1.08);
}

void UIGameLayer::initUI() {
    initBanner();
    initButtons();
    initPropsUI();
    initTargetUI();
    updateTargetUI(0);
    initActivityUI();
    initGiftButton();
    if (Switch_Game_Test) initTestTools();
}

void UIGameLayer::initBanner() {
    const auto banner = m_ScorePanel = self().picture("new_scene_top_banner_bg.png").named("scorePanel");
    const float drop = 0.15f * banner->contentSize().height + 0.8f * UiUtils::getNotchTopWithFactor();
    banner.anchor(0.5f, 1).at(VisibleRect::top() - Vec2{0, drop});
    m_StepPanel = banner.picture("game_step_panel.png").at(194, 243).opacity(0);
    initScoreBar();

    const bool timed = GameDirector::getInstance()->getMissionLimitType() == MissionLimitTime;
    const TextStyle score = kNumber.colored(kScoreColor);
    banner.picture("new_scene_top_banner.png")
        .layout("limitTagSprite")
        .label(timed ? "scene_top_banner_times" : "new_scene_top_banner_moves", kTag)
        .centred();
    m_TimeLabel = banner.label(plain(""), kNumber).layout("m_TimeLabel").shown(timed);
    m_StepsLabel = banner.label(plain(""), kNumber).layout("m_StepsLabel").shown(!timed);
    const auto scoreTag = banner.label("game.score", score).layout("scoreTagLabel");
    m_ScoreLabel = banner.label(plain(0), score).named("scoreLabel");
    banner.picture("new_scene_top_banner_lv.png")
        .layout("levelPanel")
        .label(plain("Lv.%d", Play_LevelID), score)
        .centred()
        .scale(kScoreScale);
    engine::logLine("===>>> game_fatgirl");
    m_GirlSprite = banner.skeleton("game_fatgirl").layout("girlSprite");
    banner.picture("new_scene_top_banner.png")
        .layout("missionTagSprite")
        .label("new_banner_target", kTag)
        .centred();
    applyLayout(this, "UIGameLayer");

    // Done after applyLayout, since the score label is placed by the position that the layout
    // gives to scoreTag, just behind its scaled width.
    scoreTag.scale(kScoreScale);
    m_ScoreLabel.scale(kScoreScale)
        .anchor(0, 0.5f)
        .at(scoreTag->position() + Vec2{kScoreScale * scoreTag->contentSize().width + 4, 0});
    m_TimeLabel.scale(0.5f);
}

void UIGameLayer::initScoreBar() {
    const auto groove = m_ScorePanel.picture("new_scene_moves_bar_bg.png").layout("processBarBg");
    m_ScoreTimer = groove.add(make<engine::ProgressSprite>(Sprite::fromFrame("new_scene_moves_bar.png")))
                       .layout("m_ScoreTimer");
    m_ScoreTimer->setKind(engine::ProgressSprite::Kind::Bar);
    m_ScoreTimer->setMidpoint({0, 0.5f});
    m_ScoreTimer->setChangeRate({1, 0});
    for (size_t star = 0; star < m_StarSprites.size(); ++star) {
        // With the default scores the marks stand at about 0.19, 0.37 and 0.93 of the groove's
        // width, matching the percentage that updateScore sets.
        const double share = double(m_StarScores[star]) / m_ScoreBarMax;
        const auto mark =
            groove.picture("battlescene_empty_star.png").at(share * groove->contentSize().width, 0);
        m_StarSprites[star] =
            mark.picture("battlescene_top_star.png").named(filled("star%d", star + 1)).centred().shown(false);
    }
}

void UIGameLayer::initButtons() {
    m_PauseButton =
        self().button("battlescene_menu_button.png", [this] { gamePauseCallback(); }).named("pause_btn");
    m_PauseButton.at(VisibleRect::leftBottom() + UiUtils::sizeToVec2(m_PauseButton->contentSize()) * 0.7f +
                     Vec2{0, 0.5f * UiUtils::getNotchBottomWithFactor()});

    constexpr TextStyle kSkip{.size = 56, .color = 0xE9E9E9FF, .outline{0x823410FF, 4}};
    engine::Button* skip = UiUtils::createButton("common_btn_skip.png", {256, 90}, "tap_to_skip", kSkip);
    // Its visibility is also a state: updateSteps takes a visible skip button to mean that the
    // bonus is running and gives no hints.
    m_SkipButton = self().add(skip).named("skip_btn").at(VisibleRect::bottom() + Vec2{0, 260}).shown(false);
    perform(m_SkipButton.skeleton("spine_tx_commonskip").centred().z(-1), {}, "animation");
    skip->setHandler([](engine::Button* button, engine::Button::Event event) {
        if (event != engine::Button::Event::Released) return;
        engine::logLine("====== skipWhenComplete");
        button->setVisible(false);
        CSceneGame::getInstance()->skipWhenComplete();
        VoiceControl::shared()->stopAllEffect();
    });
}

void UIGameLayer::initActivityUI() {
    constexpr float kStep = 290;
    const auto makeCounter = [this](Name picture, Name text, float x) {
        const auto counter = self().picture(picture).at(VisibleRect::leftBottom() + Vec2{x, 260});
        counter.label(plain(text), kNumber).named("labelNumber").atShare(0.63f, 0.5f).tagged(0).scale(0.6f);
        return counter;
    };
    // x moves on only if the line counter is built: the piece counter stands at 490 beside it and
    // at 200 alone.
    float x = 200;
    if (DataCommon.lineCountsInLevel) {
        m_ActLineCounter = makeCounter("christmas_img_playing_collection.png", "", x);
        x += kStep;
    }
    if (collectsPieces()) m_ActPieceCounter = makeCounter("collectpiece_playing_collection.png", "0", x);
    if (m_ActLineCounter || m_ActPieceCounter) // they reach into the middle
        m_SkipButton.at(VisibleRect::rightBottom() + Vec2{-225, 260});
}

// ---- messages and the pause

void UIGameLayer::onEnter() {
    StatisticsLayer::onEnter();
    dk::MessageCenter::getInstance()->addObserver(this, "");
}

void UIGameLayer::onExit() {
    dk::MessageCenter::getInstance()->removeObserver(this);
    engine::logLine("====== UIGameLayer::onExit()");
    if (s_instance == this) s_instance = nullptr;
    StatisticsLayer::onExit();
}

void UIGameLayer::handleMessage(std::string name, dk::MessageBase*) {
    CSceneGame* scene = CSceneGame::getInstance();
    if (name == Msg_UpdateGoodsNum) {
        updatePropsNumber();
    } else if (name == Msg_NoviceGuideStart) {
        setPauseButtonEnable(false);
        scene->setNoviceGuiding(true);
    } else if (name == Msg_NoviceGuideComplete) {
        // A guide that ends on a level already won leaves the pause button disabled.
        setPauseButtonEnable(!GameDirector::getInstance()->isWon());
        scene->hadleItemsBringIn();
        scene->setNoviceGuiding(false);
    } else if (name == Msg_AppDidEnterBackground) {
        // An ad that is playing can send the app to the background by itself, which must not pause
        // the level.
        if (!AdsControler::getInstance()->isAdPlaying()) scene->gameIntoPause();
    }
}

void UIGameLayer::gamePauseCallback() {
    if (!NoviceGuideManager::getInstance()->isExistNoviceGuide()) CSceneGame::getInstance()->gameIntoPause();
}

// Showing the button also ends the hints and hides the ads button and the gift box; hiding it does
// not bring them back.
void UIGameLayer::setSkipBtnVisible(bool on) {
    m_SkipButton.shown(on);
    if (!on) return;
    hintItmeEnd();
    m_AdsButton.shown(false); // nobody can open the box any more
    if (m_GiftBoxSkeleton) m_GiftBoxSkeleton.shown(false);
}

void UIGameLayer::handleSwapComplete() {
    NoviceGuideManager::getInstance()->tryCompleteGuide(CompleteGuide_Swap);
}

// ---- score, moves and time

void UIGameLayer::updateUIEachFrame() {
    handleMissionLimitUpdate();
    udpateItemButtonsLock();
}

void UIGameLayer::updateScore(int score) {
    m_ScoreLabel->setString(std::to_string(score));
    m_ScoreTimer->setPercent(100.0f * float(score) / float(m_ScoreBarMax));
    // A star that is already visible is passed over, so its flash and sound come once. A score
    // that jumps past two limits lights both stars in the same call.
    for (size_t star = 0; star < m_StarSprites.size(); ++star) {
        if (m_StarSprites[star]->visible() || score < m_StarScores[star]) continue;
        m_StarSprites[star].shown(true).flash("getstar01_", 1, 22, 0.025f).centred();
        playSound(kFirstStarSound + int(star));
    }
}

void UIGameLayer::handleMissionLimitUpdate() {
    GameDirector* driver = GameDirector::getInstance();
    if (driver->getMissionLimitType() == MissionLimitSteps) updateSteps();
    if (driver->getMissionLimitType() != MissionLimitTime) return;
    // Rounded up, so 0.2 s still reads as 1 and 0 appears only when the time is over.
    const int seconds = int(std::ceil(driver->getRemainTime()));
    if (std::exchange(m_ShownSeconds, seconds) != seconds)
        m_TimeLabel->setString(Common::Time::NormalizeTimeString(seconds, "M"));
}

// Acts only when the number has changed, and goes by the number before the change. From 6 to 5 the
// hints begin, from 1 to 0 they end, and from 7 to 6 nothing but the label changes. Once
// Times_Reborn is above 0 the label still follows, without hints.
void UIGameLayer::updateSteps() {
    const int before = std::exchange(m_ShownSteps, GameDirector::getInstance()->getRemainStep());
    if (m_ShownSteps == before) return;
    m_StepsLabel->setString(std::to_string(m_ShownSteps));
    if (Times_Reborn != 0) return;

    const bool inBonus = m_SkipButton->visible();
    if (before == kFewMoves && !inBonus) hintItemBegin();
    if (before == 1) hintItmeEnd();
    if (before >= 1 && before <= kFewMoves && !inBonus && hammerHint()) hintStep();
}

void UIGameLayer::hintStep() {
    // Moves in quick succession would otherwise run two fades on the panel at once.
    m_StepPanel->stopAll();
    play(m_StepPanel.opacity(0), {fadeIn(0.5f), fadeOut(0.5f)});
}

Ui<Sprite> UIGameLayer::makeMovesSign(Ui<Node> parent, int moves) {
    const auto sign = parent.picture("game_popup_new_moves.png");
    sign->setPassOpacity(true);
    const bool timed = GameDirector::getInstance()->getMissionLimitType() == MissionLimitTime;
    const std::string worth =
        timed ? filled("%d s", moves * GameDirector::kSecondsOfMove) : filled("x%d", moves);
    sign.add(make<Label>(worth, Font_TTF_FZCY, 60)).at(131, 26)->setOutline({84, 47, 30, 255}, 6);
    return sign;
}

// The label's position is in the score panel's space, so it goes through world space to reach this
// layer's.
Vec2 UIGameLayer::stepsPosition() const {
    return toLocal(m_ScorePanel->toWorld(m_StepsLabel->position()));
}

// Touches stay closed until the sign has shrunk away. openTouch balances the closeTouch above and
// so has to stay in the sequence, before the sign removes itself.
void UIGameLayer::playIncreaseStepAnimate(Vec2 from, int moves) {
    CSceneGame::getInstance()->closeTouch();
    play(makeMovesSign(this, moves).at(from).scale(0),
         {scaleTo(0.2f, 1), 0.4, ease(SineOut, moveTo(0.3f, stepsPosition())),
          [this] { updateUIEachFrame(); }, together({scaleTo(0.15f, 0), fadeOut(0.15f)}),
          [] { CSceneGame::getInstance()->openTouch(); }, removeSelf()});
}

// Offsets are from the middle of the panel's top edge, its anchor: the area runs from 344 to 11
// left of it, and from 130 below to 70 above.
Rect UIGameLayer::getStepWorldPos() const {
    return {toWorld(m_ScorePanel->position()) + Vec2{-344, -130}, {333, 200}};
}

// ---- the girl and the events' counters

void UIGameLayer::girlPlay(Name animation) {
    // Asking again for the animation that is already playing queues nothing.
    if (std::exchange(m_GirlState, animation) != animation) m_GirlSprite->queueAnimation(animation, true);
}

// Gives the zero vector when that counter was not built for this level.
Vec2 UIGameLayer::getActCollectPos(bool ofPieces) const {
    const Node* counter = ofPieces ? m_ActPieceCounter : m_ActLineCounter;
    return counter ? toWorld(counter->position() - Vec2{84, 0}) : Vec2{};
}

// Both checks count: the counter exists only if the event was on when the HUD was built, and the
// event must still be on now.
void UIGameLayer::increaseActCollectLine(int n) {
    if (m_ActLineCounter && DataCommon.lineCountsInLevel) countUp(m_ActLineCounter, n);
}

void UIGameLayer::increaseActCollectPiece(int n) {
    if (m_ActPieceCounter && collectsPieces()) countUp(m_ActPieceCounter, n);
}
