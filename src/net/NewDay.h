#pragma once

// A phone keeps the game running for weeks. So a new day begins like a start, and a return after half an hour
// away asks for all that a start asks for. The jobs see to it that the answers come (ServerJobs.cpp).
namespace NewDay {

void check(); // every second

} // namespace NewDay
