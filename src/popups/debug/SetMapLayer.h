#pragma once

#include "engine/layer.h"
#include "ui/Kit.h"

// A tool for working out where the level buttons of a map go: mock-ups, which the layout editor moves, over
// one look of the map after the other. A tap on its upper left corner shows the next.
class SetMapLayer final : public engine::Layer {
public:
    bool init() override;

    // Another preview, of the last look: its corner puts the scenery behind the mock-ups and before them.
    void initUiEdit();

private:
    void initUiShotScreen();
    void initLevelBtns();
    ui::Ui<Node> showPage(int look); // in place of the one before

    static inline size_t s_previewsShown = 0;
};
