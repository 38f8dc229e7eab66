#pragma once

#include <deque>
#include <string>
#include <vector>

namespace engine {
class Texture2D;
}

// Loads sheets beside the game thread while a loading screen runs. All that is asked for between two calls
// of unLoad() is one batch. A sheet's name with "%d" stands for those numbered 0, 1, 2... up to the first
// missing one; the picture of "x.plist" is "x.webp".
class ParallelLoad {
public:
    static bool isOK() { return RES_CUR_NUM == RES_NUM_COUNT; } // every sheet of the batch has arrived

    static void parallelLoadSingle(const std::string& file); // one picture, which isOK() doesn't wait for
    static std::deque<std::string> parallelLoadPlist(const std::string& name); // all that were asked for
    static std::vector<std::string> unLoad(); // ends the batch; what it had loaded leaves the caches

    // At once. They name the sheets that were loaded, and drop those of each name.
    static std::vector<std::string> loadPlist(const std::string& name);
    static void unloadSpeRes(const std::vector<std::string>& names);

    static std::deque<std::string> needLoadedVec; // sheets of the batch, as they were asked for
    static std::deque<std::string> hasLoadedVec;  // those that have arrived, in that order
    static int RES_NUM_COUNT, RES_CUR_NUM;        // how many they are
    static bool isStopLoding;                     // since unLoad(), until something is asked for again

private:
    static void load(const std::string& sheet, const std::string& textureName);
    static void parallelLoadCallBak(engine::Texture2D* texture, const std::string& sheet,
                                    const std::string& textureName, int batch);
    static int m_batch; // its number: a texture that an earlier one asked for is not counted in it
};
