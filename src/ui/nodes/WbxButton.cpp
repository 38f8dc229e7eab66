#include "ui/nodes/WbxButton.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/sprite.h"
#include "engine/widgets/scroll_view.h"
#include "platform/StatisticManager.h"
#include "ui/Sounds.h"
#include "ui/UiUtils.h"
#include "ui/resources/VoiceControl.h"

using namespace engine;
using namespace engine::act;

namespace {

constexpr int kTouchActionTag = 101;
constexpr float kBounceSide = 330; // every button swells by as many units as one of this size
constexpr float kStill = 0.001f;

} // namespace

WbxButton* WbxButton::create(std::string_view normal, std::string_view pressed, std::string_view hover,
                             bool useSpriteFrames) {
    auto* button = make<WbxButton>();
    button->m_useSpriteFrames = useSpriteFrames;
    button->SetNormalButton(normal);
    button->SetPressedButton(pressed);
    button->SetHoverButton(hover);
    button->setAnchor({0.5f, 0.5f});
    return button;
}

bool WbxButton::init() {
    m_touch = listenForTouches(this, true, [this](Touch* touch, Event*) {
        return ScrollView::insideAllAround(this, touch) && OnTouchBegan(touch->point());
    });
    m_touch->moved = [this](Touch* touch, Event*) { OnTouchMove(touch->point()); };
    m_touch->ended = [this](Touch* touch, Event*) { OnTouchEnd(touch->point()); };
    m_touch->cancelled = [this](Touch*, Event*) { OnTouchCancel(); };
    m_touch->inborn = true;
    everyFrame(true);
    setPassColor(true);
    return true;
}

// ---- faces

NineSlice* WbxButton::addFace(std::string_view name) {
    auto* face =
        make<NineSlice>(m_useSpriteFrames ? Frames::get(name) : make<SpriteFrame>(Textures::load(name)));
    face->setSlicing(false);
    add(face);
    return face;
}

NineSlice* WbxButton::addExtraFace(std::string_view name, NineSlice* present) {
    if (name.empty()) return present;
    NineSlice* face = addFace(name);
    face->setPosition(UiUtils::sizeToVec2(face->contentSize()) / 2);
    return face;
}

std::vector<NineSlice*> WbxButton::faces() const {
    std::vector<NineSlice*> all{m_normal, m_hover, m_pressed};
    std::erase(all, nullptr);
    return all;
}

void WbxButton::SetNormalButton(std::string_view name) {
    m_normal = addFace(name);
    const Size size = m_normal->contentSize();
    setContentSize(size);
    m_normal->setPositionInParent({0.5f, 0.5f});
    m_amplitude *= kBounceSide / std::max({size.width, size.height, 1.0f});
}

void WbxButton::changeNormalButtonFrame(std::string_view frameName) {
    m_normal->setFrame(Frames::get(frameName));
}

void WbxButton::setCapInsets(Rect middle) {
    for (NineSlice* face : faces()) {
        face->setSlicing(true);
        face->setMiddle(middle);
    }
}

void WbxButton::setContentSize(Size size) {
    Node::setContentSize(size);
    for (NineSlice* face : faces())
        face->setContentSize(size);
}

void WbxButton::setOpacity(uint8_t opacity) {
    for (NineSlice* face : faces())
        face->setOpacity(opacity);
}

// ---- touches

bool WbxButton::buttonContainTouchPoint(Vec2 world) const {
    const Vec2 extent{contentSize().width * m_nominalScale.x, contentSize().height * m_nominalScale.y};
    const Rect area(position() - extent / 2, UiUtils::vec2ToSize(extent));
    return area.contains(parent() ? parent()->toLocal(world) : world);
}

bool WbxButton::OnTouchBegan(Vec2 point) {
    if (!m_bEnable || !visibleInTree() || !buttonContainTouchPoint(point)) return false;
    runTouchAnimate(false);
    VoiceControl::shared()->playEffect(ui::kButtonSound);
    BeginEvent();
    m_movedWhilePressed = false;
    m_pressedAt = worldPosition();
    return true;
}

void WbxButton::OnTouchMove(Vec2 point) {
    if (!m_bEnable || !visible()) return;
    if (const bool inside = buttonContainTouchPoint(point); inside != m_looksPressed)
        runTouchAnimate(!inside);
    MoveEvent();
    const Vec2 way = worldPosition() - m_pressedAt;
    if (!m_touch->swallows && (std::abs(way.x) > kStill || std::abs(way.y) > kStill))
        m_movedWhilePressed = true;
}

void WbxButton::OnTouchEnd(Vec2 point) {
    if (m_looksPressed) runTouchAnimate(true); // also one that was locked under the finger
    if (!m_bEnable) return;
    if (!m_movedWhilePressed && buttonContainTouchPoint(point)) ReleaseUpEvent();
}

void WbxButton::OnTouchCancel() {
    if (m_looksPressed) runTouchAnimate(true);
    CancelUpEvent();
}

void WbxButton::onClick(std::function<void()> click) {
    AddTouchEventListener([click = std::move(click)](Ref*, TouchEventType type) {
        if (type == ENDED && click) click();
    });
}

void WbxButton::ReleaseUpEvent() {
    if (!m_callback) return;
    StatisticManager::getInstance()->statisticButtonClick(cutPostfix(getButtonFullName(this)));
    SimulateTouchEvent(ENDED);
}

void WbxButton::SimulateTouchEvent(TouchEventType type) {
    const Ptr<Node> alive(this);
    if (const Callback callback = m_callback) callback(this, type); // a copy: it may set another
}

std::string WbxButton::getButtonFullName(const Node* node) {
    std::string path = node->name(), last = path;
    for (const Node* above = node->parent(); above; above = above->parent()) {
        if (above->name().empty() || above->name() == last) continue;
        last = above->name();
        path = last + "/" + path;
    }
    return path;
}

std::string WbxButton::cutPostfix(const std::string& text) {
    for (const char* extension : {".png", ".webp", ".pvr", ".jpg", ".jpeg"})
        if (const size_t at = text.find(extension); at != std::string::npos) return text.substr(0, at);
    return text;
}

// ---- motion

void WbxButton::setScale(float scale) {
    m_nominalScale = m_baseScale = {scale, scale};
    Node::setScale(scale);
}

void WbxButton::setTBtnScaleX(float x) {
    m_nominalScale.x = m_baseScale.x = x;
    setScaleX(x);
}

void WbxButton::setTBtnScaleY(float y) {
    m_nominalScale.y = m_baseScale.y = y;
    setScaleY(y);
}

void WbxButton::runTouchAnimate(bool release) {
    if (!m_touchScales) return;
    m_looksPressed = !release;
    UiUtils::deepColor(this, release ? Color3B{} : m_touchDownColor);
    m_baseScale = m_nominalScale * (release ? 1 : m_zoom);
    m_animating = true;

    const auto bounceAgain = [this] {
        m_animating = false;
        m_angle = kFirstAngle;
    };
    Action* action = together({ease(Ease::ElasticOut, scaleTo(0.5f, m_baseScale.x, m_baseScale.y), 0.2f),
                               sequence({delay(0.3f), call(bounceAgain)})});
    action->setTag(kTouchActionTag);
    stop(kTouchActionTag);
    run(action);
}

void WbxButton::restartBounceEnable() {
    m_bounces = true;
    m_animating = false;
}

void WbxButton::update(float dt) {
    constexpr double kTenTurns = 20 * std::numbers::pi;
    if (!m_bounces || m_animating) return;
    setScaleX(m_baseScale.x + (std::sin(m_angle) + 1) * m_amplitude);
    setScaleY(m_baseScale.y + (std::cos(m_angle) + 1) * m_amplitude);
    m_angle += dt * m_frequency;
    if (m_angle > kTenTurns) m_angle -= kTenTurns;
}

void WbxButton::appearDelayAnimate(float seconds) {
    setVisible(false);
    m_bounces = false;
    run(sequence({delay(seconds), show(), call([this] { Node::setScale(0); }),
                  ease(Ease::ElasticOut, scaleTo(0.8f, m_nominalScale.x, m_nominalScale.y), 0.5f),
                  call([this] { m_bounces = true; })}));
}
