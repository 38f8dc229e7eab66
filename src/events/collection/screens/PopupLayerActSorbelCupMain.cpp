#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "core/time/Time.h"
#include "engine/texture.h"
#include "events/EventTime.h"
#include "events/collection/UserDataActivitySorbelCup.h"
#include "events/collection/screens/LoopListSorbelCup.h"
#include "net/RequestWait.h"
#include "popups/awards/PopupLayerFullScreenAward.h"
#include "ui/Sounds.h"
#include "ui/nodes/SwallowTouchLayer.h"
#include "ui/popup/PopupLayerManager.h"
#include "ui/widgets/TextWell.h"
#include "ui/widgets/UiClock.h"

using namespace ui;
using engine::ColorLayer;

namespace {

constexpr char kTimer[] = "updateTimeUI";
constexpr float kTopHeight = 650, kAboveBottomPanel = 270;

UserDataActivitySorbelCup& cup() {
    return *UserDataActivitySorbelCup::getInstance();
}

bool isOver(CupStatus status) {
    return status == CupStatus_AwardDue || status == CupStatus_PreviousAwardDue;
}

} // namespace

// The cup contest's ranking, with the time left. When the contest is over it shows the player's rank, and the
// gift of that rank is claimed here.
class PopupLayerActSorbelCupMain : public PopupLayerBase {
public:
    bool init() override;
    void intoAnimate(Call) override {}
    void outAnimate(Call) override { leaveParent(); }
    void handleBackPress() override {
        if (m_closeHolder->visible()) PopupLayerBase::handleBackPress();
    }

private:
    void initUI();
    void initHeader();
    void initAwardHolder();
    void initBottom();
    void initList(float top);
    float across(float x) const { return x * m_screen.width / 1080; }
    float giftX() const { return m_screen.width - across(300); }

    void getRankInfo();
    void refreshUI();
    void showResult();
    void refreshRankList();
    void updateTimeUI();
    std::optional<StrAwardBox> awardOf(int rank) const;

    void makeGiftBox(const StrAwardBox& award);
    void removeGiftBox();
    void onClickBtnClaim();
    void onClaimReply(bool good);
    void openGiftBox(const StrAwardBox& award);
    void showAward(const std::string& award);
    void onClickBtnHelp();

    // As the last ranking found them: the record may be emptied under the open screen.
    std::vector<RankCellInfo> m_ranking;
    std::vector<StrAwardBox> m_awards;
    int m_rank = 0;

    const Size m_screen = VisibleRect::getVisibleSize();
    Ui<Node> m_topPanel, m_bottomPanel, m_mainAnimation, m_awardHolder, m_closeHolder, m_helpHolder;
    Ui<Node> m_giftImage, m_shield, m_spinner;
    Ui<Skeleton> m_giftBox;
    Ui<Label> m_rankLabel;
    Ui<LoopListSorbelCupView> m_list;
    TimePlate m_time;
    RequestWait m_request;
};
POPUP_MAKER(PopupLayerActSorbelCupMain)

bool PopupLayerActSorbelCupMain::init() {
    makeFrame({.name = "PopupLayerActSorbelCupMain", .sheet = "popup_sorbelcup_#0"});
    initUI();
    listen(this, Msg_SorbelCup_GetRank, [this] { refreshUI(); });
    listen(this, Msg_SorbelCup_JoinFaild, [this] { layerClose(); });
    listen(this, Msg_SorbelCup_GetAward, [this](void* reply) { onClaimReply(reply != nullptr); });
    listen(this, Msg_SorbelPass_ResetData, [this] { m_list->cleanVipHead(); });
    getRankInfo();
    m_helpHolder.shown(cup().getStatus() == CupStatus_Running);
    every(0.5f, kTimer, [this](float) { updateTimeUI(); });
    updateTimeUI();
    return true;
}

// ---- building

void PopupLayerActSorbelCupMain::initUI() {
    constexpr TextStyle kCupTitle = TextStyle{.size = 184, .color = 0xFFF5E9FF}.edged(0x7D2B22FF, 6, -6);
    const float width = m_screen.width, top = m_screen.height - UiUtils::getNotchTopWithFactor() / 2;
    m_panel = self().shade(240).tinted({74, 34, 107});
    m_topPanel = m_panel.piecePanel("cup_panel_top.png", {width, kTopHeight}, {100, 100, 20, 20});
    m_topPanel.anchor(0.5f, 1).at(width / 2, top - 180).z(5);
    initHeader();
    initAwardHolder();

    m_topPanel.piecePanel("cup_choudai.png", {width - 30, 215}, {240, 100, 20, 8}, UiUtils::LeftRight)
        .at(width / 2, 685)
        .z(5)
        .label("sorbelcup_title", kCupTitle)
        .fit(width - 400, 0.5f)
        .at(width / 2, 132);
    m_closeHolder = m_topPanel.group().scale(0.78f).at(width - 100, kTopHeight + 110).z(10);
    m_closeHolder.button("common_res_close_btn.png", [this] { layerClose(); }).named("closeBtn");
    m_time = smallTimePlate(m_topPanel);
    m_time.node.at(width / 2, 80).z(10);
    UiUtils::updateLabel(m_time.label, plain("000:00:00"), kTimeText.sized(70));
    m_time.label.scale(0.5f);

    initBottom();
    initList(top - 760);
    m_spinner = m_panel.frames("Waiting_%d.png", 1, 8, 1.0f / 12).additive().named("spinner");
    m_spinner.at(width / 2, m_screen.height / 2 - 200).z(20);
}

void PopupLayerActSorbelCupMain::initHeader() {
    const Size size{m_screen.width - 56, kTopHeight - 60};
    const auto window = m_topPanel.add(make<engine::ClipNode>(
        UiUtils::createPiecePanel("cup_panel_top_mask.png", UiUtils::Normal, size, {56, 56, 8, 8})));
    window.at(m_screen.width / 2, kTopHeight / 2 + 30)->setAlphaThreshold(0.5f);

    const auto ground = window.add(make<ColorLayer>(Color4B(250, 228, 179, 255))).sized(size);
    ground.at(-size.width / 2, -size.height / 2);
    ground.add(UiUtils::createRepeatImage("pot_sorbel.png", 0xFADDA7FF, size * 3, 0.8f)).centred();
    ground.picture("cup_guang_2.png").flippedX().at(across(280), 400);
    ground.picture("cup_guang_2.png").at(across(800), 400);
    m_mainAnimation = ground.group(size).z(2);
    perform(m_mainAnimation.skeleton("spine_ui_sorbelcup_main").at(size.width / 2, 182), "", "breath");
    m_helpHolder = ground.group().scale(0.68f).at(across(88), 478).z(3);
    m_helpHolder.button("common_btn_information_b.png", [this] { onClickBtnHelp(); }).named("helpBtn");
}

void PopupLayerActSorbelCupMain::initAwardHolder() {
    constexpr TextStyle kCaption = TextStyle{.size = 168, .color = 0xFFFBC0FF}.edged(0x743A32FF, 6, -6);
    constexpr float kCaptionWidth = 440;
    m_awardHolder = m_topPanel.group(m_topPanel->contentSize()).z(1);
    textWell(m_awardHolder, {m_screen.width - 140, 124}).at(m_screen.width / 2, 514);
    m_awardHolder.label("sorbelcup_rank", kCaption).fit(kCaptionWidth, 0.5f).at(across(320), 520);
    const auto icon = m_awardHolder.picture("act_sorbelcup_icon.png").at(across(240), 300);
    icon.picture("cup_reward_ty.png").anchor(0.5f, 1).at(78, 10).z(-1);
    m_rankLabel = icon.piecePanel("common_list_bg_1_2.png", {240, 100}, {44, 34, 8, 4})
                      .anchor(0, 0.5f)
                      .at(105, 96)
                      .z(-2)
                      .label(plain("#1"), {.size = 170, .color = 0x8B412FFF})
                      .at(140, 46);
    m_awardHolder.label("sorbelcup_reward", kCaption).fit(kCaptionWidth, 0.5f).at(giftX(), 520);
    // The dash of a rank without a gift; a box covers it.
    m_awardHolder.add(make<ColorLayer>(Color4B(152, 65, 18, 255))).sized({80, 30}).at(giftX() - 40, 260);
}

void PopupLayerActSorbelCupMain::initBottom() {
    m_bottomPanel = m_panel.piecePanel("cup_panel_down.png", {m_screen.width, 290}, {100, 100, 20, 20});
    m_bottomPanel.anchor(0.5f, 0).at(m_screen.width / 2, 0).z(10);
    m_bottomPanel.button("common_btn_green_16.png", [this] { onClickBtnClaim(); })
        .title("claim_currency", TextStyle{.size = 80}.edged(0x3E8219FF, 3, -3), {282, 118})
        .named("claimBtn")
        .at(m_screen.width / 2, 120);
}

// The shield keeps touches from the rows' buttons where the list clips them.
void PopupLayerActSorbelCupMain::initList(float top) {
    m_list = m_panel.add(make<LoopListSorbelCupView>(Size{m_screen.width, 0}, 0.0f, 45.0f, 10.0f));
    m_list.named("rankList").anchor(0.5f, 1).at(m_screen.width / 2, top);
    m_shield = m_panel.add(SwallowTouchLayer::create(Size{}));
}

// ---- the ranking

void PopupLayerActSorbelCupMain::getRankInfo() {
    for (const auto& part : {m_spinner, m_closeHolder, m_mainAnimation})
        part.shown(true);
    m_awardHolder.shown(false);
    m_bottomPanel.shown(false);
    removeGiftBox();
    m_list->clearAll();
    cup().getRankInfo();
    m_request.start(RequestNet_SorbelCup_GetRank, [this](RequestEnd end) {
        if (!m_spinner->visible()) return;
        showError(this, end == RequestEnd::NotSent ? ExceptionState_Network : ExceptionState_Data);
        layerClose(); // without a ranking there is nothing to show
    });
}

void PopupLayerActSorbelCupMain::refreshUI() {
    m_spinner.shown(false);
    const CupStatus status = cup().getStatus();
    const bool over = isOver(status);
    if (!over && status != CupStatus_Running && status != CupStatus_Resulting) return;

    m_ranking = DataSorbelCup.rank_info;
    m_awards = DataSorbelCup.rank_awards;
    m_rank = DataSorbelCup.self_rank;
    const bool giftWaits = over && awardOf(m_rank);
    m_closeHolder.shown(!giftWaits);
    m_bottomPanel.shown(giftWaits);
    m_mainAnimation.shown(!over);
    m_awardHolder.shown(over);
    m_helpHolder.shown(status == CupStatus_Running);
    if (over) showResult();
    refreshRankList();
}

// A rank without a gift is claimed too, without a tap: that ends the cycle on the server.
void PopupLayerActSorbelCupMain::showResult() {
    m_rankLabel->setString(m_rank > 0 ? filled("#%d", m_rank) : "-");
    m_rankLabel.fit(170, 0.5f);
    removeGiftBox();
    if (const auto award = awardOf(m_rank))
        makeGiftBox(*award);
    else
        cup().getRankAward(false);
}

void PopupLayerActSorbelCupMain::refreshRankList() {
    const float bottom = m_bottomPanel->visible() ? kAboveBottomPanel : 0;
    m_list.sized({m_screen.width, m_list->position().y - bottom});
    m_shield.sized(m_list->contentSize()).at(0, bottom);

    std::vector<LoopListSorbelCupData> rows(m_ranking.size());
    for (int i = 0; i < int(rows.size()); ++i) {
        rows[i].index = i;
        rows[i].entry = m_ranking[i];
        rows[i].award = awardOf(i + 1);
    }
    m_list->setData(std::move(rows), m_rank);
}

std::optional<StrAwardBox> PopupLayerActSorbelCupMain::awardOf(int rank) const {
    if (rank < 1 || rank > int(m_awards.size())) return {};
    return m_awards[rank - 1];
}

void PopupLayerActSorbelCupMain::updateTimeUI() {
    const auto write = [this](const std::string& text) {
        m_time.label->setString(text);
        m_time.label.fit(180, 0.5f);
    };
    const CupStatus status = cup().getStatus();
    if (status == CupStatus_Running) {
        const int left = secondsLeft(DataSorbelCup.countdown_id) - DataSorbelCup.time_for_resulting;
        write(Common::Time::NormalizeTimeString(left, left < dk::one_day_second ? "H" : "D"));
    } else if (status == CupStatus_Resulting || status == CupStatus_PreviousResulting) {
        m_time.clock->setState(UiClock::Still);
        write(translated("top_Medal_Settlement"));
        m_helpHolder.shown(false);
    } else if (isOver(status)) {
        m_time.clock->setState(UiClock::Still);
        write(translated("key_finished"));
        stopTimer(kTimer);
        // A ranking that came since the last look at the clock has shown the result already.
        if (!m_awardHolder->visible()) getRankInfo();
    }
}

// ---- the gift

void PopupLayerActSorbelCupMain::makeGiftBox(const StrAwardBox& award) {
    const auto stand = [this](Ui<Skeleton> box, float y) {
        return m_giftBox =
                   box.named("giftBox").at(m_panel->toLocal(m_awardHolder->toWorld({giftX(), y}))).z(50);
    };
    const std::string skin = std::to_string(award.boxId);
    if (award.boxType == UiUtils::GiftBoxSkeleton) {
        perform(stand(m_panel.skeleton("spine_ui_rewardsbox", {}, skin), 280).scale(0.42f), "", "breath");
    } else if (award.boxType == UiUtils::GiftBoxPicture) {
        const std::string stem = "icon_box" + skin, shadow = "common_reward_giftbox_" + skin + "_ty.png";
        resourceLoad("", stem + "#0.webp");
        perform(stand(m_panel.skeleton(stem, stem + "#0.atlas", skin), 310).scale(0.45f), "", "Animations0");
        if (engine::Frames::find(shadow))
            m_giftImage = m_awardHolder.picture(shadow).anchor(0.5f, 1).at(giftX(), 215).z(1);
    }
}

void PopupLayerActSorbelCupMain::removeGiftBox() {
    if (m_giftBox) std::exchange(m_giftBox, nullptr)->leaveParent();
    if (m_giftImage) std::exchange(m_giftImage, nullptr)->leaveParent();
}

// A claim that went out always gets its message. One that didn't stays on offer, and the player may leave.
void PopupLayerActSorbelCupMain::onClickBtnClaim() {
    if (cup().getRankAward(false)) return beginWait(this, 0.5f);
    showError(this, ExceptionState_Network);
    m_closeHolder.shown(true);
}

void PopupLayerActSorbelCupMain::onClaimReply(bool good) {
    endWait(this);
    const bool offered = m_bottomPanel->visible();
    m_bottomPanel.shown(false);
    m_closeHolder.shown(true);
    if (!offered) return; // claimed without a tap
    if (!good) return showError(this, ExceptionState_Data);
    refreshRankList();
    const StrAwardBox award = *awardOf(m_rank);
    m_giftBox ? openGiftBox(award) : showAward(award.award);
}

void PopupLayerActSorbelCupMain::openGiftBox(const StrAwardBox& award) {
    constexpr float kFlight = 0.6f;
    beginWait(this, kNoSpinner);
    if (m_giftImage) std::exchange(m_giftImage, nullptr)->leaveParent();

    const bool skinned = award.boxType == UiUtils::GiftBoxSkeleton;
    const Vec2 from = m_giftBox->position();
    const Vec2 to = m_panel->toLocal(VisibleRect::center() - Vec2{0, skinned ? 450.0f : 300.0f});
    const auto open = [this, skinned] {
        skinned ? perform(m_giftBox, "open", "open_breath")
                : perform(m_giftBox, "Animations1", "Animations2");
        m_giftBox->setGlobalZ(100);
        playSound(kGiftSound);
    };
    const auto show = [this, goods = award.award] {
        endWait(this);
        showAward(goods);
    };
    play(m_giftBox, {together({bezierTo(kFlight, from + Vec2{0, 800}, to + Vec2{0, 1200}, to),
                               scaleTo(kFlight, skinned ? 0.68f : 1.0f)}),
                     open, 1.2, show});
}

void PopupLayerActSorbelCupMain::showAward(const std::string& award) {
    parent()->add(PopupLayerFullScreenAward::create(award, [this] { removeGiftBox(); }, this), z());
}

// ---- leaving

void PopupLayerActSorbelCupMain::onClickBtnHelp() {
    PopupLayerManager* popups = PopupLayerManager::getInstance();
    popups->pushWithHide(PopupLayerEnum_ActSorbelCupMain, this, getPanelPos());
    popups->show(PopupLayerEnum_ActSorbelCupPost, parent(), z());
}
