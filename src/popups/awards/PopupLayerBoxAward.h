#pragma once

#include "popups/awards/AwardDisplay.h"

// A gift box drops in, bursts open and shows its goods. Claiming them posts Msg_Common_GetAward.
// Box 0 is none at all, 1 to 9 are wrapped boxes, 10 to 19 cubes.
class PopupLayerBoxAward : public AwardDisplay {
public:
    static PopupLayerBoxAward* create(int boxKind, const std::string& award, const std::string& hint = {},
                                      ui::Call callback = {}, Node* target = nullptr) {
        return ui::make<PopupLayerBoxAward>(boxKind, award, hint, std::move(callback), target);
    }
    // For goods that the server has yet to grant: the tap calls `claimCallback`, and the display waits for a
    // message whose payload has that name. One without data is a failure.
    static PopupLayerBoxAward* create(int boxKind, const std::string& award, const std::string& hint,
                                      ui::Call claimCallback, ui::Call closeCallback, Node* target,
                                      std::string replyName);
    bool init(int boxKind, const std::string& award, const std::string& hint, ui::Call callback,
              Node* target);
    void handleMessage(std::string name, dk::MessageBase* msg) override;

private:
    using AwardDisplay::init;
    void boxAnimation(int kind);
    void claim() override;
    void hideAnimation();

    ui::Ui<ui::Skeleton> m_box;
    ui::Call m_claimCallback;
    std::string m_replyName;
    bool m_waiting = false;
};
