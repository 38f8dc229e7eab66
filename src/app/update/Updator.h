#pragma once

#include <functional>

#include "app/update/AssetsUpdator.h"
#include "engine/events.h"

namespace Common {

// A hot update that doesn't give up at once: files that fail are asked for again, four times in all. The game
// itself uses UpdateCtrl, which leaves them to the next start.
class Updator : public engine::Ref {
public:
    bool init();
    void update();
    void setCallback(engine::NamedEvents::Call handler); // hears every outcome; none: the updater's own
    void setSucessCallback(std::function<void()> call) { m_success = std::move(call); }

private:
    void assetsManagerExCallback(std::string_view event);

    engine::Ptr<AssetsUpdator> m_updater;
    engine::NamedEvents::Call m_handler;
    std::function<void()> m_success;
};

} // namespace Common
