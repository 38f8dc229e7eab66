/*
 * Finds or creates the notice among the direct children of the running scene and tells IapLayer
 * how it ended. layerClose sets the purchase state back to idle, while closeOnScene leaves the
 * state alone. An exit without a close under way is passed on as noticeIsGone.
 */
#include "store/screens/PopupLayerPurchaseFaild.h"

#include "engine/stage.h"
#include "store/IapLayer.h"

using namespace ui;
using engine::Stage;

bool PopupLayerPurchaseFaild::init() {
    makeSorry("PopupLayerPurchaseFaild", plain(""), 50);
    setNeedNotificationWhenExit(false); // what waits comes after the popup that sells
    return true;
}

void PopupLayerPurchaseFaild::onExit() {
    if (!closing()) IapLayer::getInstance()->noticeIsGone();
    SorryNotice::onExit();
}

void PopupLayerPurchaseFaild::layerClose() {
    if (closeThen({})) IapLayer::getInstance()->updateState(IAPState_Idle);
}

// One that is on its way out would take a new text with it.
PopupLayerPurchaseFaild* PopupLayerPurchaseFaild::current() {
    if (!Stage::scene()) return nullptr;
    for (const Ptr<Node>& child : Stage::scene()->children()) {
        auto* notice = dynamic_cast<PopupLayerPurchaseFaild*>(child.get());
        if (notice && !notice->closing()) return notice;
    }
    return nullptr;
}

void PopupLayerPurchaseFaild::showOnScene(const std::string& text) {
    constexpr int kOverWaitingLayer = 999999;
    if (!Stage::scene()) return;
    PopupLayerPurchaseFaild* notice = current();
    // A notice that is already closing does not count as current, so a new one can be added while
    // the old one is still on the scene.
    if (!notice) notice = Ui{Stage::scene()}.add(make<PopupLayerPurchaseFaild>(), kOverWaitingLayer);
    notice->showWithTips(text);
}

void PopupLayerPurchaseFaild::closeOnScene() {
    if (PopupLayerPurchaseFaild* notice = current()) notice->closeThen({});
}
