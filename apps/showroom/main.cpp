/*
 * Shows the engine's rooms one after another in a window, or saves a picture of each to a folder.
 * Both ways build their scenes with Showroom::show(), which furnishes a new scene and puts it on
 * the stage.
 */
#include <cstdio>
#include <string>

#include "apps/fonts.h"
#include "engine/testkit.h"
#include "showroom.h"

using namespace engine;

// What the engine can do, scene by scene, in a window: showroom
// Or as pictures, without one:                         showroom --pictures FOLDER

namespace {

class Showroom : public App {
public:
    bool onLaunch() override {
        Screen::setDesign(1080, 1920, Screen::Keep::Width);
        show(0);
        return true;
    }

    void show(size_t number) {
        // The remainder leads from the last room back to the first: with six rooms, number 6 shows
        // room 0.
        m_number = number % showroom::rooms().size();
        const showroom::Room& room = showroom::rooms()[m_number];
        auto* scene = make<Scene>();
        scene->setName(room.name);
        room.furnish(*scene);

        auto* next = make<TextButton>(make<Label>(std::string(room.name) + "  >", "", 60.0f),
                                      [this](TextButton*) { show(m_number + 1); });
        next->setPositionInParent({0.5f, 0.05f});
        scene->add(next);
        listenForKeys(scene, [this](Key key, Event*) {
            if (key == Key::Back) quit();
        });
        Stage::replace(scene);
    }

private:
    size_t m_number = 0;
};

int savePictures(const std::string& folder) {
    auto app = std::make_unique<Showroom>();
    // Taken before the pointer moves into the kit, which owns the app from then on. The object
    // itself stays where it is, so the reference holds as long as the kit lives.
    Showroom& showroom = *app;
    TestKit kit(540, 960, std::move(app));
    for (size_t i = 0; i < showroom::rooms().size(); ++i) {
        showroom.show(i);
        // Gives the scene time to move before its picture is taken.
        kit.run(0.7f);
        const std::string path = folder + "/" + showroom::rooms()[i].name + ".png";
        // The first picture that fails ends the run with exit code 1; those saved before it
        // remain.
        if (!kit.savePicture(path)) return 1;
        std::printf("%s\n", path.c_str());
    }
    return 0;
}

} // namespace

int main(int count, char** arguments) {
    usePacksFonts();
    if (count == 3 && std::string(arguments[1]) == "--pictures") return savePictures(arguments[2]);
    return Showroom().run({.title = "Showroom", .width = 540, .height = 960});
}
