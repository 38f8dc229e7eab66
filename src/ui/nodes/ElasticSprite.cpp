/*
 * Pulses a sprite by setting its scale anew each frame from a base and a phase. The public setters
 * record the base, while update calls Sprite::setScale directly, so that the pulse never becomes
 * the base.
 */
#include "ui/nodes/ElasticSprite.h"

#include <cmath>

#include "base/log.h"

using namespace engine;

ElasticSprite* ElasticSprite::create(const std::string& file) {
    Texture2D* texture = Textures::find(file);
    return texture ? make<ElasticSprite>(texture) : nullptr;
}

ElasticSprite* ElasticSprite::createWithSpriteFrame(SpriteFrame* frame) {
    return frame ? make<ElasticSprite>(frame) : nullptr;
}

ElasticSprite* ElasticSprite::createWithSpriteFrameName(const std::string& name) {
    SpriteFrame* frame = Frames::find(name);
    if (!frame) logLine("Invalid spriteFrameName: %s", name.c_str());
    return createWithSpriteFrame(frame);
}

void ElasticSprite::setBounceEnable(bool on) {
    if (on == m_bounces) return;
    m_bounces = on;
    if (!on) m_phase = 0;
    everyFrame(on);
}

void ElasticSprite::setScale(float s) {
    m_baseX = m_baseY = s;
    Sprite::setScale(s);
}

void ElasticSprite::setScale(float x, float y) {
    m_baseX = x;
    m_baseY = y;
    Sprite::setScale(x, y);
}

void ElasticSprite::setScaleX(float x) {
    m_baseX = x;
    Sprite::setScaleX(x);
}

void ElasticSprite::setScaleY(float y) {
    m_baseY = y;
    Sprite::setScaleY(y);
}

void ElasticSprite::onEnter() {
    Sprite::onEnter();
    // Needed because m_bounces starts as true, and setBounceEnable(true) then returns early.
    if (m_bounces) everyFrame(true);
}

void ElasticSprite::update(float dt) {
    constexpr float kTenTurns = 62.83185307179586f;
    // The + 1 keeps the addition from going below zero: base 1 and amplitude 0.015 give 1 to 1.03.
    Sprite::setScale(m_baseX + (std::sin(m_phase) + 1) * m_amplitude,
                     m_baseY + (std::cos(m_phase) + 1) * m_amplitude);
    m_phase += dt * m_frequency;
    // Takes off whole turns, so the wrap causes no jump.
    if (m_phase > kTenTurns) m_phase -= kTenTurns;
}
