// Names of things that the graphics card holds.
#pragma once
#include <cstdint>

namespace engine {

// Gives the thing back with its owner. It reads as 0 before it is made and after the window was closed. Main thread only.
class GpuHandle {
public:
    enum class Kind : uint8_t { Texture, Buffer, VertexArray, Framebuffer, Renderbuffer, Program };

    explicit GpuHandle(Kind kind) : m_kind(kind) {}
    ~GpuHandle() { Release(); }
    GpuHandle(const GpuHandle&) = delete;
    GpuHandle& operator=(const GpuHandle&) = delete;

    uint32_t Get() const { return m_name; }
    explicit operator bool() const { return m_name != 0; }
    // Needs an open GraphicsDevice.
    uint32_t Make();
    void Release();
    // The card is gone, and all that it held.
    static void ForgetAll();

private:
    void Unlink();

    uint32_t m_name = 0;
    Kind m_kind;
    GpuHandle* m_next = nullptr; // all that are made form a list
    GpuHandle* m_previous = nullptr;
};

} // namespace engine
