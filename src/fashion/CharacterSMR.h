// The parts of a character's model that clothes go onto.
#pragma once
#include "engine/display/Model.h"
#include "engine/display/SkinnedMeshRenderer.h"
#include "player/ItemType.h"

namespace game {

class CatalogueItemHead;

struct CharacterSMR {
    static void Describe(engine::Describer<CharacterSMR>& type);

    // None for what has no mesh of its own.
    engine::Ref<engine::SkinnedMeshRenderer> GetRendererItem(ItemType type) const;
    // The form of face, nose or eyes. Other parts of the head have none.
    void SetHeadBlendShapes(const CatalogueItemHead& item) const;

    engine::Ref<engine::SkinnedMeshRenderer> m_body;
    engine::Ref<engine::SkinnedMeshRenderer> m_earrings;
    engine::Ref<engine::SkinnedMeshRenderer> m_hair;
    engine::Ref<engine::SkinnedMeshRenderer> m_masksGlasses;
    engine::Ref<engine::SkinnedMeshRenderer> m_head;
    engine::Ref<engine::SkinnedMeshRenderer> m_neck;
    engine::Ref<engine::SkinnedMeshRenderer> m_outfit;
    engine::Ref<engine::SkinnedMeshRenderer> m_outfitLower;
    engine::Ref<engine::SkinnedMeshRenderer> m_shoes;
    engine::Ref<engine::SkinnedMeshRenderer> m_wrist;
    engine::Ref<engine::MeshRenderer> m_leftEyeLash;
    engine::Ref<engine::MeshRenderer> m_rightEyeLash;
    engine::Ref<engine::SceneObject> m_speechBubblePos;

private:
    void SetSpecificBlendShapes(const CatalogueItemHead& item, size_t firstShape, size_t firstValue) const;
};

} // namespace game
