/*
 * Makes a uniquely named directory under the system's temporary folder and removes it with its
 * contents on destruction.
 */
#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

// A fresh folder, gone with the test.
struct TestFolder {
    TestFolder() {
        std::string name = (std::filesystem::temp_directory_path() / "test-XXXXXX").string();
        // mkdtemp() writes the final name in place; if it fails, path stays empty and the
        // destructor removes nothing.
        if (mkdtemp(name.data())) path = name + "/";
    }
    ~TestFolder() {
        if (!path.empty()) std::filesystem::remove_all(path);
    }
    TestFolder(const TestFolder&) = delete;
    TestFolder& operator=(const TestFolder&) = delete;

    std::string path; // ends in "/"
};
