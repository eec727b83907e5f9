// Programs of the graphics card.
#pragma once
#include "engine/core/Maths.h"
#include "engine/display/GpuHandle.h"

#include <array>
#include <span>
#include <string>
#include <string_view>

namespace engine {

// The values that shaders may take, under these names with "u_" before them: u_matrix, u_textures ...
enum class Uniform : uint8_t {
    Matrix,
    DepthStep,
    Clips,
    Bones,
    Obstacles,
    Eye,
    KeyDirection,
    KeyColour,
    Sky,
    Horizon,
    Ground,
    FogColour,
    FogRange,
    Surfaces,
    Count
};

// Compiled at first use. An error in it is logged, and what it should draw stays unseen.
class Shader {
public:
    // Each define is set to 1. Textures are read from "u_textures", up to 8.
    Shader(std::string_view vertex, std::string_view fragment, std::string_view defines = {});

    // False when it does not work.
    bool Use();
    bool IsBuilt() const { return bool(m_program); }
    void Set(Uniform uniform, float value) const;
    void Set(Uniform uniform, const Vector4& value) const;
    void Set(Uniform uniform, std::span<const Vector4> values) const;
    void Set(Uniform uniform, const Matrix4& value) const;

private:
    void Build();

    std::string m_vertex;
    std::string m_fragment;
    GpuHandle m_program{GpuHandle::Kind::Program};
    std::array<int, size_t(Uniform::Count)> m_places{};
    bool m_works = false;
};

} // namespace engine
