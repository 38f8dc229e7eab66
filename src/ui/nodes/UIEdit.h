#pragma once

#include <list>
#include <string>
#include <string_view>
#include <vector>

#include "engine/names.h"
#include "ui/nodes/Weak.h"

// Where a layout file puts one node. x = rw * the parent's width + px; with rw above 99, x = px * that width.
struct SEdtNode {
    std::string name;
    float px = 0, py = 0, rw = 0, rh = 0;
    float sx = 1, sy = 1, ax = 0.5f, ay = 0.5f; // scale and anchor
    float x = 0, y = 0;                         // as last worked out
    ui::Weak<Node> node;                        // the last one that it was applied to
};

// The numbers of an entry, by their keys in the file.
inline constexpr std::pair<const char*, float SEdtNode::*> kEdtFields[] = {
    {"px", &SEdtNode::px}, {"py", &SEdtNode::py}, {"rw", &SEdtNode::rw}, {"rh", &SEdtNode::rh},
    {"sx", &SEdtNode::sx}, {"sy", &SEdtNode::sy}, {"ax", &SEdtNode::ax}, {"ay", &SEdtNode::ay}};

// The places of one screen: the file "configui/NAME", which reads
//     {"name": NAME, "data": [{"name": "panel", "px": 0, "py": 0, "rw": 0.5, "rh": 0.5}, ...]}
// What an entry leaves out is as in SEdtNode.
struct SEdtGoup {
    std::string name;
    std::vector<SEdtNode> entries;
    ui::Weak<Node> root;
};

// Lets layout files place the nodes of screens. A screen marks its nodes and then applies its group: the
// first entry goes to the first node, and so on, whatever their names. With the editor on, designers move
// the nodes on the running screen (UIEditLayer.cpp).
class CUIEdit {
public:
    static constexpr int kMarker = 12321; // user data of a marked node

    static void markEditableNode(Node* node, std::string_view name, bool toCorner = false);
    static void updateEditableUI(std::string_view group, Node* parent); // ends the marks in every case

    static void loadEditableGroupsData(std::string_view group);  // once
    static void loadEditableGroupsDate(const std::string& file); // all groups, as the editor writes them
    static SEdtGoup* getEditableGroupByName(std::string_view name);
    static int getEditableGroupByNode(const Node* root); // its index, or -1
    static SEdtNode* getEditableNodeByName(std::vector<SEdtNode>& entries, std::string_view name);
    static void deleteEditableGroupByName(std::string_view name);
    static void removeEdtGroup(const Node* root); // the group forgets its nodes

    static void convertSPointToUPoint(SEdtNode& entry); // x, y from the file's values
    static void convertUPointToSPoint(SEdtNode& entry); // and back
    static void apply(SEdtNode& entry);                 // x, y, anchor and scale to its node

    static void enableUIEdit(bool on) { m_bUseUIEdit = on; }
    static void saveEditableGroupsData(std::string_view group = {}); // one group, or all, to the designers

    static inline std::list<SEdtGoup> m_vectorEdtGroups;
    static inline std::string m_strUIConfigOutputPath; // the file that the editor writes
    static inline std::string m_strUIConfigServer;     // where it posts the same; "" for nowhere

private:
    struct Mark {
        std::string name;
        ui::Weak<Node> node;
        bool toCorner;
    };

    static void matchEntriesToMarks(SEdtGoup& group);
    static void offerEditor(Node* parent);

    static inline std::vector<Mark> m_listMakedNodes;
    static inline bool m_bUseUIEdit = false;
};
