#pragma once

#include <string>

// Tests and tools run on the machine that built them, and find the project there.

/** The path of something in the project's folder. */
std::string inProject(const std::string& path);

/** The path of something in the folder of this build. */
std::string inBuild(const std::string& path);
