#include "events/collection/screens/PopupLayerActJigsawMain.h"

#include <algorithm>

#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "core/time/Time.h"
#include "engine/widgets/button.h"
#include "events/EventTime.h"
#include "map/scene/MapPopups.h"
#include "ui/popup/PopupLayerManager.h"

using namespace ui;
using engine::Button, engine::ClipNode;

namespace {

constexpr TextStyle kNumber{.font = Font_TTF_FZCY};
constexpr int kNetZ = 2, kHeadZ = 3, kEffectZ = 4;

// It reaches the sides of every screen.
float panelWidth() {
    return std::max(1440.0f, VisibleRect::getVisibleSize().width);
}

Ui<ClipNode> clipBy(const Parent& parent, Node* stencil) {
    const auto clip = parent.add(make<ClipNode>(stencil));
    clip->setAlphaThreshold(0.9f);
    return clip;
}

Ui<Button> pushButton(const Parent& parent, Name picture, Name disabled, std::function<void(Button*)> click) {
    const auto button = parent.add(make<Button>(Button::Pictures::fromFrames(picture, picture, disabled)));
    button->setHandler([click = std::move(click)](Button* sender, Button::Event event) {
        if (event == Button::Event::Released) click(sender);
    });
    return button.centred();
}

} // namespace

// A shape with a tab on one side only lies 16 off the middle of its cell.
// clang-format off
const std::array<PopupLayerActJigsawMain::PieceInfo, 16> PopupLayerActJigsawMain::s_mapPieceInfo{{
    {1,   0, {126, 770}}, {2,   0, {330, 754}}, {3,   0, {550, 770}}, {1,  90, {770, 754}},
    {3, 270, {110, 550}}, {4,   0, {330, 550}}, {5,   0, {550, 550}}, {2,  90, {754, 550}},
    {2, 270, {126, 330}}, {5,   0, {330, 330}}, {5,  90, {550, 330}}, {3,  90, {770, 330}},
    {1, 270, {110, 126}}, {3, 180, {330, 110}}, {2, 180, {550, 126}}, {1, 180, {754, 110}},
}};
// clang-format on

const StrDataJigsaw::PieceInfo* PopupLayerActJigsawMain::pieceOf(int id) {
    const auto found = DataJigsaw.pieces.find(id);
    return found == DataJigsaw.pieces.end() ? nullptr : &found->second;
}

const StrDataJigsaw::GiftInfo* PopupLayerActJigsawMain::giftOf(int id) {
    const auto found = DataJigsaw.gifts.find(id);
    return found == DataJigsaw.gifts.end() ? nullptr : &found->second;
}

bool PopupLayerActJigsawMain::init() {
    makeFrame({.name = "PopupLayerActJigsawMain", .sheet = "popup_jigsaw_#0"});
    initData();
    initUI();
    playOpening();
    everyFrame(true);
    refreshListener();
    listen(this, Msg_ActivityUpdate, [this] {
        for (const auto& [id, piece] : m_pieceSprites)
            if (isLit(id)) changePiece(id, Lit);
        for (const auto& [id, button] : m_giftButtons)
            button->setEnabled(giftOf(id) && !giftOf(id)->claimed);
        setStarNum(DataJigsaw.star);
    });
    showGuideIfDue();
    return true;
}

// The boxes keep the looks of the first opening for as long as the game runs.
void PopupLayerActJigsawMain::initData() {
    if (s_mapGiftBoxInfo.empty()) {
        for (int id = 1; id <= 2 * kSide; ++id) {
            const float along = (float((id - 1) % kSide) + 0.5f) * kCell;
            const Vec2 place = id <= kSide ? Vec2{along, -90} : Vec2{kPicture + 90, along};
            const bool big = giftOf(id) && giftOf(id)->isBig;
            s_mapGiftBoxInfo[id] = big ? GiftBoxInfo{4, 14, place} : GiftBoxInfo{2, 15, place};
        }
    }
    m_targetStar = std::exchange(DataJigsaw.shownStar, DataJigsaw.star);
    m_shownValue = float(m_targetStar);
}

void PopupLayerActJigsawMain::initUI() {
    const Size screen = VisibleRect::getVisibleSize();
    const float taller = std::max(0.0f, screen.height - 1920) / 2,
                wider = std::max(0.0f, screen.width - 1080);
    const float notch = std::min(0.8f * UiUtils::getNotchTopWithFactor(), taller), spare = taller - notch;
    const float top = 1520 + spare, middle = panelWidth() / 2, buttonsY = top - 90 - 0.06f * wider;

    m_panel = self()
                  .piecePanel("single/jigsaw_bg_top.png", {panelWidth(), top}, {700, 1000, 20, 100},
                              UiUtils::LeftRight)
                  .named("bgpanel")
                  .at(VisibleRect::center() + Vec2{0, (400 + taller - notch) / 2});
    m_panel.add(make<engine::ColorLayer>(Color4B(255, 98, 165, 255), Size{panelWidth(), notch})).at(0, top);
    initBottom(taller);
    makeTitle("PuzzleChallenge_title").at(middle, top - 100);
    makeCloseButton("jigsaw_btn_close.png").at(middle + 460 + 0.32f * wider, buttonsY);
    m_panel.button("jigsaw_btn_help.png", [this] { showOver(PopupLayerEnum_ActJigsawHelp); })
        .named("helpBtn")
        .at(middle - 460 - 0.32f * wider, buttonsY);

    const auto clock = m_panel.picture("jigsaw_clock_bg.png").at(middle, top - 270 - 0.3f * spare);
    perform(clock.skeleton("spine_ui_pintu_clock").at(64, 66), "", "animation");
    m_timeLabel = clock.label(plain(""), kNumber.sized(56)).named("timeLabel").at(250, 60);

    const auto stars = m_panel.picture("jigsaw_star_bg_1.png").at(middle, top - 380 - 0.6f * spare);
    stars.picture("jigsaw_star.png").at(110, 48);
    m_starLabel = stars.label(plain(m_targetStar), kNumber.sized(64)).named("starLabel");
    m_starLabel.anchor(0, 0.5f).at(188, 48);
    m_starBurst = m_starLabel.skeleton("spine_tx_pintu_score").named("starBurst").centred().shown(false);

    initPicture();
}

void PopupLayerActJigsawMain::initBottom(float extraHeight) {
    constexpr float kButtonScale = 0.7f;
    const bool finished = DataJigsaw.finished;
    const float height = 400 + extraHeight;
    const Color4B sky(139, 211, 255, 255); // a tablet is wider than the panel
    m_panel.add(make<engine::ColorLayer>(sky, Size{panelWidth(), height})).at(0, -height);
    const auto bottom = m_panel.piecePanel("single/jigsaw_bg_bottom.png", {1326, height}, {600, 100, 60, 100},
                                           UiUtils::LeftRight);
    bottom.anchor(0.5f, 1).at(panelWidth() / 2, 2);
    m_okButton = bottom.button("common_btn_green_9.png", [this] { onClickBtnOK(); })
                     .title(finished ? "collect.button.ok" : "collect.button.go", {.size = 86}, {316, 88})
                     .named("okButton")
                     .scale(kButtonScale)
                     .atShare(0.5f, 0.35f);
    m_feedbackEffect =
        m_okButton.skeleton("spine_tx_touxiang_fankui").scale(1 / kButtonScale).centred().shown(false);
    m_tipsText = bottom.field(finished ? "receive_all_rewards" : "puzzleactivity_open_tips", {}, {800, 150})
                     .atShare(0.5f, 0.68f);
}

// Inside each clip and stencil, and on the net, places are those of the picture.
void PopupLayerActJigsawMain::initPicture() {
    constexpr Size kSize{kPicture, kPicture};
    m_plate = m_panel.picture("jigsaw_bg_center.png").at(panelWidth() / 2 - 72, 620);
    const Vec2 centre = UiUtils::sizeToVec2(m_plate->contentSize()) / 2;
    for (const PictureLayer layer : {Unlit, Lit, LightingUp}) {
        m_layerStencils[layer] = Ui{make<Node>()}.sized(kSize);
        const auto clip =
            clipBy(m_plate, m_layerStencils[layer]).sized(kSize).anchor(0.5f, 0.5f).at(centre).z(layer);
        const auto picture = clip.picture(pictureName(layer == Lit ? "content" : "content_gray")).at(kMiddle);
        if (layer == Unlit) m_grayPicture = picture;
        if (layer == LightingUp) m_unlockClip = clip.shown(false);
    }
    const bool finished = DataJigsaw.finished;
    m_fullPicture = m_layerStencils[Lit].picture(pictureName("content")).at(kMiddle).shown(finished);
    for (int id = 1; id <= kPieces; ++id)
        initPiece(id);
    m_gridNet =
        m_plate.picture("single/jigsaw_net.png").named("gridNet").at(centre).z(kNetZ).shown(!finished);
    for (const auto& [id, info] : s_mapGiftBoxInfo)
        if (giftOf(id)) initGiftBox(id, info);
    if (finished) return;

    m_unlockEffect = m_panel.skeleton("spine_tx_pintu_complete_single").z(kEffectZ).shown(false);
    m_lineEffect = m_panel.skeleton("spine_tx_pintu_complete_four").z(kEffectZ).shown(false);
    m_pictureEffect = m_panel.skeleton("spine_tx_pintu_complete").z(kEffectZ).shown(false);
    m_pieceBone = m_unlockEffect->bone("control_pic");
    initHead();
}

void PopupLayerActJigsawMain::initPiece(int id) {
    if (const auto* piece = pieceOf(id)) {
        const int column = (id - 1) % kSide, row = (id - 1) / kSide;
        const auto tag = m_grayPicture.picture("jigsaw_star_bg_2.png").z(1);
        tag.at(118 + kCell * float(column), 720 - kCell * float(row));
        tag.picture("jigsaw_star.png").scale(0.66f).at(10, 36);
        tag.label(plain(piece->star), kNumber.sized(42)).at(76, 36);
    }
    const PieceInfo& info = s_mapPieceInfo[id - 1];
    m_pieceSprites[id] = m_layerStencils[isLit(id) ? Lit : Unlit]
                             .picture(filled("jigsaw_piece_%d.png", info.shape))
                             .rotated(info.rotation)
                             .at(info.position);
}

void PopupLayerActJigsawMain::initGiftBox(int id, const GiftBoxInfo& info) {
    const auto tray = m_panel.picture("jigsaw_bg_gift.png").at(m_plate->position() - kMiddle + info.position);
    m_giftButtons[id] =
        pushButton(tray, filled("jigsaw_gift_%d_1.png", info.look), filled("jigsaw_gift_%d_2.png", info.look),
                   [this, id](Button*) { onClickBtnGift(id); })
            .named(filled("giftBtn_%d", id));
    m_giftButtons[id]->setEnabled(!giftOf(id)->claimed);
}

// In the corner where the two lines of gifts meet.
void PopupLayerActJigsawMain::initHead() {
    constexpr char kFrame[] = "head_frame_1.png";
    m_headAnimation = m_plate.skeleton("spine_ui_touxiang").at(920, 6).z(kNetZ);
    m_headBone = m_headAnimation->bone("control_touxiang");
    m_headFrame = m_panel.picture(kFrame).named("headFrame").z(kHeadZ);
    clipBy(m_headFrame, Sprite::fromFrame("head_fb.png"))
        .centred()
        .z(-1)
        .picture(UiUtils::transHeadUrl(DataJigsaw.head(), true));
    pushButton(m_headFrame, kFrame, kFrame, [this](Button* button) { onClickBtnHead(button); }).opacity(0);
}

void PopupLayerActJigsawMain::playOpening() {
    const auto showStars = [this] {
        setStarNum(DataJigsaw.star);
        showHint();
    };
    const auto claimLeftovers = [this] {
        if (m_guided) return;
        endWait(this);
        tryClaimGift();
    };
    beginWait(this, kNoSpinner);
    if (m_headAnimation) perform(m_headAnimation, "in", "breath");
    updateHead();
    play(this, {0.3, showStars, 0.2, claimLeftovers});
}

// ---- each frame

void PopupLayerActJigsawMain::update(float) {
    if (!updateTimeUI()) return;
    updateStarNum();
    updateHead();
    updateUnlockPiece();
}

bool PopupLayerActJigsawMain::updateTimeUI() {
    const int left = secondsLeft(DataJigsaw.countdownId);
    m_timeLabel->setString(Common::Time::NormalizeTimeString(left, "H"));
    if (left <= 0) layerClose();
    return left > 0;
}

// The counter takes 40 frames at most.
void PopupLayerActJigsawMain::setStarNum(int count) {
    constexpr float kLeastStep = 0.3f;
    m_shownValue = float(std::exchange(m_targetStar, count));
    const float step = (float(count) - m_shownValue) * 0.025f;
    if (step > 0) m_starStep = std::max(step, kLeastStep);
    if (step < 0) m_starStep = std::min(step, -kLeastStep);
}

void PopupLayerActJigsawMain::updateStarNum() {
    const float target = float(m_targetStar);
    m_shownValue += m_starStep;
    if (m_starStep > 0 && m_shownValue >= target) {
        perform(m_starBurst.shown(true), "start");
        play(m_starBurst, {1.0, [this] { m_starBurst.shown(false); }});
    }
    if (m_starStep > 0 ? m_shownValue >= target : m_shownValue <= target) m_starStep = 0;
    if (m_starStep == 0) m_shownValue = target;
    m_starLabel->setString(std::to_string(int64_t(m_shownValue)));
}

// ---- touches

// A finger that was down before a wait began lights nothing.
void PopupLayerActJigsawMain::refreshListener() {
    auto* listener = engine::listenForTouches(
        m_panel, true, [this](Touch* touch, Event*) { return pieceAt(touch->point()) > 0; });
    listener->ended = [this](Touch* touch, Event*) {
        if (!UiUtils::checkShowWaitingLayer() && !closing()) tryUnlockPiece(pieceAt(touch->point()));
    };
}

int PopupLayerActJigsawMain::pieceAt(Vec2 point) const {
    const Vec2 place = m_gridNet->toLocal(point);
    if (place.x <= 0 || place.y <= 0 || place.x >= kPicture || place.y >= kPicture) return 0;
    const int column = std::min(int(place.x / kCell), kSide - 1),
              row = std::min(int(place.y / kCell), kSide - 1);
    return (kSide - 1 - row) * kSide + column + 1;
}

void PopupLayerActJigsawMain::onClickBtnOK() {
    if (DataJigsaw.finished) return layerClose();
    closeThen([this] {
        leaveParent();
        openNewestLevelOnMap();
    });
}

void PopupLayerActJigsawMain::showOver(PopupLayerEnum popup) {
    PopupLayerManager::getInstance()->show(popup, parent(), kHelpZ);
}

// The next waiting popup still comes; those behind it don't.
void PopupLayerActJigsawMain::layerClose() {
    leaveParent();
    PopupLayerManager::getInstance()->clear();
}

POPUP_MAKER(PopupLayerActJigsawMain)
