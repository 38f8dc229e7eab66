/*
 * Maps levels to chapters and back, both numbered from 1. One list holds the size of each chapter;
 * its running sums, built once at start, give the last level of each, and the lookups work on
 * these two lists.
 */
#include "gamedata/DataGame.h"

#include <algorithm>
#include <numeric>

const std::vector<int> NumberInChapterList = [] {
    std::vector<int> sizes(9, 48);
    sizes.insert(sizes.end(), {72, 96, 144, 120, 132, 144});
    sizes.insert(sizes.end(), 30, 150);
    sizes.push_back(60);
    return sizes;
}();

namespace {

// Last level of each chapter.
const std::vector<int> s_lastLevels = [] {
    // Needs NumberInChapterList to stand above it, as the globals of one file are built in order.
    // The sums run 48, 96 and so on, up to 5700 for the 46th chapter.
    std::vector<int> last(NumberInChapterList.size());
    std::partial_sum(NumberInChapterList.begin(), NumberInChapterList.end(), last.begin());
    return last;
}();

} // namespace

int CDataGame::getTotalChapterNum() const {
    return int(NumberInChapterList.size());
}

int CDataGame::getTotalLevelCurrentVersion() const {
    return s_lastLevels.back();
}

int CDataGame::getChapterIDWithLevel(int level) const {
    // Finds the first chapter whose last level is not below this one: 48 gives 1, 49 gives 2, and
    // a level above 5700 gives 0.
    const auto chapter = std::lower_bound(s_lastLevels.begin(), s_lastLevels.end(), level);
    return chapter == s_lastLevels.end() ? 0 : int(chapter - s_lastLevels.begin()) + 1;
}

int CDataGame::getStartLevelWithChapter(int chapter) const {
    int start, end;
    getStartEndLevelWithChapter(chapter, start, end);
    return start;
}

void CDataGame::getStartEndLevelWithChapter(int chapter, int& start, int& end) const {
    start = end = 0;
    if (chapter < 1 || chapter > getTotalChapterNum()) return;
    end = s_lastLevels[chapter - 1];
    start = end - NumberInChapterList[chapter - 1] + 1;
}

int CDataGame::getTotalLevelWithChapter(int chapter) const {
    return chapter < 1 || chapter > getTotalChapterNum() ? 0 : NumberInChapterList[chapter - 1];
}
