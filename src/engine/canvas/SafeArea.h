// Keeps its object's rectangle within the part of the screen that no notch or system bar covers.
#pragma once
#include "engine/core/Component.h"

namespace engine {

// For children of a root canvas that covers the screen.
class SafeArea final : public Component {
public:
    static void Describe(Describer<SafeArea>& type);
    void WhenCreated() override;
    void WhenDestroyed() override;

private:
    void Fit();
};

} // namespace engine
