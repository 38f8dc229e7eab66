#pragma once

#include <cstdint>

#include <rapidjson/fwd.h>

// Whoever reads JSON from outside gets a default in place of a value of another type. Here one learns
// afterwards that there was such a value:
//
//     const json::Misfits misfits;
//     readAll(reply);
//     if (misfits.any()) askAgain();
namespace engine::json {

// Answers `usable`, and notes it when a value is there but of no use to its reader. All readers of json.h do
// so.
bool fits(const rapidjson::Value& value, bool usable);

class Misfits {
public:
    Misfits();
    bool any() const; // since this object was made, on its thread

private:
    uint64_t m_before;
};

} // namespace engine::json
