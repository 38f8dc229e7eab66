// What a level has earned for the events flies into their buttons.

#include <algorithm>
#include <memory>
#include <utility>

#include "events/pass/UserDataActivitySorbelPass.h"
#include "map/overlay/ButtonFaces.h"
#include "map/overlay/StageConstantUI.h"
#include "ui/popup/PopupLayerManager.h"

using namespace ui;

namespace {

constexpr int kCollectSound = 91, kJigsawSound = 106, kAppearSound = 110, kClickSound = 111,
              kDoubleSound = 112;
// The wait before a figure shows, while the buttons come back in.
constexpr float kButtonsAreBack = 0.3f; // seconds

// Each collect below gets here in the end. One that did not would leave the popup manager's act
// open.
void finishAct() {
    PopupLayerManager::getInstance()->finishBreakAct();
}

// "1_4" and "2_2" for 42: each skin knows where its digit stands.
std::vector<std::string> digitSkins(int count) {
    std::vector<std::string> skins;
    if (count <= 0) return skins;
    // The position is the number of skins so far plus one, taken before the new one is added.
    // Numbers above 999 show as 999, and zero or less gives no digits.
    for (const char digit : std::to_string(std::min(count, 999)))
        skins.push_back(filled("%d_%d", skins.size() + 1, digit - '0'));
    return skins;
}

} // namespace

void StageConstantUI::cookingCollect(int count) {
    collectScore(SideButton_Cooking, "spine_iconin_cooking", "brath", count);
}

void StageConstantUI::jigsawCollect(int count) {
    constexpr int kMostStarsPictured = 4; // the digits tell the rest
    // Six stars play "star4" beside the digit 6.
    collectScore(SideButton_Jigsaw, "spine_iconin_jigsaw",
                 filled("star%d", std::min(count, kMostStarsPictured)), count);
    play(this, {1.5, [] { playSound(kJigsawSound); }});
}

void StageConstantUI::sorbelPassCollect(bool doubled, int points) {
    const SideButton& side = sideButton(SideButton_SorbelPass);
    // The ring is looked up now, but the pass's records are read only when the token lands.
    const auto moveRing = [points, ring = overlay::passRing(side)] {
        const auto& pass = DataSorbelPass;
        // The ring first moves within the level that it was showing, and stops at full. With 80 of
        // 100 shown and 50 points coming, the score is held at 100, which is 85 percent on the
        // ring.
        const int need = overlay::passLevelNeed(pass.shownLevel),
                  score = std::min(pass.shownScore + points, need);
        // Only a filled ring starts over, at the new level's own score: 30 of 200 puts it at 25.5
        // percent.
        const auto beginNextLevel = [=] {
            const int nextNeed = overlay::passLevelNeed(DataSorbelPass.level);
            if (score == need) ring->setPercent(overlay::passRingPercent(DataSorbelPass.score, nextNeed));
        };
        // The act ends after 0.7 seconds, and the step to the next level follows a second later
        // without holding it up.
        play(ring, {0.2, progressTo(0.2f, overlay::passRingPercent(score, need)), 0.3, finishAct, 1,
                    beginNextLevel});
    };
    collectScore2(side.button->child(overlay::kPassEmblem), {95, 92}, "yaoshi", doubled, points, moveRing, 8);
}

void StageConstantUI::sorbelCupCollect(bool doubled, int points) {
    // The cup has no ring to move, so the act ends as soon as the token is done.
    Node* emblem = sideButton(SideButton_SorbelCup).button->child(overlay::kCupEmblem);
    collectScore2(emblem, {110, 92}, "jiangbei", doubled, points, finishAct, 5);
}

// Unless a popup keeps them away.
void StageConstantUI::popButtonsIn() {
    // The count goes up first so that the show that follows is matched with a hide of its own, not
    // with one that a popup still holds.
    ++m_sideButtonHideNesting;
    showSideButtonAnimate();
}

// An icon with a number, which slips behind the button.
void StageConstantUI::collectScore(SideButtonId target, Name skeleton, const std::string& animation,
                                   int count) {
    constexpr float kSeconds = 2;
    popButtonsIn();
    // Digits and icon share one place, since each digit's skin already sets it apart from the
    // others. They stay hidden until the buttons are back and remove themselves after two seconds.
    const auto add = [button = sideButton(target).button](Name file, Name skin, const std::string& name) {
        const auto figure =
            button.skeleton(file, {}, skin).named(file).scale(1.2f).at(280, 110).z(-1).shown(false);
        play(figure, {kButtonsAreBack, [=] { perform(figure.shown(true), name); }, kSeconds - kButtonsAreBack,
                      removeSelf()});
    };
    for (const std::string& skin : digitSkins(count))
        add("spine_iconin_score", skin, "breath");
    add(skeleton, "default", animation);
    // Sound and end are played once on the layer, not once for each figure.
    play(this, {kButtonsAreBack, [] { playSound(kCollectSound); }, kSeconds - kButtonsAreBack, finishAct});
}

// A token with its points, which knocks against the emblem. `end` runs once: at the skeleton's event, or else
// when its time is up.
void StageConstantUI::collectScore2(Node* target, Vec2 place, Name skin, bool doubled, int points, Call end,
                                    float seconds) {
    constexpr int kAboveEmblem = 100;
    popButtonsIn();
    const auto add = [=](Name file, Name look) {
        return Ui{target}.skeleton(file, {}, look).named(file).at(place).z(kAboveEmblem).shown(false);
    };
    const auto token = add("spine_iconin_tongyong", skin), score = add("spine_iconin_tongyong_score_2", {});
    // The position belongs to the parent's space, so it is turned into world space before it is
    // compared with the middle of the screen. Twenty doubled points on the left half play
    // "l_double_20", so the skeletons need an animation for each amount passed in.
    const bool onLeft =
        target->parent()->toWorld(target->position()).x < VisibleRect::getVisibleSize().width / 2;
    const std::string animation =
        filled("%s_%s_%d", onLeft ? "l" : "r", doubled ? "double" : "normal", points);

    // The lambda is copied into both the event handler and the timeline, so the call is shared
    // between the copies. It is emptied before it runs, and whichever comes second finds nothing
    // to do.
    const auto finish = [due = std::make_shared<Call>(std::move(end))] {
        if (*due) std::exchange(*due, nullptr)();
    };
    const auto knock = [target] {
        playSound(kClickSound);
        play(target, {scaleTo(0.06f, 1.2f), scaleTo(0.06f, 1)});
    };
    const auto begin = [=] {
        // Only the token's events drive the knock and the end; the score's events just play
        // sounds.
        perform(token.shown(true), animation, {}, {{"click", knock}, {"finish", finish}});
        perform(score.shown(true), animation);
        score->onEvent([](const engine::SkeletonEvent& event) {
            if (event.name == "appear") playSound(kAppearSound);
            if (event.name == "double") playSound(kDoubleSound);
        });
    };
    const auto clear = [=] {
        token->leaveParent();
        score->leaveParent();
    };
    // The figures leave before the late call of `end`. The limit counts from the start: for 8
    // seconds, 0.3 of waiting and 7.7 of play. An early finish does not stop this timeline, which
    // still clears the figures.
    play(this, {kButtonsAreBack, begin, seconds - kButtonsAreBack, clear, finish});
}
