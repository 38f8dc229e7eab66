#include "gamedata/SorbelMatchCommon.h"

#include "base/files.h"
#include "base/names.h"
#include "base/settings.h"
#include "base/timers.h"
#include "platform/PlatformInterface.h"
#include "storage/DataSave.h"
#include "storage/FileOperation.h"

namespace {

// Stands for the app while it waits to be closed.
class Closing : public Ref {
public:
    static Closing* getInstance() { return Singleton<Closing>::getInstance(); }
};

} // namespace

bool SorbelMatchCommon::deleteAccount() {
    engine::Settings::clear();

    // What SQLite keeps beside the file would be applied to the next start's fresh save.
    CDataSave::getInstance()->closeDB();
    for (const char* part : {"", "-journal", "-wal", "-shm"}) {
        engine::Files::remove(Common::FileOperation::getPathInWRDir("data/sorbelmatch_save.sqlite") + part);
    }

    engine::Timers::once(Closing::getInstance(), "close", 0.1f, [](float) { PlatformInterface::CloseApp(); });
    return true;
}
