/*
 * Celebrates a won level with a darkened screen, a girl sliding in, a title, a trophy in unlimited
 * stages and fireworks in random order. The start builds the nodes and turns on the frame updates,
 * and each update counts down to the next firework. When the list has run dry, or at a tap once
 * the girl has arrived, celebrateOver clears the screen, stops the sound, removes the layer and
 * has the scene open its game over layer.
 */
#include "level/screens/end/LayerWinCelebrate.h"

#include "base/lot.h"
#include "boardview/BoardShow.h"
#include "gamedata/ConfigRecords.h"
#include "gamedata/PlayedLevel.h"
#include "ui/resources/VoiceControl.h"

using namespace ui;
using boardview::showBurst;

namespace {

constexpr float kBeat = 1.0f / 3; // seconds; most motions here take one
constexpr float kBetweenFireworks = 0.2333f;
constexpr float kParticleScale = 2;
constexpr int kCelebrateSound = 59;
constexpr TextStyle kCongratulation =
    TextStyle{.size = 130, .color = 0xFF62A5FF, .outline{0xFFFFFFFF, 8}}.shadowed(0x3B3A86C0, -20);

Vec2 girlOffScreen() {
    return VisibleRect::leftBottom() - Vec2{500, 500};
}

ActionInterval* popUp() {
    return steps({scaleTo(0.4f, 1), scaleTo(kBeat / 2, 0.97f), scaleTo(kBeat / 2, 1)});
}

} // namespace

bool LayerWinCelebrate::init() {
    setName("LayerWinCelebrate");
    // Sixteen bursts: the first after 1/3 second, fifteen gaps of 0.2333, then a last 1/3, so an
    // untapped celebration runs a little over 4 seconds before it starts to leave.
    m_fireworks = {{0, 0},      {400, 428},   {483, -172}, {-270, 270}, {-270, 270}, {83, 242},
                   {321, -93},  {-313, -360}, {-323, 395}, {254, 484},  {344, 89},   {-271, 156},
                   {-300, 200}, {-330, -100}, {300, 200},  {400, 120}};
    initUI();
    m_untilFirework = kBeat;
    everyFrame(true);
    engine::listenForTouches(this, true, [this](Touch*, Event*) {
        if (m_skippable) celebrateOver();
        return true;
    });
    m_soundId = VoiceControl::shared()->playEffect(kCelebrateSound);
    return true;
}

void LayerWinCelebrate::initUI() {
    m_dark = Ui{this}.shade(0);
    m_dark->run(fadeTo(kBeat, 125));
    addGirl();
    addWords();
    play(this,
         {7.0 / 15, [this] {
              showBurst(ObjectCache_ConfettiLeft, VisibleRect::leftBottom(), 1, this).scale(kParticleScale);
              showBurst(ObjectCache_ConfettiRight, VisibleRect::rightBottom(), 2, this).scale(kParticleScale);
          }});
    if (Play_StageType == StageType_Unlimit) addTrophy();
}

void LayerWinCelebrate::addGirl() {
    const auto girl = Ui{this}.skeleton("help_fatgirl", "help_#0.atlas").at(girlOffScreen()).z(100);
    perform(girl, {}, "breath");
    // She rises to 30 above the corner, then sinks to 30 below it. Taps count from then on, 2/3
    // second in, so her way out can't start while she is still coming in.
    play(girl, {moveTo(kBeat, VisibleRect::leftBottom() + Vec2{175, 30}), moveBy(kBeat, {0, -60}),
                [this] { m_skippable = true; }});
    m_girl = girl;
}

void LayerWinCelebrate::addWords() {
    const Vec2 middle = VisibleRect::center();
    const auto title = Ui{this}.picture("win_txt_congratulation.png").at(middle + Vec2{0, 532});
    title.label("common.congratulation.1", kCongratulation).fit(title->contentSize().width).centred();
    title.scale(0.1f).z(10)->run(popUp());
    const auto text = Ui{this}.label("win_levelcompleted", {.size = 90, .outline{0x641800FF, 5}});
    text.at(middle + Vec2{0, 364}).shown(false).scale(0.1f).z(10);
    play(text, {kBeat / 2, show(), popUp()});
    m_falling = {title, text};
}

void LayerWinCelebrate::addTrophy() {
    const auto trophy = Ui{this}.skeleton("spine_ui_congratulation").at(VisibleRect::center() - Vec2{0, 200});
    perform(trophy, {}, "breath");
    perform(trophy.skeleton("spine_brivane_backglow").z(-1), "spine_brivane_backglow_start",
            "spine_brivane_backglow_loop");
    play(
        trophy.scale(0).opacity(0),
        {kBeat, together({steps({scaleTo(0.2f, 1), scaleTo(0.1f, 1.2f), scaleTo(0.1f, 1)}), fadeIn(kBeat)})});
    // addWords assigns the whole list, so the trophy has to join after it; otherwise it would stay
    // behind when the rest drops.
    m_falling.push_back(trophy);
}

void LayerWinCelebrate::update(float dt) {
    m_untilFirework -= dt;
    if (m_untilFirework > 0) return;
    if (m_fireworks.empty()) return celebrateOver();

    // Erasing the drawn place makes each entry burst once; a place listed twice gets two bursts.
    const auto place = m_fireworks.begin() + engine::drawLot(m_fireworks.size());
    showBurst(ObjectCache_Fireworks, VisibleRect::center() + *place, 3, this).scale(kParticleScale);
    m_fireworks.erase(place);
    m_untilFirework = m_fireworks.empty() ? kBeat : kBetweenFireworks;
}

void LayerWinCelebrate::celebrateOver() {
    // Both ways in are shut first, so a tap during the exit, or another frame, can't end the
    // celebration twice.
    m_skippable = false;
    everyFrame(false);
    m_girl->run(ease(SineIn, moveTo(kBeat, girlOffScreen())));
    for (Node* node : m_falling)
        node->run(ease(SineIn, moveBy(kBeat, {0, -1920})));
    play(m_dark, {0.2333, fadeOut(1.0f / 15)});
    // By 0.3667 seconds the falls (1/3) and the fade (0.2333 + 0.0667 = 0.3) are done. The sound
    // is stopped before leaveParent because the layer may be released there, and its members with
    // it.
    play(this, {0.3667, [this] {
                    VoiceControl::shared()->stopEffect(m_soundId);
                    leaveParent();
                    CSceneGame::getInstance()->intoGameOverLayer();
                }});
}
