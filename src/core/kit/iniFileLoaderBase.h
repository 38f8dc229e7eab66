#pragma once

#include <sstream>
#include <string>

namespace Common {

void RemoveCommentingFromLine(std::string& line); // a "/" cuts off the rest as a comment

// Reads a packaged file of parameters, "Width = 100 / a comment", either value by value or word by
// word. At the end of the file both ways give "".
class iniFileLoaderBase {
public:
    explicit iniFileLoaderBase(const std::string& fileName);

    std::string GetNextParameter(); // the value of the next line that says something
    std::string GetNextToken();

    static void GetParameterValueAsString(std::string& line); // leaves the value of a line of name and value

private:
    bool readLine(std::string& line); // the next one without its comment; false at the end

    std::istringstream m_file;
    std::string m_line; // what GetNextToken has left of its line
};

} // namespace Common
