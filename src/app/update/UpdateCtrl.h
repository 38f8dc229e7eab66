#pragma once

#include <string_view>

#include "app/update/AssetsUpdator.h"

namespace Common {

// The hot update as the start-up sees it. It keeps the versions of gamedata/DataVersion.h true.
class UpdateCtrl {
public:
    static UpdateCtrl* getInstance(); // the first call asks the update service

    int loadLocal(); // answers the data version
    int getVersionCode() const;
    int getLastVersionCode() const { return m_lastVersionCode; } // as loadLocal found it

    void beginUpdate();
    void deleteOB();

private:
    void downloadMsgHandler(std::string_view event);

    engine::Ptr<AssetsUpdator> m_updater = AssetsUpdator::create();
    int m_lastVersionCode = 0;
};

} // namespace Common
