#pragma once

#include <utility>

// A plain field with its getter and setter. They are virtual because a part of a two-by-two item may
// answer for the whole block; classes that nobody derives from are final, so there a call costs nothing.
#define BOARD_FIELD(Type, Name, Initial)                                                                     \
private:                                                                                                     \
    Type m_##Name = Initial;                                                                                 \
                                                                                                             \
public:                                                                                                      \
    virtual Type get##Name() const {                                                                         \
        return m_##Name;                                                                                     \
    }                                                                                                        \
    virtual void set##Name(Type value) {                                                                     \
        m_##Name = std::move(value);                                                                         \
    }
