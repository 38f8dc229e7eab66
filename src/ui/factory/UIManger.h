#pragma once

// Finding the widgets that UIFactory has made, and hearing their touches by name. Game thread only.

#include <functional>
#include <map>
#include <string>

#include "core/Singleton.h"
#include "engine/names.h"
#include "engine/widgets/button.h"

namespace Common {

using WidgetTouchType = engine::Button::Event;

// Holds widgets under a number and a name.
class UIManger {
public:
    static constexpr int InvalidWidgetID = -1, InvalidWidgetTag = Node::kNoTag;
    static inline int NextValidID = 0;

    static UIManger* getInstance() { return Singleton<UIManger>::getInstance(); }

    int regWidget(Node* widget, const std::string& name); // InvalidWidgetID when the name is taken
    Node* getWidget(int id) const;
    Node* getWidget(const std::string& name) const { return getWidget(idOf(name)); }
    void unregWidget(int id) { m_widgets.erase(id); }
    void unregWidget(const std::string& name) { unregWidget(idOf(name)); }
    void unregWidget(const Node* widget);
    void unregWidgetWithTag(int tag);
    void clear() { m_widgets.clear(); }

private:
    struct Entry {
        std::string name;
        Ptr<Node> widget;
    };
    int idOf(const std::string& name) const;

    std::map<int, Entry> m_widgets;
};

struct s_EventCallbackData {
    std::string eventName = "NULL";
    std::function<void(Ref* sender, WidgetTouchType type, void* userData)> callback;
};

// Where the touches of all widgets with an event name arrive.
class UILogicReceiver {
public:
    void onBtnUniCallback(Ref* sender, WidgetTouchType type, const std::string& eventName) const;
};

// The callbacks, by their event names.
class UICallbackManger {
public:
    static UICallbackManger* getInstance() { return Singleton<UICallbackManger>::getInstance(); }

    void bindCallback(const s_EventCallbackData& data) {
        m_callbacks.try_emplace(data.eventName, data);
    } // the first stays
    void unbindCallback(const std::string& name) { m_callbacks.erase(name); }
    const s_EventCallbackData* getEventCallbackData(const std::string& name) const;
    void invokeEventCallback(const std::string& name, Ref* sender, WidgetTouchType type,
                             void* userData) const;
    const UILogicReceiver* getLogicReceiver() const { return &m_receiver; }

private:
    std::map<std::string, s_EventCallbackData> m_callbacks;
    UILogicReceiver m_receiver;
};

// The base of the logic behind a screen of such widgets.
class UILogicBase {
public:
    UILogicBase(std::string name, int value)
        : m_name(std::move(name))
        , m_value(value) {}
    virtual ~UILogicBase() = default;

    virtual bool onLoadLogic() { return true; }
    virtual void onReleaseLogic() {}
    virtual bool initLogic() { return true; }

protected:
    std::string m_name;
    int m_value;
};

} // namespace Common
