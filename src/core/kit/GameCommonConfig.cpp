/*
 * Reads the game's settings from a JSON file once, on first use, and hands them out only if the
 * whole set was read. The constructor fills the fields through typed readers, and GetInstance
 * turns a failed load into null.
 */
#include "core/kit/GameCommonConfig.h"

#include "base/files.h"
#include "base/json.h"
#include "core/Logger.h"

namespace Common {

namespace {

using engine::json::Value;

// Strict on purpose: a switch of the wrong type must not read as its default.
bool read(const Value& value, std::string& out) {
    if (!value.IsString()) return false;
    out.assign(value.GetString(), value.GetStringLength());
    return true;
}
bool read(const Value& value, int& out) {
    if (!value.IsInt()) return false;
    out = value.GetInt();
    return true;
}
bool read(const Value& value, bool& out) {
    if (!value.IsBool()) return false;
    out = value.GetBool();
    return true;
}

} // namespace

const GameCommonConfig* GameCommonConfig::GetInstance() {
    // A failed load is kept as well: the file is not tried again, and callers must check for null
    // each time.
    static const GameCommonConfig instance;
    return instance.m_loaded ? &instance : nullptr;
}

GameCommonConfig::GameCommonConfig() {
    constexpr const char* kFile = "game_info_config.json";
    engine::json::Document document;
    if (!engine::json::parse(engine::Files::readText(kFile), document, kFile)) {
        Logger::log_error("get json data err! error code = %d", 1);
        return;
    }
    const auto get = [&](const char* group, const char* member, auto& out) {
        // The type of the field picks the reader, so changing a field's type also changes what the
        // file must hold.
        return read(engine::json::member(engine::json::member(document, group), member), out);
    };
    // The chain stops at the first member that fails. Fields before it are already filled by then,
    // but m_loaded stays false and nobody gets to see them.
    m_loaded = get("GameTag", "Name", name) && get("GameTag", "ID", id) &&
               get("GameTag", "Version", version) && get("DesignResolution", "Width", designWidth) &&
               get("DesignResolution", "Height", designHeight) && get("Debug", "DebugMode", debugMode) &&
               get("Debug", "DebugInfo", debugInfo) && get("Debug", "DebugPay", debugPay) &&
               get("Debug", "PayResult", payResult) && get("Debug", "DeviceID", deviceId);
}

} // namespace Common
