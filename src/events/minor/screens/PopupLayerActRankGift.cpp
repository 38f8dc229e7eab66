/*
 * Offers a video and then presents the booster it has won. A click hides the lights and starts the
 * video; its reward is granted and counted in UserDataActivityRandGift before anything is shown.
 * The popup then plays the light, lights up the matching slot and opens the claim popup, and
 * taking the gift returns the dial to rest. Meanwhile the buttons and texts are set anew in each
 * frame from the event's record, with m_presenting bridging the time in which the count is already
 * one ahead of the screen.
 */
#include <algorithm>
#include <array>
#include <memory>

#include "ads/AdsControler.h"
#include "ads/VideoGifts.h"
#include "core/PopupLayerEnum.h"
#include "engine/clip.h"
#include "events/Announcements.h"
#include "events/minor/UserDataActivityRandGift.h"
#include "platform/StatisticManager.h"
#include "popups/awards/PopupLayerAwardClaim.h"
#include "ui/widgets/TextWell.h"

using namespace ui;

namespace {

// One booster on the dial. `goods` is the beginning of the award's name and is what claimGift
// searches for.
struct Slot {
    const char* goods;
    const char* picture;
    float scale;
    Vec2 place, diskOffset;
};
// The order matters: a slot's index plus 1 is the number of the light's animation that stops on
// it.
constexpr Slot kSlots[] = {
    {"Unlimit_Goods_3", "common_coin_item_boomandrow.png", 0.76f, {166, 180}, {-5, -40}},
    {"Unlimit_Goods_1", "common_coin_item_color.png", 0.76f, {450, 180}, {-12, -40}},
    {"Unlimit_Goods_2", "common_coin_item_addstep_5.png", 0.72f, {735, 180}, {-12, -40}},
};
constexpr char kDial[] = "single/single_dialog_randgift.png";
constexpr Color3B kDimmed{200, 200, 200}, kLit{255, 255, 255};

// Of the next gift, or of the last one when all are given.
std::string durationText(int given) {
    const auto& gifts = DataRandGift.awardsConfig;
    const auto next = gifts.upper_bound(given);
    const int minutes = next != gifts.end() ? next->second.time
                        : gifts.empty()     ? 0
                                            : gifts.rbegin()->second.time;
    // Whole hours are shown as hours and all else as minutes: 120 gives "2h", 90 gives "90m".
    return minutes % 60 != 0 ? filled("%dm", minutes) : filled("%dh", minutes / 60);
}

bool isVideoReady() {
    return AdsControler::getInstance()->checkEnableShowAd(AdsControler::RandGift);
}

} // namespace

// The random gift: after each video a light runs over three boosters and stays on the one that is now free
// for a while.
class PopupLayerActRankGift : public PopupLayerBase {
public:
    bool init() override;
    void update(float dt) override;

private:
    void initUI();
    void initDial();
    Ui<WbxButton> addButton(Name colour, const Text& title, Call click);
    void updateUI();
    void onClickBtnAd();
    void playVideo();
    void claimGift(const std::string& award);
    void giftTaken();
    void tintSlot(size_t slot, Color3B color);

    // The last three share one place, and updateUI shows exactly one of them.
    Ui<WbxButton> m_closeButton, m_videoButton, m_processingButton, m_usedUpButton;
    Ui<Label> m_moreText, m_noMoreText, m_duration;
    Ui<Skeleton> m_lights;
    // Filled in the order of kSlots, so one index serves both.
    std::vector<std::array<Node*, 2>> m_slots; // disk and booster
    bool m_presenting = false;                 // a gift that is counted already has yet to be taken
};
POPUP_MAKER(PopupLayerActRankGift)

bool PopupLayerActRankGift::init() {
    initUI();
    intoAnimate();
    offerVideo(this, "SuiJi");
    Today::recordNews(PopupLayerEnum_ActRankGift);
    return true;
}

void PopupLayerActRankGift::initUI() {
    const auto panel = makeFrame({.name = "PopupLayerActRankGift",
                                  .sheet = "popup_randgift_#0",
                                  .panel = "single/confirmbuy_bg.png",
                                  .title = "Free_1",
                                  .titleAt{540, 1190}});
    m_closeButton = makeCloseButton().at(985, 1168);
    m_videoButton = addButton("green", "currency_free", [this] { onClickBtnAd(); }).named("btnVideo");
    m_processingButton = addButton("gray", "free_processing", {}).named("btnProcessing");
    m_usedUpButton = addButton("gray", "Free_4", {}).named("btnUsedUp");
    initDial();

    const auto board = panel.picture("randgift_board.png").at(532, 560);
    board.picture("randgift_unlimitflag.png").atShare(0.28f, 0.47f);
    m_duration = board.label(plain(""), kTitle.sized(54)).named("duration").atShare(0.65f, 0.47f);
    const auto info = textWell(panel, {760, 160}).at(532, 400);
    m_moreText = info.field("Free_2", kBody.colored(0xFFF6E0FF), {700, 140}).centred();
    m_noMoreText = info.field("Free_3", kBody.colored(0xFFF6E0FF), {700, 140}).centred();
    // Sets the buttons, texts and duration once now, so that the popup doesn't appear with all
    // three buttons on top of each other.
    updateUI();
    everyFrame(true);
}

Ui<WbxButton> PopupLayerActRankGift::addButton(Name colour, const Text& title, Call click) {
    const auto button = m_panel.button(filled("common_btn_%s_16.png", colour), click).at(530, 190);
    // The title may take at most 0.6 of the button's width, which leaves room for the ad flag at
    // its left.
    titleOf(button.title(title, kButtonText, {333, 110})).fit(0.6f * button->contentSize().width);
    button.picture(filled("common_flag_ad_%s_1.png", colour)).at(104, 116);
    // A button without an action is a mere sign: it is disabled here and made still below.
    button->m_bEnable = bool(click);
    return click ? button : button.still();
}

void PopupLayerActRankGift::initDial() {
    const auto dial = m_panel.picture(kDial).at(532, 770);
    // The stencil is the dial's own picture, so lights, disks and boosters are cut off at its
    // outline. Its anchor is the lower left corner, to lie exactly over the window of the same
    // size.
    const auto stencil = make<Sprite>();
    setPicture(Ui{stencil}.anchor(0, 0), kDial);
    const auto window = dial.add(make<engine::ClipNode>(stencil)).sized(dial->contentSize());
    // Pixels of the stencil that are less opaque than this don't let anything through.
    window->setAlphaThreshold(0.9f);
    m_lights = window.skeleton("spine_ui_wuxiandaojuguanggao").named("lights").centred();
    perform(m_lights, "", "breath");
    for (const Slot& slot : kSlots) {
        m_slots.push_back({window.picture("randgift_disk.png").at(slot.place + slot.diskOffset),
                           window.picture(slot.picture).scale(slot.scale).at(slot.place).named(slot.goods)});
        tintSlot(m_slots.size() - 1, kDimmed);
    }
}

void PopupLayerActRankGift::tintSlot(size_t slot, Color3B color) {
    for (Node* node : m_slots[slot])
        node->setColor(color);
}

void PopupLayerActRankGift::update(float) {
    if (closing()) return;
    updateUI();
    // The event may end while the popup is open, and then it closes by itself.
    if (!UserDataActivityRandGift::getInstance()->checkShowIcon()) layerClose();
}

void PopupLayerActRankGift::updateUI() {
    // After the last gift hasNextGift is already false, yet the popup mustn't say that all are
    // used up until that gift has been taken.
    const bool more = m_presenting || UserDataActivityRandGift::getInstance()->hasNextGift();
    const bool ready = more && isVideoReady();
    m_videoButton.shown(ready);
    m_processingButton.shown(more && !ready);
    m_usedUpButton.shown(!more);
    m_moreText.shown(more);
    m_noMoreText.shown(!more);
    // While a gift is presented, the count includes it. With a count of 3, looking up 2 finds
    // entry 3, the gift on the screen, and not the one after it.
    m_duration->setString(durationText(DataRandGift.userWatchCount - (m_presenting ? 1 : 0)));
}

void PopupLayerActRankGift::onClickBtnAd() {
    // Asked again at the click, as the video may have gone since the buttons were last set.
    if (!isVideoReady()) return;
    m_lights.shown(false);
    play(this, {[this] { playVideo(); }});
}

void PopupLayerActRankGift::playVideo() {
    // Shared by the two callbacks: `grant` writes the award and `rewarded` reads it, so the grant
    // has to come first. As `grant` doesn't hold the popup, it can pay the player without touching
    // it.
    const auto award = std::make_shared<std::string>();
    showVideo(this, {.adType = AdsControler::RandGift,
                     .grant =
                         [award] {
                             VideoGifts::logVideo(AwardVideoPTType::RankGift);
                             *award = UserDataActivityRandGift::getInstance()->grantNextGift();
                         },
                     .rewarded = [this, award] { claimGift(*award); },
                     .failed = [this] { m_lights.shown(true); }});
}

void PopupLayerActRankGift::claimGift(const std::string& award) {
    const auto drawn = [&](const Slot& slot) { return award.starts_with(slot.goods); };
    // The award "Unlimit_Goods_1=1.500000" matches the second slot, index 1, and so plays
    // "xuanzhong2". An empty award matches none; the index is then the size of the array, and
    // nothing is presented.
    const size_t slot = std::ranges::find_if(kSlots, drawn) - kSlots;
    if (slot == std::size(kSlots)) return;

    m_presenting = true;
    // No closing and no second video until the claim popup is there; the last step below enables
    // both again.
    m_closeButton->m_bEnable = m_videoButton->m_bEnable = false;
    perform(m_lights.shown(true), filled("xuanzhong%d", slot + 1));
    // The light runs for 0.2 seconds before the slot lights up, and the claim popup follows 0.6
    // seconds later. The award is copied into that step, because the caller's string may be gone
    // by then.
    play(this, {0.2, [this, slot] { tintSlot(slot, kLit); }, 0.6,
                [this, award] {
                    m_closeButton->m_bEnable = m_videoButton->m_bEnable = true;
                    add(PopupLayerAwardClaim::create(award, "", [this] { giftTaken(); }, this), 100);
                }});
}

void PopupLayerActRankGift::giftTaken() {
    perform(m_lights, "", "breath");
    // From here on the duration and the buttons follow the true count, that is, the next gift.
    m_presenting = false;
    for (size_t slot = 0; slot < m_slots.size(); ++slot)
        tintSlot(slot, kDimmed);
}
