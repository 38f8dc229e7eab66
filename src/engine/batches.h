#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/renderer.h"

namespace engine {

// What limits quads: an upright rectangle, and bits of the stencil. The quads of a mask write such a bit
// themselves.
struct Clip {
    Rect cut; // in units
    bool cuts = false;
    uint8_t mask = 0, value = 0; // the stencil's bits that count, and what they must be
    uint8_t writes = 0;          // the bit that this mask sets; 0 = a picture for the eye
    float threshold = -1;        // for masks
};

// Quads that go to the card together, or the clearing of a bit of the stencil.
struct Batch {
    Texture2D* texture = nullptr;
    Material* material = nullptr;
    uint64_t group = 0;
    int clip = 0;
    uint8_t clears = 0;
    int firstRun = -1, lastRun = -1;
    uint32_t first = 0, count = 0; // place in the frame's quads, once they are collected

    static constexpr int kColumns = 32, kRows = 128;
    std::array<uint32_t, kRows> covers; // where on the screen it draws: a bit for each cell
};

// Sorts the quads of a frame into few batches. A quad joins an earlier batch when nothing that was drawn
// since covers its place, so the frame looks as if each had been drawn in turn.
class Batches {
public:
    void begin(const Rect& view);
    void add(const Paint& paint, const Quad* quads, size_t count, const Affine& world);
    bool sees(const Rect& worldBox) const;

    void pushCut(const Rect& worldBox);
    void beginMask(float threshold);
    void endMask(bool inverted);
    void popClip();
    bool drawsMask() const { return top().writes != 0; }

    // The quads of all batches, one batch after the other.
    const std::vector<Quad>& collect();
    const std::vector<Batch>& all() const { return m_batches; }
    const Clip& clip(int number) const { return m_clips[number]; }
    int draws() const; // batches with quads

private:
    struct Run { // neighbouring quads of one batch, in the order of their coming
        uint32_t first = 0, count = 0;
        int next = -1;
    };
    struct Cells {
        int firstRow = 0, lastRow = 0;
        uint32_t columns = 0;
    };

    const Clip& top() const { return m_clips[m_open.back()]; }
    void push(const Clip& clip);
    Cells cellsOf(const Rect& box) const;
    Batch& batchFor(const Paint& paint, const Cells& cells);
    Batch& newBatch();

    Rect m_view;
    std::vector<Quad> m_quads, m_collected;
    std::vector<Run> m_runs;
    std::vector<Batch> m_batches;
    std::vector<Clip> m_clips;
    std::vector<int> m_open; // the clips around what comes next
    uint8_t m_usedBits = 0;
};

} // namespace engine
