/*
 * Gathers a frame's quads, already moved to their world places, into batches that keep the drawing
 * order wherever quads may overlap. A frame starts with begin; then add and the clip calls come in
 * drawing order, and collect at last lays the quads of each batch side by side. The open clips are
 * a stack of numbers into m_clips, whose entries outlive a pop because batches refer to them by
 * number until the next begin.
 */
#include "engine/batches.h"

#include <algorithm>
#include <bit>

#include "base/log.h"

namespace engine {

namespace {

constexpr int kLookBack = 32; // batches

Rect common(const Rect& a, const Rect& b) {
    const float left = std::max(a.minX(), b.minX()), bottom = std::max(a.minY(), b.minY());
    return {left, bottom, std::max(0.0f, std::min(a.maxX(), b.maxX()) - left),
            std::max(0.0f, std::min(a.maxY(), b.maxY()) - bottom)};
}

bool touches(const Rect& a, const Rect& b) {
    return a.minX() < b.maxX() && b.minX() < a.maxX() && a.minY() < b.maxY() && b.minY() < a.maxY();
}

// Place 960 in an extent of 1920 with 32 cells gives 16. Places outside the view land in the cells
// at its edge.
int cell(float place, float extent, int cells) {
    const auto last = static_cast<float>(cells - 1); // far places are beyond what an int holds
    return static_cast<int>(std::clamp(place / extent * static_cast<float>(cells), 0.0f, last));
}

} // namespace

void Batches::begin(const Rect& view) {
    m_view = view;
    m_quads.clear();
    m_runs.clear();
    m_batches.clear();
    m_clips.assign(1, Clip{.cut = view});
    m_open.assign(1, 0);
    m_usedBits = 0;
}

bool Batches::sees(const Rect& worldBox) const {
    return touches(worldBox, top().cut);
}

// Moves the corners in its own copy at the end of m_quads, so the caller's stay as they were. When
// the box around them misses the cut, the copy is dropped again.
void Batches::add(const Paint& paint, const Quad* quads, size_t count, const Affine& world) {
    if (count == 0) return;
    const auto first = static_cast<uint32_t>(m_quads.size());
    m_quads.insert(m_quads.end(), quads, quads + count);
    Vec2 low = world.apply(Vec2{quads[0][0].x, quads[0][0].y}), high = low;
    for (size_t i = first; i < m_quads.size(); ++i)
        for (Vertex& corner : m_quads[i]) {
            const Vec2 place = world.apply(Vec2{corner.x, corner.y});
            corner.x = place.x;
            corner.y = place.y;
            low = {std::min(low.x, place.x), std::min(low.y, place.y)};
            high = {std::max(high.x, place.x), std::max(high.y, place.y)};
        }
    const Rect box(low, {high.x - low.x, high.y - low.y});
    if (!sees(box)) {
        m_quads.resize(first);
        return;
    }
    // Both blends may share a batch, as batchFor does not compare them. Quads of a mask keep their
    // alpha, which a threshold needs.
    if (paint.blend == Blend::Additive && !top().writes) // what has no alpha takes nothing away
        for (size_t i = first; i < m_quads.size(); ++i)
            for (Vertex& corner : m_quads[i])
                corner.colour.a = 0;

    const Cells cells = cellsOf(box);
    Batch& batch = batchFor(paint, cells);
    for (int row = cells.firstRow; row <= cells.lastRow; ++row)
        batch.covers[row] |= cells.columns;

    const auto added = static_cast<uint32_t>(count);
    batch.count += added;
    if (batch.lastRun >= 0 && m_runs[batch.lastRun].first + m_runs[batch.lastRun].count == first) {
        m_runs[batch.lastRun].count += added;
        return;
    }
    const int run = static_cast<int>(m_runs.size());
    m_runs.push_back({first, added});
    (batch.lastRun < 0 ? batch.firstRun : m_runs[batch.lastRun].next) = run;
    batch.lastRun = run;
}

// Both ends count, so the smallest box still covers one cell. Left 2 and right 4 give 0xffffffff
// >> 29 = 7, shifted by 2 to 28: bits 2, 3 and 4.
Batches::Cells Batches::cellsOf(const Rect& box) const {
    const int left = cell(box.minX() - m_view.minX(), m_view.size.width, Batch::kColumns);
    const int right = cell(box.maxX() - m_view.minX(), m_view.size.width, Batch::kColumns);
    return {cell(box.minY() - m_view.minY(), m_view.size.height, Batch::kRows),
            cell(box.maxY() - m_view.minY(), m_view.size.height, Batch::kRows),
            (0xffffffffu >> (31 - (right - left))) << left};
}

// Goes back from the newest batch until one fits or a picture in the way covers one of the same
// cells. Giving up after kLookBack batches bounds the cost and merely starts a new batch.
Batch& Batches::batchFor(const Paint& paint, const Cells& cells) {
    const int clip = m_open.back();
    // A mask of whole pictures looks at none of them, so it needs no texture.
    const bool plain = top().writes && top().threshold < 0;
    Texture2D* texture = plain ? nullptr : paint.texture;
    Material* material = plain ? nullptr : paint.material;

    const size_t oldest = m_batches.size() > kLookBack ? m_batches.size() - kLookBack : 0;
    for (size_t i = m_batches.size(); i > oldest; --i) {
        Batch& batch = m_batches[i - 1];
        if (!batch.clears && batch.texture == texture && batch.material == material && batch.clip == clip) {
            // A mixed batch falls to group 0; otherwise later quads of its first group would pass
            // it without the test of cells below.
            if (batch.group != paint.group) batch.group = 0;
            return batch;
        }
        if (paint.group != 0 && batch.group == paint.group) continue;
        bool covered = false;
        for (int row = cells.firstRow; row <= cells.lastRow && !covered; ++row)
            covered = (batch.covers[row] & cells.columns) != 0;
        if (covered && !m_clips[batch.clip].writes) break;
    }
    Batch& batch = newBatch();
    batch.texture = texture;
    batch.material = material;
    batch.group = paint.group;
    return batch;
}

Batch& Batches::newBatch() {
    Batch& batch = m_batches.emplace_back();
    // The array has no initial value, and stray bits would look like pictures in the way.
    batch.covers.fill(0);
    batch.clip = m_open.back();
    return batch;
}

void Batches::push(const Clip& clip) {
    m_open.push_back(static_cast<int>(m_clips.size()));
    m_clips.push_back(clip);
}

void Batches::pushCut(const Rect& worldBox) {
    Clip clip = top();
    clip.cut = common(clip.cut, worldBox);
    clip.cuts = true;
    push(clip);
}

void Batches::beginMask(float threshold) {
    Clip clip = top();
    // Takes the bit above those that the clips around it use: with mask 3 the width is 2, so the
    // bit is 4.
    const int level = std::bit_width(static_cast<unsigned>(clip.mask | clip.writes));
    if (level > 7) logOnce("clips", "more than eight clips inside each other");
    const auto bit = static_cast<uint8_t>(1u << std::min(level, 7));
    // What an earlier mask of this frame left in the bit must go before it serves again; a first
    // use needs no clearing.
    if (m_usedBits & bit) newBatch().clears = bit;
    m_usedBits |= bit;
    clip.writes = bit;
    clip.threshold = threshold;
    push(clip);
}

// Expects the clip of beginMask on top and puts the one for the limited pictures in its place, so
// one popClip ends both. An inverted mask on bit 2 inside a plain one on bit 1 gives mask 3 and
// value 1.
void Batches::endMask(bool inverted) {
    const uint8_t bit = top().writes;
    m_open.pop_back();
    Clip clip = top();
    clip.mask |= bit;
    if (!inverted) clip.value |= bit;
    push(clip);
}

void Batches::popClip() {
    if (m_open.size() > 1) m_open.pop_back();
}

const std::vector<Quad>& Batches::collect() {
    m_collected.clear();
    m_collected.reserve(m_quads.size());
    for (Batch& batch : m_batches) {
        batch.first = static_cast<uint32_t>(m_collected.size());
        for (int run = batch.firstRun; run >= 0; run = m_runs[run].next) {
            const auto from = m_quads.begin() + m_runs[run].first;
            m_collected.insert(m_collected.end(), from, from + m_runs[run].count);
        }
    }
    return m_collected;
}

int Batches::draws() const {
    return static_cast<int>(std::ranges::count_if(m_batches, [](const Batch& b) { return b.count > 0; }));
}

} // namespace engine
