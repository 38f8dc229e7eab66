#include "base/inflate.h"

#include <zlib.h>

namespace engine {

std::optional<std::string> inflated(std::string_view packed, size_t most) {
    constexpr int kEitherFormat = 32;
    z_stream stream{};
    if (inflateInit2(&stream, MAX_WBITS + kEitherFormat) != Z_OK) return std::nullopt;
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    stream.avail_in = static_cast<uInt>(packed.size());

    std::string plain;
    char part[16384];
    int state = Z_OK;
    while (state == Z_OK && plain.size() <= most) {
        stream.next_out = reinterpret_cast<Bytef*>(part);
        stream.avail_out = sizeof part;
        state = inflate(&stream, Z_NO_FLUSH);
        plain.append(part, sizeof part - stream.avail_out);
    }
    inflateEnd(&stream);
    if (state != Z_STREAM_END || plain.size() > most) return std::nullopt;
    return plain;
}

} // namespace engine
