/*
 * Shows one dance step in the diary, faded while it isn't learnt, and reports whether it is; a
 * second component offers the end of the unlocking animation as an event.
 */
#include "diary/DiaryDanceStepDisplay.h"

#include "dance/DanceStepManager.h"
#include "fashion/CatalogueHandler.h"

namespace game {

void DiaryDanceStepDisplay::Describe(engine::Describer<DiaryDanceStepDisplay>& type) {
    type.Base<Component>().Field<&DiaryDanceStepDisplay::m_danceStepImage>("m_danceStepImage");
}

bool DiaryDanceStepDisplay::Setup(const DanceStepDefinition& step) {
    const bool isLearnt = DanceStepManager::IsStepUnlocked(step.id);
    // The answer doesn't depend on the picture: DanceUnlocksDisplay needs it to decide whether the
    // step is locked.
    if (!m_danceStepImage)
        return isLearnt;
    if (const CatalogueHandler* const catalogue = CatalogueHandler::Instance())
        m_danceStepImage->SetSprite(catalogue->GetCatalogueManager().m_thumbnailManager.GetThumbnail(step.icon));
    // Set in both cases, because a slot that was faded to 0.2 may later show a learnt step.
    m_danceStepImage->SetColour({1, 1, 1, isLearnt ? 1 : 0.2f});
    return isLearnt;
}

void DiaryDanceAnimationCallbacks::Describe(engine::Describer<DiaryDanceAnimationCallbacks>& type) {
    type.Base<Component>()
        .Field<&DiaryDanceAnimationCallbacks::m_unlockingAnimationFinished>("m_unlockingAnimationFinished")
        .Action("StartAnimationFinished", &DiaryDanceAnimationCallbacks::StartAnimationFinished);
}

} // namespace game
