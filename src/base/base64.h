#pragma once

#include <string>

// Standard alphabet, "=" at the end, no line breaks.
std::string base64_encode(const unsigned char* data, unsigned int len);
// Up to the first character outside the alphabet; the padding may be missing.
std::string base64_decode(const std::string& text);
