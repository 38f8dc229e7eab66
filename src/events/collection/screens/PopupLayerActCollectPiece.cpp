/*
 * Shows the event's gifts with their progress and lets the player claim them one at a time. init
 * builds a box per target, and updateContent compares the collected count with the targets to
 * choose what the single button does. A tap on it closes the popup, opens a level or requests a
 * gift; the reply runs openGift, which plays the opening, shows the award and calls updateContent
 * again. The same update also follows every Msg_ActivityUpdate, so it has to be repeatable.
 */
#include "core/Constants.h"
#include "events/collection/UserDataActivityCollectPiece.h"
#include "events/collection/screens/CollectionPopup.h"
#include "map/scene/MapPopups.h"
#include "net/RequestKinds.h"
#include "popups/awards/AwardStage.h"
#include "popups/awards/PopupLayerFullScreenAward.h"
#include "ui/Sounds.h"
#include "ui/awards/HiddenAwards.h"
#include "ui/notices/PopupLayerAwardPreview.h"

using namespace ui;

namespace {

constexpr size_t kGiftsInRow = 3;

UserDataActivityCollectPiece& event() {
    return *UserDataActivityCollectPiece::getInstance();
}

} // namespace

// The gifts of the collect-pieces event, with one button that leads on: to a level, to the next gift, or out.
class PopupLayerActCollectPiece : public CollectionPopup {
public:
    bool init() override;

private:
    // Ties a gift's target and award to the nodes that show them. opened tells that the box has
    // already been given its open look or its opening animation.
    struct Gift {
        int target;
        std::string award;
        Ui<Skeleton> box;
        Ui<WbxButton> button;
        Ui<Label> progress;
        bool opened = false;
    };
    enum class Mode { Play, Claim, Close };

    void addGifts(Ui<Node> content);
    void updateContent();
    void onClickBtnClaim();
    void onClickGiftBox(int index);
    void openGift(int index);

    std::vector<Gift> m_gifts; // a copy: the record may be emptied meanwhile
    Ui<Label> m_hint;
    Ui<WbxButton> m_claimButton;
    Mode m_claimMode = Mode::Play;
    int m_readyGift = 0; // the first that can be claimed
};
POPUP_MAKER(PopupLayerActCollectPiece)

bool PopupLayerActCollectPiece::init() {
    const auto panel = makeFrame({.name = "PopupLayerActCollectPiece",
                                  .sheet = "popup_collectpiece_#0",
                                  .panel = "single/ice_cream_bg.png",
                                  .panelName = "bgpanel"});
    makeTitle("collect.title.sweet").layout("titlLabel");
    makeCloseButton().named("btnClose").layout("closeButton");
    addCountdown(DataActivityCollectPiece.countdownId, "labCutDownTime");
    addGifts(panel.picture("collectpiece_content_sprite.png").layout("spContent"));
    m_hint = panel.field(plain(""), kBody, {880, 150}, 20).anchor(0.5f, 1).layout("labHint");
    m_claimButton = addGreenButton("happyeaster_letsgo", [this] { onClickBtnClaim(); }).layout("claimButton");
    applyLayout("PopupLayerActCollectPiece");
    updateContent();
    listen(this, Msg_ActivityUpdate, [this] { updateContent(); });
    intoAnimate();
    return true;
}

// The server decides how many there are, so no layout can place them: they stand in rows, on the ground.
void PopupLayerActCollectPiece::addGifts(Ui<Node> content) {
    constexpr float kCell = 290, kRowHeight = 380, kBoxScale = 0.62f;
    const StrDataActivityCollectPiece& record = DataActivityCollectPiece;
    const RowLengths rows = rowsOf(record.giftTargets.size(), kGiftsInRow);
    const Size area = content->contentSize();
    const auto shelf = content.group().at(area.width / 2, 0);
    // Shrinks the shelf to fit but doesn't enlarge it: 6 gifts make 2 rows, 760 high, so an area
    // 570 high gives 0.75. The inner max avoids a division by zero when there are no gifts.
    shelf.scale(std::min(1.0f, area.height / std::max(kRowHeight * rows.size(), 1.0f)));

    for (const Vec2 place : placesIn({rows, {0, kRowHeight * rows.size() - 110}, {kCell, kRowHeight}})) {
        // Falling z values draw earlier gifts over later ones: index 0 gets 100, index 1 gets 99.
        const int index = int(m_gifts.size()), z = 100 - index;
        Gift& gift = m_gifts.emplace_back(Gift{record.giftTargets[index], record.giftAwards[index]});
        // The kinds repeat from 1 to kFirstCube - 1: were kFirstCube 5, indices 0 to 4 would give
        // 1, 2, 3, 4, 1.
        gift.box = stageBox(shelf, 1 + index % (kFirstCube - 1)).named(filled("giftBox_%d", index));
        gift.box.scale(kBoxScale).at(place).z(z);
        // The tap handler captures the index and not the gift, because emplace_back may move the
        // elements of m_gifts.
        gift.button = gift.box.button("collectpiece_btn_box.png", [this, index] { onClickGiftBox(index); });
        gift.button.named("btnBox").opacity(0).at(0, -80);
        const auto frame =
            shelf.picture("collectpiece_piece_frame.png").named(filled("pieceFrame_%d", index));
        gift.progress = frame.at(place - Vec2{0, 175}).z(z).label(plain(""), collection_style::kProgress);
        gift.progress.named(filled("labelProgress_%d", index)).atShare(0.62f, 0.52f);
    }
}

void PopupLayerActCollectPiece::updateContent() {
    constexpr float kWidestCounter = 170;
    const int total = DataActivityCollectPiece.collectCount;
    int claimed = 0, reached = 0;
    // Runs backwards, so that m_readyGift ends up as the lowest index that is reached and
    // unclaimed.
    for (int index = int(m_gifts.size()) - 1; index >= 0; --index) {
        Gift& gift = m_gifts[index];
        // The count is capped at the target: 12 pieces read "10/10" for a target of 10 and "12/20"
        // for one of 20.
        gift.progress->setString(filled("%d/%d", std::min(total, gift.target), gift.target));
        gift.progress.fit(kWidestCounter);
        reached += total >= gift.target;
        if (event().checkClaimed(index)) {
            ++claimed;
            gift.button->m_bEnable = false;
            // exchange lets this run once per gift. For a box that openGift is just opening,
            // opened is already true, so an update in the meantime doesn't cut its animation
            // short.
            if (!std::exchange(gift.opened, true)) perform(gift.box, "", "Animations2");
        } else if (total >= gift.target) {
            m_readyGift = index;
        }
    }

    const auto offer = [this](Mode mode, const char* title, const char* hint) {
        m_claimMode = mode;
        UiUtils::updateLabel(titleOf(m_claimButton), title, kButtonText);
        titleOf(m_claimButton).fit(0.8f * m_claimButton->contentSize().width);
        UiUtils::updateLabel(m_hint, hint, kBody);
    };
    // With targets 5, 10 and 20, a count of 12 reaches two gifts: one claimed offers Claim, both
    // claimed offer Play, and all three claimed offer Close. No gifts at all also means Close, as
    // 0 equals 0.
    if (claimed == std::ssize(m_gifts))
        offer(Mode::Close, "currency_ok", "collect.tips.congratulations");
    else if (claimed < reached)
        offer(Mode::Claim, "claim_currency", "collect.tips.open");
    else
        offer(Mode::Play, "happyeaster_letsgo", "collect.tips.bonus");
}

void PopupLayerActCollectPiece::onClickBtnClaim() {
    if (m_claimMode == Mode::Close) return layerClose();
    if (m_claimMode == Mode::Play) {
        closeThen([] { openNewestLevelOnMap(); });
        return;
    }
    event().claimGift(m_readyGift);
    // The index is captured at the tap, since an update before the reply could move m_readyGift to
    // another gift.
    claim(this, {.request = RequestNet_ActCollectPiece_ClaimGift,
                 .reply = Msg_GetActCollectPiece,
                 .granted = [this, index = m_readyGift](void*) { openGift(index); }});
}

void PopupLayerActCollectPiece::onClickGiftBox(int index) {
    if (event().checkClaimed(index)) return;
    const Gift& gift = m_gifts[index];
    // The button is a child of the scaled box, so its height shrinks too: 200 at a scale of 0.62
    // makes 124.
    const float height = gift.button->contentSize().height * gift.box->scale();
    PopupLayerAwardPreview::show({.position = gift.box->toWorld({}),
                                  .anchorSize{0, height},
                                  .direction = Bubble_Above,
                                  .award = gift.award});
}

void PopupLayerActCollectPiece::openGift(int index) {
    Gift& gift = m_gifts[index];
    // The award stays hidden from here until revealAwards, just before its popup is added.
    hideAward(this, gift.award);
    playSound(kGiftSound);
    gift.opened = true;
    perform(gift.box, "Animations1", "Animations2");
    // Blocks a second claim during the opening; the last step below has to enable the button
    // again.
    m_claimButton->m_bEnable = false;
    // Sparks fly at 1.2 s and the award popup comes at 1.8 s. The box's place is converted to
    // world coordinates because the sparks go into the scene and not into this popup.
    play(this,
         {1.2, [box = gift.box->toWorld({})] { boxSparks(Ui{engine::Stage::scene()}, box, 200, 101); }, 0.6,
          [this, award = gift.award] {
              revealAwards(this);
              parent()->add(PopupLayerFullScreenAward::create(award), z());
              updateContent();
              m_claimButton->m_bEnable = true;
          }});
}
