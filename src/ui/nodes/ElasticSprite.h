#pragma once

#include <string>

#include "engine/sprite.h"

// A picture that breathes: it swells and shrinks a little, width and height a quarter period apart. The
// scale that others set is the one it swells from.
class ElasticSprite : public engine::Sprite {
public:
    // Null when there is no such picture.
    static ElasticSprite* create(const std::string& file);
    static ElasticSprite* createWithSpriteFrame(engine::SpriteFrame* frame);
    static ElasticSprite* createWithSpriteFrameName(const std::string& name);

    void setBounceEnable(bool on); // when it stops, the scale stays as it is shown
    void setBounceFrequency(float f) { m_frequency = f; }
    void setBounceAmplitude(float a) { m_amplitude = a; }

    void setScale(float s) override;
    void setScale(float x, float y) override;
    void setScaleX(float x) override;
    void setScaleY(float y) override;

    void onEnter() override;
    void update(float dt) override;

private:
    bool m_bounces = true;
    float m_frequency = 2, m_amplitude = 0.015f, m_phase = 0;
    float m_baseX = 1, m_baseY = 1;
};
