#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/bytes.h"

namespace engine {

// The key-value store of settings, flags and timestamps. A value that was set survives a kill in the
// next instruction: each set appends one record to a journal, which is folded into the main file
// from time to time. From any thread, also before the application exists.
//
// Numbers convert into each other, texts of whole numbers into numbers.
class Settings {
public:
    static bool getBool(std::string_view key, bool otherwise = false);
    static int getInt(std::string_view key, int otherwise = 0);
    static float getFloat(std::string_view key, float otherwise = 0);
    static double getDouble(std::string_view key, double otherwise = 0);
    static std::string getText(std::string_view key, std::string_view otherwise = "");
    static Bytes getBytes(std::string_view key, const Bytes& otherwise = {});

    static void setBool(std::string_view key, bool value);
    static void setInt(std::string_view key, int value);
    static void setFloat(std::string_view key, float value);
    static void setDouble(std::string_view key, double value);
    static void setText(std::string_view key, std::string_view value);
    static void setBytes(std::string_view key, const Bytes& value);

    static bool has(std::string_view key);
    static void remove(std::string_view key);
    static void clear();

    static bool flush();       // folds the journal into the main file; false when that is not on the disk
    static std::string path(); // of the main file
    static void reload();      // as at the next start, for tests

    struct Counters {
        int64_t appends = 0, rewrites = 0;
    };
    static Counters counters();
};

} // namespace engine
