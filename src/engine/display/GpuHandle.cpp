/*
 * Makes names of OpenGL objects when they are first asked for and deletes them on Release. Handles
 * that have a name form a doubly linked list from g_first, through which ForgetAll resets them
 * without calling OpenGL.
 */
#include "engine/display/GpuHandle.h"

#include <GLES3/gl3.h>
#include <cstddef>
#include <utility>

namespace engine {

namespace {
GpuHandle* g_first = nullptr;

// GpuHandle::Kind is the index into kCalls, so both must keep the same order.
struct Calls {
    void (*make)(GLsizei count, GLuint* names);
    void (*remove)(GLsizei count, const GLuint* names);
};
// By kind.
constexpr Calls kCalls[] = {
    {&glGenTextures, &glDeleteTextures},
    {&glGenBuffers, &glDeleteBuffers},
    {&glGenVertexArrays, &glDeleteVertexArrays},
    {&glGenFramebuffers, &glDeleteFramebuffers},
    {&glGenRenderbuffers, &glDeleteRenderbuffers},
    {[](GLsizei, GLuint* name) { *name = glCreateProgram(); }, [](GLsizei, const GLuint* name) { glDeleteProgram(*name); }},
};
} // namespace

uint32_t GpuHandle::Make() {
    // A name of 0 means none; returning early also keeps a handle from being linked twice.
    if (m_name)
        return m_name;
    kCalls[size_t(m_kind)].make(1, &m_name);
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
    kCalls[size_t(m_kind)].remove(1, &m_name);
    Unlink();
}

void GpuHandle::ForgetAll() {
    // Unlink moves g_first on to the next handle, which ends the loop.
    while (g_first)
        g_first->Unlink();
}

} // namespace engine
