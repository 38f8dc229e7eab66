#include "ui/nodes/Weak.h"

namespace ui {

NodeToken* NodeToken::of(engine::Node* node) {
    if (!node) return nullptr;
    for (const auto& attachment : node->attachments())
        if (auto* token = dynamic_cast<NodeToken*>(attachment.get())) return token;
    auto* token = engine::make<NodeToken>();
    node->attach(token);
    return token;
}

} // namespace ui
