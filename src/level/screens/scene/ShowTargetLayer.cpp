/*
 * Shows the level's missions, or the one-star score where there are none, and then hands over to
 * the HUD. init hides the HUD's own targets, builds the banner and starts a chain of animations
 * that leads to targetFlyAnimate and ends with the HUD showing its targets. The HUD's instance
 * must therefore exist before this layer is made.
 */
#include "level/screens/scene/ShowTargetLayer.h"

#include "events/Moments.h"
#include "gamedata/SorbelMatchCommon.h"
#include "level/GameDirector.h"
#include "level/screens/scene/UIGameLayer.h"

using namespace ui;

namespace {

constexpr TextStyle kCount{.font = Font_TTF_FZCY, .size = 80, .color = 0xFDF0E3FF, .outline{0x571201FF, 5}};

} // namespace

bool ShowTargetLayer::init() {
    setName(kName);
    SorbelMatchCommon::addTouchSwallow(this);
    UIGameLayer::getInstance()->hideTargetUI();
    initUI();
    appearWithAnimate();
    return true;
}

void ShowTargetLayer::initUI() {
    m_banner = Ui<Node>{this}.picture("single/target_bg.png");
    m_banner.picture("new_scene_target_field.png").centred();
    m_banner.label("new_banner_target", kTitle).atShare(0.5f, 0.78f);

    GameDirector* driver = GameDirector::getInstance();
    const auto& missions = driver->getMissionTarget();
    const Size size = m_banner->contentSize();
    if (missions.empty()) {
        m_scoreLabel = m_banner.label(plain(driver->getOneStarScore()), kCount.sized(72));
        m_scoreLabel.at(0.5f * size.width, 0.322f * size.height);
        return;
    }
    const float step = 1.6f * Sprite::fromFrame("target_icon_blue.png")->contentSize().width;
    for (const auto& [type, count] : missions) {
        const Vec2 place{rowX(m_icons.size(), missions.size(), step, size.width / 2), 0.4f * size.height};
        const auto icon =
            m_banner.picture(SorbelMatchCommon::getMissionIconFileName(type, 0)).tagged(type).at(place);
        m_icons.push_back(icon);
        // Shows what is still to be collected: 20 asked and 5 done gives 15. The progress needs an
        // entry for each mission type, since at() throws without one.
        m_banner.label(plain(count - driver->getMissionProgress().at(type)), kCount)
            .at(place - Vec2{0, 0.7f * icon->contentSize().height});
    }
    Moments::targetsShown();
}

void ShowTargetLayer::appearWithAnimate() {
    m_banner->setPassOpacity(true);
    // Starts hidden, half its height below the screen's lower edge.
    m_banner.opacity(0).shown(false).at(VisibleRect::bottom() - Vec2{0, m_banner->contentSize().height / 2});
    play(m_banner,
         {0.3, show(), together({ease(BackOut, moveTo(0.448f, VisibleRect::center())), fadeIn(0.448f)}), 1,
          [this] { targetFlyAnimate(); }});
}

void ShowTargetLayer::targetFlyAnimate() {
    // The icons remove themselves after the flight, so the list is emptied here and keeps no
    // dangling pointers. Moved to this layer, they don't fade with the banner.
    for (Node* icon : std::exchange(m_icons, {})) {
        SorbelMatchCommon::switchNodeParent(icon, this);
        const Vec2 goal = UIGameLayer::getInstance()->getMissionIconPosition(icon->tag());
        play(icon, {together({ease(SineIn, moveTo(0.32f, goal)), steps({0.24, hide()})}), removeSelf()});
    }
    if (m_scoreLabel) {
        SorbelMatchCommon::switchNodeParent(m_scoreLabel, this);
        const Vec2 drop{0, -m_scoreLabel->contentSize().height};
        play(m_scoreLabel,
             {scaleTo(0.192f, 1.4f), together({scaleTo(0.192f, 1.2f), moveBy(0.192f, drop)}), hide()});
    }
    // The HUD's targets appear after 0.24 + 0.16 = 0.4 s, when the icons' flight of 0.32 s is
    // over.
    play(m_banner, {fadeOut(0.24f), 0.16, [] { UIGameLayer::getInstance()->showTargetWithAnimate(); }});
}
