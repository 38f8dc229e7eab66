#pragma once

#include <gmock/gmock.h>

#include "tests/rig/phone.h"

namespace rig {

// A test on a phone of that kind. Failures in earlier runs count, and so does a request that the server can't
// accept.
template <class SomePhone>
class TestOn : public testing::Test, public SomePhone {
protected:
    void earlierRun(const std::function<void()>& life) { ASSERT_TRUE(SomePhone::earlierRun(life)); }

    void killAtEachCommit(const std::function<void()>& prepare, const std::function<void()>& play,
                          const std::function<void()>& check, int first = 1, int slices = 1) {
        const int failedAtPoint = SomePhone::killAtEachCommit(prepare, play, check, first, slices);
        ASSERT_EQ(failedAtPoint, 0);
    }

    bool failed() const override { return HasFailure(); }
    void TearDown() override { EXPECT_THAT(this->server().complaints(), testing::IsEmpty()); }
};

} // namespace rig

using StateTest = rig::TestOn<rig::Phone>;
using rig::Fault;
using rig::Kind;
