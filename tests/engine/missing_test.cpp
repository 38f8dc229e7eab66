/*
 * Asks twice for a picture, a sheet, a font, a skeleton, a particle file and a sound that do not
 * exist, runs frames with what comes back, and checks that the log names each one in a single line
 * and that no node outlives the kit.
 */
#include <gtest/gtest.h>

#include "base/log.h"
#include "engine/audio.h"
#include "engine/counters.h"
#include "engine/label.h"
#include "engine/particles.h"
#include "engine/skeleton.h"
#include "engine/sprite.h"
#include "engine/testkit.h"

using namespace engine;

// Whatever is missing, the game goes on, and the log names each file once.
TEST(MissingFiles, LeaveALineAndNothingElse) {
    // Taken before the kit exists and compared after the inner block has destroyed it, so the
    // nodes of its scene must be gone by then.
    const int64_t nodes = counters.liveNodes;
    {
        TestKit kit;
        kit.app().setDrawing(true);
        Audio::rehearse();
        clearLog();
        // The second round asks for the same names again and must add no further line to the log.
        for (int round = 0; round < 2; ++round) {
            auto* picture = Sprite::fromFile("lost-picture.png");
            EXPECT_GT(picture->contentSize().width, 0) << "sizes are divided by";
            kit.scene()->add(picture);
            EXPECT_FALSE(Frames::load("lost-sheet.plist"));
            kit.scene()->add(make<Label>("still to be read", "lost-font.ttf", 40.0f));
            kit.scene()->add(make<Skeleton>("lost-skeleton.json", "lost.atlas"));
            kit.scene()->add(make<Emitter>("lost-sparks.plist"));
            EXPECT_EQ(Audio::playEffect("lost-sound.mp3"), Audio::kNone);
            kit.run(0.1f);
        }
        for (const char* name :
             {"lost-picture", "lost-sheet", "lost-font", "lost-skeleton", "lost-sparks", "lost-sound"}) {
            int lines = 0;
            for (const std::string& line : recentLog())
                lines += line.find(name) != std::string::npos;
            EXPECT_EQ(lines, 1) << name;
        }
    }
    EXPECT_EQ(counters.liveNodes, nodes);
}
