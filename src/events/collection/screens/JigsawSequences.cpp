// The jigsaw's chain of rewards: a piece lights up, each line that it completes opens its gift, and after the
// last gift comes the head. Every link ends by asking what is due next.

#include <algorithm>
#include <ranges>

#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "engine/widgets/button.h"
#include "events/collection/screens/PopupLayerActJigsawMain.h"
#include "net/RequestKinds.h"
#include "popups/awards/PopupLayerBoxAward.h"
#include "ui/notices/AutoRemoveTipsLayer.h"
#include "ui/notices/PopupLayerAwardPreview.h"
#include "ui/notices/PopupLayerException.h"

using namespace ui;

namespace {

constexpr int kTapSound = 1, kHeadSound = 106, kPieceSound = 107, kLineSound = 108, kPictureSound = 109;

UserDataActivityJigsaw& jigsaw() {
    return *UserDataActivityJigsaw::getInstance();
}

// A place in `from`, as the parent of `node` counts it.
Vec2 placeFor(const Node* node, const Node* from, Vec2 place) {
    return node->parent()->toLocal(from->toWorld(place));
}

} // namespace

// ---- asking

void PopupLayerActJigsawMain::tryUnlockPiece(int pieceId) {
    // An id of 0 or below, an unknown piece, a lit one and a finished picture all end the call
    // silently, before anything is sent.
    const auto* piece = pieceId > 0 ? pieceOf(pieceId) : nullptr;
    if (!piece || piece->lighted || DataJigsaw.finished) return;
    if (piece->star > DataJigsaw.star) return showOver(PopupLayerEnum_ActJigsawFail);
    jigsaw().unlockPiece(pieceId);
    await(RequestNet_Jigsaw_UnlockPiece, Msg_Jigsaw_UnlockPiece,
          [this](void* id) { showUnlockPiece(*static_cast<int*>(id)); });
}

// Sends at most one request per call. The show of each gift leads back here, so the chain walks on
// only as claimed gets set in the gifts' records. Once no line is due it asks for the head,
// provided every gift is claimed, and otherwise it simply stops.
void PopupLayerActJigsawMain::tryClaimGift() {
    constexpr int kRowsThenColumns[] = {8, 7, 6, 5, 1, 2, 3, 4};
    // all_of is true for an empty range, so without this check a record with no gifts would ask
    // for the head.
    if (DataJigsaw.finished || DataJigsaw.gifts.empty()) return;
    if (const int* due = std::ranges::find_if(kRowsThenColumns, isGiftDue);
        due != std::end(kRowsThenColumns)) {
        jigsaw().claimGift(*due);
        await(RequestNet_Jigsaw_ClaimGift, Msg_Jigsaw_ClaimGift,
              [this](void* id) { showClaimGift(*static_cast<int*>(id)); });
    } else if (std::ranges::all_of(DataJigsaw.gifts | std::views::values,
                                   &StrDataJigsaw::GiftInfo::claimed)) {
        jigsaw().getHead();
        await(RequestNet_Jigsaw_GetHead, Msg_Jigsaw_GetHead, [this](void*) { showGetHead(); });
    }
}

// Due means that the whole line is lit and that its gift exists and is unclaimed. Ids up to kSide
// are columns; the rows follow, counted backwards.
bool PopupLayerActJigsawMain::isGiftDue(int giftId) {
    const bool column = giftId <= kSide;
    // With kSide at 4, gift 2 is a column: first 2, step 4, so pieces 2, 6, 10 and 14. Gift 7 is a
    // row: first (8 - 7) * 4 + 1 = 5, step 1, so pieces 5 to 8.
    const int first = column ? giftId : (2 * kSide - giftId) * kSide + 1, step = column ? kSide : 1;
    for (int i = 0; i < kSide; ++i)
        if (!isLit(first + i * step)) return false;
    return giftOf(giftId) && !giftOf(giftId)->claimed;
}

// A screen that was opened on a finished picture has nothing to show a reply with.
void PopupLayerActJigsawMain::await(RequestNetEnum request, Name reply, std::function<void(void*)> show) {
    claim(this, {.request = request,
                 .reply = reply,
                 .granted = m_headAnimation ? std::move(show) : nullptr,
                 .failed = [this](ExceptionState state) { showExceptionLayer(this, state); }});
}

// ---- showing

void PopupLayerActJigsawMain::changePiece(int pieceId, PictureLayer layer) {
    // This Ptr keeps the sprite alive between leaving its old layer and joining the new one.
    const Ptr<Node> piece(m_pieceSprites.at(pieceId).get());
    piece->leaveParent();
    m_layerStencils[layer].add(piece.get());
    m_unlockClip.shown(layer == LightingUp);
}

// Touches wait from here on; each show ends that wait itself.
void PopupLayerActJigsawMain::playOnPicture(Ui<Skeleton> effect, Name animation, Vec2 place, int sound) {
    perform(effect.at(placeFor(effect, m_gridNet, place)).shown(true), animation);
    playSound(sound);
    beginWait(this, kNoSpinner);
}

void PopupLayerActJigsawMain::showUnlockPiece(int pieceId) {
    if (!m_pieceSprites.contains(pieceId)) return;
    hideHint();
    changePiece(pieceId, LightingUp);
    const Vec2 place = m_pieceSprites[pieceId]->position();
    // Anchor and position name the same point, so the scaling in updateUnlockPiece swells around
    // the piece and not around a corner of the picture. A piece a quarter of the way across gets
    // an x anchor of 0.25.
    m_unlockClip.anchor(place.x / kPicture, place.y / kPicture).at(placeFor(m_unlockClip, m_gridNet, place));
    playOnPicture(m_unlockEffect, "in", place, kPieceSound);

    const auto takeColour = [this, pieceId] {
        changePiece(pieceId, Lit);
        setStarNum(DataJigsaw.star);
    };
    const auto goOn = [this] {
        showHint();
        m_unlockEffect.shown(false);
        endWait(this);
        tryClaimGift();
    };
    // The piece takes its colour at 1.32 s and goOn follows at 1.8 s; it has to end the wait that
    // playOnPicture began.
    play(this, {1.32, takeColour, 0.48, goOn});
}

void PopupLayerActJigsawMain::showClaimGift(int giftId) {
    constexpr int kBoxZ = 100;
    if (!m_giftButtons.contains(giftId)) return;
    hideHint();
    const GiftBoxInfo& box = s_mapGiftBoxInfo[giftId];
    const bool column = giftId <= kSide;
    // A column's effect is turned by 90 degrees and takes its x from the gift box; a row's takes
    // its y from there. The other coordinate is the picture's middle.
    playOnPicture(m_lineEffect.rotated(column ? 90 : 0), "start",
                  column ? Vec2{box.position.x, kMiddle.y} : Vec2{kMiddle.x, box.position.y}, kLineSound);

    const auto goOn = [this] {
        showHint();
        tryClaimGift();
    };
    // Kind and awards are captured by value now, so the popup a second later doesn't depend on the
    // record. goOn is handed to that popup, and the chain rests until it is called.
    const auto openBox = [=, this, kind = box.boxKind, awards = giftOf(giftId)->awards] {
        endWait(this);
        m_giftButtons[giftId]->setEnabled(false);
        add(PopupLayerBoxAward::create(kind, awards, "", goOn, this), kBoxZ);
    };
    play(this, {1.0, openBox});
}

void PopupLayerActJigsawMain::showGetHead() {
    m_gridNet.shown(false);
    m_fullPicture.shown(true);
    perform(m_headAnimation, "jihuo");
    playOnPicture(m_pictureEffect, "start", kMiddle, kPictureSound);

    const auto jump = [this] {
        // From here on updateHead leaves the position alone; otherwise it would pull the frame
        // back to the bone during the jump.
        m_headFlies = true;
        const Vec2 button = placeFor(m_headFrame, m_okButton->parent(), m_okButton->position());
        m_headFrame->run(together({ease(SineInOut, jumpTo(0.7f, button, 300, 1)), scaleTo(0.5f, 0.8f)}));
    };
    const auto arrive = [this] {
        m_headAnimation.shown(false);
        m_headFrame.shown(false);
        m_tipsText->setString(translated("receive_all_rewards"));
        titleOf(m_okButton)->setString(translated("collect.button.ok"));
        perform(m_feedbackEffect.shown(true), "fankui");
        playSound(kHeadSound);
    };
    // The jump starts at 0.9 s, arrive runs at 1.5 s, touches return at 2.0 s and the feedback
    // goes at 2.5 s. The head is hidden 0.6 s into its 0.7 s jump, just before it would land.
    play(this, {0.9, jump, 0.6, arrive, 0.5, [this] { endWait(this); }, 0.5,
                [this] { m_feedbackEffect.shown(false); }});
}

// ---- riding on bones

void PopupLayerActJigsawMain::updateUnlockPiece() {
    if (!m_pieceBone || !m_unlockEffect->visible()) return;
    // The bone's x and y are counted in the effect's space, so they are converted for the clip's
    // parent.
    m_unlockClip.at(placeFor(m_unlockClip, m_unlockEffect, {m_pieceBone->x, m_pieceBone->y}))
        .scale(m_pieceBone->scaleX, m_pieceBone->scaleY);
}

void PopupLayerActJigsawMain::updateHead() {
    constexpr float kHeadScale = 0.6f;
    if (!m_headBone) return;
    m_headFrame.scale(m_headBone->scaleX * kHeadScale, m_headBone->scaleY * kHeadScale);
    if (!m_headFlies) m_headFrame.at(placeFor(m_headFrame, m_headAnimation, {m_headBone->x, m_headBone->y}));
}

// ---- taps on the prizes

void PopupLayerActJigsawMain::onClickBtnGift(int giftId) {
    const auto* gift = giftOf(giftId);
    if (!gift || gift->claimed) return;
    const Node* button = m_giftButtons[giftId];
    PopupLayerAwardPreview::show({.position = button->parent()->toWorld(button->position()),
                                  .anchorSize{0, 80},
                                  .award = gift->awards});
    playSound(kTapSound);
}

// The pause keeps tips from piling up.
void PopupLayerActJigsawMain::onClickBtnHead(engine::Button* button) {
    if (DataJigsaw.finished) return;
    AutoRemoveTipsLayer::show(translated("click_Avatar_1"));
    button->setEnabled(false);
    play(button, {1.5, [button] { button->setEnabled(true); }});
}
