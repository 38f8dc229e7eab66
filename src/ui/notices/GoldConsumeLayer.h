#pragma once

#include "core/Screens.h"
#include "ui/Kit.h"
#include "ui/nodes/UIWaitingLayer.h"

// Covers the screen while gold is spent or an award is claimed, and then goes, or says why that failed. It
// has no time limit of its own: whoever has raised it reports the outcome.
class GoldConsumeLayer : public UIWaitingLayer {
public:
    static void showConsumeLayer(ConsumeState state); // there is one layer at most, on the running scene

    bool init() override;
    void onEnter() override;
    void onExit() override;
    void handleBackPress() override;

private:
    void updateState(ConsumeState state);
    void showFailure(const char* textKey);
    void onClickBtnConfirm();

    static inline GoldConsumeLayer* s_GoldConsumeLayer = nullptr;

    ConsumeState m_state = ConsumeState_Waiting;
    bool m_closing = false;
    ui::Ui<ui::Sprite> m_resultPanel;
    ui::Ui<ui::Label> m_reason;
};
