/*
 * Between begin() and end() quads, clips and masks are only recorded in Batches. end() sends all
 * quads to the graphics card in one buffer, and drawAll() goes through the batches, changing clip
 * and program only where they differ from the batch before. Upright clips become scissor boxes;
 * turned ones and masks are written into bits of the stencil buffer. The OpenGL objects belong to
 * one context, so startContext() has to run for each new one; without a context end() only counts.
 */
#include "engine/renderer.h"

#include <GLES2/gl2.h>

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <cstring>
#include <vector>

#include "base/log.h"
#include "engine/batches.h"
#include "engine/image.h"
#include "engine/program.h"
#include "engine/texture.h"

namespace engine {

namespace {

constexpr uint32_t kQuadsADraw = 16384; // as many as 16-bit indices reach

int g_context = 0; // the number of the one that is current; 0 = none
// Only counts up, so no context gets the number of an earlier one.
int g_contexts = 0;

// True without rotation and at quarter turns, where a box keeps its sides parallel to the screen;
// a scissor box can cut nothing else.
bool upright(const Affine& m) {
    constexpr float kFlat = 0.0001f;
    return (std::abs(m.b) < kFlat && std::abs(m.c) < kFlat) ||
           (std::abs(m.a) < kFlat && std::abs(m.d) < kFlat);
}

} // namespace

// The blend function in drawAll() adds the source colour unscaled, so alpha has to be in it
// already. Adding 127 rounds to the nearest: 255 at alpha 128 gives 32767 / 255 = 128.
Color4B premultiplied(Color3B colour, uint8_t alpha) {
    const auto share = [alpha](uint8_t c) { return static_cast<uint8_t>((c * alpha + 127) / 255); };
    return {share(colour.r), share(colour.g), share(colour.b), alpha};
}

// What is recorded for the frame, together with the OpenGL names of the present context.
struct Renderer::State {
    Batches batches;
    // view is the part of the world that is shown, pixels the area of the window it fills.
    Rect view{0, 0, 1, 1}, pixels;
    Color4B ground;
    Counters counters;

    uint32_t normal = 0, mask = 0, corners = 0, indices = 0;
    uint32_t program = 0; // the one in use
    Ptr<Texture2D> white; // for quads of plain colour

    void makeIndices();
    void drawAll();
    void draw(const Batch& batch);
    void useClip(const Clip& clip);
    void useProgram(const Batch& batch, const Clip& clip);
    void useView(uint32_t which);
    void useMaterial(const Material& material);
    void cutTo(const Rect& box);
};

Renderer::Renderer()
    : m_state(std::make_unique<State>()) {}

// Stands here because State is incomplete in the header, and unique_ptr needs its full type to
// delete it.
Renderer::~Renderer() = default;

int Renderer::context() {
    return g_context;
}

// The context must already be current when this is called. False when one of the two programs did
// not build.
bool Renderer::startContext() {
    g_context = ++g_contexts;
    State& s = *m_state;
    s.normal = Program::build("normal", Program::normalVertex(), Program::normalFragment());
    s.mask = Program::build("mask", Program::normalVertex(), Program::maskFragment());
    glGenBuffers(1, &s.corners);
    glGenBuffers(1, &s.indices);
    s.makeIndices();
    s.white = make<Texture2D>(Image::create(1, 1, {255, 255, 255}).get());
    return s.normal && s.mask;
}

void Renderer::endContext() {
    g_context = 0;
}

void Renderer::State::makeIndices() {
    std::vector<uint16_t> all(size_t(kQuadsADraw) * 6);
    // Corners come as bottom left, bottom right, top left, top right; the two triangles share the
    // side from 1 to 2.
    constexpr int kCorners[6] = {0, 1, 2, 2, 1, 3};
    // Quad 1 gets 4, 5, 6, 6, 5, 7. The last quad ends at 16383 * 4 + 3 = 65535, the highest index
    // of 16 bits.
    for (size_t i = 0; i < all.size(); ++i)
        all[i] = static_cast<uint16_t>(i / 6 * 4 + kCorners[i % 6]);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(all.size() * sizeof all[0]), all.data(),
                 GL_STATIC_DRAW);
}

void Renderer::begin(const Rect& view, const Rect& pixels, Color4B ground) {
    m_state->view = view;
    m_state->pixels = pixels;
    m_state->ground = ground;
    m_state->batches.begin(view);
}

void Renderer::quads(const Paint& paint, const Quad* quads, size_t count, const Affine& world) {
    m_state->batches.add(paint, quads, count, world);
}

void Renderer::rectangle(const Rect& local, Color4B colour, const Affine& world, Blend blend) {
    const Color4B c = premultiplied(colour.rgb(), colour.a);
    // v is 1 at the bottom and 0 at the top, since the rows of an image start at the top.
    const Quad quad{{{local.minX(), local.minY(), 0, 1, c},
                     {local.maxX(), local.minY(), 1, 1, c},
                     {local.minX(), local.maxY(), 0, 0, c},
                     {local.maxX(), local.maxY(), 1, 0, c}}};
    quads({.blend = blend}, &quad, 1, world);
}

bool Renderer::sees(const Rect& worldBox) const {
    return m_state->batches.sees(worldBox);
}

// Both ways open one clip, which popClip() ends. For the stencil the threshold of -1 makes
// useProgram() take the normal program, so the whole rectangle counts and its colour does not
// matter.
void Renderer::pushClip(const Rect& local, const Affine& world) {
    if (upright(world)) return m_state->batches.pushCut(world.apply(local));
    beginMask(-1);
    rectangle(local, {}, world);
    endMask(false);
}

void Renderer::beginMask(float threshold) {
    m_state->batches.beginMask(threshold);
}
void Renderer::endMask(bool inverted) {
    m_state->batches.endMask(inverted);
}
void Renderer::popClip() {
    m_state->batches.popClip();
}
bool Renderer::drawsMask() const {
    return m_state->batches.drawsMask();
}

void Renderer::end() {
    State& s = *m_state;
    // Has to come before the counters are read and the buffer is filled, since both use the
    // collected quads.
    const std::vector<Quad>& quads = s.batches.collect();
    s.counters = {s.batches.draws(), static_cast<int>(quads.size())};
    if (!g_context) return;
    glBindBuffer(GL_ARRAY_BUFFER, s.corners);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(quads.size() * sizeof(Quad)), quads.data(),
                 GL_STREAM_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, s.indices);
    s.drawAll();
}

void Renderer::State::drawAll() {
    const auto part = [](uint8_t c) { return static_cast<float>(c) / 255; };
    // glClear obeys the scissor box and both masks, and the last frame may have left them
    // narrowed. They are opened first, or parts of the old picture would stay.
    glDisable(GL_SCISSOR_TEST);
    glColorMask(1, 1, 1, 1);
    glStencilMask(0xff);
    glClearColor(part(ground.r), part(ground.g), part(ground.b), part(ground.a));
    glClearStencil(0);
    glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    glViewport(static_cast<int>(pixels.minX()), static_cast<int>(pixels.minY()),
               static_cast<int>(pixels.size.width), static_cast<int>(pixels.size.height));
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    for (const int attribute : {Program::kPlace, Program::kTexture, Program::kColour})
        glEnableVertexAttribArray(attribute);

    // Forces the first batch to choose its program anew, which also gives it the view of this
    // frame.
    program = 0;
    int clip = -1;
    for (const Batch& batch : batches.all()) {
        if (batch.clip != clip) useClip(batches.clip(clip = batch.clip));
        if (batch.clears) {
            // Only the bits in clears go to 0, so other masks stay. The clip was set before, so
            // its scissor box limits this too.
            glStencilMask(batch.clears);
            glClear(GL_STENCIL_BUFFER_BIT);
            // The stencil mask is changed now, so the next batch must set its clip again, even the
            // same one.
            clip = -1;
        } else if (batch.count > 0) {
            useProgram(batch, batches.clip(batch.clip));
            draw(batch);
        }
    }
}

void Renderer::State::useClip(const Clip& clip) {
    (clip.cuts ? glEnable : glDisable)(GL_SCISSOR_TEST);
    if (clip.cuts) cutTo(clip.cut);

    // A clip that writes draws a mask: it changes only the stencil, not the picture.
    const bool seen = clip.writes == 0;
    glColorMask(seen, seen, seen, seen);
    glStencilMask(clip.writes);
    if (clip.mask || clip.writes) {
        glEnable(GL_STENCIL_TEST);
        // Only the bits in mask are compared, so a new mask is written just inside the ones around
        // it. With value 1, mask 1 and writes 2, pixels that hold 1 pass and become 3. With mask 0
        // every pixel passes, but the test must be on for anything to be written.
        glStencilFunc(GL_EQUAL, clip.value | clip.writes, clip.mask);
        glStencilOp(GL_KEEP, GL_KEEP, seen ? GL_KEEP : GL_REPLACE);
    } else {
        glDisable(GL_STENCIL_TEST);
    }
}

void Renderer::State::cutTo(const Rect& box) {
    const float scaleX = pixels.size.width / view.size.width, scaleY = pixels.size.height / view.size.height;
    const auto column = [&](float x) { return std::lround(pixels.minX() + (x - view.minX()) * scaleX); };
    const auto row = [&](float y) { return std::lround(pixels.minY() + (y - view.minY()) * scaleY); };
    // Rounds the edges, not the size, so that neighbouring boxes meet without a gap. At a scale of
    // 1.5 the boxes 0 to 1 and 1 to 2 become pixels 0 to 2 and 2 to 3.
    const auto left = static_cast<int>(column(box.minX())), bottom = static_cast<int>(row(box.minY()));
    glScissor(left, bottom, static_cast<int>(column(box.maxX())) - left,
              static_cast<int>(row(box.maxY())) - bottom);
}

void Renderer::State::useProgram(const Batch& batch, const Clip& clip) {
    // A mask with a negative threshold takes the normal program, for its whole shape counts.
    const bool masks = clip.writes && clip.threshold >= 0;
    const uint32_t custom = batch.material && !clip.writes ? Program::of(*batch.material) : 0;
    // A material has no say while a mask is written, and one without a program falls back to the
    // normal one.
    const uint32_t wanted = masks ? mask : custom ? custom : normal;
    if (wanted != program) {
        glUseProgram(wanted);
        program = wanted;
        useView(wanted);
    }
    // Set for each batch, because two with the same program may differ in threshold or material.
    if (masks) glUniform1f(glGetUniformLocation(mask, "u_threshold"), clip.threshold);
    if (custom) useMaterial(*batch.material);
}

void Renderer::State::useView(uint32_t which) {
    const float x = 2 / view.size.width, y = 2 / view.size.height;
    // Column by column: maps view to -1 to 1 on both axes. A view from 0 to 800 has x = 0.0025, so
    // 800 lands at 2 - 1 = 1.
    const float matrix[16] = {x, 0, 0, 0, 0, y, 0, 0, 0, 0, 1, 0, -view.minX() * x - 1, -view.minY() * y - 1,
                              0, 1};
    glUniformMatrix4fv(glGetUniformLocation(which, "u_view"), 1, GL_FALSE, matrix);
    glUniform1i(glGetUniformLocation(which, "u_texture"), 0);
}

// glUniform writes to the program in use, so useProgram() must have chosen it before. A name that
// the program lacks gives place -1, which OpenGL ignores.
void Renderer::State::useMaterial(const Material& material) {
    for (const auto& [name, number] : material.numbers()) {
        const int place = glGetUniformLocation(program, name.c_str());
        const float* v = number.values.data();
        if (number.count == 1) glUniform1fv(place, 1, v);
        if (number.count == 2) glUniform2fv(place, 1, v);
        if (number.count == 3) glUniform3fv(place, 1, v);
        if (number.count == 4) glUniform4fv(place, 1, v);
    }
    int unit = 0;
    for (const auto& [name, texture] : material.textures()) {
        if (!texture) continue;
        // Counts from 1, since unit 0 is for the batch's own texture.
        glActiveTexture(GL_TEXTURE0 + ++unit);
        texture->handle();
        glUniform1i(glGetUniformLocation(program, name.c_str()), unit);
    }
    // draw() calls handle() for the batch's texture next, and that has to happen with unit 0
    // active.
    glActiveTexture(GL_TEXTURE0);
}

void Renderer::State::draw(const Batch& batch) {
    (batch.texture ? batch.texture : white.get())->handle();
    // A long batch goes in pieces: 20000 quads make 16384 and 3616. The indices start at 0 each
    // time, so the attribute pointers move on instead.
    for (uint32_t done = 0; done < batch.count; done += kQuadsADraw) {
        const uint32_t now = std::min(batch.count - done, kQuadsADraw);
        const size_t from = size_t(batch.first + done) * sizeof(Quad);
        // With a buffer bound, OpenGL reads these pointers as byte offsets into it.
        const auto at = [from](size_t field) { return reinterpret_cast<const void*>(from + field); };
        constexpr GLsizei kStep = sizeof(Vertex);
        glVertexAttribPointer(Program::kPlace, 2, GL_FLOAT, GL_FALSE, kStep, at(offsetof(Vertex, x)));
        glVertexAttribPointer(Program::kTexture, 2, GL_FLOAT, GL_FALSE, kStep, at(offsetof(Vertex, u)));
        // GL_TRUE turns the bytes 0 to 255 into 0 to 1.
        glVertexAttribPointer(Program::kColour, 4, GL_UNSIGNED_BYTE, GL_TRUE, kStep,
                              at(offsetof(Vertex, colour)));
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(now * 6), GL_UNSIGNED_SHORT, nullptr);
    }
}

// Null without a context. The area is the one given to the last begin().
Ptr<Image> Renderer::readBack() const {
    if (!g_context) return nullptr;
    const Rect& area = m_state->pixels;
    Ptr<Image> image = Image::create(static_cast<int>(area.size.width), static_cast<int>(area.size.height));
    const size_t row = size_t(image->width()) * 4;
    Bytes upsideDown(image->bytes());
    glReadPixels(static_cast<int>(area.minX()), static_cast<int>(area.minY()), image->width(),
                 image->height(), GL_RGBA, GL_UNSIGNED_BYTE, upsideDown.data());
    // OpenGL gives the bottom row first, an image starts with the top one.
    for (int y = 0; y < image->height(); ++y)
        std::memcpy(image->pixels() + y * row, upsideDown.data() + (image->height() - 1 - y) * row, row);
    uint8_t* const end = image->pixels() + image->bytes();
    for (uint8_t* pixel = image->pixels(); pixel < end; pixel += 4)
        pixel[3] = 255;
    return image;
}

// Those of the last end(), not of what is being recorded now.
Renderer::Counters Renderer::counters() const {
    return m_state->counters;
}

} // namespace engine
