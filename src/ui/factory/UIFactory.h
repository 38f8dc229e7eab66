#pragma once

// The engine's widgets from plain data: a kind and a few strings, or a layout record.

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/names.h"

// With the strings that each kind takes. Pictures are frames, but for the forms with one file.
enum WidgetType : int {
    WidgetType_Widget = 1,
    WidgetType_Layout,
    WidgetType_Button,     // file; or normal, pressed, disabled
    WidgetType_CheckBox,   // file; or box, pressed box, mark, disabled box, disabled mark
    WidgetType_ImageView,  // picture
    WidgetType_Text,       // text, font, size
    WidgetType_TextAtlas,  // text, file, width and height of a letter, first letter
    WidgetType_LoadingBar, // picture, percent
    WidgetType_ScrollView,
    WidgetType_ListView,
    WidgetType_Slider,     // bar, ball, pressed ball, disabled ball, percent
    WidgetType_TextField,  // placeholder, font, size
    WidgetType_TextBMFont, // text, font file
    WidgetType_PageView,
    WidgetType_RichText = 16,
    WidgetType_HBox = 20,
};

namespace Common {

using WidgetProperties = std::vector<std::string>;

struct s_LayoutInfo {
    enum PositionMode : int { Absolute = 1, ShareOfParent, Centred };

    std::string name;
    WidgetType widgetType{};
    float x = 0, y = 0;
    int propertyCount = 0; // 1 to 3 of the strings; any other number: none
    std::array<std::string, 3> properties;
    std::string eventName; // of a callback in UICallbackManger
    float scale = 1;
    PositionMode positionMode{};
};

struct WidgetCreator {
    static Node* createWidget(WidgetType type); // null for an unknown kind
};

struct WidgetSetter {
    // False for a widget of another kind, or without strings where it needs some. A wrong number of them
    // changes nothing.
    static bool setWidgetProperty(WidgetType type, Node* widget, const WidgetProperties& properties);
};

struct LayoutCreator {
    static Node* createWidgetWithLayout(const s_LayoutInfo* info); // bare; null with a line in the log
};

// Makes a widget, gives it its properties and hands it back, for the caller to add to a parent.
class UIFactory {
public:
    using Package = std::function<void(Node* widget)>;

    struct s_Order {
        static inline int orderIDNext = 0;

        int orderID = orderIDNext++;
        WidgetType widgetType{};
        Ptr<Node> widget;
        bool complete = false; // false: there is no such kind of widget
        std::string name = "nil";
        WidgetProperties properties;
        Package package;
    };

    static UIFactory* getInstance() { return Singleton<UIFactory>::getInstance(); }

    s_Order produceUI(WidgetType type, WidgetProperties properties, Package package = {}) const;
    s_Order produceUI(const s_LayoutInfo& info) const; // named, placed, scaled and wired as well
};

} // namespace Common
