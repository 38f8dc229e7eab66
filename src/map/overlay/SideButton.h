#pragma once

#include <span>

#include "ui/Kit.h"

class RefreshLanguageUI;
struct SideButton;
enum PopupLayerEnum : int;

// The tags of the overlay's buttons that code names; the others stand in the table alone.
enum SideButtonId : int {
    SideButton_Setting = 1,
    SideButton_Back = 3,
    SideButton_Energy = 4,
    SideButton_Gold = 5,
    SideButton_Mission = 6,
    SideButton_DailyStage = 21,
    SideButton_TreasureBox = 33,
    SideButton_Cooking = 38,
    SideButton_Jigsaw = 39,
    SideButton_SorbelPass = 42,
    SideButton_SorbelCup = 43,
};

namespace overlay {

inline constexpr ui::TextStyle kTitleStyle{.size = 34, .outline{0x070098FF, 3}};
inline constexpr ui::TextStyle kClockStyle{.font = Font_TTF_FZCY, .size = 90, .outline{0x7A2D24FF, 4}};
inline constexpr float kClockScale = 0.4f;

ui::Ui<Node> addTip(ui::Ui<Node> parent); // the red "!", still without a place

} // namespace overlay

// All that makes one side button differ from the others. What is left out, it doesn't have.
struct SideButtonRow {
    struct Title {
        const char* key = nullptr;
        Vec2 at;
        ui::TextStyle style = overlay::kTitleStyle;
        float rotation = 0;
        const char* name = "title";
    };
    struct Clock {
        Vec2 at;
        int (*left)() = nullptr; // seconds; without it, `update` writes the label
        int daysFrom = 0;        // from so many seconds on it reads "02D:05H"; 0: never
        float scale = overlay::kClockScale;
    };
    struct Tip {
        Vec2 at; // shares of the button
        bool (*due)() = nullptr;
    };
    static constexpr float kUsualSlot = -1;

    int id = 0;
    const char* name = "";
    const char* image = nullptr;   // without one the button is clear, and `dress` gives its size
    float slotMargin = kUsualSlot; // its slot in the column is so much higher than the button
    Title title;
    Clock clock;
    Tip tip;
    bool (*due)() = nullptr; // without it, the button shows while its clock has time left, or else never
    PopupLayerEnum popup{};  // what a tap opens,
    void (*tap)() = nullptr; // or else what it does
    void (*dress)(SideButton&) = nullptr;  // once: more to build
    void (*update)(SideButton&) = nullptr; // each second, last, whether the button shows or not
    bool onlyOnChapterMap = false;         // it goes when another map comes
};

// The two columns, from the top down (EventButtons.cpp).
std::span<const SideButtonRow> leftSideButtons();
std::span<const SideButtonRow> rightSideButtons();

// The nodes that were built from a row.
struct SideButton {
    SideButton(const SideButtonRow& row, ui::Ui<Node> parent, RefreshLanguageUI& labels);

    bool refresh(); // true: it has appeared or vanished, and its column must be laid out
    float slotHeight() const;

    void showTime(int seconds, int daysFrom = 0) const;
    void showWord(ui::Name key) const; // in place of the time
    // One that follows a change of the language.
    ui::Ui<ui::Label> addLabel(ui::Ui<Node> parent, const ui::Text& text, const ui::TextStyle& style) const;

    const SideButtonRow& row;
    RefreshLanguageUI& labels;
    ui::Ui<WbxButton> button;
    ui::Ui<ui::Label> clock;
    ui::Ui<Node> tip;
    bool appeared = false; // in the last refresh
};
