#pragma once

#include "base/missing.h"
#include "tests/rig/screens/game.h"
#include "tests/rig/state_test.h"

// A test of screens, by touches. It also fails when a picture, a text, a layout or a sound was missing.
class ScreenTest : public rig::TestOn<rig::Game> {
protected:
    void TearDown() override {
        TestOn::TearDown();
        EXPECT_THAT(engine::missingResources(), testing::IsEmpty());
    }
};
