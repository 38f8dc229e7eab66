/*
 * Splits a text file, read whole at construction, into values or words. Both ways of reading take
 * lines from the same stream with comments removed, and both cut words with takeWord, but only
 * GetNextToken keeps the rest of a line for its next call.
 */
#include "core/kit/iniFileLoaderBase.h"

#include <algorithm>

#include "base/files.h"

namespace Common {

namespace {

constexpr const char* kDelimiters = " ;=,\r";

// Cuts the first word off the line, with one of the signs that end it.
std::string takeWord(std::string& line) {
    const size_t begin = line.find_first_not_of(kDelimiters);
    if (begin == std::string::npos) {
        line.clear();
        return "";
    }
    const size_t end = line.find_first_of(kDelimiters, begin);
    const std::string word = line.substr(begin, end - begin);
    // Of "Width = 100" this leaves "= 100"; the next call skips the leading signs and finds "100".
    line.erase(0, end == std::string::npos ? end : end + 1);
    return word;
}

} // namespace

void RemoveCommentingFromLine(std::string& line) {
    // Without a "/" find gives npos, which erase would reject by throwing, hence the limit to the
    // line's size.
    line.erase(std::min(line.find('/'), line.size()));
}

iniFileLoaderBase::iniFileLoaderBase(const std::string& fileName)
    : m_file(engine::Files::readText(fileName)) {}

bool iniFileLoaderBase::readLine(std::string& line) {
    if (!std::getline(m_file, line)) return false;
    RemoveCommentingFromLine(line);
    return true;
}

std::string iniFileLoaderBase::GetNextParameter() {
    std::string line;
    while (readLine(line)) {
        // Blank lines are skipped, but a line with only a name ends the search and gives "".
        if (line.find_first_not_of(kDelimiters) == std::string::npos) continue;
        GetParameterValueAsString(line);
        return line;
    }
    return "";
}

std::string iniFileLoaderBase::GetNextToken() {
    do {
        const std::string token = takeWord(m_line);
        if (!token.empty()) return token;
    } while (readLine(m_line));
    return "";
}

void iniFileLoaderBase::GetParameterValueAsString(std::string& line) {
    takeWord(line); // the name
    line = takeWord(line);
}

} // namespace Common
