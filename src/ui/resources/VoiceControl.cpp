/*
 * Plays music and effects through Audio, under switches that are kept in Settings. Effects are
 * asked for by their position in a table; playEffect() drops those that are switched off, out of
 * range or still cooling down, and handleUpdate() lets the cooling time pass. For music, m_track
 * remembers what was last chosen and m_music whether it is heard, so that a track chosen while the
 * switch is off starts when it is turned on. The setters for music and effects save a changed
 * value first and then start or stop the sound.
 */
#include "ui/resources/VoiceControl.h"

#include <algorithm>
#include <iterator>
#include <span>
#include <thread>

#include "ads/AdsControler.h"
#include "base/log.h"
#include "base/settings.h"
#include "core/Singleton.h"
#include "engine/audio.h"

using engine::Audio;
using engine::Settings;

namespace {

// Indexed by track; tracks 0 and 1 share one file.
constexpr const char* bgMusic[] = {"music/bgm02.mp3", "music/bgm02.mp3", "music/bgm03.mp3"};

// clang-format off
constexpr const char* gameEffectMusic[] = {
    // from 0
    "button.mp3", "chumo.mp3", "kuang.mp3", "xingxing1.mp3", "xingxing2.mp3", "xingxing3.mp3", "baozha.mp3",
    "hengshu.mp3", "combo_sound1.mp3", "combo_sound2.mp3",
    // from 10
    "combo_sound3.mp3", "combo_sound4.mp3", "combo_sound5.mp3", "combo_sound6.mp3", "combo_sound7.mp3",
    "combo_sound8.mp3", "combo_sound9.mp3", "combo_sound10.mp3", "combo_sound11.mp3", "combo_sound12.mp3",
    // from 20
    "jiaohuan.mp3", "bingchui.mp3", "shuaxin.mp3", "qiangzhijiaohuan.mp3", "jiesuo.mp3", "colour_bomb1.mp3",
    "contnuousMatch3.mp3", "contnuousMatch5.mp3", "contnuousMatch7.mp3", "contnuousMatch9.mp3",
    // from 30
    "contnuousMatch11.mp3", "drop.mp3", "steptoline.mp3", "bonustime.mp3", "icebreak.mp3",
    "striped_created.mp3", "wrapped_created.mp3", "color_created.mp3", "swaptips.mp3", "success.mp3",
    // from 40
    "faild.mp3", "gift.mp3", "bear01.mp3", "bear02.mp3", "box.mp3", "chocolate.mp3",
    "magicstonelightning.mp3", "colorbomb_idle.mp3", "colorbomb_die.mp3", "jam.mp3",
    // from 50
    "striped_wrapped_combo.mp3", "super_colorbomb.mp3", "egg_1.mp3", "egg_2.mp3", "stone.mp3",
    "chocolatematch.mp3", "mushroomturn.mp3", "mushroommath.mp3", "fireworks.mp3", "celebrate.mp3",
    // from 60
    "spinPointer.mp3", "spinAward.mp3", "icebrick.mp3", "icebox.mp3", "magicbox_1.mp3", "collect.mp3",
    "openbottle.mp3", "marshmallowgrow_1.mp3", "marshmallowgrow_2.mp3", "jelly02.mp3",
    // from 70
    "blacksorbel_1.mp3", "blacksorbel_1.mp3", "useprop.mp3", "star_to_treasurebox.mp3",
    "treasurebox_open.mp3", "txz_addStar.mp3", "txz_slideLight.mp3", "txz_flyStar.mp3", "txz_poleMove.mp3",
    "txz_activitStar.mp3",
    // from 80
    "txz_changeBigward.mp3", "txz_gou.mp3", "txz_progressFull.mp3", "txz_unlock.mp3", "ad_selected_1.mp3",
    "ad_selected_2.mp3", "ad_selected_3.mp3", "ad_award.mp3", "footprint.mp3", "sorbelsarrows.mp3",
    // from 90
    "opendoor.mp3", "Zolvafest_Collection.mp3", "Zolvafest_UpGrade1.mp3", "Zolvafest_UpGrade2.mp3",
    "Zolvafest_DownGrade1.mp3", "levelinPropsDisplayBox.mp3", "levelinPropsOpenBox.mp3",
    "levelinPropsDisplayItem.mp3", "cooking_coin_1.mp3", "cooking_coin_2.mp3",
    // from 100
    "cooking_coin_3.mp3", "cooking_finish.mp3", "cooking_hide.mp3", "cooking_making.mp3",
    "cooking_seleted.mp3", "cooking_success.mp3", "jigsaw_collectstar.mp3", "jigsaw_unlockpiece.mp3",
    "jigsaw_unlockline.mp3", "jigsaw_unlockall.mp3",
    // from 110
    "collect_appear.mp3", "collect_click.mp3", "collect_double.mp3",
};
// clang-format on

constexpr int kBoardEffects = 73; // those behind them belong to events

// A cascade would start these many times in one frame.
constexpr int kCooledEffects[] = {7, 31, 34, 42, 43, 44, 45, 49, 52, 53, 54, 55, 62, 66, 67, 68, 69, 70, 71};
// Counted in the time given to handleUpdate(): with dt = 0.04 the rest goes 0.1, 0.06, 0.02,
// -0.02, so the third update frees the effect.
constexpr float kCoolDown = 0.1f;

// Positions 8 to 13 in gameEffectMusic. An entry put in before them shifts these, and the numbers
// in kCooledEffects and kBoardEffects have to move with it too.
constexpr int kFirstCascadeEffect = 8, kCascadeEffects = 6;
constexpr float Cof_MusicVolume = 0.65f;
constexpr char kMusicKey[] = "Option_Music", kEffectKey[] = "Option_Effect",
               kSwapHintKey[] = "Option_SwapHint";

// True when the switch stood the other way.
bool flip(bool& value, bool on, const char* key) {
    // An unchanged switch writes nothing, and the false keeps the setters from starting or
    // stopping sound again.
    if (value == on) return false;
    value = on;
    Settings::setBool(key, on);
    return true;
}

} // namespace

VoiceControl* VoiceControl::shared() {
    return Singleton<VoiceControl>::getInstance();
}

VoiceControl::VoiceControl() {
    for (const int number : kCooledEffects)
        m_coolDowns[number] = 0;
    Audio::setMusicVolume(Cof_MusicVolume);
    loadSettingData();
}

void VoiceControl::loadSettingData() {
    m_musicOn = Settings::getBool(kMusicKey, true);
    m_effectsOn = Settings::getBool(kEffectKey, true);
    m_swapTipsOn = Settings::getBool(kSwapHintKey, true);
}

// ---- effects

void VoiceControl::preloadEffect() const {
    for (const char* file : gameEffectMusic)
        Audio::preload(file);
}

// Several may begin in one frame, which has no time to decode them. The thread is waited for when the process
// ends, so that it never outlives the sounds.
void VoiceControl::prepareBoardEffects() const {
    // Tested before the static below: while effects are off no thread is started, and
    // setEffectEnable(true) can still start it later.
    if (!m_effectsOn) return;
    static struct Preparer {
        std::thread thread;
        ~Preparer() { thread.join(); }
    } preparer{std::thread([] {
        // Runs once in the process, since `preparer` is static and later calls pass over it. It
        // takes the numbers 0 to 72.
        for (const char* file : std::span(gameEffectMusic).first(kBoardEffects))
            Audio::prepare(file);
    })};
}

int VoiceControl::playEffect(int number) {
    if (!m_effectsOn || number < 0 || number >= std::ssize(gameEffectMusic)) return Audio::kNone;
    if (const auto cooling = m_coolDowns.find(number); cooling != m_coolDowns.end()) {
        // A refused request doesn't renew the time, so a steady stream of them is still heard now
        // and then.
        if (cooling->second > 0) return Audio::kNone;
        cooling->second = kCoolDown;
    }
    return Audio::playEffect(gameEffectMusic[number]);
}

int VoiceControl::playMatchEffectWithBouns(int count) {
    // Counts 1 to 6 give effects 8 to 13; from 7 on it stays at 13.
    return count > 0 ? playEffect(kFirstCascadeEffect + std::min(count, kCascadeEffects) - 1) : Audio::kNone;
}

void VoiceControl::handleUpdate(float dt) {
    for (auto& [number, left] : m_coolDowns)
        if (left > 0) left -= dt;
}

void VoiceControl::pauseEffect(int id) {
    Audio::pauseEffect(id);
}

void VoiceControl::resumeEffect(int id) {
    if (m_effectsOn) Audio::resumeEffect(id);
}

void VoiceControl::stopEffect(int id) {
    Audio::stopEffect(id);
}

void VoiceControl::pauseAllEffects() {
    Audio::pauseAllEffects();
}

void VoiceControl::resumeAllEffects() {
    if (m_effectsOn) Audio::resumeAllEffects();
}

void VoiceControl::stopAllEffect() {
    Audio::stopAllEffects();
}

// ---- music

bool VoiceControl::playMusic(int track) {
    if (track < 0 || track >= std::ssize(bgMusic)) return false;
    // Noted even when music is off, so that resumeMusic() can start it later. Stopped matters as
    // well: if the switch paused track 0 and track 2 is then asked for, resumeMusic() has to play
    // track 2 and not resume track 0.
    m_track = track;
    m_music = Music::Stopped;
    if (!m_musicOn) return false;
    Audio::playMusic(bgMusic[track]);
    m_music = Music::Playing;
    return true;
}

void VoiceControl::pauseMusic() {
    if (m_music != Music::Playing) return;
    Audio::pauseMusic();
    m_music = Music::Paused;
}

void VoiceControl::resumeMusic() {
    // kNoTrack is -1 and must not reach bgMusic as an index.
    if (!m_musicOn || m_music == Music::Playing || m_track == kNoTrack) return;
    if (m_music == Music::Paused)
        Audio::resumeMusic();
    else
        Audio::playMusic(bgMusic[m_track]);
    m_music = Music::Playing;
}

void VoiceControl::stopMusic() {
    Audio::stopMusic();
    // m_track stays, so resumeMusic() can start the same track anew.
    m_music = Music::Stopped;
}

float VoiceControl::getMusicVolume() const {
    return Audio::musicVolume();
}

void VoiceControl::setMusicVolume(float volume) {
    Audio::setMusicVolume(volume);
}

void VoiceControl::setMusicSilence() {
    setMusicVolume(0);
    engine::logLine("setMusicVolume(0)");
}

void VoiceControl::resumeMusicSilence() {
    // Goes to the fixed 0.65, not to a volume that setMusicVolume() had set before.
    setMusicVolume(Cof_MusicVolume);
    engine::logLine("setMusicVolume(Cof_MusicVolume)");
}

// ---- the player's switches

void VoiceControl::setMusicEnable(bool on) {
    // flip() has to come first, since resumeMusic() gives up while m_musicOn is false.
    if (flip(m_musicOn, on, kMusicKey)) on ? resumeMusic() : pauseMusic();
    // Told on each call, even when the switch didn't change.
    AdsControler::getInstance()->setAudioMuted(!on);
}

void VoiceControl::setEffectEnable(bool on) {
    // Turning on doesn't bring back the effects that turning off has stopped.
    if (flip(m_effectsOn, on, kEffectKey)) on ? prepareBoardEffects() : stopAllEffect();
}

void VoiceControl::setSwapTipsEnable(bool on) {
    flip(m_swapTipsOn, on, kSwapHintKey);
}
