#include "ui/popup/PopupLayerManager.h"

#include <algorithm>

#include "core/Singleton.h"
#include "gamedata/StrDataBase.h"
#include "ui/popup/PopupLayerBase.h"

namespace {

void comeBack(PopupLayerBase* layer, Vec2 panelPos) {
    if (layer->closing()) return; // its exit calls the next one
    layer->setVisible(true);
    if (panelPos != Vec2{}) layer->setPanelPos(panelPos);
    layer->intoAnimate();
}

} // namespace

PopupLayerManager* PopupLayerManager::getInstance() {
    return Singleton<PopupLayerManager>::getInstance();
}

bool PopupLayerManager::show(PopupLayerEnum type, Node* parent, int zOrder) {
    open({.type = type, .parent = parent, .zOrder = zOrder});
    return false;
}

void PopupLayerManager::push(PopupLayerEnum type, Node* parent, int zOrder) {
    push({.type = type, .parent = parent, .zOrder = zOrder});
}

void PopupLayerManager::pushWithHide(PopupLayerEnum type, PopupLayerBase* layer, Vec2 panelPos) {
    push({.type = type, .layer = layer, .panelPos = panelPos});
    layer->setVisible(false);
}

bool PopupLayerManager::pop() {
    std::erase_if(m_popupStack, [](const PopupProperty& record) { return !record.layer && !record.parent; });
    if (m_popupStack.empty()) return true;
    const PopupProperty top = m_popupStack.back();
    m_popupStack.pop_back();
    if (!top.layer) return !open(top) && pop();
    comeBack(top.layer, top.panelPos);
    return false;
}

bool PopupLayerManager::open(const PopupProperty& record) const {
    const auto row = std::ranges::find(m_table, record.type, &PopupRow::type);
    if (row == m_table.end()) engine::logLine("Popup %d is not shown: there is none", record.type);
    if (row == m_table.end() || !record.parent || (row->event && !row->event->valid)) return false;
    PopupLayerBase* popup = row->make();
    if (popup && record.parent) record.parent->add(popup, record.zOrder);
    return popup;
}

void PopupLayerManager::removeTopLayer() {
    if (m_popupStack.empty()) return;
    PopupLayerBase* layer = m_popupStack.back().layer;
    m_popupStack.pop_back();
    if (!layer) return;
    layer->setNeedNotificationWhenExit(false);
    layer->leaveParent();
}

void PopupLayerManager::clear() {
    for (const PopupProperty& record : std::vector(m_popupStack))
        if (record.layer && !record.layer->visible()) record.layer->leaveParent();
    m_popupStack.clear();
}

void PopupLayerManager::popupLeft(PopupLayerBase* popup, bool showNext) {
    const auto holdsIt = [popup](const PopupProperty& record) { return record.layer.was(popup); };
    // A hidden popup on top has used up its turn with its own record: its child is still open.
    const bool wasNext = !m_popupStack.empty() && holdsIt(m_popupStack.back());
    std::erase_if(m_popupStack, holdsIt);
    if (showNext && !wasNext) pop();
}
