/*
 * Fills a panel with how far a level got: either a row of mission icons with their counts and
 * marks, or the score against that of one star. showMissedTargets takes the progress from the game
 * director and picks one of the two, while the look passed in supplies the sizes and places.
 * Targets are looked up by mission number, both for the choice and for the row.
 */
#include "level/screens/end/MissedTargets.h"

#include <algorithm>

#include "gamedata/DataGame.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/SorbelMatchCommon.h"
#include "level/GameDirector.h"
#include "ui/resources/SpriteFactory.h"

using namespace ui;

namespace {

constexpr uint32_t kOutline = 0x961101FF;
constexpr float kMarkRadius = 24;

int targetOf(int mission) {
    // A mission without a target yields 0, so progress of 0 or more counts as reached.
    const auto& targets = GameDirector::getInstance()->getMissionTarget();
    const auto found = targets.find(mission);
    return found == targets.end() ? 0 : found->second;
}

// Chocolate grows, so a level that asks for nothing but all of it has no count to reach.
bool asksForAllChocolate(int mission) {
    constexpr int kChocolate = 11, kAll = 999;
    if (mission != kChocolate) return false;
    const SStageConfig* level = CDataGame::getInstance()->getPlayedStage();
    return level && level->missions.size() == 1 && level->missions.begin()->second == kAll;
}

Ui<Sprite> addMark(Ui<Node> panel, bool done) {
    return done ? panel.picture("common_res_check_sign_1.png").scale(0.4f).named("done")
                : panel.picture("common_res_fork_sign.png").scale(0.6f).named("missed");
}

void showTargets(Ui<Node> panel, const std::map<int, int>& progress, const MissedTargetsLook& look) {
    const Size size = panel->contentSize();
    // One frame's width serves as the measure for the whole row, so the spacing doesn't vary with
    // the icons shown.
    const float step =
        look.step * Common::SpriteFactory::GetInstance()->GetFrame("target_icon_blue.png")->size().width;
    const TextStyle style{
        .font = Font_TTF_FZCY, .size = look.countSize, .outline{kOutline, look.countOutline}};
    size_t index = 0;
    for (const auto& [mission, reached] : progress) {
        const int target = targetOf(mission);
        const Vec2 place{rowX(index++, progress.size(), step, size.width / 2), look.rowY * size.height};
        const auto icon = panel.picture(SorbelMatchCommon::getMissionIconFileName(mission, 0)).at(place);
        // With 32 of 40 reached, the chocolate case shows the 8 that are left, and other missions
        // show 32/40.
        const Text count =
            asksForAllChocolate(mission) ? plain(target - reached) : plain("%d/%d", reached, target);
        const auto label =
            icon.label(count, style).anchor(0.5f, 1).atShare(0.5f, 0).fit(0.95f * step, look.countScale);
        const float height = icon->contentSize().height;
        // The count hangs from the icon's lower edge, so the mark has to clear half the icon, the
        // label and its own radius. For an icon 100 high and a label 40 high that is 50 + 40 + 24
        // = 114; a markBelow of 0.9 would give just 90, so 114 wins.
        const float clearOfLabel = height / 2 + label->box().size.height + kMarkRadius;
        addMark(panel, reached >= target)
            .at(place - Vec2{0, std::max(look.markBelow * height, clearOfLabel)});
    }
}

void showScore(Ui<Node> panel, int score, int needed, const MissedTargetsLook& look) {
    const TextStyle style{.font = Font_TTF_FZCY, .size = look.scoreSize, .outline{kOutline, 3}};
    panel.label(plain("%d/%d", score, needed), style).atShare(0.5f, look.scoreY);
    addMark(panel, false).atShare(0.5f, look.scoreY - look.scoreMarkBelow);
}

} // namespace

void showMissedTargets(Ui<Node> panel, int score, const MissedTargetsLook& look) {
    GameDirector& driver = *GameDirector::getInstance();
    const std::map<int, int> progress = driver.getMissionProgress();
    const bool anyMissed = std::ranges::any_of(
        progress, [](const auto& mission) { return mission.second < targetOf(mission.first); });
    // Missions come first if one was missed. If all were met but the score is short, say 4200 of
    // 5000, the score is the thing to show; at 5000 the row appears with every mission checked. A
    // level without missions shows its score.
    if (anyMissed || (!progress.empty() && score >= driver.getOneStarScore()))
        showTargets(panel, progress, look);
    else
        showScore(panel, score, driver.getOneStarScore(), look);
}
