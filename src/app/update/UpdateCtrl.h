#pragma once

#include <string>
#include <string_view>

#include "app/update/AssetsUpdator.h"
#include "core/messages/MessageCenter.h"

namespace Common {

// The hot update as the start-up sees it, and whenever a visit begins. It keeps the versions of
// gamedata/DataVersion.h true.
class UpdateCtrl : public dk::MessageObserver {
public:
    static UpdateCtrl* getInstance(); // the first call asks the update service

    int loadLocal(); // answers the data version
    int getVersionCode() const;
    int getLastVersionCode() const { return m_lastVersionCode; } // as loadLocal found it

    void beginUpdate();
    void deleteOB();

    void handleMessage(std::string name, dk::MessageBase* msg) override;

private:
    void downloadMsgHandler(std::string_view event);

    engine::Ptr<AssetsUpdator> m_updater = AssetsUpdator::create();
    int m_lastVersionCode = 0;
};

} // namespace Common
