#include "core/Screens.h"

#include <vector>

namespace {

std::vector<Screens*>& living() {
    static auto* const all = new std::vector<Screens*>; // managers may still knock while the process ends
    return *all;
}

} // namespace

Screens::Screens() {
    living().push_back(this);
}

Screens::~Screens() {
    std::erase(living(), this);
}

Screens& screens() {
    return living().empty() ? *new Screens : *living().back();
}
