/*
 * Reads layout groups from JSON and places the nodes of a screen by them. The screen calls
 * markEditableNode() for its nodes in the order of the file's entries, then updateEditableUI(),
 * which loads the group, pairs marks and entries by index, works out each place from the parent's
 * size and applies it. Marks and groups are static and shared by all screens, so one screen's
 * marks must be used up before the next one marks its own. Groups stay loaded and remember their
 * nodes for the editor.
 */
#include "ui/nodes/UIEdit.h"

#include <algorithm>

#include "base/files.h"
#include "base/json.h"
#include "base/missing.h"
#include "ui/nodes/WbxButton.h"

namespace json = engine::json;

namespace {

constexpr float kProportionalAbove = 99;
// Both x and y of a node marked `toCorner`, whatever its entry says.
constexpr float kCorner = 50;

SEdtNode readEntry(const json::Value& value) {
    SEdtNode entry{.name = json::getText(value, "name")};
    for (const auto& [key, field] : kEdtFields)
        if (const json::Value& number = json::member(value, key); number.IsNumber())
            entry.*field = number.GetFloat();
    return entry;
}

void readGroup(const json::Value& value) {
    const json::Value& data = json::member(value, "data");
    if (!data.IsArray()) return;
    SEdtGoup& group = CUIEdit::m_vectorEdtGroups.emplace_back(SEdtGoup{json::getText(value, "name")});
    for (const json::Value& entry : data.GetArray())
        group.entries.push_back(readEntry(entry));
}

bool readFile(const std::string& file, json::Document& document) {
    const std::string text = engine::Files::readText(file);
    return !text.empty() && json::parse(text, document, file);
}

// Without a node or parent there is no room, and proportional places come out as 0.
Size roomOf(const SEdtNode& entry) {
    return entry.node && entry.node->parent() ? entry.node->parent()->contentSize() : Size{};
}

// In a parent 1000 wide, reference 0.5 and value -20 give 480; reference 100 and value 0.25 give
// 250.
float toPlace(float value, float reference, float room) {
    return reference > kProportionalAbove ? room * value : reference * room + value;
}

// The inverse of toPlace(): 480 with reference 0.5 gives -20 again. A room of 0 would divide by
// zero, so it gives 0.
float toValue(float place, float reference, float room) {
    if (reference <= kProportionalAbove) return place - reference * room;
    return room > 0 ? place / room : 0;
}

} // namespace

void CUIEdit::markEditableNode(Node* node, std::string_view name, bool toCorner) {
    node->setUserData(kMarker);
    m_listMakedNodes.push_back({std::string(name), node, toCorner});
}

void CUIEdit::updateEditableUI(std::string_view name, Node* parent) {
    loadEditableGroupsData(name);
    SEdtGoup* group = getEditableGroupByName(name);
    if (!group) group = &m_vectorEdtGroups.emplace_back(SEdtGoup{std::string(name)});
    group->root = parent;

    // Pairing goes by index: a mark whose node has gone would shift all later nodes onto wrong
    // entries.
    std::erase_if(m_listMakedNodes, [](const Mark& mark) { return mark.node.expired(); });
    if (m_bUseUIEdit) {
        offerEditor(parent);
        matchEntriesToMarks(*group);
    }
    const std::vector<Mark> marks = std::exchange(m_listMakedNodes, {});
    // Marks beyond the last entry are not placed.
    for (size_t i = 0; i < std::min(marks.size(), group->entries.size()); ++i) {
        SEdtNode& entry = group->entries[i];
        entry.node = marks[i].node;
        convertSPointToUPoint(entry);
        // Must follow the conversion, which would overwrite it.
        if (marks[i].toCorner) entry.x = entry.y = kCorner;
        apply(entry);
    }
    // A file may go on behind the last mark: some screens leave their last nodes out.
    const auto odd = std::ranges::mismatch(marks, group->entries, {}, &Mark::name, &SEdtNode::name).in1;
    // Reports the first mark whose name differs from its entry's or that has no entry. The nodes
    // have been placed all the same.
    if (!name.empty() && odd != marks.end())
        engine::reportMissing("layout", std::string(name) + "/" + odd->name);
}

// Gives the group one entry for each mark, in their order. Known names keep their numbers, new
// ones start with the defaults, and entries without a mark fall away.
void CUIEdit::matchEntriesToMarks(SEdtGoup& group) {
    if (std::ranges::equal(group.entries, m_listMakedNodes, {}, &SEdtNode::name, &Mark::name)) return;
    std::vector<SEdtNode> matched;
    for (const Mark& mark : m_listMakedNodes) {
        const SEdtNode* known = getEditableNodeByName(group.entries, mark.name);
        matched.push_back(known ? *known : SEdtNode{.name = mark.name});
    }
    group.entries = std::move(matched);
}

void CUIEdit::apply(SEdtNode& entry) {
    Node* node = entry.node;
    if (!node) return;
    node->setPosition(entry.x, entry.y);
    node->setAnchor({entry.ax, entry.ay});
    // A button takes sx for both directions, even when sy differs.
    if (entry.sx == entry.sy || dynamic_cast<WbxButton*>(node))
        node->setScale(entry.sx);
    else
        node->setScale(entry.sx, entry.sy);
}

// The entry's node must be set first, since its parent gives the size.
void CUIEdit::convertSPointToUPoint(SEdtNode& entry) {
    entry.x = toPlace(entry.px, entry.rw, roomOf(entry).width);
    entry.y = toPlace(entry.py, entry.rh, roomOf(entry).height);
}

void CUIEdit::convertUPointToSPoint(SEdtNode& entry) {
    // Without a node the size would count as 0 and spoil the file's values.
    if (!entry.node) return;
    entry.px = toValue(entry.x, entry.rw, roomOf(entry).width);
    entry.py = toValue(entry.y, entry.rh, roomOf(entry).height);
}

// ---- the loaded groups

void CUIEdit::loadEditableGroupsData(std::string_view group) {
    if (group.empty() || getEditableGroupByName(group)) return;
    json::Document document;
    if (readFile("configui/" + std::string(group), document)) readGroup(document);
}

void CUIEdit::loadEditableGroupsDate(const std::string& file) {
    json::Document document;
    if (!readFile(file, document)) return;
    const json::Value& groups = json::member(document, "uiconfig");
    for (size_t i = 0; i < json::size(groups); ++i) {
        // The newly read group replaces the old one, whose links to its nodes are lost until the
        // screen updates again.
        deleteEditableGroupByName(json::getText(json::element(groups, i), "name"));
        readGroup(json::element(groups, i));
    }
}

// The pointer stays good until this group is deleted, as a list does not move its elements.
SEdtGoup* CUIEdit::getEditableGroupByName(std::string_view name) {
    const auto found = std::ranges::find(m_vectorEdtGroups, name, &SEdtGoup::name);
    return found == m_vectorEdtGroups.end() ? nullptr : &*found;
}

int CUIEdit::getEditableGroupByNode(const Node* root) {
    int index = 0;
    for (const SEdtGoup& group : m_vectorEdtGroups) {
        if (root && group.root.was(root)) return index;
        ++index;
    }
    return -1;
}

// Points into a vector, so it is good only until entries are added or removed.
SEdtNode* CUIEdit::getEditableNodeByName(std::vector<SEdtNode>& entries, std::string_view name) {
    const auto found = std::ranges::find(entries, name, &SEdtNode::name);
    return found == entries.end() ? nullptr : &*found;
}

void CUIEdit::deleteEditableGroupByName(std::string_view name) {
    const auto found = std::ranges::find(m_vectorEdtGroups, name, &SEdtGoup::name);
    if (found != m_vectorEdtGroups.end()) m_vectorEdtGroups.erase(found);
}

// The entries keep their numbers, so the screen can be laid out again without reading the file.
void CUIEdit::removeEdtGroup(const Node* root) {
    const int index = getEditableGroupByNode(root);
    if (index < 0) return;
    SEdtGoup& group = *std::next(m_vectorEdtGroups.begin(), index);
    group.root = nullptr;
    for (SEdtNode& entry : group.entries)
        entry.node = nullptr;
}
