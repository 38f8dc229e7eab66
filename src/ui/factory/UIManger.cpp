/*
 * Registers widgets by number and name, and routes touches by event name. A touch comes from the
 * handler that UIFactory sets, is checked by UILogicReceiver and reaches the callback that
 * UICallbackManger holds under that name. Without such a callback it is dropped silently.
 */
#include "ui/factory/UIManger.h"

#include "core/Logger.h"

namespace Common {

int UIManger::regWidget(Node* widget, const std::string& name) {
    // Counts up even when the registration is then refused, so the numbers can have gaps.
    const int id = NextValidID++;
    if (!widget || idOf(name) != InvalidWidgetID) return InvalidWidgetID;
    m_widgets[id] = {name, widget};
    return id;
}

int UIManger::idOf(const std::string& name) const {
    for (const auto& [id, entry] : m_widgets)
        if (entry.name == name) return id;
    return InvalidWidgetID;
}

Node* UIManger::getWidget(int id) const {
    const auto found = m_widgets.find(id);
    return found == m_widgets.end() ? nullptr : found->second.widget.get();
}

void UIManger::unregWidget(const Node* widget) {
    // Must return right after the erase, which invalidates the iterator that the loop stands on.
    for (const auto& [id, entry] : m_widgets)
        if (entry.widget == widget) return unregWidget(id);
}

void UIManger::unregWidgetWithTag(int tag) {
    std::erase_if(m_widgets, [tag](const auto& item) { return item.second.widget->tag() == tag; });
}

void UILogicReceiver::onBtnUniCallback(Ref* sender, WidgetTouchType type,
                                       const std::string& eventName) const {
    // The cast turns away a null sender as well as one that is no Node.
    if (!dynamic_cast<Node*>(sender) || eventName.empty())
        return Logger::log_warn("a widget's touch lacks its node or its event name");
    UICallbackManger::getInstance()->invokeEventCallback(eventName, sender, type, nullptr);
}

const s_EventCallbackData* UICallbackManger::getEventCallbackData(const std::string& name) const {
    const auto found = m_callbacks.find(name);
    return found == m_callbacks.end() ? nullptr : &found->second;
}

void UICallbackManger::invokeEventCallback(const std::string& name, Ref* sender, WidgetTouchType type,
                                           void* userData) const {
    const s_EventCallbackData* data = getEventCallbackData(name);
    // A copy, since the callback may unbind itself.
    if (const auto callback = data ? data->callback : nullptr) callback(sender, type, userData);
}

} // namespace Common
