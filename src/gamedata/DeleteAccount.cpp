#include "gamedata/SorbelMatchCommon.h"

#include "base/names.h"
#include "base/settings.h"
#include "base/timers.h"
#include "core/Singleton.h"
#include "platform/PlatformInterface.h"
#include "storage/DataSave.h"

namespace {

// Stands for the app while it waits to be closed.
class Closing : public Ref {};

} // namespace

bool SorbelMatchCommon::deleteAccount() {
    engine::Settings::clear();
    CDataSave::getInstance()->deleteDB();
    engine::Timers::once(Singleton<Closing>::getInstance(), "close", 0.1f,
                         [](float) { PlatformInterface::CloseApp(); });
    return true;
}
