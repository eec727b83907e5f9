// A part of the top bar that knows how to hide itself.
#pragma once
#include "engine/core/Component.h"

namespace game {

class SmartHideable : public engine::Component {
public:
    static void Describe(engine::Describer<SmartHideable>& type) { type.Base<Component>(); }
    virtual void SetVisible(bool visible) = 0;
};

class SmartHideableSimple final : public SmartHideable {
public:
    static void Describe(engine::Describer<SmartHideableSimple>& type) { type.Base<SmartHideable>(); }
    void SetVisible(bool visible) override { GetObject().SetActive(visible); }
};

} // namespace game
