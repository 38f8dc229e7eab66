#include "ui/notices/FullStorage.h"

#include "storage/DataSave.h"
#include "ui/notices/PopupLayerException.h"

namespace ui {

namespace {

bool takesWrites() {
    return CDataSave::getInstance()->execSQL("PRAGMA user_version = 1"); // changes nothing
}

// There is no way out but room in the storage.
class StorageWait : public PopupLayerException {
public:
    bool init(std::function<bool()> store, Call then) {
        m_store = std::move(store);
        m_then = std::move(then);
        setNeedNotificationWhenExit(false);
        every(1, "store", [this](float) { isOver(); });
        return PopupLayerException::init(ExceptionState_Storage);
    }

    void layerClose() override {
        if (!isOver()) intoAnimate();
    }

private:
    bool isOver() { return closing() || (takesWrites() && m_store() && closeThen(m_then)); }

    std::function<bool()> m_store;
    Call m_then;
};

} // namespace

bool hasRoomToSave(Node* screen) {
    if (takesWrites()) return true;
    showError(screen, ExceptionState_Storage);
    return false;
}

void onceStored(Node* screen, std::function<bool()> store, Call then) {
    if (!store())
        screen->add(make<StorageWait>(std::move(store), std::move(then)), PopupLayerBase::kZ);
    else if (then)
        then();
}

} // namespace ui
