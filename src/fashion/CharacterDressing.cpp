// How a costume gets onto the character's model. Only slots whose item has changed cost anything, and nothing shows before all of
// it is ready: then the deferred actions change everything in one frame.
#include "engine/animation/Animator.h"
#include "engine/animation/ParticleSystem.h"
#include "engine/core/Log.h"
#include "fashion/CatalogueHandler.h"
#include "fashion/CharacterCustomisation.h"
#include "fashion/CharacterSkin.h"
#include "fashion/FitLegWear.h"
#include "fashion/MeshClipper.h"
#include "fashion/RestOnHair.h"
#include "services/AssetBundleManager.h"

#include <algorithm>

namespace game {

using engine::Asset;
using engine::Material;
using engine::Mesh;
using engine::Model;
using engine::Ref;
using engine::Routine;
using engine::SkinnedMeshRenderer;

namespace {

constexpr int kHeelsLayer = 2;
constexpr std::string_view kHairVolume = "hairvol_"; // in a hat: what it cuts from the hair
// What a garment cuts from the body beneath it. Only UpdateMeshClipping looks for these shapes;
// FindWornShape passes over both kinds.
constexpr std::string_view kBodyVolume = "clipvol_";

// Null while there is no handler. SwapWholeOutfit tests this before it hands out any routine, and
// the routines then use the result without asking again, so start them only from there.
CatalogueManager* GetCatalogue() {
    const CatalogueHandler* const handler = CatalogueHandler::Instance();
    return handler ? &handler->GetCatalogueManager() : nullptr;
}
// One store for all characters, since it belongs to the catalogue. A key must therefore name
// everything its mesh was made from, or one character gets a mesh that was cut for another.
ClippedMeshes& GetClipped() {
    return GetCatalogue()->m_clippedMeshes;
}

// The shape that is worn. The others of a model only cut.
const Model::Shape* FindWornShape(const Asset<Model>& model) {
    if (!model)
        return nullptr;
    // Takes the first shape with neither prefix: of "clipvol_a", "dress" and "hairvol_b" that is
    // "dress". A model of volumes alone gives null. The pointer leads into the model's own list,
    // so a caller has to hold on to the model or its loader while using it.
    const auto found = std::find_if(model->shapes.begin(), model->shapes.end(), [](const Model::Shape& shape) {
        return !shape.name.starts_with(kBodyVolume) && !shape.name.starts_with(kHairVolume);
    });
    return found == model->shapes.end() ? nullptr : &*found;
}

// The first shape of that kind. Null means that the model cuts nothing there, which callers treat
// as an ordinary case. The mesh is shared, so it may outlive the model.
std::shared_ptr<Mesh> FindVolume(const Asset<Model>& model, std::string_view kind) {
    if (!model)
        return nullptr;
    for (const Model::Shape& shape : model->shapes)
        if (shape.name.starts_with(kind))
            return shape.mesh;
    return nullptr;
}

// Keeps the order of the mesh's bone names, because skin weights refer to bones by their index.
// Each name takes its place whatever the search gives, so the later ones do not shift.
std::vector<Ref<engine::SceneObject>> FindBones(const engine::SceneObject& character, const Mesh& mesh) {
    std::vector<Ref<engine::SceneObject>> bones;
    for (const std::string& name : mesh.boneNames)
        bones.emplace_back(character.FindBelow(name));
    return bones;
}

// The things a character can do without: MeshSwap empties their renderer when the model cannot be
// found, while clothes and shoes stay as they were.
bool IsAccessory(ItemType type) {
    return type == ItemType::Earrings || type == ItemType::MasksGlasses || type == ItemType::Neck || type == ItemType::Wrist;
}

} // namespace

void CharacterCustomisation::SwapWholeOutfit(std::vector<Routine>& routines, const std::shared_ptr<DeferredActions>& deferred) {
    if (!GetCatalogue() || !m_rendererCostume || !AssetBundleManager::Instance()) // without archives they keep what the scene has
        return;
    // Both routines work from this one copy, so a costume asked for while they run does not get
    // mixed into it.
    const BasicRendererCostume costume(*m_rendererCostume);
    routines.insert(routines.begin(), SwapAllSlots(costume, deferred));
    // Reads the costume it is given and not m_currentCostume, so it does not matter to it how far
    // the slots have got.
    routines.push_back(UpdateMeshClipping(costume, deferred));
}

// First each slot on its own, then what depends on several slots at once: hair under a hat, shoes
// and necklace against the dress, the baked skin. The second half relies on m_changed, which
// SwapSlot fills during the first.
Routine CharacterCustomisation::SwapAllSlots(BasicRendererCostume costume, std::shared_ptr<DeferredActions> deferred) {
    m_changed.reset();
    // A slot for which the costume has nothing is skipped and keeps what is on it. To take
    // something off, the costume needs an item with an empty mesh name, which MeshSwap answers by
    // clearing the renderer.
    for (size_t slot = 0; slot < kCostumeSlots; ++slot)
        if (const CatalogueItem* const item = costume.GetRendererItem(CostumeSlot(slot)))
            co_yield SwapSlot(CostumeSlot(slot), *item, deferred);
    const auto haveChanged = [this](auto... slots) { return (m_changed[size_t(slots)] || ...); };
    if (haveChanged(CostumeSlot::Hair, CostumeSlot::HairColour, CostumeSlot::MasksGlasses)) // a hat cuts it
        co_yield ApplyHair(deferred);
    // A new dress fits both again, new shoes only themselves and the dress. This has to be queued
    // behind the actions of MeshSwap, which put on the unfitted meshes that these replace.
    for (const CostumeSlot slot : {CostumeSlot::Shoes, CostumeSlot::Neck})
        if (haveChanged(slot, CostumeSlot::Outfit))
            co_yield FitToOutfit(slot, deferred);
    // Makeup, skin colour, eye colour and the patches of dress and shoes have all reached the skin
    // by now, so one baking covers them together.
    if (m_characterSkin && m_characterSkin->Dirty())
        co_yield m_characterSkin->BakeTextures(deferred);
    // The wish is used up even if nothing has changed, so it cannot spill over into a later
    // change. The slots are copied because the next change resets m_changed before it fills it
    // again.
    if (std::exchange(m_glitters, false) && m_changed.any())
        deferred->push_back([self = Ref<CharacterCustomisation>(this), slots = m_changed] {
            if (self)
                self->Glitter(slots);
        });
}

void CharacterCustomisation::Glitter(const std::bitset<kCostumeSlots>& slots) {
    if (!m_isFemale && (slots[size_t(CostumeSlot::Outfit)] || slots[size_t(CostumeSlot::Shoes)]))
        TriggerAnim("ChangeDress"); // the swapper only asks her to turn around
    if (!m_glitter)
        return;
    std::vector<engine::Vector3> surface;
    for (size_t slot = 0; slot < kCostumeSlots; ++slot) {
        // Looks at what is worn in the slot, so the new meshes must be on the renderers before
        // this is called. SwapAllSlots queues it as its last action for that reason.
        const CatalogueItem* const item = slots[slot] ? m_currentCostume.GetRendererItem(CostumeSlot(slot)) : nullptr;
        if (!item)
            continue;
        const ItemType type = item->m_itemType;
        // Hair colour is seen on the hair. An item whose type has no renderer glitters on the head
        // instead.
        Ref<SkinnedMeshRenderer> renderer = m_characterSMR.GetRendererItem(type == ItemType::HairColour ? ItemType::Hair : type);
        if (!renderer)
            renderer = m_characterSMR.m_head;
        if (!renderer || !renderer->GetMesh())
            continue;
        const Mesh mesh = renderer->BakeMesh();
        // Index lists become plain corner positions, three in a row for each triangle: a part with
        // 200 triangles adds 600 points. Corners shared by several triangles are repeated.
        for (const std::vector<uint32_t>& triangles : mesh.parts)
            for (const uint32_t corner : triangles)
                surface.push_back(mesh.positions[corner]);
    }
    if (surface.empty()) // something was taken off
        return;
    m_glitter->SetSurface(std::move(surface));
    m_glitter->GetObject().SetActive(false); // once more from the beginning
    m_glitter->GetObject().SetActive(true);
}

// Changes no clothes. The items only tell which slots to use; the glitter comes off whatever is
// worn there, so they should be on already. Items that belong to no slot are left out.
void CharacterCustomisation::ShowOff(const std::vector<const CatalogueItem*>& items) {
    std::bitset<kCostumeSlots> slots;
    for (const CatalogueItem* item : items)
        if (const CostumeSlot slot = CostumeSlotUtil::SlotForItem(item); slot != CostumeSlot::Noof)
            slots.set(size_t(slot));
    Glitter(slots);
    TriggerAnim("ChangeDress");
}

Routine CharacterCustomisation::SwapSlot(CostumeSlot slot, const CatalogueItem& item, std::shared_ptr<DeferredActions> deferred) {
    // Compares addresses, not ids: the same catalogue item again costs nothing.
    if (m_currentCostume.GetRendererItem(slot) == &item)
        co_return;
    // Recorded before anything is loaded, because ApplyOutfit, ApplyHair and the fitting read the
    // new items from here. GetWornItem therefore names the new item while the model may still show
    // the old one.
    m_currentCostume.SetRendererItem(slot, &item);
    m_changed.set(size_t(slot));
    // The type decides which class the item is cast to, without a check, so an item's m_itemType
    // must agree with its class.
    switch (item.m_itemType) {
    case ItemType::Outfit:
        co_yield ApplyOutfit(deferred);
        break;
    case ItemType::Shoes:
        co_yield ApplyShoes(static_cast<const CatalogueItemShoes&>(item), deferred);
        break;
    case ItemType::Makeup:
        if (m_characterSkin)
            m_characterSkin->ChangeMakeup(static_cast<const CatalogueItemMakeup&>(item));
        break;
    case ItemType::MasksGlasses:
    case ItemType::Earrings:
    case ItemType::Neck:
    case ItemType::Wrist:
        co_yield MeshSwap(m_characterSMR.GetRendererItem(item.m_itemType), static_cast<const CatalogueItemMesh&>(item), false, {},
                          deferred);
        break;
    case ItemType::Head:
        co_yield ApplyHead(static_cast<const CatalogueItemHead&>(item), deferred);
        break;
    case ItemType::Hair:
    case ItemType::HairColour: // they come last, together
    case ItemType::None:
        break;
    }
}

// Takes the outfit from m_currentCostume because ApplyHead calls it too, when only the skin colour
// has changed.
Routine CharacterCustomisation::ApplyOutfit(std::shared_ptr<DeferredActions> deferred) {
    const auto* const outfit = dynamic_cast<const CatalogueItemOutfit*>(m_currentCostume.GetRendererItem(CostumeSlot::Outfit));
    if (!outfit)
        co_return;
    const auto* const skin = dynamic_cast<const CatalogueItemHead*>(m_currentCostume.GetRendererItem(CostumeSlot::SkinColour));
    std::optional<engine::Colour> thirdColour;
    // For dresses that show skin as part of their cloth. If dress and skin colour change together,
    // whichever slot comes second finds both new values, so the order of the slots does not affect
    // the result.
    if (outfit->m_thirdColourIsSkin && skin)
        thirdColour = skin->m_colour;
    co_yield MeshSwap(m_characterSMR.m_outfit, *outfit, false, thirdColour, deferred);
    // Needed for one-piece dresses as well: their second mesh name is empty, and MeshSwap then
    // clears the lower part that the previous outfit left behind.
    co_yield MeshSwap(m_characterSMR.m_outfitLower, *outfit, true, thirdColour, deferred);
    if (m_characterSkin)
        m_characterSkin->SetOutfitMakeUpPatch(outfit->m_makeUpPatch);
}

Routine CharacterCustomisation::ApplyShoes(const CatalogueItemShoes& shoes, std::shared_ptr<DeferredActions> deferred) {
    co_yield MeshSwap(m_characterSMR.m_shoes, shoes, false, {}, deferred);
    // Deferred so that the feet take their new pose in the same frame as the shoes appear. The
    // layer has index 2, so an animator needs at least three layers to be touched.
    deferred->push_back([animator = m_characterAnim, height = shoes.m_heelHeight] {
        if (!animator || animator->GetLayerCount() <= kHeelsLayer)
            return; // he never wears heels
        animator->SetLayerWeight(kHeelsLayer, height);
        animator->SetFloat("ShoeHeight", height);
    });
    if (m_characterSkin)
        m_characterSkin->SetShoesMakeUpPatch(shoes.m_makeUpPatch);
}

Routine CharacterCustomisation::ApplyHead(const CatalogueItemHead& head, std::shared_ptr<DeferredActions> deferred) {
    switch (head.m_subType) {
    case HeadType::Face:
    case HeadType::Nose:
    case HeadType::Eyes:
        // Holds the item by reference, as m_currentCostume holds its address: catalogue items must
        // stay alive until the deferred actions have run. SetEyeLashes returns at once for face
        // and nose.
        deferred->push_back([parts = m_characterSMR, &head] { parts.SetHeadBlendShapes(head); });
        co_yield SetEyeLashes(head, deferred);
        break;
    case HeadType::SkinColour: {
        if (m_characterSkin)
            m_characterSkin->ChangeSkinColour(head.m_colour);
        const auto* const outfit =
            dynamic_cast<const CatalogueItemOutfit*>(m_currentCostume.GetRendererItem(CostumeSlot::Outfit));
        // Such a dress has the skin colour in its materials, so it must be made again although the
        // dress itself is the same.
        if (outfit && outfit->m_thirdColourIsSkin)
            co_yield ApplyOutfit(deferred);
        break;
    }
    case HeadType::EyeColour:
        if (m_characterSkin)
            m_characterSkin->ChangeEyeColour(head.m_colour);
        break;
    }
}

Routine CharacterCustomisation::SetEyeLashes(const CatalogueItemHead& head, std::shared_ptr<DeferredActions> deferred) {
    if (head.m_subType != HeadType::Eyes)
        co_return;
    // The first mesh is for the left eye, the second for the right. If a model is missing, an
    // empty mesh is set, so the lashes of the previous eyes do not remain.
    const std::pair<Ref<engine::MeshRenderer>, const std::string*> sides[] = {{m_characterSMR.m_leftEyeLash, &head.m_meshA},
                                                                              {m_characterSMR.m_rightEyeLash, &head.m_meshB}};
    for (const auto& [renderer, name] : sides) {
        if (!renderer)
            continue;
        const auto loader = GetCatalogue()->m_meshManager.GetMeshAsync(*name);
        co_yield engine::Wait(loader);
        const Model::Shape* const shape = FindWornShape(loader->GetAsset());
        deferred->push_back([filter = renderer, mesh = shape ? Asset<Mesh>(shape->mesh) : Asset<Mesh>()] {
            if (filter)
                filter->SetMesh(mesh);
        });
    }
}

// Materials that the item does not name, or names wrongly, are those of its model.
Routine CharacterCustomisation::FetchMaterials(std::shared_ptr<std::vector<Asset<Material>>> materials, MaterialFetcher fetcher) {
    // The list arrives filled with the model's own materials, and its length decides how many are
    // asked for. With three materials, if the fetcher has nothing for index 1, the model's own
    // stays there while 0 and 2 are replaced. Materials that are done already cost no wait.
    for (size_t i = 0; i < materials->size(); ++i) {
        const std::shared_ptr<AsyncMaterial> material = fetcher(int32_t(i));
        if (material && !material->Done)
            co_yield material->Process();
        if (material && material->Material)
            (*materials)[i] = material->Material;
    }
}

Routine CharacterCustomisation::MeshSwap(Ref<SkinnedMeshRenderer> renderer, const CatalogueItemMesh& item, bool secondary,
                                         std::optional<engine::Colour> thirdColour, std::shared_ptr<DeferredActions> deferred) {
    if (!renderer)
        co_return;
    const CatalogueManager& catalogue = *GetCatalogue();
    const auto loader =
        secondary ? item.GetMeshSecondaryAsync(catalogue.m_meshManager) : item.GetMeshAsync(catalogue.m_meshManager);
    co_yield engine::Wait(loader);
    const Asset<Model> model = loader->GetAsset();
    const Model::Shape* const shape = FindWornShape(model);
    // An empty name means that nothing is to be worn here, so it is no error and clears the
    // renderer. A name without a model is logged, and then only accessories are cleared.
    if (!shape) {
        const std::string& name = (secondary ? item.m_meshPropertiesSecondary : item.m_meshProperties).m_meshName;
        if (!name.empty())
            engine::LogErrorOnce("The clothes " + item.m_itemID + " have no model \"" + name + "\"");
        if (name.empty() || IsAccessory(item.m_itemType)) // without a dress she keeps the one she has on
            deferred->push_back([renderer] {
                if (renderer)
                    renderer->SetMesh(nullptr);
            });
        co_return;
    }
    MaterialFetcher fetcher = [&item, &catalogue, secondary](int32_t index) {
        return secondary ? item.GetMaterialSecondary(catalogue.m_matManager, catalogue.m_textureManager, index)
                         : item.GetMaterial(catalogue.m_matManager, catalogue.m_textureManager, index);
    };
    if (thirdColour)
        fetcher = ReplaceThirdColour(std::move(fetcher), *thirdColour);
    // A copy, so that replacing materials leaves the model's own list alone for the next wearer.
    // It is shared because FetchMaterials fills it and the deferred action reads it later.
    const auto materials = std::make_shared<std::vector<Asset<Material>>>(shape->materials);
    co_yield FetchMaterials(materials, std::move(fetcher));
    deferred->push_back([self = Ref<CharacterCustomisation>(this), renderer, mesh = Asset<Mesh>(shape->mesh), materials] {
        if (self && renderer)
            self->Wear(*renderer, mesh, *materials);
    });
}

// The scene names meshes; what they hang on follows from those.
void CharacterCustomisation::WearWhatTheSceneHas() {
    for (const ItemType type : {ItemType::Outfit, ItemType::Shoes, ItemType::Hair})
        if (const Ref<SkinnedMeshRenderer> renderer = m_characterSMR.GetRendererItem(type); renderer && renderer->GetMesh())
            renderer->SetBones(FindBones(GetObject(), *renderer->GetMesh()));
}

void CharacterCustomisation::Wear(SkinnedMeshRenderer& renderer, const Asset<Mesh>& mesh,
                                  std::vector<Asset<Material>> materials) {
    // Mesh, bones and materials belong together: the bones are looked up on this character in the
    // order this mesh names them. The mesh must not be empty, which callers ensure by coming here
    // only with a shape they have found.
    renderer.SetMesh(mesh);
    renderer.SetBones(FindBones(GetObject(), *mesh));
    renderer.SetMaterials(std::move(materials));
}

// Hair and colour are done together because the colour goes onto the materials of the hair. It
// starts from the whole mesh of the model each time, so hair that one hat has cut is complete
// again without it.
Routine CharacterCustomisation::ApplyHair(std::shared_ptr<DeferredActions> deferred) {
    const auto* const hair = dynamic_cast<const CatalogueItemHair*>(m_currentCostume.GetRendererItem(CostumeSlot::Hair));
    const auto* const colour =
        dynamic_cast<const CatalogueItemHairColour*>(m_currentCostume.GetRendererItem(CostumeSlot::HairColour));
    const Ref<SkinnedMeshRenderer> renderer = m_characterSMR.m_hair;
    if (!hair || !renderer)
        co_return;
    const CatalogueManager& catalogue = *GetCatalogue();
    const auto loader = hair->GetMeshAsync(catalogue.m_meshManager);
    co_yield engine::Wait(loader);
    const Asset<Model> model = loader->GetAsset();
    const Model::Shape* const shape = FindWornShape(model);
    if (!shape) {
        engine::LogErrorOnce("The hair " + hair->m_itemID + " has no model");
        co_return;
    }
    const auto materials = std::make_shared<std::vector<Asset<Material>>>(shape->materials);
    co_yield FetchMaterials(materials, [hair, &catalogue](int32_t index) {
        return hair->GetMaterial(catalogue.m_matManager, catalogue.m_textureManager, index);
    });
    // Hair of type "basic" with three materials is not plain, and only those with "mat_f_hair"
    // somewhere in their name are coloured. With a single material, or with another type, all of
    // them are.
    const bool isPlain = materials->size() < 2 || hair->m_meshType != "basic"; // else only the hair itself takes the colour
    const TextureManager& textures = catalogue.m_textureManager;
    if (colour && isPlain)
        co_yield colour->m_meshProperties.ApplyToMaterials(*materials, hair->m_meshType, textures);
    for (size_t i = 0; colour && !isPlain && i < materials->size(); ++i)
        if (const Asset<Material>& material = (*materials)[i]; material && material->name.find("mat_f_hair") != std::string::npos)
            co_yield colour->m_meshProperties.ApplyToMaterial(material, 0, hair->m_meshType, textures);
    // A holder, not the mesh itself, because FitHairAndHat may put a cut mesh into it. The action
    // below reads it only when it runs.
    const auto mesh = std::make_shared<Asset<Mesh>>(shape->mesh);
    co_yield FitHairAndHat(mesh, hair->m_itemID, deferred);
    deferred->push_back([self = Ref<CharacterCustomisation>(this), renderer, mesh, materials] {
        if (self && renderer)
            self->Wear(*renderer, *mesh, *materials);
    });
}

// Shoes and trousers go into each other, a necklace lies on the dress.
Routine CharacterCustomisation::FitToOutfit(CostumeSlot slot, Deferred deferred) {
    const auto* const outfit = dynamic_cast<const CatalogueItemMesh*>(m_currentCostume.GetRendererItem(CostumeSlot::Outfit));
    const auto* const item = dynamic_cast<const CatalogueItemMesh*>(m_currentCostume.GetRendererItem(slot));
    if (!outfit || !item)
        co_return;
    const auto outfitLoader = outfit->GetMeshAsync(GetCatalogue()->m_meshManager);
    const auto loader = item->GetMeshAsync(GetCatalogue()->m_meshManager);
    co_yield engine::Wait(outfitLoader);
    co_yield engine::Wait(loader);
    const Asset<Model> models[] = {outfitLoader->GetAsset(), loader->GetAsset()};
    const Model::Shape* const dress = FindWornShape(models[0]);
    const Model::Shape* const shape = FindWornShape(models[1]);
    if (!dress || !shape)
        co_return;
    // Each pair has two results, one for either side: "shoes1 with dress2" is the shoes, "dress2
    // with shoes1" the dress. If one of them is missing, both are made again.
    const std::string key = item->m_itemID + " with " + outfit->m_itemID;
    const std::string dressKey = outfit->m_itemID + " with " + item->m_itemID;
    Asset<Mesh> fitted = GetClipped().Find(key);
    Asset<Mesh> fittedDress = GetClipped().Find(dressKey);
    if (!fitted || !fittedDress) {
        co_yield engine::NextFrame();
        const LegWear both = slot == CostumeSlot::Neck ? LegWear{nullptr, RestOnDress(*shape->mesh, *dress->mesh)}
                                                       : FitLegWear(*dress->mesh, *shape->mesh);
        // Where the fitting gives nothing, the unfitted mesh is kept under the key, so the same
        // pair is not worked out again.
        fitted = GetClipped().Keep(key, both.shoes ? both.shoes : shape->mesh);
        fittedDress = GetClipped().Keep(dressKey, both.trousers ? both.trousers : dress->mesh);
    }
    // Only meshes are exchanged. Bones and materials remain those that Wear has set, so a fitted
    // mesh must keep the bone order and the parts of its original.
    deferred->push_back([parts = m_characterSMR, type = item->m_itemType, fitted, fittedDress] {
        if (const Ref<SkinnedMeshRenderer> renderer = parts.GetRendererItem(type))
            renderer->SetMesh(fitted);
        // Not for a necklace: its turn comes after the shoes, and a dress mesh made without regard
        // to them would undo their fitting.
        if (parts.m_outfit && type == ItemType::Shoes)
            parts.m_outfit->SetMesh(fittedDress);
    });
}

// Takes away what the hat on it covers; jewels are laid on it.
Routine CharacterCustomisation::FitHairAndHat(std::shared_ptr<Asset<Mesh>> hair, std::string id, Deferred deferred) {
    const auto* const hat = dynamic_cast<const CatalogueItemMesh*>(m_currentCostume.GetRendererItem(CostumeSlot::MasksGlasses));
    if (!hat || !*hair)
        co_return;
    const auto loader = hat->GetMeshAsync(GetCatalogue()->m_meshManager);
    co_yield engine::Wait(loader);
    // Names the cut hair if the hat has a hair volume, and otherwise the hat laid on this hair.
    // The hat alone decides which, so one key never stands for both.
    const std::string key = id + " under " + hat->m_itemID;
    Asset<Mesh> clipped = GetClipped().Find(key);
    const std::shared_ptr<Mesh> volume = FindVolume(loader->GetAsset(), kHairVolume);
    if (!volume) {
        const Model::Shape* const shape = FindWornShape(loader->GetAsset());
        if (!shape)
            co_return;
        if (!clipped) {
            const std::shared_ptr<Mesh> lifted = RestOnHair(*shape->mesh, **hair);
            clipped = GetClipped().Keep(key, lifted ? lifted : shape->mesh);
        }
        // Here the hair stays whole and the hat's own mesh is replaced, after MeshSwap has queued
        // the one that is not lifted.
        deferred->push_back([renderer = m_characterSMR.m_masksGlasses, clipped] {
            if (renderer)
                renderer->SetMesh(clipped);
        });
        co_return;
    }
    if (!clipped) {
        // Clipping changes the mesh it is given, and the model's mesh is shared by all who wear
        // this hair.
        const auto copy = std::make_shared<Mesh>(**hair);
        co_yield MeshClipper::Clip(copy, std::make_shared<MeshColliderClipper>(*volume), MeshClipper::Islands::Go);
        clipped = GetClipped().Keep(key, copy);
    }
    *hair = clipped;
}

Routine CharacterCustomisation::UpdateMeshClipping(BasicRendererCostume costume, std::shared_ptr<DeferredActions> deferred) {
    const Ref<SkinnedMeshRenderer> body = m_characterSMR.m_body;
    if (!body)
        co_return;
    // Remembered once, before the first cut. Each later body is cut from this one, so skin that an
    // earlier dress hid comes back.
    if (!m_origBody)
        m_origBody = body->GetMesh();
    std::vector<std::string> names;
    std::string key = m_isFemale ? "woman" : "man";
    // The key is made of mesh names, not item ids, as in "woman,dress_a,shoes_b". Dresses that
    // differ only in their materials thus share one cut body.
    for (const CostumeSlot slot : {CostumeSlot::Outfit, CostumeSlot::Shoes})
        if (const auto* const item = dynamic_cast<const CatalogueItemMesh*>(costume.GetRendererItem(slot)))
            for (const std::string* name : {&item->m_meshProperties.m_meshName, &item->m_meshPropertiesSecondary.m_meshName})
                if (!name->empty()) {
                    names.push_back(*name);
                    key += "," + *name;
                }
    if (const auto* const gloves = dynamic_cast<const CatalogueItemMesh*>(costume.GetRendererItem(CostumeSlot::Wrist))) {
        const auto loader = gloves->GetMeshAsync(GetCatalogue()->m_meshManager);
        co_yield engine::Wait(loader);
        // Has to be known before the key is complete. Items that cut nothing stay out of it, or
        // each bracelet would get its own copy of the same body.
        if (FindVolume(loader->GetAsset(), kBodyVolume)) { // bracelets have none
            names.push_back(gloves->m_meshProperties.m_meshName);
            key += "," + names.back();
        }
    }
    Asset<Mesh> clipped = GetClipped().Find(key);
    if (!clipped && m_origBody) {
        const auto copy = std::make_shared<Mesh>(*m_origBody);
        co_yield engine::NextFrame();
        // All cuts go into the same copy and add up; models without a body volume are passed over.
        // With no names at all the copy stays whole and is kept under "woman" or "man" alone.
        for (const std::string& name : names) {
            const auto loader = GetCatalogue()->m_meshManager.GetMeshAsync(name);
            co_yield engine::Wait(loader);
            if (const std::shared_ptr<Mesh> volume = FindVolume(loader->GetAsset(), kBodyVolume))
                co_yield MeshClipper::Clip(copy, std::make_shared<MeshColliderClipper>(*volume));
        }
        clipped = GetClipped().Keep(key, copy);
    }
    // Nothing is queued if the body wears this very mesh already, as after a change of hair or
    // makeup.
    if (clipped && body && !(body->GetMesh() == clipped))
        deferred->push_back([body, clipped] {
            if (body)
                body->SetMesh(clipped);
        });
}

} // namespace game
