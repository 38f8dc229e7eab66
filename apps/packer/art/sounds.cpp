// Plays the voices of a sound on a General MIDI synthesizer, and writes what it hears as a wave file.

#include <fluidsynth.h>

#include <algorithm>
#include <cmath>
#include <memory>

#include "studio.h"

namespace art {

namespace {

constexpr char kSoundFont[] = "/usr/share/sounds/sf2/TimGM6mb.sf2";
constexpr int kRate = 22050;
// Channels count from 0, so this is the tenth, which General MIDI keeps for percussion.
constexpr int kDrumChannel = 9;
constexpr double kRinging = 1;    // seconds that the last notes get
constexpr float kLoudest = 11000; // of 32767: a dozen effects play at once in the bonus of a won level
// A share of the peak; a tail that is quieter than this is cut off.
constexpr float kSilence = 0.004f;

using Samples = std::vector<float>;

class Synthesizer {
public:
    Synthesizer() {
        fluid_settings_setnum(m_settings.get(), "synth.sample-rate", kRate);
        fluid_settings_setint(m_settings.get(), "synth.chorus.active", 0);
        fluid_settings_setint(m_settings.get(), "synth.lock-memory", 0);
        m_synth.reset(new_fluid_synth(m_settings.get()));
        if (fluid_synth_sfload(m_synth.get(), kSoundFont, 1) < 0)
            throw Error(std::string("the sound font ") + kSoundFont + " is not installed");
    }

    // INSTRUMENT[/LOUDNESS] SECONDS_A_STEP BASE_NOTE STEP...; answers how many samples its steps take.
    size_t play(const Line& voice, Samples& mix) {
        const Words instrument = split(voice.word(0), '/');
        const int channel = instrument[0] == "drums" ? kDrumChannel : 0;
        const int force = instrument.size() > 1 ? int(toNumber(instrument[1])) : 100;
        const double step = toNumber(voice.word(1)), base = toNumber(voice.word(2));
        // The synthesizer is shared by all voices, so whatever the previous one left sounding or
        // set must go first. The instrument is chosen after this, as the reset would undo it.
        fluid_synth_system_reset(m_synth.get());
        if (channel == 0) fluid_synth_program_change(m_synth.get(), 0, int(toNumber(instrument[0])));
        size_t position = 0, steps = 0;
        for (const std::string& word : voice.from(3)) {
            if (word == "|") continue;
            // "." lets the notes ring on, "_" only ends them, and "|" above takes no time at all.
            // Other words end the old notes and start new ones, with "+" between those of a chord:
            // "0+4+7" on base 60 plays 60, 64 and 67.
            if (word != ".") fluid_synth_all_notes_off(m_synth.get(), channel);
            if (word != "." && word != "_")
                for (const std::string& note : split(word, '+'))
                    fluid_synth_noteon(m_synth.get(), channel, int(base + toNumber(note)), force);
            // Each end is worked out from the number of steps, so roundings don't add up: steps of
            // 0.15 seconds end at samples 3307, 6615 and 9922.
            position = listen(position, size_t(double(++steps) * step * kRate), mix);
        }
        // The ringing goes into the mix but not into the returned length, which lets a loop fold
        // it back.
        fluid_synth_all_notes_off(m_synth.get(), channel);
        listen(position, position + size_t(kRinging * kRate), mix);
        return position;
    }

private:
    // Advances the synthesizer by the samples asked for and adds them to what earlier voices have
    // left in the mix, which only ever grows.
    size_t listen(size_t from, size_t to, Samples& mix) {
        Samples left(to - from), right(to - from);
        fluid_synth_write_float(m_synth.get(), int(left.size()), left.data(), 0, 1, right.data(), 0, 1);
        mix.resize(std::max(mix.size(), to));
        for (size_t i = 0; i < left.size(); ++i)
            mix[from + i] += left[i] + right[i];
        return to;
    }

    std::unique_ptr<fluid_settings_t, void (*)(fluid_settings_t*)> m_settings{new_fluid_settings(),
                                                                              delete_fluid_settings};
    // Declared after the settings and therefore destroyed before them, as the synthesizer uses
    // them while it lives.
    std::unique_ptr<fluid_synth_t, void (*)(fluid_synth_t*)> m_synth{nullptr, delete_fluid_synth};
};

std::string toWave(const Samples& samples, float gain) {
    std::string file;
    // Writes the lowest byte first: 22050, or 0x5622, becomes 0x22 0x56. For a negative sample the
    // low two bytes are its 16-bit two's complement.
    const auto put = [&file](size_t value, int bytes) {
        for (int i = 0; i < bytes; ++i)
            file += char(value >> 8 * i);
    };
    file += "RIFF";
    // The size leaves out the first 8 of the 44 bytes before the samples.
    put(36 + 2 * samples.size(), 4);
    file += "WAVEfmt ";
    // The length of this part; plain samples, one channel, samples and bytes a second, bytes and bits a
    // sample.
    for (const auto& [value, bytes] :
         {std::pair{16, 4}, {1, 2}, {1, 2}, {kRate, 4}, {2 * kRate, 4}, {2, 2}, {16, 2}})
        put(size_t(value), bytes);
    file += "data";
    put(2 * samples.size(), 4);
    for (const float sample : samples)
        put(size_t(std::lround(sample * gain)), 2);
    return file;
}

// An effect that began or ended away from zero would click.
void softenEnds(Samples& samples) {
    // The start rises over 73 samples, about 3 milliseconds, and the end falls over the last
    // fifth.
    const size_t in = std::min<size_t>(kRate / 300, samples.size()), out = samples.size() / 5;
    for (size_t i = 0; i < in; ++i)
        samples[i] *= float(i) / float(in);
    for (size_t i = 0; i < out; ++i)
        samples[samples.size() - 1 - i] *= float(i) / float(out);
}

std::string record(const Sound& sound) {
    // Loading the sound font is costly, so each thread that records keeps one synthesizer.
    thread_local Synthesizer synthesizer;
    Samples mix;
    // Starts at 1 so that the remainder below never divides by zero.
    size_t length = 1;
    for (const Line& voice : sound.voices)
        length = std::max(length, at(voice.place, [&] { return synthesizer.play(voice, mix); }));
    if (sound.loops) { // what rings on at the end is heard at the start
        // With a length of 100, sample 130 is added to sample 30.
        for (size_t i = length; i < mix.size(); ++i)
            mix[i % length] += mix[i];
        mix.resize(length);
    }
    float peak = 0;
    for (const float sample : mix)
        peak = std::max(peak, std::abs(sample));
    // Past this check some sample reaches the peak, so the trimming below stops there at the
    // latest and the division by the peak is sound.
    if (peak < 1e-4f) throw Error(sound.place + ": the sound is silent");
    while (!sound.loops && std::abs(mix.back()) < peak * kSilence)
        mix.pop_back();
    if (!sound.loops) softenEnds(mix);
    // The loudest sample lands on 11000 times the volume. The limit of 2 keeps it at 22000, within
    // 16 bits.
    return toWave(mix, kLoudest * float(std::min(sound.volume, 2.0)) / peak);
}

} // namespace

// The description is the key in the cache, so whatever part of a sound changes the recording has
// to be in it.
Files makeSound(const Sound& sound, Cache& cache) {
    std::string description = (sound.loops ? "music " : "sound ") + toText(sound.volume);
    for (const Line& voice : sound.voices)
        description += "\n" + joined(voice.words);
    return {{sound.name, cache.get(description, [&] { return record(sound); })}};
}

} // namespace art
