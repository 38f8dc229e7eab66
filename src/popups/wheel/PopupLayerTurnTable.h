#pragma once

#include "net/RequestWait.h"
#include "ui/nodes/PrizeWheel.h"
#include "ui/popup/PopupLayerBase.h"

namespace engine {
class CheckBox;
}

// The daily prize wheel. A video buys a spin; the server draws the prize, its reply grants it, and the wheel
// is then brought to rest on it.
class PopupLayerTurnTable : public PopupLayerBase {
public:
    static bool checkPostLayer(); // the map is to show it unasked: once a day, while a spin can be had

    bool init() override;
    void update(float dt) override;
    void layerClose() override;

private:
    enum Phase { Offering, Spinning, Revealed, Over };

    static void recordShowLayer();
    void initUI();
    void setPhase(Phase phase);
    void updateStopBtnWithAd();
    void onClickStop();
    void spinEnded();
    void spinOver();
    void onClickClaim();
    ui::Ui<Node> showComeBack();

    Phase m_phase = Offering;
    PrizeWheel m_wheel;
    RequestWait m_spinRequest;
    std::string m_award;
    ui::Ui<WbxButton> m_closeButton, m_stopButton, m_loadingButton, m_waitingButton, m_claimButton;
    ui::Ui<engine::CheckBox> m_shareBox;
    ui::Ui<Node> m_prize;
};
