#include "ui/nodes/UIWaitingLayer.h"

#include "engine/input.h"
#include "engine/sprite.h"
#include "gamedata/SorbelMatchCommon.h"
#include "ui/UiUtils.h"
#include "ui/nodes/VisibleRect.h"

using namespace engine;

bool UIWaitingLayer::init() {
    SorbelMatchCommon::addTouchSwallow(this);
    add(make<ColorLayer>(Color4B(0, 0, 0, 100)));
    m_waitingSprite = make<Sprite>();
    m_waitingSprite->setBlend(Blend::Additive);
    m_waitingSprite->setPosition(VisibleRect::center());
    m_waitingSprite->run(act::forever(VisibleRect::createAnimate("Waiting_%d.png", 1, 8, 1.0f / 12)));
    add(m_waitingSprite);
    return true;
}

void UIWaitingLayer::onEnter() {
    Layer::onEnter();
    LayerOrderCtrl::getInstance()->push(this);
    Input::cancelTouches();
}

void UIWaitingLayer::onExit() {
    LayerOrderCtrl::getInstance()->remove(this);
    Layer::onExit();
}

// ---- the one of the running scene

namespace {

constexpr char kSharedName[] = "UiUtils_lyWaiting";
constexpr int kSharedZ = 9999;

Node* sharedLayer() {
    return Stage::scene() ? Stage::scene()->child(kSharedName) : nullptr;
}

} // namespace

void UiUtils::showWaitingLayer(bool invisible) {
    if (!Stage::scene()) return;
    if (!sharedLayer()) Stage::scene()->add(UIWaitingLayer::create(), kSharedZ, kSharedName);
    sharedLayer()->stopAll();
    sharedLayer()->setVisible(!invisible);
}

void UiUtils::showWaitingLayer(float delay) {
    showWaitingLayer(true);
    if (Node* layer = sharedLayer()) layer->run(act::sequence({act::delay(delay), act::show()}));
}

void UiUtils::hideWaitingLayer() {
    if (Node* layer = sharedLayer()) layer->leaveParent();
}

bool UiUtils::checkShowWaitingLayer() {
    return sharedLayer() != nullptr;
}
