/*
 * Turns a widget type with a few strings, or a layout record, into an engine widget. The table
 * kKinds pairs each type with a function that makes the widget and one that reads its strings;
 * WidgetCreator and WidgetSetter both look the type up there. produceUI makes the widget, applies
 * the strings, runs the caller's package on it and returns everything in an s_Order. A layout
 * record takes the same path, with its naming, placing and wiring as the package.
 */
#include "ui/factory/UIFactory.h"

#include <algorithm>

#include "core/Logger.h"
#include "core/text/CommonHelper.h"
#include "engine/rich_text.h"
#include "engine/widgets/atlas_text.h"
#include "engine/widgets/bitmap_text.h"
#include "engine/widgets/check_box.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/page_view.h"
#include "engine/widgets/slider.h"
#include "engine/widgets/stack.h"
#include "ui/factory/UIManger.h"

using namespace engine;

namespace Common {

namespace {

using Strings = WidgetProperties;

float wholeNumber(const std::string& text) {
    return float(CommonHelper::String2Int(text));
}

// An empty name stands for an optional picture that is left out, so it is not looked up.
SpriteFrame* frameIfNamed(const std::string& name) {
    return name.empty() ? nullptr : Frames::get(name);
}

// ---- What the strings mean for each kind

void dress(Button& button, const Button::Pictures& pictures) {
    button.setPictures(pictures);
    if (pictures.normal) button.setContentSize(pictures.normal->size());
}

// The number of strings picks the form, and checking it also guards the indexing. The other
// setters do the same.
void setUpButton(Button& button, const Strings& s) {
    if (s.size() == 1) dress(button, Button::Pictures::fromFiles(s[0]));
    if (s.size() == 3) dress(button, Button::Pictures::fromFrames(s[0], s[1], s[2]));
}

void setUpCheckBox(CheckBox& box, const Strings& s) {
    if (s.size() != 1 && s.size() != 5) return;
    const bool file = s.size() == 1;
    const auto pictures =
        file ? Button::Pictures::fromFiles(s[0]) : Button::Pictures::fromFrames(s[0], s[1], s[3]);
    dress(box, pictures);
    file ? box.setMark(pictures.normal.get()) : box.setMark(Frames::get(s[2]), frameIfNamed(s[4]));
}

void setUpImage(Sprite& image, const Strings& s) {
    if (s.size() == 1) image.setFrame(s[0]);
}

void setUpText(Label& label, const Strings& s) {
    if (s.size() == 3) label.init(s[0], s[1], wholeNumber(s[2]));
}

void setUpAtlasText(AtlasText& text, const Strings& s) {
    if (s.size() == 5) text.init(s[0], s[1], {wholeNumber(s[2]), wholeNumber(s[3])}, s[4][0]);
}

void setUpLoadingBar(ProgressSprite& bar, const Strings& s) {
    if (s.size() != 2) return;
    bar.setFrame(s[0]);
    bar.setKind(ProgressSprite::Kind::Bar);
    // With the midpoint at the left edge and change only in width, the bar fills from left to
    // right at full height: 25 percent shows its left quarter.
    bar.setMidpoint({0, 0.5f});
    bar.setChangeRate({1, 0});
    bar.setPercent(CommonHelper::String2Float(s[1]));
}

void setUpSlider(Slider& slider, const Strings& s) {
    if (s.size() != 5) return;
    slider.setPictures(Frames::get(s[0]), Frames::get(s[1]), frameIfNamed(s[2]), frameIfNamed(s[3]));
    slider.setPercent(wholeNumber(s[4]));
}

void setUpTextField(EditBox& field, const Strings& s) {
    if (s.size() != 3) return;
    field.setPlaceholder(s[0]);
    field.setFont(s[1], wholeNumber(s[2]));
    field.setPlaceholderFont(s[1], wholeNumber(s[2]));
}

void setUpBitmapText(BitmapText& text, const Strings& s) {
    if (s.size() == 2) text.init(s[0], s[1]);
}

// The result of setUp tells whether the node has the right class and, for a kind that reads
// strings, whether there were any. It does not tell whether their number was right.
struct Kind {
    WidgetType type;
    const char* description;
    Node* (*create)();
    bool (*setUp)(Node*, const Strings&);
};

// Neither lambda captures anything, so both convert to the plain pointers in Kind. A null node
// fails the cast and gives false, which is why produceUI can call the setter before it checks the
// widget.
template <class Widget, auto setUp = nullptr>
constexpr Kind kind(WidgetType type, const char* description) {
    return {type, description, []() -> Node* { return make<Widget>(); },
            [](Node* node, [[maybe_unused]] const Strings& strings) {
                auto* widget = dynamic_cast<Widget*>(node);
                // Has to be decided at compile time, as calling a setUp of nullptr would not
                // compile.
                if constexpr (!std::is_null_pointer_v<decltype(setUp)>) {
                    if (!widget || strings.empty()) return false;
                    setUp(*widget, strings);
                }
                return widget != nullptr;
            }};
}

constexpr Kind kKinds[] = {
    kind<Node>(WidgetType_Widget, "Widget"),
    kind<Node>(WidgetType_Layout, "Layout"),
    kind<Button, setUpButton>(WidgetType_Button, "Button"),
    kind<CheckBox, setUpCheckBox>(WidgetType_CheckBox, "CheckBox"),
    kind<Sprite, setUpImage>(WidgetType_ImageView, "Image"),
    kind<Label, setUpText>(WidgetType_Text, "Label"),
    kind<AtlasText, setUpAtlasText>(WidgetType_TextAtlas, "AtlasText"),
    kind<ProgressSprite, setUpLoadingBar>(WidgetType_LoadingBar, "LoadingBar"),
    kind<ScrollView>(WidgetType_ScrollView, "ScrollView"),
    kind<ListView>(WidgetType_ListView, "ListView"),
    kind<Slider, setUpSlider>(WidgetType_Slider, "Slider"),
    kind<EditBox, setUpTextField>(WidgetType_TextField, "EditBox"),
    kind<BitmapText, setUpBitmapText>(WidgetType_TextBMFont, "BitmapText"),
    kind<PageView>(WidgetType_PageView, "PageView"),
    kind<RichText>(WidgetType_RichText, "RichText"),
    kind<Box>(WidgetType_HBox, "Box"),
};

const Kind* kindOf(WidgetType type) {
    const Kind* found = std::ranges::find(kKinds, type, &Kind::type);
    return found == std::end(kKinds) ? nullptr : found;
}

// ---- Layout records

// A widget that takes no touches of its own gets a clear button of its size.
void wire(Node* widget, const std::string& eventName) {
    // A CheckBox passes as well, since it is a Button too, and gets the handler directly.
    auto* button = dynamic_cast<Button*>(widget);
    if (!button) {
        button = make<Button>();
        // The size is taken once, so the strings must have been applied before the wiring.
        button->setContentSize(widget->contentSize());
        button->setPositionInParent({0.5f, 0.5f});
        widget->add(button, -1);
    }
    // The receiver is told of the widget, not of a button added here. The name is copied because
    // the record may be gone by the time of a touch.
    button->setHandler([widget, eventName](Button*, Button::Event event) {
        UICallbackManger::getInstance()->getLogicReceiver()->onBtnUniCallback(widget, event, eventName);
    });
}

void _layoutSetter(Node* widget, const s_LayoutInfo& info) {
    widget->setName(info.name);
    // Any other mode, such as the 0 of a fresh record, leaves the position alone.
    if (info.positionMode == s_LayoutInfo::Absolute) widget->setPosition(info.x, info.y);
    if (info.positionMode == s_LayoutInfo::ShareOfParent) widget->setPositionInParent({info.x, info.y});
    if (info.positionMode == s_LayoutInfo::Centred) widget->setPositionInParent({0.5f, 0.5f});
    widget->setScale(info.scale);
    if (!info.eventName.empty()) wire(widget, info.eventName);
}

} // namespace

Node* WidgetCreator::createWidget(WidgetType type) {
    const Kind* found = kindOf(type);
    return found ? found->create() : nullptr;
}

bool WidgetSetter::setWidgetProperty(WidgetType type, Node* widget, const WidgetProperties& properties) {
    const Kind* found = kindOf(type);
    // WidgetType_HBox lies above the limit and so gets false, though createWidget makes it.
    return found && type <= WidgetType_RichText && found->setUp(widget, properties);
}

Node* LayoutCreator::createWidgetWithLayout(const s_LayoutInfo* info) {
    if (!info) return nullptr;
    Node* widget = WidgetCreator::createWidget(info->widgetType);
    if (!widget) Logger::log_warn("create widget error, widget type = %d", info->widgetType);
    return widget;
}

UIFactory::s_Order UIFactory::produceUI(WidgetType type, WidgetProperties properties, Package package) const {
    s_Order order{.widgetType = type,
                  .widget = WidgetCreator::createWidget(type),
                  .properties = std::move(properties),
                  .package = std::move(package)};
    // A false is only logged and the order goes on: a Button without strings is still handed back
    // as complete.
    if (!WidgetSetter::setWidgetProperty(type, order.widget.get(), order.properties))
        Logger::log_error("pick order error!");
    // For an unknown type the order ends here, with complete false, the name "nil" and the package
    // not run. Past this line kindOf is sure to find a row.
    if (!order.widget) return order;
    order.name = kindOf(type)->description;
    if (order.package) order.package(order.widget.get());
    order.complete = true;
    return order;
}

UIFactory::s_Order UIFactory::produceUI(const s_LayoutInfo& info) const {
    // The cast makes a negative count huge, so -1 and 4 both become 0 and nothing is read past the
    // three strings.
    const size_t count = size_t(info.propertyCount) <= info.properties.size() ? info.propertyCount : 0;
    // Captures a copy of info, since the package stays in the returned order and can outlive the
    // record.
    return produceUI(info.widgetType, {info.properties.begin(), info.properties.begin() + count},
                     [info](Node* widget) { _layoutSetter(widget, info); });
}

} // namespace Common
