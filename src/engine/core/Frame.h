// The main loop's one step, always in the same order: clocks, notices, input, starts of new components, fixed steps, updates,
// routines, animators, late updates, layout, drawing, end-of-frame routines, destructions.
#pragma once

namespace engine {

// What other parts of the engine do in a frame.
enum class FrameStep { Input, AfterFixedStep, Animators, Layout, Draw };
// Steps of one kind run in the order of their registration; registering one twice has no effect.
void AddFrameStep(FrameStep kind, void (*step)());

// Runs a whole frame. The time is what has passed since the last one.
void RunFrame(double seconds);

// Destroys every object, scene and running routine, as the program's end or a test's does.
void DestroyEverything();

} // namespace engine
