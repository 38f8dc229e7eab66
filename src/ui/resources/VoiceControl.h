#pragma once

#include <map>

// All sound of the game: one looping track for each scene, effects by number, and the player's switches.
// Game thread only, but for shared() and preloadEffect().
class VoiceControl {
public:
    static VoiceControl* shared();
    VoiceControl();
    void loadSettingData();

    void preloadEffect() const;              // reads all effects
    void prepareBoardEffects() const;        // decodes those of a level, unless the player wants none
    int playEffect(int number);              // the id of the sound; -1 when nothing plays
    int playMatchEffectWithBouns(int count); // of the count-th match in a cascade
    void handleUpdate(float dt);             // the level's time, in which its noisiest effects cool down
    void pauseEffect(int id);
    void resumeEffect(int id);
    void stopEffect(int id);
    void pauseAllEffects();
    void resumeAllEffects();
    void stopAllEffect();

    bool playMusic(int track); // 0 home, 1 map, 2 level
    void pauseMusic();
    void resumeMusic(); // a track that was never started begins now
    void stopMusic();
    float getMusicVolume() const;
    void setMusicVolume(float volume);
    void setMusicSilence();
    void resumeMusicSilence();

    bool getMusicEnable() const { return m_musicOn; }
    bool getEffectEnable() const { return m_effectsOn; }
    bool getSwapTipsEnable() const { return m_swapTipsOn; }
    void setMusicEnable(bool on);
    void setEffectEnable(bool on);
    void setSwapTipsEnable(bool on);

private:
    enum class Music { Stopped, Playing, Paused };
    static constexpr int kNoTrack = -1;

    Music m_music = Music::Stopped;
    int m_track = kNoTrack;
    bool m_musicOn = true, m_effectsOn = true, m_swapTipsOn = true;
    std::map<int, float> m_coolDowns; // seconds until the effect may play again
};
