// Keeps its object, which lies at the top of a scene, when that scene goes: what the whole game needs.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Scene.h"

namespace game {

class SurvivingObject final : public engine::Component {
public:
    static void Describe(engine::Describer<SurvivingObject>& type) { type.Base<Component>(); }
    void WhenCreated() override { engine::KeepAcrossScenes(GetObject()); }
};

} // namespace game
