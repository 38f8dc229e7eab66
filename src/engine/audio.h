#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Sound: one track of music, and effects, of which "all" never means the music. From any thread. Without
// a device everything works silently. A missing file is silence and one line in the log.
class Audio {
public:
    static constexpr int kNone = -1;

    static bool playMusic(std::string_view file, bool loop = true); // from the beginning
    static void pauseMusic();
    static void resumeMusic();
    static void stopMusic();
    static void setMusicVolume(float volume); // 0 to 1
    static float musicVolume();

    // The number is never given twice. With all voices busy the oldest one gives way.
    static int playEffect(std::string_view file, bool loop = false, float volume = 1);
    static void pauseEffect(int id);
    static void resumeEffect(int id);
    static void stopEffect(int id);
    static void pauseAllEffects();
    static void resumeAllEffects();
    static void stopAllEffects();
    static void preload(std::string_view file); // reads the file; it is decoded when it first plays
    static void prepare(std::string_view file); // decodes a preloaded one before that, once there is a device

    static void close(); // lets go of the device and of all sounds

    // For tests: from now on no device is used, and each call is written down.
    static void rehearse();
    static std::vector<std::string> rehearsed(); // since the last time
};

} // namespace engine
