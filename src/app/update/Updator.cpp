/*
 * Wraps an AssetsUpdator, passes its outcomes to one handler and, by default, starts failed
 * downloads again. init has to come first: before it, update does nothing.
 */
#include "app/update/Updator.h"

#include "base/log.h"

using namespace engine;

namespace Common {

bool Updator::init() {
    m_updater = AssetsUpdator::create();
    m_updater->loadLocal();
    for (const char* outcome :
         {AssetsUpdator::kErrorConnect, AssetsUpdator::kUpToDate, AssetsUpdator::kErrorUpdating,
          AssetsUpdator::kErrorDecompress, AssetsUpdator::kFinished})
        NamedEvents::listen(outcome, 1,
                            [self = Ptr<Updator>(this)](std::string_view event) { self->m_handler(event); });
    // Installs the default handler, so a handler of one's own has to be set after init. It then
    // replaces the repeats and the success call as well.
    setCallback(nullptr);
    return true;
}

void Updator::update() {
    if (m_updater) m_updater->update();
}

void Updator::setCallback(NamedEvents::Call handler) {
    m_handler =
        handler ? std::move(handler) : [this](std::string_view event) { assetsManagerExCallback(event); };
}

void Updator::assetsManagerExCallback(std::string_view event) {
    constexpr int kMostFailures = 4;
    // Counts failed units, not rounds: failures one to four each start the waiting units again,
    // the fifth stops and sets the count back to 0.
    static int failures = 0;
    logLine("Updator : %s, data version %s", std::string(event).c_str(),
            m_updater->localManifest()->getVersion().c_str());
    if (event == AssetsUpdator::kFinished && m_success) m_success();
    if (event != AssetsUpdator::kErrorUpdating) return;
    if (++failures <= kMostFailures) return m_updater->downloadWaitingUnits();
    logLine("Reach maximum fail count, exit update process");
    failures = 0;
}

} // namespace Common
