/*
 * Each step gives birth to the particles that are due, then ages and moves all of them, so a new
 * one takes part in the step of its birth. Settings are shared and only read; born() picks a
 * particle's values from them and turns each end value into a change per second, which move() adds
 * up. Places are kept relative to the emitter's place at birth, and draw() makes one quad of each
 * particle.
 */
#include "engine/particles.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/emitter_settings.h"

namespace engine {

namespace {

constexpr float kRadians = std::numbers::pi_v<float> / 180;

Vec2 towards(float degrees) {
    return {std::cos(degrees * kRadians), std::sin(degrees * kRadians)};
}

// Rounds to the nearest step: 0.5 becomes 128. Colours may drift a little past their ends in
// move(), and the clamp catches that.
uint8_t channel(float value) {
    return static_cast<uint8_t>(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f);
}

} // namespace

// Each Step is a change per second. Circling particles use the last line of fields, the others
// flight and the two pulls.
struct Emitter::Particle {
    float left = 0; // seconds to live
    Vec2 origin;    // the emitter's place when it was born, on the screen
    Vec2 place;     // from there
    float colour[4], colourStep[4];
    float size = 0, sizeStep = 0, spin = 0, spinStep = 0;
    // Velocity, in units per second.
    Vec2 flight;
    float awayPull = 0, sidePull = 0;
    float angle = 0, angleStep = 0, radius = 0, radiusStep = 0; // of those that go round
};

// These two stand here because Particle is incomplete in the header, and the vector needs its full
// type.
Emitter::Emitter() = default;
Emitter::~Emitter() = default;

bool Emitter::init(std::string_view file) {
    use(EmitterSettings::ofFile(file));
    return true;
}

bool Emitter::init(const Value::Map& settings) {
    use(EmitterSettings::read(Value(settings), "a dictionary"));
    return true;
}

void Emitter::use(std::shared_ptr<const EmitterSettings> settings) {
    // Without settings a new emitter stays empty and counts as finished.
    if (!settings) return;
    m_texture = settings->texture;
    m_blend = settings->blend;
    m_follow = settings->follows;
    setPosition(settings->place);
    // Comes last, since the lines above still read through settings.
    m_settings = std::move(settings);
    m_emitting = true;
}

void Emitter::stopEmitting() {
    m_emitting = false;
    m_due = 0;
}

void Emitter::restart() {
    m_particles.clear();
    m_elapsed = m_due = 0;
    // emit() uses the settings without a check, so it must not run when there are none.
    m_emitting = m_settings != nullptr;
}

bool Emitter::finished() const {
    return !m_emitting && m_particles.empty();
}
int Emitter::living() const {
    return static_cast<int>(m_particles.size());
}
void Emitter::setTexture(Texture2D* texture) {
    m_texture = texture;
}

// A clean-up ended the last stay on stage; an emitter can be used again.
void Emitter::onEnter() {
    moveAs(Motion::Particles);
    Node::onEnter();
}

void Emitter::advance(float dt) {
    if (m_emitting) emit(dt);
    for (size_t i = 0; i < m_particles.size();) {
        Particle& particle = m_particles[i];
        particle.left -= dt;
        if (particle.left > 0) {
            move(particle, dt);
            ++i;
        } else {
            // The last particle fills the gap, and i stays so that it is aged as well. This avoids
            // shifting the rest, but their order changes.
            particle = m_particles.back();
            m_particles.pop_back();
        }
    }
    if (m_removeWhenFinished && finished()) leaveParent();
}

void Emitter::emit(float dt) {
    const EmitterSettings& s = *m_settings;
    m_particles.reserve(s.most);
    const Affine place = world();
    // While the emitter is full nothing more falls due, so no burst is saved up for later.
    // Otherwise the rest carries over: a rate of 30 and a step of 0.05 s give 1.5, so one is born
    // and 0.5 waits.
    if (m_particles.size() < s.most) m_due += dt * s.rate;
    for (; m_due >= 1 && m_particles.size() < s.most; m_due -= 1)
        m_particles.push_back(born({place.tx, place.ty}));
    m_elapsed += dt;
    // A negative duration never ends; 0 ends after the first step.
    if (s.duration >= 0 && m_elapsed >= s.duration) stopEmitting();
}

Emitter::Particle Emitter::born(Vec2 origin) const {
    const EmitterSettings& s = *m_settings;
    Particle p;
    p.left = std::max(s.life.pick(), 0.0f);
    // A life of 0 would divide by zero; such a particle is gone again in the same step.
    const float perSecond = p.left > 0 ? 1 / p.left : 0;
    p.origin = origin;
    p.place = {s.placeX.pick(), s.placeY.pick()};
    for (int i = 0; i < 4; ++i) {
        p.colour[i] = std::clamp(s.startColour[i].pick(), 0.0f, 1.0f);
        // From 1 to 0 in a life of 2 s makes -0.5 a second.
        p.colourStep[i] = (std::clamp(s.endColour[i].pick(), 0.0f, 1.0f) - p.colour[i]) * perSecond;
    }
    constexpr float kAsAtStart = -1; // an end size that stands for the start size
    p.size = std::max(s.startSize.pick(), 0.0f);
    if (s.endSize.middle != kAsAtStart) p.sizeStep = (std::max(s.endSize.pick(), 0.0f) - p.size) * perSecond;
    p.spin = s.startSpin.pick();
    p.spinStep = (s.endSpin.pick() - p.spin) * perSecond;

    const float angle = s.angle.pick();
    if (s.circles) {
        p.angle = angle;
        p.angleStep = s.roundSpeed.pick();
        p.radius = s.startRadius.pick();
        p.radiusStep = (s.endRadius.pick() - p.radius) * perSecond;
    } else {
        p.flight = towards(angle) * s.speed.pick();
        p.awayPull = s.awayPull.pick();
        p.sidePull = s.sidePull.pick();
        // draw() negates the spin, so the right side of the picture points along the flight at
        // birth.
        if (s.turnsWithFlight) p.spin = -angle;
    }
    return p;
}

void Emitter::move(Particle& p, float dt) const {
    if (m_settings->circles) {
        p.angle += p.angleStep * dt;
        p.radius += p.radiusStep * dt;
        // The particle stands opposite its angle: 0 degrees and radius 10 give (-10, 0).
        p.place = -towards(p.angle) * p.radius;
    } else {
        const float far = p.place.length();
        // Right at the origin there is no direction away, so only gravity pulls there.
        const Vec2 away = far > 0 ? p.place / far : Vec2{};
        const Vec2 aside{-away.y, away.x};
        p.flight += (away * p.awayPull + aside * p.sidePull + m_settings->gravity) * dt;
        // Uses the velocity just changed, not the one from before the step.
        p.place += p.flight * dt;
    }
    for (int i = 0; i < 4; ++i)
        p.colour[i] += p.colourStep[i] * dt;
    p.size = std::max(0.0f, p.size + p.sizeStep * dt);
    p.spin += p.spinStep * dt;
}

// Scale and rotation of the emitter hold for all its particles; its place only for those that follow.
void Emitter::draw(Renderer& renderer, const Affine& world) {
    if (m_particles.empty() || !m_texture) return;
    static std::vector<Quad> quads; // keeps its memory for the next one
    quads.clear();
    const Color4B shown = shownColor();
    const auto placed = [&world](Vec2 v) {
        // Leaves out the shift of world, which is added to the centre only for particles that
        // follow.
        return Vec2{world.a * v.x + world.c * v.y, world.b * v.x + world.d * v.y};
    };
    for (const Particle& p : m_particles) {
        const Vec2 centre = placed(p.place) + (m_follow ? Vec2{world.tx, world.ty} : p.origin);
        const Vec2 way = towards(-p.spin) * (p.size / 2);
        // up is way turned a quarter to the left. Both are half a side long, so the corners lie at
        // centre plus or minus each.
        const Vec2 right = placed(way), up = placed({-way.y, way.x});
        const Color4B colour = premultiplied({channel(p.colour[0] * static_cast<float>(shown.r) / 255),
                                              channel(p.colour[1] * static_cast<float>(shown.g) / 255),
                                              channel(p.colour[2] * static_cast<float>(shown.b) / 255)},
                                             channel(p.colour[3] * static_cast<float>(shown.a) / 255));
        const auto corner = [colour](Vec2 at, float u, float v) { return Vertex{at.x, at.y, u, v, colour}; };
        quads.push_back({corner(centre - right - up, 0, 1), corner(centre + right - up, 1, 1),
                         corner(centre - right + up, 0, 0), corner(centre + right + up, 1, 0)});
    }
    // Neighbours of the same height may mix, so that many small bursts go to the card together.
    const auto family = reinterpret_cast<uintptr_t>(parent()) ^ (uint64_t(uint32_t(z())) << 32);
    // The set lowest bit keeps the group from being 0. The corners are in world places already, so
    // no transform goes with them.
    renderer.quads({.texture = m_texture.get(), .blend = m_blend, .group = family | 1}, quads.data(),
                   quads.size(), {});
}

} // namespace engine
