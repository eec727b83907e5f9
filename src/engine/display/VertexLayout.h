// How the graphics card reads the members of a vertex.
#pragma once
#include <GLES3/gl3.h>
#include <cstddef>
#include <initializer_list>

namespace engine {

struct VertexMember {
    GLint count;
    GLenum type;
    size_t offset;
    // Whole numbers arrive as 0 to 1 (or -1 to 1) unless they are indices.
    bool isIndex = false;
};

// For the bound vertex array and buffer: the shader's inputs in their order, from that one on.
inline void DefineVertex(GLsizei size, std::initializer_list<VertexMember> members, GLuint index = 0) {
    for (const VertexMember& member : members) {
        const void* offset = reinterpret_cast<const void*>(member.offset);
        glEnableVertexAttribArray(index);
        if (member.isIndex)
            glVertexAttribIPointer(index, member.count, member.type, size, offset);
        else
            glVertexAttribPointer(index, member.count, member.type, member.type != GL_FLOAT, size, offset);
        ++index;
    }
}

} // namespace engine
