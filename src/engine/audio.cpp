#include "engine/audio.h"

#include <SDL_mixer.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <map>
#include <mutex>
#include <thread>
#include <utility>

#include "base/files.h"
#include "base/log.h"
#include "base/missing.h"

namespace engine {

namespace {

constexpr int kVoices = 32;

struct Sound {
    Bytes file; // compressed, until it first plays
    Mix_Chunk* decoded = nullptr;
};

// Everything that the functions below share, under one lock. The device's own thread never takes it.
struct Sounds {
    std::mutex lock;
    bool tried = false, device = false;
    std::map<std::string, Sound, std::less<>> effects;
    std::array<int, kVoices> voices{}; // the effect that each one plays or played last
    int lastId = 0;

    Bytes musicFile; // read while it plays
    Mix_Music* music = nullptr;
    float musicVolume = 1;

    bool rehearsing = false;
    std::vector<std::string> rehearsed;
};

Sounds& sounds() {
    static Sounds& all = *new Sounds; // threads may still ask for a sound while the program ends
    return all;
}

int loudness(float volume) {
    return static_cast<int>(std::lround(std::clamp(volume, 0.0f, 1.0f) * MIX_MAX_VOLUME));
}

SDL_RWops* reader(const Bytes& file) {
    return SDL_RWFromConstMem(file.data(), static_cast<int>(file.size()));
}

bool openDevice(Sounds& all) {
    constexpr int kRate = 44100, kStereo = 2, kSamples = 1024;
    if (std::exchange(all.tried, true)) return all.device;
    all.device = Mix_OpenAudio(kRate, MIX_DEFAULT_FORMAT, kStereo, kSamples) == 0;
    if (all.device)
        Mix_AllocateChannels(kVoices);
    else
        logLine("No sound device: %s", Mix_GetError());
    return all.device;
}

// Takes the lock and notes the call for a rehearsal. True when there is a device to act on. The first one
// that may opens it.
class Turn {
public:
    explicit Turn(std::string call, bool opens = true)
        : m_guard(sounds().lock) {
        Sounds& all = sounds();
        if (all.rehearsing)
            all.rehearsed.push_back(std::move(call));
        else
            m_device = opens ? openDevice(all) : all.device;
    }
    explicit operator bool() const { return m_device; }

private:
    std::lock_guard<std::mutex> m_guard;
    bool m_device = false;
};

// Empty, with a log line, when there is none.
Bytes readSound(std::string_view file) {
    Bytes bytes = Files::readBytes(file).value_or(Bytes());
    if (bytes.empty()) reportMissing("sound", file);
    return bytes;
}

Sound* load(Sounds& all, std::string_view file) {
    const auto known = all.effects.find(file);
    if (known != all.effects.end()) return &known->second;
    Bytes bytes = readSound(file);
    return bytes.empty() ? nullptr : &all.effects.emplace(file, Sound{std::move(bytes)}).first->second;
}

bool decode(Sound& sound, std::string_view file) {
    if (sound.decoded) return true;
    sound.decoded = Mix_LoadWAV_RW(reader(sound.file), 1);
    if (!sound.decoded) return reportMissing("sound", file), false;
    sound.file = {};
    return true;
}

int freeVoice(const Sounds& all) {
    for (int voice = 0; voice < kVoices; ++voice)
        if (!Mix_Playing(voice)) return voice;
    return static_cast<int>(std::min_element(all.voices.begin(), all.voices.end()) - all.voices.begin());
}

// Calls `act` with the voice that plays the effect, if one still does.
template <class Act>
void onVoice(const char* what, int id, Act act) {
    const Turn turn(std::string(what) + " " + std::to_string(id));
    if (!turn || id <= 0) return;
    const auto& voices = sounds().voices;
    const auto place = std::find(voices.begin(), voices.end(), id);
    if (place != voices.end()) act(static_cast<int>(place - voices.begin()));
}

void freeMusic(Sounds& all) {
    if (all.music) Mix_FreeMusic(all.music);
    all.music = nullptr;
    all.musicFile.clear();
}

} // namespace

bool Audio::playMusic(std::string_view file, bool loop) {
    const Turn turn("music " + std::string(file) + (loop ? " looping" : ""));
    Sounds& all = sounds();
    Bytes bytes = readSound(file);
    if (bytes.empty()) return false;
    if (!turn) return true;
    freeMusic(all);
    all.musicFile = std::move(bytes);
    all.music = Mix_LoadMUS_RW(reader(all.musicFile), 1);
    if (!all.music) {
        reportMissing("sound", file);
        return false;
    }
    Mix_VolumeMusic(loudness(all.musicVolume));
    return Mix_PlayMusic(all.music, loop ? -1 : 0) == 0;
}

void Audio::pauseMusic() {
    if (const Turn turn("pause music"); turn) Mix_PauseMusic();
}

void Audio::resumeMusic() {
    if (const Turn turn("resume music"); turn) Mix_ResumeMusic();
}

void Audio::stopMusic() {
    if (const Turn turn("stop music"); turn) freeMusic(sounds());
}

void Audio::setMusicVolume(float volume) {
    const Turn turn("music volume " + std::to_string(loudness(volume) * 100 / MIX_MAX_VOLUME));
    sounds().musicVolume = volume;
    if (turn) Mix_VolumeMusic(loudness(volume));
}

float Audio::musicVolume() {
    const std::lock_guard guard(sounds().lock);
    return sounds().musicVolume;
}

int Audio::playEffect(std::string_view file, bool loop, float volume) {
    const Turn turn("effect " + std::string(file) + (loop ? " looping" : ""));
    Sounds& all = sounds();
    Sound* sound = load(all, file);
    if (!sound) return kNone;
    if (!turn) return ++all.lastId;
    if (!decode(*sound, file)) return kNone;
    const int voice = freeVoice(all);
    Mix_HaltChannel(voice);
    Mix_Volume(voice, loudness(volume));
    if (Mix_PlayChannel(voice, sound->decoded, loop ? -1 : 0) < 0) return kNone;
    return all.voices[static_cast<size_t>(voice)] = ++all.lastId;
}

void Audio::pauseEffect(int id) {
    onVoice("pause", id, Mix_Pause);
}

void Audio::resumeEffect(int id) {
    onVoice("resume", id, Mix_Resume);
}

void Audio::stopEffect(int id) {
    onVoice("stop", id, Mix_HaltChannel);
}

void Audio::pauseAllEffects() {
    if (const Turn turn("pause effects"); turn) Mix_Pause(-1);
}

void Audio::resumeAllEffects() {
    if (const Turn turn("resume effects"); turn) Mix_Resume(-1);
}

void Audio::stopAllEffects() {
    if (const Turn turn("stop effects"); turn) Mix_HaltChannel(-1);
}

void Audio::preload(std::string_view file) {
    Sounds& all = sounds();
    const auto known = [&] {
        const std::lock_guard guard(all.lock);
        return all.effects.contains(file);
    };
    if (known()) return;
    Bytes bytes = readSound(file); // without the lock, as the game thread may want to play something
    const std::lock_guard guard(all.lock);
    if (!bytes.empty()) all.effects.try_emplace(std::string(file), Sound{std::move(bytes)});
}

// Whoever wants to play something meanwhile waits for this one only: without the pause a thread that prepares
// one after the other would have the lock again before anybody else wakes up.
void Audio::prepare(std::string_view file) {
    {
        const Turn turn("prepare " + std::string(file), false);
        const auto known = sounds().effects.find(file);
        if (!turn || known == sounds().effects.end()) return;
        decode(known->second, file);
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

void Audio::close() {
    Sounds& all = sounds();
    const std::lock_guard guard(all.lock);
    if (all.device) {
        freeMusic(all);
        Mix_HaltChannel(-1);
        for (auto& [name, sound] : all.effects)
            if (sound.decoded) Mix_FreeChunk(sound.decoded);
        Mix_CloseAudio();
    }
    all.effects.clear();
    all.tried = all.device = false;
}

void Audio::rehearse() {
    close();
    const std::lock_guard guard(sounds().lock);
    sounds().rehearsing = true;
}

std::vector<std::string> Audio::rehearsed() {
    const std::lock_guard guard(sounds().lock);
    return std::exchange(sounds().rehearsed, {});
}

} // namespace engine
