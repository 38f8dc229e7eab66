// The right part of the banner: for each mission an icon, the count that is still open, and at last a tick.

#include <algorithm>

#include "gamedata/SorbelMatchCommon.h"
#include "level/GameDirector.h"
#include "level/screens/scene/CSceneGame.h"
#include "level/screens/scene/ShowTargetLayer.h"
#include "level/screens/scene/UIGameLayer.h"

using namespace ui;

namespace {

constexpr float kPopSeconds = 0.288f, kCountInSeconds = 0.416f;

int valueOf(const std::map<int, int>& counts, int missionType) {
    const auto found = counts.find(missionType);
    return found == counts.end() ? 0 : found->second;
}

int progressOf(int missionType) {
    return valueOf(GameDirector::getInstance()->getMissionProgress(), missionType);
}

int wantedOf(int missionType) {
    return valueOf(GameDirector::getInstance()->getMissionTarget(), missionType);
}

void showProgress(Ui<Label> label, int missionType, int progress) {
    label.tagged(progress)->setString(std::to_string(std::max(wantedOf(missionType) - progress, 0)));
}

void popIn(Ui<Node> node) {
    const float scale = node->scale();
    play(node.shown(true).opacity(0),
         {together({fadeIn(0.128f), scaleTo(0.128f, 1.4f * scale)}), scaleTo(0.16f, scale)});
}

void countIn(Ui<Node> label) {
    const float scale = label->scale();
    play(label.shown(true).opacity(0).scale(1.4f * scale),
         {0.256, together({fadeIn(0.16f), scaleTo(0.16f, scale)})});
}

void stamp(Ui<Node> tick) {
    const float scale = tick->scale();
    tick.shown(true).opacity(0).scale(2 * scale);
    tick->run(together({steps({scaleTo(0.16f, scale), scaleTo(0.08f, 1.4f * scale), scaleTo(0.08f, scale),
                               scaleTo(0.048f, 1.2f * scale), scaleTo(0.048f, scale)}),
                        fadeIn(0.416f)}));
}

} // namespace

void UIGameLayer::initTargetUI() {
    const auto& missions = GameDirector::getInstance()->getMissionTarget();
    if (missions.empty()) {
        m_TargetScoreLabel = m_ScorePanel.label(plain(m_StarScores[0]), kNumber).atShare(0.825f, 0.5f);
        return;
    }
    const Size cell = Sprite::fromFrame("target_icon_red.png")->contentSize();
    const Size banner = m_ScorePanel->contentSize();
    const Vec2 first{0.826f * banner.width - 0.525f * cell.width,
                     0.721f * banner.height - 0.2f * cell.height};
    for (const auto& [type, count] : missions) {
        const size_t index = m_Targets.size();
        const Vec2 place =
            first + Vec2{float(index % 2) * 1.05f * cell.width, -float(index / 2) * cell.height};
        auto& [icon, tick, label] = m_Targets[type];
        icon = m_ScorePanel.picture(SorbelMatchCommon::getMissionIconFileName(type, 0));
        icon.named(filled("targetIcon%d", type)).at(place);
        tick = m_ScorePanel.picture("common_res_check_sign_1.png");
        tick.named(filled("tickSprite%d", type)).at(place).scale(0.5f).shown(false);
        const Size size = icon->contentSize();
        label = m_ScorePanel.label(plain(""), kNumber.sized(100)).named(filled("targetLabel%d", type));
        label.at(place + Vec2{size.width, -size.height} * 0.22f).scale(0.48f);
    }
}

void UIGameLayer::updateTargetUI(int missionType) {
    for (const auto& [type, target] : m_Targets) {
        if (missionType != 0 && missionType != type) continue;
        showProgress(target.label, type, progressOf(type));
        if (progressOf(type) >= wantedOf(type)) target.tick.shown(true);
    }
}

void UIGameLayer::increaseMissionComplete(int missionType, int n) {
    if (const auto found = m_Targets.find(missionType); found != m_Targets.end())
        showProgress(found->second.label, missionType, found->second.label->tag() + n);
}

void UIGameLayer::checkMissionCompleteUI() {
    for (const auto& [type, target] : m_Targets) {
        if (progressOf(type) < wantedOf(type) || target.tick->visible()) continue;
        target.label.shown(false);
        stamp(target.tick);
    }
}

void UIGameLayer::hideTargetUI() {
    if (m_TargetScoreLabel) m_TargetScoreLabel.shown(false);
    for (const auto& [type, target] : m_Targets) {
        target.icon.shown(false);
        target.label.shown(false);
    }
}

void UIGameLayer::showTargetWithAnimate() {
    constexpr char kTimer[] = "startSprite";
    if (child(kTimer)) return;
    if (m_TargetScoreLabel) popIn(m_TargetScoreLabel);
    for (const auto& [type, target] : m_Targets) {
        popIn(target.icon);
        countIn(target.label);
    }
    const auto startPlay = [this] {
        if (Node* banner = child(ShowTargetLayer::kName)) banner->leaveParent();
        CSceneGame::getInstance()->gameStart(0);
    };
    play(self().group().named(kTimer),
         {m_Targets.empty() ? kPopSeconds : kCountInSeconds, startPlay, removeSelf()});
}

Vec2 UIGameLayer::getMissionIconPosition(int missionType) const {
    const auto found = m_Targets.find(missionType);
    return found == m_Targets.end() ? Vec2{} : m_ScorePanel->toWorld(found->second.icon->position());
}

Rect UIGameLayer::getTargetWorldPos() const {
    return {toWorld(m_ScorePanel->position()) + Vec2{348, -172}, {320, 290}};
}
