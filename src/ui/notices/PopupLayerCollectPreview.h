#pragma once

#include "ui/notices/PreviewBubble.h"

struct CollectPreviewData {
    Vec2 position; // on the screen
    Size anchorSize;
    BubbleDirection direction = Bubble_Automatic;
    float width = 820;
    int points = 1; // 3 for a hard level
    bool doubled = false;
    std::vector<int> events; // of NetDataActivity2::EActivityType
};

// Tells how many points the coming level earns in each event that collects them. It goes when they end, and
// at once for a level of one point.
class PopupLayerCollectPreview : public PreviewBubble {
public:
    static void show(const CollectPreviewData& data) {
        showOnScene(ui::make<PopupLayerCollectPreview>(data));
    }
    bool init(const CollectPreviewData& data);
    void update(float) override;

private:
    using PreviewBubble::init;
    void refreshUI();
    void addEvent(int event, Vec2 place);

    CollectPreviewData m_data;
};
