/*
 * Puts the source and build folders, compiled in as string literals, before a path.
 */
#include "apps/folders.h"

std::string inProject(const std::string& path) {
    return CMAKE_SOURCE_DIR "/" + path;
}

std::string inBuild(const std::string& path) {
    return CMAKE_BINARY_DIR "/" + path;
}
