#include "app/GameApplication.h"

// The start-up hook of the shared library: the window library's Java activity calls it by this name, on a
// thread that becomes the game thread.
extern "C" __attribute__((visibility("default"))) int SDL_main(int, char*[]) {
    GameApplication application;
    return application.run({.title = GameApplication::kViewName});
}
