/*
 * Measures frames with a single timer query, so one measurement is under way at a time. Begin
 * starts the query and End closes it; a later Begin looks for the answer without waiting, and
 * frames in between pass unmeasured. Take hands the result out once and leaves 0 behind.
 */
#include "engine/display/GpuTimer.h"

#include <GLES3/gl3.h>
// Extensions of the second version count for the third one too.
#include <GLES2/gl2ext.h>
#include <SDL.h>
#include <optional>
#include <utility>

namespace engine {

namespace {

struct State {
    std::optional<bool> isSupported;
    GLuint query = 0;
    bool isRunning = false;
    bool isAwaited = false; // the card has not answered yet: frames until then are not measured
    float milliseconds = 0;
    PFNGLGETQUERYOBJECTUI64VEXTPROC getResult = nullptr;
};
State& TheState() {
    static State state;
    return state;
}

bool IsSupported() {
    State& state = TheState();
    if (state.isSupported)
        return *state.isSupported;
    state.getResult = reinterpret_cast<PFNGLGETQUERYOBJECTUI64VEXTPROC>(SDL_GL_GetProcAddress("glGetQueryObjectui64vEXT"));
    // Looked up once and kept, which needs a current context. Forget clears it, so the next window
    // asks again and makes its own query.
    state.isSupported = SDL_GL_ExtensionSupported("GL_EXT_disjoint_timer_query") && state.getResult;
    if (*state.isSupported)
        glGenQueries(1, &state.query);
    return *state.isSupported;
}

void ReadAnswer() {
    State& state = TheState();
    GLuint isThere = 0;
    glGetQueryObjectuiv(state.query, GL_QUERY_RESULT_AVAILABLE, &isThere);
    if (!isThere)
        return;
    state.isAwaited = false;
    GLint wasDisturbed = 0; // the card changed its pace meanwhile
    // A disturbed time is worthless and counts as 0. Otherwise 4,000,000 nanoseconds become 4
    // milliseconds.
    glGetIntegerv(GL_GPU_DISJOINT_EXT, &wasDisturbed);
    GLuint64 nanoseconds = 0;
    state.getResult(state.query, GL_QUERY_RESULT, &nanoseconds);
    state.milliseconds = wasDisturbed ? 0 : float(double(nanoseconds) / 1e6);
}

} // namespace

float GpuTimer::Take() {
    return std::exchange(TheState().milliseconds, 0.f);
}

void GpuTimer::Begin() {
    State& state = TheState();
    if (!IsSupported())
        return;
    if (state.isAwaited)
        ReadAnswer();
    // While an answer is awaited, isRunning stays false, so the End of that frame does nothing.
    if (state.isAwaited || std::exchange(state.isRunning, true))
        return;
    glBeginQuery(GL_TIME_ELAPSED_EXT, state.query);
}

void GpuTimer::End() {
    State& state = TheState();
    if (!std::exchange(state.isRunning, false))
        return;
    glEndQuery(GL_TIME_ELAPSED_EXT);
    state.isAwaited = true;
}

void GpuTimer::Forget() {
    TheState() = {};
}

} // namespace engine
