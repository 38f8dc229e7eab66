/*
 * Keeps a list of words grouped by length and searches texts for them. Words and texts both pass
 * through String2Upper, which makes the comparison blind to case. The first getInstance loads the
 * list; checkWord then only reads it.
 */
#include "core/text/DirtyWordsManager.h"

#include "base/files.h"
#include "base/log.h"
#include "core/text/Text.h"

DirtyWordsManager* DirtyWordsManager::getInstance() {
    static DirtyWordsManager* const instance = [] {
        auto* manager = new DirtyWordsManager;
        manager->loadData("DirtyWords.txt");
        return manager;
    }();
    return instance;
}

void DirtyWordsManager::loadData(const std::string& fileName) {
    std::vector<std::string> words;
    dk::split(dk::String2Upper(engine::Files::readText(fileName)), words, "\n");
    // An empty word would be found in every text and forbid them all.
    for (std::string& word : words)
        if (!word.empty()) m_words[word.size()].push_back(std::move(word));
    engine::logLine("敏感词库解析成功！");
}

bool DirtyWordsManager::checkWord(const std::string& text) const {
    // The added spaces let " ANN " match at either end of a text: "ann" is refused, "annette" is
    // not.
    const std::string searched = " " + dk::String2Upper(text) + " ";
    for (const auto& [length, words] : m_words) {
        // The map is ordered by length, so all words that follow are too long as well.
        if (length > searched.size()) break;
        for (const std::string& word : words)
            if (searched.find(word) != std::string::npos) return false;
    }
    return true;
}
