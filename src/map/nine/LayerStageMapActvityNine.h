#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/widgets/button.h"
#include "engine/widgets/scroll_view.h"
#include "ui/Kit.h"
#include "ui/nodes/ControlResourceLayer.h"

// The garden of the nine event: its levels, its gift boxes, and the "doors" that its stories reveal. On
// opening it shows what the last level has brought, and then goes through story, door, gift, and story again.
// The comments name the source file of each group.
class LayerStageMapActvityNine : public ControlResourceLayer, public engine::ScrollViewDelegate {
public:
    bool init() override;
    void scrollViewDidScroll(ScrollView*) override;

private:
    struct Gift {
        int level;
        std::string award;
        Node *button = nullptr, *box = nullptr; // none for more gifts than the garden has room for
    };

    // --- LayerStageMapActvityNine.cpp: the garden and its levels ---
    void initUI();
    void addGarden();
    void addLevelButton(int level);
    ui::Ui<engine::Button> levelButton(int level) const; // null for a level that the garden lacks
    void updateLevelBtn(int reached);
    void setMovePos();
    void setCurrentLevelEffect(int level);
    void playEntry(int newStars);
    float playUnlockLevelAnimate();
    float playNewGetStarAnimate();
    void selectLevelCallback(engine::Button* button, engine::Button::Event event);
    void leaveAfterEvent() const;

    // --- GardenStories.cpp ---
    void addDoors();
    void setCurrentStory();
    bool tryShowStory();
    bool tryShowStoryChangeBg();
    void fireworks();

    // --- GardenGifts.cpp ---
    void addGiftButtons();
    void addGiftBoxes();
    void setCurrentGift();
    void onGiftClick(size_t index);
    bool tryClaimAward();
    void claimGiftBox(size_t index);
    void onClaimReply(const void* document);
    void openGiftBox(int level, const std::string& award);

    static constexpr int kDecorationZ = 4;
    static constexpr int kNoStory = -1;

    ui::Ui<ScrollView> m_scroll;
    ui::Ui<Node> m_garden;
    Vec2 m_margin; // by which the garden is larger than what scrolls, on each side
    std::vector<engine::Button*> m_levelButtons;
    ui::Ui<engine::Skeleton> m_currentEffect; // stands in for the button of the level to win next
    engine::Label* m_currentNumber = nullptr;
    std::map<int, engine::Skeleton*> m_doors;
    std::vector<Gift> m_gifts; // a copy: the event may end while its garden shows

    int m_cycle = 0; // that it was built for
    int m_lastEnteredLevel = 0, m_focusLevel = 0;
    int m_pendingStoryLevel = kNoStory;
    bool m_inputLocked = false;
    bool m_retryOnConfirm = false;
};
