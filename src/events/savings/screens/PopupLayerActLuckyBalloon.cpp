#include <array>
#include <cmath>
#include <numbers>

#include "base/random.h"
#include "engine/widgets/scroll_view.h"
#include "events/savings/UserDataActivityLuckyBalloon.h"
#include "events/savings/screens/ShortBar.h"
#include "gamedata/SceneFlags.h"
#include "map/scene/CSceneStage.h"
#include "ui/popup/PopupLayerBase.h"

using namespace ui;

namespace {

constexpr int kGrades = 5, kDotsInGap = 3;
constexpr Vec2 kPlaces[kGrades] = {{260, 320}, {680, 490}, {270, 990}, {685, 1230}, {280, 1740}};
// Where the dots leave a balloon and where they reach the next, from the middle of each.
constexpr std::pair<Vec2, Vec2> kGaps[kGrades - 1] = {{{125, 50}, {-140, -50}},
                                                      {{-120, 130}, {130, -160}},
                                                      {{140, 60}, {-160, -70}},
                                                      {{-140, 160}, {150, -190}}};
constexpr Size kView{918, 910};
constexpr float kSkyHeight = 2145, kScrollRange = kSkyHeight - kView.height;
constexpr float kBarWidth = 200, kNarrowestFill = 30, kFillSpeed = 300;

// One direction of a balloon's drifting.
struct Sway {
    float period, amplitude, time;

    float angleAfter(float dt) { return std::numbers::pi_v<float> * (time += dt) / period; }
};

Sway drawSway(int shortestPeriod, int leastAmplitude, int amplitudeRange) {
    const auto below = [](int count) { return float(engine::Random::below(count)); };
    return {(shortestPeriod + below(500)) / 250, leastAmplitude + below(amplitudeRange), below(1000) / 100};
}

// The scroll position that has the balloon of a grade in the middle.
float percentOf(int grade) {
    const float y = kPlaces[std::clamp(grade - 1, 0, kGrades - 1)].y - kView.height / 2;
    return (1 - std::clamp(y, 0.0f, kScrollRange) / kScrollRange) * 100;
}

void appearAfter(Ui<Node> node, float seconds) {
    play(node.shown(false).scale(0), {seconds, show(), together({scaleTo(0.2f, 1), fadeIn(0.2f)})});
}

} // namespace

// The grades of the lucky balloon as five balloons that climb the sky. It plays the change since the player
// last looked, and opening it joins the event.
class PopupLayerActLuckyBalloon : public PopupLayerBase {
public:
    bool init() override;
    void update(float dt) override;

private:
    struct Balloon {
        Ui<Node> node;
        Sway across, up;
    };

    void initUI();
    void initUIBalloon(const Parent& window);
    void initDots();
    void initSelection();
    void initProgress();
    void scrollToGrade();
    void showProgress(int progress);
    void growProgress(float dt);
    float widthFor(int progress) const {
        return m_need > 0 ? std::min(progress * kBarWidth / m_need, kBarWidth) : 0;
    }
    void onClickBtnContinue();

    int m_oldGrade = 0, m_newGrade = 0, m_oldProgress = 0, m_newProgress = 0, m_need = 0;
    Ui<ScrollView> m_view;
    Ui<Sprite> m_sky;
    std::vector<Balloon> m_balloons; // from the bottom
    std::array<std::array<Node*, kDotsInGap>, kGrades - 1> m_dots{};
    Ui<NineSlice> m_fill;
    Ui<Label> m_progressLabel;
    float m_shownWidth = 0;
    bool m_growing = false;
};
POPUP_MAKER(PopupLayerActLuckyBalloon)

bool PopupLayerActLuckyBalloon::init() {
    StrDataActivityLuckyBalloon& event = DataActivityLuckyBalloon;
    if (event.grade < std::ssize(event.win_to_upgrade)) { // else there is no event, and no time left to stay
        UserDataActivityLuckyBalloon::getInstance()->recordJoin();
        m_need = event.win_to_upgrade[event.grade];
    }
    m_newGrade = event.grade;
    m_newProgress = event.progress;
    m_oldGrade = std::exchange(event.base_grade, m_newGrade);
    m_oldProgress = std::exchange(event.base_progress, m_newProgress);
    initUI();
    intoAnimate();
    return true;
}

void PopupLayerActLuckyBalloon::initUI() {
    const auto panel = makeFrame({.name = "PopupLayerActLuckyBalloon",
                                  .sheet = "popup_luckyballoon_#0",
                                  .panel = "single/ice_cream_bg.png",
                                  .panelName = "bgpanel",
                                  .title = "lucky_balloon",
                                  .titleAt{530, 1650},
                                  .closeName = "closeBtn",
                                  .closeAt{975, 1625}});
    initUIBalloon(panel.picture("luckyballoon_window.png").anchor(0, 0).at(festivalStyel == 1 ? 15 : 4, 462));
    panel.field(m_newGrade < kGrades ? "lucky_level" : "lucky_top", kBody, {850, 150}).at(530, 380);
    const auto button = panel.button("common_btn_green_1.png", [this] { onClickBtnContinue(); });
    button.title(DataActivityLuckyBalloon.opened_from_map ? "enter_game" : "collect.button.ok", kButtonText);
    titleOf(button.named("btnContinue").at(530, 200)).fit(0.8f * button->contentSize().width);

    const auto plate = panel.slice("common_res_bg_2.png", {60, 50, 24, 8}, {500, 112}).at(530, 1460);
    countdown(plate.label(plain(""), kTimeText.sized(90)).named("timeLabel").atShare(0.5f, 0.56f),
              {.left = timeLeftOf(DataActivityLuckyBalloon.countdown), .atZero = [this] { layerClose(); }});
}

void PopupLayerActLuckyBalloon::initUIBalloon(const Parent& window) {
    m_view = window.add(make<ScrollView>(kView)).named("sky").anchor(0, 0).at(65, 10);
    m_view->setInnerSize({kView.width, kSkyHeight});
    m_sky = m_view.picture("luckyballoon_sky.png").anchor(0, 0);
    for (int n = 0; n < kGrades; ++n) {
        const auto balloon = m_view.picture(filled("luckyballoon_balloon_%d.png", n + 1));
        m_balloons.push_back({balloon.named(filled("balloon_%d", n + 1)).z(1),
                              drawSway(1000 + 200 * n, 30 - 5 * n, 5),
                              drawSway(2000 + 500 * n, 50 + 5 * n, 10)});
    }
    initDots();
    initSelection();
    initProgress();
    scrollToGrade();
    update(0);
    everyFrame(true);
}

void PopupLayerActLuckyBalloon::initDots() {
    for (int gap = 0; gap < kGrades - 1; ++gap) {
        for (int j = 0; j < kDotsInGap; ++j) {
            const auto dot = m_view.picture("luckyballoon_point.png").shown(gap < m_oldGrade - 1);
            if (m_newGrade > m_oldGrade && gap == m_oldGrade - 1) appearAfter(dot, 1 + 0.2f * (j + 1));
            m_dots[gap][j] = dot;
        }
    }
}

void PopupLayerActLuckyBalloon::initSelection() {
    if (m_newGrade < 1 || m_newGrade > kGrades) return;
    const auto selection =
        m_balloons[m_newGrade - 1].node.skeleton("spine_luckyballoon_select", {}, "default");
    perform(selection.named("selection").centred().z(-1), "", "breath");
    if (m_newGrade > m_oldGrade) appearAfter(selection, m_oldGrade == 0 ? 1.2f : 2);
}

// The bar hangs under the balloon that comes next.
void PopupLayerActLuckyBalloon::initProgress() {
    if (m_newGrade >= kGrades) return;
    const auto bar =
        m_balloons[m_newGrade].node.slice("luckyballoon_progress_bg.png", {24, 18, 3, 4}, {210, 40});
    bar.anchor(0.5f, 1).atShare(0.5f, 0);
    m_fill =
        bar.slice("luckyballoon_progress.png", {15, 12, 12, 5}, {kBarWidth, 29}).anchor(0, 0.5f).at(5, 25);
    m_progressLabel = bar.label(plain(""), TextStyle{.size = 36}.outlined(0x2B3A86FF, 3))
                          .named("progress")
                          .atShare(0.5f, 0.55f);

    const bool grows = m_newGrade <= m_oldGrade && m_oldProgress != m_newProgress;
    showProgress(grows ? m_oldProgress : m_newProgress);
    if (grows) play(this, {1, [this] { m_growing = true; }});
}

void PopupLayerActLuckyBalloon::showProgress(int progress) {
    m_shownWidth = widthFor(progress);
    setFillWidth(m_fill, m_shownWidth, kNarrowestFill);
    m_progressLabel->setString(filled("%d/%d", progress, m_need));
}

void PopupLayerActLuckyBalloon::growProgress(float dt) {
    m_shownWidth += kFillSpeed * dt;
    m_growing = m_shownWidth < widthFor(m_newProgress);
    m_growing ? setFillWidth(m_fill, m_shownWidth, kNarrowestFill) : showProgress(m_newProgress);
}

void PopupLayerActLuckyBalloon::scrollToGrade() {
    if (m_oldGrade == m_newGrade)
        return m_view->jumpToPercent((percentOf(m_oldGrade) + percentOf(m_oldGrade + 1)) / 2);
    m_view->jumpToPercent(percentOf(m_oldGrade));
    m_view->setTouchEnabled(false);
    play(this, {1, [this] { m_view->scrollToPercent(percentOf(m_newGrade), 0.5f); }, 0.5,
                [this] { m_view->setTouchEnabled(true); }});
}

void PopupLayerActLuckyBalloon::update(float dt) {
    for (int n = 0; n < kGrades; ++n) {
        auto& [node, across, up] = m_balloons[n];
        node.at(kPlaces[n] + Vec2{across.amplitude * std::cos(across.angleAfter(dt)),
                                  up.amplitude * std::sin(up.angleAfter(dt))});
    }
    for (int gap = 0; gap < kGrades - 1; ++gap) {
        const Vec2 from = m_balloons[gap].node->position() + kGaps[gap].first;
        const Vec2 to = m_balloons[gap + 1].node->position() + kGaps[gap].second;
        for (int j = 0; j < kDotsInGap; ++j)
            m_dots[gap][j]->setPosition(from + (to - from) * (j / 2.0f));
    }
    if (m_growing) growProgress(dt);

    // The sky moves more slowly than the balloons, and never bares an edge.
    const float scrolled = -m_view->offset().y;
    const float lagging = (0.6f * scrolled / kScrollRange - 0.3f) * kView.height;
    m_sky.at(0, std::clamp(lagging, scrolled - kScrollRange, scrolled));
}

void PopupLayerActLuckyBalloon::onClickBtnContinue() {
    closeThen([] {
        if (CSceneStage* map = CSceneStage::getInstance(); map && DataActivityLuckyBalloon.opened_from_map)
            map->openStageInfoWithMaxLevel();
    });
}
