#pragma once

#include <map>
#include <string>

// The identity of this device for the game server and the Java side, and events that nobody collects.
class DKCountly {
public:
    using Segmentation = std::map<std::string, std::string>;

    // Never empty, and the same on every call; from any thread.
    static std::string getOpenUDID();

    static void StartLevel(int, int, const std::string&) {}
    static void VictoryLevel(int, int, const std::string&) {}
    static void DefeatLevel(int, int, const std::string&) {}
    static void RecordEvent(const std::string&, int) {}
    static void RecordEvent(const std::string&, int, double) {}
    static void RecordEvent(const std::string&, const Segmentation&) {}
    static void RecordEvent(const std::string&, const Segmentation&, int, double) {}
    static void RecordEvent(const std::string&, const Segmentation&, int, double, double) {}
};

// Where the game's screens report events of play. StatisticManager and the analytics services carry
// those that leave the device.
class DKStatistics {
public:
    static void StartLevel(int level, int number, const std::string& prefix) {
        DKCountly::StartLevel(level, number, prefix);
    }
    static void VictoryLevel(int level, int number, const std::string& prefix) {
        DKCountly::VictoryLevel(level, number, prefix);
    }
    static void DefeatLevel(int level, int number, const std::string& prefix) {
        DKCountly::DefeatLevel(level, number, prefix);
    }
    static void Event(const std::string&) {}
};
