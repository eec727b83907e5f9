#include "engine/display/GpuHandle.h"

#include <GLES3/gl3.h>
#include <utility>

namespace engine {

namespace {
GpuHandle* g_first = nullptr;

uint32_t MakeName(GpuHandle::Kind kind) {
    GLuint name = 0;
    switch (kind) {
    case GpuHandle::Kind::Texture:
        glGenTextures(1, &name);
        break;
    case GpuHandle::Kind::Buffer:
        glGenBuffers(1, &name);
        break;
    case GpuHandle::Kind::VertexArray:
        glGenVertexArrays(1, &name);
        break;
    case GpuHandle::Kind::Framebuffer:
        glGenFramebuffers(1, &name);
        break;
    case GpuHandle::Kind::Renderbuffer:
        glGenRenderbuffers(1, &name);
        break;
    case GpuHandle::Kind::Program:
        name = glCreateProgram();
        break;
    }
    return name;
}

void DeleteName(GpuHandle::Kind kind, GLuint name) {
    switch (kind) {
    case GpuHandle::Kind::Texture:
        glDeleteTextures(1, &name);
        break;
    case GpuHandle::Kind::Buffer:
        glDeleteBuffers(1, &name);
        break;
    case GpuHandle::Kind::VertexArray:
        glDeleteVertexArrays(1, &name);
        break;
    case GpuHandle::Kind::Framebuffer:
        glDeleteFramebuffers(1, &name);
        break;
    case GpuHandle::Kind::Renderbuffer:
        glDeleteRenderbuffers(1, &name);
        break;
    case GpuHandle::Kind::Program:
        glDeleteProgram(name);
        break;
    }
}
} // namespace

uint32_t GpuHandle::Make() {
    if (m_name)
        return m_name;
    m_name = MakeName(m_kind);
    m_previous = nullptr;
    m_next = std::exchange(g_first, this);
    if (m_next)
        m_next->m_previous = this;
    return m_name;
}

void GpuHandle::Unlink() {
    (m_previous ? m_previous->m_next : g_first) = m_next;
    if (m_next)
        m_next->m_previous = m_previous;
    m_name = 0;
}

void GpuHandle::Release() {
    if (!m_name)
        return;
    DeleteName(m_kind, m_name);
    Unlink();
}

void GpuHandle::ForgetAll() {
    while (g_first)
        g_first->Unlink();
}

} // namespace engine
