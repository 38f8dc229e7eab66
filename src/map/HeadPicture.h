#pragma once

#include <string>

#include "ui/Kit.h"

// A player's picture in its frame, as the map and the ranking strip show it.
class HeadPicture : public engine::Sprite {
public:
    static constexpr int kUnderFrameZ = 1;

    struct Look {
        std::string head;
        bool self = false;
        bool privileged = false;  // holds the season pass
        std::string whileLoading; // stands in for a picture from the network
    };

    bool init(const Look& look);
    void setPrivileged(bool on);

private:
    using Sprite::init;

    Node *m_normalFrame = nullptr, *m_privilegeFrame = nullptr;
};
