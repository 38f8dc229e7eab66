#include "ui/resources/ParallelLoad.h"

#include <algorithm>
#include <utility>

#include "base/files.h"
#include "base/log.h"
#include "core/Constants.h"
#include "engine/texture.h"

using namespace engine;

std::deque<std::string> ParallelLoad::needLoadedVec;
std::deque<std::string> ParallelLoad::hasLoadedVec;
int ParallelLoad::RES_NUM_COUNT = 0;
int ParallelLoad::RES_CUR_NUM = 0;
bool ParallelLoad::isStopLoding = false;
int ParallelLoad::m_batch = 0;

namespace {

std::string textureOf(const std::string& sheet) {
    return sheet.substr(0, sheet.rfind('.')) + "." + AUTORES_FORMAT;
}

// The files that a name stands for.
std::vector<std::string> filesOf(const std::string& name) {
    const size_t place = name.find("%d");
    if (place == std::string::npos)
        return Files::exists(name) ? std::vector{name} : std::vector<std::string>{};
    std::vector<std::string> files;
    for (int number = 0;; ++number) {
        std::string file = name;
        file.replace(place, 2, std::to_string(number));
        if (!Files::exists(file)) return files;
        files.push_back(std::move(file));
    }
}

void drop(const std::string& sheet) {
    Frames::removeSheet(sheet);
    Textures::remove(textureOf(sheet));
    Frames::remove(sheet); // a whole picture may be kept under the sheet's name
}

bool contains(const std::deque<std::string>& sheets, const std::string& sheet) {
    return std::ranges::find(sheets, sheet) != sheets.end();
}

} // namespace

void ParallelLoad::parallelLoadSingle(const std::string& file) {
    if (Files::exists(file)) load(file, file);
}

std::deque<std::string> ParallelLoad::parallelLoadPlist(const std::string& name) {
    for (const std::string& sheet : filesOf(name)) {
        load(sheet, textureOf(sheet));
        needLoadedVec.push_back(sheet);
        ++RES_NUM_COUNT;
    }
    return needLoadedVec;
}

void ParallelLoad::load(const std::string& sheet, const std::string& textureName) {
    if (isStopLoding) ++m_batch;
    isStopLoding = false;
    Textures::loadInBackground(textureName, [sheet, textureName, batch = m_batch](Texture2D* texture) {
        parallelLoadCallBak(texture, sheet, textureName, batch);
    });
}

void ParallelLoad::parallelLoadCallBak(Texture2D* texture, const std::string& sheet,
                                       const std::string& textureName, int batch) {
    if (sheet == textureName) {
        logLine("load single res %s ok", sheet.c_str());
        return;
    }
    if (isStopLoding || batch != m_batch) {
        if (contains(needLoadedVec, sheet)) return; // the present batch wants it too
        Textures::remove(textureName);
        Frames::remove(sheet);
        return;
    }
    // A sheet whose picture is missing counts too, or the loading screen would never end.
    ++RES_CUR_NUM;
    Frames::load(sheet, texture);
    logLine("RES LODING : %d/%d  is:%s", RES_CUR_NUM, RES_NUM_COUNT, sheet.c_str());
    hasLoadedVec.push_back(sheet);
}

std::vector<std::string> ParallelLoad::unLoad() {
    isStopLoding = true;
    RES_CUR_NUM = RES_NUM_COUNT = 0;
    const std::deque<std::string> asked = std::exchange(needLoadedVec, {});
    const std::deque<std::string> arrived = std::exchange(hasLoadedVec, {});
    for (const std::string& sheet : asked)
        if (!contains(arrived, sheet)) Textures::cancel(textureOf(sheet));

    std::vector<std::string> unloaded;
    for (const std::string& sheet : arrived) {
        if (!Files::exists(sheet)) continue;
        drop(sheet);
        unloaded.push_back(sheet);
    }
    return unloaded;
}

std::vector<std::string> ParallelLoad::loadPlist(const std::string& name) {
    std::vector<std::string> sheets = filesOf(name);
    for (const std::string& sheet : sheets)
        Frames::load(sheet);
    return sheets;
}

void ParallelLoad::unloadSpeRes(const std::vector<std::string>& names) {
    for (const std::string& name : names)
        for (const std::string& sheet : filesOf(name))
            drop(sheet);
}
