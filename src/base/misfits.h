#pragma once

#include <rapidjson/fwd.h>

// Whoever reads JSON from outside gets a default in place of a value of another type. Here one learns
// afterwards that there was such a value.
namespace engine::json {

// Answers `usable`, and notes it when a value is there but of no use to its reader. All readers of json.h do
// so.
bool fits(const rapidjson::Value& value, bool usable);
bool takeMisfit(); // whether there was one since the last call, on this thread

} // namespace engine::json
