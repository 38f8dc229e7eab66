#pragma once

#include <cstdlib>
#include <string>
#include <utility>

// One award: plain goods, or a gift box with a look of its own.
struct StrAwardBox {
    int boxType = 0; // 0: plain goods
    int boxId = 0;
    std::string award;

    // The server names a look by type and id, "3_7"; any other text means plain goods.
    static StrAwardBox withLook(const std::string& look, std::string award) {
        const size_t cut = look.find('_');
        if (cut == std::string::npos) return {0, 0, std::move(award)};
        return {std::atoi(look.c_str()), std::atoi(look.c_str() + cut + 1), std::move(award)};
    }
};
