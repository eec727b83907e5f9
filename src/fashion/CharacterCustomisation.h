// Dresses one character: the heroine, her partner, or a dummy in a shop window.
//
// What the player has chosen (the player costume, which the profile keeps), what is being shown (that, a try-on, somebody else's
// costume) and what is on the model already are three things. A request to show something is carried out by the costume swapper.
#pragma once
#include "engine/core/Component.h"
#include "fashion/AsyncMaterial.h"
#include "fashion/CharacterCostumeSwapper.h"
#include "fashion/CharacterSMR.h"
#include "fashion/Costume.h"
#include "player/TransactionEnvironment.h"

#include <bitset>

namespace engine {
class Animator;
class ParticleSystem;
} // namespace engine

namespace game {

class CatalogueItemMesh;
class CatalogueItemShoes;
class CharacterSkin;

class CharacterCustomisation final : public engine::Component {
public:
    using CharacterCostume = game::Costume;
    using Head = game::CharacterHead;
    using Makeup = game::CharacterMakeup;
    static void Describe(engine::Describer<CharacterCustomisation>& type);
    void WhenCreated() override;
    void WhenDestroyed() override;

    // The player's heroine and her partner; none while they are in no loaded scene.
    static CharacterCustomisation* InstanceFemale() { return ms_instanceFemale.Get(); }
    static CharacterCustomisation* InstanceMale() { return ms_instanceMale.Get(); }

    bool IsFemale() const { return m_isFemale; }
    // Its own, or else the heroine's.
    CharacterCostumeSwapper* GetCostumeSwapper() const;

    // Which of the designers' costumes is the character's own. Another id changes its clothes.
    const std::string& GetCharacterID() const { return m_characterID; }
    void SetCharacterID(std::string id);
    CharacterCostumeDefault* DefaultCostume() const { return GetCostume(m_characterID); }
    // Any of the designers' costumes; none for an unknown id.
    CharacterCostumeDefault* GetCostume(std::string_view id) const;
    // The same, put together; none before there is a catalogue.
    std::shared_ptr<CharacterCostume> MakeCostume(std::string_view id) const;
    // Shows that one for a scene of the story. What the player has chosen stays chosen.
    void WearCostume(std::string id) { SetRendererCostume(MakeCostume(id), false); }

    // None only without a catalogue or a default costume.
    std::shared_ptr<CharacterCostume> GetPlayerCostume();
    void SetDefaultPlayer();
    void LoadCostume();
    // Empty and unknown ids give the default costume's item of that slot. None is the default costume itself.
    std::shared_ptr<CharacterCostume> FromPlayerProfileCostume(const game::CharacterCostume* saved) const;
    // Into the profile. The caller asks for its save.
    void SaveCostume(TransactionEnvironment environment);
    // Plain clothes for a lesson.
    void WearDefaultCostume();

    // Shows the costume, and what is put on it later as soon as that is asked for. None is ignored.
    void SetRendererCostume(std::shared_ptr<const CharacterCostume> costume, bool curtain);
    void SetRendererCostume(std::shared_ptr<const IRendererCostumeSource> source, bool curtain);
    bool IsRendererCostumeActive(const CharacterCostume* costume) const;
    // Show a change of one item in a costume. Nothing happens while another costume is shown.
    void SwapSingleOutfit(const CharacterCostume& costume, const CatalogueItem& item);
    void SwapSingleOutfitWithAnim(const CharacterCostume& costume, const CatalogueItem& item);
    // Turns around in what has just been bought.
    void ShowOff(const std::vector<const CatalogueItem*>& items);

    void TriggerAnim(std::string_view trigger);

    // For the swapper: adds what must be done to put on all that has changed, and what is to happen at its end.
    void SwapWholeOutfit(std::vector<engine::Routine>& routines, const std::shared_ptr<DeferredActions>& deferred);
    // Where speech bubbles point to.
    engine::SceneObject* GetSpeechBubblePos() const { return m_characterSMR.m_speechBubblePos.Get(); }
    // Whether clothes are on the model already.
    const CatalogueItem* GetWornItem(CostumeSlot slot) const { return m_currentCostume.GetRendererItem(slot); }

private:
    static std::shared_ptr<const IRendererCostumeSource> PartnerOutfit();
    static void DressUpTransaction(TransactionEnvironment environment, const game::CharacterCostume* before,
                                   const game::CharacterCostume& after);
    std::vector<CharacterCustomisation*> RenderersToSwap();
    std::optional<game::CharacterCostume>* FindSavedCostume() const;
    const CatalogueItem* GetValueForItem(std::string_view id, ItemType type, int32_t subType) const;
    bool CatalogueLoaded();
    void AddMissingRenderers();
    void WearWhatTheSceneHas();

    // CharacterDressing.cpp
    using Deferred = std::shared_ptr<DeferredActions>;
    using Renderer = engine::Ref<engine::SkinnedMeshRenderer>;
    using Materials = std::vector<engine::Asset<engine::Material>>;
    engine::Routine SwapAllSlots(BasicRendererCostume costume, Deferred deferred);
    engine::Routine SwapSlot(CostumeSlot slot, const CatalogueItem& item, Deferred deferred);
    engine::Routine ApplyOutfit(Deferred deferred);
    engine::Routine ApplyShoes(const CatalogueItemShoes& shoes, Deferred deferred);
    engine::Routine ApplyHead(const CatalogueItemHead& head, Deferred deferred);
    engine::Routine SetEyeLashes(const CatalogueItemHead& head, Deferred deferred);
    engine::Routine ApplyHair(Deferred deferred);
    engine::Routine FitToOutfit(CostumeSlot slot, Deferred deferred);
    engine::Routine FitHairAndHat(std::shared_ptr<engine::Asset<engine::Mesh>> hair, std::string id, Deferred deferred);
    engine::Routine MeshSwap(Renderer renderer, const CatalogueItemMesh& item, bool secondary,
                             std::optional<engine::Colour> thirdColour, Deferred deferred);
    engine::Routine FetchMaterials(std::shared_ptr<Materials> materials, MaterialFetcher fetcher);
    engine::Routine UpdateMeshClipping(BasicRendererCostume costume, Deferred deferred);
    void Glitter(const std::bitset<kCostumeSlots>& slots);
    void Wear(engine::SkinnedMeshRenderer& renderer, const engine::Asset<engine::Mesh>& mesh, Materials materials);

    static inline engine::Ref<CharacterCustomisation> ms_instanceFemale;
    static inline engine::Ref<CharacterCustomisation> ms_instanceMale;

    // The bones that accessories hang from.
    struct CharacterImportantBones {
        static void Describe(engine::Describer<CharacterImportantBones>& type);

        engine::Ref<engine::SceneObject> m_elbow;
        engine::Ref<engine::SceneObject> m_head;
    };

    CharacterSMR m_characterSMR;
    engine::Asset<DefaultCostumes> m_defaultCostumes;
    engine::Ref<CharacterSkin> m_characterSkin;
    engine::Ref<CharacterCostumeSwapper> m_costumeSwapper;
    CharacterImportantBones m_importantBones;
    engine::Ref<engine::SceneObject> m_accessoryTemplate; // copied for accessories that have no place of their own
    engine::Ref<engine::Animator> m_characterAnim;
    engine::Ref<engine::ParticleSystem> m_glitter; // off what the player has just put on
    bool m_isPlayable = false;
    bool m_isFemale = true;
    std::string m_characterID;

    std::shared_ptr<CharacterCostume> m_playerCostume;
    std::shared_ptr<const IRendererCostumeSource> m_rendererCostume;
    BasicRendererCostume m_currentCostume; // what is on the model
    std::bitset<kCostumeSlots> m_changed;  // in the change under way
    bool m_glitters = false;               // the next change
    engine::Asset<engine::Mesh> m_origBody;
};

} // namespace game
