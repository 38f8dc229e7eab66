#pragma once

#include <string>
#include <vector>

#include "engine/names.h"
#include "engine/widgets/scroll_view.h"

// A row of dots about its own position, one of them marked. Its owner tells it how many and which; a single
// dot would say nothing, and is hidden.
class LoopPageIndicator : public Node {
public:
    using Direction = engine::ScrollView::Direction;

    void setFiles(std::string normal, std::string selected); // frames; without both, plain squares
    void setPointCount(int count);
    void setDirection(Direction direction);
    void setInterval(float interval); // from middle to middle
    void selectedIndex(int index);

private:
    void reset();
    void resetPos();
    void addDot();

    std::vector<Node*> m_dots, m_marks;
    std::string m_normalImage, m_selectedImage;
    Direction m_direction = Direction::Horizontal;
    float m_interval = 80;
    int m_count = 0;
};
