/*
 * Reads the accelerometer through SDL and turns the push it measures into the direction of
 * falling. The first Read opens the sensor, Rest closes it, and a later Read opens it again. A
 * pretended reading comes before all this and wakes nothing.
 */
#include "engine/display/Accelerometer.h"

#include <SDL.h>

#include <array>
#include <utility>

namespace engine {

namespace {

struct State {
    bool isAwake = false;
    SDL_Sensor* sensor = nullptr;
    std::optional<Vector3> pretended;
};

State& TheState() {
    static State state;
    return state;
}

SDL_Sensor* Open() {
    if (SDL_InitSubSystem(SDL_INIT_SENSOR) != 0)
        return nullptr;
    for (int i = 0; i < SDL_NumSensors(); ++i)
        if (SDL_SensorGetDeviceType(i) == SDL_SENSOR_ACCEL)
            return SDL_SensorOpen(i);
    return nullptr;
}

} // namespace

Vector3 Accelerometer::Read() {
    State& state = TheState();
    if (state.pretended)
        return *state.pretended;
    // Awake even when Open finds nothing, so that a device without the sensor is searched once and
    // not in each call.
    if (!std::exchange(state.isAwake, true))
        state.sensor = Open();
    std::array<float, 3> push{}; // of the hand against the fall
    if (!state.sensor || SDL_SensorGetData(state.sensor, push.data(), int(push.size())) != 0)
        return {0, 0, 0};
    // An upright phone at rest gives {0, 9.80665, 0}, which becomes {0, -1, 0}.
    return Vector3(push[0], push[1], push[2]) / -SDL_STANDARD_GRAVITY;
}

void Accelerometer::Rest() {
    State& state = TheState();
    if (SDL_Sensor* const sensor = std::exchange(state.sensor, nullptr))
        SDL_SensorClose(sensor);
    if (std::exchange(state.isAwake, false))
        SDL_QuitSubSystem(SDL_INIT_SENSOR);
}

void Accelerometer::Pretend(std::optional<Vector3> reading) {
    TheState().pretended = reading;
}

} // namespace engine
