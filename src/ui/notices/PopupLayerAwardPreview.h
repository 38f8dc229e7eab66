#pragma once

#include "ui/notices/PreviewBubble.h"

struct AwardPreviewData {
    Vec2 position;   // of the tapped node's middle, on the screen
    Size anchorSize; // of that node; only the height counts
    BubbleDirection direction = Bubble_Automatic;
    std::string award;
    bool showPlus = true;
    std::string hint;    // as it is shown
    float hintWidth = 0; // 0: one line
};

// Tells what a gift or a chest holds, before it can be claimed.
class PopupLayerAwardPreview : public PreviewBubble {
public:
    static void show(const AwardPreviewData& data) { showOnScene(create(data)); }
    static PopupLayerAwardPreview* create(const AwardPreviewData& data) {
        return ui::make<PopupLayerAwardPreview>(data);
    }
    bool init(const AwardPreviewData& data);

private:
    using PreviewBubble::init;
    ui::Ui<Node> initAwards(const AwardPreviewData& data);
    ui::Ui<Node> initHint(const AwardPreviewData& data);
};
