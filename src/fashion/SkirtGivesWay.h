// Lets a wide skirt give way to the partner's legs, however close the two dance.
#pragma once
#include "engine/core/Component.h"
#include "engine/display/SkinnedMeshRenderer.h"

namespace game {

class CharacterCustomisation;

class SkirtGivesWay final : public engine::Component {
public:
    static void Describe(engine::Describer<SkirtGivesWay>& type);
    void EachLateFrame() override;

private:
    bool WearsSkirt();
    bool FindJoints();

    engine::Ref<engine::SkinnedMeshRenderer> m_outfit;
    engine::Asset<engine::Mesh> m_lastMesh;
    bool m_isSkirt = false;                        // the last one
    engine::Ref<CharacterCustomisation> m_partner; // whose joints these are
    engine::Ref<engine::SceneObject> m_ownHips;
    engine::Ref<engine::SceneObject> m_hips;
    std::array<std::array<engine::Ref<engine::SceneObject>, 3>, 2> m_legs; // hip, knee and ankle of each
};

} // namespace game
