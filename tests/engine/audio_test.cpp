#include <gtest/gtest.h>

#include <cmath>
#include <cstdlib>
#include <set>
#include <thread>

#include "base/files.h"
#include "base/log.h"
#include "base/missing.h"
#include "engine/audio.h"
#include "tests/base/folder.h"

using namespace engine;

namespace {

// A beep as a .wav file of 16 bits, one channel.
Bytes beep(float seconds) {
    constexpr uint32_t kRate = 22050;
    const auto samples = static_cast<uint32_t>(kRate * seconds);
    Bytes file;
    const auto number = [&file](uint32_t value, int bytes) {
        for (int i = 0; i < bytes; ++i)
            file.push_back(static_cast<uint8_t>(value >> (8 * i)));
    };
    const auto tag = [&file](std::string_view text) {
        for (const char letter : text)
            file.push_back(static_cast<uint8_t>(letter));
    };
    tag("RIFF"), number(36 + samples * 2, 4), tag("WAVE");
    tag("fmt "), number(16, 4), number(1, 2), number(1, 2), number(kRate, 4), number(kRate * 2, 4),
        number(2, 2), number(16, 2);
    tag("data"), number(samples * 2, 4);
    for (uint32_t i = 0; i < samples; ++i)
        number(static_cast<uint16_t>(static_cast<int16_t>(8000 * std::sin(static_cast<float>(i) * 0.1f))), 2);
    return file;
}

class Sound : public testing::Test {
protected:
    Sound() {
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        Files::addSearchPath(folder.path);
        Files::write(folder.path + "beep.wav", beep(2));
    }
    ~Sound() override { Audio::close(); }
    TestFolder folder;
};

} // namespace

TEST_F(Sound, EffectsHaveNumbersOfTheirOwn) {
    std::thread([] { Audio::preload("beep.wav"); }).join();
    std::set<int> ids;
    for (int i = 0; i < 40; ++i)
        ids.insert(Audio::playEffect("beep.wav")); // more than there are voices
    EXPECT_EQ(ids.size(), 40u);
    EXPECT_GT(*ids.begin(), 0);
    Audio::pauseEffect(*ids.rbegin());
    Audio::resumeEffect(*ids.rbegin());
    Audio::stopEffect(*ids.begin()); // gave way long ago
    Audio::stopAllEffects();

    EXPECT_TRUE(Audio::playMusic("beep.wav"));
    Audio::setMusicVolume(0.65f);
    EXPECT_EQ(Audio::musicVolume(), 0.65f);
    Audio::pauseMusic();
    Audio::resumeMusic();
    Audio::stopMusic();
}

TEST_F(Sound, MissingAndBrokenFilesAreSilence) {
    Files::write(folder.path + "broken.mp3", "this is no sound");
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(Audio::playEffect("none.mp3"), Audio::kNone);
        EXPECT_EQ(Audio::playEffect("broken.mp3"), Audio::kNone);
        EXPECT_FALSE(Audio::playMusic("none either.mp3"));
    }
    int lines = 0;
    for (const std::string& line : recentLog())
        lines += line.find("missing") != std::string::npos || line.find("broken") != std::string::npos;
    EXPECT_EQ(lines, 3) << "one for each file";
}

TEST_F(Sound, APreparedEffectIsDecodedBeforeItPlays) {
    Files::write(folder.path + "broken.mp3", "this is no sound");
    Audio::playEffect("beep.wav"); // opens the device
    Audio::preload("broken.mp3");
    EXPECT_TRUE(missingResources().empty());
    Audio::prepare("broken.mp3");
    EXPECT_EQ(missingResources().size(), 1u);

    Audio::preload("beep.wav");
    Audio::prepare("beep.wav");
    EXPECT_GT(Audio::playEffect("beep.wav"), 0);
}

// A thread may still prepare some when the game has closed the device.
TEST_F(Sound, PreparingOpensNoDevice) {
    setenv("SDL_AUDIODRIVER", "there is none", 1); // the log would tell of an attempt
    Audio::preload("beep.wav");
    Audio::prepare("beep.wav");
    EXPECT_TRUE(recentLog().empty());
}

TEST_F(Sound, WorksWithoutADevice) {
    setenv("SDL_AUDIODRIVER", "there is none", 1);
    const int first = Audio::playEffect("beep.wav");
    EXPECT_GT(first, 0);
    EXPECT_GT(Audio::playEffect("beep.wav"), first);
    EXPECT_TRUE(Audio::playMusic("beep.wav"));
    Audio::pauseAllEffects();
}

TEST_F(Sound, ARehearsalTellsWhatWasPlayed) {
    Audio::rehearse();
    Audio::playMusic("beep.wav");
    const int beep = Audio::playEffect("beep.wav");
    Audio::stopEffect(beep);
    const std::vector<std::string> calls = {"music beep.wav looping", "effect beep.wav",
                                            "stop " + std::to_string(beep)};
    EXPECT_EQ(Audio::rehearsed(), calls);
    EXPECT_TRUE(Audio::rehearsed().empty());
}
