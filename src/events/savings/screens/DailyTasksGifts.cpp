// The daily tasks' two bars of activeness, with their counters and gifts.

#include <cmath>

#include "base/json.h"
#include "core/Constants.h"
#include "core/time/Days.h"
#include "engine/clip.h"
#include "events/savings/screens/PopupLayerActDailyTasks.h"
#include "events/savings/screens/ShortBar.h"
#include "net/RequestKinds.h"
#include "popups/awards/PopupLayerAwardClaim.h"
#include "ui/notices/PopupLayerAwardPreview.h"
#include "ui/notices/PopupLayerException.h"

using namespace ui;

namespace {

// References to the shared record, so the popup sees each change to it at once. onClickGift also
// tells the day from the week by the address of the first.
const StrDataDailyTasks::Period &day = DataDailyTasks.day, &week = DataDailyTasks.week;

constexpr TextStyle kCaption{.font = Font_TTF_FZCY, .size = 42, .color = 0x962000FF};
constexpr TextStyle kNumber = kCaption.colored(0xFFEEB2FF).edged(0x962000FF, 1, -10);
constexpr Name kDayGiftEffects[] = {"lv", "zi", "hong"};
constexpr float kNarrowestFill = 58;

// The week's bar has two halves for each gift; those at its ends are shorter.
constexpr float kOuterHalf = 77, kInnerHalf = 86, kWeekBarHeight = 240, kWeekBarY = 160;

// Of the bar up to the end of so many gifts, were they the last.
float weekLength(size_t gifts) {
    // One gift makes 154, two make 326 and three 498: each further gift adds two inner halves.
    return gifts == 0 ? 0 : 2 * kOuterHalf + 2 * kInnerHalf * (gifts - 1);
}

// Each gift has its own stretch of the bar, filled evenly between the need of the gift before and
// its own, however far apart those are. With gifts at 50 and 100, an activeness of 75 is halfway
// through the second stretch: between 154 and 326, so 240. Past the last need the bar is full.
float weekFillFor(float activeness) {
    float before = 0;
    for (size_t i = 0; i < week.awards.size(); ++i) {
        const float needed = week.awards[i].require_activeness;
        // The second condition keeps the division below off zero, as for a first gift that needs
        // nothing.
        if (activeness < needed && before < needed)
            return std::lerp(weekLength(i), weekLength(i + 1), (activeness - before) / (needed - before));
        before = needed;
    }
    return weekLength(week.awards.size());
}

// Can exceed 1, so update limits it before it becomes a width. Without gifts there is no maximum,
// and the share is 0.
float shareOfDay(float activeness) {
    return day.max_activeness > 0 ? activeness / day.max_activeness : 0;
}

// Answers the label for the time.
Ui<Label> addRefreshTime(const Parent& parent, Vec2 place, uint32_t color) {
    // The two labels meet at the place: the caption ends there and the time starts just after it,
    // so the length of a translated caption doesn't move the time.
    const auto line = parent.group().at(place);
    line.label("everyday_refresh_time", kCaption).anchor(1, 0.5f);
    return line.label(plain("00:00:00"), kCaption.colored(color).outlined(0xFFFFFFFF, 4))
        .anchor(0, 0.5f)
        .at(5, 0);
}

// Half of a gift's stretch of the week's bar, from x on. The pictures are those of the bar's left end and of
// a right half.
void addWeekHalf(const Parent& bar, const Parent& fill, float x, bool atEnd, bool isLeft) {
    const auto add = [=](const Parent& parent, Name format, float from, float width) {
        const auto piece = parent.picture(filled(format, atEnd ? 1 : 2)).anchor(0, 0.5f).at(from, kWeekBarY);
        // Unflipped are the left half at the bar's start and the inner right halves, as they were
        // drawn. The inner left halves and the right half at the end are their mirror images.
        piece.sized({width, piece->contentSize().height})->setFlippedX(atEnd != isLeft);
    };
    // At the ends the background is 77 wide and the fill only 68: a rim of 9 stays free on the
    // outer side. Inner halves have no rim, so the fill runs on without a gap.
    const float width = atEnd ? kOuterHalf : kInnerHalf, rim = kInnerHalf - width;
    add(bar, "dailytasks_bottom_progressing_bg_%d.png", x, width);
    add(fill, "dailytasks_bottom_progressing_%d.png", isLeft ? x + rim : x, width - rim);
}

} // namespace

void PopupLayerActDailyTasks::initCounter(Gauge& gauge, const Period& period, const Parent& parent,
                                          Vec2 place, float iconX) {
    const auto plate =
        parent.piecePanel("dailytasks_top_energy_bg.png", {240, 102}, {49, 50, 2, 2}).at(place);
    gauge.icon = plate.picture("dailytasks_energy_icon.png").at(iconX, 50);
    gauge.counter = plate.label(plain(period.activeness), kNumber.sized(55)).at(156, 50);
    // Starts at the present activeness, so that opening the popup doesn't count up from 0.
    gauge.shown = period.activeness;
}

void PopupLayerActDailyTasks::initTodayGauge(float listWidth, float y) {
    m_panel.label("everyday_day_active", kCaption).at(210, y).z(1);
    initCounter(m_today, day, m_panel, {210, y - 80}, 60);
    m_today.counter.named("todayCounter");
    m_todayTime = addRefreshTime(m_panel, {listWidth / 2 + 230, y}, 0x4684E3FF);

    const auto bar =
        m_panel.piecePanel("dailytasks_top_progressing_bg.png", {listWidth - 420, 78}, {45, 36, 4, 6});
    bar.at(listWidth / 2 + 180, y - 82);
    // Leaves 16 free on either side of the fill, which starts at 16 below.
    m_todayFullWidth = bar->contentSize().width - 32;
    m_today.fill = bar.slice("dailytasks_top_progressing.png", {25, 15, 8, 10}, {m_todayFullWidth, 40});
    m_today.fill.anchor(0, 0.5f).at(16, 39);
    for (size_t i = 0; i < day.awards.size(); ++i)
        initTodayGift(i, bar);
}

void PopupLayerActDailyTasks::initTodayGift(size_t index, Ui<Node> bar) {
    const StrDataDailyTasks::AwardInfo& info = day.awards[index];
    // The gift's place is its share of the bar, moved back a little, and further for the last one,
    // known by an award_id equal to the number of gifts. In a bar 600 wide, a gift at half the
    // maximum gets 280 and the last one 560.
    const float x = shareOfDay(info.require_activeness) * bar->contentSize().width -
                    (info.award_id == std::ssize(day.awards) ? 40 : 20);
    const size_t look = std::min(index, std::size(kDayGiftEffects) - 1); // further gifts look like the third
    // The click looks the button up by its index, since the gift is appended only after the button
    // is made. This needs the gifts to be created in the order of the awards.
    const auto button = bar.button("dailytasks_top_gift_0.png",
                                   [this, index] { onClickGift(day, index, m_today.gifts[index].button); });
    button.named(filled("todayGift_%d", index)).still().at(x - 4, 40).z(1);
    const auto picture = [&](int state) {
        return button.picture(filled("dailytasks_top_gift%d_%d.png", look + 1, state))
            .atShare(0.5f, 0.56f)
            .z(-1);
    };
    // In the order of the members: the button, the picture while locked, the one after claiming,
    // and the effect while it can be claimed.
    m_today.gifts.push_back({button, picture(1).named("spNormal"), picture(2).named("spClaimed"),
                             button.skeleton("spine_ui_meirirenwu_jindutiaolihe").named("spiEffect")});
    perform(m_today.gifts.back().effect.atShare(0.5f, 0.4f).z(-1), "", kDayGiftEffects[look]);
    bar.label(plain(info.require_activeness), kNumber).at(x + 4, 0).z(2);
}

void PopupLayerActDailyTasks::initWeekTask(Ui<Node> box) {
    const auto [w, h] = box->contentSize();
    const auto banner = box.picture("dt_week_title_bg.png").anchor(0, 1).at(-12, h).z(10);
    banner.label("everyday_weeks_active", {.font = Font_TTF_FZCY, .size = 48}).at(170, 74).fit(250);
    initCounter(m_week, week, box, {188, 120}, 58);
    m_week.counter.named("weekCounter");
    countdown(addRefreshTime(box, {w / 2 + 210, h - 46}, 0xFF0044FF),
              {.left = timeLeftOf(week.countdown), .every = 0.5f, .daysFrom = dk::one_day_second});

    const size_t count = week.awards.size();
    const auto bar =
        box.group({weekLength(count), kWeekBarHeight}).anchor(0.5f, 0.5f).at(w / 2 + 150, h / 2 - 50);
    // The coloured pieces lie in a clipping rectangle at the same coordinates as their background.
    // Filling the bar only changes the width of this rectangle; the pieces stay where they are.
    m_week.fill = bar.add(make<engine::ClipRectangle>(bar->contentSize()), 1).anchor(0, 0);
    for (size_t i = 0; i < count; ++i) {
        // The gifts stand at 77, 249 and 421. The right half of the first ends at 163, just where
        // the left half of the second begins.
        const float x = kOuterHalf + 2 * kInnerHalf * i;
        addWeekHalf(bar, m_week.fill, x - (i == 0 ? kOuterHalf : kInnerHalf), i == 0, true);
        addWeekHalf(bar, m_week.fill, x, i + 1 == count, false);
        m_week.fill.picture("dailytasks_bottom_progressing_0.png").at(x, kWeekBarY);
        initWeekGift(i, bar, x);
    }
}

void PopupLayerActDailyTasks::initWeekGift(size_t index, Ui<Node> bar, float x) {
    const auto button = bar.button("dailytasks_bottom_gift1_1.png",
                                   [this, index] { onClickGift(week, index, m_week.gifts[index].button); });
    // The button's own picture is transparent; the locked picture and the effect attached to it
    // stand for the gift.
    button.named(filled("weekGift_%d", index)).still().opacity(0).at(x, kWeekBarY).z(2);
    const auto locked = button.picture(filled("dailytasks_bottom_gift%d_1.png", index + 1));
    const auto effect =
        button.skeleton("spine_weekend_lihe_#", "spine_weekend_lihe_#0.atlas", filled("gift%d", index + 1));
    m_week.gifts.push_back({.button = button,
                            .locked = locked.named("spNormal").centred().z(-1),
                            .effect = effect.named("spiEffect").atShare(0.5f, 0.48f).z(-1)});
    bar.label(plain(week.awards[index].require_activeness), kNumber).at(x, 96).z(2);
}

void PopupLayerActDailyTasks::refreshEnergys(bool counting) {
    m_today.target = day.activeness;
    m_week.target = week.activeness;
    const float gain = m_today.target - m_today.shown;
    // With counting set, update runs at least once even without a gain, which lays out the bars
    // and the gifts.
    m_counting = counting || gain > 0;
    // Only the gain of the day sets the pace, for both gauges. Without a gain the step is 0, and
    // the first update goes straight to the targets.
    m_step = gain > 0 ? 30 / gain : 0;
}

void PopupLayerActDailyTasks::update(float) {
    if (!m_counting) return;
    // The day decides when counting ends. In that last update both gauges take their exact
    // targets, so neither a step too far nor a different gain of the week leaves a wrong number.
    m_counting = m_today.shown + m_step < m_today.target;
    for (Gauge* gauge : {&m_today, &m_week}) {
        gauge->shown = m_counting ? gauge->shown + m_step : gauge->target;
        gauge->counter->setString(std::to_string(int64_t(gauge->shown)));
    }
    setFillWidth(m_today.fill, m_todayFullWidth * std::min(shareOfDay(m_today.shown), 1.0f), kNarrowestFill);
    m_week.fill.sized({std::max(weekFillFor(m_week.shown), 0.0f), kWeekBarHeight});
    refreshTodayGifts();
    refreshWeekGifts();
}

void PopupLayerActDailyTasks::refreshTodayGifts() {
    // The buttons are made once, while the record can be emptied or filled anew with the popup
    // open; so both lengths limit the loop.
    for (size_t i = 0; i < std::min(m_today.gifts.size(), day.awards.size()); ++i) {
        const Gift& gift = m_today.gifts[i];
        // Goes by the activeness in the record, not by the number shown, so a gift can light up
        // while its bar is still counting.
        const bool claimed = day.awards[i].is_claim,
                   reached = day.activeness >= day.awards[i].require_activeness;
        // A locked gift stays enabled, because a click on it shows what it holds.
        gift.button->m_bEnable = !claimed;
        gift.claimed.shown(claimed);
        gift.locked.shown(!claimed && !reached);
        gift.effect.shown(!claimed && reached);
    }
}

void PopupLayerActDailyTasks::refreshWeekGifts() {
    for (size_t i = 0; i < std::min(m_week.gifts.size(), week.awards.size()); ++i) {
        const Gift& gift = m_week.gifts[i];
        const bool claimed = week.awards[i].is_claim;
        const bool locked = !claimed && week.activeness < week.awards[i].require_activeness;
        gift.button->m_bEnable = !claimed;
        gift.locked.shown(locked);
        // Unlike the day's gifts, these have no picture for the claimed state: the effect stays
        // and plays another animation.
        gift.effect.shown(!locked);
        if (!locked) perform(gift.effect, "", claimed ? "open_breath" : "dailingqu2");
    }
}

void PopupLayerActDailyTasks::onClickGift(const Period& period, size_t index, Node* button) {
    // The record may hold fewer gifts by now than when the button was made.
    if (index >= period.awards.size()) return;
    // Compares addresses, so callers must pass the record's own period; a copy of the day would be
    // taken for the week.
    const bool ofDay = &period == &day;
    // Not reached yet: only a preview of the award opens beside the button, and no request is
    // made.
    if (period.activeness < period.awards[index].require_activeness) {
        const Vec2 place = button->parent()->toWorld(button->position()) + Vec2{ofDay ? 5.0f : 0, 0};
        return PopupLayerAwardPreview::show(
            {.position = place, .anchorSize{0, ofDay ? 60.0f : 80}, .award = period.awards[index].awards});
    }
    UserDataActivityDailyTasks& tasks = *UserDataActivityDailyTasks::getInstance();
    ofDay ? tasks.claimTodayGift(index) : tasks.claimWeekGift(index);
    claim(this, {.request = ofDay ? RequestNet_DailyTask_ClaimTodayGift : RequestNet_DailyTask_ClaimWeekGift,
                 .reply = ofDay ? Msg_DailyTasksClaimTodayGift : Msg_DailyTasksClaimWeekGift,
                 .granted =
                     [this, ofDay](void* reply) {
                         // The claim is in the record by now, so the gifts are redrawn from it
                         // before the award is shown.
                         ofDay ? refreshTodayGifts() : refreshWeekGifts();
                         const std::string award =
                             engine::json::getText(*static_cast<const rapidjson::Value*>(reply), "award");
                         // A reply without the text of an award opens no popup.
                         if (!award.empty()) add(PopupLayerAwardClaim::create(award), 100);
                     },
                 .failed = [this](ExceptionState state) { showExceptionLayer(this, state); }});
}
