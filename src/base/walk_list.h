#pragma once

#include <algorithm>
#include <cstddef>
#include <utility>
#include <vector>

namespace engine {

// A list whose entries may leave and join while it is being walked, also in walks inside walks.
// Leavers are blanked out at once and tidied up after the outermost walk; joiners wait for the next
// walk. T is a pointer-like type whose default value means "gone".
template <class T>
class WalkList {
public:
    void add(T entry) { m_entries.push_back(std::move(entry)); }

    template <class Match>
    void removeIf(Match match) {
        for (T& entry : m_entries)
            if (entry != T{} && match(entry)) {
                entry = T{};
                m_blanks = true;
            }
        tidy();
    }
    void remove(const T& entry) {
        removeIf([&](const T& other) { return other == entry; });
    }

    template <class Match>
    T find(Match match) const {
        for (const T& entry : m_entries)
            if (entry != T{} && match(entry)) return entry;
        return T{};
    }

    // Calls `visit` with a copy of each entry that is still there when its turn comes.
    template <class Visit>
    void walk(Visit visit) {
        const Walk inside(*this);
        const size_t count = m_entries.size();
        for (size_t i = 0; i < count; ++i)
            if (T entry = m_entries[i]; entry != T{}) visit(entry);
    }

    // Equal entries keep their order. Not while the list is being walked.
    template <class Less>
    void sort(Less less) {
        std::stable_sort(m_entries.begin(), m_entries.end(), less);
    }

    bool empty() const {
        for (const T& entry : m_entries)
            if (entry != T{}) return false;
        return true;
    }
    size_t slots() const { return m_entries.size(); } // blanks included

private:
    struct Walk {
        explicit Walk(WalkList& list)
            : m_list(list) {
            ++m_list.m_walks;
        }
        ~Walk() {
            --m_list.m_walks;
            m_list.tidy();
        }
        WalkList& m_list;
    };

    void tidy() {
        if (m_walks > 0 || !m_blanks) return;
        std::erase_if(m_entries, [](const T& entry) { return entry == T{}; });
        m_blanks = false;
    }

    std::vector<T> m_entries;
    int m_walks = 0;
    bool m_blanks = false;
};

} // namespace engine
