#include "net/RequestWait.h"

#include <utility>

#include "base/frame.h"
#include "net/ServerDataManager.h"

bool RequestWait::start(RequestNetEnum kind, Ended ended) {
    m_ended = std::make_shared<Ended>(std::move(ended));
    const auto tell = [held = std::weak_ptr(m_ended)](RequestEnd end) {
        const std::shared_ptr<Ended> waiter = held.lock();
        if (waiter && *waiter) std::exchange(*waiter, nullptr)(end);
    };
    if (ServerDataManager::getInstance()->whenEnded(kind, tell)) return true;
    engine::post([tell] { tell(RequestEnd::NotSent); });
    return false;
}
