/*
 * Keeps what a character wears: the player's own costume, built from the profile and the
 * catalogue, and the source that the renderers are dressed from. A playable character registers as
 * the heroine or her partner and loads its costume as soon as the catalogue is there. Changes go
 * into the player costume first, then to the swapper, which dresses heroine and partner together
 * some frames later. Saving is a separate step: SaveCostume writes into the profile object, and
 * PlayerManager has to save that profile afterwards.
 */
#include "fashion/CharacterCustomisation.h"

#include "engine/animation/Animator.h"
#include "engine/animation/ParticleSystem.h"
#include "engine/core/Log.h"
#include "engine/data/Clone.h"
#include "fashion/CatalogueHandler.h"
#include "fashion/CharacterSkin.h"
#include "framework/InstantMessageSystem.h"
#include "framework/ParseEnum.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AnalyticsManager.h"

namespace game {

namespace {

// Null as long as the catalogue is not loaded. The methods that build costumes take that as "not
// yet" and return nothing, and CatalogueLoaded makes up for it later.
const CatalogueManager* GetCatalogue() {
    const CatalogueHandler* const handler = CatalogueHandler::Instance();
    return handler && handler->IsLoaded() ? &handler->GetCatalogueManager() : nullptr;
}

} // namespace

void CharacterCustomisation::WhenCreated() {
    // There is one playable character of each sex. A second one removes its own component, not the
    // whole object, and returns before it looks anything up or loads a costume.
    if (m_isPlayable) {
        engine::Ref<CharacterCustomisation>& instance = m_isFemale ? ms_instanceFemale : ms_instanceMale;
        if (instance && instance != this)
            return engine::Destroy(static_cast<Component*>(this));
        instance = this;
    }
    // What the scene has already assigned is kept; only empty references are looked up on the same
    // object.
    if (!m_characterAnim)
        m_characterAnim = GetComponent<engine::Animator>();
    if (!m_characterSkin)
        m_characterSkin = GetComponent<CharacterSkin>();
    if (!m_costumeSwapper)
        m_costumeSwapper = GetComponent<CharacterCostumeSwapper>();
    AddMissingRenderers();
    WearWhatTheSceneHas();
    // The catalogue may be there before or after this character. In the first case no message is
    // waited for, as it may have been sent already.
    if (GetCatalogue())
        CatalogueLoaded();
    else
        InstantMessageSystem::AddListener(CatalogueHandler::CATALOGUE_LOADED,
                                          engine::Bind<&CharacterCustomisation::CatalogueLoaded>(this));
}

void CharacterCustomisation::AddMissingRenderers() {
    // The renderer is taken by reference, so the assignment at the end fills the field in
    // m_characterSMR itself. One that the scene provides is left alone, and without a bone or a
    // template the field stays empty.
    const auto add = [&](engine::Ref<engine::SkinnedMeshRenderer>& renderer, const engine::Ref<engine::SceneObject>& bone) {
        if (renderer || !bone || !m_accessoryTemplate)
            return;
        engine::SceneObject& copy = engine::Clone(*m_accessoryTemplate, bone.Get());
        // The copy has to show even if the template it was made from is switched off.
        copy.SetActive(true);
        renderer = copy.GetComponentInChildren<engine::SkinnedMeshRenderer>();
    };
    add(m_characterSMR.m_earrings, m_importantBones.m_head);
    add(m_characterSMR.m_masksGlasses, m_importantBones.m_head);
    add(m_characterSMR.m_wrist, m_importantBones.m_elbow);
}

// A character without a swapper of its own uses the heroine's, so its requests join her queue. The
// result is still null if she has none either.
CharacterCostumeSwapper* CharacterCustomisation::GetCostumeSwapper() const {
    if (m_costumeSwapper || !ms_instanceFemale)
        return m_costumeSwapper.Get();
    return ms_instanceFemale->m_costumeSwapper.Get();
}

void CharacterCustomisation::WhenDestroyed() {
    InstantMessageSystem::RemoveListener(CatalogueHandler::CATALOGUE_LOADED,
                                         engine::Bind<&CharacterCustomisation::CatalogueLoaded>(this));
}

bool CharacterCustomisation::CatalogueLoaded() {
    LoadCostume();
    return true;
}

// On a character that is not playable only the id changes here, because LoadCostume leaves those
// at once.
void CharacterCustomisation::SetCharacterID(std::string id) {
    if (id == m_characterID)
        return;
    m_characterID = std::move(id);
    LoadCostume();
}

// The pointer leads into m_defaultCostumes and is not the caller's to delete. An empty id counts
// as "none" and gives null quietly, while an unknown one is also logged.
CharacterCostumeDefault* CharacterCustomisation::GetCostume(std::string_view id) const {
    if (!m_defaultCostumes)
        return nullptr;
    const auto found = m_defaultCostumes->m_costumes.find(id);
    if (found != m_defaultCostumes->m_costumes.end())
        return &found->second;
    if (!id.empty())
        engine::LogErrorOnce("There is no default costume called \"" + std::string(id) + "\"");
    return nullptr;
}

// Unlike the player's costume, this one is not copied from the default, so it is for showing and
// not for changing.
std::shared_ptr<CharacterCustomisation::CharacterCostume> CharacterCustomisation::MakeCostume(std::string_view id) const {
    const CatalogueManager* const catalogue = GetCatalogue();
    CharacterCostumeDefault* const costume = catalogue ? GetCostume(id) : nullptr;
    return costume ? costume->GetCostume(*catalogue) : nullptr;
}

// Made on first use. It can still be null afterwards: without the catalogue, on a character that
// is not playable, or when there is neither a saved nor a default costume.
std::shared_ptr<CharacterCustomisation::CharacterCostume> CharacterCustomisation::GetPlayerCostume() {
    if (!m_playerCostume)
        SetDefaultPlayer();
    return m_playerCostume;
}

void CharacterCustomisation::SetDefaultPlayer() {
    const CatalogueManager* const catalogue = GetCatalogue();
    if (!m_isPlayable || !catalogue)
        return;
    if (CharacterCostumeDefault* const costume = DefaultCostume()) {
        m_playerCostume = std::make_shared<CharacterCostume>(*costume->GetCostume(*catalogue)); // the player will change it
        // Only a character that wears nothing yet is dressed here; a costume already on show is
        // not pushed aside.
        if (!m_rendererCostume)
            SetRendererCostume(m_playerCostume, false);
    }
    PlayerManager::SavePlayerProfile();
    // This builds m_playerCostume anew, from the saved costume if the profile has one and
    // otherwise from another copy of the default. If the one made above is on show, the new one
    // takes its place.
    LoadCostume();
}

// Two kinds of nothing: a null pointer means there is no profile, an empty optional means that no
// costume has been saved in it. The pointer leads into the profile, so SaveCostume can write
// through it.
std::optional<game::CharacterCostume>* CharacterCustomisation::FindSavedCostume() const {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile)
        return nullptr;
    return m_isFemale ? &profile->FemaleCharacterCostume : &profile->MaleCharacterCostume;
}

void CharacterCustomisation::LoadCostume() {
    if (!m_isPlayable)
        return;
    const std::optional<game::CharacterCostume>* const saved = FindSavedCostume();
    // This must be asked before m_playerCostume is replaced, since it compares with the old
    // object. On the first load both the costume and the renderer source are null, which counts as
    // shown, so the first costume is put on. If some other costume is on show, it stays.
    const bool wasShown = IsRendererCostumeActive(m_playerCostume.get());
    m_playerCostume = FromPlayerProfileCostume(saved && *saved ? &**saved : nullptr);
    if (wasShown)
        SetRendererCostume(m_playerCostume, true);
}

// Needs a loaded catalogue, which the caller has checked. An id that the catalogue does not know
// for this type is replaced by the item from the same slot of the default costume, so a saved hair
// style that is gone becomes the default hair. The subtype matters only for that fallback, where
// it helps to choose the slot.
const CatalogueItem* CharacterCustomisation::GetValueForItem(std::string_view id, ItemType type, int32_t subType) const {
    const CatalogueManager& catalogue = *GetCatalogue();
    if (const CatalogueItem* const item = catalogue.m_catalogueData.Find(id, type))
        return item;
    CharacterCostumeDefault* const costume = DefaultCostume();
    return costume ? costume->GetCostume(catalogue)->GetOutfitItem(CostumeSlotUtil::SlotForItem(type, subType)) : nullptr;
}

std::shared_ptr<CharacterCustomisation::CharacterCostume>
CharacterCustomisation::FromPlayerProfileCostume(const game::CharacterCostume* saved) const {
    const CatalogueManager* const catalogue = GetCatalogue();
    if (!catalogue)
        return nullptr;
    // With nothing saved, the character gets a copy of the default, so that later changes by the
    // player do not alter the default costume itself.
    if (!saved) {
        CharacterCostumeDefault* const costume = DefaultCostume();
        return costume ? std::make_shared<CharacterCostume>(*costume->GetCostume(*catalogue)) : nullptr;
    }
    auto costume = std::make_shared<CharacterCostume>();
    // The subtype is generic so that a plain 0 and the values of HeadType and MakeupType all fit;
    // each is turned into a number for the slot lookup.
    const auto equip = [&](const std::string& id, ItemType type, auto subType) {
        costume->Equip(GetValueForItem(id, type, int32_t(subType)));
    };
    equip(saved->Earrings, ItemType::Earrings, 0);
    equip(saved->Hair, ItemType::Hair, 0);
    equip(saved->HairColour, ItemType::HairColour, 0);
    equip(saved->MasksGlasses, ItemType::MasksGlasses, 0);
    equip(saved->Neck, ItemType::Neck, 0);
    equip(saved->Outfit, ItemType::Outfit, 0);
    equip(saved->Shoes, ItemType::Shoes, 0);
    equip(saved->Wrist, ItemType::Wrist, 0);
    equip(saved->Head.m_eyes, ItemType::Head, HeadType::Eyes);
    equip(saved->Head.m_face, ItemType::Head, HeadType::Face);
    equip(saved->Head.m_nose, ItemType::Head, HeadType::Nose);
    equip(saved->Head.m_skinColour, ItemType::Head, HeadType::SkinColour);
    equip(saved->Head.m_eyeColour, ItemType::Head, HeadType::EyeColour);
    equip(saved->Makeup.m_face, ItemType::Makeup, MakeupType::Face);
    equip(saved->Makeup.m_lips, ItemType::Makeup, MakeupType::Lips);
    return costume;
}

// Does nothing without a profile or a player costume. Only the heroine's changes are reported to
// analytics.
void CharacterCustomisation::SaveCostume(TransactionEnvironment environment) {
    std::optional<game::CharacterCostume>* const saved = FindSavedCostume();
    if (!m_isPlayable || !saved || !m_playerCostume)
        return;
    game::CharacterCostume costume = m_playerCostume->ToPlayerProfileCostume();
    // The report compares old and new, so it has to come before the saved costume is overwritten
    // below.
    if (m_isFemale)
        DressUpTransaction(environment, *saved ? &**saved : nullptr, costume);
    *saved = std::move(costume);
}

void CharacterCustomisation::DressUpTransaction(TransactionEnvironment environment, const game::CharacterCostume* before,
                                                const game::CharacterCostume& after) {
    // The first costume ever saved has nothing to be compared with and is not reported.
    if (!before)
        return;
    AnalyticEvent event("dressUpChange");
    // Only differences go into the event. If the hair goes from "A" to "B" and all else stays, it
    // holds newHair with "B" and, added at the end, currentEnvironment.
    const auto compare = [&](std::string_view key, const std::string& old, const std::string& now) {
        if (old != now)
            event.Add(key, now);
    };
    compare("newEarrings", before->Earrings, after.Earrings);
    compare("newHair", before->Hair, after.Hair);
    compare("newHairColour", before->HairColour, after.HairColour);
    compare("newMasksGlasses", before->MasksGlasses, after.MasksGlasses);
    compare("newNeck", before->Neck, after.Neck);
    compare("newOutfit", before->Outfit, after.Outfit);
    compare("newShoes", before->Shoes, after.Shoes);
    compare("newWrist", before->Wrist, after.Wrist);
    compare("newFace", before->Head.m_face, after.Head.m_face);
    compare("newBrows", before->Head.m_brows, after.Head.m_brows);
    compare("newNose", before->Head.m_nose, after.Head.m_nose);
    compare("newEyes", before->Head.m_eyes, after.Head.m_eyes);
    compare("newSkinColour", before->Head.m_skinColour, after.Head.m_skinColour);
    compare("newEyeColour", before->Head.m_eyeColour, after.Head.m_eyeColour);
    compare("newMakeup", before->Makeup.m_face, after.Makeup.m_face);
    compare("newLipstick", before->Makeup.m_lips, after.Makeup.m_lips);
    // This has to be tested before the environment is added, as the event would never be empty
    // after that.
    if (event.parameters.GetMembers().empty())
        return;
    event.Add("currentEnvironment", GetEnumName(environment));
    AnalyticsManager::SendEvent(event);
}

// The lesson's clothes come from this character's default costume; she who takes them on is always the heroine.
void CharacterCustomisation::WearDefaultCostume() {
    // Two objects may be at work: the plain clothes are this character's, while the costume that
    // is changed, shown and saved is the heroine's.
    CharacterCustomisation* const heroine = InstanceFemale();
    const std::shared_ptr<CharacterCostume> costume = heroine ? heroine->GetPlayerCostume() : nullptr;
    const CharacterCostumeDefault* const plain = DefaultCostume();
    if (!costume || !plain)
        return;
    const CatalogueItem* const worn = costume->GetOutfitItem(CostumeSlot::Outfit);
    // With a training outfit and these shoes already on, nothing is swapped, saved or reported.
    if (worn && worn->GetSubType() == OutfitType::Training && costume->ItemID(CostumeSlot::Shoes) == "Shoes_F_N001")
        return;
    const CatalogueData& catalogue = GetCatalogue()->m_catalogueData;
    for (const CatalogueItem* item :
         {catalogue.Find(plain->m_outfit, ItemType::Outfit), catalogue.Find(plain->m_shoes, ItemType::Shoes)}) {
        if (!item)
            continue;
        // The costume is the heroine's own object, not a copy, so SaveCostume below sees both
        // items. The swapper merges the two requests, so she is dressed once and not twice.
        costume->Equip(item);
        heroine->SwapSingleOutfit(*costume, *item);
    }
    heroine->SaveCostume(TransactionEnvironment::DressRecommendation);
    PlayerManager::SavePlayerProfile();
}

// SetRendererCostume hands over this function itself and not its result, so the partner's source
// can be made before it is known what the heroine wears.
std::shared_ptr<const IRendererCostumeSource> CharacterCustomisation::PartnerOutfit() {
    return ms_instanceFemale ? ms_instanceFemale->m_rendererCostume : nullptr;
}

// The partner follows the heroine, so both are dressed again.
std::vector<CharacterCustomisation*> CharacterCustomisation::RenderersToSwap() {
    // Somebody who is not playable is dressed alone. Of the playable pair, whichever is not there
    // is left out, so the list holds no null.
    if (!m_isPlayable)
        return {this};
    std::vector<CharacterCustomisation*> both{InstanceFemale(), InstanceMale()};
    std::erase(both, nullptr);
    return both;
}

void CharacterCustomisation::SetRendererCostume(std::shared_ptr<const CharacterCostume> costume, bool curtain) {
    // Null does not undress anybody: what is worn stays on.
    if (!costume)
        return;
    std::shared_ptr<const IRendererCostumeSource> partner;
    // Every male character gets the heroine's outfit as his partner's, playable or not.
    if (!m_isFemale)
        partner = std::make_shared<DeferredRendererCostume>(&PartnerOutfit);
    SetRendererCostume(std::make_shared<SmartRendererCostume>(costume->GetRendererCostume(), std::move(partner)), curtain);
}

// The source changes at once, the visible clothes only when the swapper gets to it. Without a
// swapper the source is remembered but nobody is dressed.
void CharacterCustomisation::SetRendererCostume(std::shared_ptr<const IRendererCostumeSource> source, bool curtain) {
    m_rendererCostume = std::move(source);
    if (CharacterCostumeSwapper* const swapper = GetCostumeSwapper())
        swapper->SwapWholeOutfit(curtain, RenderersToSwap());
}

// Compares the source objects by address and not the clothes, so a costume built anew is not the
// active one even if it looks the same. Nothing worn and no costume given counts as a match, which
// LoadCostume relies on for the first dressing. A source that is not a SmartRendererCostume never
// matches a costume.
bool CharacterCustomisation::IsRendererCostumeActive(const CharacterCostume* costume) const {
    if (!m_rendererCostume || !costume)
        return !m_rendererCostume && !costume;
    const auto* const shown = dynamic_cast<const SmartRendererCostume*>(m_rendererCostume.get());
    return shown && shown->GetSource() == costume->GetRendererCostume().get();
}

// The item is not looked at, since the swapper dresses the whole character again. A costume that
// is not on show needs no swap; its change appears when it is put on. The empty name leaves an
// animation asked for earlier in place.
void CharacterCustomisation::SwapSingleOutfit(const CharacterCostume& costume, const CatalogueItem&) {
    CharacterCostumeSwapper* const swapper = GetCostumeSwapper();
    if (swapper && IsRendererCostumeActive(&costume))
        swapper->SwapWithAnim({}, RenderersToSwap());
}

void CharacterCustomisation::SwapSingleOutfitWithAnim(const CharacterCostume& costume, const CatalogueItem& item) {
    CharacterCostumeSwapper* const swapper = GetCostumeSwapper();
    if (!swapper || !IsRendererCostumeActive(&costume))
        return;
    const bool isDress = item.m_itemType == ItemType::Outfit || item.m_itemType == ItemType::Shoes;
    const bool isMakeup = item.m_itemType == ItemType::Makeup;
    m_glitters = true;
    // An outfit or shoes give "ChangeDress", makeup gives "ShowFace", and the rest, such as hair,
    // an empty name that keeps an earlier wish. The swapper plays it on the heroine, even when it
    // was the partner's clothes that changed.
    swapper->SwapWithAnim(isDress ? "ChangeDress" : isMakeup ? "ShowFace" : "", RenderersToSwap());
}

// Does nothing on a character without an animator.
void CharacterCustomisation::TriggerAnim(std::string_view trigger) {
    if (m_characterAnim)
        m_characterAnim->SetTrigger(trigger);
}

void CharacterCustomisation::CharacterImportantBones::Describe(engine::Describer<CharacterImportantBones>& type) {
    type.Field<&CharacterImportantBones::m_elbow>("m_elbow").Field<&CharacterImportantBones::m_head>("m_head");
}

// The describer gets each name as text, which does not follow when a member is renamed.
// TriggerAnim and WearCostume are registered as actions, not as fields.
void CharacterCustomisation::Describe(engine::Describer<CharacterCustomisation>& type) {
    type.Base<Component>()
        .Field<&CharacterCustomisation::m_characterSMR>("m_characterSMR")
        .Field<&CharacterCustomisation::m_characterSkin>("m_characterSkin")
        .Field<&CharacterCustomisation::m_importantBones>("m_importantBones")
        .Field<&CharacterCustomisation::m_accessoryTemplate>("m_accessoryTemplate")
        .Field<&CharacterCustomisation::m_defaultCostumes>("m_defaultCostumes")
        .Field<&CharacterCustomisation::m_costumeSwapper>("m_costumeSwapper")
        .Field<&CharacterCustomisation::m_characterAnim>("m_characterAnim")
        .Field<&CharacterCustomisation::m_glitter>("m_glitter")
        .Field<&CharacterCustomisation::m_isPlayable>("m_isPlayable")
        .Field<&CharacterCustomisation::m_isFemale>("m_isFemale")
        .Field<&CharacterCustomisation::m_characterID>("m_characterID")
        .Action("TriggerAnim", &CharacterCustomisation::TriggerAnim)
        .Action("WearCostume", &CharacterCustomisation::WearCostume);
}

} // namespace game
