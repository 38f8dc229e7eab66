#include "events/savings/screens/PopupLayerActDailyTasks.h"

#include <algorithm>

#include "ads/AdsControler.h"
#include "ads/VideoGifts.h"
#include "base/clock.h"
#include "base/json.h"
#include "core/Constants.h"
#include "events/EventTime.h"
#include "map/scene/MapPopups.h"
#include "net/RequestKinds.h"
#include "platform/StatisticManager.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "ui/notices/PopupLayerException.h"

using namespace ui;

namespace {

using Tasks = UserDataActivityDailyTasks;
using TaskInfo = StrDataDailyTasks::TaskInfo;

constexpr Size kPanel{1040, 1700}, kList{kPanel.width - 80, kPanel.height - 520};
const Rect kCellMiddle{60, 60, 4, 7};
constexpr float kSlideSeconds = 0.4f, kFlightSeconds = 0.7f;
constexpr char kEnergyIcon[] = "dailytasks_energy_icon.png";

constexpr TextStyle kRowText{.font = Font_TTF_FZCY, .size = 48, .color = 0xAE3D23FF};
constexpr TextStyle kButton = kRowText.colored(0xF9FFD4FF);
constexpr TextStyle kClaimTitle = kButton.outlined(0x309300FF, 3).shadowed(0x137803FF, -10);
constexpr TextStyle kGoTitle = kButton.outlined(0xD76105FF, 3).shadowed(0xD06719FF, -10);
constexpr TextStyle kLoadingTitle =
    kButton.sized(40).colored(0xE8E8E8FF).outlined(0x515151FF, 3).shadowed(0x4C4C4CFF, -10);

constexpr Name kLevelTasks[] = {
    Tasks::TaskType_PassLevel,       Tasks::TaskType_SuccessPassLevel, Tasks::TaskType_SyntheticProp,
    Tasks::TaskType_SyntheticProp2,  Tasks::TaskType_PropBeforeLevel,  Tasks::TaskType_PropInLevel,
    Tasks::TaskType_SyntheticRocket, Tasks::TaskType_syntheticBoom,    Tasks::TaskType_SyntheticRainbow,
    Tasks::TaskType_EliminateRed,    Tasks::TaskType_EliminatePurple,  Tasks::TaskType_EliminateWhite,
    Tasks::TaskType_EliminateGreen,  Tasks::TaskType_EliminateBlue};

const std::vector<TaskInfo>& tasks = DataDailyTasks.tasks;

size_t indexOf(const std::string& taskId) {
    return std::ranges::find(tasks, taskId, &TaskInfo::task_id) - tasks.begin();
}

bool isVideoReady() {
    return AdsControler::getInstance()->checkEnableShowAd(AdsControler::DailyTask);
}

void countVideoTask() {
    Tasks::getInstance()->completeTask(Tasks::TaskType_WatchAd, 1);
    VideoGifts::logVideo(AwardVideoPTType::DailyTask);
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ComAwardVideoDaily);
}

Vec2 middleOnScreen(const Node* node) {
    return node->toWorld(UiUtils::sizeToVec2(node->contentSize()) / 2);
}

} // namespace

POPUP_MAKER(PopupLayerActDailyTasks)

bool PopupLayerActDailyTasks::init() {
    initUI();
    intoAnimate();
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_DailyTasksShow);
    AdsControler::getInstance()->joinLayer("MeiRiRenWu");
    Tasks::getInstance()->recordShowLayer();
    return true;
}

void PopupLayerActDailyTasks::layerClose() {
    closeThen([] { AdsControler::getInstance()->quitLayer(); });
}

void PopupLayerActDailyTasks::initUI() {
    makeFrame({.name = "PopupLayerActDailyTasks", .sheet = "popup_dailytasks_#0"});
    m_panel = self().piecePanel("single/ice_cream_bg.png", kPanel, {500, 450, 20, 1000}).named("bgpanel");
    m_panel.anchor(0.5f, 0).at(VisibleRect::bottom() +
                               Vec2{0, 210 + (VisibleRect::getVisibleSize().height - 1920) / 2});
    makeTitle("everyday_title", kButtonText.sized(80)).at(kPanel.width / 2, kPanel.height - 100);
    makeCloseButton().at(960, 1574).z(10);
    initTodayTask();
    initWeekTask(
        m_panel.piecePanel("dailytasks_bottom_bg.png", {1040, 280}, {100, 100, 100, 100}, UiUtils::LeftRight)
            .named("bgExtraBox")
            .at(520, -74)
            .z(100));
    refreshAd();
    refreshEnergys(true);
    update(0);
    every(0.2f, "refreshAd", [this](float) { refreshAd(); });
    everyFrame(true);
    listen(this, Msg_ActivityUpdate, [this] {
        for (const TaskInfo& task : tasks)
            refreshTask(task.task_id);
        refreshEnergys(true);
    });
    // Of the day it was opened on: by its end the record may hold the next one.
    const double end = engine::Clock::runTime() + secondsLeft(DataDailyTasks.day.countdown);
    const auto left = [end] { return static_cast<int>(end - engine::Clock::runTime()); };
    countdown(m_todayTime, {.left = left, .every = 0.5f, .atZero = [this] { layerClose(); }});
}

void PopupLayerActDailyTasks::initTodayTask() {
    const auto list = m_panel.piecePanel("common_res_bg_1.png", kList, {140, 140, 7, 7});
    list.anchor(0.5f, 0).at(kPanel.width / 2, 80);
    initTodayGauge(kList.width, kList.height + 220);
    for (size_t i = 0; i < tasks.size(); ++i) {
        const Size size{kList.width - 46, (kList.height - 50) / tasks.size()};
        createCell(i, list.slice("dailytasks_top_cell_1.png", kCellMiddle, size)
                          .at(kList.width / 2, kList.height - 25 - (i + 0.5f) * size.height));
    }
}

void PopupLayerActDailyTasks::createCell(size_t index, Ui<Node> cell) {
    const TaskInfo& task = tasks[index];
    const auto [w, h] = cell.named(task.task_id)->contentSize();
    const bool done = task.count >= task.target, open = !task.is_claim;
    Row& row = m_rows.emplace_back();
    row.light = cell.slice("dailytasks_top_cell_2.png", kCellMiddle, {w, h})
                    .named("ndCellLight")
                    .centred()
                    .shown(done);
    const bool known = engine::Frames::find(task.icon); // the server names it
    const auto icon = cell.picture(known ? task.icon : kEnergyIcon).anchor(0, 0).at(20, 20);
    icon.scale((h - 40) / std::max(icon->contentSize().height, 1.0f));
    cell.field(plain(translated(task.desc, std::to_string(task.target))), kRowText.sized(42),
               {w - h - 260, h - 30}, 0, Align::Start, Align::Start)
        .anchor(0, 1)
        .at(h + 10, h - 15);
    row.energy = cell.picture(kEnergyIcon).named("spEnergy").scale(0.8f).anchor(0, 0).at(h + 15, 24);
    cell.label(plain(task.activeness), kRowText.colored(0xE64417FF)).anchor(0, 0).at(h + 70, 18);
    row.flag = cell.picture("common_res_check_sign_1.png")
                   .named("spFlag")
                   .scale(0.5f)
                   .at(w - 140, h / 2)
                   .shown(!open);
    row.hint = cell.label(plain("%d/%d", task.count, task.target), kRowText).named("lbHint");
    row.hint.at(w - 140, h / 2 + 42).shown(open);

    const Vec2 place{w - 140, h / 2 - 24};
    const Call go = [this, id = task.task_id] { onClickBtnGo(id); };
    if (task.task_id == Tasks::TaskType_WatchAd && !done) {
        constexpr float kBesideFlag = 116;
        row.button = cell.button("common_btn_green_26.png", go).title("game_popup", kClaimTitle.sized(44));
        row.loadingButton = cell.button("common_btn_gray_26.png", {}).title("free_processing", kLoadingTitle);
        for (const auto& button : {row.button, row.loadingButton})
            titleOf(button).fit(kBesideFlag);
        row.loadingButton.named("btnLoadingAd").at(place).shown(open)->m_bEnable = false;
    } else if (!done) {
        row.button = cell.button("common_btn_yellow_21.png", go).title("button_go", kGoTitle);
    } else {
        row.button = cell.button("common_btn_green_21.png", [this, index] { onClickBtnClaim(index); });
        row.button.title("claim_currency", kClaimTitle);
    }
    row.button.named("btnRight").at(place).shown(open);
}

PopupLayerActDailyTasks::Row* PopupLayerActDailyTasks::rowOf(const std::string& taskId) {
    const size_t index = indexOf(taskId);
    return index < std::min(tasks.size(), m_rows.size()) ? &m_rows[index] : nullptr;
}

void PopupLayerActDailyTasks::refreshTask(const std::string& taskId) {
    const Row* row = rowOf(taskId);
    if (!row) return;
    const size_t index = indexOf(taskId);
    const TaskInfo& task = tasks[index];
    const bool claimed = task.is_claim || row->flag->visible(), done = task.count >= task.target;
    row->light.shown(claimed || done);
    row->flag.shown(claimed);
    row->hint.shown(!claimed)->setString(filled("%d/%d", task.count, task.target));
    row->button.shown(!claimed);
    if (row->loadingButton) row->loadingButton.shown(false);
    if (claimed || !done) return;
    row->button->changeNormalButtonFrame("common_btn_green_21.png");
    UiUtils::updateLabel(titleOf(row->button), "claim_currency", kClaimTitle);
    row->button->onClick([this, index] { onClickBtnClaim(index); });
}

void PopupLayerActDailyTasks::refreshAd() {
    for (size_t i = 0; i < std::min(tasks.size(), m_rows.size()); ++i) {
        if (!m_rows[i].loadingButton || tasks[i].is_claim) continue;
        const bool usable = tasks[i].count >= tasks[i].target || isVideoReady();
        m_rows[i].button.shown(usable);
        m_rows[i].loadingButton.shown(!usable);
    }
}

void PopupLayerActDailyTasks::onClickBtnGo(const std::string& taskId) {
    if (std::ranges::count(kLevelTasks, taskId) > 0) {
        closeThen([] { openNewestLevelOnMap(); });
    } else if (taskId == Tasks::TaskType_WatchAd && isVideoReady()) {
        showVideo(this, {.adType = AdsControler::DailyTask, .grant = countVideoTask, .rewarded = [this] {
                             videoRewarded();
                         }});
        GameAnalyticsManager::getInstance()->gaCommonEvent(GA_StartAwardVideoDaily);
    }
}

void PopupLayerActDailyTasks::videoRewarded() {
    refreshTask(Tasks::TaskType_WatchAd);
    const size_t index = indexOf(Tasks::TaskType_WatchAd);
    if (index < tasks.size() && tasks[index].isClaimable()) onClickBtnClaim(index);
}

void PopupLayerActDailyTasks::onClickBtnClaim(size_t index) {
    Tasks::getInstance()->claimTaskActiveness(index);
    claim(this, {.request = RequestNet_DailyTask_ClaimActiveness,
                 .reply = Msg_DailyTasksClaimActiveness,
                 .granted =
                     [this](void* reply) {
                         const std::string taskId =
                             engine::json::getText(*static_cast<const rapidjson::Value*>(reply), "task_id");
                         animationClaimEnergys(taskId, kFlightSeconds);
                         refreshTask(taskId);
                         play(this, {kFlightSeconds, [this] { refreshEnergys(false); }});
                     },
                 .failed = [this](ExceptionState state) { showExceptionLayer(this, state); }});
}

void PopupLayerActDailyTasks::animationClaimEnergys(const std::string& taskId, float duration) {
    const Row* row = rowOf(taskId);
    if (!row) return;
    const Vec2 from = toLocal(middleOnScreen(row->energy)), to = toLocal(middleOnScreen(m_today.icon));
    const auto bend = [&](float share) { return from + Vec2{200, share * (to.y - from.y)}; };
    const float flight = duration - 0.2f;
    play(self().picture(kEnergyIcon).at(from).scale(0.8f).z(100),
         {together(
              {bezierTo(flight, bend(0.3f), bend(0.7f), to), rotateTo(flight, 1080), scaleTo(flight, 1.2f)}),
          0.1, removeSelf()});
    for (const Gauge* gauge : {&m_today, &m_week})
        for (Node* node : std::initializer_list<Node*>{gauge->icon, gauge->counter})
            play(node, {flight, scaleTo(0.1f, 1.5f), scaleTo(0.1f, 1)});
}

// It comes from the left and goes to the right.
void PopupLayerActDailyTasks::intoAnimate(Call then) {
    if (closing()) return;
    const Vec2 place = getPanelPos();
    setPanelPos({VisibleRect::left().x - kPanel.width / 2, place.y});
    intoWith(ease(BackOut, moveTo(kSlideSeconds, place)), std::move(then));
}

void PopupLayerActDailyTasks::outAnimate(Call then) {
    const Vec2 away{VisibleRect::right().x + kPanel.width, getPanelPos().y};
    outWith(ease(BackIn, moveTo(kSlideSeconds, away)), std::move(then));
}
