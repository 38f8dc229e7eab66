#include "engine/texture.h"

#include <GLES2/gl2.h>

#include "engine/counters.h"
#include "engine/renderer.h"

namespace engine {

namespace {
float g_contentScale = 1;
}

float contentScale() {
    return g_contentScale;
}

void setContentScale(float pixelsPerUnit) {
    if (pixelsPerUnit > 0) g_contentScale = pixelsPerUnit;
}

bool Texture2D::init(Image* image, std::string file) {
    if (!image) return false;
    m_image = image;
    m_image->premultiply();
    m_file = std::move(file);
    setPixelSize(image->width(), image->height());
    if (Renderer::context() && m_file.empty()) handle();
    return true;
}

Texture2D::~Texture2D() {
    setPixelSize(0, 0);
    if (m_handle && m_context == Renderer::context()) glDeleteTextures(1, &m_handle);
}

Size Texture2D::size() const {
    return Size{float(m_width), float(m_height)} * (1 / g_contentScale);
}

void Texture2D::setPixelSize(int width, int height) {
    counters.textureBytes += 4 * (int64_t(width) * height - int64_t(m_width) * m_height);
    m_width = width;
    m_height = height;
}

uint32_t Texture2D::handle() {
    if (m_context == Renderer::context()) {
        glBindTexture(GL_TEXTURE_2D, m_handle);
        refresh();
        return m_handle;
    }
    m_context = Renderer::context();
    glGenTextures(1, &m_handle);
    glBindTexture(GL_TEXTURE_2D, m_handle);
    for (const GLenum side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(GL_TEXTURE_2D, side, GL_CLAMP_TO_EDGE);
    for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
    upload();
    return m_handle;
}

void Texture2D::upload() {
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, m_image->width(), m_image->height(), 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 m_image->pixels());
}

} // namespace engine
