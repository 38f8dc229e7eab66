/*
 * Hides the number while the flash runs, then pops it back and restarts the sparks, all timed by
 * the same `seconds`; the children's names let a second call replace the flash and reuse the
 * sparks.
 */
#include "ui/widgets/BalanceFlash.h"

#include "engine/particles.h"
#include "ui/resources/MemoryManager.h"

using namespace ui;

void flashBalance(Ui<Node> box, Ui<Label> count, const BalanceFlash& look) {
    constexpr int kLastFrame = 28;
    constexpr float kFrameSeconds = 1.0f / 30;
    constexpr char kFlash[] = "effectSprite", kSparks[] = "emitterGetGold";
    // Both ends count: from frame 12 it is 17 / 30, about 0.57 seconds, and from frame 1 it is 28
    // / 30, about 0.93.
    const float seconds = float(kLastFrame - look.firstFrame + 1) * kFrameSeconds;

    if (Node* before = box->child(kFlash)) before->leaveParent();
    const auto flash = box.add(make<Sprite>()).named(kFlash).additive().atShare(look.at.x, look.at.y);
    MemoryManager::resourceLoad(flash, "getgold01_#0.plist", "getgold01_#0.webp");
    play(flash, {VisibleRect::createAnimate("getgold01_", look.firstFrame, kLastFrame, kFrameSeconds),
                 removeSelf()});

    auto* sparks = static_cast<Emitter*>(box->child(kSparks));
    if (!sparks) {
        sparks = box.particles("getgold_par01.plist").named(kSparks).scale(look.sparksScale).centred();
        // Kept still at first, so that the sparks come with the number.
        sparks->stopEmitting();
    }
    play(sparks, {seconds, [sparks] { sparks->restart(); }});

    // Read before scale(0), which would leave 0 as the size to pop back to.
    const float scale = count.fit(look.widest, look.scale)->scale(); // a flash before may have left it small
    count.scale(0)->stopAll();
    play(count, {seconds, ease(BackOut, scaleTo(0.3f, scale))});
}
