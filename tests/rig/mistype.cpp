#include "tests/rig/mistype.h"

#include <random>

#include "standin/Wire.h"

using standin::Json;

namespace rig {

namespace {

// Never into a lie that nobody can notice: [] and {} may stand for each other, and a number for a text.
void mistype(Json& value, std::mt19937& random) {
    const auto visit = [&random](Json& inner) {
        if (random() % 12 != 0) return mistype(inner, random);
        const Json full = inner.isObject() ? Json::list({Json::list()}) : Json({{"seven", 7}});
        inner = inner.isText() || random() % 2 == 0 ? full : Json("seven");
    };
    for (const auto& [key, inner] : value.members())
        visit(value[key]);
    if (value.size() == 0) return;
    for (Json& item : value.items())
        visit(item);
}

} // namespace

std::string mistype(const std::string& body, uint32_t seed) {
    Json reply = Json::parse(standin::unpackReply(body));
    if (reply.isNull()) return body;
    std::mt19937 random(seed);
    mistype(reply, random);
    return reply.write();
}

} // namespace rig
