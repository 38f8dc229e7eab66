#pragma once

#include "engine/names.h"
#include "gamedata/Texts.h"
#include "ui/nodes/TextStyle.h"

namespace engine {
class Button;
class Label;
} // namespace engine
class SpriteEx;
class WbxButton;

// The toolkit's helpers that all screens share; one source file in ui/nodes for each subject. Screens
// reach the most used ones through the chained calls of ui/Kit.h.
class UiUtils : public Texts {
public:
    // --- Labels (Labels.cpp). The language decides on font, size and capitals. ---

    static constexpr char ButtonTitle[] = "ButtonTitle"; // name of the label on a button
    static constexpr float TitleLongLimit = 560;         // the widest that a popup's title may be
    static const std::map<Language, float> fontScale;

    static Color4B int32ToColor4B(uint32_t rgba);
    static Color3B int32ToColor3B(uint32_t rgba) { return int32ToColor4B(rgba).rgb(); }
    static Color3B int24ToColor3B(uint32_t rgb) { return int32ToColor3B(rgb << 8); }

    static engine::Label* createLabel(const ui::Text& text, const ui::TextStyle& style);
    static void updateLabel(engine::Label* label, const ui::Text& text, const ui::TextStyle& style);
    static engine::Label* createTextField(const ui::Text& text, const ui::TextStyle& style,
                                          const ui::TextField& field);
    static void updateTextField(engine::Label* label, const ui::Text& text, const ui::TextStyle& style,
                                const ui::TextField& field);
    static engine::Button* createButton(const std::string& image, Vec2 titlePosition, const ui::Text& text,
                                        const ui::TextStyle& style);
    static WbxButton* createWbxButton(const std::string& image, Vec2 titlePosition, const ui::Text& text,
                                      const ui::TextStyle& style);
    static engine::Label* addButtonTitle(Node* button, Vec2 position, const ui::Text& text,
                                         const ui::TextStyle& style); // never wider than most of the button

    // --- Texts (TextFormat.cpp). Positions and budgets count bytes, but no character is ever cut. ---

    template <class... Values>
    static std::string stringWithFormat(std::string_view format, const Values&... values) {
        return ui::filled(format, values...);
    }
    static std::string replaceString(const std::string& source, const std::string& from,
                                     const std::string& to);
    static std::string strTransTime(const std::string& hours); // "1.5" reads "1h30m"
    static std::string chineseStringSubstr(const std::string& text, size_t start, size_t end);
    static std::string clippingString(const std::string& text, size_t budget); // "..." for what is cut off
    // The word at `pos` with the blanks behind it; an ideograph ends a word. `next` is -1 after the last.
    static std::string clippingOneWord(const std::string& text, int pos, int& next);
    static std::string transPetName(const std::string& name); // what can be drawn of it, or the usual one
    static void printNow(const std::string& tag);

    // --- The running scene's one waiting layer (UIWaitingLayer.cpp). Screens prefer ui::beginWait. ---

    static void showWaitingLayer(bool invisible);
    static void showWaitingLayer(float delay); // blocks at once, shows later
    static void hideWaitingLayer();
    static bool checkShowWaitingLayer();

    // --- Heads (Heads.cpp). A head is a frame "head_icon...", an address, or either of them packed. ---

    static bool checkUseFbHead(const std::string& head, bool needConnected);
    static std::string transHeadUrl(const std::string& head, bool needConnected);
    static SpriteEx* getMyHead(const std::string& defaultImage, Size size = {}); // no size: the default's
    static void updateMyHead(SpriteEx* head);

    // --- Pictures of several parts (Panels.cpp) ---

    enum PieceStyle : int { Normal, LeftRight, TopBottom, Corners }; // how one picture is mirrored
    static constexpr char PieceNormal[] = "Piece_Normal", PieceLeft[] = "Piece_Left",
                          PieceRight[] = "Piece_Right", PieceTop[] = "Piece_Rop",
                          PieceBottom[] = "Piece_Bottom", PieceLeftTop[] = "Piece_LeftTop",
                          PieceRightTop[] = "Piece_RightTop", PieceBottomLeft[] = "Piece_BottomLeft",
                          PieceBottomRight[] = "Piece_BottomRight";
    // Without cap insets the pieces keep their own size. Null for an unknown style.
    static Node* createPiecePanel(const std::string& image, PieceStyle style, Size size, Rect capInsets);
    static int checkPieceStyle(const Node* panel); // -1 for any other node

    enum GiftBoxType : int { GiftBoxSkeleton = 1, GiftBoxPicture };
    static constexpr char GiftBox[] = "GiftBox"; // name of the box in its holder
    static Node* makeGiftBox(int type, int index);
    static bool refreshGiftBox(Node* holder, int type, int index);

    static WbxButton* createOpaqueButton(Size size, bool bounce); // an area to touch, with nothing to see
    static Node* createRepeatImage(const std::string& image, uint32_t color, Size size, float scale);

    // --- A node with all below it, and the screen's measures (Trees.cpp) ---

    static void deepNodeAction(Node* node, CallFunc* action);
    static void deepPause(Node* node);
    static void deepResume(Node* node);
    static void deepCascadeOpacityEnabled(Node* node);
    static void deepGlobalZOrder(Node* node, float z);
    static void deepColor(Node* node, Color3B color);
    static void grayNode(Node* node); // a sprite or a label

    static float getNotchTopWithFactor(bool refresh = false); // units
    static float getNotchBottomWithFactor(bool refresh = false);
    static int getDeviceHeight(); // pixels
    static Vec2 sizeToVec2(Size size) { return {size.width, size.height}; }
    static Size vec2ToSize(Vec2 point) { return {point.x, point.y}; }
};
