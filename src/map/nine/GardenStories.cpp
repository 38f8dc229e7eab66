// The garden's stories, and what they reveal.

#include <algorithm>

#include "engine/particles.h"
#include "events/minor/DataStoryGarden.h"
#include "events/minor/UserDataActivityNine.h"
#include "map/nine/LayerStageMapActvityNine.h"

using namespace ui;

namespace {

struct Door {
    Vec2 offset; // from the middle of the garden
    const char *entry, *idle;
    int sound;
};
constexpr Door kDoors[] = {
    {{-687, 203}, "foot_in", "foot_breath", 88},
    {{-795, -251}, "jiantou_in", "jiantou_breath", 89},
    {{943, 164}, "door_open", "door_open_breath", 90},
};
constexpr int kGate = 3; // the one that shows from the start, closed, and opens with fireworks

int doorOfStory(int level) {
    return DataStoryGarden::getInstance()->checkChangeBgWithLevel(level);
}

bool wasShown(int story) {
    return std::ranges::count(DataActivityNine.shownStories, story) > 0;
}

} // namespace

void LayerStageMapActvityNine::addDoors() {
    const Vec2 middle = UiUtils::sizeToVec2(m_garden->contentSize()) / 2;
    for (int story = 0; story <= DataActivityNine.totalLevel + 1; ++story) {
        const int door = doorOfStory(story);
        if (door < 1 || door > int(std::size(kDoors)) || m_doors.contains(door)) continue;
        const auto figure = m_garden.skeleton(filled("spine_branch_gift_%d", door)).z(kDecorationZ);
        m_doors[door] =
            figure.at(middle + kDoors[door - 1].offset).named(filled("door_%d", door)).shown(false);
    }
}

void LayerStageMapActvityNine::setCurrentStory() {
    if (m_doors.contains(kGate)) perform(Ui{m_doors[kGate]}.shown(true), "", "door_close");
    for (const int story : DataActivityNine.shownStories)
        if (const int door = doorOfStory(story); m_doors.contains(door))
            perform(Ui{m_doors[door]}.shown(true), "", kDoors[door - 1].idle);
}

// Story 0 is the introduction, and the one after the last level the end.
bool LayerStageMapActvityNine::tryShowStory() {
    UserDataActivityNine& nine = *UserDataActivityNine::getInstance();
    m_pendingStoryLevel = kNoStory;
    int story = nine.maxVictoryLevel();
    if (story == DataActivityNine.totalLevel && wasShown(story)) ++story;
    if (!DataActivityNine.valid || wasShown(story) ||
        !DataStoryGarden::getInstance()->checkShowStoryWithLevel(story))
        return false;

    m_pendingStoryLevel = story;
    DataActivityNine.shownStories.push_back(story);
    nine.recordShowStory();
    nine.showStoryLayer(story, "StageMapActvityNine");
    return true;
}

bool LayerStageMapActvityNine::tryShowStoryChangeBg() {
    if (m_pendingStoryLevel == kNoStory) return false;
    const int number = doorOfStory(m_pendingStoryLevel);
    if (!m_doors.contains(number)) return false;

    const auto reveal = [figure = Ui{m_doors[number]}, door = kDoors[number - 1]] {
        perform(figure.shown(true), door.entry, door.idle);
        playSound(door.sound);
    };
    if (number == kGate)
        play(this, {repeat(steps({[this] { fireworks(); }, 0.3}), 3), reveal});
    else
        play(this, {reveal});
    return true;
}

void LayerStageMapActvityNine::fireworks() {
    const Ui layer{this};
    layer.burst("effect_particle_icon_box_1.plist")
        .at(VisibleRect::center() + Vec2{0, 200})
        .scale(3)
        .z(kDecorationZ);
    for (const Name file : {"effect_particle_icon_box_2.plist", "effect_particle_icon_box_3.plist"})
        layer.burst(file).at(VisibleRect::center()).scale(2).z(kDecorationZ);
}
