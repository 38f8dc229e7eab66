#pragma once

#include <array>
#include <vector>

#include "engine/widgets/button.h"
#include "storage/PlayerInfo.h"
#include "ui/Kit.h"
#include "ui/nodes/ControlResourceLayer.h"

// The map of the daily challenge: an island with the day's five levels, and a chest for winning the last.
class LayerDailyStage : public ControlResourceLayer {
public:
    bool init() override;

    float tryShowStarUp(); // of the level just played; answers the delay for showLevelUnlock
    void showLevelUnlock(float delay);

private:
    static constexpr int kLevels = 5;

    struct Checkpoint {
        ui::Ui<engine::Skeleton> figure;
        engine::Button* button; // nothing to see
        Node *lockedNumber, *openNumber;
        std::array<Node*, 3> stars; // the pictures of one, two and three
    };

    void initUi();
    Checkpoint makeCheckpoint(ui::Ui<Node> island, int level);
    void updateUI();
    static void showState(const Checkpoint& point, ui::Name animation);
    static void showStars(const Checkpoint& point, int stars);
    const DailyStageData* chestRecord() const;
    bool onTouchBegan(Touch* touch);
    void openGift(int level);

    std::vector<DailyStageData> m_records; // by level
    std::vector<Checkpoint> m_checkpoints;
    ui::Ui<engine::Skeleton> m_chest;
};
