#pragma once

#include "engine/widgets/scroll_view.h"

namespace engine {

// Puts its children side by side, or one below the other, and is as large as they are together. After a
// child has changed its size, arrange() puts things right.
class Box : public Node {
public:
    bool init() override { return init(true); }
    bool init(bool sideways, float gap = 0);
    void add(Node* child, int z = 0, std::string_view name = {}) override;
    void arrange();

private:
    bool m_sideways = true;
    float m_gap = 0;
};

// A scroll view whose entries stand one below the other.
class ListView : public ScrollView {
public:
    bool init() override { return init(Size{}); }
    bool init(Size view, float gap = 0);
    void add(Node* entry, int z = 0, std::string_view name = {}) override;
    void arrange();

private:
    Box* m_box = nullptr;
};

} // namespace engine
