#include "ui/nodes/UiTipsBanner.h"

#include "core/time/Days.h"
#include "gamedata/ActivityManager.h"
#include "gamedata/DebugSwitches.h"
#include "ui/notices/PopupLayerCollectPreview.h"
#include "ui/widgets/UiClock.h"

using namespace ui;

namespace {

constexpr Size kBoardSize{281, 362};
constexpr Vec2 kMultiplierPlace{180, 162};
constexpr uint32_t kBrownEdge = 0x692B2BFF, kGoldEdge = 0xA5460DFF;
constexpr TextStyle kWords{.size = 80, .color = 0xFEFABEFF};
constexpr TextStyle kMultiplier{.size = 144, .color = 0xFCFF00FF};

} // namespace

bool UiTipsBanner::init(EType kind) {
    m_kind = kind;
    initSpineInfo();
    if (kind == Reborn) initRebore();
    if (collects()) initCollect();
    return true;
}

void UiTipsBanner::initSpineInfo() {
    m_skeleton = Ui{this}.skeleton("spine_ui_guanqiazhunbei_diaopai");
    perform(m_skeleton, "", "breath");

    const auto ring = Ui{this}.picture("common_paizi_0.png").tagged(0).anchor(0.53f, 0.35f).z(2);
    follow(ring, m_skeleton, "control_huan", {},
           [ring](const engine::Bone& bone) { ring.scale(bone.scaleX, bone.scaleY); });

    m_board = Ui{this}.group(kBoardSize).tagged(1).anchor(0.5f, 0.83f).z(1);
    follow(m_board, m_skeleton, "control_paizi", {}, [this](const engine::Bone& bone) {
        m_board.scale(bone.scaleX, bone.scaleY).rotated(bone.rotation + 90);
    });
    m_board.touchArea(kBoardSize, [this] { onClick(); }).named("bannerButton").centred().z(10);
}

void UiTipsBanner::initRebore() {
    m_board.piecePanel("common_paizi_2.png", kBoardSize, {140, 200, 1, 1}).anchor(0.5f, 1).atShare(0.5f, 1);
    m_board.picture("common_coin_item_addstep_5.png").scale(0.58f).at(140, 198).z(2);
    m_board.picture("common_paizi_10.png").at(140, 74).z(3);
    m_board.label("free_revive", kWords.edged(kBrownEdge, 4, -5)).fit(200, 0.5f).at(140, 76).z(4);
}

void UiTipsBanner::initCollect() {
    m_doubled = Debug::DoubleCollect.isOn();
    const bool thrice = m_kind == CollectThrice;
    const int multiplier = (thrice ? 3 : 1) * (m_doubled ? 2 : 1);
    const uint32_t edge = thrice ? kGoldEdge : kBrownEdge;
    m_board.picture(thrice ? "common_paizi_1.png" : "common_paizi_2.png").anchor(0.5f, 1).atShare(0.5f, 1);
    m_board.label("daily_reward2", kWords.edged(edge, 6, -6)).fit(180, 0.5f).at(140, 240).z(2);
    m_board.picture("common_btn_information_b.png").scale(0.5f).at(88, 158).z(2);
    m_board.label(plain("x%d", multiplier), kMultiplier.edged(edge, 10, -10))
        .scale(0.5f)
        .at(kMultiplierPlace)
        .z(2);
    // The doubling is a trial of test builds and has no end of its own; its clock shows the rest of the day.
    if (m_doubled)
        timePlate(m_board, {.left = dk::getCurDayLeftSecond, .every = 0.5f})
            .node.scale(0.7f)
            .at(146, 70)
            .z(2);
}

void UiTipsBanner::onClick() {
    shake();
    if (!collects()) return;
    PopupLayerCollectPreview::show({.position = m_board->toWorld(kMultiplierPlace),
                                    .anchorSize{0, 60},
                                    .points = m_kind == CollectThrice ? 3 : 1,
                                    .doubled = m_doubled,
                                    .events = ActivityManager::getInstance()->checkCollectActivitys()});
}

void UiTipsBanner::shake() {
    perform(m_skeleton, "click", "breath");
}
