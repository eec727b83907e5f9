/*
 * Turns shader text and a list of defines into a linked program and sets its uniforms. The
 * constructor only assembles the sources; the first Use compiles and links them, looks up the
 * uniform places and ties the textures to their units. Set acts on the program in use, so a
 * successful Use of the same shader has to come before it.
 */
#include "engine/display/Shader.h"

#include "engine/core/Log.h"

#include <GLES3/gl3.h>
#include <numeric>

namespace engine {

namespace {

// In the order of the enum Uniform, whose values are the indices here and in m_places. A new value
// needs its name at the same position in both.
constexpr std::array<const char*, size_t(Uniform::Count)> kNames = {
    "u_matrix",    "u_depthStep", "u_clips",   "u_bones",  "u_obstacles", "u_eye",      "u_keyDirection",
    "u_keyColour", "u_sky",       "u_horizon", "u_ground", "u_fogColour", "u_fogRange", "u_surfaces"};

bool Compile(GLuint program, GLenum kind, const std::string& source) {
    const GLuint shader = glCreateShader(kind);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (!good) {
        char message[1024] = "";
        glGetShaderInfoLog(shader, sizeof message, nullptr, message);
        LogError(std::string("A shader does not compile: ") + message);
    }
    glAttachShader(program, shader);
    // Only marks it for deletion: while attached, it lives as long as the program.
    glDeleteShader(shader); // with the program
    return good;
}

// The version has to be the first line, so the defines go after it: "CHARACTER SKIN" becomes
// "#define CHARACTER 1" and "#define SKIN 1", then the source follows.
std::string MakeSource(std::string_view defines, std::string_view source) {
    std::string text = "#version 300 es\nprecision highp float;\nprecision highp int;\n";
    while (!defines.empty()) {
        // After the last word find gives npos, which is cut to the length, so the loop takes the
        // rest and ends.
        const size_t end = std::min(defines.find(' '), defines.size());
        text += "#define " + std::string(defines.substr(0, end)) + " 1\n";
        defines.remove_prefix(std::min(end + 1, defines.size()));
    }
    return text.append(source);
}

} // namespace

Shader::Shader(std::string_view vertex, std::string_view fragment, std::string_view defines) :
    m_vertex(MakeSource(defines, vertex)), m_fragment(MakeSource(defines, fragment)) {}

void Shader::Build() {
    // Made before compiling, so that IsBuilt holds even after an error and Use does not try again
    // in each frame.
    const GLuint program = m_program.Make();
    m_works = Compile(program, GL_VERTEX_SHADER, m_vertex) && Compile(program, GL_FRAGMENT_SHADER, m_fragment);
    if (!m_works)
        return;
    glLinkProgram(program);
    GLint good = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &good);
    m_works = good;
    if (!m_works) {
        char message[1024] = "";
        glGetProgramInfoLog(program, sizeof message, nullptr, message);
        LogError(std::string("A shader does not link: ") + message);
        return;
    }
    // A uniform that the program lacks gets -1, which glUniform ignores, so callers may set values
    // that this variant does not read.
    for (size_t i = 0; i < kNames.size(); ++i)
        m_places[i] = glGetUniformLocation(program, kNames[i]);
    // Texture i of the array reads from unit i. This is set once, as a program keeps its uniform
    // values.
    std::array<GLint, 8> units;
    std::iota(units.begin(), units.end(), 0);
    // glUniform1iv below writes to the program in use.
    glUseProgram(program);
    GLint count = 0;
    GLsizei length = 0;
    GLenum type = 0;
    const char* textures = "u_textures";
    GLuint index = 0;
    glGetUniformIndices(program, 1, &textures, &index);
    if (index != GL_INVALID_INDEX)
        glGetActiveUniform(program, index, 0, &length, &count, &type, nullptr);
    glUniform1iv(glGetUniformLocation(program, textures), count, units.data());
}

// On failure the program used before stays in use, so the caller must not draw when this is false.
bool Shader::Use() {
    if (!m_program)
        Build();
    if (m_works)
        glUseProgram(m_program.Get());
    return m_works;
}

void Shader::Set(Uniform uniform, float value) const {
    glUniform1f(m_places[size_t(uniform)], value);
}
void Shader::Set(Uniform uniform, const Vector4& value) const {
    glUniform4fv(m_places[size_t(uniform)], 1, &value.x);
}
void Shader::Set(Uniform uniform, std::span<const Vector4> values) const {
    glUniform4fv(m_places[size_t(uniform)], GLsizei(values.size()), &values.data()->x);
}
void Shader::Set(Uniform uniform, const Matrix4& value) const {
    glUniformMatrix4fv(m_places[size_t(uniform)], 1, GL_FALSE, &value[0].x);
}

} // namespace engine
