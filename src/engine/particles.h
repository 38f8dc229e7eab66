#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "base/value.h"
#include "engine/node.h"
#include "engine/renderer.h"

namespace engine {

struct EmitterSettings;

// Throws out particles: sparks, smoke, confetti. It starts by itself; particles stay where they were
// born when it moves on. All emitters of a file share its settings and its texture.
class Emitter : public Node {
public:
    Emitter();
    ~Emitter() override;
    bool init() override { return true; } // nothing comes out, finished at once
    bool init(std::string_view file);     // so it is with a missing file
    bool init(const Value::Map& settings);

    void stopEmitting();   // those that live fade out
    void restart();        // from zero
    bool finished() const; // nothing comes any more, and no particle is left
    int living() const;

    // Stays set on an emitter that is used again.
    void setRemoveWhenFinished(bool on) { m_removeWhenFinished = on; }
    void setParticlesFollow(bool on) { m_follow = on; } // they move with the emitter
    void setTexture(Texture2D* texture);
    Texture2D* texture() const { return m_texture.get(); }
    void setBlend(Blend blend) { m_blend = blend; }

    void onEnter() override;
    void advance(float dt) override;
    void draw(Renderer& renderer, const Affine& world) override;

private:
    struct Particle;

    void use(std::shared_ptr<const EmitterSettings> settings);
    void emit(float dt);
    Particle born(Vec2 origin) const;
    void move(Particle& particle, float dt) const;

    std::shared_ptr<const EmitterSettings> m_settings;
    Ptr<Texture2D> m_texture;
    std::vector<Particle> m_particles;
    float m_elapsed = 0, m_due = 0;
    Blend m_blend = Blend::Normal;
    bool m_emitting = false, m_removeWhenFinished = false, m_follow = false;
};

} // namespace engine
