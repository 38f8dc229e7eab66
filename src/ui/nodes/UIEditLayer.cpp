// The designers' side of layout files: marked nodes of the running scene are picked, dragged and measured.

#include <cmath>

#include "base/files.h"
#include "base/http.h"
#include "base/json.h"
#include "base/text_bytes.h"
#include "core/Constants.h"
#include "engine/widgets/edit_box.h"
#include "ui/Kit.h"
#include "ui/nodes/UIEdit.h"

using namespace ui;
using engine::EditBox;

namespace {

constexpr int kEditorZ = 9999999, kTouchPriority = -999;
constexpr float kRowHeight = 64, kPanelWidth = 320;
constexpr TextStyle kEditorText{.font = Font_SYS_ArialBoldMT};
constexpr uint8_t kPickedOpacity = 128;

struct Field {
    const char* title;
    float SEdtNode::* value;
};
// A field's index here is also the tag of its edit box, by which editBoxReturn() and showValues()
// find the value.
constexpr Field kFields[] = {{"RW:", &SEdtNode::rw}, {"RH:", &SEdtNode::rh}, {"PX:", &SEdtNode::px},
                             {"PY:", &SEdtNode::py}, {"XP:", &SEdtNode::x},  {"YP:", &SEdtNode::y},
                             {"SX:", &SEdtNode::sx}, {"SY:", &SEdtNode::sy}, {"AX:", &SEdtNode::ax},
                             {"AY:", &SEdtNode::ay}};
constexpr float kBoxesHeight = kRowHeight * std::size(kFields);

// Searches all groups. The test for null keeps a missing node from matching an entry that has
// none.
SEdtNode* entryOf(const Node* node) {
    for (SEdtGoup& group : CUIEdit::m_vectorEdtGroups)
        for (SEdtNode& entry : group.entries)
            if (node && entry.node == node) return &entry;
    return nullptr;
}

bool covers(const Node* node, Vec2 point) {
    return Rect({}, node->contentSize()).contains(node->toLocal(point));
}

std::string quotedText(const std::string& text) {
    // StringRef() borrows the bytes without copying them; `text` outlives the value here.
    return engine::json::write(engine::json::Value(rapidjson::StringRef(text.data(), text.size())));
}

// Writes the form that readGroup() reads. Of the numbers only those in kEdtFields are saved: x and
// y are worked out from them at each update.
std::string written(const SEdtGoup& group) {
    std::string entries;
    for (const SEdtNode& entry : group.entries) {
        entries += (entries.empty() ? "{\"name\":" : ",{\"name\":") + quotedText(entry.name);
        for (const auto& [key, field] : kEdtFields)
            entries += filled(",\"%s\":%s", key, engine::numberText(entry.*field));
        entries += "}";
    }
    return filled("{\"name\":%s,\"data\":[%s]}", quotedText(group.name), entries);
}

void showMessage(const char* title, const std::string& text) {
    if (!engine::Stage::scene()) return;
    const auto box = Ui<Node>{engine::Stage::scene()}.shade(200).named("messageBox").z(kEditorZ);
    box.field(plain("%s\n%s", title, text), kEditorText, {900, 0}).centred();
    onTap(box, [box] { box->leaveParent(); });
}

// A panel that is dragged by its switch. While it is open it takes every touch.
class UIEditLayer : public engine::Layer, public engine::EditBoxDelegate {
public:
    bool init() override {
        m_panel = Ui{this}.group().at(VisibleRect::leftTop() - Vec2{0, 4 * kRowHeight});
        m_switch = m_panel.shade(220).sized({kPanelWidth, kRowHeight}).named("switch");
        m_switchText = m_switch.label(plain("Open"), kEditorText).centred();
        m_boxes = m_panel.shade(180).sized({kPanelWidth, kBoxesHeight}).at(0, -kBoxesHeight).shown(false);
        for (int i = 0; i < std::ssize(kFields); ++i) {
            // The rows run from the top down: the first is centred at 640 - 32 = 608, the tenth at
            // 32.
            const float y = kBoxesHeight - (i + 0.5f) * kRowHeight;
            m_boxes.label(plain(kFields[i].title), kEditorText).at(50, y);
            const auto box = m_boxes.add(make<EditBox>(Size{210, kRowHeight})).at(210, y);
            box.named(kFields[i].title).tagged(i)->setDelegate(this);
            box->setFont(kEditorText.font, kEditorText.size);
        }
        auto* touches =
            engine::listenForTouches(this, true, [this](Touch* touch, Event*) { return began(touch); });
        touches->moved = [this](Touch* touch, Event*) { moved(touch); };
        touches->ended = [this](Touch* touch, Event*) { ended(touch); };
        touches->priority = kTouchPriority;
        return true;
    }

    // Input that is no number changes nothing, and showValues() puts the old value back into the
    // box.
    void editBoxReturn(EditBox* box) override {
        SEdtNode* entry = entryOf(m_picked);
        const auto number = engine::anyNumber(box->string());
        if (entry && number) {
            const auto value = kFields[box->tag()].value;
            entry->*value = static_cast<float>(*number);
            const bool offset = value == &SEdtNode::px || value == &SEdtNode::py;
            // New offsets move the node. After any other change x and y stand, and the offsets are
            // worked out from them: at x = 480 in a parent 1000 wide, changing rw from 0.5 to 0
            // turns px from -20 into 480, and the node stays in place.
            offset ? CUIEdit::convertSPointToUPoint(*entry) : CUIEdit::convertUPointToSPoint(*entry);
            CUIEdit::apply(*entry);
        }
        showValues();
    }

private:
    bool isOpen() const { return m_boxes->visible(); }

    bool began(const Touch* touch) {
        // The switch is tested first, since it must work while the panel is closed too.
        m_dragsPanel = covers(m_switch, touch->point());
        if (m_dragsPanel) return true;
        // Refused touches go on to others: to the game while the panel is closed, to the edit
        // boxes while it is open.
        if (!isOpen() || covers(m_boxes, touch->point())) return false;
        // What is drawn later lies on top, so the last match wins. A touch that meets no marked
        // node ends the picking.
        Node* topmost = nullptr;
        parent()->inDrawingOrder([&](Node& node) {
            if (node.userData() == CUIEdit::kMarker && node.visibleInTree() && covers(&node, touch->point()))
                topmost = &node;
        });
        pick(topmost);
        return true;
    }

    void moved(const Touch* touch) {
        if (m_dragsPanel) return m_panel->setPosition(m_panel->position() + touch->delta());
        SEdtNode* entry = entryOf(m_picked);
        // Also ends here when nothing is picked, so m_picked can be used below.
        if (!entry) return;
        const Node* room = m_picked->parent();
        // x and y count in the parent's space, so both ends of the movement are taken there. In a
        // parent scaled to 0.5, a finger's way of 10 moves the node by 20.
        const Vec2 way = room->toLocal(touch->point()) - room->toLocal(touch->previous());
        entry->x += way.x;
        entry->y += way.y;
        // Only the offsets get saved, so they must follow each move.
        CUIEdit::convertUPointToSPoint(*entry);
        CUIEdit::apply(*entry);
        showValues();
    }

    void ended(const Touch* touch) {
        // A touch on the switch that ends within 16 units of its start is a tap and opens or
        // closes the panel; a longer way was a drag.
        if (!m_dragsPanel || touch->start().distance(touch->point()) > kRowHeight / 4) return;
        m_boxes.shown(!isOpen());
        m_switchText->setString(isOpen() ? "Close" : "Open");
        if (isOpen()) return;
        // Closing gives the picked node its full opacity back and then saves all groups.
        pick(nullptr);
        CUIEdit::saveEditableGroupsData();
    }

    // The old node is restored before the new one is dimmed, so picking the same node again leaves
    // it dimmed.
    void pick(Node* node) {
        if (m_picked) m_picked->setOpacity(255);
        m_picked = node;
        if (node) node->setOpacity(kPickedOpacity);
        showValues();
    }

    // Shows three decimals, 0.33333 as 0.333, while the entry keeps its exact number. Without an
    // entry the boxes are emptied.
    void showValues() {
        const SEdtNode* entry = entryOf(m_picked);
        for (int i = 0; i < std::ssize(kFields); ++i)
            static_cast<EditBox*>(m_boxes->childByTag(i))
                ->setString(entry ? engine::numberText(std::round(entry->*kFields[i].value * 1000.0) / 1000)
                                  : "");
    }

    Ui<Node> m_panel, m_switch, m_boxes;
    Ui<Label> m_switchText;
    // Weak, because the running screen may drop the node while it is picked.
    Weak<Node> m_picked;
    bool m_dragsPanel = false;
};

} // namespace

// Waits 0.2 seconds and then adds the editor to the scene shown by that time. Its name there keeps
// it to one for each scene, however many screens are updated.
void CUIEdit::offerEditor(Node* parent) {
    play(parent, {0.2, [] {
                      Node* scene = engine::Stage::scene();
                      if (!scene->child("CUIEdit")) scene->add(make<UIEditLayer>(), kEditorZ, "CUIEdit");
                  }});
}

// Builds the document that loadEditableGroupsDate() reads, with all groups or those of one name.
void CUIEdit::saveEditableGroupsData(std::string_view name) {
    std::string groups;
    for (const SEdtGoup& group : m_vectorEdtGroups)
        if (name.empty() || group.name == name) groups += (groups.empty() ? "" : ",") + written(group);
    const std::string document = "{\"uiconfig\":[" + groups + "]}";

    // Only a save of all groups goes to the file, since writing a single one would drop the others
    // from it. A failure is shown but does not stop the posting.
    if (name.empty() && !engine::Files::write(m_strUIConfigOutputPath, document))
        showMessage("UIConfig--Error", m_strUIConfigOutputPath);
    if (m_strUIConfigServer.empty()) return;
    // The body is a form, so the JSON is encoded: a bare "&" in it would end the field.
    engine::HttpClient::send({.method = engine::HttpRequest::Method::Post,
                              .url = m_strUIConfigServer,
                              .body = "json=" + engine::urlEncode(document) + "&projectName=" + AppName},
                             [](const engine::HttpResponse& reply) {
                                 // Only status 200 counts as success. `ok` merely chooses the
                                 // text: with another status the server's own words can still be
                                 // shown.
                                 const bool taken = reply.status == 200;
                                 showMessage(taken ? "UIConfig--Success" : "UIConfig--Error",
                                             reply.ok ? reply.body : reply.error);
                             });
}
