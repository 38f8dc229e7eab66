#pragma once

#include "ui/awards/AwardRows.h"
#include "ui/popup/PopupLayerBase.h"

// What the full-screen displays of an award have in common. They only show what the player has been given
// already. A tap claims, the back key doesn't. When one has gone, its target runs its callback, provided
// that both were given and the target is still there.
class AwardDisplay : public PopupLayerBase {
public:
    void onEnter() override;
    void handleBackPress() override {}
    void setBtnTitle(const std::string& text); // in place of "Claim"

protected:
    static constexpr char kStageSheet[] = "popup_fullscreen_award_#0";
    static constexpr float kAwardStep = 236.34f;
    static constexpr ui::TextStyle kHint = ui::kTitle.in(Font_TTF_FZCY);

    // The panel is an empty node in the middle of the darkened screen.
    void makeStage(ui::Name name, ui::Name sheet, ui::Call callback, Node* target);
    void makeCaptions(const std::string& hint, const ui::TextStyle& style, Size box, int lineHeight, float y);
    void growCaptions(float after, float seconds);
    void growAwards(float after, float seconds);
    void claimOnTouchAfter(float seconds);

    virtual void claim() = 0;
    void onClickButton(); // claims, the first time
    void shrinkAwards(float seconds);
    void shrinkAll(float seconds); // the captions too
    void leaveAfter(float seconds);
    void runOnTarget(const ui::Call& call) const;

    std::vector<Node*> m_awards;
    ui::Ui<Node> m_hint, m_claimNode;
    ui::Ui<ui::Label> m_claimTitle;
    ui::Call m_callback;
    ui::Weak<Node> m_target;

private:
    bool m_claimed = false;
};
