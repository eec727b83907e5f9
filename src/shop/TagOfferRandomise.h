// For a state of an offer's tag: what comes next is left to chance, so that the tags of a page don't move as one.
#pragma once
#include "engine/animation/Animator.h"
#include "engine/animation/StateBehaviour.h"
#include "engine/core/Random.h"

namespace game {

class TagOfferRandomise final : public engine::StateBehaviour {
public:
    static void Describe(engine::Describer<TagOfferRandomise>& type) { type.Base<StateBehaviour>(); }
    void WhenEntered(engine::Animator& animator) override { animator.SetFloat("rand", engine::RandomUnit()); }
};

} // namespace game
