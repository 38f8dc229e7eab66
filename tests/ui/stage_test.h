/*
 * Sets up a screen for UI tests and lends them helpers for making the files and frames it shows.
 * The constructor points the file layer at the test folder, with the writable path in its home/
 * part, before a test body runs. Tests then write files or add frames in memory, build nodes in
 * scene() and move time on through the kit.
 */
#pragma once

#include <gmock/gmock.h>

#include "apps/fonts.h"
#include "base/files.h"
#include "engine/audio.h"
#include "engine/screen.h"
#include "engine/testkit.h"
#include "tests/base/await.h"
#include "tests/base/folder.h"
#include "ui/Kit.h"

using testing::ElementsAre;
using testing::IsEmpty;

// An empty English screen of 1080 by 1920 units, with a folder in place of the pack.
class StageTest : public testing::Test {
protected:
    StageTest() {
        engine::Files::setPackageRoot(folder.path);
        usePacksFonts();
        engine::Files::setWritablePath(folder.path + "home/");
        engine::Audio::rehearse();
        UiUtils::CurLanguage = UiUtils::EN;
    }

    ui::Ui<Node> scene() { return kit.scene(); }

    void write(const std::string& file, const std::string& text) {
        // The path up to its last slash is made first, so "a/b.txt" gets its folder a.
        // writePicture makes no folder and needs it to be there already.
        engine::Files::makeFolders((folder.path + file).substr(0, (folder.path + file).rfind('/')));
        ASSERT_TRUE(engine::Files::write(folder.path + file, text));
    }
    void writePicture(const std::string& file) {
        ASSERT_TRUE(engine::Image::create(8, 8, {255, 0, 0})->savePng(folder.path + file));
    }
    // "x.plist" with the frame "x.png"; its picture is "x.webp".
    void writeSheet(const std::string& name, bool withPicture = true) {
        write(name + ".plist", "<plist version=\"1.0\"><dict><key>frames</key><dict><key>" + name +
                                   ".png</key><dict><key>frame</key><string>{{0,0},{4,4}}</string></dict></"
                                   "dict></dict></plist>");
        if (withPicture) writePicture(name + ".webp");
    }
    static void addFrame(const std::string& name, int width, int height) {
        auto* texture = ui::make<Texture2D>(engine::Image::create(width, height).get());
        engine::Frames::add(ui::make<engine::SpriteFrame>(texture), name);
    }
    static bool inCache(const std::string& file) {
        // The slash in front keeps "a.png" from matching "ba.png".
        return engine::Textures::report().find("/" + file) != std::string::npos;
    }
    // Pictures are decoded on another thread, so frames alone are not enough.
    void waitFor(const std::function<bool()>& done) {
        EXPECT_TRUE(await(done, [this] { kit.frame(); }));
    }

    // Declared before the kit, so it is built first and outlives it.
    TestFolder folder;
    engine::TestKit kit{1080, 1920};
};
