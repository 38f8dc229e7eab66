#pragma once

#include <filesystem>
#include <string>

#include <gtest/gtest.h>

#include "apps/fonts.h"
#include "base/files.h"
#include "base/log.h"
#include "engine/renderer.h"
#include "engine/screen.h"
#include "engine/testkit.h"
#include "engine/texture.h"
#include "tests/base/folder.h"

namespace engine {

// Draws scenes without a screen. A unit is a pixel. Each picture is also saved in the build folder, for
// people to look at.
class Gallery : public ::testing::Test {
protected:
    explicit Gallery(int side = 400)
        : m_kit((Screen::setDesign(float(side), float(side), Screen::Keep::Width), side), side) {
        usePacksFonts();
        m_kit.app().setDrawing(true);
        Files::setWritablePath(m_folder.path);
        clearLog();
    }

    Scene& scene() { return *m_kit.scene(); }
    TestKit& kit() { return m_kit; }
    void frames(int count) {
        for (int i = 0; i < count; ++i)
            m_kit.frame();
    }

    // What stands on the screen now; also saved under this name.
    Ptr<Image> picture(const std::string& name) {
        Ptr<Image> image = m_kit.picture();
        if (!image) {
            ADD_FAILURE() << "no picture";
            return Image::create(1, 1);
        }
        std::filesystem::create_directories(inBuild("pictures"));
        EXPECT_TRUE(image->savePng(inBuild("pictures/" + name + ".png")));
        return image;
    }

    // An empty folder that is searched for files; it goes with the test.
    const std::string& folder() {
        if (!m_searched) Files::addSearchPath(m_folder.path);
        m_searched = true;
        return m_folder.path;
    }

private:
    TestKit m_kit;
    TestFolder m_folder;
    bool m_searched = false;
};

// The colour at a point in units, as the screen shows it.
inline Color3B at(const Image& picture, float x, float y) {
    return picture.pixel(static_cast<int>(x), picture.height() - 1 - static_cast<int>(y)).rgb();
}

inline std::ostream& operator<<(std::ostream& out, Color3B c) {
    return out << '(' << int(c.r) << ", " << int(c.g) << ", " << int(c.b) << ')';
}

constexpr Color3B kBlack{0, 0, 0}, kWhite{255, 255, 255}, kRed{255, 0, 0}, kGreen{0, 255, 0},
    kBlue{0, 0, 255};

// A texture of one colour.
inline Texture2D* plain(int width, int height, Color4B colour) {
    return make<Texture2D>(Image::create(width, height, colour).get());
}

} // namespace engine
