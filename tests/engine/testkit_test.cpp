/*
 * Checks that a test can find nodes by name, path or text, tap them as a player would, and read a
 * scene as text. Four popups of the same build are told apart by place, visibility and z, and
 * their handlers write into one string, so its order shows which button each tap reached.
 */
#include "engine/testkit.h"

#include "engine/label.h"
#include "engine/widgets/button.h"
#include "tests/engine/gallery.h"

namespace engine {
namespace {

TEST(TestKit, FindsAndTapsWhatAPlayerSees) {
    TestKit kit;
    std::string tapped;
    const auto addPopup = [&](const std::string& name, float x) {
        auto* popup = make<Node>();
        popup->setPosition(x, 200);
        popup->setScale(0.5f);
        kit.scene()->add(popup, 0, name);
        popup->add(make<Node>(), 0, "panel");
        auto* button = make<Button>();
        button->setContentSize({80, 40});
        button->setPosition(60, 60);
        // The name is captured by copy, since the handler runs long after addPopup() has returned.
        button->setHandler([&tapped, name](Button*, Button::Event event) {
            if (event == Button::Event::Released) tapped += name + " ";
        });
        button->add(make<Label>("Close " + name, "", 20));
        popup->child("panel")->add(button, 0, "close");
        return popup;
    };
    addPopup("shop", 100);
    addPopup("notice", 200);
    addPopup("parked", 300)->setVisible(false);
    addPopup("away", -500)->setZ(-1);

    // All four have a "close"; the bare name gives the one of "notice", the topmost in plain view.
    EXPECT_TRUE(kit.tap(kit.find("close")));
    // A path may leave out levels: "panel" lies between the two.
    EXPECT_TRUE(kit.tap(kit.find("shop/close")));
    EXPECT_TRUE(kit.tap(kit.findText("Close shop")->parent()));
    ASSERT_TRUE(kit.find("parked/close"));
    // One is hidden, one lies off the screen, and the last path is the wrong way round, as the
    // panel is inside the shop.
    for (const char* unseen : {"parked/close", "away/close", "panel/shop"})
        EXPECT_FALSE(kit.tap(kit.find(unseen))) << unseen;
    EXPECT_EQ(tapped, "notice shop shop ");
    // Texts come in drawing order, z of -1 first. Hidden ones are left out, those off the screen
    // are not.
    EXPECT_EQ(kit.texts(*kit.scene()),
              (std::vector<std::string>{"Close away", "Close shop", "Close notice"}));
    EXPECT_EQ(kit.app().renderer().counters().quads, 0) << "nothing was drawn";

    Frames::add(make<SpriteFrame>(plain(4, 4, {255, 0, 0})), "coin.png");
    kit.find("shop")->add(Sprite::fromFrame("coin.png"));
    const std::string dump = kit.dump(*kit.find("shop"));
    EXPECT_NE(dump.find("\"Close shop\""), std::string::npos) << dump;
    EXPECT_NE(dump.find("[coin.png]"), std::string::npos) << dump;
}

} // namespace
} // namespace engine
