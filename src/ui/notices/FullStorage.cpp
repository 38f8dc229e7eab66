#include "ui/notices/FullStorage.h"

#include <filesystem>

#include "base/files.h"
#include "gamedata/DataGame.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"
#include "ui/notices/PopupLayerException.h"

namespace ui {

std::function<uintmax_t()> roomLeft = [] {
    std::error_code unknown; // reads as room without end
    return std::filesystem::space(engine::Files::writablePath(), unknown).available;
};

namespace {

// The disk is asked, not the save: that may refuse a write for a reason that no player can mend.
bool isFull() {
    constexpr uintmax_t kLeastRoom = 1 << 20; // a win needs less, but the phone itself has trouble below it
    return roomLeft() < kLeastRoom;
}

// There is no way out but room in the storage. With room the game goes on, whatever `store` answers.
class StorageWait : public PopupLayerException {
public:
    bool init(std::function<bool()> store, Call then) {
        m_store = std::move(store);
        m_then = std::move(then);
        setNeedNotificationWhenExit(false);
        every(1, "store", [this](float) {
            if (!isFull()) goOn();
        });
        return PopupLayerException::init(ExceptionState_Storage);
    }

    void layerClose() override { isFull() ? intoAnimate() : goOn(); }

private:
    void goOn() {
        if (closing()) return;
        m_store();
        closeThen(m_then);
    }

    std::function<bool()> m_store;
    Call m_then;
};

} // namespace

// Each start extracts the levels anew. A phone without them is fuller than it says: what is free now is what
// they took. Without a player, who comes some seconds after there is room, everybody looks like a new one.
bool hasRoomToSave(Node* screen) {
    const bool hasPlayer = CDataSave::getInstance()->getPlayerInfo().createtime != 0;
    if (!isFull() && CDataGame::getInstance()->isOpen() && hasPlayer) return true;
    showError(screen, ExceptionState_Storage);
    return false;
}

void onceStored(Node* screen, std::function<bool()> store, Call then) {
    if (!store() && isFull())
        screen->add(make<StorageWait>(std::move(store), std::move(then)), PopupLayerBase::kZ);
    else if (then)
        then();
}

} // namespace ui
