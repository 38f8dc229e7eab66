#include "engine/decoder.h"

#include <gtest/gtest.h>

#include "tests/base/folder.h"

// Surfaces share the object that describes their format, under a lock that the thread sanitizer can't see.
extern "C" const char* __tsan_default_suppressions() {
    return "race:asRgba";
}

namespace engine {
namespace {

constexpr int kPictures = 40; // more than lie ready at once

class Decoding : public testing::Test {
protected:
    Decoding() {
        for (int i = 0; i < kPictures; ++i)
            if (i != kMissing) Image::create(i + 1, 200, {255, 0, 0, 100})->savePng(path(i));
        for (int i = 0; i < kPictures; ++i)
            decoder.ask(path(i));
    }
    std::string path(int number) const { return folder.path + std::to_string(number) + ".png"; }

    static constexpr int kMissing = 20;
    TestFolder folder;
    Decoder decoder;
};

TEST_F(Decoding, GivesPicturesInTheOrderOfAsking) {
    decoder.ask(path(kPictures - 1)); // which nobody has taken yet
    for (int i = 0; i < kPictures; ++i) {
        const auto picture = decoder.await();
        ASSERT_TRUE(picture && picture->path == path(i));
        EXPECT_EQ(picture->image ? picture->image->width() : 0, i == kMissing ? 0 : i + 1);
    }
    EXPECT_FALSE(decoder.await() || decoder.take() || !decoder.idle());
}

TEST_F(Decoding, CanEndAmidItsWork) {
    EXPECT_TRUE(decoder.await());
    EXPECT_FALSE(decoder.idle());
}

} // namespace
} // namespace engine
