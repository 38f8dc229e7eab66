/*
 * Shows a logo or a random tip while data loads, and decides when the loading screen may be left.
 * init draws the screen and requests the sound load if it isn't done yet. update then starts the
 * synchronous load once, lets a percentage climb towards the goal set through setCompleteProgress
 * and raises m_timerToComplete when that percentage is at 100 and both loads are done.
 * G_DataLoadComplete outlives the layer, so a later one waits for its own percentage alone.
 */
#include "app/UILoadingLayer.h"

#include <algorithm>
#include <utility>

#include "app/StartUp.h"
#include "base/random.h"
#include "gamedata/AppRecords.h"
#include "gamedata/SorbelMatchDirector.h"
#include "ui/Kit.h"
#include "ui/nodes/Backdrop.h"
#include "ui/nodes/ScreenScale.h"

using namespace ui;

namespace {

// Sets the shortest stay of the screen: even with a goal of 100 from the start, the climb takes
// 100 / 70, about 1.43 seconds.
constexpr float kPercentPerSecond = 70;
constexpr int kTips = 11;

} // namespace

UILoadingLayer* UILoadingLayer::create(const std::string& previousScene, const std::string& nextScene) {
    return make<UILoadingLayer>(previousScene, nextScene);
}

bool UILoadingLayer::init(const std::string& previousScene, const std::string& nextScene) {
    setName("UILoadingLayer");
    SorbelMatchDirector::getInstance();
    initUI(previousScene == "GameScene" || nextScene == "GameScene");
    everyFrame(true);
    if (!DataCommon.asyncLoadDone) StartUp::loadDataMultiThreadAsync();
    return true;
}

void UILoadingLayer::initUI(bool withTip) {
    const Ui<Node> self = this;
    self.picture("single/loading_tmp.jpg")->leaveParent(); // only to load it
    const auto back = self.picture("single/gameloading_bg.jpg").at(VisibleRect::center());
    back.scale(backdropScale(back, 2 * G_LongScreeScale));
    const auto text = self.label("free_LOADING", {.size = 72, .color = 0xFFBE33FF, .shadow{0x924A079A, -20}})
                          .at(VisibleRect::bottom() + Vec2{0, 250});
    text.picture("single/gameloading_plate.png").centred().z(-1);
    if (withTip)
        showTip();
    else
        showLogo(text);
}

// The first logo in Simplified Chinese carries the publication notice.
void UILoadingLayer::showLogo(Node* loadingText) {
    // The first call uses this up in whatever language it runs, so a later switch to Chinese no
    // longer brings the notice.
    static bool first = true;
    const bool chinese = Texts::CurLanguage == Texts::ZH_CN;
    const Ui<Node> self = this;
    const auto logo =
        self.picture(chinese ? "single/gameloading_icon_logo_cn.png" : "single/gameloading_icon_logo_en.png");
    logo.at(VisibleRect::center() + Vec2{0, 0.2f * logo->contentSize().height});
    if (!std::exchange(first, false) || !chinese) return;

    // The text stood 250 above the bottom edge, inside the strip of height 380 that is added next,
    // so it moves below the logo.
    loadingText->setPosition(logo->position() - Vec2{0, 540});
    self.add(make<engine::ColorLayer>(Color4B(60, 30, 90, 200),
                                      Size{VisibleRect::getVisibleSize().width, 380}))
        .at(VisibleRect::leftBottom());
    self.field("ISBN_1", {.size = 32, .shadow{0xE45B00FF, -10}}, {960, 120}, 24)
        .at(VisibleRect::bottom() + Vec2{0, 276});
    self.field("ISBN_2", {.size = 24, .color = 0xFFEEC9FF}, {960, 80}, 16)
        .at(VisibleRect::bottom() + Vec2{0, 150});
}

void UILoadingLayer::showTip() {
    // One name serves as picture file and as text key, which keeps the two matched.
    const std::string tip = filled("gameloading_loading_pic%d", engine::Random::between(1, kTips));
    const bool white = Texts::CurLanguage == Texts::EN || Texts::CurLanguage == Texts::ZH_CN;
    const TextStyle style = white ? TextStyle{}.outlined(0x5C1E00FF, 3) : kBody.outlined(0, 3);
    const auto picture =
        Ui<Node>{this}.picture("single/" + tip + ".png").at(VisibleRect::center() + Vec2{0, 100});
    picture.field(tip, style, {700, 150}, 25).at(picture->contentSize().width / 2, 180);
}

void UILoadingLayer::update(float dt) {
    // The minimum prevents overshooting: at 68 with a goal of 70, a frame of 0.1 seconds would add
    // 7 but ends at 70. A goal that is lowered later doesn't pull the percentage back.
    if (m_percent < m_completeProgress)
        m_percent = std::min(m_percent + kPercentPerSecond * dt, m_completeProgress);
    if (!std::exchange(DataCommon.syncLoadStarted, true)) StartUp::loadDataSync();
    if (DataCommon.syncLoadDone && DataCommon.asyncLoadDone) G_DataLoadComplete = true;
    // The condition stays true in later frames; m_completing makes sure that play is called once.
    if (G_DataLoadComplete && m_percent >= 100 && !std::exchange(m_completing, true))
        play(this, {[this] { setTimerToComplete(true); }});
}
