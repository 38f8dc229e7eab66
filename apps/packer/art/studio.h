#pragma once

#include "cache.h"
#include "catalogue.h"

// Makes the files that a catalogue describes. All of it throws an Error that names the line at fault.
namespace art {

using Files = std::map<std::string, std::string>; // contents by their names in the pack

Files makeSingle(const Picture& picture, Cache& cache);
Files makeTexture(const std::string& name, const Texture& texture, Cache& cache);
Files makeSound(const Sound& sound, Cache& cache);

void writeArt(const Catalogue& catalogue, const std::filesystem::path& pack, Cache& cache);

// The pictures whose name or place holds `filter`, with names and sizes, as one or more PNG files: the
// second has "-2" in its name. Answers the files.
Words writeContactSheets(const Catalogue& catalogue, const std::string& filter,
                         const std::filesystem::path& file);

} // namespace art
