// Rewarded videos, as screens offer them.

#include "ads/AdsControler.h"
#include "core/Constants.h"
#include "ui/Kit.h"
#include "ui/notices/FullStorage.h"

namespace ui {

namespace {

class FunnelScreen final : public engine::Attachment {
public:
    bool init() {
        s_newest = this;
        return true;
    }
    void nodeLeft() override {
        if (s_newest != this) return;
        s_newest = nullptr;
        AdsControler::getInstance()->quitLayer();
    }

private:
    static inline FunnelScreen* s_newest = nullptr;
};

// What these bring is never in the save.
bool isForTheBoard(AdsControler::AdType type) {
    return type == AdsControler::LevelStart || type == AdsControler::LevelInGift ||
           type == AdsControler::Reborn;
}

} // namespace

void offerVideo(Node* owner, Name screen, std::vector<std::string> buttons) {
    owner->attach(make<FunnelScreen>());
    AdsControler::getInstance()->joinLayer(std::string(screen), std::move(buttons));
}

bool showVideo(Node* owner, Video video) {
    Node* watch = Ui{owner}.group(); // leaves with the outcome, or with the owner
    listen(watch, Msg_AwardVideoWaitReward, [watch] { beginWait(watch); });
    listen(watch, Msg_AwardVideoCancleWait, [watch] { endWait(watch); });
    // A video that was given up may still pay, so the owner can hear `rewarded` after `failed`.
    const auto outcome = [owner = Weak(owner), watch = Weak(watch)](Call grant, Call shown) {
        return [=] {
            if (grant) grant();
            if (watch) watch->leaveParent();
            if (owner && shown) shown();
        };
    };
    const Call failed = outcome(nullptr, video.failed);
    const auto type = static_cast<AdsControler::AdType>(video.adType);
    const bool started =
        (isForTheBoard(type) || hasRoomToSave(owner)) &&
        AdsControler::getInstance()->showAd(type, outcome(video.grant, video.rewarded), failed);
    if (!started) failed();
    return started;
}

} // namespace ui
