#pragma once

#include "level/BaseControl.h"

// Closes every mailbox once the mailbox mission has all its letters.
class MailBoxControl : public BaseControl {
public:
    using BaseControl::BaseControl;

    void update(float dt) override;
    bool handleComplete() override { return m_closeStage != Stage::Closing; }

    // The mailbox mission has made progress.
    void checkMailBoxClose();

private:
    enum class Stage { Open, Closing, Closed }; // Closing: the view isn't told yet

    Stage m_closeStage = Stage::Open;
    float m_closeDelayTime = 0;
};
