#pragma once

#include "level/screens/end/FilishLayerManager.h"
#include "ui/popup/PopupLayerBase.h"

// After a win: the level's stars fill the piggy bank. With fewer than three, a video may bring more of them.
class PiggyBankLayer : public PopupLayerBase, public IFilishLayerWin {
public:
    static bool checkShowWinLayer();
    bool init(int levelId, int stars);

    void intoAnimate(ui::Call then = {}) override;
    void layerClose() override;
    void handleBackPress() override {}

private:
    using PopupLayerBase::init;

    void initUI();
    bool offersVideo() const;
    void makeVideoOffer();

    float playStarAnimate(float delay, int from, int to); // answers when the last one sounds
    void playPiggyBankAnimate(float delay);
    void startCountUp();
    void updateGoldNum();
    void showGold(int gold);

    void watchVideo();
    void getStarWithAd(int newStars, int videosWatched, const std::string& gift);
    void showGift(const std::string& gift);

    int m_levelId = 0, m_stars = 0;
    bool m_closable = false;

    ui::Ui<Node> m_content, m_goldPanel;
    ui::Ui<ui::Skeleton> m_pig;
    std::vector<ui::Skeleton*> m_starFigures;
    ui::Ui<ui::Label> m_goldLabel;
    ui::Ui<WbxButton> m_videoButton;
    engine::ProgressSprite* m_giftRing = nullptr;

    float m_shownGold = 0, m_goldStep = 0; // while it counts up
    int m_targetGold = 0;
};
