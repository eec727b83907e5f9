/*
 * Registers the components and tables of the fashion code with the engine in a single call.
 * Components go in as lists of types, tables one by one.
 */
#include "fashion/FashionTypes.h"

#include "engine/data/Content.h"
#include "fashion/CatalogueHandler.h"
#include "fashion/CatalogueItemInfoDisplay.h"
#include "fashion/CharacterCameraController.h"
#include "fashion/CharacterCostumeSwapper.h"
#include "fashion/CharacterCustomisation.h"
#include "fashion/CharacterSkin.h"
#include "fashion/ClothSwing.h"
#include "fashion/CropSkinnedMesh.h"
#include "fashion/DressCloth.h"
#include "fashion/FaceInView.h"
#include "fashion/LookBook.h"
#include "fashion/RehydrateAnimator.h"
#include "fashion/SkirtGivesWay.h"
#include "fashion/TabManager.h"
#include "fashion/WardrobeController.h"
#include "fashion/WardrobeCurtain.h"
#include "fashion/WardrobeCurtainManager.h"
#include "fashion/WardrobeItemContainer.h"
#include "fashion/recommendation/DressRecommendation.h"
#include "fashion/recommendation/DressRecommendationPopup.h"

namespace game {

// A new type has to be added here by hand, with its header above. Some names come in through
// another type's header, as CharacterNormalAlign does through CropSkinnedMesh.h, so an include
// that seems to serve one type may serve two.
void RegisterFashionTypes() {
    engine::RegisterTypes<CatalogueHandler, CatalogueItemInfoDisplay, CharacterCameraController, CharacterCostumeSwapper,
                          CharacterCustomisation, CharacterNormalAlign, CharacterSkin, ClothSwing, CropSkinnedMesh, DressCloth,
                          FaceInView, LookBook, RehydrateAnimator, SaveSkinTexture, SkirtGivesWay, Tab, TabManager,
                          WardrobeController, WardrobeCurtain, WardrobeCurtainManager, WardrobeItemContainer>();
    engine::RegisterTypes<DressChoice, DressRecommendation, DressRecommendationPopup>();
    // Tables have a registration of their own, so these types don't belong in the lists above.
    engine::RegisterTable<CatalogueManager>();
    engine::RegisterTable<DefaultCostumes>();
    engine::RegisterTable<TierSettings>();
}

} // namespace game
