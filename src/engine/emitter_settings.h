#pragma once

#include <memory>
#include <string_view>

#include "base/geom.h"
#include "base/random.h"
#include "base/value.h"
#include "engine/texture.h"

namespace engine {

// A value that differs from particle to particle.
struct Spread {
    float middle = 0, about = 0;
    float pick() const { return about == 0 ? middle : middle + about * (2 * Random::unit() - 1); }
};

// What a particle file says. Angles in degrees, counter-clockwise; rotations clockwise.
struct EmitterSettings {
    size_t most = 0;      // particles at a time
    float rate = 0;       // a second
    float duration = -1;  // of the emission; below 0: for ever
    bool follows = false; // particles move with the emitter
    Blend blend = Blend::Normal;
    Ptr<Texture2D> texture;
    Vec2 place; // where the file puts the emitter

    Spread life, angle, startSize, endSize, startSpin, endSpin;
    Spread placeX, placeY; // about the emitter
    Spread startColour[4], endColour[4];

    bool circles = false; // around the emitter, instead of flying away from it
    Vec2 gravity;
    Spread speed, awayPull, sidePull;
    bool turnsWithFlight = false;
    Spread startRadius, endRadius, roundSpeed;

    // Null, with a log line that names `what`, when there is nothing to emit.
    static std::shared_ptr<const EmitterSettings> read(const Value& file, std::string_view what);
    static std::shared_ptr<const EmitterSettings> ofFile(std::string_view name); // read once
};

} // namespace engine
