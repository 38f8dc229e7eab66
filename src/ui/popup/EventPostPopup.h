#pragma once

#include "ui/popup/PopupLayerBase.h"

// An event's announcement: its title, the time left, a picture, a few words and a button that leads into it.
class EventPostPopup : public PopupLayerBase {
protected:
    struct Post {
        ui::Name name; // of the popup
        ui::Text title;
        std::string picture;
        ui::Text words;
        ui::Text buttonTitle;
        ui::TextStyle buttonStyle = ui::kButtonText;
        ui::Call start;
        std::function<int()> timeLeft; // at 0 the popup closes
    };

    void showPost(const Post& post); // builds it and drops it in
};
