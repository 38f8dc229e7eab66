#pragma once

#include "core/messages/MessageCenter.h"
#include "ui/Kit.h"
#include "ui/nodes/ControlResourceLayer.h"
#include "ui/nodes/LayerOrderCtrl.h"

enum PopupLayerEnum : int;

namespace ui {

// What nearly every popup has. What is left out is not made. Here and in Notice, a node without a place is
// marked for the layout group, in the order of the fields.
struct PopupFrame {
    Name name;  // of the popup; its sheets are booked under it
    Name sheet; // "popup_rate_#0" for that ".plist" with its ".webp"
    Name panel; // a picture, in the middle of the screen
    Name panelName = "bgPanel";
    float panelScale = 1;
    bool panelInLayout = false;
    Text title; // "labTitle"; never wider than UiUtils::TitleLongLimit
    TextStyle titleStyle = kTitle;
    Vec2 titleAt;
    Name closeName; // with one, the close button is made
    Vec2 closeAt;
};

struct NoticePicture {
    Name picture;
    Name name = "contentSpr";
    Vec2 at;
};
struct NoticeText {
    Text text;
    TextStyle style = kBody;
    Size box;
    int lineHeight = 0;
    Name name = "labContent";
    Vec2 at;
};
struct NoticeButton {
    Name picture = "common_btn_green_1.png";
    Text title;
    TextStyle style = kButtonText;
    Vec2 titleAt; // without one, the button's middle
    Name name = "confirmBtn";
    Call click; // without one, layerClose
    Vec2 at;
};

// A whole popup that says one thing.
struct Notice {
    PopupFrame frame;
    NoticePicture picture;
    NoticeText text;
    NoticeButton button, second;
    Name layout;
};

} // namespace ui

// The base of every popup: it dims and covers what lies below, drops its panel in and lifts it out, closes
// on the back key, hears all messages, and when it leaves lets the next waiting popup come.
//
//     class PopupLayerRate : public PopupLayerBase {
//     public:
//         bool init() override {
//             const auto panel = makeFrame({.name = "PopupLayerRate", .sheet = "popup_rate_#0"});
//             panel.picture("game_rate_img_star.png").layout("contentSprite");
//             applyLayout("PopupLayerRate");
//             intoAnimate();
//             return true;
//         }
//     };
//     POPUP_MAKER(PopupLayerRate) // after the class, outside any namespace
//
// Its number stands in core/PopupLayerEnum.h. A popup with arguments has none: it has init(arguments) and a
// header, and is made with make<>.
class PopupLayerBase : public ControlResourceLayer, public LayerOrderBase, public dk::MessageObserver {
public:
    static constexpr int kZ = 4; // of popups on a scene's layer
    static constexpr int kNoSound = -1;

    bool init() override; // the backdrop; makeFrame and makeNotice call it
    void onEnter() override;
    void onExit() override;

    // The panel's ways in and out, with touches locked meanwhile; the way in is also taken on coming back
    // from another popup. Override them to move more, or otherwise (intoWith, outWith).
    virtual void intoAnimate(ui::Call then = {});
    virtual void outAnimate(ui::Call then);

    // What the close button and the back key do. An override goes through closeThen:
    //     void layerClose() override { if (closeThen([] { goOn(); })) countClose(); }
    virtual void layerClose() { closeThen({}); }
    bool closeThen(ui::Call then); // the way out, `then`, removal. Only the first call counts and is true
    bool closing() const { return m_closing; }
    void onClickBtnClose() { layerClose(); }

    void handleBackPress() override; // not while touches are locked or the waiting layer is up
    void handleMessage(std::string, dk::MessageBase*) override {} // ui::listen is shorter

    void setNeedNotificationWhenExit(bool on) { m_needNotificationWhenExit = on; }
    void setPanelPos(Vec2 position);
    Vec2 getPanelPos() const { return m_panel ? m_panel->position() : Vec2{}; }
    void addSwallowTouchLayer() { ui::lockTouches(this); }
    void removeSwallowTouchLayer() { ui::unlockTouches(this); }

protected:
    // --- Building ---

    ui::Ui<Node> self() { return this; }
    ui::Ui<Node> makeFrame(const ui::PopupFrame& frame); // returns the panel
    ui::Ui<Node> makeNotice(const ui::Notice& notice);   // with its layout applied; intoAnimate is left to do
    // The parts of a frame, for another order or other pictures.
    ui::Ui<ui::Sprite> makePanel(ui::Name picture);
    ui::Ui<Node> makePanel(Size size); // an empty one, with its anchor in the middle
    ui::Ui<ui::Label> makeTitle(const ui::Text& text, const ui::TextStyle& style = ui::kTitle);
    ui::Ui<WbxButton> makeCloseButton(ui::Name picture = "common_res_close_btn.png");
    void applyLayout(ui::Name group); // "" only ends the marks

    // --- Moving ---

    void intoWith(ActionInterval* motion, ui::Call then = {}); // the panel, or else the popup, runs it
    void outWith(ActionInterval* motion, ui::Call then);
    void movesWithPanel(ui::Call into, ui::Call out); // a balance bar, say: told when a way begins

    // --- Leading elsewhere; the other popup comes on this one's parent, at its z ---

    void openChild(PopupLayerEnum child); // this one waits hidden, and comes back when the child has closed
    void parkThen(ui::Call open);         // the same for a child that `open` adds
    void openInstead(PopupLayerEnum next);
    void openGoldShop(PopupLayerEnum own); // closes; after the shop a new popup of type `own` opens
    void closeWithError(ExceptionState state);

    ui::Ui<Node> m_panel;
    ui::Ui<ui::Label> m_title;
    ui::Ui<engine::ColorLayer> m_maskLayer;
    engine::TouchListener* m_touchListener = nullptr; // takes every touch; set its `ended` to hear taps
    bool m_hideSideButtons = true;                    // of the map, while the popup is there
    bool m_needNotificationWhenExit = true;
    int m_openSoundId = kNoSound;

private:
    Node* mover() { return m_panel ? m_panel.get() : this; }
    Vec2 aboveScreen();
    engine::Action* move(ActionInterval* motion, ui::Call then);
    void setSideButtonsHidden(bool hidden);

    std::vector<std::pair<ui::Call, ui::Call>> m_companions;
    Vec2 m_restPlace; // of the panel, while it drops in
    bool m_closing = false, m_parking = false;
};

// The function by which the popup table makes a popup whose class stays in its source file.
#define POPUP_MAKER(Class)                                                                                   \
    PopupLayerBase* make##Class() {                                                                          \
        return engine::make<Class>();                                                                        \
    }
