/*
 * Runs one AssetsUpdator for the game and copies the local manifest's version into
 * G_CurrentDataVersion. loadLocal does so at the start, and downloadMsgHandler again once
 * beginUpdate has led to a finished update. deleteOB ends both subscriptions that beginUpdate
 * made.
 */
#include "app/update/UpdateCtrl.h"

#include <cstdlib>

#include "core/Constants.h"
#include "engine/events.h"
#include "gamedata/DataVersion.h"
#include "platform/SystemFeature.h"

using engine::NamedEvents;

namespace Common {

UpdateCtrl* UpdateCtrl::getInstance() {
    static auto* const instance = new UpdateCtrl;
    return instance;
}

int UpdateCtrl::loadLocal() {
    m_updater->loadLocal();
    // G_CurrentDataVersion moves on after an update, while m_lastVersionCode keeps the value found
    // here.
    return m_lastVersionCode = G_CurrentDataVersion = getVersionCode();
}

int UpdateCtrl::getVersionCode() const {
    const Manifest* local = m_updater->localManifest();
    // A manifest without a version gives 0, as atoi does for an empty text.
    return local ? std::atoi(local->getVersion().c_str()) : G_CurrentDataVersion;
}

void UpdateCtrl::beginUpdate() {
    NamedEvents::listen(AssetsUpdator::kFinished, 1,
                        [this](std::string_view event) { downloadMsgHandler(event); });
    dk::MessageCenter::getInstance()->addObserver(this, "");
    m_updater->update();
}

// What arrives now holds from the next start on, as it does at the start.
void UpdateCtrl::handleMessage(std::string name, dk::MessageBase*) {
    // After beginUpdate the updater remembers the wish, so a new manifest is applied without
    // calling update again.
    if (name == Msg_VisitBegins) m_updater->askAgain();
}

void UpdateCtrl::deleteOB() {
    dk::MessageCenter::getInstance()->removeObserver(this);
    NamedEvents::removeAll(AssetsUpdator::kFinished);
}

void UpdateCtrl::downloadMsgHandler(std::string_view event) {
    if (event != AssetsUpdator::kFinished) return;
    G_CurrentDataVersion = getVersionCode();
    StatisticsIntegration::appUpdate(1, G_CurrentDataVersion);
}

} // namespace Common
