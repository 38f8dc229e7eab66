/*
 * Runs the whole game inside a Java process against a server in the same process. play sets up
 * folders, settings and addresses, then stays in the main loop, so the other entries have to come
 * from another thread and post their work to the game.
 */
#include <atomic>

#include "apps/folders.h"
#include "base/files.h"
#include "base/frame.h"
#include "base/java.h"
#include "base/settings.h"
#include "engine/app.h"
#include "front/HttpFront.h"
#include "net/BuildAddresses.h"
#include "net/RequestFacts.h"
#include "net/ServerDataManager.h"
#include "standin/Server.h"
#include "storage/DataSave.h"

// The game's side of Launch.java: starts the library by its own hook, beside a stand-in server.

using namespace engine;

extern "C" int SDL_main(int, char*[]);

#define NATIVE(result, name) extern "C" JNIEXPORT result JNICALL Java_com_sorbelmatch_app_Launch_##name

NATIVE(jint, play)(JNIEnv* env, jclass, jstring folder) {
    Files::setPackageRoot(inBuild("pack/"));
    Files::setWritablePath(textFromJava(env, folder));
    Settings::reload();
    standin::Server server(inProject("resources"));
    const standin::HttpFront front(server);
    // The server and its front are locals of this function and live as long as SDL_main runs.
    setServiceAddresses({front.address(), front.address(), front.address()});
    post([] { App::get()->setDrawing(false); });
    return SDL_main(0, nullptr);
}

NATIVE(jstring, scene)(JNIEnv* env, jclass) {
    return textToJava(env, Stage::sceneName());
}

NATIVE(void, logIn)(JNIEnv*, jclass) {
    post([] { ServerDataManager::getInstance()->requestNetData(RequestNet_LoginUser, nullptr); });
}

// As the game thread saw it a moment ago; -1 before the login.
NATIVE(jint, gold)(JNIEnv*, jclass) {
    // Static, because the posted task may run after this call has returned; a caller gets the
    // value of an earlier request and has to ask again.
    static std::atomic<int> seen = -1;
    post([] { seen = PublicKey.empty() ? -1 : CDataSave::getInstance()->getPlayerGold(); });
    return seen;
}

NATIVE(void, quit)(JNIEnv*, jclass) {
    post([] { App::get()->quit(); });
}
