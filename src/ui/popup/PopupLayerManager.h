#pragma once

#include <span>
#include <vector>

#include "engine/names.h"
#include "ui/nodes/Weak.h"

class PopupLayerBase;
class StrDataBase;
enum PopupLayerEnum : int;

// How the popup of a number is made.
struct PopupRow {
    PopupLayerEnum type;
    PopupLayerBase* (*make)();
    const char* name = "";
    const StrDataBase* event = nullptr; // it opens only while this record is filled
};

// A popup that waits: a new one of `type` for `parent`, or `layer`, which is there already and hidden.
struct PopupProperty {
    PopupLayerEnum type{};
    ui::Weak<PopupLayerBase> layer;
    ui::Weak<Node> parent;
    int zOrder = 0;
    Vec2 panelPos; // where the layer's panel comes back to; (0, 0): where it is
};

// Opens popups by number, and keeps those that wait: the last one pushed comes first, and each popup that
// leaves lets the next one come. Records whose parent, layer or event has gone meanwhile are passed over.
class PopupLayerManager {
public:
    static PopupLayerManager* getInstance();
    void setTable(std::span<const PopupRow> table) { m_table = table; } // rows that stay

    bool show(PopupLayerEnum type, Node* parent, int zOrder); // at once, over what is there
    void push(PopupLayerEnum type, Node* parent, int zOrder);
    void push(PopupProperty record) { m_popupStack.push_back(std::move(record)); }
    void pushWithHide(PopupLayerEnum type, PopupLayerBase* layer, Vec2 panelPos);
    bool pop(); // shows the top record; true when there was none

    void removeTopLayer(); // drops the top record with its hidden layer, and shows nothing
    void clear();          // drops all; hidden layers leave as if they had closed
    int waitPopupNum() const { return static_cast<int>(m_popupStack.size()); }

    void popupLeft(PopupLayerBase* popup, bool showNext); // told by each popup

    // --- map/PopupChains.cpp: the popups that open by themselves ---
    void tryShowPopupLayerAtStageScene(bool showStageInfo); // true: if none is due, that of the newest level
    // Both answer the type that they have shown, or 0: then the caller goes on.
    int tryShowPopupLayerAtGameWin(int stars);
    int tryShowPopupLayerAtGameFailedClose();

    // Break acts are the map's collect animations. While one runs, the map is locked and its chain waits.
    bool checkBreakActs(); // begins those that are due; whether any runs
    void finishBreakAct();
    void forgetBreakActs() { m_breakActCount = 0; } // those of a map that has gone never end

private:
    bool open(const PopupProperty& record) const; // false: nothing has come

    std::span<const PopupRow> m_table;
    std::vector<PopupProperty> m_popupStack;
    int m_breakActCount = 0;
    bool m_pendingShowStageInfo = false;
};
